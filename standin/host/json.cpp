#include "standin/host/json.h"

#include <charconv>
#include <cmath>
#include <cstring>

namespace StandIn {

namespace {

constexpr int kDeepestNesting = 200;

class Parser {
public:
    explicit Parser(std::string_view text)
        : m_text(text)
    {
        if (m_text.starts_with("\xEF\xBB\xBF"))
            m_at = 3;
    }

    Json ParseAll()
    {
        Json value = ParseValue(0);
        if (Next() != '\0' || m_at < m_text.size())
            Fail("nothing may follow the value");
        return value;
    }

private:
    [[noreturn]] void Fail(const std::string& what) const
    {
        size_t line = 1;
        size_t lineStart = 0;
        for (size_t i = 0; i < m_at && i < m_text.size(); ++i) {
            if (m_text[i] == '\n') {
                ++line;
                lineStart = i + 1;
            }
        }
        throw JsonError("line " + std::to_string(line) + ", column " + std::to_string(m_at - lineStart + 1) +
                        ": " + what);
    }

    char Peek() const { return m_at < m_text.size() ? m_text[m_at] : '\0'; }

    // The next character that is not a blank, which stays unread.
    char Next()
    {
        while (m_at < m_text.size() && std::strchr(" \t\r\n", m_text[m_at]) && m_text[m_at])
            ++m_at;
        return Peek();
    }

    bool Accept(char wanted)
    {
        if (Next() != wanted)
            return false;
        ++m_at;
        return true;
    }

    bool AcceptWord(std::string_view word)
    {
        if (!m_text.substr(m_at).starts_with(word))
            return false;
        m_at += word.size();
        return true;
    }

    Json ParseValue(int depth)
    {
        if (depth > kDeepestNesting)
            Fail("too many lists or objects inside each other");
        const char first = Next();
        if (first == '{')
            return ParseObject(depth);
        if (first == '[')
            return ParseList(depth);
        if (first == '"')
            return ParseText();
        if (first == '-' || (first >= '0' && first <= '9'))
            return ParseNumber();
        if (AcceptWord("true"))
            return true;
        if (AcceptWord("false"))
            return false;
        if (AcceptWord("null"))
            return {};
        Fail(m_at < m_text.size() ? "this is no value" : "a value is missing");
    }

    Json ParseObject(int depth)
    {
        Json object{Json::Members()};
        ++m_at;
        if (Accept('}'))
            return object;
        do {
            if (Next() != '"')
                Fail("a key in quotation marks is missing");
            const std::string key = ParseText();
            if (!Accept(':'))
                Fail("a colon is missing after the key");
            object.Set(key, ParseValue(depth + 1));
        } while (Accept(','));
        if (!Accept('}'))
            Fail("a comma or } is missing");
        return object;
    }

    Json ParseList(int depth)
    {
        Json list{Json::List()};
        ++m_at;
        if (Accept(']'))
            return list;
        do {
            list.Append(ParseValue(depth + 1));
        } while (Accept(','));
        if (!Accept(']'))
            Fail("a comma or ] is missing");
        return list;
    }

    Json ParseNumber()
    {
        const char* start = m_text.data() + m_at;
        const char* end = m_text.data() + m_text.size();
        int64_t whole = 0;
        const auto wholeResult = std::from_chars(start, end, whole);
        double number = 0;
        const auto numberResult = std::from_chars(start, end, number);
        if (numberResult.ec != std::errc())
            Fail("this is no number that can be held");
        m_at += numberResult.ptr - start;
        if (wholeResult.ec == std::errc() && wholeResult.ptr == numberResult.ptr)
            return whole;
        return number;
    }

    std::string ParseText()
    {
        std::string text;
        ++m_at;
        while (true) {
            if (m_at >= m_text.size())
                Fail("the text has no closing quotation mark");
            const char c = m_text[m_at++];
            if (c == '"')
                return text;
            if (static_cast<uint8_t>(c) < ' ') {
                --m_at;
                Fail("a text can't go over the end of the line");
            }
            if (c == '\\')
                ParseEscape(text);
            else
                text += c;
        }
    }

    void ParseEscape(std::string& text)
    {
        static constexpr std::string_view kLetters = "\"\\/bfnrt";
        static constexpr std::string_view kMeanings = "\"\\/\b\f\n\r\t";
        const char letter = Peek();
        ++m_at;
        if (letter == 'u')
            return AppendUtf8(text, ParseCodePoint());
        const size_t index = letter ? kLetters.find(letter) : std::string_view::npos;
        if (index == std::string_view::npos)
            Fail("\\ stands before a character that it can't change");
        text += kMeanings[index];
    }

    uint32_t ParseCodePoint()
    {
        const uint32_t high = ParseFourDigits();
        if (high < 0xD800 || high > 0xDFFF)
            return high;
        if (high > 0xDBFF || !AcceptWord("\\u"))
            Fail("half a character: its other half is missing");
        const uint32_t low = ParseFourDigits();
        if (low < 0xDC00 || low > 0xDFFF)
            Fail("half a character: its other half is missing");
        return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00);
    }

    uint32_t ParseFourDigits()
    {
        uint32_t value = 0;
        const std::string_view digits = m_text.substr(m_at, 4);
        const auto result = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
        if (digits.size() < 4 || result.ptr != digits.data() + 4)
            Fail("\\u takes four hexadecimal digits");
        m_at += 4;
        return value;
    }

