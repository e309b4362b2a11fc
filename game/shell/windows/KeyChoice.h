#pragma once

#include <optional>
#include <vector>

#include "game/base/Static.h"
#include "platform/canvas/Control.h"

namespace Game {

/// On what keeps the game out of reach behind a window: lets a keyboard work the window while nothing lies
/// over it.
///
///     arrows   bring the mark from button to button, and what is scrolled away into view; turn switches
///     Enter    presses the button that wears the mark
///     Space    only a MainKey
///
/// The first stroke only shows the mark: nobody means what he hasn't seen. It begins on what opened the
/// window that has just closed, or on the MainKey, which is pressed by that stroke already, else on the first
/// entry of a list; on one with a price only once an arrow is struck. Whatever has come up only now can't be
/// meant at all: who still shoots as one window follows the other would take a mission. What has a price
/// takes both arrows and Enter: others may still drive, fight or shoot when a window opens, and would pay
/// unasked. Whoever takes the mouse or touches the screen sees no mark. Where one writes, keys belong to the
/// text.
class KeyChoice : public Component {
public:
    void OnEnable() override;
    void OnLateFrame() override;  ///< the game has heard of the keys by then, while the window kept them off
    void OnDisable() override;

private:
    bool IsInFront() const;
    std::vector<Control*> Reachable() const;
    Control* FindFirst(bool mayCost) const;
    bool Keep(bool isArrow);
    bool IsTooNew() const;
    void Move(Vector2 way);
    void Press();
    void Choose(Control& control);
    void Forget();

    static inline Static<bool> areKeysInUse{false};  ///< rather than a mouse or fingers
    WeakRef<Control> chosen;
    WeakRef<Control> pressed;      ///< last, while the window is open or waits below another
    std::optional<Vector2> place;  ///< where that is on the screen
    WeakRef<SceneObject> mark;
    double since = 0;   ///< when others than arrows brought about what Enter presses
    uint64_t seen = 0;  ///< the canvases' last change that it knows
};

}  // namespace Game
