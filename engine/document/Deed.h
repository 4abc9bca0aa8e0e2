// One step of the undo history: a change that can be made, taken back and made again.
#pragma once

namespace Calvora {

class Deed {
 public:
  Deed(const Deed&) = delete;
  Deed& operator=(const Deed&) = delete;
  virtual ~Deed() = default;

  // Make the change, or take it back, unless that has been done. A step that throws on the way
  // counts as it did before.
  void Do();
  void Undo();
  bool IsDone() const { return done_; }

  virtual void Apply() = 0;
  virtual void Revert() = 0;

  // The history has dropped this step and nobody will ask it for what came before. Others may
  // still hold it: it lets go of steps that it refers to itself.
  virtual void ForgetPredecessors() {}

 protected:
  explicit Deed(bool done) : done_(done) {}  // done: records a change that was made already

 private:
  bool done_;
};

}  // namespace Calvora
