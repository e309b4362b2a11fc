#pragma once

#include "platform/canvas/Graphic.h"
#include "sdk/controls/Selectable.h"
#include "sdk/events/Event.h"
#include "sdk/json/ContentContainer.h"
#include "sdk/ui/MainKey.h"

namespace Veltrane::UI {

class ToggleGroup;

/// A check box or switch. Its graphic, for example a check mark, is visible only while it is on.
class Toggle : public Selectable,
               public platform::SubmitHandler,
               public ITakesArrows,
               public IContentContainer<bool>,
               public IContentUpdateNotifier<bool> {
public:
    enum class ToggleTransition : int32_t { None = 0, Fade = 1 };
    using ToggleEvent = Events::Event<bool>;
    static void Describe(TypeBuilder<Toggle>& type);

    ToggleTransition toggleTransition = ToggleTransition::Fade;
    Ref<Graphic> graphic;
    ToggleEvent onValueChanged;

    bool IsOn() const { return m_IsOn; }
    /// SetIsOn(false) doesn't switch off the only toggle that is on in its group, unless the group's
    /// AllowSwitchOff() is set.
    void SetIsOn(bool value) { Set(value); }
    ToggleGroup* Group() const { return m_Group; }
    void SetGroup(ToggleGroup* value);  ///< if this toggle is on, the group's other toggles are switched off
    bool Content() const override { return m_IsOn; }
    void SetContent(const bool& content) override { Set(content); }
    Signal<const bool&>& ValueChanged() override { return valueChanged; }

    void OnPointerClick(platform::PointerEvent& event) override;
    void OnSubmit() override { InternalToggle(); }
    /// The right key switches it on and the left key off. In a group with several toggles in a row, the keys
    /// switch on the next toggle of the row instead, and select it.
    bool TakeArrow(platform::MoveDirection direction) override;
    /// Call it after an animation has faded the graphic. If the graphic is then visible while the toggle is
    /// off, or invisible while it is on, corrects the graphic and notifies the listeners.
    void OnAnimationApplied();

    void OnCreate() override { onValueChanged.Initialize(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ToggleGroup;
    void Set(bool value);
    void PlayEffect(bool instant);
    void InternalToggle();

    Ref<ToggleGroup> m_Group;
    bool m_IsOn = false;
    Signal<const bool&> valueChanged;
};
void DescribeType(TypeBuilder<Toggle::ToggleTransition>& type);

}  // namespace Veltrane::UI
