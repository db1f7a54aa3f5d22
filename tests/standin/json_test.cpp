/*
 * Sends JSON texts through the parser and both writers, checks the place and wording of error
 * messages, and looks up members that aren't there.
 */
#include "standin/host/json.h"

#include <gtest/gtest.h>

using namespace StandIn;

TEST(Json, ReadsEveryKindOfValueAndWritesItBack)
{
    const char* texts[] = {
        "null",
        "true",
        "-120",
        "9223372036854775807",
        "1.5",
        "2.0",
        "1e-07",
        "[]",
        "{}",
        R"("a \"b\" \\ \u000a")",
        R"({"Angl": 120, "Pnts": [{"object": "Pnt ", "Hrzn": 0.5}, false], "Nm  ": "Füße"})",
    };
    // The texts are spelled just as the writer spells them, so the first check compares
    // characters. The members also have to keep their order, and 2.0 its fraction, which makes it
    // no integer.
    for (const char* text : texts) {
        EXPECT_EQ(WriteJson(ParseJson(text)), text);
        EXPECT_EQ(ParseJson(WriteIndentedJson(ParseJson(text))), ParseJson(text)) << text;
    }
    EXPECT_EQ(ParseJson(R"("\u00e9\ud83d\ude00\t\/")").Text(), "\xC3\xA9\xF0\x9F\x98\x80\t/");
    EXPECT_TRUE(ParseJson("2").IsInteger());
    EXPECT_FALSE(ParseJson("2.0").IsInteger());
}

TEST(Json, SaysWhereATextIsWrong)
{
    // Lines and columns count from 1. The five characters of "[1, 2" put the error in column 6,
    // just behind the text.
    const struct {
        const char* text;
        const char* message;
    } cases[] = {
        {"", "line 1, column 1: a value is missing"},
        {"{\n  \"a\": 1,\n  b: 2}", "line 3, column 3: a key in quotation marks is missing"},
        {"[1, 2", "line 1, column 6: a comma or ] is missing"},
        {"1 2", "line 1, column 3: nothing may follow the value"},
        {"\"abc", "line 1, column 5: the text has no closing quotation mark"},
        {R"("\ud83d")", "line 1, column 8: half a character: its other half is missing"},
    };
    for (const auto& c : cases) {
        try {
            ParseJson(c.text);
            ADD_FAILURE() << c.text;
        } catch (const JsonError& error) {
            EXPECT_STREQ(error.what(), c.message);
        }
    }
    // A parser that calls itself for each bracket needs a limit to its depth here, or the stack
    // runs out.
    EXPECT_THROW(ParseJson(std::string(100000, '[')), JsonError);
}

TEST(Json, AMissingMemberIsNull)
{
    const Json value = ParseJson(R"({"list": [1, 2]})");
    EXPECT_EQ(value["list"][1].Integer(), 2);
    // Looking into null gives null again, so a chain of lookups needs no check in between.
    EXPECT_TRUE(value["none"]["deeper"][7].IsNull());
    EXPECT_EQ(value["list"].Text(), "");
}
