#pragma once

#include <bitset>
#include <cstdint>
#include <string>
#include <vector>

#include "platform/core/Hold.h"
#include "platform/core/Math.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

/// The keys that Input knows. Back is the back key of a phone, or Escape on a keyboard. The right mouse
/// button is treated like a key, too.
// clang-format off
enum class Key : uint16_t {
    None, Back, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown,
    Shift, Control, Alt, Command, RightMouse,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
};
// clang-format on

/// Input for text fields: either a key that was pressed or repeats, or a piece of typed text (then `key` is
/// None).
struct KeyEvent {
    Key key = Key::None;
    std::string text;
    bool shift = false, control = false, isRepeat = false;
};

/// A finger on the screen, or the mouse while its left button is pressed.
struct Pointer {
    static constexpr int MouseId = -1;
    enum class Phase { Began, Moved, Resting, Ended, Cancelled };

    int id = MouseId;  ///< number of the finger, from 0, or MouseId
    Vector2 position;  ///< in pixels from the lower left corner
    Vector2 moved;     ///< since the last frame
    Phase phase = Phase::Resting;
};

/// The player's input from keyboard, mouse and touch screen. The window or a test reports what happens; the
/// game reads the state of the current frame, which BeginFrame() sets. A key or finger changes at most once
/// per frame, and further changes wait for the next frames. So the game never misses a quick tap: it is down
/// in one frame and up in the next, and a double tap takes four frames.
class Input : public Reachable<Input> {
public:
    // For the game: the input of the current frame
    bool IsDown(Key key) const { return down[Index(key)]; }
    bool WentDown(Key key) const { return wentDown[Index(key)]; }  ///< in this frame
    const std::vector<KeyEvent>& KeyEvents() const { return keyEvents; }
    /// All fingers on the screen, including those lifted in this frame, and the mouse while its left button
    /// is down.
    const std::vector<Pointer>& Pointers() const { return pointers; }
    Vector2 MousePosition() const { return mouse; }    ///< in pixels from the lower left corner
    Vector2 MouseMoved() const { return mouseMoved; }  ///< since the last frame, with or without a button
    Vector2 Scrolled() const { return scrolled; }
    /// Text that the player is composing with an input method, for example for Chinese. It is not typed yet.
    const std::string& ComposedText() const { return composed; }

    std::string ClipboardText() const { return clipboard; }
    void SetClipboardText(std::string text);
    Signal<const std::string&> ClipboardChanged;  ///< tells the window to set the system's clipboard

    /// Set it to look around with the mouse: the pointer is hidden, and no edge of the screen stops its
    /// movement.
    bool holdsMouse = false;
    Holds writing;  ///< the system's input method is on while at least one WritingHold is taken

    // For the window and for tests: report what the player does
    void Press(Key key, bool isRepeat = false);
    void Release(Key key);
    void Type(std::string text);
    void Compose(std::string text) { composed = std::move(text); }
    void Tap(Key key) { Press(key), Release(key); }
    void PointerDown(Vector2 position, int id = Pointer::MouseId);
    void PointerMove(Vector2 position, int id = Pointer::MouseId);
    void PointerUp(Vector2 position, int id = Pointer::MouseId);
    void PointerCancel(int id = Pointer::MouseId);
    void Scroll(Vector2 amount);
    /// Call it when the text on the system's clipboard has changed.
    void TakeClipboard(std::string text) { clipboard = std::move(text); }

    /// Begins a new frame: the game now sees the input that was reported since the last call.
    void BeginFrame();

private:
    using Keys = std::bitset<static_cast<size_t>(Key::Digit9) + 1>;
    static constexpr size_t Index(Key key) { return static_cast<size_t>(key); }

    struct KeyMove {
        Key key;
        bool isDown;
    };
    struct PointerMovement {
        enum class Kind { Down, Move, Up, Cancel } kind;
        int id;
        Vector2 position;
    };

    void TakeKeys();
    void TakePointers();
    bool Take(const PointerMovement& movement);
    Pointer* FindPointer(int id);

    Keys held;  ///< keys that are down by the latest report; `down` is the state in this frame
    Keys down, wentDown, wentUp;
    std::vector<KeyMove> keyMoves;  ///< reported, but not yet part of a frame
    std::vector<KeyEvent> keyEvents, nextKeyEvents;
    std::vector<Pointer> pointers;
    std::vector<PointerMovement> movements;  ///< reported, but not yet part of a frame
    Vector2 mouse, mouseMoved, scrolled, nextScrolled;
    std::string clipboard, composed;
};

/// Take this hold while the player writes text, for example in a text field. See Input::writing.
class WritingHold : public Hold {
public:
    void Take() { Hold::Take(Input::Current().writing); }
};

}  // namespace platform
