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

/// Takes a text from the player. Edited in place by keys, or where the platform has one, through the keyboard
/// on the screen. Positions count UTF-16 units and never split a character.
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
    enum class LineType : int32_t { SingleLine = 0, MultiLineSubmit = 1, MultiLineNewline = 2 };
    enum class EditState : int32_t { Continue = 0, Finish = 1 };
    /// Returns the character to insert, 0 for none.
    using OnValidateInput =
        std::function<char16_t(const std::string& text, int charIndex, char16_t addedChar)>;
    using SubmitEvent = Events::Event<std::string>;
    using OnChangeEvent = Events::Event<std::string>;
    static void Describe(TypeBuilder<InputField>& type);

    SubmitEvent m_EndEdit;
    OnChangeEvent m_OnValueChange;      ///< at each change
    OnValidateInput m_OnValidateInput;  ///< in place of the character validation
    /// At the end of an edit.
    Signal<const std::string&>& ValueChanged() override { return valueChanged; }

    std::string Text() const;
    void SetText(const std::string& value);  ///< as it is: neither validated nor cut
    std::string Content() const override { return Text(); }
    void SetContent(const std::string& content) override { SetText(content); }
    std::string EnteredText() const override { return Text(); }
    void Enter(const std::string& text) override { SetText(text); }

    // Of the kind of text
    ContentType ContentKind() const { return m_ContentType; }
    void SetContentType(ContentType value);  ///< sets the next four, too, unless it is Custom
    LineType LineKind() const { return m_LineType; }
    void SetLineType(LineType value);
    InputType InputKind() const { return m_InputType; }
    void SetInputType(InputType value);
    KeyboardType KeyboardKind() const { return m_KeyboardType; }
    void SetKeyboardType(KeyboardType value);
    CharacterValidation ValidationKind() const { return m_CharacterValidation; }
    void SetCharacterValidation(CharacterValidation value);

    int CharacterLimit() const { return m_CharacterLimit; }  ///< of what is typed; 0: none
    void SetCharacterLimit(int value) { m_CharacterLimit = value; }
    char16_t AsteriskChar() const { return m_AsteriskChar; }
    void SetAsteriskChar(char16_t value);  ///< for each character of a password
    Label* TextComponent() const { return m_TextComponent; }
    void SetTextComponent(Label* value);
    Graphic* Placeholder() const { return m_Placeholder; }
    void SetPlaceholder(Graphic* value);  ///< seen while there is no text
    const platform::Color& SelectionColor() const { return m_SelectionColor; }
    void SetSelectionColor(const platform::Color& value);
    float CaretBlinkRate() const { return m_CaretBlinkRate; }
    void SetCaretBlinkRate(float timesASecond);
    /// The platform's own line of input, above its keyboard.
    void SetShouldHideMobileInput(bool value) { m_HideMobileInput = value; }
    bool ShouldHideMobileInput() const { return ScreenKeyboard::Open ? m_HideMobileInput : true; }
    bool MultiLine() const { return m_LineType != LineType::SingleLine; }

    bool IsFocused() const { return m_AllowInput; }  ///< being edited
    bool WasCanceled() const { return m_WasCanceled; }
    // Behind what is being composed, as long as it is; nothing moves them then
    int CaretPosition() const { return BehindComposed(edit.Focus()); }
    void SetCaretPosition(int value) { SelectText(value, value); }
    int SelectionAnchorPosition() const { return BehindComposed(edit.Anchor()); }
    void SetSelectionAnchorPosition(int value) { SelectText(value, edit.Focus()); }
    int SelectionFocusPosition() const { return BehindComposed(edit.Focus()); }
    void SetSelectionFocusPosition(int value) { SelectText(edit.Anchor(), value); }

    void ActivateInputField();  ///< at the end of the frame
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
    bool TakesBackKey() const override;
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
    bool RunCommand(platform::Key key);  ///< false for a key that is none
    void TypeCharacter(char16_t character);
    void Append(char16_t character) {
        if (Insert(character)) TextChanged();
    }
    bool Insert(char16_t character);  ///< true when the text is another one now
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

    // Begin and end
    static Routine ActivateAtEndOfFrame(InputField& field);
    void Activate();
    static Routine FollowKeyboard(InputField& field);
    void TakeFromKeyboard();
    void Leave(bool isCanceled);

    // What is seen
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

    // Authored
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

    EditedText edit;          ///< the text, while it runs
    std::u16string composed;  ///< shown in place of the selection until an input method is done
    TypedText shown;
    size_t firstLine = 0, lineCount = 0;  ///< that are seen
    std::unique_ptr<ScreenKeyboard> m_Keyboard;
    bool m_AllowInput = false;
    platform::WritingHold writing;  ///< while that is true
    bool m_ShouldActivateNextUpdate = false;
    bool m_WasCanceled = false;
    bool wasPressed = false;     ///< in this edit
    uint64_t canceledIn = 0;     ///< the frame whose back key did it
    std::string m_OriginalText;  ///< at the start of the edit
    double blinkStart = 0;
    Vector2 draggedTo;  ///< on the screen
    Routine blinking, dragging;
    Ref<InputCaret> caret;
    ScopedConnection resized;
    Signal<const std::string&> valueChanged;
};
void DescribeType(TypeBuilder<InputField::ContentType>& type);
void DescribeType(TypeBuilder<InputField::InputType>& type);
void DescribeType(TypeBuilder<InputField::LineType>& type);

}  // namespace Veltrane::UI
