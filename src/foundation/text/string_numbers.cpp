// Numbers as text. The process's own locale has no say: the conversions know only ".", and the separator that
// the user chose in the system is put in or taken out beside them.
#include "foundation/text/string.h"

#include "foundation/text/locale.h"
#include "foundation/text/string_iterator.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>

namespace Velmar {

namespace {

// Room for the largest double and as many decimals as it can have.
constexpr size_t kLongestNumber = 1536;
// The smallest double, 2^-1074, has this many decimals. With a sign, 309 digits before the point
// and the point itself that makes 1385 characters, which fit in kLongestNumber.
constexpr int kMostDecimals = 1074;

template <class... Format>
CString Print(Format... format)
{
    std::array<char, kLongestNumber> text;
    // to_chars writes no terminating zero, so the length comes from result.ptr.
    const auto result = std::to_chars(text.data(), text.data() + text.size(), format...);
    return CString::CreateFromBytes(text.data(), result.ptr - text.data());
}

double RoundToDecimals(double value, int decimals)
{
    const double power = std::pow(10.0, decimals);
    const double scaled = value * power;
    // Halves go away from zero: with 0 decimals 2.5 becomes 3 and -2.5 becomes -3. If the power or
    // the product overflows, the result isn't finite and the value is returned unrounded.
    const double rounded = (value >= 0 ? std::floor(scaled + 0.5) : std::ceil(scaled - 0.5)) / power;
    return std::isfinite(rounded) ? rounded : value;
}

CString& ReplaceLast(CString& text, char32_t from, char32_t to)
{
    CStringIterator last = text.GetEndPosition();
    return from != to && last.FindPrevious(from) ? text.ReplaceCharsWithRepeated(last, 1, to, 1) : text;
}

double ParseNumber(std::string_view text)
{
    // Text of nothing but white space gives npos, which min turns into the whole length.
    text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+'))
        text.remove_prefix(1);
    // from_chars would also accept "inf", "nan" or a second minus sign; here these give 0.
    if (!text.starts_with('.') && text.find_first_of("0123456789") != 0)
        return 0;
    double value = 0;
    // Reading stops at the first character that doesn't fit, so "12abc" gives 12. The leading sign
    // is gone by now, so a "-" in what was read belongs to the exponent: 1e999 becomes infinity,
    // 1e-999 stays 0.
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    // Out of range leaves the value alone: it is too large, or so small that it is 0.
    if (result.ec == std::errc::result_out_of_range &&
        std::string_view(text.data(), result.ptr).find('-') == text.npos)
        value = std::numeric_limits<double>::infinity();
    return isNegative ? -value : value;
}

uint64_t ParseDigits(std::string_view text)
{
    uint64_t value = 0;
    // A byte other than 1 to 9 counts as the digit 0, and a value beyond 64 bits wraps.
    for (const char byte : text)
        value = value * 10 + (byte >= '1' && byte <= '9' ? byte - '0' : 0);
    return value;
}

}  // namespace

CString CString::FromDouble(double value, int decimals, bool fixed)
{
    return FromDoubleRaw(value, decimals, fixed).LocalizeDecimalPoint();
}

CString CString::FromDoubleRaw(double value, int decimals, bool fixed)
{
    value = RoundToDecimals(value, decimals);
    // With two decimals, 2.5 becomes "2.50" when fixed and "2.5" otherwise.
    return fixed ? Print(value, std::chars_format::fixed, std::clamp(decimals, 0, kMostDecimals))
                 : FromDoubleGRaw(value);
}

CString CString::FromDoubleG(double value)
{
    return FromDoubleGRaw(value).LocalizeDecimalPoint();
}

CString CString::FromDoubleGRaw(double value)
{
    // Few enough digits to hide binary rounding: 0.1 + 0.2 prints as 0.3. From 1e13 on the
    // exponent form is used.
    constexpr int kDigits = 13;
    return Print(value, std::chars_format::general, kDigits);
}

CString CString::FromInt64(int64_t value)
{
    return Print(value);
}

CString CString::FromUInt64(uint64_t value)
{
    return Print(value);
}

CString& CString::LocalizeDecimalPoint()
{
    return ReplaceLast(*this, '.', GetDecimalSeparator());
}

CString& CString::NormalizeDecimalPoint()
{
    return MapFullWidthDigits().ReplaceDecimalSeparators();
}

CString& CString::MapFullWidthDigits()
{
    return MapChars(U"\uFF10\uFF11\uFF12\uFF13\uFF14\uFF15\uFF16\uFF17\uFF18\uFF19", U"0123456789", 10);
}

CString& CString::ReplaceDecimalSeparators()
{
    if (GetDecimalSeparator() != '.')
        ReplaceAllInPlace(CreateFromChar(GetDecimalSeparator()), ".");
    return *this;
}

CString& CString::ReplaceLastDecimalSeparator()
{
    return ReplaceLast(*this, GetDecimalSeparator(), '.');
}

double CString::ToDouble() const
{
    // The steps below change the text in place, so they work on a copy.
    CString text = *this;
    return text.MapFullWidthDigits().ReplaceLastDecimalSeparator().ToDoubleRaw();
}

double CString::ToDoubleRaw() const
{
    return ParseNumber(GetBytes());
}

int64_t CString::ToInt64() const
{
    const std::string_view text = GetBytes();
    const bool isSigned = text.starts_with('-') || text.starts_with('+');
    const uint64_t value = ParseDigits(text.substr(isSigned));
    // Negating while unsigned also covers the lowest value: 2^63 stays 2^63 and the cast makes it
    // -2^63.
    return static_cast<int64_t>(text.starts_with('-') ? 0 - value : value);
}

uint64_t CString::ToUInt64() const
{
    return ParseDigits(GetBytes());
}

}  // namespace Velmar
