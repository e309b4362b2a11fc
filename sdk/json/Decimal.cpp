#include "sdk/json/Decimal.h"

#include <algorithm>

#include "platform/core/Text.h"

namespace Veltrane {

std::optional<Decimal> Decimal::Parse(std::string_view number) {
    Decimal result;
    if (!number.empty() && (number[0] == '-' || number[0] == '+')) {
        result.isNegative = number[0] == '-';
        number.remove_prefix(1);
    }
    int64_t behindPoint = 0;
    auto exponentMark = std::min(number.find_first_of("eE"), number.size());
    if (exponentMark < number.size()) {
        auto exponent = ParseInteger(number.substr(exponentMark + 1));
        if (!exponent) return std::nullopt;
        behindPoint = -std::clamp<int64_t>(*exponent, -10'000, 10'000);
    }

    // `next` is the first digit that no longer fits into the result. `hasMore` is true if any digit after it
    // isn't 0. Both are needed for rounding: exactly half is rounded to the even neighbour.
    int next = 0;
    bool isFull = false, hasMore = false, hasPoint = false, hasDigit = false;
    for (auto c : number.substr(0, exponentMark)) {
        if (c == '.' && !hasPoint) {
            hasPoint = true;
            continue;
        }
        if (c < '0' || c > '9') return std::nullopt;
        hasDigit = true;
        int digit = c - '0';
        if (isFull) {
            hasMore |= digit > 0;
            if (!hasPoint) --behindPoint;
        } else if (result.digits > (Largest - digit) / 10) {
            isFull = true;
            next = digit;
            if (!hasPoint) --behindPoint;
        } else {
            result.digits = result.digits * 10 + digit;
            if (hasPoint) ++behindPoint;
        }
    }
    if (!hasDigit) return std::nullopt;
    for (; behindPoint > MostBehindPoint && (result.digits || next); --behindPoint) {
        hasMore |= next > 0;
        next = static_cast<int>(result.digits % 10);
        result.digits /= 10;
    }
    if (result.digits == 0 && next == 0) behindPoint = std::clamp<int64_t>(behindPoint, 0, MostBehindPoint);
    if (next > 5 || (next == 5 && (hasMore || result.digits % 2 == 1))) ++result.digits;
    for (; behindPoint < 0; ++behindPoint) {
        if (result.digits > Largest / 10) return std::nullopt;
        result.digits *= 10;
    }
    if (result.digits > Largest) {
        if (behindPoint == 0) return std::nullopt;
        result.digits = (result.digits + 5) / 10;
        --behindPoint;
    }
    result.behindPoint = static_cast<int>(std::min<int64_t>(behindPoint, MostBehindPoint));
    return result;
}

std::string Decimal::ToString() const {
    std::string text;
    for (auto rest = digits; rest > 0; rest /= 10)
        text += static_cast<char>('0' + static_cast<int>(rest % 10));
    while (text.size() <= static_cast<size_t>(behindPoint)) text += '0';
    if (behindPoint > 0) text.insert(behindPoint, 1, '.');
    if (isNegative && digits > 0) text += '-';
    std::reverse(text.begin(), text.end());
    return text;
}

Decimal::Bits Decimal::Parts() const {
    auto part = [this](int number) { return static_cast<uint32_t>(digits >> 32 * number); };
    return {part(0), part(1), part(2), static_cast<uint32_t>(behindPoint) << 16 | (isNegative ? SignBit : 0)};
}

std::optional<Decimal> Decimal::FromParts(const Bits& parts) {
    Decimal result;
    for (int number = 0; number < 3; ++number) result.digits |= Digits(parts[number]) << 32 * number;
    result.isNegative = parts[3] & SignBit;
    result.behindPoint = static_cast<int>((parts[3] & ~SignBit) >> 16);
    if (result.behindPoint > MostBehindPoint) return std::nullopt;
    return result;
}

bool operator==(const Decimal& a, const Decimal& b) {
    auto shortest = [](Decimal number) {
        while (number.behindPoint > 0 && number.digits % 10 == 0) {
            number.digits /= 10;
            --number.behindPoint;
        }
        return number;
    };
    auto x = shortest(a), y = shortest(b);
    return x.digits == y.digits && x.behindPoint == y.behindPoint &&
           (x.digits == 0 || x.isNegative == y.isNegative);
}

}  // namespace Veltrane