    static void AppendUtf8(std::string& text, uint32_t codePoint)
    {
        if (codePoint < 0x80) {
            text += static_cast<char>(codePoint);
            return;
        }
        const int following = codePoint < 0x800 ? 1 : codePoint < 0x10000 ? 2 : 3;
        static constexpr uint8_t kFirstMarks[] = {0, 0xC0, 0xE0, 0xF0};
        text += static_cast<char>(kFirstMarks[following] | codePoint >> 6 * following);
        for (int i = following - 1; i >= 0; --i)
            text += static_cast<char>(0x80 | (codePoint >> 6 * i & 0x3F));
    }

    std::string_view m_text;
    size_t m_at = 0;
};

class Writer {
public:
    explicit Writer(bool indented)
        : m_indented(indented)
    {
    }

    void Write(const Json& value)
    {
        if (value.IsFlag())
            m_text += value.Flag() ? "true" : "false";
        else if (value.IsInteger())
            m_text += std::to_string(value.Integer());
        else if (value.IsNumber())
            WriteFraction(value.Number());
        else if (value.IsText())
            WriteText(value.Text());
        else if (value.IsList())
            WriteSeries('[', value.Items(), ']', [this](const Json& item) { Write(item); });
        else if (value.IsObject())
            WriteSeries('{', value.Entries(), '}', [this](const auto& member) {
                WriteText(member.first);
                m_text += ": ";
                Write(member.second);
            });
        else
            m_text += "null";
    }

    std::string m_text;

private:
    template <typename Series, typename WriteOne>
    void WriteSeries(char open, const Series& series, char close, WriteOne writeOne)
    {
        m_text += open;
        ++m_depth;
        for (size_t i = 0; i < series.size(); ++i) {
            if (i > 0)
                m_text += m_indented ? "," : ", ";
            StartLine();
            writeOne(series[i]);
        }
        --m_depth;
        if (!series.empty())
            StartLine();
        m_text += close;
    }

    void StartLine()
    {
        if (m_indented)
            m_text.append("\n").append(2 * m_depth, ' ');
    }

    void WriteFraction(double number)
    {
        if (!std::isfinite(number)) {
            m_text += "null";
            return;
        }
        char digits[40];
        const auto result = std::to_chars(digits, digits + sizeof(digits), number);
        const std::string_view written(digits, result.ptr - digits);
        m_text += written;
        if (written.find_first_of(".e") == std::string_view::npos)
            m_text += ".0";
    }

    void WriteText(std::string_view text)
    {
        m_text += '"';
        for (const char c : text) {
            if (c == '"' || c == '\\') {
                m_text += '\\';
                m_text += c;
            } else if (static_cast<uint8_t>(c) < ' ') {
                static constexpr char kDigits[] = "0123456789abcdef";
                m_text += c < 0x10 ? "\\u000" : "\\u001";
                m_text += kDigits[c & 0xF];
            } else {
                m_text += c;
            }
        }
        m_text += '"';
    }

    bool m_indented;
    size_t m_depth = 0;
};

template <typename Type, typename Variant>
const Type& ValueOrEmpty(const Variant& variant)
{
    static const Type kEmpty{};
    const Type* value = std::get_if<Type>(&variant);
    return value ? *value : kEmpty;
}

}  // namespace

bool Json::Flag() const
{
    return ValueOrEmpty<bool>(m_value);
}
int64_t Json::Integer() const
{
    return ValueOrEmpty<int64_t>(m_value);
}
double Json::Number() const
{
    return IsInteger() ? static_cast<double>(Integer()) : ValueOrEmpty<double>(m_value);
}
const std::string& Json::Text() const
{
    return ValueOrEmpty<std::string>(m_value);
}
const Json::List& Json::Items() const
{
    return ValueOrEmpty<List>(m_value);
}
const Json::Members& Json::Entries() const
{
    return ValueOrEmpty<Members>(m_value);
}

const Json* Json::Find(std::string_view key) const
{
    for (const auto& [name, value] : Entries()) {
        if (name == key)
            return &value;
    }
    return nullptr;
}

const Json& Json::operator[](std::string_view key) const
{
    static const Json kNull;
    const Json* value = Find(key);
    return value ? *value : kNull;
}

const Json& Json::operator[](size_t index) const
{
    static const Json kNull;
    const List& items = Items();
    return index < items.size() ? items[index] : kNull;
}

void Json::Set(std::string_view key, Json value)
{
    if (IsNull())
        m_value = Members();
    if (const Json* present = Find(key))
        const_cast<Json&>(*present) = std::move(value);
    else
        std::get<Members>(m_value).emplace_back(key, std::move(value));
}

void Json::Append(Json value)
{
    if (IsNull())
        m_value = List();
    std::get<List>(m_value).push_back(std::move(value));
}

Json ParseJson(std::string_view text)
{
    return Parser(text).ParseAll();
}

std::string WriteJson(const Json& value)
{
    Writer writer(false);
    writer.Write(value);
    return writer.m_text;
}

std::string WriteIndentedJson(const Json& value)
{
    Writer writer(true);
    writer.Write(value);
    return writer.m_text + "\n";
}

}  // namespace StandIn
