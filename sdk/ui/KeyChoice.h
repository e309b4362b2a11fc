#pragma once

#include <optional>
#include <vector>

#include "platform/canvas/Control.h"
#include "platform/canvas/EventSystem.h"
#include "sdk/core/Lasting.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// Lets a keyboard work a window. It belongs on the background that keeps touches off the game
/// (UI/Parts/Dim):
///
///     arrows   move the mark from control to control, scroll lists, and turn switches. A slider takes those
///              along its line, and several choices in a row take left and right.
///     Enter    presses the marked control
///     Space    presses it, too, but only if it is the window's MainKey
///
/// The mark is on the control that the EventSystem has selected, and nothing else reacts to these keys while
/// the window is in front. So Selectable::Select() moves the mark.
///
/// If the player's last input was a key, even outside of windows (see NoticeKeys), the mark is visible as
/// soon as the window opens. Otherwise the first key only shows the mark, except that Enter and Space press
/// the MainKey at once. The mark begins on the selected control, else on the button that was pressed last,
/// else on the MainKey, else on the first entry of a list. A button that appeared less than 0.3 seconds ago
/// isn't pressed, because the key may have been meant for the game or for the previous window.
///
/// A button with an INeedsIntent, for example one that pays, is marked only after an arrow key, and pressed
/// only by Enter. If that makes the button disappear, the mark moves to the button that now lies at its
/// place. Without such a button nothing is marked, so that another Enter doesn't press Close.
///
/// A click or a touch hides the mark. A text field is typed into as soon as the mark reaches it. Then all
/// keys belong to the text, until Enter or the back key ends the typing.
class KeyChoice : public Component {
public:
    /// Call this when the player uses a keyboard outside of windows, for example to walk.
    static void NoticeKeys() { *areKeysInUse = true; }

    void OnEnable() override;
    /// Handles the keys after the game's OnFrame(), so that the window is still open there. Otherwise, the
    /// key that closes the window would also control the game.
    void OnLateFrame() override;
    void OnDisable() override;

private:
    bool IsInFront() const;
    SceneObject* SelectedBy(EventSystem* events) const;
    SceneObject* Selected() const { return SelectedBy(EventSystem::Current()); }
    Control* Chosen() const;
    std::vector<Control*> Reachable() const;
    Control* FindFirst(bool isIntended) const;
    bool Keep(bool isArrow, bool isMainMeant);
    bool IsTooNew() const;
    void Move(Control& from, Vector2 way);
    void Press(Control& control);
    void Choose(Control& control);
    void Forget();
    void HideMark();

    /// True from the first key press until a click or a touch.
    static inline Lasting<bool> areKeysInUse;
    platform::KeyHold keys;  ///< taken while the window is in front
    /// The event system that worked when the window was last in front. A page that covers the window has
    /// another one.
    WeakRef<EventSystem> lastEvents;
    /// The control that was pressed last; kept while the window is open or in the history.
    WeakRef<Control> pressed;
    std::optional<Vector2> place;  ///< position of the marked control on the screen
    /// Where an INeedsIntent button was pressed. Until the next arrow key, only a button at this place can be
    /// marked.
    std::optional<Vector2> paidAt;
    WeakRef<SceneObject> marked, mark;  ///< the object that the player sees marked, and the mark on it
    bool hadKeys = false;               ///< areKeysInUse in the previous frame
    double since = 0;  ///< when the window last came to the front or the mark moved by itself
    /// Canvases::ChangeCount() in the last frame. The mark is updated only if this has changed, a key was
    /// pressed or another control is selected.
    uint64_t seen = 0;
};

}  // namespace Veltrane::UI
