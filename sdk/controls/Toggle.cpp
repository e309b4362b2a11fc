/*
 * Switches a state on and off, fades the graphic to match and tells the listeners. Clicks,
 * submits, arrow keys and SetIsOn all lead to Set, which may take back a switch-off that the group
 * forbids. The toggle joins its group's list when enabled and leaves it when disabled. Going on
 * makes the group call Set(false) on the other members, so Set can run for several toggles within
 * one call.
 */
#include "sdk/controls/Toggle.h"

#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/controls/Approximately.h"
#include "sdk/controls/RaiseChange.h"
#include "sdk/controls/ToggleGroup.h"

namespace Veltrane::UI {

void DescribeType(TypeBuilder<Toggle::ToggleTransition>& type) {
    type.Row("None", Toggle::ToggleTransition::None).Row("Fade", Toggle::ToggleTransition::Fade);
}

void Toggle::Describe(TypeBuilder<Toggle>& type) {
    type.Field<&Toggle::toggleTransition>()
        .Field<&Toggle::graphic>()
        .Field<&Toggle::m_Group>()
        .Field<&Toggle::onValueChanged>()
        .Field<&Toggle::m_IsOn>()
        .Method("SetIsOn", &Toggle::SetIsOn)
        .Method("SetGroup", [](Toggle& toggle, Ref<ToggleGroup> group) { toggle.SetGroup(group.Get()); });
}

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (m_Group) m_Group->RegisterToggle(*this);
    PlayEffect(true);
}

void Toggle::OnDisable() {
    if (m_Group) m_Group->UnregisterToggle(*this);
    Selectable::OnDisable();
}

void Toggle::SetGroup(ToggleGroup* value) {
    Ref<ToggleGroup> before = m_Group;
    if (before) before->UnregisterToggle(*this);
    m_Group = value;
    // Registering comes before NotifyToggleOn, which throws for a toggle that isn't in the list.
    // Assigning the same group again notifies no one.
    if (value && IsActive()) {
        value->RegisterToggle(*this);
        if (before.Get() != value && m_IsOn) value->NotifyToggleOn(this);
    }
    PlayEffect(true);
}

void Toggle::Set(bool value) {
    if (value == m_IsOn) return;
    m_IsOn = value;
    if (m_Group && IsActive()) {
        // The group is asked after m_IsOn has changed. If this was the last toggle on and the
        // group forbids that, it goes back on, and the listeners below are told true.
        auto mustStayOn = !m_IsOn && !m_Group->AnyTogglesOn() && !m_Group->AllowSwitchOff();
        if (mustStayOn) m_IsOn = true;
        if (m_IsOn) m_Group->NotifyToggleOn(this);
    }
    PlayEffect(toggleTransition == ToggleTransition::None);
    auto state = m_IsOn;  // a copy, because listeners may change m_IsOn
    RaiseChange(onValueChanged, valueChanged, state);
}

void Toggle::PlayEffect(bool instant) {
    constexpr float FadeTime = 0.1f;  // seconds
    if (graphic) graphic->FadeAlpha(m_IsOn ? 1.0f : 0.0f, instant ? 0 : FadeTime);
}

void Toggle::InternalToggle() {
    if (Reacts()) Set(!m_IsOn);
}

void Toggle::OnPointerClick(platform::PointerEvent& event) {
    Selectable::OnPointerClick(event);
    if (event.button == platform::PointerButton::Primary) InternalToggle();
}

bool Toggle::TakeArrow(platform::MoveDirection direction) {
    using platform::MoveDirection;
    if (direction != MoveDirection::Left && direction != MoveDirection::Right) return false;
    auto isRight = direction == MoveDirection::Right;
    // In a group, the group's answer is final, even if it leaves the key unused.
    if (m_Group) return m_Group->MoveInRow(*this, isRight);
    // In a mirrored layout the left key switches on. The key counts as used even if the state
    // stays the same.
    SetIsOn(isRight != platform::Rectangle::Of(Owner()).IsMirrored());
    return true;
}

void Toggle::OnAnimationApplied() {
    if (!graphic) return;
    auto isShown = !Approximately(graphic->Tint().alpha, 0);
    if (isShown == m_IsOn) return;
    // Takes over the wrong state first, because Set would return early otherwise. For a toggle
    // that is on with an invisible graphic, m_IsOn becomes false and Set(true) then restores the
    // graphic and notifies.
    m_IsOn = isShown;
    Set(!isShown);
}

void RegisterToggle(TypeRegistry& types) {
    types.Add<Toggle::ToggleTransition>("Veltrane.UI.Toggle.ToggleTransition");
    AddComponent<Toggle, Selectable>(types, "Veltrane.UI.Toggle");
}

}  // namespace Veltrane::UI
