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

/// The keys that the program asks for by name. Back is the device's back key, Escape on a keyboard. The
/// mouse's right button counts as one, too.
// clang-format off
enum class Key : uint16_t {
    None, Back, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown,
    Shift, Control, Alt, Command, RightMouse,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
};
// clang-format on

/// One key going down (or repeating), or one piece of typed text: what a text field reads.
struct KeyEvent {
    Key key = Key::None;
    std::string text;
    bool shift = false, control = false, isRepeat = false;
};

/// A finger on the screen, or the mouse with its left button as finger MouseId.
struct Pointer {
    static constexpr int MouseId = -1;
    enum class Phase { Began, Moved, Resting, Ended, Cancelled };

    int id = MouseId;
    Vector2 position;  ///< in pixels from the lower left corner
    Vector2 moved;     ///< since the last frame
    Phase phase = Phase::Resting;
};

/// What the player does. The window writes it, or a test; a frame reads what came in before it began. Each
/// press and each release reaches exactly one frame: what a key or finger does after one waits for the next
/// frame, so that a quick tap is down in one frame and up in the next, and a double tap takes four.
class Input : public Reachable<Input> {
public:
    // For the frame
    bool IsDown(Key key) const { return down[Index(key)]; }
    bool WentDown(Key key) const { return wentDown[Index(key)]; }  ///< in this frame
    const std::vector<KeyEvent>& KeyEvents() const { return keyEvents; }
    /// All fingers down, one that ended in this frame included; the mouse only while its button is down.
    const std::vector<Pointer>& Pointers() const { return pointers; }
    Vector2 MousePosition() const { return mouse; }
    Vector2 MouseMoved() const { return mouseMoved; }  ///< since the last frame, with or without a button
    Vector2 Scrolled() const { return scrolled; }
    /// What an input method shows while the player still chooses among its signs.
    const std::string& ComposedText() const { return composed; }

    std::string ClipboardText() const { return clipboard; }
    void SetClipboardText(std::string text);
    Signal<const std::string&> ClipboardChanged;  ///< the window passes it on

    bool holdsMouse = false;  ///< for looking around: the window hides it, and it never comes to an edge
    Holds writing;            ///< while there is one, the player writes: an input method may take his keys

    // For the window and for tests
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
    void TakeClipboard(std::string text) { clipboard = std::move(text); }  ///< from the system

    void BeginFrame();  ///< makes what came in since the last call this frame's input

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

    Keys held;  ///< at this moment
    Keys down, wentDown, wentUp;
    std::vector<KeyMove> keyMoves;  ///< not yet seen by a frame
    std::vector<KeyEvent> keyEvents, nextKeyEvents;
    std::vector<Pointer> pointers;
    std::vector<PointerMovement> movements;  ///< not yet seen by a frame
    Vector2 mouse, mouseMoved, scrolled, nextScrolled;
    std::string clipboard, composed;
};

/// Taken by whatever the player writes in.
class WritingHold : public Hold {
public:
    void Take() { Hold::Take(Input::Current().writing); }
};

}  // namespace platform
