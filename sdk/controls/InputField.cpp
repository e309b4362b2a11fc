/*
 * Lets the user edit a text with keys, the pointer or an on-screen keyboard. `edit` holds the text
 * and selection being worked on, TextChanged() copies the text into m_Text and tells the
 * listeners, and UpdateLabel() lays it out, picks the visible lines and places the caret.
 * ActivateInputField() merely requests an edit, which Activate() starts at the end of the frame;
 * DeactivateInputField() ends it and reports the result. m_AllowInput is true in between. Code
 * that changes `edit` has to call TextChanged() for a new text and then UpdateLabel(), or m_Text
 * and the label fall behind.
 */
#include "sdk/controls/InputField.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/EventSystem.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/controls/InputCaret.h"
#include "sdk/controls/RaiseChange.h"
#include "sdk/controls/SetPropertyUtility.h"
#include "sdk/localization/BidiEngine.h"
#include "sdk/util/FontUtility.h"

// The course of an edit:
//
//     selected, clicked or Enter key ── end of the frame ──▶ editing: the whole text is selected
//                                                              │  the player types and selects, or the field
//                                                              │  copies the on-screen keyboard's text
//     m_EndEdit, ValueChanged ◀── Enter, Escape, deselected ───┘  Escape brings the old text back

namespace Veltrane::UI {

using platform::Key;
using platform::KeyEvent;

void DescribeType(TypeBuilder<InputField::ContentType>& type) {
    using Kind = InputField::ContentType;
    type.Row("Standard", Kind::Standard)
        .Row("Autocorrected", Kind::Autocorrected)
        .Row("IntegerNumber", Kind::IntegerNumber)
        .Row("DecimalNumber", Kind::DecimalNumber)
        .Row("Alphanumeric", Kind::Alphanumeric)
        .Row("Name", Kind::Name)
        .Row("EmailAddress", Kind::EmailAddress)
        .Row("Password", Kind::Password)
        .Row("Pin", Kind::Pin)
        .Row("Custom", Kind::Custom);
}

void DescribeType(TypeBuilder<InputField::InputType>& type) {
    using Kind = InputField::InputType;
    type.Row("Standard", Kind::Standard)
        .Row("AutoCorrect", Kind::AutoCorrect)
        .Row("Password", Kind::Password);
}

void DescribeType(TypeBuilder<CharacterValidation>& type) {
    type.Row("None", CharacterValidation::None)
        .Row("Integer", CharacterValidation::Integer)
        .Row("Decimal", CharacterValidation::Decimal)
        .Row("Alphanumeric", CharacterValidation::Alphanumeric)
        .Row("Name", CharacterValidation::Name)
        .Row("EmailAddress", CharacterValidation::EmailAddress);
}

void DescribeType(TypeBuilder<InputField::LineType>& type) {
    using Kind = InputField::LineType;
    type.Row("SingleLine", Kind::SingleLine)
        .Row("MultiLineSubmit", Kind::MultiLineSubmit)
        .Row("MultiLineNewline", Kind::MultiLineNewline);
}

void DescribeType(TypeBuilder<KeyboardType>& type) {
    type.Row("Default", KeyboardType::Default)
        .Row("ASCIICapable", KeyboardType::ASCIICapable)
        .Row("NumbersAndPunctuation", KeyboardType::NumbersAndPunctuation)
        .Row("NumberPad", KeyboardType::NumberPad)
        .Row("EmailAddress", KeyboardType::EmailAddress);
}

void InputField::Describe(TypeBuilder<InputField>& type) {
    type.Field<&InputField::m_TextComponent>()
        .Field<&InputField::m_Placeholder>()
        .Field<&InputField::m_ContentType>()
        .Field<&InputField::m_InputType>()
        .Field<&InputField::m_AsteriskChar>()
        .Field<&InputField::m_KeyboardType>()
        .Field<&InputField::m_LineType>()
        .Field<&InputField::m_HideMobileInput>()
        .Field<&InputField::m_CharacterValidation>()
        .Field<&InputField::m_CharacterLimit>()
        .Field<&InputField::m_EndEdit>()
        .Field<&InputField::m_OnValueChange>()
        .Field<&InputField::m_SelectionColor>()
        .Field<&InputField::m_Text>()
        .Field<&InputField::m_CaretBlinkRate>()
        .Method("SetText", &InputField::SetText)
        .Method("SetContentType", &InputField::SetContentType)
        .Method("SetLineType", &InputField::SetLineType)
        .Method("SetInputType", &InputField::SetInputType)
        .Method("SetCharacterValidation", &InputField::SetCharacterValidation)
        .Method("SetCharacterLimit", &InputField::SetCharacterLimit)
        .Method("SetAsteriskChar", &InputField::SetAsteriskChar)
        .Method("SetCaretBlinkRate", &InputField::SetCaretBlinkRate)
        .Method("SetShouldHideMobileInput", &InputField::SetShouldHideMobileInput)
        .Method("SetCaretPosition", &InputField::SetCaretPosition)
        .Method("SetSelectionAnchorPosition", &InputField::SetSelectionAnchorPosition)
        .Method("SetSelectionFocusPosition", &InputField::SetSelectionFocusPosition)
        .Method("ActivateInputField", &InputField::ActivateInputField)
        .Method("DeactivateInputField", &InputField::DeactivateInputField);
}

// Creation, activation and destruction

void InputField::OnCreate() {
    if (m_TextComponent) m_TextComponent->SetUseNonLocalizedTextInput(true);
    m_OnValueChange.Initialize();
    m_EndEdit.Initialize();
    edit.SetText(ToUtf16(m_Text));
}

void InputField::OnEnable() {
    Selectable::OnEnable();
    // Setting the same label again is intended: it restores the connection to Resized, which
    // OnDisable() has cut.
    SetTextComponent(m_TextComponent);
}

void InputField::OnDisable() {
    blinking = dragging = Routine();
    // Cancels an edit that was requested in this frame but hasn't begun yet.
    m_ShouldActivateNextUpdate = false;
    DeactivateInputField();
    resized.Disconnect();
    Selectable::OnDisable();
}

void InputField::OnDestroy() {
    // The caret's object is a sibling of the label, not a child of this field, so it has to be
    // destroyed separately.
    if (caret) caret->Owner().Destroy();
}

// Changing the settings

void InputField::SetTextComponent(Label* value) {
    m_TextComponent = value;
    if (!value) return;
    value->SetUseNonLocalizedTextInput(true);
    resized = value->Place().Resized.Add([this] { UpdateLabel(); });
    UpdateLabel();
}

void InputField::SetContentType(ContentType value) {
    if (!SetPropertyUtility::SetStruct(m_ContentType, value)) return;
    struct Preset {
        InputType input;
        KeyboardType keyboard;
        CharacterValidation validation;
    };
    // Indexed by the numeric value of ContentType, so the rows must stay in the order of its
    // values. Custom has no row and must return before the lookup.
    static constexpr Preset Presets[] = {
        {InputType::Standard, KeyboardType::Default, CharacterValidation::None},
        {InputType::AutoCorrect, KeyboardType::Default, CharacterValidation::None},
        {InputType::Standard, KeyboardType::NumberPad, CharacterValidation::Integer},
        {InputType::Standard, KeyboardType::NumbersAndPunctuation, CharacterValidation::Decimal},
        {InputType::Standard, KeyboardType::ASCIICapable, CharacterValidation::Alphanumeric},
        {InputType::Standard, KeyboardType::Default, CharacterValidation::Name},
        {InputType::Standard, KeyboardType::EmailAddress, CharacterValidation::EmailAddress},
        {InputType::Password, KeyboardType::Default, CharacterValidation::None},
        {InputType::Password, KeyboardType::NumberPad, CharacterValidation::Integer},
    };
    if (value == ContentType::Custom) return;
    auto& preset = Presets[static_cast<size_t>(value)];
    m_InputType = preset.input;
    m_KeyboardType = preset.keyboard;
    m_CharacterValidation = preset.validation;
    // The other presets describe a single value, such as a number or a password, so they don't
    // allow line breaks.
    if (value != ContentType::Standard && value != ContentType::Autocorrected)
        m_LineType = LineType::SingleLine;
    UpdateLabel();
}

void InputField::SetLineType(LineType value) {
    if (!SetPropertyUtility::SetStruct(m_LineType, value)) return;
    auto allowsLines = m_ContentType == ContentType::Standard || m_ContentType == ContentType::Autocorrected;
    // The remaining presets prescribe a single line. A Pin field whose line type is changed
    // therefore becomes Custom, but keeps its input type, keyboard and validation.
    if (!allowsLines) m_ContentType = ContentType::Custom;
    UpdateLabel();
}

void InputField::SetInputType(InputType value) {
    if (!SetPropertyUtility::SetStruct(m_InputType, value)) return;
    m_ContentType = ContentType::Custom;
    UpdateLabel();
}

void InputField::SetKeyboardType(KeyboardType value) {
    // The label doesn't depend on the keyboard type, so it needs no update.
    if (SetPropertyUtility::SetStruct(m_KeyboardType, value)) m_ContentType = ContentType::Custom;
}

void InputField::SetCharacterValidation(CharacterValidation value) {
    // The present text isn't checked again; the new rule applies to characters that are added from
    // now on.
    if (SetPropertyUtility::SetStruct(m_CharacterValidation, value)) m_ContentType = ContentType::Custom;
}

void InputField::SetAsteriskChar(char16_t value) {
    if (SetPropertyUtility::SetStruct(m_AsteriskChar, value)) UpdateLabel();
}

void InputField::SetPlaceholder(Graphic* value) {
    if (SetPropertyUtility::SetClass(m_Placeholder, value)) UpdateLabel();
}

void InputField::SetSelectionColor(const platform::Color& value) {
    if (SetPropertyUtility::SetColor(m_SelectionColor, value)) UpdateCaret();
}

void InputField::SetCaretBlinkRate(float timesASecond) {
    // Outside of an edit, the rate is just stored, and Activate() starts the blinking.
    if (!SetPropertyUtility::SetStruct(m_CaretBlinkRate, timesASecond) || !m_AllowInput) return;
    // A running Blink() reads the rate in each frame, so it adopts a new one without a restart and
    // ends by itself at 0.
    if (timesASecond > 0 && !blinking.IsRunning()) blinking = StartRoutine(Blink(*this));
}

// Changing the text

std::string InputField::Text() const {
    // While the on-screen keyboard is in use, its text can be newer than m_Text, which
    // FollowKeyboard() updates once a frame.
    return m_Keyboard && m_Keyboard->IsActive() && IsSelected() ? m_Keyboard->Text() : m_Text;
}

void InputField::SetText(const std::string& value) {
    if (value == Text()) return;
    // A text set by the program is neither validated nor cut to the character limit.
    edit.SetText(ToUtf16(value));
    if (m_Keyboard) m_Keyboard->SetText(value);
    TextChanged();
    // Comes after the listeners, so that the label shows the text they leave behind.
    UpdateLabel();
}

void InputField::TextChanged() {
    m_Text = ToUtf8(edit.Text());
    auto text = m_Text;  // a copy, because listeners may change m_Text
    RunLogged([&] { m_OnValueChange.Execute(text); }, ListenerError);
    Typed.RaiseLogged(ListenerError, text);
}

void InputField::SelectText(int anchor, int focus) {
    // Composed text is displayed in place of the selection, so the selection must not move until
    // the composition ends.
    if (!composed.empty()) return;
    edit.Select(anchor, focus);
    UpdateLabel();
}

char16_t InputField::Accepted(std::u16string_view text, int position, char16_t added) const {
    // A custom function replaces the built-in validation completely. Like there, a result of 0
    // rejects the character.
    if (m_OnValidateInput) return m_OnValidateInput(ToUtf8(text), position, added);
    return IsEnabled() ? ValidateCharacter(m_CharacterValidation, text, position, added) : added;
}

bool InputField::CanShow(char16_t character) const {
    constexpr char16_t DeleteCode = 127;
    // Tabs and line breaks are accepted without asking the font, which may have no glyphs for
    // them.
    if (character == '\t' || character == '\n') return true;
    auto font = m_TextComponent ? m_TextComponent->ShownFont() : nullptr;
    return character != DeleteCode && font && Utility::FontUtility::FontHasCharacter(*font, character);
}

/// The character replaces the selection, so it is validated against the text without the selection.
bool InputField::Insert(char16_t character) {
    // Characters are checked one UTF-16 unit at a time, so both halves of a surrogate pair are
    // refused here instead of leaving half a character in the text.
    auto isHalf = character >= 0xD800 && character < 0xE000;
    if (isHalf || ScreenKeyboard::Open) return false;
    character = edit.HasSelection() ? Accepted(edit.WithoutSelection(), edit.SelectionStart(), character)
                                    : Accepted(edit.Text(), edit.Focus(), character);
    if (!character) return false;
    // The selection is erased only after the character was accepted, so a rejected one leaves it
    // untouched.
    auto isChanged = edit.Erase(edit.SelectionStart(), edit.SelectionEnd());
    // Checked after the erasure: with a limit of 5 and two letters of "hello" selected, the length
    // is 3 by now and the new character fits. A limit of 0 or less means no limit.
    if (m_CharacterLimit <= 0 || edit.Length() < m_CharacterLimit) {
        edit.Insert(character);
        isChanged = true;
    }
    // Also true if the selection was erased but the limit left no room for the character.
    return isChanged;
}

/// If the field has change events or a validation function, calls TextChanged() after each character.
/// Otherwise calls it only once, because it copies the whole text: for a long text that would take seconds.
void InputField::Paste(std::u16string_view text) {
    auto isHeard = !m_OnValueChange.genericActions.empty() || m_OnValidateInput;
    auto isChanged = false;
    for (auto character : text) {
        // Skips control characters, including tabs and line breaks, so a pasted text of several
        // lines is joined into one.
        if (character < ' ' || !Insert(character)) continue;
        // Stays false if each change is reported at once, or the last one would be reported twice.
        isChanged = !isHeard;
        if (isHeard) TextChanged();
    }
    if (isChanged) TextChanged();
}

void InputField::Erase(int from, int to) {
    if (edit.Erase(from, to)) TextChanged();
}

// Handling pressed keys

bool InputField::OnSelectedFrame() {
    if (!m_AllowInput || m_Keyboard) return false;
    // Remembers the frame, so that IsTypedInto() stays true until its end even if a key ends the
    // edit. Other code can then tell that this frame's keys were meant for the field.
    typedIn = platform::Clock::Current().Frame();
    auto events = platform::Input::Current().KeyEvents();
    for (auto& event : events) {
        if (KeyPressed(event) == EditState::Finish) DeactivateInputField();
        if (!m_AllowInput) break;  // a listener may have ended the edit, too
    }
    // Once the edit has ended, nothing may stay composed, or UpdateLabel() would still insert it
    // into the shown text.
    auto before = std::exchange(
        composed, m_AllowInput ? ToUtf16(platform::Input::Current().ComposedText()) : std::u16string());
    // A composition can change or end without a key event, so it is compared, too.
    if (!events.empty() || composed != before) UpdateLabel();
    return true;
}

bool InputField::IsTypedInto() const {
    return m_AllowInput || m_ShouldActivateNextUpdate || typedIn == platform::Clock::Current().Frame();
}

// Updates the label after a single event. OnSelectedFrame() calls KeyPressed() directly instead,
// to lay out the text once for all events of a frame.
InputField::EditState InputField::ProcessEvent(const KeyEvent& event) {
    auto state = KeyPressed(event);
    UpdateLabel();
    return state;
}

InputField::EditState InputField::KeyPressed(const KeyEvent& event) {
    for (auto character : ToUtf16(event.text)) TypeCharacter(character);
    auto isAltDown = platform::Input::Current().IsDown(Key::Alt);
    // Control together with Alt is no command, because AltGr is reported that way on Windows and
    // types characters.
    if (event.control && !event.shift && !isAltDown && RunCommand(event.key)) return EditState::Continue;
    switch (event.key) {
        case Key::Backspace:
        case Key::Delete: {
            // Beside() steps over a whole surrogate pair. At the start or end of the text it
            // returns the caret's own position, so the range is empty and Erase() does nothing.
            auto beside = edit.Beside(edit.Focus(), event.key == Key::Delete ? 1 : -1);
            auto from = edit.HasSelection() ? edit.SelectionStart() : std::min(edit.Focus(), beside);
            Erase(from, edit.HasSelection() ? edit.SelectionEnd() : std::max(edit.Focus(), beside));
            break;
        }
        case Key::Enter:
            // Repeats of a held key don't end the edit; otherwise the key press that began it
            // could end it right away.
            if (m_LineType != LineType::MultiLineNewline)
                return event.isRepeat ? EditState::Continue : EditState::Finish;
            TypeCharacter('\n');
            break;
        case Key::Back:
            // Makes DeactivateInputField() bring back m_OriginalText.
            m_WasCanceled = true;
            return EditState::Finish;
        case Key::Tab:
            TypeCharacter('\t');
            break;
        case Key::Left:
        case Key::Right:
            MoveSideways(event.key == Key::Right ? 1 : -1, event);
            break;
        case Key::Up:
        case Key::Down:
            MoveVertically(event.key == Key::Down ? 1 : -1, event.shift);
            break;
        case Key::Home:
            edit.MoveTo(0, event.shift);
            break;
        case Key::End:
            edit.MoveTo(edit.Length(), event.shift);
            break;
        default:
            break;
    }
    return EditState::Continue;
}

bool InputField::RunCommand(Key key) {
    switch (key) {
        case Key::A:
            // Puts the caret at the start, so that selecting everything shows the first lines and
            // not the last ones.
            edit.Select(edit.Length(), 0);
            return true;
        case Key::C:
            CopySelection();
            return true;
        case Key::X:
            CopySelection();
            Erase(edit.SelectionStart(), edit.SelectionEnd());
            return true;
        case Key::V:
            Paste(ToUtf16(platform::Input::Current().ClipboardText()));
            return true;
        default:
            return false;
    }
}

void InputField::CopySelection() const {
    auto isSecret = m_InputType == InputType::Password;
    // For a password, the clipboard receives an empty text instead of the selection. Cutting still
    // erases the selected characters.
    platform::Input::Current().SetClipboardText(isSecret ? "" : ToUtf8(edit.Selected()));
}

void InputField::TypeCharacter(char16_t character) {
    constexpr char16_t EndOfText = 3;
    // Enter can arrive as any of these codes, so they are unified before the checks for line
    // breaks.
    if (character == '\r' || character == EndOfText) character = '\n';
    if (!MultiLine() && (character == '\n' || character == '\t')) return;
    if (CanShow(character)) Append(character);
}

/// In right-to-left text, the left key moves the caret forward.
void InputField::MoveSideways(int step, const KeyEvent& event) {
    if (Localization::Bidi::BidiEngine::IsRightToLeft(m_Text)) step = -step;
    // Without Shift or Control, the first arrow key just ends the selection at its edge: with
    // positions 1 to 4 selected, a step forward leads to 4, not to 5.
    auto isLeaving = edit.HasSelection() && !event.shift && !event.control;
    auto target = isLeaving       ? (step > 0 ? edit.SelectionEnd() : edit.SelectionStart())
                  : event.control ? (step > 0 ? edit.NextWord() : edit.PreviousWord())
                                  : edit.Beside(edit.Focus(), step);
    edit.MoveTo(target, event.shift);
}

void InputField::MoveVertically(int step, bool isSelecting) {
    // Ends the selection first, so that the step to the other line starts from its lower or upper
    // edge and not from the caret.
    if (edit.HasSelection() && !isSelecting)
        edit.MoveTo(step > 0 ? edit.SelectionEnd() : edit.SelectionStart(), false);
    edit.MoveTo(OtherLine(step), isSelecting);
}

int InputField::OtherLine(int step) const {
    auto& lines = shown.Lines();
    // Without any laid out lines, -1 leads to the fallback below.
    auto line = lines.empty() ? -1 : static_cast<int>(shown.LineOf(edit.Focus())) + step;
    // Beyond the first or last line, and in a single-line field, up leads to the start of the text
    // and down to its end.
    if (!MultiLine() || line < 0 || line >= static_cast<int>(lines.size()))
        return step > 0 ? edit.Length() : 0;
    // Keeps the caret's horizontal position as far as the other line allows.
    return shown.PositionNear(static_cast<size_t>(line), shown.CaretAt(edit.Focus()));
}

// Begin and end of an edit

void InputField::ActivateInputField() {
    if (!m_TextComponent || !Reacts()) return;
    // The keyboard object still exists but was hidden, so show it again with the current text.
    if (m_Keyboard && !m_Keyboard->IsActive()) {
        m_Keyboard->SetActive(true);
        m_Keyboard->SetText(m_Text);
    }
    // Several requests in one frame, such as a selection and a click, start just one routine.
    if (!std::exchange(m_ShouldActivateNextUpdate, true)) StartRoutine(ActivateAtEndOfFrame(*this));
}

Routine InputField::ActivateAtEndOfFrame(InputField& field) {
    co_yield EndOfFrame();
    // OnDisable() and OnDeselect() clear the flag to cancel the request while this routine waits.
    if (std::exchange(field.m_ShouldActivateNextUpdate, false) && !field.m_AllowInput) field.Activate();
}

void InputField::Activate() {
    // Checked again, because the label or the state may have changed since the request.
    if (!m_TextComponent || !Reacts()) return;
    Select();
    m_ShouldActivateNextUpdate = false;  // cancels the second activation, which Select() has requested
    // Select() may end the edit of another field, whose listeners may deselect or disable this field.
    if (!IsSelected() || !Reacts()) return;
    // Where an on-screen keyboard exists, it does the editing, and the field copies its text in
    // each frame. Otherwise the whole text is selected, so that typing replaces it.
    if (ScreenKeyboard::Open) {
        auto isSecret = m_InputType == InputType::Password;
        m_Keyboard = ScreenKeyboard::Open({m_Text, m_KeyboardType, m_InputType == InputType::AutoCorrect,
                                           MultiLine(), isSecret, ShouldHideMobileInput()});
        StartRoutine(FollowKeyboard(*this));
    } else {
        edit.Select(edit.Length(), 0);
    }
    m_AllowInput = true;
    writing.Take();
    // Kept for Escape. It must be taken before the first change of this edit.
    m_OriginalText = m_Text;
    m_WasCanceled = wasPressed = false;
    if (m_CaretBlinkRate > 0) blinking = StartRoutine(Blink(*this));
    UpdateLabel();
}

void InputField::DeactivateInputField() {
    if (!m_AllowInput) return;
    // Cleared before any listener runs: a listener that deselects or disables the field gets here
    // again and returns at once.
    m_AllowInput = wasPressed = false;
    writing.Release();
    composed.clear();
    StopRoutine(blinking);
    // If the field is no longer interactable, the edit ends without restoring the old text and
    // without events.
    if (m_TextComponent && IsInteractable()) {
        // Must happen before m_Keyboard is cleared, because SetText() passes the old text on to
        // the keyboard, too.
        if (m_WasCanceled) SetText(m_OriginalText);
        // Also ends FollowKeyboard().
        m_Keyboard = nullptr;
        edit.Select(0, 0);
        auto text = m_Text;
        // Raised after a cancelled edit as well, then with the restored text.
        RaiseChange(m_EndEdit, valueChanged, text);
    }
    UpdateLabel();
    // CurrentState() depends on m_AllowInput and `wasPressed`, so the look has to be refreshed.
    ShowState(fadeTime);
}

void InputField::OnSelect() {
    Selectable::OnSelect();
    ActivateInputField();
}

void InputField::OnDeselect() {
    m_ShouldActivateNextUpdate = false;
    DeactivateInputField();
    Selectable::OnDeselect();
}

void InputField::OnSubmit() {
    // After Enter has ended an edit, the field can still be selected. The next submit then begins
    // a new edit.
    if (!m_AllowInput) ActivateInputField();
}

/// A field that is pressed during an edit looks hovered until the edit ends.
platform::Control::State InputField::CurrentState() const {
    auto state = Selectable::CurrentState();
    return m_AllowInput && wasPressed && state != State::Disabled ? State::Hovered : state;
}

// On-screen keyboard

Routine InputField::FollowKeyboard(InputField& field) {
    while (field.m_Keyboard) {
        co_yield NextFrame();
        // The edit may have ended during the wait, which clears m_Keyboard.
        if (field.m_Keyboard) field.TakeFromKeyboard();
    }
}

void InputField::Leave(bool isCanceled) {
    // Must be set before the field is deselected, because OnDeselect() already ends the edit and
    // reads it. The call below then matters just for a field that wasn't selected.
    m_WasCanceled = isCanceled;
    if (IsSelected()) platform::EventSystem::Current()->Select(nullptr);
    DeactivateInputField();
}

void InputField::TakeFromKeyboard() {
    if (!m_Keyboard->IsActive()) return Leave(m_Keyboard->WasCanceled());
    auto given = m_Keyboard->Text();
    auto isSubmitted = false;
    if (given != m_Text) {
        std::u16string accepted;
        for (auto character : ToUtf16(given)) {
            if (character == '\r' || character == 3) character = '\n';
            // Validates the text from its start, as if it were typed one character after the
            // other. With Decimal, "1.2.3" becomes "1.23", because the second point is rejected.
            character = Accepted(accepted, static_cast<int>(accepted.size()), character);
            // The first line break submits the text, and what follows it is dropped.
            isSubmitted = character == '\n' && m_LineType == LineType::MultiLineSubmit;
            if (isSubmitted) break;
            if (character) accepted.push_back(character);
        }
        auto text = ToUtf8(accepted);
        if (m_CharacterLimit > 0) text = Utility::TextUtility::Truncate(text, m_CharacterLimit);
        edit.SetText(ToUtf16(text));
        edit.Select(edit.Length(), edit.Length());
        // Shows the user what was accepted. Without this, the keyboard's text would differ again
        // in the next frame.
        if (text != given) m_Keyboard->SetText(text);
        TextChanged();
        UpdateLabel();
    }
    if (isSubmitted) return Leave(false);
    // Listeners of TextChanged() may have ended the edit, so m_Keyboard can be null by now.
    if (m_Keyboard && (m_Keyboard->IsDone() || m_Keyboard->WasCanceled())) Leave(m_Keyboard->WasCanceled());
}

// Drawing the text, the selection and the caret

void InputField::UpdateLabel() {
    auto font = m_TextComponent ? m_TextComponent->ShownFont() : nullptr;
    if (!font) return;
    // Composed text is inserted for display only; `edit` doesn't change until the characters are
    // really typed.
    auto text =
        composed.empty() ? edit.Text() : edit.WithoutSelection().insert(edit.SelectionStart(), composed);
    // One mask character for each UTF-16 unit keeps the positions in the shown text equal to those
    // in `edit`.
    if (m_InputType == InputType::Password) text.assign(text.size(), m_AsteriskChar);
    if (m_Placeholder) m_Placeholder->SetEnabled(text.empty());

    auto& label = *m_TextComponent;
    auto area = label.Place().Area();
    // Outside of an edit, position 0 scrolls the text back to its first line.
    auto caretPosition = m_AllowInput ? CaretPosition() : 0;
    shown.Layout(text, {font, label.FontSize(), label.Style(), label.ShownAlign(), area, MultiLine()},
                 caretPosition);

    // The lower limit of 1 prevents a division by zero below.
    auto lineHeight = std::max(font->LineHeight(label.FontSize()) * label.LineSpacing(), 1.0f);
    // Counts whole lines: an area of height 50 with lines of 20 shows 2. One line is shown even if
    // the area is too low for it.
    lineCount = std::max<size_t>(static_cast<size_t>(std::max(area.height / lineHeight, 1.0f)), 1);
    auto line = shown.LineOf(caretPosition);
    auto lastFirst = shown.Lines().size() - std::min(lineCount, shown.Lines().size());
    firstLine = std::min({std::max(firstLine, line + 1 - std::min(lineCount, line + 1)), line, lastFirst});
    lineCount = std::min(lineCount, shown.Lines().size() - firstLine);

    std::string visible;
    for (size_t i = firstLine; i < firstLine + lineCount; ++i) {
        if (i > firstLine) visible += '\n';
        visible += shown.Lines()[i].visual;
    }
    label.ShowAsTyped(std::move(visible));
    // Restarts the blinking, so that the caret is visible right after each update.
    blinkStart = platform::Clock::Current().UnscaledTime();
    UpdateCaret();
}

Rect InputField::LineArea(size_t line, float x, float width) const {
    auto& laid = m_TextComponent->Layout();
    auto at = std::min(line - firstLine, laid.lines.size() - 1);
    // The y axis points up: with baseline 100, ascent 16 and line height 20, the area reaches from
    // 96 to 116.
    return {x, laid.lines[at].baseline + laid.ascent - laid.lineHeight, width, laid.lineHeight};
}

std::vector<Rect> InputField::AreasOf(int begin, int end) const {
    std::vector<Rect> areas;
    for (size_t i = firstLine; i < firstLine + lineCount; ++i) {
        // In mixed left-to-right and right-to-left text, a selected range can fall apart into
        // several runs on one line. Each run gets its own area.
        auto isNewRun = true;
        for (auto& letter : shown.Lines()[i].letters) {
            auto isWithin = letter.position >= begin && letter.position < end;
            if (isWithin && isNewRun) areas.push_back(LineArea(i, letter.x, 0));
            // Extends the run to the end of this letter: letters at 10 and 20, each 10 wide,
            // result in one area at 10 of width 20.
            if (isWithin) areas.back().width = letter.x + letter.advance - areas.back().x;
            isNewRun = !isWithin;
        }
    }
    return areas;
}

bool InputField::IsCaretShown() const {
    if (m_CaretBlinkRate <= 0) return true;
    auto periods = (platform::Clock::Current().UnscaledTime() - blinkStart) * m_CaretBlinkRate;
    // Visible in the first half of each period: at a rate of 2, for 0.25 seconds, then hidden for
    // 0.25 seconds.
    return periods - std::floor(periods) < 0.5;
}

/// Creates the caret on first use. It lies behind the text and covers the same area.
InputCaret& InputField::Caret() {
    auto& text = m_TextComponent->Owner();
    if (!caret) {
        auto object = World().Create("Caret", text.Parent());
        object->SetLayer(text.Layer());
        caret = object->Add<InputCaret>();
        // Taking over the text's place moves the caret in front of it in the order of siblings, so
        // it is drawn first.
        object->SetPlaceAmongSiblings(text.PlaceAmongSiblings());
    }
    // Copied at each call, because the label may have been moved or resized since the last one.
    auto &from = m_TextComponent->Place(), &to = caret->Place();
    to.SetAnchors(from.LowerAnchor(), from.UpperAnchor());
    to.SetPivot(from.Pivot());
    to.SetOffsets(from.LowerOffset(), from.UpperOffset());
    return *caret;
}

void InputField::UpdateCaret() {
    if (!m_AllowInput || !m_TextComponent) {
        // Hides an existing caret, but doesn't create one for a field that was never edited.
        if (caret) caret->Show({}, m_SelectionColor);
        return;
    }
    if (edit.HasSelection() || !composed.empty()) {
        auto begin = edit.SelectionStart();
        // The composed text stands in place of the selection, so its end follows from its own
        // length.
        auto end = composed.empty() ? edit.SelectionEnd() : begin + static_cast<int>(composed.size());
        return Caret().Show(AreasOf(begin, end), m_SelectionColor);
    }
    if (!IsCaretShown()) return Caret().Show({}, m_SelectionColor);
    auto line = shown.LineOf(edit.Focus());
    // InputCaret::Paint() widens this caret if one unit is less than two pixels.
    Caret().Show({LineArea(line, shown.CaretAt(edit.Focus()), 1)}, m_TextComponent->OwnColor());
}

Routine InputField::Blink(InputField& field) {
    for (auto wasShown = true; field.m_CaretBlinkRate > 0;) {
        co_yield NextFrame();
        // Updates the caret just when it has to appear or disappear, not in each frame.
        if (wasShown == field.IsCaretShown()) continue;
        wasShown = !wasShown;
        field.UpdateCaret();
    }
    // The rate has become 0, which means a steady caret, so show it in case it was just hidden.
    field.UpdateCaret();
}

// Selecting text with the pointer

bool InputField::MayEditByPointer(const platform::PointerEvent& event) const {
    // With an on-screen keyboard or during a composition, the pointer must not move the caret.
    return Reacts() && event.button == platform::PointerButton::Primary && m_TextComponent && !m_Keyboard &&
           composed.empty();
}

int InputField::PositionAt(Vector2 pixel) const {
    auto point = m_TextComponent->Place().FromScreen(pixel);
    if (!point || lineCount == 0) return edit.Focus();
    // Goes down while the point lies below the line's lower edge. A point below the text therefore
    // belongs to the last visible line.
    size_t line = firstLine;
    while (line + 1 < firstLine + lineCount && point->y < LineArea(line, 0, 0).y) ++line;
    return shown.PositionNear(line, point->x);
}

void InputField::OnPress(platform::PointerEvent& event) {
    if (!MayEditByPointer(event)) return;
    // Read before Select(). The press that begins an edit doesn't place the caret, because
    // Activate() will select the whole text anyway.
    auto wasEditing = m_AllowInput;
    Select();
    Selectable::OnPress(event);
    wasPressed = m_AllowInput;
    if (wasEditing) {
        auto position = PositionAt(event.position);
        edit.Select(position, position);
    }
    UpdateLabel();
}

void InputField::OnPointerClick(platform::PointerEvent& event) {
    Selectable::OnPointerClick(event);
    // Does nothing during an edit, because ActivateAtEndOfFrame() checks m_AllowInput.
    if (event.button == platform::PointerButton::Primary) ActivateInputField();
}

void InputField::OnDragBegin(platform::PointerEvent& event) { draggedTo = event.position; }

void InputField::OnDrag(platform::PointerEvent& event) {
    if (!MayEditByPointer(event) || !m_AllowInput) return;
    draggedTo = event.position;
    // Moves just the caret; the anchor stays where the press has put it.
    edit.MoveTo(PositionAt(draggedTo), true);
    UpdateLabel();
    auto isOutside = !m_TextComponent->Place().ContainsScreenPoint(draggedTo);
    // The pointer sends no drag events while it rests outside, so a routine continues the
    // selection.
    if (isOutside && !dragging.IsRunning()) dragging = StartRoutine(ScrollWhileOutside(*this));
}

void InputField::OnDragEnd(platform::PointerEvent&) { StopRoutine(dragging); }

Routine InputField::ScrollWhileOutside(InputField& field) {
    constexpr float kHScrollSpeed = 0.05f, kVScrollSpeed = 0.1f;  // seconds between scroll steps
    while (field.m_AllowInput && field.m_TextComponent) {
        auto& place = field.m_TextComponent->Place();
        auto point = place.FromScreen(field.draggedTo);
        auto area = place.Area();
        // Ends when the pointer is back inside; OnDrag() starts a new routine when it leaves
        // again.
        if (!point || area.Contains(*point)) co_return;
        auto& edit = field.edit;
        if (field.MultiLine()) {
            if (point->y < area.y || point->y > area.Top())
                edit.MoveTo(field.OtherLine(point->y < area.y ? 1 : -1), true);
        } else if (point->x < area.x || point->x > area.Right()) {
            edit.MoveTo(edit.Beside(edit.Focus(), point->x < area.x ? -1 : 1), true);
        }
        field.UpdateLabel();
        // Moves at most about 10 lines or 20 characters a second.
        co_yield Seconds(field.MultiLine() ? kVScrollSpeed : kHScrollSpeed);
    }
}

void RegisterInputField(TypeRegistry& types) {
    types.Add<InputField::ContentType>("Veltrane.UI.InputField.ContentType");
    types.Add<InputField::InputType>("Veltrane.UI.InputField.InputType");
    // This type is declared outside of InputField, but its registered name lies within it.
    types.Add<CharacterValidation>("Veltrane.UI.InputField.CharacterValidation");
    types.Add<InputField::LineType>("Veltrane.UI.InputField.LineType");
    types.Add<KeyboardType>("Veltrane.UI.KeyboardType");
    AddComponent<InputField, Selectable>(types, "Veltrane.UI.InputField");
}

}  // namespace Veltrane::UI
