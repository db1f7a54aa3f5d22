#include "host/callbacks/descriptors.h"

#include "standin/host/descriptors.h"
#include "standin/host/host.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

class DescriptorHelpers : public testing::Test {
protected:
    // The host is shared by the tests, so a failure planned by an earlier one must not linger.
    void SetUp() override { TheHost().calls.Start({}); }
    void TearDown() override
    {
        EXPECT_EQ(TheHost().descriptors.openReaders, 0);
        EXPECT_EQ(TheHost().descriptors.openWriters, 0);
        // A test may end with a descriptor still in place; it has to go before the handles are
        // counted.
        if (parameters.descriptor)
            handles->dispose(parameters.descriptor);
        EXPECT_EQ(TheHost().memory.HandleCount(), handlesBefore);
    }

    HandleProcs* handles = TheHandleProcs();
    size_t handlesBefore = TheHost().memory.HandleCount();
    DescriptorParameters parameters = {.version = 0,
                                       .playInfo = kPlay_Silent,
                                       .recordInfo = 0,
                                       .reserved = 0,
                                       .descriptor = nullptr,
                                       .write = TheWriteDescriptorProcs(),
                                       .read = TheReadDescriptorProcs()};
    ResultCode result = kNoError;
};

constexpr double kHorizontal[] = {0.25, -1, 7};
constexpr double kVertical[] = {0.5, 2, 8};

bool WriteThreePoints(void* handles, DescriptorParameters* parameters, DescriptorWriter* writer,
                      ResultCode* result)
{
    int32_t count = 3;
    // The count goes first, because ReadThreePoints takes it from the stream before the points.
    parameters->write->putCount(*writer, "Pts "_4cc, 3);
    const bool answer = WriteDescriptorPointList(static_cast<HandleProcs*>(handles), parameters->write,
                                                 *writer, "Pts "_4cc, count, kHorizontal, kVertical, *result);
    EXPECT_EQ(count, 3);
    return answer;
}

bool ReadThreePoints(void* handles, DescriptorParameters* parameters, DescriptorReader* reader,
                     ResultCode* result)
{
    FourCharCode key = 0, type = 0;
    int32_t flags = 0;
    uint32_t length = 0;
    EXPECT_TRUE(parameters->read->nextKey(*reader, &key, &type, &flags));
    parameters->read->getCount(*reader, &length);
    EXPECT_EQ(length, 3u);
    int32_t count = 3;
    double horizontal[3], vertical[3];
    const bool answer = ReadDescriptorPointEx(static_cast<HandleProcs*>(handles), parameters->read, *reader,
                                              count, horizontal, vertical, *result);
    EXPECT_EQ(count, 3);
    EXPECT_TRUE(std::ranges::equal(horizontal, kHorizontal));
    EXPECT_TRUE(std::ranges::equal(vertical, kVertical));
    return answer;
}

}  // namespace

TEST_F(DescriptorHelpers, PointsComeBackAsTheyWereWritten)
{
    // The first argument is passed on to the callback as its void pointer, the second is for the
    // helper itself.
    EXPECT_TRUE(WriteDescriptor(handles, handles, &parameters, WriteThreePoints, result));
    EXPECT_EQ(result, kNoError);
    ASSERT_TRUE(parameters.descriptor);
    EXPECT_TRUE(ReadDescriptor(handles, handles, &parameters, ReadThreePoints, result));
    EXPECT_EQ(result, kNoError);
    // Reading uses up the descriptor: the pointer is cleared, and TearDown would notice if the
    // handle were not freed.
    EXPECT_FALSE(parameters.descriptor);
}

TEST_F(DescriptorHelpers, SayWhenTheHostHasNothingToRead)
{
    const auto unexpected = [](void*, DescriptorParameters*, DescriptorReader*, ResultCode*) {
        ADD_FAILURE();
        return true;
    };
    // Nothing to read is no error: the answer is false and the result stays kNoError.
    EXPECT_FALSE(ReadDescriptor(nullptr, handles, &parameters, unexpected, result));
    EXPECT_EQ(result, kNoError);
    EXPECT_FALSE(ReadDescriptor(nullptr, handles, nullptr, unexpected, result));

    parameters.descriptor = TheHost().descriptors.NewHandle({{"Amnt", 1}});
    TheHost().calls.Start({"openReader", 1});
    EXPECT_FALSE(ReadDescriptor(nullptr, handles, &parameters, unexpected, result));
    EXPECT_EQ(result, kOutOfMemory);
}
