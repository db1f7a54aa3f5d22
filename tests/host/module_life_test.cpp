// The module's whole life in the host.

#include "foundation/error/service.h"
#include "standin/host/format.h"
#include "standin/host/host.h"
#include "tests/dialogs/dialog_run.h"
#include "tests/filters/common/filter_checks.h"
#include "tests/support/open_things.h"

#include <gtest/gtest.h>

#include <thread>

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

TEST(Module, HasAClassForEveryPlugInThatItDeclares)
{
    for (const PlugIn& plugIn : Module::Built().PlugIns()) {
        if (plugIn.properties.IsNull())
            continue;
        AboutRecord record = {};
        intptr_t data = 0;
        int16_t result = kNoError;
        plugIn.entry(0, &record, &data, &result);
        EXPECT_EQ(result, kNoError) << plugIn.name
                                    << " has no class: its plugin.cpp enters one, as Twirl's does";
    }
}

// Goes when the process has ended, as the library stays loaded as long.
std::filesystem::path CopyModule()
{
    static int32_t count;
    wchar_t program[MAX_PATH] = {};
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    const auto copy =
        std::filesystem::temp_directory_path() /
        ("Plug-ins " + std::to_string(GetCurrentProcessId()) + "_" + std::to_string(++count) + ".dll");
    std::filesystem::copy_file(std::filesystem::path(program).replace_filename("LumenoPlugins.dll"), copy);
    CreateFileW(copy.c_str(), DELETE, FILE_SHARE_READ | FILE_SHARE_DELETE, nullptr, OPEN_EXISTING,
                FILE_FLAG_DELETE_ON_CLOSE, nullptr);
    return copy;
}

TEST(ModuleLifeDisplay, LeavesNothingBehind)
{
    const Module& module = Module::Built();
    Filter filter(module.Find("Twirl"));
    // What the first runs make for all others stays: each shows the next of the busy pointer's pictures.
    for (int i = 0; i < 8; ++i)
        RunOnce(filter);
    const OpenThings before = CountOpenThings();
    for (int i = 0; i < 3; ++i)
        RunOnce(filter);
    EXPECT_EQ(CountOpenThings(), before);
    EXPECT_EQ(CountWindowClasses(GetModuleHandleW(L"LumenoPlugins.dll")), 0u);
}

TEST(ModuleLifeDisplay, DialogsMayBeOpenOnTwoThreads)
{
    const auto file =
        std::filesystem::temp_directory_path() / ("two_threads" + std::to_string(GetCurrentProcessId()));
    FormatOutcome saved;
    const auto saveMeanwhile = [&](HWND dialog) {
        std::thread user([] {
            EXPECT_TRUE(WaitForWindow(L"Targa Options"));
            PressKey(VK_RETURN);
        });
        {
            const HostScope host;
            Document document(MakePicture(60, 40, 3));
            saved = Format("Targa").Write(document, file, {.playInfo = kPlay_ShowDialog});
        }
        user.join();
        Click(FindControl(dialog, L"Button", L"OK"));
    };
    Filter filter("Twirl");
    Document document(MakePicture(60, 40, 3));
    const FilterOutcome twirled = RunWithDialog(filter, document, saveMeanwhile);
    EXPECT_TRUE(twirled.Succeeded() && twirled.IsClean()) << Describe(twirled);
    EXPECT_TRUE(saved.Succeeded() && saved.IsClean()) << Describe(saved);
    std::filesystem::remove(file);
}

TEST(ModuleLifeDisplay, ShowsWindowsBesideAnotherLibraryWithTheFramework)
{
    Velmar::CService::ShutDown();  // a test may have left classes of these names
    WNDCLASSW others = {};
    others.lpfnWndProc = DefWindowProcW;
    others.hInstance = GetModuleHandleW(nullptr);
    others.lpszClassName = L"Castora_WindowClass";
    ASSERT_TRUE(RegisterClassW(&others));
    Filter filter("Twirl");
    RunOnce(filter);
    EXPECT_TRUE(UnregisterClassW(others.lpszClassName, others.hInstance));
}

// Each time on a thread that is new to the module, and with so many requests refused from another one on,
// until each was.
template <typename Run>
void RunShortOfMemory(int32_t count, Run run)
{
    int32_t refused = 0;
    for (bool isRefused = true; isRefused;) {
        ++refused;
        std::thread([&] {
            const HostScope host;
            Document document(MakePicture(60, 40, 3));
            const Outcome outcome = run(document, {.failure = {"malloc", refused, count}});
            EXPECT_TRUE(outcome.IsClean())
                << count << " from request " << refused << " on: " << Describe(outcome);
            isRefused = outcome.calls.at("malloc") >= refused;
        }).join();
    }
    EXPECT_GT(refused, 10);
}

TEST(ModuleLife, NewThreadsMayBeShortOfMemory)
{
    const auto file =
        std::filesystem::temp_directory_path() / ("short_" + std::to_string(GetCurrentProcessId()));
    // Two refusals come first: only then the run-time library makes the lock of its reserve for exceptions.
    for (const int32_t count : {1, 2, INT32_MAX}) {
        RunShortOfMemory(count, [&](Document& document, const RunOptions& options) {
            return Format("Targa").Write(document, file, options);
        });
    }
    RunShortOfMemory(1, [](Document& document, const RunOptions& options) {
        return Filter("Twirl").Run(document, options);
    });
    std::filesystem::remove(file);
}

// What the OpenEXR library needs for all files must be there before the first one.
TEST(ModuleLife, TheFirstOpenEXRFileMayBeShortOfMemory)
{
    constexpr int32_t kStep = 12;
    const auto file =
        std::filesystem::temp_directory_path() / ("first_" + std::to_string(GetCurrentProcessId()));
    Document document(MakePicture(60, 40, 3, 32), kMode_RGB96);
    int32_t refused = 1;
    for (bool isRefused = true; isRefused; refused += kStep) {
        const Module module(CopyModule());
        Format format(module.Find("OpenEXR"));
        const RunOptions options = {.failure = {"malloc", refused}};
        isRefused = format.Write(document, file, options).calls.at("malloc") >= refused;
        EXPECT_TRUE(format.Write(document, file).Succeeded()) << "after request " << refused;
    }
    EXPECT_GT(refused, 10 * kStep);
    std::filesystem::remove(file);
}

TEST(ModuleLife, LoadsAnyNumberOfTimes)
{
    const auto copy = CopyModule();  // because other tests keep the module itself
    for (int i = 0; i < 3000; ++i)
        FreeLibrary(LoadLibraryW(copy.c_str()));
    const Module module(copy);
    Document document(MakePicture(100, 100, 3));
    EXPECT_EQ(Filter(module.Find("Twirl")).Run(document).result, kNoError);
}

}  // namespace
