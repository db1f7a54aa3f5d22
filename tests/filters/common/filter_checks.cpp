#include "tests/filters/common/filter_checks.h"

#include "host/selectors.h"
#include "standin/host/module_memory.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace StandIn;

namespace {

template <typename Sample>
void FillPicture(Picture& picture, double fullScale)
{
    for (int32_t row = 0; row < picture.height; ++row) {
        Sample* sample = picture.Row<Sample>(row);
        for (int32_t column = 0; column < picture.width; ++column) {
            for (int32_t plane = 0; plane < picture.planes; ++plane)
                *sample++ =
                    static_cast<Sample>((row * 37 + column * 11 + plane * 71) % 256 / 255.0 * fullScale);
        }
    }
}

void ExpectClean(const FilterOutcome& outcome)
{
    for (const auto& [kind, count] : outcome.left)
        ADD_FAILURE() << count << " " << kind << " left open";
    for (const std::string& fault : outcome.faults)
        ADD_FAILURE() << fault;
}

struct Form {
    int32_t planes;
    int32_t depth;
};
constexpr Form kForms[] = {{1, 8}, {3, 8}, {4, 8}, {1, 16}, {3, 16}, {1, 32}, {3, 32}};

struct Size {
    int32_t width;
    int32_t height;
};
// The last ones are wider and higher than any tile.
constexpr Size kSizes[] = {{1, 1}, {2, 1}, {1, 2}, {3, 40}, {61, 47}, {2100, 3}, {3, 2100}};

class FilterCheck {
public:
    FilterCheck(const char* name, const Script& script, PictureMaker makePicture)
        : m_name(name)
        , m_script(script)
        , m_makePicture(makePicture)
    {
    }

    // False when the host doesn't offer the filter for such pictures.
    bool CheckForm(const Form& form)
    {
        for (const Size& size : kSizes) {
            SCOPED_TRACE(testing::Message() << size.width << " x " << size.height << ", " << form.planes
                                            << " planes of " << form.depth << " bits");
            Document document(m_makePicture(size.width, size.height, form.planes, form.depth));
            const FilterOutcome outcome = Filter(m_name).Run(document, {.script = m_script});
            if (!outcome.refusal.empty())
                return false;
            EXPECT_EQ(outcome.result, kNoError);
            ExpectClean(outcome);
        }
        return true;
    }

    void CheckRepetition(const Form& form)
    {
        SCOPED_TRACE("repeated");
        const Picture source = m_makePicture(61, 47, form.planes, form.depth);
        Document first(source);
        Filter filter(m_name);
        const FilterOutcome outcome = filter.Run(first, {.script = m_script});
        ASSERT_TRUE(outcome.recorded);

        Document again(source);
        EXPECT_TRUE(filter.Run(again, {.script = *outcome.recorded}).Succeeded());
        EXPECT_EQ(again.picture, first.picture);

        Document onOneThread(source);
        EXPECT_TRUE(Filter(m_name)
                        .Run(onOneThread, {.script = *outcome.recorded, .failure = {"PIThreadsInit", 1}})
                        .Succeeded());
        EXPECT_EQ(onOneThread.picture, first.picture);
    }

    // There is nothing to continue before the start; a start at once is prepared by the filter itself.
    void CheckOrder(const Form& form)
    {
        SCOPED_TRACE("out of order");
        Document document(m_makePicture(61, 47, form.planes, form.depth));
        constexpr int16_t selectors[] = {kFilter_Prepare, kFilter_Continue, kFilter_Finish,
                                         kFilter_Start,   kFilter_Continue, kFilter_Finish};
        const FilterOutcome outcome = Filter(m_name).Call(document, selectors, {.script = m_script});
        EXPECT_EQ(outcome.steps[0].result, kNoError);
        ExpectClean(outcome);
    }

    // No host has to show progress or to let the user stop. Without a way to get more pixels, only what the
    // host delivers by itself can be filtered.
    void CheckMissingCallbacks(const Form& form)
    {
        const Picture source = m_makePicture(1100, 3, form.planes, form.depth);
        Document good(source);
        const FilterOutcome goodOutcome = Filter(m_name).Run(good, {.script = m_script});
        ASSERT_TRUE(goodOutcome.recorded);
        const struct {
            const char* lack;
            void (*change)(FilterRecord& record);
            ResultCode failure;
        } cases[] = {
            {"no progress", [](FilterRecord& record) { record.progressProc = nullptr; }, kNoError},
            {"no abort", [](FilterRecord& record) { record.abortProc = nullptr; }, kNoError},
            {"no advance-state", [](FilterRecord& record) { record.advanceState = nullptr; },
             kHostLacksCapability},
        };
        for (const auto& c : cases) {
            SCOPED_TRACE(c.lack);
            Document document(source);
            const FilterOutcome outcome = Filter(m_name).Run(
                document, {.script = *goodOutcome.recorded, .changeFilterRecord = c.change});
            ExpectClean(outcome);
            EXPECT_TRUE(outcome.Succeeded() || outcome.result == c.failure) << outcome.result;
            EXPECT_EQ(document.picture, outcome.Succeeded() ? good.picture : source);
        }
    }

