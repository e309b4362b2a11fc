/*
 * Keeps the caret and the selection valid while a UTF-16 text changes. Changes of `anchor` and
 * `focus` go through Select(), which limits them to the text and moves them out of surrogate
 * pairs.
 */
#include "sdk/controls/EditedText.h"

namespace Veltrane::UI {
namespace {

constexpr std::u16string_view kSeparators = u" .,";

bool IsSecondHalf(char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

}  // namespace

int EditedText::Clamped(int position) const {
    position = std::clamp(position, 0, Length());
    // If units 1 and 2 are a surrogate pair, position 2 becomes 1.
    return position > 0 && position < Length() && IsSecondHalf(text[position]) ? position - 1 : position;
}

void EditedText::SetText(std::u16string value) {
    text = std::move(value);
    Select(anchor, focus);
}

void EditedText::Select(int newAnchor, int newFocus) {
    anchor = Clamped(newAnchor);
    focus = Clamped(newFocus);
}

std::u16string EditedText::WithoutSelection() const {
    return text.substr(0, SelectionStart()) + text.substr(SelectionEnd());
}

int EditedText::Beside(int position, int step) const {
    auto next = position + step;
    // With a pair in units 1 and 2, a step from 1 leads to 3, and a step back from 3 leads to 1.
    return next > 0 && next < Length() && IsSecondHalf(text[next]) ? next + step
                                                                   : std::clamp(next, 0, Length());
}

int EditedText::NextWord() const {
    auto separator = text.find_first_of(kSeparators, focus + 1);
    return separator == text.npos ? Length() : static_cast<int>(separator) + 1;
}

int EditedText::PreviousWord() const {
    // Starts at `focus - 2` to skip a separator directly before the caret: in "one two", position
    // 4 leads to 0. If `focus` is below 2, the index would be negative and wrap around.
    auto separator = focus < 2 ? text.npos : text.find_last_of(kSeparators, focus - 2);
    return separator == text.npos ? 0 : static_cast<int>(separator) + 1;
}

bool EditedText::Erase(int from, int to) {
    if (from == to) return false;
    text.erase(from, to - from);
    Select(from, from);
    return true;
}

void EditedText::Insert(char16_t character) {
    // Doesn't replace a selection: the caller has to erase it first.
    text.insert(text.begin() + focus, character);
    Select(focus + 1, focus + 1);
}

}  // namespace Veltrane::UI
