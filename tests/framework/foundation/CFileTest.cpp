/*
 * Checks files, folders and volumes as objects that name a place and ask the system about it when
 * needed, so they outlive what they name. A flag in the constructors decides whether a missing
 * entry is made. Most work happens in a TestFolder, which is also reached by its Linux path, while
 * the volume test mounts drive A through Platform::SetDrive. Failures are compared by their
 * numeric system codes.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CFile.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CVolume.h"
#include "framework/foundation/Clock.h"
#include "tests/framework/foundation/TestFolder.h"

namespace Vantor {
namespace {

std::string Text(const CString& text) { return std::string(text.GetUTF8()); }

TEST(CFile, KnowsItsNameAndPlace) {
  const TestFolder folder;
  const CDirectory sub(folder.Get(), "sub.d", true);
  CFile file(sub, "photo.jpeg", true);
  EXPECT_EQ(Text(file.GetName()), "photo.jpeg");
  EXPECT_EQ(Text(file.GetBaseName()), "photo");
  EXPECT_EQ(Text(file.GetExtension()), "jpeg");
  // The type code packs the extension's characters from the top byte down: 'j', 'p', 'e', 'g' give
  // 6A 70 65 67. A shorter one such as "d" is filled up with zero bytes.
  EXPECT_EQ(file.GetTypeCode(), 0x6A706567u);
  EXPECT_EQ(Text(sub.GetName()), "sub.d");
  EXPECT_EQ(sub.GetTypeCode(), 0x64000000u);
  EXPECT_EQ(CDirectory(file).GetWidePath(), sub.GetWidePath());
  // The number says how many levels to go up from the file: 2 leads past "sub.d" to the test
  // folder, and too many levels stop at the root.
  EXPECT_EQ(CDirectory(file, 2).GetWidePath(), folder.Get().GetWidePath());
  EXPECT_TRUE(CDirectory(file, 99).IsRoot());
  EXPECT_FALSE(sub.IsRoot());
  CDirectory parent;
  file.GetParentInto(parent);
  EXPECT_EQ(parent.GetWidePath(), sub.GetWidePath());

  // File times count units of 100 nanoseconds, so this is one minute.
  constexpr std::int64_t kMinute = 600'000'000;
  for (const std::uint64_t time :
       {file.GetCreationTime(), file.GetModificationTime(), file.GetAccessTime()}) {
    // The unsigned difference is cast to signed before abs, so a file time slightly ahead of the
    // clock also gives a small value.
    EXPECT_LT(std::abs(static_cast<std::int64_t>(GetSystemFileTime() - time)), kMinute);
  }

  EXPECT_TRUE(file.Exists() && sub.Exists());
  EXPECT_EQ(FailureOf([&] { CDirectory(sub).Delete(); }), 145u);  // not empty
  file.Delete();
  EXPECT_FALSE(file.Exists());
  // A file that is gone reports time 0 instead of failing.
  EXPECT_EQ(file.GetModificationTime(), 0u);
  // This works only after the file inside has been deleted.
  CDirectory(sub).Delete();
  EXPECT_FALSE(sub.Exists());
}

TEST(CFile, IsMadeOnlyWhenAskedAndNeverEmptied) {
  const TestFolder folder;
  EXPECT_EQ(FailureOf([&] { CFile(folder.Get(), "new", false); }), 2u);
  std::ofstream(folder.GetLinuxPath() / "old") << "text";
  // Asking for creation accepts a file that already exists and leaves its four bytes alone.
  EXPECT_TRUE(CFile(folder.Get(), "old", true).Exists());
  EXPECT_EQ(std::filesystem::file_size(folder.GetLinuxPath() / "old"), 4u);

  const CDirectory sub(folder.Get(), "sub", true);
  // A name already taken by the other kind of entry is an error, even when creation is asked for.
  EXPECT_EQ(FailureOf([&] { CFile(folder.Get(), "sub", true); }), 2u);
  EXPECT_EQ(FailureOf([&] { CDirectory(folder.Get(), "old", true); }), 267u);
  EXPECT_EQ(FailureOf([&] { CDirectory(folder.Get(), "missing", false); }), 267u);
  // Zero levels up takes the file's own path as a folder. As "x" is a file, nothing can be made
  // below it.
  const CDirectory missing(CFile(sub, "x", true), 0);
  EXPECT_EQ(FailureOf([&] { CFile(missing, "y", true); }), 3u);
}

// The user may choose any name; only keys are texts of ours.
TEST(CFile, LocalisesKeysButNoOtherNames) {
  const TestFolder folder;
  // Without a slash after the dollar signs this is no key, so it stays as typed. The name below is
  // a key and is replaced by the text after its '='.
  EXPECT_EQ(Text(CFile(folder.Get(), "$$$a=b", true).GetName()), "$$$a=b");
  EXPECT_EQ(Text(CFile(folder.Get(), "$$$/Test/Untitled=Untitled.3ds", true).GetName()),
            "Untitled.3ds");
  CService::DestroyAll();
}

TEST(CVolume, TellsWhatADriveIs) {
  const TestFolder folder;
  // Each call replaces what is mounted as drive A, which has index 0. The returned volume is
  // checked before the next call changes the drive.
  const auto volumeOn = [&](UINT type, std::uint64_t capacity) {
    Platform::SetDrive(
        'A',
        {.root = folder.GetLinuxPath(), .type = type, .label = u"Travel.2", .capacity = capacity});
    return CVolume::GetDrive(0);
  };
  const CVolume floppy = volumeOn(DRIVE_REMOVABLE, 1'474'560);
  EXPECT_TRUE(floppy.IsFloppy() && floppy.IsRemovableMedia());
  EXPECT_EQ(floppy.GetTotalBytes(), 1'474'560u);
  // One sector of 512 bytes more than the floppy above, on the same drive type: the capacity
  // decides.
  EXPECT_FALSE(volumeOn(DRIVE_REMOVABLE, 1'475'072).IsFloppy());
  const CVolume disc = volumeOn(DRIVE_CDROM, 0);
  EXPECT_TRUE(disc.IsCDROM() && disc.IsRemovableMedia() && !disc.IsRemote());
  const CVolume share = volumeOn(DRIVE_REMOTE, 0);
  EXPECT_TRUE(share.IsRemote() && !share.IsCDROM() && !share.IsRemovableMedia());
  const CVolume disk = volumeOn(DRIVE_FIXED, 0);
  EXPECT_TRUE(disk.IsFixed() && disk.Exists() && !disk.IsFloppy());
  // The root has no folder name of its own and takes the volume's label, including the part after
  // the dot.
  EXPECT_EQ(Text(disk.GetRootDirectory().GetName()), "Travel.2");
  EXPECT_EQ(disk.GetRootDirectory().GetDepth(), 0u);

  // Temporary files go to the user's folder where that is, else to the root.
  EXPECT_EQ(CDirectory::ForTemporaryFiles(disk).GetWidePath(), u"A:\\");
  const CDirectory temporary(EFolderKind::kTemporary);
  EXPECT_EQ(CDirectory::ForTemporaryFiles(CVolume(temporary)).GetWidePath(),
            temporary.GetWidePath());

  Platform::RemoveDrive('A');
  // The object outlives its drive and then answers with false, zero or an empty label. Only asking
  // for a drive index past the last one throws.
  EXPECT_FALSE(disk.Exists());
  EXPECT_EQ(disk.GetFreeBytes(), 0u);
  EXPECT_TRUE(disk.GetLabel().IsEmpty());
  EXPECT_EQ(FailureOf([] { CVolume::GetDrive(GetLogicalDriveCount()); }), 15u);
}

TEST(CVolume, KnowsThoseOfTheSystemAndOfTheProgram) {
  const auto holds = [](const CVolume& volume, EFolderKind kind) {
    // A volume holds a folder when the folder's path starts with the volume's root path.
    return volume.Exists() && CDirectory(kind).GetWidePath().starts_with(volume.GetRootPath());
  };
  EXPECT_TRUE(holds(CVolume::GetSystemVolume(), EFolderKind::kSystem));
  EXPECT_TRUE(holds(CVolume::GetCurrentVolume(), EFolderKind::kCurrent));
}

TEST(CDirectory, MakesTheWellKnownFolders) {
  for (const int kind : {0, 1, 2, 10, 11, 12, 13, 14, 15}) {
    const CDirectory folder(static_cast<EFolderKind>(kind));
    EXPECT_TRUE(folder.Exists()) << kind;
    EXPECT_TRUE(folder.GetWidePath().ends_with(u'\\')) << kind;
  }
}

}  // namespace
}  // namespace Vantor
