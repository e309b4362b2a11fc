/*
 * Builds a foldout of option toggles and keeps the list of ticked options. A toggle's handler
 * first updates the state and then raises onChanged, so listeners that call CurrentFilter see the
 * new result. The list is filled even while the filter is off, since `enabled` alone decides
 * whether CurrentFilter returns it.
 */
#include "sdk/tester/FilterSubFoldout.h"

#include <algorithm>

namespace Veltrane::TesterGUI {

VisualElementRef FilterSubFoldout::GetVisualElement() {
    content = factory.GetSubFoldout(Title());
    enableToggle = factory.GetToggle(
        "Enabled", false, [self = shared_from_this()](bool value) { self->EnabledChanged(value); });
    content->Add(enableToggle);
    content->Add(factory.GetLabel("Filters:"));
    for (auto& option : GetFilterOptions()) AddOption(option);
    return content;
}

void FilterSubFoldout::AddOption(const std::string& option) {
    // The option "Error" of a filter named "Level" is stored under "ErrorLevel", and counts as
    // ticked until a value is stored.
    auto stored = std::make_shared<BoolParam>(option + Name(), true);
    auto toggle = MakeOption(option, stored->Value());
    toggle->ValueChanged.Add([this, stored, toggle = toggle.get()](bool value) {
        stored->SetValue(value);
        OptionChanged(*toggle);
    });
    toggle->SetEnabled(enabled);
    createdToggles.push_back(toggle);
    content->Add(toggle);
    SetInFilter(option, stored->Value());
}

void FilterSubFoldout::SetInFilter(const std::string& text, bool isIn) {
    auto found = std::ranges::find(currentFilter, text);
    if (isIn && found == currentFilter.end()) currentFilter.push_back(text);
    if (!isIn && found != currentFilter.end()) currentFilter.erase(found);
}

std::shared_ptr<Toggle> FilterSubFoldout::MakeOption(const std::string& option, bool isOn) const {
    return std::make_shared<Toggle>(option, isOn);
}

void FilterSubFoldout::SwitchOptions(bool areUsable) {
    for (auto& toggle : createdToggles) {
        toggle->SetEnabled(areUsable);
        // The toggle's text is the key here, so an override of MakeOption must keep the option's
        // text.
        SetInFilter(toggle->Text(), toggle->Value());
    }
}

void FilterSubFoldout::EnabledChanged(bool value) {
    enabled = value;
    SwitchOptions(value);
    onChanged.Raise();
}

void FilterSubFoldout::OptionChanged(Toggle& option) {
    SetInFilter(option.Text(), option.Value());
    onChanged.Raise();
}

}  // namespace Veltrane::TesterGUI
