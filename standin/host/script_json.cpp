#include "standin/host/script_json.h"

#include "standin/host/files.h"

#include <charconv>
#include <ostream>
#include <stdexcept>

namespace StandIn {

namespace {

std::string FullCode(Code code)
{
    std::string text = code.Text();
    text.resize(4, ' ');
    return text;
}

std::string BytesFromHex(std::string_view digits)
{
    std::string bytes;
    for (size_t at = 0; at < digits.size(); at += 2) {
        uint8_t byte = 0;
        const std::string_view pair = digits.substr(at, 2);
        if (std::from_chars(pair.data(), pair.data() + pair.size(), byte, 16).ptr != pair.data() + 2)
            throw std::invalid_argument("data are written as pairs of hexadecimal digits");
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

std::string HexFromBytes(std::string_view bytes)
{
    static constexpr char kDigits[] = "0123456789abcdef";
    std::string digits;
    for (const char byte : bytes) {
        digits += kDigits[static_cast<uint8_t>(byte) >> 4];
        digits += kDigits[byte & 15];
    }
    return digits;
}

Code CodeIn(const Json& json, std::string_view key)
{
    return std::string_view(json[key].Text());
}

Value ObjectFromJson(const Json& json)
{
    if (json.Has("enum"))
        return Enumeration{CodeIn(json, "enum")};
    if (json.Has("unit"))
        return UnitFloat{CodeIn(json, "unit"), json["value"].Number()};
    if (json.Has("file"))
        return FileName{std::filesystem::absolute(PathOf(json["file"].Text()))};
    if (json.Has("data"))
        return Data{BytesFromHex(json["data"].Text())};
    if (json.Has("reference"))
        return Reference{CodeIn(json, "reference"), json["name"].Text()};
    if (!json.Has("object"))
        throw std::invalid_argument(WriteJson(json) +
                                    " names no kind of value, such as \"enum\" or \"object\"");
    Object object{CodeIn(json, "object"), {}};
    for (const auto& [key, value] : json.Entries()) {
        if (key != "object")
            object.values.Set(std::string_view(key), ValueFromJson(value));
    }
    return object;
}

struct JsonMaker {
    Json operator()(int32_t number) const { return number; }
    Json operator()(double number) const { return number; }
    Json operator()(bool flag) const { return flag; }
    Json operator()(const std::string& text) const { return text; }
    Json operator()(const Enumeration& value) const { return Json::Members{{"enum", FullCode(value.value)}}; }
    Json operator()(const UnitFloat& value) const
    {
        return Json::Members{{"unit", FullCode(value.unit)}, {"value", value.value}};
    }
    Json operator()(const FileName& file) const { return Json::Members{{"file", NameOf(file.path)}}; }
    Json operator()(const Data& data) const { return Json::Members{{"data", HexFromBytes(data.bytes)}}; }
    Json operator()(const Reference& reference) const
    {
        return Json::Members{{"reference", FullCode(reference.type)}, {"name", reference.name}};
    }
    Json operator()(const Object& object) const
    {
        Json json = Json::Members{{"object", FullCode(object.type)}};
        for (const auto& [key, value] : object.values.Entries())
            json.Set(FullCode(key), std::visit(*this, value.Get()));
        return json;
    }
    Json operator()(const Value::List& values) const
    {
        Json list{Json::List()};
        for (const Value& value : values)
            list.Append(std::visit(*this, value.Get()));
        return list;
    }
};

}  // namespace

Value ValueFromJson(const Json& json)
{
    if (json.IsInteger()) {
        if (json.Integer() != static_cast<int32_t>(json.Integer()))
            throw std::invalid_argument(WriteJson(json) + " is more than a whole number can hold");
        return json.Integer();
    }
    if (json.IsNumber())
        return json.Number();
    if (json.IsFlag())
        return json.Flag();
    if (json.IsText())
        return json.Text();
    if (json.IsObject())
        return ObjectFromJson(json);
    if (!json.IsList())
        throw std::invalid_argument("null is no scripting value");
    Value::List values;
    for (const Json& item : json.Items())
        values.push_back(ValueFromJson(item));
    return values;
}

Script ScriptFromJson(const Json& json)
{
    if (!json.IsObject())
        throw std::invalid_argument("scripting parameters are an object of keys and values");
    Script script;
    for (const auto& [key, value] : json.Entries())
        script.Set(std::string_view(key), ValueFromJson(value));
    return script;
}

std::ostream& operator<<(std::ostream& out, const Value& value)
{
    return out << WriteJson(std::visit(JsonMaker(), value.Get()));
}

std::ostream& operator<<(std::ostream& out, const Script& script)
{
    return out << WriteJson(JsonFromScript(script));
}

Json JsonFromScript(const Script& script)
{
    Json json{Json::Members()};
    for (const auto& [key, value] : script.Entries())
        json.Set(FullCode(key), std::visit(JsonMaker(), value.Get()));
    return json;
}

}  // namespace StandIn
