#pragma once

#include "platform/canvas/Control.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

class Selectable;

/// Authored for tools that read it; no control acts on it.
enum class Transition : int32_t { None = 0, ColorTint = 1, SpriteSwap = 2, Animation = 3, Effect = 4 };
void DescribeType(TypeBuilder<Transition>& type);

/// Where the arrow keys lead from a control.
struct Navigation {
    enum class Mode : int32_t { None, Horizontal, Vertical, Automatic, Explicit };
    static void Describe(TypeBuilder<Navigation>& type);

    Mode mode = Mode::Automatic;  ///< to the nearest that way; None also keeps a touch from selecting
    Ref<Selectable> left, right, up, down;  ///< when explicit
};
void DescribeType(TypeBuilder<Navigation::Mode>& type);

/// What all controls of the SDK have in common: they can be selected and reached by keys, and a click on one
/// focuses the window that it is in.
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
    virtual Selectable* Neighbour(platform::MoveDirection direction);
    State CurrentState() const override;

private:
    Selectable* Nearest(Vector2 direction);

    Transition _expandedTransition = Transition::None;
    bool isMarked = false;  ///< selected by a key: one has to see where one is
};

}  // namespace Veltrane::UI
