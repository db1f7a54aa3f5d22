/*
 * Looks up real volumes by drive number, by a directory on them and as the system volume, and
 * expects the same one each time. It needs a machine whose first fixed drive is C, with Windows on
 * it.
 */
#include "foundation/files/volume.h"

#include "foundation/error/exception.h"

#include <gtest/gtest.h>

namespace Velmar {
namespace {

TEST(Volume, IsFoundByItsDriveOrByWhatIsOnIt)
{
    const CVolume first(kVolume_Drive, 0);
    EXPECT_EQ(first.GetRootDirectory().GetPath(), "C:\\");
    EXPECT_TRUE(first.IsMounted());
    EXPECT_FALSE(first.IsCDROM() || first.IsNetwork() || first.IsFloppy());
    EXPECT_GE(first.GetTotalSpace(), first.GetFreeSpace());
    EXPECT_GT(first.GetFreeSpace(), 0u);

    EXPECT_EQ(CVolume(CDirectory(kFolder_Windows)), first);
    EXPECT_EQ(CVolume(kVolume_System), first);
    EXPECT_FALSE(CVolume().IsMounted());
    try {
        // Drives are numbered from 0, so the count itself is the first number without a drive.
        CVolume(kVolume_Drive, CountDrives());
        FAIL();
    } catch (const CSystemError& error) {
        EXPECT_EQ(error.GetCode(), static_cast<DWORD>(ERROR_INVALID_DRIVE));
    }
}

}  // namespace
}  // namespace Velmar
