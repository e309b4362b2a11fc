/*
 * Converts single values between memory and JSON text; the form of a JsonShape selects the
 * conversion. Append() and Parse() treat booleans, characters, texts, enumerations, decimals and
 * times in their own cases and leave the other numbers to WithNumber(), which gives the untyped
 * pointer its C++ type back. Several parsers try the plain notation first and a more tolerant one
 * after it. If a text doesn't fit, Parse() returns false and the target holds its default value,
 * so only the result tells a failure from a real zero.
 */
#include "sdk/json/JsonScalar.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <vector>

#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "sdk/json/DateTimeText.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/JsonUtility.h"

namespace Veltrane::Serialization {
namespace {

using Form = JsonShape::Form;

/// Casts the value to the C++ type for this form and calls the function with it.
template <class Function>
auto WithNumber(Form form, void* value, Function&& function) {
    switch (form) {
        case Form::SByte:
            return function(*static_cast<int8_t*>(value));
        case Form::Byte:
            return function(*static_cast<uint8_t*>(value));
        case Form::Int16:
            return function(*static_cast<int16_t*>(value));
        case Form::UInt16:
            return function(*static_cast<uint16_t*>(value));
        case Form::UInt32:
            return function(*static_cast<uint32_t*>(value));
        case Form::Int64:
            return function(*static_cast<int64_t*>(value));
        case Form::UInt64:
            return function(*static_cast<uint64_t*>(value));
        case Form::Single:
            return function(*static_cast<float*>(value));
        case Form::Double:
            return function(*static_cast<double*>(value));
        // Int32 ends here, but so does every form without a case above. Callers must therefore
        // handle the forms that aren't numbers before they call this.
        default:
            return function(*static_cast<int32_t*>(value));
    }
}

// Converting values to text

template <class Number>
void AppendNumber(std::string& json, Number value) {
    // Large enough for any 64-bit integer, which needs at most 20 characters including the sign.
    // That is why the error code of to_chars isn't tested.
    char buffer[24];
    if constexpr (std::is_floating_point_v<Number>) {
        json += NumberText(value);
    } else {
        json.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
    }
}

/// The names of all flags that are set, separated by commas. Empty if a bit has no name.
std::string FlagsText(const Type& type, int64_t value) {
    std::string text;
    auto rows = type.Rows();
    // Goes from the last row to the first and clears the bits of each name taken, so a combined
    // flag listed after its parts replaces them. With A=1, B=2, AB=3 and C=4, the value 7 first
    // takes C, then AB, and gives "AB, C". Putting names in front restores the order of the rows.
    for (auto row = rows.rbegin(); row != rows.rend() && value != 0; ++row) {
        // A row with the value 0 would match any number, so it must be skipped.
        if (row->value == 0 || (value & row->value) != row->value) continue;
        value &= ~row->value;
        text = text.empty() ? row->name : row->name + ", " + text;
    }
    // Bits may be left over: if A=1 is the only row, 5 leaves 4. The names alone would then lose
    // information, and EnumText() writes the number instead.
    return value == 0 ? text : "";
}

std::string EnumText(const Type& type, const void* value) {
    auto number = type.Access().enumRead(value);
    // An exact match comes first, with or without the Flags marker. This also finds the name for
    // 0, which FlagsText() can't supply. If several rows share a value, the first one gives the
    // name.
    for (auto& row : type.Rows()) {
        if (row.value == number) return row.name;
    }
    auto names = type.Markers().Has<Flags>() ? FlagsText(type, number) : "";
    return names.empty() ? NumberText(number) : names;
}

// Converting text to values

template <class Number>
bool ParseInteger(std::string_view text, Number& value) {
    // The whole text must be used up: from_chars alone would accept "12x" as 12.
    auto read = [&value](std::string_view digits) {
        auto end = digits.data() + digits.size();
        auto [at, error] = std::from_chars(digits.data(), end, value);
        return error == std::errc() && at == end;
    };
    if (read(text)) return true;
    text = Trim(text);
    // from_chars doesn't accept a plus sign, so it is removed. The test for "-" keeps "+-5" from
    // being read as -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    if (read(text)) return true;
    // A failed attempt may have stored something, such as the 12 of "12x".
    value = 0;
    return false;
}

/// Converts a number as people write it to plain digits with an optional minus. Removes white space,
/// thousands separators and the neutral currency sign. Accepts a sign before or after the number, and
/// parentheses around a negative number.
std::string PlainNumber(std::string_view text) {
    constexpr std::string_view currency = "\u00A4";
    bool isNegative = false;
    int brackets = 0;
    auto skipAround = [&](char bracket, auto firstIs, auto drop) {
        // Works inwards from one end of the text and trims again after each part removed. It takes
        // at most one sign per end; a second one stays in the text, where the number parser meets
        // it.
        for (bool hasSign = false;;) {
            text = Trim(text);
            if (firstIs(currency)) {
                drop(currency.size());
            } else if (!hasSign && (firstIs("-") || firstIs("+"))) {
                isNegative |= firstIs("-");
                hasSign = true;
                drop(1);
            } else if (firstIs(std::string_view(&bracket, 1))) {
                ++brackets;
                drop(1);
            } else {
                return;
            }
        }
    };
    skipAround(
        '(', [&](std::string_view part) { return text.starts_with(part); },
        [&](size_t count) { text.remove_prefix(count); });
    skipAround(
        ')', [&](std::string_view part) { return text.ends_with(part); },
        [&](size_t count) { text.remove_suffix(count); });
    // A single parenthesis, as in "(5", gives an empty text, which ParseReal() refuses.
    if (brackets != 0 && brackets != 2) return "";
    std::string plain = isNegative || brackets == 2 ? "-" : "";
    bool isWhole = true;
    for (auto c : text) {
        // Commas are dropped only after a digit and before the first other character: "1,234.5"
        // becomes "1234.5", but the comma in "1.5,0" stays and makes ParseReal() fail. The size of
        // the groups isn't checked, so "1,5" becomes "15".
        if (c == ',' && isWhole && plain.size() > 0 && plain.back() != '-') continue;
        if (c < '0' || c > '9') isWhole = false;
        plain += c;
    }
    return plain;
}

template <class Number>
bool ParseReal(std::string_view text, Number& value) {
    // from_chars also accepts words such as "inf" and "nan". This test excludes them, so that only
    // the spellings listed below count.
    auto startsNumber = [](std::string_view text) {
        auto first = text.empty() ? ' ' : text[0] == '-' && text.size() > 1 ? text[1] : text[0];
        return (first >= '0' && first <= '9') || first == '.';
    };
    auto read = [&](std::string_view text, auto& value) {
        auto end = text.data() + text.size();
        auto [at, error] = std::from_chars(text.data(), end, value);
        return at != end || !startsNumber(text) ? std::errc::invalid_argument : error;
    };
    if (read(text, value) == std::errc()) return true;
    value = 0;
    auto word = Trim(text);
    if (word == "NaN") value = std::numeric_limits<Number>::quiet_NaN();
    if (word == "Infinity") value = std::numeric_limits<Number>::infinity();
    if (word == "-Infinity") value = -std::numeric_limits<Number>::infinity();
    // Holds for NaN too, since NaN is unequal to everything. A zero here means that no word
    // matched.
    if (value != 0) return true;
    auto plain = PlainNumber(text);
    auto error = read(plain, value);
    if (error == std::errc()) return true;
    value = 0;
    if (error != std::errc::result_out_of_range) return false;
    // The number is out of range. If it is too close to zero, it is read as zero. If it is too large, that is
    // an error.
    long double wide = 0;
    // For a float, "1e-50" is out of range but readable as a long double below 1, so it succeeds
    // with the value 0. "1e50" fails.
    return read(plain, wide) == std::errc() && std::fabs(wide) < 1;
}

bool ParseBoolean(std::string_view text, bool& value) {
    // The two usual spellings skip the conversion to lower case; " TRUE " needs it.
    auto word = text == "true" || text == "false" ? std::string(text) : ToLower(Trim(text));
    value = word == "true";
    return value || word == "false";
}

/// Reads a single character as itself, and a longer text as a character code: "A" and "65" both give 'A'.
bool ParseCharacter(std::string_view text, char16_t& value) {
    size_t length = 0;
    auto character = text.empty() ? 0 : NextCodePoint(text, length);
    // A character from U+10000 upwards doesn't fit into one char16_t. It goes on to
    // ParseInteger(), which refuses it.
    if (length > 0 && length == text.size() && character < 0x10000) {
        value = static_cast<char16_t>(character);
        return true;
    }
    uint16_t code = 0;
    auto isCode = ParseInteger(text, code);
    value = code;
    return isCode;
}

bool ParseEnum(const Type& type, std::string_view text, void* target) {
    auto& access = type.Access();
    // Every failure below must leave 0 in the target. The names are therefore summed up apart and
    // written only after the last one was found.
    access.enumWrite(target, 0);
    text = Trim(text);
    if (text.empty()) return false;
    if (text[0] == '-' || text[0] == '+' || (text[0] >= '0' && text[0] <= '9')) {
        int64_t number = 0;
        if (!ParseInteger(text, number)) return false;
        access.enumWrite(target, number);
        // Reading the number back shows whether the enumeration can hold it. No row needs to have
        // this value, so numbers written by EnumText() for lack of a name are accepted.
        if (access.enumRead(target) == number) return true;
        access.enumWrite(target, 0);
        return false;
    }
    int64_t sum = 0;
    // The "<=" matters for a trailing comma: "A," leads to one more round with an empty name,
    // which is looked up like any other. With Read=1 and Write=2, "Read, Write" gives 3.
    for (size_t at = 0; at <= text.size();) {
        auto end = std::min(text.find(',', at), text.size());
        auto name = Trim(text.substr(at, end - at));
        auto rows = type.Rows();
        auto row =
            std::find_if(rows.begin(), rows.end(), [&](const EnumRow& row) { return row.name == name; });
        if (row == rows.end()) return false;
        sum |= row->value;
        at = end + 1;
    }
    access.enumWrite(target, sum);
    return true;
}

// Stores the parsed value, or the default value of T if there is none, and returns whether there
// was one.
template <class T>
bool Store(std::optional<T> parsed, void* target) {
    *static_cast<T*>(target) = parsed.value_or(T());
    return parsed.has_value();
}

}  // namespace

// Throws InvalidCast unless the enumeration is four bytes in size and its value lies in the range
// of int32_t. A four-byte enumeration can still fail, namely if its value reads as more than
// 2147483647.
int32_t JsonScalar::EnumNumber(const Type& type, const void* value) {
    auto number = type.Access().enumRead(value);
    if (type.Size() != 4 || number != static_cast<int32_t>(number)) {
        throw InvalidCast("Cannot cast '" + type.FullName() + "' to 'System.Int32'.");
    }
    return static_cast<int32_t>(number);
}

void JsonScalar::Append(std::string& json, const JsonShape& shape, const void* value) {
    switch (shape.TypeForm()) {
        case Form::Boolean:
            json += *static_cast<const bool*>(value) ? "true" : "false";
            return;
        case Form::Char:
            // Characters are written as their code, 'A' as 65. The cast selects an integer type
            // that to_chars supports.
            AppendNumber(json, static_cast<uint32_t>(*static_cast<const char16_t*>(value)));
            return;
        case Form::Decimal:
            json += static_cast<const Decimal*>(value)->ToString();
            return;
        case Form::Text:
            JsonUtility::AppendEscaped(json, *static_cast<const std::string*>(value));
            return;
        case Form::NullableText: {
            auto& text = *static_cast<const NullableString*>(value);
            text ? JsonUtility::AppendEscaped(json, *text) : void(json += "null");
            return;
        }
        case Form::Enum:
            JsonUtility::AppendEscaped(json, EnumText(shape.Type(), value));
            return;
        case Form::DateTime:
            json += ToText(*static_cast<const DateTime*>(value));
            return;
        case Form::TimeSpan:
            json += ToText(*static_cast<const TimeSpan*>(value));
            return;
        default:
            // The const_cast is needed because WithNumber() also serves Parse(). The lambda takes
            // a copy, so the value isn't changed.
            WithNumber(shape.TypeForm(), const_cast<void*>(value),
                       [&](auto number) { AppendNumber(json, number); });
    }
}

// The target must already be an object of the type that belongs to the form, because it is
// assigned to, not constructed.
bool JsonScalar::Parse(const JsonShape& shape, std::string_view text, void* target) {
    switch (shape.TypeForm()) {
        case Form::Boolean:
            return ParseBoolean(text, *static_cast<bool*>(target));
        case Form::Char:
            return ParseCharacter(text, *static_cast<char16_t*>(target));
        case Form::Decimal:
            return Store(Decimal::Parse(PlainNumber(text)), target);
        case Form::Text:
            static_cast<std::string*>(target)->assign(text);
            return true;
        case Form::NullableText:
            // Never yields a null: the text "null" becomes a string of four letters. A caller that
            // wants null must handle it before this call.
            static_cast<NullableString*>(target)->emplace(text);
            return true;
        case Form::Enum:
            return ParseEnum(shape.Type(), text, target);
        case Form::DateTime:
            return Store(ParseDateTime(text), target);
        case Form::TimeSpan:
            return Store(ParseTimeSpan(text), target);
        default:
            // Takes the number by reference, unlike the lambda in Append(), so that the parser
            // writes straight into the target.
            return WithNumber(shape.TypeForm(), target, [&](auto& number) {
                if constexpr (std::is_floating_point_v<std::remove_reference_t<decltype(number)>>) {
                    return ParseReal(text, number);
                } else {
                    return ParseInteger(text, number);
                }
            });
    }
}

}  // namespace Veltrane::Serialization
