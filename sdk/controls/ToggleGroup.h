#pragma once

#include <ranges>
#include <vector>

#include "sdk/controls/Toggle.h"

namespace Veltrane::UI {

/// Of its toggles only one is on. Those that are active belong to it.
class ToggleGroup : public Component {
public:
    static void Describe(TypeBuilder<ToggleGroup>& type);

    bool AllowSwitchOff() const { return m_AllowSwitchOff; }  ///< all may be off
    void SetAllowSwitchOff(bool value) { m_AllowSwitchOff = value; }

    void NotifyToggleOn(Toggle* toggle);  ///< throws ArgumentError for one that is no member
    void RegisterToggle(Toggle& toggle);
    void UnregisterToggle(const Toggle& toggle);
    auto ActiveToggles() const {  ///< those that are on, whenever one looks
        return std::views::filter(m_Toggles, [](auto& toggle) { return toggle && toggle->IsOn(); });
    }
    bool AnyTogglesOn() const { return !ActiveToggles().empty(); }
    void SetAllTogglesOff();

private:
    bool Has(const Toggle* toggle) const;
    void SwitchOffAllBut(const Toggle* toggle);

    bool m_AllowSwitchOff = false;
    std::vector<Ref<Toggle>> m_Toggles;  ///< in the order in which they joined
};

}  // namespace Veltrane::UI
