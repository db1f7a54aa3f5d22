// The module's whole life in the host.

#include "tests/dialogs/dialog_run.h"
#include "tests/filters/common/filter_checks.h"
#include "tests/support/open_things.h"

#include <gtest/gtest.h>

namespace {

using namespace StandIn;

// Both with its dialog and without.
void RunOnce(Filter& filter)
{
    Document document(MakePicture(100, 100, 3));
    EXPECT_EQ(filter.Run(document).result, kNoError);
    const auto accept = [](HWND) { PressKey(VK_RETURN); };
    EXPECT_EQ(RunWithDialog(filter, document, accept).result, kNoError);
}

TEST(ModuleLifeDisplay, LeavesNothingBehind)
{
    // A copy, because other tests keep the module itself.
    wchar_t program[MAX_PATH] = {};
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    const auto original = std::filesystem::path(program).replace_filename("LumenoPlugins.dll");
    const auto copy = std::filesystem::temp_directory_path() /
                      ("Plug-ins " + std::to_string(GetCurrentProcessId()) + ".dll");
    std::filesystem::copy_file(original, copy);
    {
        const Module module(copy);
        Filter filter(module.Find("Twirl"));
        // What the first runs make for all others stays: each shows the next of the busy pointer's pictures.
        for (int i = 0; i < 8; ++i)
            RunOnce(filter);
        const OpenThings before = CountOpenThings();
        for (int i = 0; i < 3; ++i)
            RunOnce(filter);
        EXPECT_EQ(CountOpenThings(), before);
    }
    const HMODULE library = GetModuleHandleW(copy.c_str());
    EXPECT_TRUE(FreeLibrary(library));
    EXPECT_FALSE(GetModuleHandleW(copy.c_str())) << "it is still in use";
    EXPECT_EQ(CountWindowClasses(library), 0u);
    std::filesystem::remove(copy);
}

}  // namespace
