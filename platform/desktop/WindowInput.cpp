#include "platform/desktop/WindowInput.h"

#include <SDL.h>
#include <algorithm>

#include "platform/device/Device.h"
#include "platform/device/Screen.h"
#include "platform/input/Cursor.h"
#include "platform/input/Input.h"

namespace platform {
namespace {

constexpr int64_t NoFinger = -1;

Key InRow(int code, int first, Key firstKey) {
    return static_cast<Key>(static_cast<int>(firstKey) + (code - first));
}

/// The key with this label in the current keyboard layout.
Key NamedKey(SDL_Keycode code) {
    if (code >= SDLK_a && code <= SDLK_z) return InRow(code, SDLK_a, Key::A);
    if (code >= SDLK_0 && code <= SDLK_9) return InRow(code, SDLK_0, Key::Digit0);
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Enter;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_PAGEUP:
            return Key::PageUp;
        case SDLK_PAGEDOWN:
            return Key::PageDown;
        case SDLK_LSHIFT:
        case SDLK_RSHIFT:
            return Key::Shift;
        case SDLK_LCTRL:
        case SDLK_RCTRL:
            return Key::Control;
        case SDLK_LALT:
        case SDLK_RALT:
            return Key::Alt;
        case SDLK_LGUI:
        case SDLK_RGUI:
            return Key::Command;
        default:
            return Key::None;
    }
}

/// Finds the key by its label. If NamedKey() doesn't know the label, the key's position on an English
/// keyboard is used. This is needed for other alphabets, and for French keyboards, where digits need Shift.
Key KeyOf(const SDL_Keysym& pressed) {
    auto code = pressed.sym;
    auto place = pressed.scancode;
    // French keyboards have Z and Q where others have W and A. So treat them as W and A there.
    if (code == SDLK_z && place == SDL_SCANCODE_W) return Key::W;
    if (code == SDLK_q && place == SDL_SCANCODE_A) return Key::A;
    if (auto named = NamedKey(code); named != Key::None) return named;
    if (place == SDL_SCANCODE_0) return Key::Digit0;
    if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9) return InRow(place, SDL_SCANCODE_1, Key::Digit1);
    if (place < SDL_SCANCODE_A || place > SDL_SCANCODE_Z) return Key::None;
    constexpr SDL_Keycode LastAscii = 127;
    auto isOtherLetter = code > LastAscii && !(code & SDLK_SCANCODE_MASK);
    // Hebrew keyboards have an apostrophe where others have the W, and no W anywhere.
    auto isMissing = SDL_GetScancodeFromKey(SDLK_a + (place - SDL_SCANCODE_A)) == SDL_SCANCODE_UNKNOWN;
    return isOtherLetter || isMissing ? InRow(place, SDL_SCANCODE_A, Key::A) : Key::None;
}

/// Converts a position in the window, which the system counts from the top, to our pixels from the bottom.
/// Returns the middle of the pixel.
Vector2 OnScreen(SDL_Window* window, int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    auto size = Screen::Current().Size();
    return {(static_cast<float>(x) + 0.5f) * size.x / static_cast<float>(width),
            size.y - (static_cast<float>(y) + 0.5f) * size.y / static_cast<float>(height)};
}

Vector2 OnScreen(const SDL_TouchFingerEvent& finger) {
    return Screen::Current().Size() * Vector2{finger.x, 1 - finger.y};
}

void TakeClipboard() {
    auto text = SDL_GetClipboardText();
    Input::Current().TakeClipboard(text ? text : "");
    SDL_free(text);
}

/// Turns the input method on only while the player writes. Otherwise the keys for walking would have no
/// effect, because the input method takes letters to compose characters from them.
void ApplyKeySettings() {
    auto& input = Input::Current();
    auto isWriting = input.writing.Any();
    if (isWriting == (SDL_IsTextInputActive() == SDL_TRUE)) return;
    isWriting ? SDL_StartTextInput() : SDL_StopTextInput();
    input.Compose("");
}

}  // namespace

WindowInput::WindowInput(SDL_Window* window) : window(window) {
    TakeClipboard();
    clipboardChanged = Input::Current().ClipboardChanged.Add(
        [](const std::string& text) { SDL_SetClipboardText(text.c_str()); });
}

/// Reports a pressed or released key. A release reports the same key as the press did, even if the player has
/// changed the keyboard layout while holding the key.
void WindowInput::TakeKey(const SDL_KeyboardEvent& event) {
    auto place = event.keysym.scancode;
    auto isDown = event.type == SDL_KEYDOWN;
    auto key = KeyOf(event.keysym);
    if (auto known = keys.find(place); known != keys.end() && (!isDown || event.repeat)) key = known->second;
    if (key == Key::None) return;
    if (isDown) {
        if (place != SDL_SCANCODE_UNKNOWN) keys[place] = key;
        Input::Current().Press(key, event.repeat != 0);
    } else {
        keys.erase(place);
        Input::Current().Release(key);
    }
}

