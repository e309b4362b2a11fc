#pragma once

#include "platform/canvas/Control.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

class Selectable;

/// A setting that scene files may contain. It has no effect.
enum class Transition : int32_t { None = 0, ColorTint = 1, SpriteSwap = 2, Animation = 3, Effect = 4 };
void DescribeType(TypeBuilder<Transition>& type);

/// Which control an arrow key selects next. Windows with a KeyChoice don't use it: their arrow keys reach
/// every control.
struct Navigation {
    /// Automatic: the nearest control in the key's direction. Horizontal: the same, but only the left and
    /// right keys work. Vertical: only the up and down keys work. Explicit: the control in the field `left`,
    /// `right`, `up` or `down`. None: the control can't be selected by arrow keys or a press, and no arrow
    /// key leaves it.
    enum class Mode : int32_t { None, Horizontal, Vertical, Automatic, Explicit };
    static void Describe(TypeBuilder<Navigation>& type);

    Mode mode = Mode::Automatic;
    Ref<Selectable> left, right, up, down;  ///< used only by Mode::Explicit
};
void DescribeType(TypeBuilder<Navigation::Mode>& type);

/// Base class of the SDK's controls. A press or the arrow keys select them (see also KeyChoice). A click on a
/// control focuses its window.
class Selectable : public platform::Control,
                   public platform::ClickHandler,
                   public platform::SelectionHandler,
                   public platform::MoveHandler {
public:
    static void Describe(TypeBuilder<Selectable>& type);

    Transition ExpandedTransition() const { return _expandedTransition; }
    void SetExpandedTransition(Transition value) { _expandedTransition = value; }
    Navigation navigation;

    bool IsSelected() const;
    void Select();

    void OnPress(platform::PointerEvent& event) override;
    void OnPointerClick(platform::PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnMove(platform::MoveDirection direction) override;
    void OnDisable() override;

protected:
    /// The control that an arrow key selects next, or null.
    virtual Selectable* Neighbour(platform::MoveDirection direction);
    State CurrentState() const override;

private:
    Selectable* Nearest(Vector2 direction);

    Transition _expandedTransition = Transition::None;
    bool isMarked = false;  ///< highlighted, because it was selected without a press
};

}  // namespace Veltrane::UI
