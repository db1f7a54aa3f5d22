/*
 * Turns JSON into a script and back and expects the same JSON, then checks that unsuitable JSON is
 * refused.
 */
#include "standin/host/script_json.h"

#include <gtest/gtest.h>

using namespace StandIn;

TEST(ScriptJson, EveryKindOfValueComesBack)
{
    const Json json = ParseJson(R"({
        "Angl": 120, "Amnt": 1.5, "Rndm": true, "Lns ": {"enum": "PnVs"}, "Text": "words",
        "Rds ": {"unit": "#Prc", "value": 50.0}, "FlrC": {"object": "Pnt ", "Hrzn": 0.5, "Vrtc": 0.25},
        "Map ": {"file": "/maps/map.qxd"}, "Data": {"data": "00ff7a"}, "Crv ": [1, {"enum": "On  "}, [2.5]],
        "Chnl": {"reference": "Chnl", "name": "Red"}
    })");
    const Script script = ScriptFromJson(json);
    // The key in the JSON is "Lns " with a space, and Find gets along without it.
    EXPECT_EQ(*script.Find("Lns"), Value(Enumeration{"PnVs"}));
    EXPECT_EQ(*script.Find("Rds"), Value(UnitFloat{"#Prc", 50}));
    // The length is given because the first byte is zero and would otherwise end the string.
    EXPECT_EQ(script.Find("Data")->As<Data>()->bytes, std::string("\0\xFFz", 3));
    EXPECT_EQ(JsonFromScript(script), json);
}

TEST(ScriptJson, RefusesWhatIsNoValue)
{
    // The number exceeds 2147483647, g is no hexadecimal digit, and "Longer" has more than four
    // characters.
    for (const char* text :
         {"null", "3000000000", R"({"colour": 1})", R"({"data": "0g"})", R"({"enum": "Longer"})"})
        EXPECT_THROW(ValueFromJson(ParseJson(text)), std::invalid_argument) << text;
    EXPECT_THROW(ScriptFromJson(ParseJson("[1]")), std::invalid_argument);
}
