#pragma once

// Texts are UTF-8. Numbers are written and read with a decimal point, whatever the system's locale.

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace platform {

std::u16string ToUtf16(std::string_view text);  ///< malformed bytes become U+FFFD
std::string ToUtf8(std::u16string_view text);   ///< lone surrogates become U+FFFD
std::string ToUtf8(char32_t codePoint);
/// Returns the code point at the position and moves the position behind it. Malformed bytes give U+FFFD.
char32_t NextCodePoint(std::string_view text, size_t& position);

std::string ToLower(std::string_view text);  ///< changes only ASCII letters
std::string_view Trim(std::string_view text);

std::string NumberText(float value);   ///< up to 7 significant digits: 0.1, 1E+20, NaN, -Infinity
std::string NumberText(double value);  ///< up to 15 significant digits
template <class T>
    requires std::is_integral_v<T>
std::string NumberText(T value) {
    return std::to_string(value);
}

/// ParseInteger() and ParseNumber() return nothing unless the whole text is a number.
std::optional<int64_t> ParseInteger(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);

/// An argument of Format(): a text, number, bool, enum or an object with a ToString().
class FormatArgument {
public:
    FormatArgument(std::string_view text) : text(text) {}
    FormatArgument(const std::string& text) : text(text) {}
    FormatArgument(const char* text) : text(text ? text : "") {}
    FormatArgument(const std::optional<std::string>& text) : text(text.value_or("")) {}
    /// std::same_as keeps pointers from being converted to bool.
    FormatArgument(std::same_as<bool> auto value) : text(value ? "True" : "False") {}
    template <class T>
        requires(std::is_arithmetic_v<T> && !std::is_same_v<T, bool>)
    FormatArgument(T value) : text(NumberText(value)) {
        if constexpr (std::is_integral_v<T>) {
            bits = static_cast<std::make_unsigned_t<T>>(value);
        } else {
            real = value;
        }
    }
    template <class T>
        requires std::is_enum_v<T>
    FormatArgument(T value) : FormatArgument(static_cast<int64_t>(value)) {}
    template <class T>
        requires requires(const T& value) {
            { value.ToString() } -> std::convertible_to<std::string>;
        }
    FormatArgument(const T& value) : text(value.ToString()) {}

    /// Returns the argument as text. `format` is the part of a placeholder after the colon, for example "x4".
    std::string As(std::string_view format) const;

private:
    std::string text;
    std::optional<uint64_t> bits;  ///< an integer's bits, for hexadecimal formats; empty for other types
    std::optional<double> real;    ///< set for floats and doubles
};

/// Replaces "{0}", "{1}", … by the arguments; "{{" and "}}" stand for braces. Numbers can have a format with
/// a count of digits: "{0:x4}" and "{0:X2}" for hexadecimal, "{0:D3}" for leading zeros, "{0:F2}" for
/// decimals. Throws FormatError if an argument is missing or can't be written in its format.
std::string Format(std::string_view format, std::span<const FormatArgument> arguments);
inline std::string Format(std::string_view format, std::initializer_list<FormatArgument> arguments) {
    return Format(format, std::span(arguments.begin(), arguments.size()));
}
template <class... Args>
    requires(std::is_convertible_v<Args, FormatArgument> && ...)
std::string Format(std::string_view format, const Args&... arguments) {
    return Format(format, {FormatArgument(arguments)...});
}

}  // namespace platform