    void CheckFailures(const Form& form)
    {
        const Picture source = m_makePicture(61, 47, form.planes, form.depth);
        Document good(source);
        int32_t memoryBlocks = BlocksOfModule();
        const FilterOutcome goodOutcome = Filter(m_name).Run(good, {.script = m_script});
        ASSERT_TRUE(goodOutcome.recorded);
        const int32_t kept = goodOutcome.memoryBlocks - memoryBlocks;
        memoryBlocks = goodOutcome.memoryBlocks;

        const auto runFailing = [&](const Failure& failure, int32_t cancel) {
            Document document(source);
            // What it has recorded holds the random seeds, too.
            RunOptions options = {.script = *goodOutcome.recorded, .failure = failure, .cancel = cancel};
            Filter filter(m_name);
            const FilterOutcome outcome = filter.Run(document, options);
            ExpectClean(outcome);
            EXPECT_EQ(document.picture, outcome.Succeeded() ? good.picture : source);
            if (outcome.Succeeded()) {
                EXPECT_EQ(outcome.recorded.value_or(Script()).Entries().size(),
                          goodOutcome.recorded->Entries().size());
            }
            EXPECT_TRUE(failure.call != "advanceState" || outcome.result == kIoError);  // the host's code

            // The next run does as if nothing had been, and keeps no more memory than the first ever did.
            Document next(source);
            const FilterOutcome nextOutcome = filter.Run(next, {.script = options.script});
            EXPECT_EQ(next.picture, good.picture);
            EXPECT_EQ(nextOutcome.memoryBlocks - memoryBlocks, kept);
            memoryBlocks = nextOutcome.memoryBlocks;
            return outcome.result;
        };
        for (const auto& [call, count] : goodOutcome.calls) {
            // The first ones and the last show every place in the code.
            for (int32_t number = 1; number <= count;
                 number = number < 5 ? number + 1 : std::max(number + 1, count)) {
                SCOPED_TRACE(testing::Message() << call << " " << number << " failing");
                runFailing({call, number}, 0);
            }
        }
        const auto questions = goodOutcome.calls.find("abort");
        for (int32_t number = 1;
             questions != goodOutcome.calls.end() && number <= std::min(questions->second, 5); ++number) {
            SCOPED_TRACE(testing::Message() << "stopped at question " << number);
            EXPECT_NE(runFailing({}, number), kNoError);
        }
    }

private:
    const char* m_name;
    Script m_script;
    PictureMaker m_makePicture;
};

}  // namespace

Picture MakePicture(int32_t width, int32_t height, int32_t planes, int32_t depth)
{
    Picture picture(width, height, planes, depth);
    if (depth == 8)
        FillPicture<uint8_t>(picture, 255);
    else if (depth == 16)
        FillPicture<uint16_t>(picture, 32768);
    else
        FillPicture<float>(picture, 1);
    return picture;
}

Picture PlaneOf(const Picture& picture, int32_t plane)
{
    Picture single(picture.width, picture.height, 1, picture.depth);
    const int32_t bytes = picture.depth / 8;
    for (int32_t i = 0; i < picture.width * picture.height; ++i)
        std::copy_n(picture.samples.data() + (i * picture.planes + plane) * bytes, bytes,
                    single.samples.data() + i * bytes);
    return single;
}

void CheckFilter(const char* name, const Script& script, PictureMaker makePicture)
{
    FilterCheck check(name, script, makePicture);
    std::vector<Form> offered;
    std::ranges::copy_if(kForms, std::back_inserter(offered),
                         [&](const Form& form) { return check.CheckForm(form); });
    ASSERT_FALSE(offered.empty());
    check.CheckRepetition(offered.back());
    check.CheckOrder(offered.front());
    check.CheckMissingCallbacks(offered.front());
    check.CheckFailures(offered.front());
    check.CheckFailures(offered.back());
}
