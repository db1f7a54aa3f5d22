/*
 * Runs a filter once undisturbed and then again and again, each time with one host call failing or
 * one question answered with stop. The undisturbed run tells which calls there are and how often
 * they come, and gives the picture and the memory to compare with, so RunAll has to make it before
 * Fail or Cancel.
 */
#include "standin/every_failure.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

// Calls of a kind beyond this number repeat what the earlier ones have shown.
constexpr int32_t kMostOfAKind = 12;

bool CanFail(const std::string& call)
{
    return call != "abort" && call != "progress" && call != "event" && call != "host";
}

class FailingHost {
public:
    FailingHost(std::string_view plugIn, const Document& document, const RunOptions& options)
        : m_filter(plugIn)
        , m_document(document)
        , m_options(options)
        , m_expected(document)
    {
    }

    void RunAll()
    {
        m_filter.Run(m_expected, m_options);  // leaves behind what the filter keeps for good
        // Starts again from the original, since the first run has changed the picture.
        m_expected = m_document;
        m_normal = m_filter.Run(m_expected, m_options);
        ASSERT_TRUE(m_normal.Succeeded() && m_normal.IsClean()) << Describe(m_normal);
        for (const auto& [call, count] : m_normal.calls) {
            for (int32_t number = 1; number <= std::min(count, kMostOfAKind); ++number)
                CanFail(call) ? Fail(call, number) : Cancel(call, number);
        }
    }

private:
    FilterOutcome Run(const RunOptions& options, Document& document)
    {
        const FilterOutcome outcome = m_filter.Run(document, options);
        EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
        // More blocks than in the normal run would mean that the failure left memory behind.
        EXPECT_EQ(outcome.memoryBlocks, m_normal.memoryBlocks);
        return outcome;
    }

    void Fail(const std::string& call, int32_t number)
    {
        SCOPED_TRACE(call + " failed, number " + std::to_string(number));
        RunOptions options = m_options;
        options.failure = {call, number};
        Document document = m_document;
        const FilterOutcome outcome = Run(options, document);
        // These two calls return a code of their own, which the filter has to pass on unchanged.
        const bool hasOwnCode = call == "advanceState" || call == "sample";
        EXPECT_TRUE(!hasOwnCode || outcome.result == kIoError) << outcome.result;
        EXPECT_TRUE(!outcome.Succeeded() || document.picture == m_expected.picture) << "nobody noticed";
    }

    void Cancel(const std::string& call, int32_t number)
    {
        // The other calls that can't fail have no answer that stops a filter.
        if (call != "abort")
            return;
        SCOPED_TRACE("stopped at question " + std::to_string(number));
        RunOptions options = m_options;
        options.cancel = number;
        Document document = m_document;
        EXPECT_FALSE(Run(options, document).Succeeded());
    }

    Filter m_filter;
    // Only references, so the document and the options have to outlive the object.
    const Document& m_document;
    const RunOptions& m_options;
    Document m_expected;
    FilterOutcome m_normal = {};
};

}  // namespace

void ExpectEveryFailureIsReported(std::string_view plugIn, const Document& document,
                                  const RunOptions& options)
{
    FailingHost(plugIn, document, options).RunAll();
}
