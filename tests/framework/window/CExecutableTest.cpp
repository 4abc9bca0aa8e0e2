/*
 * Checks how executables open, close, find objects and run nested event loops within a tree of
 * parents and children. The fixture's log shows the order: + for opened, - for closed, ~ for
 * destroyed, and the names of posted events as they run. A close request is just a mark until
 * ProcessCloseRequest or a running loop acts on it.
 */
#include "framework/foundation/CException.h"
#include "framework/window/CExecutable.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

class ExecutableTest : public ProcessFixture {};

TEST_F(ExecutableTest, OpensAndClosesItsChildren) {
  Executable parent(*this, "parent", &process);
  Executable follows(*this, "follows", &parent, true);
  Executable stays(*this, "stays", &parent);
  new Executable(*this, "owned", &parent, false, true);  // deleted by its parent

  parent.Open();
  EXPECT_EQ(TakeLog(), "+parent, +follows");
  parent.SetCloseRequest(true);
  // Opening an open one logs nothing but takes back the close request.
  parent.Open();
  EXPECT_EQ(TakeLog(), "");
  EXPECT_FALSE(parent.IsCloseRequested());

  stays.Open();
  parent.Close();
  // Children are handled from the last to the first, and the parent closes after them. The owned
  // one was never opened, so it is only destroyed.
  EXPECT_EQ(TakeLog(), "+stays, ~owned, -stays, -follows, -parent");
  parent.Close();
  EXPECT_EQ(TakeLog(), "");

  // When a child fails to open, the parent closes again and the exception goes on to the caller.
  follows.onOpen = [] { throw CError("no"); };
  EXPECT_THROW(parent.Open(), CError);
  EXPECT_TRUE(parent.IsClosed());
}

TEST_F(ExecutableTest, FindsWhatIsInItsWindows) {
  Executable parent(*this, "parent", &process);
  Window first(*this, "first", {10, 40, 210, 140}, kWin_Document, &parent);
  Window second(*this, "second", {10, 200, 210, 300}, kWin_Document, &parent);
  Window palette(*this, "palette", {300, 40, 400, 140}, kWin_Palette, &second);
  palette.SetID(CObjID("test/palette"));
  auto* view =
      new CView(&second, &second, {0, 0, 10, 10}, 0, kBind_Fixed, 10, 10, CObjID("test/view"));
  second.AddSubview(view);
  // The search goes through the parent's windows to their views, and on to the palette under the
  // second window.
  EXPECT_EQ(parent.FindByID(CObjID("test/view")), view);
  EXPECT_EQ(parent.FindByID(CObjID("test/palette")), &palette);
  EXPECT_EQ(parent.FindByID(CObjID("test/none")), nullptr);
}

TEST_F(ExecutableTest, SurvivesChildrenThatDeleteOneAnother) {
  auto parent = std::make_unique<Executable>(*this, "parent", &process);
  auto first = std::make_unique<Executable>(*this, "first", parent.get(), true);
  auto second = std::make_unique<Executable>(*this, "second", parent.get(), true);
  Executable last(*this, "last", parent.get(), true);
  parent->Open();
  // Runs once last has closed and destroys the child that would be next, so the walk over the
  // children must cope with a list that shrinks under it.
  parent->onChildClosed = [&] { second.reset(); };
  TakeLog();
  parent->Close();
  EXPECT_EQ(TakeLog(), "-last, ~second, -first, -parent");
  // last outlives its parent here, so the parent has to clear its children's pointers on the way
  // out.
  parent.reset();
  EXPECT_EQ(last.GetSupervisor(), nullptr);
  EXPECT_EQ(last.GetParentExecutable(), nullptr);
}

