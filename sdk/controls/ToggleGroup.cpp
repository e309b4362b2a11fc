/*
 * Switches off the other toggles when one member goes on, and lets arrow keys move the choice
 * along a row. A toggle must be registered before NotifyToggleOn is called for it. Switching a
 * member off runs Toggle::Set and its listeners, which may call back into the group and change the
 * list in the meantime.
 */
#include "sdk/controls/ToggleGroup.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/canvas/MiddleOf.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace Veltrane::UI {
namespace {

std::string NameOf(const Component* component) {
    if (!component) return "null";
    return Format("{0} ({1})", component->Owner().Name(), RuntimeTypeOf(*component).FullName());
}

}  // namespace

void ToggleGroup::Describe(TypeBuilder<ToggleGroup>& type) {
    type.Field<&ToggleGroup::m_AllowSwitchOff>()
        .Method("SetAllowSwitchOff", &ToggleGroup::SetAllowSwitchOff)
        .Method("SetAllTogglesOff", &ToggleGroup::SetAllTogglesOff)
        .Method("NotifyToggleOn",
                [](ToggleGroup& group, Ref<Toggle> toggle) { group.NotifyToggleOn(toggle.Get()); })
        .Method("RegisterToggle",
                [](ToggleGroup& group, Ref<Toggle> toggle) {
                    if (toggle) group.RegisterToggle(*toggle);
                })
        .Method("UnregisterToggle", [](ToggleGroup& group, Ref<Toggle> toggle) {
            if (toggle) group.UnregisterToggle(*toggle);
        });
}

bool ToggleGroup::Has(const Toggle* toggle) const {
    // The null test keeps a null argument from matching an emptied reference in the list.
    return toggle && std::ranges::any_of(m_Toggles, [&](auto& member) { return member.Get() == toggle; });
}

void ToggleGroup::NotifyToggleOn(Toggle* toggle) {
    if (!Has(toggle))
        throw ArgumentError(
            Format("Toggle {0} is not part of ToggleGroup {1}", NameOf(toggle), NameOf(this)));
    SwitchOffAllBut(toggle);
}

/// Goes through a copy of the list, because listeners may change the list.
void ToggleGroup::SwitchOffAllBut(const Toggle* toggle) {
    for (auto& member : std::vector(m_Toggles)) {
        // Has is asked again for each member, because a listener may have removed it since the
        // copy was made.
        if (member.Get() != toggle && Has(member)) member->Set(false);
    }
}

void ToggleGroup::RegisterToggle(Toggle& toggle) {
    if (!Has(&toggle)) m_Toggles.emplace_back(&toggle);
}

void ToggleGroup::UnregisterToggle(const Toggle& toggle) {
    // Also drops references whose toggle no longer exists.
    std::erase_if(m_Toggles, [&](auto& member) { return !member || member.Get() == &toggle; });
}

void ToggleGroup::SetAllTogglesOff() {
    // Without this permission, Toggle::Set would turn the last toggle on again. The previous
    // setting returns afterwards.
    auto allowed = std::exchange(m_AllowSwitchOff, true);
    SwitchOffAllBut(nullptr);
    m_AllowSwitchOff = allowed;
}

bool ToggleGroup::MoveInRow(const Toggle& from, bool isRight) {
    auto place = MiddleOf(from.Owner());
    auto corners = platform::Rectangle::Of(from.Owner()).Corners();
    auto halfHeight = std::abs(corners[2].y - corners[0].y) / 2;
    Ref<Toggle> next;
    auto nearest = std::numeric_limits<float>::infinity();
    auto isRow = false;
    for (auto& toggle : m_Toggles) {
        if (!toggle || toggle.Get() == &from || !toggle->Reacts()) continue;
        auto way = MiddleOf(toggle->Owner()) - place;
        // With a halfHeight of 20, a toggle whose middle is 15 higher belongs to the row, and one
        // 25 higher doesn't.
        if (std::abs(way.y) >= halfHeight) continue;
        isRow = true;
        auto ahead = isRight ? way.x : -way.x;
        if (ahead <= 0 || ahead >= nearest) continue;
        nearest = ahead;
        next = toggle;
    }
    // At the end of a row the key counts as used and nothing moves. With no other toggle in the
    // row it stays free for other uses.
    if (!next) return isRow;
    next->Select();
    // A toggle with an INeedsIntent below it is only selected, so moving past it doesn't switch it
    // on.
    if (!next->Owner().FindBelow<INeedsIntent>()) next->SetIsOn(true);
    return true;
}

void RegisterToggleGroup(TypeRegistry& types) { AddComponent<ToggleGroup>(types, "Veltrane.UI.ToggleGroup"); }

}  // namespace Veltrane::UI
