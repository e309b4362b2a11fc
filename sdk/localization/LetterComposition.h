#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "sdk/localization/BidiEngine.h"

namespace Veltrane::Localization::Bidi {

/// Letters taken apart as far as they go, and pairs of letters put together.
class LetterComposition {
public:
    explicit LetterComposition(const BidiData& data);

    /// False for most letters: they stay whatever stands before them.
    bool Knows(char32_t letter) const { return letter < places.size() && places[letter]; }
    std::u32string_view PartsOf(const char32_t& letter) const;  ///< itself when it has none
    char32_t Compose(char32_t first, char32_t second) const;    ///< 0 when they stay two

private:
    static constexpr uint16_t IsSecond = 0x8000;  ///< some pair ends with it

    void AddParts(char32_t letter, const std::unordered_map<char32_t, std::u32string>& oneLevel,
                  std::u32string& all, int depth) const;
    bool BecomesItself(char32_t letter) const;

    std::array<uint16_t, 0x10000> places{};  ///< in `parts`, 0 for none, and IsSecond
    std::vector<std::u32string> parts{1};
    std::unordered_map<uint64_t, char32_t> pairs;
};

}  // namespace Veltrane::Localization::Bidi
