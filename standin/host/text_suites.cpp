#include "standin/host/text_suites.h"

#include "foundation/base/platform.h"

#include "standin/host/host.h"

#include <algorithm>

namespace StandIn {

namespace {

int32_t MakeFromUnicode(const char16_t* text, uint32_t units, ZString* string)
{
    *string =
        TheHost().calls.Enter("ZStringSuite.makeFromUnicode") ? nullptr : NewZString({text, text + units});
    return *string ? kNoError : kOutOfMemory;
}

int32_t Release(ZString string)
{
    delete string;
    --TheHost().texts.openStrings;
    return kNoError;
}

uint32_t GetLength(ZString string)
{
    return static_cast<uint32_t>(string->text.size() + 1);
}

int32_t CopyText(ZString string, uint32_t units, char16_t* text)
{
    if (TheHost().calls.Enter("ZStringSuite.copy") || units < GetLength(string))
        return kParameterError;
    std::copy_n(string->text.c_str(), GetLength(string), text);
    return kNoError;
}

ZStringSuite MakeZStringSuite()
{
    return {.makeFromUnicode = MakeFromUnicode,
            .blank1 = {},
            .release = Release,
            .blank2 = {},
            .getLength = GetLength,
            .copy = CopyText};
}

int32_t FindTranslation(PluginRef plugIn, const char* key, ZString* string)
{
    Host& host = TheHost();
    if (plugIn != ThePluginRef())
        host.calls.Blame("ZStringDictionarySuite.find: that isn't the plug-in");
    const auto translation = host.texts.translations.find(key);
    if (host.calls.Enter("ZStringDictionarySuite.find") || translation == host.texts.translations.end())
        return kParameterError;
    *string = NewZString(translation->second);
    return kNoError;
}

int32_t GetPath(Handle file, char16_t* path, int32_t capacity)
{
    const std::u16string text = FileOf(file).path.u16string();
    if (TheHost().calls.Enter("UtilitiesSuite.pathFromFile") || static_cast<int64_t>(text.size()) >= capacity)
        return kParameterError;
    std::copy_n(text.c_str(), text.size() + 1, path);
    return kNoError;
}

int32_t MakeFile(const char16_t* path, Handle* file)
{
    *file = TheHost().calls.Enter("UtilitiesSuite.fileFromPath") ? nullptr : NewFileHandle({path});
    return *file ? kNoError : kParameterError;
}

// The translation, or else what the key itself says after its "=".
int32_t Localize(const uint8_t* key, char16_t* text, int32_t capacity)
{
    const std::string name(reinterpret_cast<const char*>(key) + 1, *key);
    const auto& translations = TheHost().texts.translations;
    const auto translation = translations.find(name);
    const std::u16string found =
        translation == translations.end() ? Utf16Of(name.substr(name.find('=') + 1)) : translation->second;
    const size_t units = std::min(found.size(), static_cast<size_t>(capacity - 1));
    std::copy_n(found.data(), units, text);
    text[units] = 0;
    return static_cast<int32_t>(units + 1);
}

}  // namespace

ZString NewZString(std::u16string text)
{
    ++TheHost().texts.openStrings;
    return new HostZString{std::move(text)};
}

std::string Utf8Of(std::u16string_view text)
{
    const auto* units = reinterpret_cast<const wchar_t*>(text.data());
    const int count = static_cast<int>(text.size());
    std::string result(WideCharToMultiByte(CP_UTF8, 0, units, count, nullptr, 0, nullptr, nullptr), '\0');
    WideCharToMultiByte(CP_UTF8, 0, units, count, result.data(), static_cast<int>(result.size()), nullptr,
                        nullptr);
    return result;
}

std::u16string Utf16Of(std::string_view text)
{
    const int count = static_cast<int>(text.size());
    std::u16string result(MultiByteToWideChar(CP_UTF8, 0, text.data(), count, nullptr, 0), u'\0');
    MultiByteToWideChar(CP_UTF8, 0, text.data(), count, reinterpret_cast<wchar_t*>(result.data()),
                        static_cast<int>(result.size()));
    return result;
}

const ZStringSuite* TheZStringSuite()
{
    static const ZStringSuite suite = MakeZStringSuite();
    return &suite;
}

const ZStringSuite2* TheZStringSuite2()
{
    static const ZStringSuite2 suite = {MakeZStringSuite()};
    return &suite;
}

const ZStringDictionarySuite* TheZStringDictionarySuite()
{
    static const ZStringDictionarySuite suite = {.blank = {}, .find = FindTranslation};
    return &suite;
}

const UtilitiesSuite* TheUtilitiesSuite()
{
    static const UtilitiesSuite suite = {
        .pathFromFile = GetPath, .fileFromPath = MakeFile, .blank = {}, .localize = Localize};
    return &suite;
}

const QuorvaneSuite* TheQuorvaneSuite()
{
    static const QuorvaneSuite suite = {.blank = {}, .localize = Localize};
    return &suite;
}

}  // namespace StandIn
