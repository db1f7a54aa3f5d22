#include "foundation/run/process.h"

#include "foundation/files/entries.h"
#include "foundation/run/message.h"
#include "foundation/stream/container.h"
#include "foundation/text/string.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace Velmar {
namespace {

using testing::ElementsAre;

std::vector<int> order;

class Step : public CProcessEvent {
public:
    Step(int number, int8_t priority)
        : CProcessEvent(priority)
        , m_number(number)
    {
    }
    void Process() override { order.push_back(m_number); }

private:
    int m_number;
};

class Process : public testing::Test {
protected:
    Process() { order.clear(); }

    // Until nothing is left to do.
    void RunSteps(CProcess& process)
    {
        while (process.RunEventStep(CProcess::kStep_DontWait)) {
        }
    }
};

TEST_F(Process, RunsEventsByPriorityThenByAge)
{
    CProcess process;
    process.PostEvent(std::make_unique<Step>(1, 0));
    process.PostEvent(std::make_unique<Step>(2, 5));
    process.PostEvent(std::make_unique<Step>(3, 0));
    RunSteps(process);
    EXPECT_THAT(order, ElementsAre(2, 1, 3));
}

TEST_F(Process, TheOneBeforeIsCurrentAgainWhenAnotherDies)
{
    CProcess first;
    {
        CProcess second;
        EXPECT_EQ(CProcess::Current(), &second);
        first.MakeCurrent();
        EXPECT_EQ(CProcess::Current(), &first);
        second.MakeCurrent();
    }
    EXPECT_EQ(CProcess::Current(), &first);
}

TEST_F(Process, KnowsWhereItsCodeIs)
{
    CProcess process;
    EXPECT_TRUE(process.GetModuleFile().Exists());
    EXPECT_TRUE(process.GetModuleFolder().Exists());
    EXPECT_EQ(process.GetModuleFolder().GetChildPathBlock("tests.exe"),
              process.GetModuleFile().GetPathBlock());
}

TEST_F(Process, QuitStopsTheApplicationAndReachesTheHost)
{
    CProcess process;
    process.Enter();
    PostQuitMessage(3);
    while (!process.IsStopRequested() && process.HasPendingEvent())  // others may wait before it
        process.RunEventStep(CProcess::kStep_DontWait);
    EXPECT_TRUE(process.IsStopRequested());
    MSG message = {};
    ASSERT_TRUE(PeekMessageW(&message, nullptr, WM_QUIT, WM_QUIT, PM_REMOVE));
    EXPECT_EQ(message.wParam, 3u);
}

// Files go to a folder of the test's own.
class ProcessWithFolder : public CProcess {
public:
    ProcessWithFolder() { std::filesystem::create_directories(m_folder); }
    ~ProcessWithFolder() override { std::filesystem::remove_all(m_folder); }
    CDirectory GetPreferencesFolder() const override { return CDirectory(m_folder.wstring()); }

private:
    std::filesystem::path m_folder = std::filesystem::temp_directory_path() / L"Velmar prefs \u00e9";
};

TEST_F(Process, KeepsBlobsInFilesAndInTheRegistry)
{
    const auto forgetValues = [] { RegDeleteKeyW(HKEY_CURRENT_USER, L"Software\\Velmar Test"); };
    forgetValues();  // of a run that was stopped
    ProcessWithFolder process;
    const CString key = "$$$/Test/Key=Software^LVelmar Test";
    const CString value = "$$$/Test/Value=Blob";
    const CString file = "$$$/Test/File=Test Prefs.qxp";
    for (auto place : {CProcess::kPreferences_File, CProcess::kPreferences_Registry}) {
        CMemoryContainer blob;
        EXPECT_FALSE(process.ReadPreferences(key, value, file, blob, place));
        // An empty blob makes an empty file, but no value.
        EXPECT_EQ(process.WritePreferences(key, value, file, blob, place),
                  place == CProcess::kPreferences_File);
        EXPECT_FALSE(process.ReadPreferences(key, value, file, blob, place));

        blob.WriteUInt32(0x12345678);
        EXPECT_TRUE(process.WritePreferences(key, value, file, blob, place));
        CMemoryContainer read;
        EXPECT_TRUE(process.ReadPreferences(key, value, file, read, place));
        ASSERT_EQ(read.GetSize(), 4u);
        EXPECT_EQ(read.ReadUInt32(), 0x12345678u);
    }
    forgetValues();
}

}  // namespace
}  // namespace Velmar
