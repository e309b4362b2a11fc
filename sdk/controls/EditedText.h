#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace Veltrane::UI {

/// A text with a caret and a selection. Positions are indices of UTF-16 units and never split a surrogate
/// pair.
class EditedText {
public:
    const std::u16string& Text() const { return text; }
    int Length() const { return static_cast<int>(text.size()); }
    void SetText(std::u16string value);  ///< keeps the selection, but limits it to the length of the new text

    int Anchor() const { return anchor; }  ///< where the selection began
    int Focus() const { return focus; }    ///< where the caret is
    bool HasSelection() const { return anchor != focus; }
    int SelectionStart() const { return std::min(anchor, focus); }
    int SelectionEnd() const { return std::max(anchor, focus); }
    std::u16string Selected() const {
        return text.substr(SelectionStart(), SelectionEnd() - SelectionStart());
    }
    std::u16string WithoutSelection() const;
    void Select(int newAnchor, int newFocus);
    void MoveTo(int position, bool isSelecting) { Select(isSelecting ? anchor : position, position); }

    /// The position one character before (step -1) or after (step 1) the given one.
    int Beside(int position, int step) const;
    int NextWord() const;      ///< where the next word after the caret begins
    int PreviousWord() const;  ///< where the word before the caret begins

    bool Erase(int from, int to);  ///< returns false if the range is empty
    void Insert(char16_t character);

private:
    int Clamped(int position) const;

    std::u16string text;
    int anchor = 0, focus = 0;
};

}  // namespace Veltrane::UI
