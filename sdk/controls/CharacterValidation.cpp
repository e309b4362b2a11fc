/*
 * Decides about one typed UTF-16 unit at a time: it is kept, replaced by its other case, or
 * rejected with 0. ValidateCharacter() looks up the neighbours of the position and passes them to
 * the rule for the chosen validation. Nothing is stored between calls, so a rule sees just the
 * text it is given.
 */
#include "sdk/controls/CharacterValidation.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "sdk/json/TextUtility.h"

namespace Veltrane::UI {
namespace {

using Utility::TextUtility;

constexpr std::u16string_view kEmailSpecialCharacters = u"!#$%&'*+-/=?^_`{|}~";

bool Has(std::u16string_view text, char16_t character) { return text.find(character) != text.npos; }
bool IsDigit(char16_t c) { return c >= '0' && c <= '9'; }
bool IsAlphanumeric(char16_t c) { return IsDigit(c) || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

// Gives 0 if a case conversion doesn't result in exactly one UTF-16 unit, because one typed
// character can't be replaced by several. ValidateName() then keeps the typed one.
char16_t CharacterOf(const std::string& text) {
    auto units = ToUtf16(text);
    return units.size() == 1 ? units.front() : u'\0';
}
char16_t Upper(char16_t c) { return CharacterOf(TextUtility::ToUpperCase(ToUtf8(std::u16string(1, c)))); }
char16_t Lower(char16_t c) { return CharacterOf(TextUtility::ToLowerCase(ToUtf8(std::u16string(1, c)))); }

/// True for letters of scripts without upper and lower case: Hebrew, Arabic, and those of India and East
/// Asia.
bool IsWithoutCase(char16_t c) { return (c >= 0x0590 && c < 0x1E00) || (c >= 0x3040 && c < 0xD800); }

char16_t ValidateNumber(std::u16string_view text, int position, char16_t typed, bool isWhole) {
    // Nothing may stand before a minus sign: in "-5", a digit at position 0 is rejected.
    if (position == 0 && text.starts_with(u'-')) return 0;
    auto isAccepted =
        IsDigit(typed) || (typed == '-' && position == 0) || (typed == '.' && !isWhole && !Has(text, '.'));
    return isAccepted ? typed : u'\0';
}

/// "ann O'NEIL" becomes "Ann O'Neil" while it is typed.
char16_t ValidateName(std::u16string_view text, char16_t last, char16_t next, char16_t typed) {
    auto isMark = [](char16_t c) { return c == ' ' || c == '\''; };
    if (typed == '\'') return !isMark(last) && next != '\'' && !Has(text, '\'') ? typed : u'\0';
    if (typed == ' ') return !isMark(last) && !isMark(next) ? typed : u'\0';
    auto upper = Upper(typed), lower = Lower(typed);
    // ASCII digits and punctuation have no case either, but they are outside the ranges of
    // IsWithoutCase(), so they are rejected.
    if (upper == lower) return IsWithoutCase(typed) ? typed : u'\0';
    // After an apostrophe, neither of the next two rules applies, so both "O'N" and "O'n" are
    // possible.
    if (typed == lower && last == ' ' && upper) return upper;
    if (typed == upper && !isMark(last) && lower) return lower;
    return typed;
}

char16_t ValidateEmail(std::u16string_view text, char16_t last, char16_t next, char16_t typed) {
    auto isAccepted = IsAlphanumeric(typed) || (typed == '@' && !Has(text, '@')) ||
                      Has(kEmailSpecialCharacters, typed) || (typed == '.' && last != '.' && next != '.');
    return isAccepted ? typed : u'\0';
}

}  // namespace

char16_t ValidateCharacter(CharacterValidation validation, std::u16string_view text, int position,
                           char16_t typed) {
    auto at = [&](int place) { return text[std::clamp(place, 0, static_cast<int>(text.size()) - 1)]; };
    // An empty text counts as following a space, so a name begins in upper case. At the end of a
    // text, both indices are limited to its last character: for "ann" and position 3, both are 2.
    auto last = text.empty() ? u' ' : at(position), next = text.empty() ? u'\n' : at(position + 1);
    switch (validation) {
        case CharacterValidation::Integer:
        case CharacterValidation::Decimal:
            return ValidateNumber(text, position, typed, validation == CharacterValidation::Integer);
        case CharacterValidation::Alphanumeric:
            return IsAlphanumeric(typed) ? typed : u'\0';
        case CharacterValidation::Name:
            return ValidateName(text, last, next, typed);
        case CharacterValidation::EmailAddress:
            return ValidateEmail(text, last, next, typed);
        case CharacterValidation::None:
            break;
    }
    return typed;
}

}  // namespace Veltrane::UI
