#pragma once

#include <ranges>
#include <vector>

#include "sdk/controls/Toggle.h"

namespace Veltrane::UI {

/// A group of toggles of which only one is on, like radio buttons. It contains only active toggles: they join
/// when they are activated and leave when they are deactivated.
class ToggleGroup : public Component {
public:
    static void Describe(TypeBuilder<ToggleGroup>& type);

    bool AllowSwitchOff() const { return m_AllowSwitchOff; }  ///< if set, all toggles may be off
    void SetAllowSwitchOff(bool value) { m_AllowSwitchOff = value; }

    /// Switches the other toggles off. Throws ArgumentError if the toggle isn't in the group.
    void NotifyToggleOn(Toggle* toggle);
    void RegisterToggle(Toggle& toggle);
    void UnregisterToggle(const Toggle& toggle);
    /// The toggles that are on. The result is a view: it changes with the toggles.
    auto ActiveToggles() const {
        return std::views::filter(m_Toggles, [](auto& toggle) { return toggle && toggle->IsOn(); });
    }
    bool AnyTogglesOn() const { return !ActiveToggles().empty(); }
    void SetAllTogglesOff();
    /// Selects the next toggle to the left or right of this one, and switches it on, unless it needs the
    /// player's intent (see INeedsIntent). Returns false if the group has no other toggle in this row.
    bool MoveInRow(const Toggle& from, bool isRight);

private:
    bool Has(const Toggle* toggle) const;
    void SwitchOffAllBut(const Toggle* toggle);

    bool m_AllowSwitchOff = false;
    std::vector<Ref<Toggle>> m_Toggles;  ///< the active toggles, in the order in which they joined
};

}  // namespace Veltrane::UI