TEST_F(ExecutableTest, AnyOpenOneMayRefuseToClose) {
  Executable parent(*this, "parent", &process);
  Executable child(*this, "child", &parent, true);
  parent.Open();
  child.mayClose = false;
  child.RequestClose(true);
  bool requested = parent.IsCloseRequested();
  EXPECT_TRUE(requested);
  // True means still open. One refusal takes back the requests of parent and child and clears the
  // caller's flag.
  EXPECT_TRUE(parent.ProcessCloseRequest(requested));
  EXPECT_FALSE(requested || parent.IsCloseRequested() || child.IsCloseRequested());

  // A child closes alone, and what it asks of its parent then is not forgotten.
  child.mayClose = true;
  child.SetCloseRequest(true);
  parent.onChildClosed = [&] { parent.SetCloseRequest(true); };
  // This round closes just the child; the request made by its closing waits for the next one,
  // which closes the parent and returns false.
  EXPECT_TRUE(parent.ProcessCloseRequest(requested));
  EXPECT_TRUE(child.IsClosed());
  EXPECT_TRUE(parent.IsCloseRequested());
  EXPECT_FALSE(parent.ProcessCloseRequest(requested));
  EXPECT_TRUE(parent.IsClosed());
}

// Its children are asked only once it closes itself, say because they are its steps.
TEST_F(ExecutableTest, MayHoldBackTheRequestsOfItsChildren) {
  struct Holding : Executable {
    using Executable::Executable;
    void ProcessChildCloseRequests(bool& granted) override {
      if (granted) Executable::ProcessChildCloseRequests(granted);
    }
  } parent(*this, "parent", &process);
  Executable child(*this, "child", &parent, true);
  parent.Open();
  child.SetCloseRequest(true);
  bool requested = false;
  EXPECT_TRUE(parent.ProcessCloseRequest(requested));
  EXPECT_TRUE(child.IsOpen());
  // Only now is the child's request passed to the base class, so the child closes first and the
  // parent after it.
  requested = true;
  EXPECT_FALSE(parent.ProcessCloseRequest(requested));
  EXPECT_EQ(TakeLog(), "+parent, +child, -child, -parent");
}

TEST_F(ExecutableTest, RunsInsideOneAnother) {
  Executable outer(*this, "outer", &process);
  Executable inner(*this, "inner", &outer);
  Post("ask", 0, [&] {
    Post("answer", 0, [&] {
      EXPECT_EQ(CExecutable::GetModalExecutable(), &inner);
      outer.SetCloseRequest(true);  // keeps until the outer loop goes on
      inner.SetCloseRequest(true);
    });
    // Its lower priority puts it behind the answer, and both loops end before its turn, so the log
    // lacks it.
    Post("idle", -1);
    inner.Run();
    EXPECT_EQ(CExecutable::GetModalExecutable(), &outer);
  });
  outer.Run();
  EXPECT_EQ(TakeLog(), "+outer, ask, +inner, answer, -inner, -outer");
  EXPECT_EQ(CExecutable::GetModalExecutable(), nullptr);
}

TEST_F(ExecutableTest, QuitEndsTheRunningLoopsAndIsPassedOn) {
  Executable outer(*this, "outer", &process);
  Executable inner(*this, "inner", &outer);
  Post("nest", 0, [&] {
    // The quit message is waiting when inner starts, so inner opens and closes at once.
    PostQuitMessage(7);
    inner.Run();
    // What is asked because of it stays up until it is answered.
    Executable question(*this, "question", &outer);
    Post("yes", 0, [&] { question.SetCloseRequest(true); });
    question.Run();
  });
  outer.Run();
  EXPECT_EQ(TakeLog(),
            "+outer, nest, +inner, -inner, +question, yes, -question, ~question, -outer");
  // The loops have met the message, yet it must still reach whoever runs outside them: once, with
  // its exit code 7.
  MSG message;
  ASSERT_TRUE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE));
  EXPECT_EQ(message.message, WM_QUIT);
  EXPECT_EQ(message.wParam, 7u);
  EXPECT_FALSE(PeekMessageW(&message, nullptr, WM_QUIT, WM_QUIT, PM_REMOVE));
}

}  // namespace
}  // namespace Vantor
