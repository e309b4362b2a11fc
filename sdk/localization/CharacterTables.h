#pragma once

#include <cstdint>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization::Bidi {

/// The Unicode property Bidi_Class, which decides how a character affects the direction of a text. The
/// classes for isolates are missing.
enum class BidiCharacterType : uint8_t {
    L = 0,  ///< letters written from left to right, and all characters above U+FFFF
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

/// The Unicode property Joining_Type, from ArabicShaping.txt: how a letter joins its neighbours.
enum class ArabicShapeJoiningType : uint8_t {
    R = 0,  ///< joins the letter before it
    L = 1,  ///< joins the letter after it
    D = 2,  ///< joins both
    C = 3,  ///< not a letter, but makes both neighbours join it
    U = 4,  ///< never joins
    T = 5   ///< a mark: the letters around it join as if it weren't there
};

enum class LetterForm : uint8_t { Initial = 0, Medial = 1, Final = 2, Isolated = 3 };

enum class UnicodeGeneralCategory : uint8_t {
    Lu = 0,
    Ll = 1,
    Lt = 2,
    Lm = 3,
    Lo = 4,
    Mn = 5,
    Mc = 6,
    Me = 7,
    Nd = 8,
    Nl = 9,
    No = 10,
    Pc = 11,
    Pd = 12,
    Ps = 13,
    Pe = 14,
    Pi = 15,
    Pf = 16,
    Po = 17,
    Sm = 18,
    Sc = 19,
    Sk = 20,
    So = 21,
    Zs = 22,
    Zl = 23,
    Zp = 24,
    Cc = 25,
    Cf = 26,
    Cs = 27,
    Co = 28,
    Cn = 29
};

/// The Unicode property Decomposition_Type: how a character differs from the characters into which it can be
/// split.
enum class UnicodeDecompositionType : uint8_t {
    None = 0,  ///< the character means the same as its parts, or can't be split
    Font = 1,
    NoBreak = 2,
    Initial = 3,
    Medial = 4,
    Final = 5,
    Isolated = 6,
    Circle = 7,
    Super = 8,
    Sub = 9,
    Vertical = 10,
    Wide = 11,
    Narrow = 12,
    Small = 13,
    Square = 14,
    Fraction = 15,
    Compat = 16
};

/// The Unicode property Canonical_Combining_Class: the sorting order of several marks on one letter. The
/// values 10 to 199 have no names.
enum class UnicodeCanonicalClass : uint8_t {
    NR = 0,
    OV = 1,
    NK = 7,
    KV = 8,
    VR = 9,
    ATBL = 200,
    ATB = 202,
    ATBR = 204,
    ATL = 208,
    ATR = 210,
    ATAL = 212,
    ATA = 214,
    ATAR = 216,
    BL = 218,
    B = 220,
    BR = 222,
    L = 224,
    R = 226,
    AL = 228,
    A = 230,
    AR = 232,
    DB = 233,
    DA = 234,
    IS = 240
};

/// Unicode properties of the characters up to U+FFFF. MakeBidiTables.py generates the tables from the Unicode
/// Character Database.
struct CharacterTables {
    static constexpr char32_t Size = 0x10000;
    static constexpr unsigned BlockBits = 7;
    struct Extras {
        char16_t mirror;    ///< for example ')' for '('; 0 if there is none
        char16_t forms[4];  ///< forms of an Arabic letter, by LetterForm; 0 if there is none
    };

    /// All properties in one number. From the lowest bit: Bidi_Class (5 bits), joining type (3), category
    /// (5), decomposition type (5), index in `extras`.
    static uint32_t Of(char32_t c) {
        if (c >= Size) c = 0xD800;  // a surrogate, whose properties serve for all characters above U+FFFF
        return blocks[blockPlaces[c >> BlockBits]][c & ((1u << BlockBits) - 1)];
    }
    static const Extras& ExtrasOf(char32_t c) { return extras[Of(c) >> 18]; }

private:
    static const uint16_t blockPlaces[];
    static const uint32_t blocks[][1 << BlockBits];
    static const Extras extras[];  ///< the first entry is for characters without extras
};

class UnicodeCharacterDataResolver {
public:
    static BidiCharacterType GetBidiCharacterType(char32_t c) {
        return BidiCharacterType(CharacterTables::Of(c) & 31);
    }
    static UnicodeGeneralCategory GetUnicodeGeneralCategory(char32_t c) {
        return UnicodeGeneralCategory(CharacterTables::Of(c) >> 8 & 31);
    }
    static UnicodeDecompositionType GetUnicodeDecompositionType(char32_t c) {
        return UnicodeDecompositionType(CharacterTables::Of(c) >> 13 & 31);
    }
    /// Always NR, so that marks keep the order in which they were written.
    static UnicodeCanonicalClass GetUnicodeCanonicalClass(char32_t) { return UnicodeCanonicalClass::NR; }
};

class UnicodeArabicShapingResolver {
public:
    static ArabicShapeJoiningType GetArabicShapeJoiningType(char32_t c) {
        return ArabicShapeJoiningType(CharacterTables::Of(c) >> 5 & 7);
    }
    /// Returns the letter itself if it has no such form.
    static char32_t GetArabicCharacterByLetterForm(char32_t c, LetterForm form) {
        auto shaped = CharacterTables::ExtrasOf(c).forms[int(form)];
        return shaped ? shaped : c;
    }
};

class BidiCharacterMirrorResolver {
public:
    static char32_t GetBidiCharacterMirror(char32_t c) {  ///< returns `c` if it has no mirror image
        auto mirror = CharacterTables::ExtrasOf(c).mirror;
        return mirror ? mirror : c;
    }
};

}  // namespace Veltrane::Localization::Bidi
