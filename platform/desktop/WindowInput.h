#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/Signal.h"

struct SDL_KeyboardEvent;
struct SDL_MouseButtonEvent;
struct SDL_MouseMotionEvent;
union SDL_Event;
struct SDL_Window;

namespace platform {

enum class Key : uint16_t;

/// Passes the window's keyboard, mouse and touch events on to Input, and keeps the clipboard of Input equal
/// to that of the system.
class WindowInput {
public:
    explicit WindowInput(SDL_Window* window);
    void Take(const SDL_Event& event);  ///< ignores events that are no input
    /// Moves the mouse outside the screen, so that no control stays highlighted. Does nothing while the game
    /// holds the mouse.
    void LeaveWindow();
    void ApplySettings();  ///< once per frame: applies the game's settings for the mouse and the input method

private:
    void TakeKey(const SDL_KeyboardEvent& event);
    int FingerOf(int64_t systemId);  ///< number of the finger with this system id, counted from 0
    void TakeMouse(const SDL_MouseMotionEvent& motion);
    void ApplyMouseSettings();
    Vector2 PlaceOf(const SDL_MouseButtonEvent& click) const;

    SDL_Window* window;
    Vector2 mouse;  ///< in pixels, may lie outside the screen while the game holds the mouse
    std::unordered_map<int, Key> keys;  ///< the keys that are pressed, by their scancodes
    std::vector<int64_t> fingers;       ///< system ids, by the numbers of FingerOf(); -1: number is free
    ScopedConnection clipboardChanged;
};

}  // namespace platform
