/*
 * Makes identifiers from the characters in Chars, either at random or by counting with the last
 * character changing fastest. When a length is used up, counting goes on with the first identifier
 * that is one character longer.
 */
#include "sdk/util/SimpleGuid.h"

#include <algorithm>
#include <stdexcept>

#include "platform/core/Random.h"

namespace Veltrane::Utility {

std::string SimpleGuid::NewGuid(int length) {
    std::string guid = FirstGuid(length);
    for (auto& character : guid) {
        character = Chars[static_cast<size_t>(Random::Current().Range(0, static_cast<int>(Chars.size())))];
    }
    return guid;
}

std::string SimpleGuid::NextGuid(std::string_view previousGuid, int maxLength) {
    if (previousGuid.empty()) return FirstGuid(1);
    auto length = static_cast<int>(previousGuid.size());
    // Finds the rightmost character that can still go up; those after it roll over. "Azz" becomes
    // "B00".
    auto last = previousGuid.find_last_not_of(Chars.back());
    // Nothing can go up any more: "zz" is followed by "000", or by the exception if maxLength is
    // 2.
    if (last == std::string_view::npos) {
        if (maxLength >= 1 && length >= maxLength) {
            throw std::length_error("Unable to create next guid within provided length.");
        }
        return FirstGuid(length + 1);
    }
    std::string next(previousGuid);
    // A character that isn't in Chars becomes the first one, because npos + 1 is 0.
    next[last] = Chars[Chars.find(next[last]) + 1];
    std::fill(next.begin() + static_cast<ptrdiff_t>(last) + 1, next.end(), Chars.front());
    return next;
}

std::string SimpleGuid::NextGuidOfLength(std::string_view previousGuid, int length) {
    if (static_cast<int>(previousGuid.size()) < length || previousGuid.empty()) return FirstGuid(length);
    // The length is also the limit here, so "zzz" with length 3 throws, while "a" has already
    // given "000" above.
    return NextGuid(previousGuid, length);
}

}  // namespace Veltrane::Utility
