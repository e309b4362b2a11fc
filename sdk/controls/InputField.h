#pragma once

#include <functional>
#include <string>

#include "platform/canvas/TextEntry.h"
#include "platform/input/Input.h"
#include "sdk/controls/CharacterValidation.h"
#include "sdk/controls/EditedText.h"
#include "sdk/controls/ScreenKeyboard.h"
#include "sdk/controls/Selectable.h"
#include "sdk/controls/TypedText.h"
#include "sdk/events/Event.h"
#include "sdk/json/ContentContainer.h"
#include "sdk/localization/Label.h"

namespace Veltrane::UI {

class InputCaret;

/// A text field. The player edits it with the keyboard or, if the platform has one, with an on-screen
/// keyboard (see ScreenKeyboard). Positions are indices of UTF-16 units and never split a surrogate pair.
class InputField : public Selectable,
                   public platform::SubmitHandler,
                   public platform::DragHandler,
                   public platform::TextEntry,
                   public IContentContainer<std::string>,
                   public IContentUpdateNotifier<std::string> {
public:
    enum class ContentType : int32_t {
        Standard = 0,
        Autocorrected = 1,
        IntegerNumber = 2,
        DecimalNumber = 3,
        Alphanumeric = 4,
        Name = 5,
        EmailAddress = 6,
        Password = 7,
        Pin = 8,
        Custom = 9
    };
    enum class InputType : int32_t { Standard = 0, AutoCorrect = 1, Password = 2 };
    using CharacterValidation = UI::CharacterValidation;
    /// The Enter key ends the edit, except in a MultiLineNewline field, where it begins a new line.
    enum class LineType : int32_t { SingleLine = 0, MultiLineSubmit = 1, MultiLineNewline = 2 };
    enum class EditState : int32_t { Continue = 0, Finish = 1 };
    /// Checks a character that was typed. Returns the character to insert, or 0 to reject it.
    using OnValidateInput =
        std::function<char16_t(const std::string& text, int charIndex, char16_t addedChar)>;
    using SubmitEvent = Events::Event<std::string>;
    using OnChangeEvent = Events::Event<std::string>;
    static void Describe(TypeBuilder<InputField>& type);

    SubmitEvent m_EndEdit;              ///< executed when an edit ends
    OnChangeEvent m_OnValueChange;      ///< executed at each change of the text
    OnValidateInput m_OnValidateInput;  ///< if set, it is used in place of the CharacterValidation
    /// Raised when an edit ends, not at each change. For each change there is `Typed`.
    Signal<const std::string&>& ValueChanged() override { return valueChanged; }

    std::string Text() const;
    void SetText(const std::string& value);  ///< neither validates nor shortens the text
    std::string Content() const override { return Text(); }
    void SetContent(const std::string& content) override { SetText(content); }
    std::string EnteredText() const override { return Text(); }
    void Enter(const std::string& text) override { SetText(text); }

    // Kind of text. SetContentType() also sets the line type, input type, keyboard type and character
    // validation to fitting values, unless the new type is Custom. If one of them is later changed to a value
    // that doesn't fit the content type, the content type becomes Custom.
    ContentType ContentKind() const { return m_ContentType; }
    void SetContentType(ContentType value);
    LineType LineKind() const { return m_LineType; }
    void SetLineType(LineType value);
    InputType InputKind() const { return m_InputType; }
    void SetInputType(InputType value);
    KeyboardType KeyboardKind() const { return m_KeyboardType; }
    void SetKeyboardType(KeyboardType value);
    CharacterValidation ValidationKind() const { return m_CharacterValidation; }
    void SetCharacterValidation(CharacterValidation value);

    int CharacterLimit() const { return m_CharacterLimit; }  ///< applies to typed text only; 0 means no limit
    void SetCharacterLimit(int value) { m_CharacterLimit = value; }
    char16_t AsteriskChar() const { return m_AsteriskChar; }
    void SetAsteriskChar(char16_t value);  ///< shown for each character of a password
    Label* TextComponent() const { return m_TextComponent; }
    void SetTextComponent(Label* value);
    Graphic* Placeholder() const { return m_Placeholder; }
    void SetPlaceholder(Graphic* value);  ///< shown while the text is empty
    const platform::Color& SelectionColor() const { return m_SelectionColor; }
    void SetSelectionColor(const platform::Color& value);
    float CaretBlinkRate() const { return m_CaretBlinkRate; }
    void SetCaretBlinkRate(float timesASecond);
    /// Whether to hide the input line that the platform shows above its on-screen keyboard.
    void SetShouldHideMobileInput(bool value) { m_HideMobileInput = value; }
    bool ShouldHideMobileInput() const { return ScreenKeyboard::Open ? m_HideMobileInput : true; }
    bool MultiLine() const { return m_LineType != LineType::SingleLine; }

    bool IsFocused() const { return m_AllowInput; }  ///< true while the player edits the text
    bool WasCanceled() const { return m_WasCanceled; }
    // While an input method composes text, the getters return positions behind the composed text, and the
    // setters have no effect.
    int CaretPosition() const { return BehindComposed(edit.Focus()); }
    void SetCaretPosition(int value) { SelectText(value, value); }
    int SelectionAnchorPosition() const { return BehindComposed(edit.Anchor()); }
    void SetSelectionAnchorPosition(int value) { SelectText(value, edit.Focus()); }
    int SelectionFocusPosition() const { return BehindComposed(edit.Focus()); }
    void SetSelectionFocusPosition(int value) { SelectText(edit.Anchor(), value); }

    void ActivateInputField();  ///< begins an edit at the end of the frame
    void DeactivateInputField();
    EditState ProcessEvent(const platform::KeyEvent& event);

    void OnPress(platform::PointerEvent& event) override;
    void OnPointerClick(platform::PointerEvent& event) override;
    void OnDragBegin(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    void OnDragEnd(platform::PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    bool OnSelectedFrame() override;
    bool IsTypedInto() const override;
    void OnSubmit() override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    State CurrentState() const override;

private:
    // Editing
    EditState KeyPressed(const platform::KeyEvent& event);
    bool RunCommand(platform::Key key);  ///< Ctrl+A, C, X or V; false for other keys
    void TypeCharacter(char16_t character);
    void Append(char16_t character) {
        if (Insert(character)) TextChanged();
    }
    bool Insert(char16_t character);  ///< returns true if the text has changed
    void Paste(std::u16string_view text);
    char16_t Accepted(std::u16string_view text, int position, char16_t added) const;
    bool CanShow(char16_t character) const;
    void Erase(int from, int to);
    void CopySelection() const;
    void MoveSideways(int step, const platform::KeyEvent& event);
    void MoveVertically(int step, bool isSelecting);
    int OtherLine(int step) const;
    void SelectText(int anchor, int focus);
    int BehindComposed(int position) const {
        return composed.empty() ? position : edit.SelectionStart() + static_cast<int>(composed.size());
    }
    void TextChanged();

    // Begin and end of an edit
    static Routine ActivateAtEndOfFrame(InputField& field);
    void Activate();
    static Routine FollowKeyboard(InputField& field);
    void TakeFromKeyboard();
    void Leave(bool isCanceled);

    // Drawing, and selecting text with the pointer
    void UpdateLabel();
    void UpdateCaret();
    bool IsCaretShown() const;
    std::vector<Rect> AreasOf(int begin, int end) const;
    Rect LineArea(size_t line, float x, float width) const;
    InputCaret& Caret();
    static Routine Blink(InputField& field);
    int PositionAt(Vector2 pixel) const;
    static Routine ScrollWhileOutside(InputField& field);
    bool MayEditByPointer(const platform::PointerEvent& event) const;

    // Set in scene files
    Ref<Label> m_TextComponent;
    Ref<Graphic> m_Placeholder;
    ContentType m_ContentType = ContentType::Standard;
    InputType m_InputType = InputType::Standard;
    char16_t m_AsteriskChar = '*';
    KeyboardType m_KeyboardType = KeyboardType::Default;
    LineType m_LineType = LineType::SingleLine;
    bool m_HideMobileInput = false;
    CharacterValidation m_CharacterValidation = CharacterValidation::None;
    int32_t m_CharacterLimit = 0;
    platform::Color m_SelectionColor{168 / 255.0f, 206 / 255.0f, 1, 192 / 255.0f};
    std::string m_Text;
    float m_CaretBlinkRate = 0.85f;

    EditedText edit;          ///< the current text; m_Text is the same in UTF-8
    std::u16string composed;  ///< what an input method is composing; shown in place of the selection
    TypedText shown;
    size_t firstLine = 0, lineCount = 0;  ///< the visible lines of `shown`
    std::unique_ptr<ScreenKeyboard> m_Keyboard;
    bool m_AllowInput = false;      ///< true during an edit
    platform::WritingHold writing;  ///< keeps the system's input method on during an edit
    bool m_ShouldActivateNextUpdate = false;
    bool m_WasCanceled = false;
    bool wasPressed = false;  ///< the pointer has pressed the field during this edit
    /// Number of the last frame whose keys belonged to the text. It may be the frame in which a key ended the
    /// edit. The same key mustn't also close a window or press a button, see IsTypedInto().
    uint64_t typedIn = 0;
    std::string m_OriginalText;  ///< the text before the edit
    double blinkStart = 0;
    Vector2 draggedTo;  ///< pixels; where the pointer is while it selects text
    Routine blinking, dragging;
    Ref<InputCaret> caret;
    ScopedConnection resized;
    Signal<const std::string&> valueChanged;
};
void DescribeType(TypeBuilder<InputField::ContentType>& type);
void DescribeType(TypeBuilder<InputField::InputType>& type);
void DescribeType(TypeBuilder<InputField::LineType>& type);

}  // namespace Veltrane::UI
