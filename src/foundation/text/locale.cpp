/*
 * Answers which language the interface speaks, which font face and least size suit it, and which
 * characters numbers use. The interface language comes from a translation or else from a table
 * that maps the system's language numbers to locale names. The font questions prefer the
 * application object's language, while separators and signs come from the user's locale. Results
 * held in function statics are found at the first call and stay, so later changes to the system's
 * settings don't show in them.
 */
#include "foundation/text/locale.h"

#include "foundation/base/platform.h"
#include "foundation/run/process.h"
#include "foundation/text/string_iterator.h"

#include <algorithm>
#include <initializer_list>
#include <iterator>

namespace Velmar {

namespace {

struct InterfaceLocale {
    const char* name;
    std::initializer_list<uint16_t> languages;  // as the system numbers them
};

// Every language that isn't here gets the English interface.
constexpr InterfaceLocale kInterfaceLocales[] = {
    {"ar_AE",
     {0x0001, 0x0401, 0x0801, 0x0C01, 0x1001, 0x1401, 0x1801, 0x1C01, 0x2001, 0x2401, 0x2801, 0x2C01, 0x3001,
      0x3401, 0x3801, 0x3C01, 0x4001}},
    {"ar_AR", {0x0429}},
    {"es_ES",
     {0x042D, 0x0403, 0x0456, 0x000A, 0x2C0A, 0x400A, 0x340A, 0x240A, 0x140A, 0x1C0A, 0x300A, 0x440A,
      0x100A, 0x480A, 0x080A, 0x4C0A, 0x180A, 0x3C0A, 0x280A, 0x500A, 0x0C0A, 0x040A, 0x380A, 0x200A}},
    {"zh_TW", {0x0404, 0x0C04, 0x1004, 0x1404}},
    {"zh_CN", {0x0804}},
    {"cs_CZ", {0x0405}},
    {"da_DK", {0x0006, 0x0406}},
    {"nl_NL", {0x0013, 0x0413, 0x0813}},
    {"fi_FI", {0x040B}},
    {"fr_FR", {0x000C, 0x040C, 0x080C, 0x0C0C, 0x100C, 0x140C, 0x180C}},
    {"de_DE", {0x0007, 0x0407, 0x0807, 0x0C07, 0x1007, 0x1407}},
    {"el_GR", {0x0008, 0x0408}},
    {"he_IL", {0x040D}},
    {"hu_HU", {0x040E}},
    {"it_IT", {0x0010, 0x0410, 0x0810}},
    {"ja_JP", {0x0011, 0x0411}},
    {"ko_KR", {0x0012, 0x0412}},
    {"no_NO", {0x0014, 0x0414, 0x0814}},
    {"pl_PL", {0x0415}},
    {"pt_BR", {0x0016, 0x0416, 0x0816}},
    {"ro_RO", {0x0418, 0x8418}},
    {"ru_RU", {0x0419, 0x0819}},
    {"sv_SE", {0x001D, 0x081D, 0x041D}},
    {"th_TH", {0x041E}},
    {"tr_TR", {0x041F}},
    {"uk_UA", {0x0422}},
    {"vi_VI", {0x042A}},
};

struct NumberCharacters {
    char32_t decimalSeparator;
    char32_t thousandsSeparator;
    char32_t positiveSign;
    char32_t negativeSign;
};

// The first character of the locale's text; one of more than two characters can't be meant.
char32_t ReadLocaleCharacter(LCTYPE type, char32_t standard)
{
    // Room for two UTF-16 units and the terminating zero, so that a surrogate pair fits; a longer
    // text makes the call fail, and the standard character is taken.
    wchar_t text[3];
    if (GetLocaleInfoW(LOCALE_USER_DEFAULT, type, text, std::size(text)) == 0 || text[0] == 0)
        return standard;
    return CStringIterator(CString(text)).GetChar();
}

const NumberCharacters& LoadLocaleSeparators()
{
    static const NumberCharacters characters = {
        ReadLocaleCharacter(LOCALE_SDECIMAL, '.'),
        ReadLocaleCharacter(LOCALE_STHOUSAND, ','),
        ReadLocaleCharacter(LOCALE_SPOSITIVESIGN, '+'),
        ReadLocaleCharacter(LOCALE_SNEGATIVESIGN, '-'),
    };
    return characters;
}

CString DetermineUiLanguage()
{
    CString language("$$$/Velmar/Language=<default>");
    // The default text comes back where no translation names a locale, and only then does the
    // system's language decide. A translation that is empty ends as en_US.
    if (language.Localize() == "<default>")
        language = FindInterfaceLocale(GetUserDefaultUILanguage());
    return language.IsEmpty() ? CString("en_US") : language;
}

}  // namespace

const char* FindInterfaceLocale(uint16_t language)
{
    // The first entry that lists the number wins: 0x0C07 gives de_DE. The name points at a
    // literal, so the caller must not free it.
    for (const InterfaceLocale& locale : kInterfaceLocales)
        if (std::ranges::find(locale.languages, language) != locale.languages.end())
            return locale.name;
    return "en_US";
}

CString GetUiLanguage()
{
    // Translations must be within reach before the first call, since the language found then is
    // kept.
    static const CString language = DetermineUiLanguage();
    return language;
}

CString CurrentUiLanguage()
{
    const CProcess* process = CProcess::Current();
    return process ? process->GetUiLanguage() : GetUiLanguage();
}

double GetMinimumFontSize(double size)
{
    const CString language = CurrentUiLanguage();
    // With ja_JP a size of 9 becomes 11 and 14 stays 14; both Chinese locales raise 9 to 12.
    if (language.StartsWithCString("ja", false) || language.StartsWithCString("ko", false))
        return std::max(size, 11.0);
    return language.StartsWithCString("zh", false) ? std::max(size, 12.0) : size;
}

CString GetDefaultFontFace()
{
    return CurrentUiLanguage().StartsWithCString("zh_CN", false) ? "NSimSun-18030" : "Tahoma";
}

char32_t GetDecimalSeparator()
{
    return LoadLocaleSeparators().decimalSeparator;
}

char32_t GetThousandsSeparator()
{
    return LoadLocaleSeparators().thousandsSeparator;
}

char32_t GetPositiveSign()
{
    return LoadLocaleSeparators().positiveSign;
}

char32_t GetNegativeSign()
{
    return LoadLocaleSeparators().negativeSign;
}

char32_t GetPercentSign()
{
    return '%';
}

uint8_t GetSystemFontCharSet()
{
    static const uint8_t charSet = [] {
        LOGFONTW font;
        // GetObjectW answers 0 when it fails and leaves the font unfilled, so lfCharSet is read
        // only after a success.
        const bool isRead = GetObjectW(GetStockObject(SYSTEM_FONT), sizeof font, &font) != 0;
        return isRead ? font.lfCharSet : uint8_t{DEFAULT_CHARSET};
    }();
    return charSet;
}

uint32_t GetAnsiCodePage()
{
    return GetACP();
}

}  // namespace Velmar
