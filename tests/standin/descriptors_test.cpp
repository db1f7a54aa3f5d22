/*
 * Sends scripts through the host's descriptor procedures as a plug-in would and checks that
 * nothing is lost. Copy opens a reader on a handle, walks its keys and lets CopyValue pass each
 * value to a writer, whose closing yields the new handle. All of it happens between the StartRun
 * and EndRun of the fixture, which also fails a test that leaves something open.
 */
#include "standin/host/descriptors.h"

#include "standin/host/host.h"
#include "standin/host/run.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

class StandInDescriptors : public testing::Test {
protected:
    StandInDescriptors() { StartRun({}, m_document); }
    ~StandInDescriptors() override
    {
        Outcome outcome;
        // Runs before the members are destroyed, so the document is still there when the run ends.
        EndRun(outcome);
        EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
    }

    // Reads a script key by key and writes what it finds into a new one.
    Script Copy(const Script& script);
    void CopyValue(DescriptorReader reader, FourCharCode key, const Value& value, DescriptorWriter writer);

    template <typename Get, typename Put>
    void CopyHandle(Get get, Put put, DescriptorReader reader, FourCharCode key, DescriptorWriter writer)
    {
        Handle handle = nullptr;
        EXPECT_EQ(get(reader, &handle), kNoError);
        EXPECT_EQ(put(writer, key, handle), kNoError);
        // The handle stays the caller's after the put, so it is disposed of here for each kind
        // that uses one.
        TheHandleProcs()->dispose(handle);
    }

    Document m_document{Picture()};
    const ReadDescriptorProcs& m_read = *TheReadDescriptorProcs();
    const WriteDescriptorProcs& m_write = *TheWriteDescriptorProcs();
};

Script StandInDescriptors::Copy(const Script& script)
{
    const Handle source = TheHost().descriptors.NewHandle(script);
    const DescriptorReader reader = m_read.open(source, nullptr);
    const DescriptorWriter writer = m_write.open();
    FourCharCode key = 0, type = 0;
    int32_t flags = 0;
    while (m_read.nextKey(reader, &key, &type, &flags)) {
        // The kind is taken from the original script, so a reader that returns another kind fails
        // in the matching get.
        const Value& value = *script.Find(key);
        const auto* list = value.As<Value::List>();
        if (!list) {
            CopyValue(reader, key, value, writer);
            continue;
        }
        uint32_t count = 0;
        EXPECT_EQ(m_read.getCount(reader, &count), kNoError);
        // The count goes first, then as many values under the same key. An empty list has just the
        // count, and needs it to appear in the copy at all.
        EXPECT_EQ(m_write.putCount(writer, key, count), kNoError);
        for (const Value& item : *list)
            CopyValue(reader, key, item, writer);
    }
    m_read.close(reader);
    Handle copy = nullptr;
    m_write.close(writer, &copy);
    // A copy of the script, taken while the handle that holds it still exists.
    const Script result = *TheHost().descriptors.Find(copy);
    TheHandleProcs()->dispose(source);
    TheHandleProcs()->dispose(copy);
    return result;
}

void StandInDescriptors::CopyValue(DescriptorReader reader, FourCharCode key, const Value& value,
                                   DescriptorWriter writer)
{
    int32_t integer = 0;
    double number = 0;
    uint8_t flag = 0;
    FourCharCode code = 0;
    // The branch has to fit the kind, because the get is what moves a list on to its next item. A
    // kind without a branch would be missing from the copy, and the comparison would fail.
    if (value.As<int32_t>()) {
        EXPECT_EQ(m_read.getInteger(reader, &integer), kNoError);
        m_write.putInteger(writer, key, integer);
    } else if (value.As<double>()) {
        EXPECT_EQ(m_read.getFloat(reader, &number), kNoError);
        m_write.putFloat(writer, key, &number);
    } else if (value.As<bool>()) {
        EXPECT_EQ(m_read.getBoolean(reader, &flag), kNoError);
        m_write.putBoolean(writer, key, flag);
    } else if (value.As<UnitFloat>()) {
        EXPECT_EQ(m_read.getUnitFloat(reader, &code, &number), kNoError);
        m_write.putUnitFloat(writer, key, code, &number);
    } else if (value.As<Enumeration>()) {
        EXPECT_EQ(m_read.getEnumeration(reader, &code), kNoError);
        // The reader hands out the value but not its type, so the type written is arbitrary and
        // isn't compared.
        m_write.putEnumeration(writer, key, "Type"_4cc, code);
    } else if (value.As<std::string>()) {
        CopyHandle(m_read.getText, m_write.putText, reader, key, writer);
    } else if (value.As<Data>()) {
        CopyHandle(m_read.getData, m_write.putData, reader, key, writer);
    } else if (value.As<FileName>()) {
        CopyHandle(m_read.getFile, m_write.putFile, reader, key, writer);
    } else if (value.As<Reference>()) {
        CopyHandle(m_read.getReference, m_write.putReference, reader, key, writer);
    } else if (value.As<Object>()) {
        Handle object = nullptr;
        EXPECT_EQ(m_read.getObject(reader, &code, &object), kNoError);
        m_write.putObject(writer, key, code, object);
        TheHandleProcs()->dispose(object);
    }
}

}  // namespace

TEST_F(StandInDescriptors, EveryKindOfValueSurvives)
{
    // The data starts with a zero byte, so its length of 3 is given; otherwise the string would
    // end before it began.
    const Script script = {
        {"Whol", -5},
        {"Flot", 0.25},
        {"Flag", true},
        {"Unit", UnitFloat{"#Prc", 50}},
        {"Enum", Enumeration{"PnVs"}},
        {"Text", "a text"},
        {"Data", Data{std::string("\0\1\2", 3)}},
        {"File", FileName{u"C:\\\u00DCber\\map.qxd"}},
        {"Ref", Reference{"Path", "Path 1"}},
        {"Pnt", Object{"Pnt", {{"Hrzn", 1.5}, {"Vrtc", 2.5}}}},
        {"List", Value::List{Object{"Pnt", {{"Hrzn", 1.0}}}, Object{"Pnt", {{"Hrzn", 2.0}}}}},
        {"None", Value::List{}},
    };
    EXPECT_EQ(Copy(script), script);
}

TEST_F(StandInDescriptors, NumbersArePinnedAndKindsAreChecked)
{
    // The value 500 lies above both ranges, so pinning gives their upper ends, 100 and 99.5, and
    // still counts as success.
    const Handle handle = TheHost().descriptors.NewHandle({{"Numb", 500}});
    const DescriptorReader reader = m_read.open(handle, nullptr);
    FourCharCode key = 0, type = 0;
    int32_t flags = 0, integer = 0;
    double number = 0;
    uint8_t flag = 0;
    const double least = 0, most = 99.5;
    EXPECT_NE(m_read.getInteger(reader, &integer), kNoError);  // before the first key
    ASSERT_TRUE(m_read.nextKey(reader, &key, &type, &flags));
    EXPECT_EQ(m_read.getPinnedInteger(reader, -9, 100, &integer), kNoError);
    EXPECT_EQ(integer, 100);
    EXPECT_EQ(m_read.getPinnedFloat(reader, &least, &most, &number), kNoError);  // a whole number will do
    EXPECT_EQ(number, 99.5);
    EXPECT_NE(m_read.getBoolean(reader, &flag), kNoError);
    // There was one key, so the walk ends here.
    EXPECT_FALSE(m_read.nextKey(reader, &key, &type, &flags));
    m_read.close(reader);
    TheHandleProcs()->dispose(handle);
}
