#pragma once

#include <cstdint>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization::Bidi {

/// How a character takes part in the direction of a text: the classes of the Unicode Bidirectional Algorithm
/// without isolates.
enum class BidiCharacterType : uint8_t {
    L = 0,  ///< also everything beyond the Basic Multilingual Plane
    LRE = 1,
    LRO = 2,
    R = 3,
    AL = 4,
    RLE = 5,
    RLO = 6,
    PDF = 7,
    EN = 8,
    ES = 9,
    ET = 10,
    AN = 11,
    CS = 12,
    NSM = 13,
    BN = 14,
    B = 15,
    S = 16,
    WS = 17,
    ON = 18
};

/// How a letter joins its neighbours, as ArabicShaping.txt tells it.
enum class ArabicShapeJoiningType : uint8_t {
    R = 0,  ///< with the one before it
    L = 1,
    D = 2,  ///< with both
    C = 3,  ///< makes both join
    U = 4,
    T = 5  ///< is looked through
};

enum class LetterForm : uint8_t { Initial = 0, Medial = 1, Final = 2, Isolated = 3 };

/// What MakeBidiTables.py makes of the Unicode Character Database, for the Basic Multilingual Plane.
struct CharacterTables {
    static constexpr char32_t Size = 0x10000;
    static constexpr unsigned BlockBits = 7;
    struct Extras {
        char16_t mirror;
        char16_t forms[4];  ///< by LetterForm
    };

    /// The class in the lowest 5 bits, the joining type in 3, then the place among the extras.
    static uint32_t Of(char32_t c) {
        if (c >= Size) return uint32_t(ArabicShapeJoiningType::U) << 5;
        return blocks[blockPlaces[c >> BlockBits]][c & ((1u << BlockBits) - 1)];
    }
    static const Extras& ExtrasOf(char32_t c) { return extras[Of(c) >> 8]; }

private:
    static const uint16_t blockPlaces[];
    static const uint32_t blocks[][1 << BlockBits];
    static const Extras extras[];  ///< the first one stands for none
};

class UnicodeCharacterDataResolver {
public:
    static BidiCharacterType GetBidiCharacterType(char32_t c) {
        return BidiCharacterType(CharacterTables::Of(c) & 31);
    }
};

class UnicodeArabicShapingResolver {
public:
    static ArabicShapeJoiningType GetArabicShapeJoiningType(char32_t c) {
        return ArabicShapeJoiningType(CharacterTables::Of(c) >> 5 & 7);
    }
    /// The letter itself when there is no such form of it.
    static char32_t GetArabicCharacterByLetterForm(char32_t c, LetterForm form) {
        auto shaped = CharacterTables::ExtrasOf(c).forms[int(form)];
        return shaped ? shaped : c;
    }
};

class BidiCharacterMirrorResolver {
public:
    static char32_t GetBidiCharacterMirror(char32_t c) {  ///< itself without one
        auto mirror = CharacterTables::ExtrasOf(c).mirror;
        return mirror ? mirror : c;
    }
};

}  // namespace Veltrane::Localization::Bidi
