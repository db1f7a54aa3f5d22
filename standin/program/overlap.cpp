// A host that saves in the background: on two threads every format writes files, while filters run on the
// first, with their dialogs and without. Each file has to be as the format writes it alone.

#include "foundation/base/platform.h"

#include "standin/direct/formats.h"
#include "standin/host/dialog_user.h"
#include "standin/host/files.h"
#include "standin/host/filter.h"
#include "standin/host/format.h"
#include "standin/host/host.h"
#include "standin/program/forms.h"
#include "standin/program/sample.h"
#include "standin/program/setup.h"

#include <atomic>
#include <chrono>
#include <iostream>
#include <thread>

namespace StandIn {

namespace {

using Clock = std::chrono::steady_clock;

// The size of the made-up picture, unless the command line names a picture or another size.
constexpr Point32 kUsualSize = {300, 400};

// What one format is compared with later: the document that it takes, and the bytes that it wrote
// while no other thread was saving. The reference points into the module's list of plug-ins, which
// has to outlive the sample.
struct Sample {
    const PlugIn& format;
    Document document;
    std::string file;  // as it becomes alone
};

// A folder that goes with its files.
class Folder {
public:
    Folder() { std::filesystem::create_directory(m_path); }
    ~Folder()
    {
        // With an error code, remove_all reports a failure there instead of throwing, which a
        // destructor mustn't do. What can't be removed then stays behind.
        std::error_code ignored;
        std::filesystem::remove_all(m_path, ignored);
    }
    Folder(const Folder&) = delete;
    Folder& operator=(const Folder&) = delete;

    std::filesystem::path operator/(const std::string& name) const { return m_path / name; }

private:
    // The process number keeps the folders of two programs that run at the same time apart.
    const std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("overlap" + std::to_string(GetCurrentProcessId()));
};

// Has to be done before the background threads start, as its files are the measure for theirs. The
// formats write the same file one after the other, and each is read back before the next one
// overwrites it.
std::vector<Sample> SaveAlone(const CommandLine& line, const Folder& folder)
{
    const Document original = SampleDocument(line, kUsualSize);
    const std::filesystem::path file = folder / "alone";
    std::vector<Sample> samples;
    for (const PlugIn& plugIn : ChosenModule(line).PlugIns()) {
        if (KindOf(plugIn) != "Format")
            continue;
        const PlugIn& format = FindFormat(ChosenModule(line), plugIn.name);
        Document document = DocumentFor(format, original, file, {});
        // DocumentFor may answer a document that it hasn't tried, so this write decides. A format
        // that fails here is left out of the samples and isn't saved in the background either.
        if (Format(format).Write(document, file).Succeeded())
            samples.push_back({format, std::move(document), ReadFile(file)});
    }
    return samples;
}

// Saves one sample after the other, on a thread of its own, until the object goes.
class BackgroundSaves {
public:
    // The samples are kept by reference and have to outlive the object. The two savers share them
    // but need a file each, or one would overwrite what the other is about to compare.
    BackgroundSaves(const std::vector<Sample>& samples, std::filesystem::path file)
        : m_samples(samples)
        , m_file(std::move(file))
    {
    }
    ~BackgroundSaves() { End(); }

    void End()
    {
        // Work looks at the flag between rounds, so the join waits until all samples of the round
        // are saved. A second call finds nothing to join, which lets the destructor follow an
        // explicit End. The counts are plain numbers: read them after End.
        m_ends = true;
        if (m_thread.joinable())
            m_thread.join();
    }
    int32_t Count() const { return m_count; }
    int32_t FailureCount() const { return m_failures; }

private:
    void Work()
    {
        const HostScope host;
        while (!m_ends) {
            for (const Sample& sample : m_samples)
                Save(sample);
        }
    }

    void Save(const Sample& sample)
    {
        Document document = sample.document;
        // The places alternate from save to save: at a count of 0 the record and the file name get
        // Place::OfItsOwn, at 1 Place::Anywhere, at 2 the first again.
        const Place place = m_count % 2 ? Place::Anywhere : Place::OfItsOwn;
        const FormatOutcome outcome =
            Format(sample.format).Write(document, m_file, {.formatRecord = place, .fileName = place});
        const bool isSame = outcome.Succeeded() && ReadFile(m_file) == sample.file;
        ++m_count;
        if (isSame && outcome.IsClean())
            return;
        ++m_failures;
        // Joined into one string beforehand, so that the line goes out in one piece while other
        // threads print too.
        std::cout << sample.format.name + ": " + Describe(outcome) +
                         (isSame ? "\n" : "; another file than alone\n");
    }

    const std::vector<Sample>& m_samples;
    const std::filesystem::path m_file;
    int32_t m_count = 0;
    int32_t m_failures = 0;
    std::atomic<bool> m_ends = false;
    // Has to stay the last member: the thread starts as soon as it is initialized, and Work uses
    // the members above.
    std::thread m_thread{[this] { Work(); }};
};

}  // namespace

// The order of the locals matters. They go in reverse, so the savers have joined their threads
// before the samples and the folder disappear, even when an exception ends the form early.
int RunOverlapForm(const CommandLine& line)
{
    const std::chrono::seconds duration(line.words.empty() ? 1 : ParseInteger(line.words[0]));
    const Folder folder;
    const std::vector<Sample> samples = SaveAlone(line, folder);
    const Document original = SampleDocument(line, kUsualSize);

    int32_t filterRuns = 0;
    int32_t failures = 0;
    DialogUser user(AcceptDialog);
    BackgroundSaves first(samples, folder / "first");
    BackgroundSaves second(samples, folder / "second");
    for (const auto end = Clock::now() + duration; Clock::now() < end;) {
        for (const PlugIn& plugIn : ChosenModule(line).PlugIns()) {
            // The time is looked at again before each filter, so a round may end halfway. A filter
            // that has begun still gets both its runs, with the dialog and without.
            if (KindOf(plugIn) != "Filter" || Clock::now() > end)
                continue;
            for (const PlayInfo playInfo : {kPlay_ShowDialog, kPlay_Silent}) {
                Document document = original;
                const FilterOutcome outcome = Filter(plugIn).Run(document, {.playInfo = playInfo});
                ++filterRuns;
                if (outcome.IsClean())
                    continue;
                ++failures;
                std::cout << plugIn.name + ": " + Describe(outcome) + "\n";
            }
        }
    }
    first.End();
    second.End();
    if (user.HasLeftOpen())
        std::cout << "a dialog stayed open, as the Enter key went elsewhere or didn't close it\n";
    failures += first.FailureCount() + second.FailureCount() + user.HasLeftOpen();
    std::cout << first.Count() + second.Count() << " files saved beside " << filterRuns
              << " runs of filters with " << user.DialogCount() << " dialogs; " << failures << " failures\n";
    return failures ? 1 : 0;
}

}  // namespace StandIn
