#include "sdk/localization/LetterComposition.h"

#include "platform/core/Text.h"
#include "sdk/log/Log.h"

namespace Veltrane::Localization::Bidi {
namespace {

std::u32string ToUtf32(std::string_view text) {
    std::u32string letters;
    for (size_t at = 0; at < text.size();) letters += NextCodePoint(text, at);
    return letters;
}

uint64_t PairOf(char32_t first, char32_t second) { return uint64_t(first) << 32 | second; }

}  // namespace

LetterComposition::LetterComposition(const BidiData& data) {
    std::unordered_map<char32_t, std::u32string> oneLevel;
    for (auto [name, letters] : data.decomMapping) {
        auto code = ParseInteger(name);
        if (code && *code >= 0 && *code < int64_t(places.size())) {
            oneLevel[char32_t(*code)] = ToUtf32(letters);
        } else {
            Log::WarningFormat("Could not parse {0} to char", name);
        }
    }
    for (auto& [letter, ignored] : oneLevel) {
        places[letter] = uint16_t(parts.size());
        AddParts(letter, oneLevel, parts.emplace_back(), 0);
    }
    for (auto [pair, letter] : data.composeMapping) {
        auto both = ToUtf32(pair), made = ToUtf32(letter);
        if (both.size() != 2 || made.size() != 1 || both[1] >= places.size()) continue;
        pairs.emplace(PairOf(both[0], both[1]), made[0]);
        places[both[1]] |= IsSecond;
    }
    for (auto& [letter, ignored] : oneLevel) {
        if (BecomesItself(letter)) places[letter] &= IsSecond;
    }
}

/// Whether splitting the letter and combining its parts gives the same letter again, whatever letter stands
/// before it. Then this work can be skipped.
bool LetterComposition::BecomesItself(char32_t letter) const {
    auto all = PartsOf(letter);
    if (places[letter] & IsSecond || (all[0] < places.size() && places[all[0]] & IsSecond)) return false;
    auto made = all[0];
    for (auto part : all.substr(1)) made = made ? Compose(made, part) : 0;
    return made == letter;
}

void LetterComposition::AddParts(char32_t letter,
                                 const std::unordered_map<char32_t, std::u32string>& oneLevel,
                                 std::u32string& all, int depth) const {
    constexpr int Deepest = 16;  // limit for wrong data, where parts contain each other
    auto found = oneLevel.find(letter);
    if (found == oneLevel.end() || depth == Deepest) {
        all += letter;
        return;
    }
    for (auto part : found->second) AddParts(part, oneLevel, all, depth + 1);
}

std::u32string_view LetterComposition::PartsOf(const char32_t& letter) const {
    auto place = letter < places.size() ? places[letter] & ~IsSecond : 0;
    return place ? std::u32string_view(parts[size_t(place)]) : std::u32string_view(&letter, 1);
}

char32_t LetterComposition::Compose(char32_t first, char32_t second) const {
    if (second >= places.size() || !(places[second] & IsSecond)) return 0;
    auto found = pairs.find(PairOf(first, second));
    return found == pairs.end() ? 0 : found->second;
}

}  // namespace Veltrane::Localization::Bidi
