#include <gtest/gtest.h>
#include <limits>

#include "platform/core/Errors.h"
#include "platform/core/Text.h"

namespace platform {
namespace {

TEST(TextTest, ConvertsBetweenTheEncodings) {
    const std::pair<std::string, std::u16string> cases[] = {
        {"", u""},
        {"Grüße, Їжак", u"Grüße, Їжак"},
        {"مرحبا שלום", u"مرحبا שלום"},
        {"😀\U0010FFFF", u"😀\U0010FFFF"},
        {std::string("a\0b", 3), std::u16string(u"a\0b", 3)},
    };
    for (auto& [utf8, utf16] : cases) {
        EXPECT_EQ(ToUtf16(utf8), utf16);
        EXPECT_EQ(ToUtf8(utf16), utf8);
    }
}

TEST(TextTest, ReplacesWhatIsMalformed) {
    const std::pair<std::string, std::u16string> cases[] = {
        {"a\x80z", u"a\uFFFDz"},        // a continuation byte without a first byte
        {"a\xC3", u"a\uFFFD"},          // cut off
        {"\xC3z", u"\uFFFDz"},          // the next character is kept
        {"\xC0\xAF", u"\uFFFD\uFFFD"},  // an overlong slash: two bytes instead of one
        {"\xE0\x80\xAF", u"\uFFFD\uFFFD\uFFFD"},
        {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD"},            // a surrogate
        {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last code point
        {"\xFFz", u"\uFFFDz"},
    };
    for (auto& [utf8, utf16] : cases) EXPECT_EQ(ToUtf16(utf8), utf16);
    EXPECT_EQ(ToUtf8(std::u16string{0xD83D, 'z', 0xDE00}), "\uFFFDz\uFFFD");
}

TEST(TextTest, NumbersTakeTheirStoredForm) {
    constexpr auto FloatMax = std::numeric_limits<float>::max();
    const std::pair<float, std::string> floats[] = {
        {0.0f, "0"},
        {-0.0f, "0"},
        {1.0f, "1"},
        {0.1f, "0.1"},
        {1.0f / 3, "0.3333333"},
        {-2.5f, "-2.5"},
        {1234567, "1234567"},
        {12345678, "1.234568E+07"},
        {1e20f, "1E+20"},
        {1e-7f, "1E-07"},
        {0.0001f, "0.0001"},
        {0.00001f, "1E-05"},
        {0.00012345f, "0.00012345"},
        {FloatMax, "3.402823E+38"},
        {9999999.5f, "1E+07"},
        {NAN, "NaN"},
        {INFINITY, "Infinity"},
        {-INFINITY, "-Infinity"},
    };
    for (auto& [value, text] : floats) EXPECT_EQ(NumberText(value), text);
    constexpr auto DoubleMax = std::numeric_limits<double>::max();
    EXPECT_EQ(ParseNumber(NumberText(-DoubleMax)), -DoubleMax);
    const std::pair<double, std::string> doubles[] = {
        {DoubleMax, "1.7976931348623157E+308"},
        {1.79769313486231e308, "1.79769313486231E+308"},
        {0.1, "0.1"},
        {1.0 / 3, "0.333333333333333"},
        {123456789012345, "123456789012345"},
        {1e15, "1E+15"},
        {1e-300, "1E-300"},
        {1.2269330825059474e+42, "1.22693308250595E+42"},
        {999999999999999.5, "1E+15"},
        {0.5000000000000005, "0.500000000000001"},
        {-1234.5678, "-1234.5678"},
    };
    for (auto& [value, text] : doubles) EXPECT_EQ(NumberText(value), text);
    EXPECT_EQ(NumberText(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
}

TEST(TextTest, ParsesOnlyWholeNumbersTexts) {
    EXPECT_EQ(ParseInteger("-42"), -42);
    EXPECT_EQ(ParseInteger("+42"), 42);
    EXPECT_EQ(ParseNumber("1E+20"), 1e20);
    for (auto text : {"", "+", "-", "+-1", "1x", " 1", "1.5", "99999999999999999999"}) {
        EXPECT_EQ(ParseInteger(text), std::nullopt) << text;
    }
    for (auto text : {"", "1,5", "1.5 ", "--1"}) EXPECT_EQ(ParseNumber(text), std::nullopt) << text;
}

TEST(TextTest, FormatsArguments) {
    EXPECT_EQ(Format("{1} :: {0} {{0}} }}", "a", 2), "2 :: a {0} }");
    EXPECT_EQ(Format("{0} {1} {2}", true, 0.1f, std::optional<std::string>()), "True 0.1 ");
    EXPECT_EQ(Format("{0:x4} {1:X2} {2:x}", 0xAB, 255, -1), "00ab FF ffffffff");
    EXPECT_EQ(Format("{0:D3} {1:D2} {1:D}", -5, 7), "-005 07 7");
    EXPECT_EQ(Format("{0:F2} {1:F} {0:F0}", 3.14159f, 2.0), "3.14 2.00 3");
    EXPECT_EQ(Format("{0:}", 5), "5");
    for (auto format : {"{1}", "{", "{0", "{}", "{-1}", "{x}", "{0:Q}", "{0:F2}", "{0:D999}", "{0:x-1}"}) {
        EXPECT_THROW(Format(format, 5), FormatError) << format;
    }
}

TEST(TextTest, TrimsAndLowersAscii) {
    EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
    EXPECT_EQ(Trim(" \t "), "");
    EXPECT_EQ(ToLower("ÄBC"), "Äbc");
}

}  // namespace
}  // namespace platform
