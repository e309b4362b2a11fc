#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <sstream>

#include "platform/core/Text.h"
#include "sdk/localization/BidiEngine.h"

// The engine beside the conformance files of the Unicode Character Database. What differs by design:
//
//     isolates (U+2066 to U+2069)    are plain neutral characters
//     pairs of brackets              are resolved one by one, like other neutral characters
//     embedding codes                count as neighbours of the signs and blanks beside them, for they stay
//                                    in the line until it is ordered
//     the separator behind a line    stands behind it in visual order, too
//     joiners and soft hyphens       go with the character before them, also between a number and its sign
//
// Everything else must agree.

namespace Veltrane::Localization::Bidi {
namespace {

enum class Direction { LeftToRight = 0, RightToLeft = 1, ByText = 2 };

/// In which order the characters are drawn, by their place in the text.
std::vector<size_t> VisualOrder(const std::u32string& letters, Direction direction) {
    std::string text;
    if (direction == Direction::LeftToRight) text = "\u200E";
    if (direction == Direction::RightToLeft) text = "\u200F";
    std::map<uint32_t, size_t> places;
    for (size_t i = 0; i < letters.size(); ++i) {
        places[uint32_t(text.size())] = i;
        text += ToUtf8(letters[i]);
    }
    std::vector<uint32_t> origins;
    BidiEngine::LogicalToVisual(text, origins);
    std::vector<size_t> order;
    for (auto origin : origins) order.push_back(places.at(origin));
    return order;
}

/// The algorithm drops some characters that only direct the text; so do we, but not the same.
void DropInvisible(std::vector<size_t>& order, const std::u32string& letters) {
    std::erase_if(order, [&](size_t at) {
        return std::u32string_view(U"\u00AD\u200B\u200C\u200D\u200E\u200F").find(letters[at]) !=
               std::u32string_view::npos;
    });
}

template <class T>
std::vector<T> ReadAll(const std::string& text, std::ios_base& (*base)(std::ios_base&) = std::dec) {
    std::istringstream stream(text);
    stream >> base;
    std::vector<T> all;
    for (T each; stream >> each;) all.push_back(each);
    return all;
}

bool IsOtherByDesign(const std::u32string& letters) {
    constexpr std::u32string_view opening = U"([{\u2329\u3008", closing = U")]}\u232A\u3009";
    for (size_t i = 0; i < letters.size(); ++i) {
        auto letter = letters[i];
        if ((letter >= 0x2066 && letter <= 0x2069) || (letter >= 0x202A && letter <= 0x202E)) return true;
        if (letter == 0x2029) return true;
        auto isClosed = closing.find(letter) != closing.npos &&
                        letters.substr(0, i).find_first_of(opening) != letters.npos;
        if (isClosed) return true;
    }
    return false;
}

void Check(const std::u32string& letters, Direction direction, std::vector<size_t> expected,
           const std::string& line) {
    auto order = VisualOrder(letters, direction);
    DropInvisible(order, letters);
    DropInvisible(expected, letters);
    ASSERT_EQ(order, expected) << line;
}

TEST(BidiConformanceTest, OrdersCharactersAsTheAlgorithmDoes) {
    std::ifstream file("/usr/share/unicode/BidiCharacterTest.txt");
    size_t checked = 0;
    for (std::string line; std::getline(file, line);) {
        if (line.empty() || line.starts_with('#')) continue;
        std::istringstream fields(line);
        std::string codes, direction, level, levels, order;
        for (auto field : {&codes, &direction, &level, &levels, &order}) std::getline(fields, *field, ';');
        std::u32string letters;
        for (auto code : ReadAll<uint32_t>(codes, std::hex)) letters += char32_t(code);
        if (IsOtherByDesign(letters)) continue;
        Check(letters, Direction(std::stoi(direction)), ReadAll<size_t>(order), line);
        ++checked;
    }
    EXPECT_GT(checked, 100u);
}

/// All rows of up to four classes.
TEST(BidiConformanceTest, ResolvesClassesAsTheAlgorithmDoes) {
    const std::map<std::string, char32_t> samples = {
        {"L", U'a'},       {"R", U'\u05D0'}, {"AL", U'\u062F'},  {"EN", U'1'}, {"ES", U'-'}, {"ET", U'%'},
        {"AN", U'\u0661'}, {"CS", U','},     {"NSM", U'\u0300'}, {"S", U'\t'}, {"WS", U' '}, {"ON", U'!'}};
    BidiEngine::SetData({});  // otherwise, a letter and an accent could become one character
    std::ifstream file("/usr/share/unicode/BidiTest.txt");
    size_t checked = 0;
    std::vector<size_t> expected;
    for (std::string line; std::getline(file, line);) {
        constexpr std::string_view reorder = "@Reorder:";
        if (line.starts_with(reorder)) expected = ReadAll<size_t>(line.substr(reorder.size()));
        if (line.empty() || line.starts_with('#') || line.starts_with('@')) continue;
        auto end = line.find(';');
        std::u32string letters;
        auto classes = ReadAll<std::string>(line.substr(0, end));
        if (!std::ranges::all_of(classes, [&](auto& name) { return samples.contains(name); })) continue;
        for (auto& name : classes) letters += samples.at(name);
        auto directions = std::stoi(line.substr(end + 1));
        if (directions & 1) Check(letters, Direction::ByText, expected, line);
        if (directions & 2) Check(letters, Direction::LeftToRight, expected, line);
        if (directions & 4) Check(letters, Direction::RightToLeft, expected, line);
        ++checked;
    }
    EXPECT_GT(checked, 30'000u);
}

}  // namespace
}  // namespace Veltrane::Localization::Bidi
