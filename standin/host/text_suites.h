#pragma once
// The host's texts: its own string objects, the translations of the plug-ins' localisation keys, and the
// paths of its files.

#include "host/suites.h"

#include <map>
#include <string>

struct HostZString {
    std::u16string text;
};

namespace StandIn {

struct Texts {
    std::map<std::string, std::u16string> translations = {};  // by the whole key, with its default
    int32_t openStrings = 0;
};

ZString NewZString(std::u16string text);  // the caller, or the plug-in that gets it, releases it
std::string Utf8Of(std::u16string_view text);
std::u16string Utf16Of(std::string_view text);

const ZStringSuite* TheZStringSuite();
const ZStringSuite2* TheZStringSuite2();
const ZStringDictionarySuite* TheZStringDictionarySuite();
const UtilitiesSuite* TheUtilitiesSuite();
const QuorvaneSuite* TheQuorvaneSuite();

}  // namespace StandIn
