/*
 * Runs the options dialog of the OpenEXR format once for reading and once for writing, then loads
 * the preferences again to see which setting each task kept. Dialog and ChooseRunLengths stand in
 * for a user who picks RLE and switches the transparency byte off. Both rounds share one folder,
 * so the second would show a value carried over from the first.
 */
#include "formats/openexr/plugin.h"

#include "foundation/files/entries.h"
#include "foundation/run/executable.h"
#include "host/selectors.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Project {
namespace {

// The process id keeps test programs that run at the same time out of each other's folder.
const std::filesystem::path kFolder =
    std::filesystem::temp_directory_path() / ("OpenEXR test " + std::to_string(GetCurrentProcessId()));

// Closes as soon as it runs.
struct Dialog : PFrameDialog {
    struct Executable : Velmar::CExecutable {
        Executable()
            : CExecutable(Velmar::CProcess::Current(), {}, true, true, false, false)
        {
        }
        bool Start() override { return false; }
    };

    Velmar::CExecutable& GetExecutable() override { return executable; }
    void PlaceAndShow() override {}
    void CopyWindowState(Velmar::CWindowState&) const override {}
    bool IsAccepted() const override { return true; }
    bool IsActive() const override { return true; }
    bool IsShown() const override { return true; }

    Executable executable;
};

class Format : public PFormatOpenEXR {
public:
    explicit Format(FormatRecord& record) { SetCall(kFormat_OptionsStart, &record, nullptr); }
    Velmar::CDirectory GetPreferencesFolder() const override { return Velmar::CDirectory(kFolder.wstring()); }
};

std::unique_ptr<PFrameDialog> ChooseRunLengths(Velmar::CExecutable&, const Velmar::CWindowState&)
{
    SetOpenEXROptionByte(false);
    SetOpenEXROptionValue(Imf::RLE_COMPRESSION);
    return std::make_unique<Dialog>();
}

}  // namespace

TEST(OpenEXRPreferences, EachDialogRemembersItsChoice)
{
    std::filesystem::create_directories(kFolder);
    OpenEXROptions options;
    auto* content = reinterpret_cast<char*>(&options);
    FormatRecord record = {};
    record.options = &content;

    for (const OpenEXRTask task : {OpenEXRTask::Read, OpenEXRTask::Write}) {
        Format format(record);
        format.ResetPreferences(task);
        format.RunDialog(ChooseRunLengths);
        // Clears what the dialog left in memory, so the values checked below must come from the
        // stored preferences. Read then expects false with PIZ, Write true with RLE.
        options = {};
        format.ResetPreferences(task);
        format.GetPreferences();
        EXPECT_EQ(options.alphaIsTransparency, task == OpenEXRTask::Write);
        EXPECT_EQ(options.compression,
                  task == OpenEXRTask::Write ? Imf::RLE_COMPRESSION : Imf::PIZ_COMPRESSION);
    }
    std::filesystem::remove_all(kFolder);
}

}  // namespace Project
