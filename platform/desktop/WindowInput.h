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

/// Passes on to Input what the player does in the window, and the clipboard both ways.
class WindowInput {
public:
    explicit WindowInput(SDL_Window* window);
    void Take(const SDL_Event& event);  ///< ignores what is no input
    void Settle();                      ///< mouse and keys in each frame, as the game wants them

private:
    void TakeKey(const SDL_KeyboardEvent& event);
    int FingerOf(int64_t systemId);
    void TakeMouse(const SDL_MouseMotionEvent& motion);
    void SettleMouse();
    Vector2 PlaceOf(const SDL_MouseButtonEvent& click) const;

    SDL_Window* window;
    Vector2 mouse;
    std::unordered_map<int, Key> keys;  ///< that are down, by their places
    std::vector<int64_t> fingers;       ///< the system's names for those on the screen, by ours; -1 is free
    ScopedConnection clipboardChanged;
};

}  // namespace platform