int WindowInput::FingerOf(int64_t systemId) {
    auto found = std::find(fingers.begin(), fingers.end(), systemId);
    if (found == fingers.end()) found = std::find(fingers.begin(), fingers.end(), NoFinger);
    if (found == fingers.end()) found = fingers.insert(found, NoFinger);
    *found = systemId;
    return static_cast<int>(found - fingers.begin());
}

void WindowInput::TakeMouse(const SDL_MouseMotionEvent& motion) {
    auto& input = Input::Current();
    // Otherwise the view would turn while the player uses another program.
    if (input.holdsMouse && !Device::Current().hasFocus) return;
    mouse = input.holdsMouse
                ? mouse + Vector2{static_cast<float>(motion.xrel), -static_cast<float>(motion.yrel)}
                : OnScreen(window, motion.x, motion.y);
    input.PointerMove(mouse);
}

void WindowInput::LeaveWindow() {
    if (Input::Current().holdsMouse) return;
    mouse = {-1, -1};
    Input::Current().PointerMove(mouse);
}

void WindowInput::ApplySettings() {
    ApplyMouseSettings();
    ApplyKeySettings();
}

/// Applies the settings in Cursor and Input::holdsMouse. It doesn't wait for the next movement of the mouse:
/// tablets and remote desktops can click without one, and a pointer outside the window reports none.
void WindowInput::ApplyMouseSettings() {
    auto& cursor = Cursor::Current();
    auto holdsMouse = Input::Current().holdsMouse && Device::Current().hasFocus;
    if (holdsMouse != (SDL_GetRelativeMouseMode() == SDL_TRUE))
        SDL_SetRelativeMouseMode(holdsMouse ? SDL_TRUE : SDL_FALSE);
    if (cursor.staysInWindow != (SDL_GetWindowMouseGrab(window) == SDL_TRUE))
        SDL_SetWindowMouseGrab(window, cursor.staysInWindow ? SDL_TRUE : SDL_FALSE);
    if (cursor.isHidden != (SDL_ShowCursor(SDL_QUERY) == SDL_DISABLE))
        SDL_ShowCursor(cursor.isHidden ? SDL_DISABLE : SDL_ENABLE);
}

/// The position of a click. While the game holds the mouse, this is the position after the last movement,
/// which can lie outside the window. The event's own position can't, so the player's view would turn at each
/// click.
Vector2 WindowInput::PlaceOf(const SDL_MouseButtonEvent& click) const {
    return Input::Current().holdsMouse ? mouse : OnScreen(window, click.x, click.y);
}

void WindowInput::Take(const SDL_Event& event) {
    auto& input = Input::Current();
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            TakeKey(event.key);
            break;
        case SDL_TEXTINPUT:
            input.Type(event.text.text);
            break;
        case SDL_TEXTEDITING:
            input.Compose(event.edit.text);
            break;
        case SDL_TEXTEDITING_EXT:
            input.Compose(event.editExt.text);
            SDL_free(event.editExt.text);
            break;
        case SDL_MOUSEMOTION:
            TakeMouse(event.motion);
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_RIGHT) input.Press(Key::RightMouse);
            if (event.button.button != SDL_BUTTON_LEFT) break;
            input.PointerDown(PlaceOf(event.button));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_RIGHT) input.Release(Key::RightMouse);
            if (event.button.button != SDL_BUTTON_LEFT) break;
            input.PointerUp(PlaceOf(event.button));
            break;
        case SDL_MOUSEWHEEL:
            input.Scroll({event.wheel.preciseX, event.wheel.preciseY});
            break;
        case SDL_FINGERDOWN:
            input.PointerDown(OnScreen(event.tfinger), FingerOf(event.tfinger.fingerId));
            break;
        case SDL_FINGERMOTION:
            input.PointerMove(OnScreen(event.tfinger), FingerOf(event.tfinger.fingerId));
            break;
        case SDL_FINGERUP: {
            auto finger = FingerOf(event.tfinger.fingerId);
            input.PointerUp(OnScreen(event.tfinger), finger);
            fingers[static_cast<size_t>(finger)] = NoFinger;
            break;
        }
        case SDL_CLIPBOARDUPDATE:
            TakeClipboard();
            break;
        default:
            break;
    }
}

}  // namespace platform
