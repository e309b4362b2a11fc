#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "sdk/localization/BidiEngine.h"

namespace Veltrane::Localization::Bidi {

/// Splits letters into all their parts, for example a base letter and accents, and combines pairs of letters.
class LetterComposition {
public:
    explicit LetterComposition(const BidiData& data);

    /// Whether the letter has parts or can combine with a letter before it. False for most letters.
    bool Knows(char32_t letter) const { return letter < places.size() && places[letter]; }
    /// The parts of the letter, or the letter itself if it has none. The result can be a view of the
    /// argument, which must live as long as the result.
    std::u32string_view PartsOf(const char32_t& letter) const;
    char32_t Compose(char32_t first, char32_t second) const;  ///< 0 if the letters don't combine

private:
    static constexpr uint16_t IsSecond = 0x8000;  ///< flag: the letter can be the second of a pair

    void AddParts(char32_t letter, const std::unordered_map<char32_t, std::u32string>& oneLevel,
                  std::u32string& all, int depth) const;
    bool BecomesItself(char32_t letter) const;

    std::array<uint16_t, 0x10000> places{};  ///< by letter: index in `parts` or 0, and the flag IsSecond
    std::vector<std::u32string> parts{1};
    std::unordered_map<uint64_t, char32_t> pairs;
};

}  // namespace Veltrane::Localization::Bidi
