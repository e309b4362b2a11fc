/*
 * Builds the console's text and colour filter sections and applies what the tester picks in them.
 * Both let the base class build its part first and then add their own. A typed text goes into the
 * base class's filter through SetInFilter(), whereas a ticked colour sets the enabled flag of its
 * filter in the shared line configuration. Listeners of onChanged learn that they have to read the
 * new state.
 */
#include "sdk/tester/ConsoleFilters.h"

#include <algorithm>

#include "platform/elements/Bodies.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {

// Text filters

std::vector<std::string> StringFilter::GetFilterOptions() const {
    auto options = lineConfig->settings.predefinedFilters;
    // The options are a copy, so the configuration keeps its empty entries.
    std::erase(options, "");
    return options;
}

VisualElementRef StringFilter::GetVisualElement() {
    FilterSubFoldout::GetVisualElement();
    useCustom = factory.GetToggle("Use Custom Filter", false, [this](bool value) {
        if (!customText.Value().empty()) SetInFilter(customText.Value(), value);
        onChanged.Raise();
    });
    customField = factory.GetTextField("Custom:", customText.Value(),
                                       [this](const std::string& text) { CustomTextChanged(text); });
    for (VisualElementRef element : {VisualElementRef(useCustom), VisualElementRef(customField)}) {
        element->SetEnabled(false);
        content->Add(element);
    }
    return content;
}

void StringFilter::CustomTextChanged(const std::string& text) {
    // The old text must go first, or changing "net" to "network" would leave both in the filter.
    // The new text has to be stored before the toggle changes, because the toggle's handler reads
    // customText.
    if (!customText.Value().empty()) SetInFilter(customText.Value(), false);
    if (!text.empty()) SetInFilter(text, true);
    customText.SetValue(text);
    // If the toggle already has the right state, setting it would not report the new text, so this
    // is done here. Clearing the text switches the toggle off.
    if (useCustom->Value() == !text.empty()) return onChanged.Raise();
    useCustom->SetValue(!text.empty());  // raises onChanged
}

void StringFilter::SwitchOptions(bool areUsable) {
    FilterSubFoldout::SwitchOptions(areUsable);
    useCustom->SetEnabled(areUsable);
    customField->SetEnabled(areUsable);
    // This must come last: SwitchOptions() has removed the texts of options that aren't ticked, and one of
    // them may equal the custom text.
    if (useCustom->Value() && !customText.Value().empty()) SetInFilter(customText.Value(), true);
}

// Colour filters

namespace {

/// The toggle of a colour filter, with a sample of the colour.
class ColorToggle : public Toggle {
public:
    ColorToggle(const std::string& text, bool isOn, const Color& color)
        : Toggle(text, isOn, UIStyles::colorSwatch), shown(color) {}

protected:
    void Renew(SceneObject& body) override {
        Toggle::Renew(body);
        platform::Elements::ShowColor(body, "Color", shown);
    }

private:
    Color shown;
};

}  // namespace

std::vector<std::string> ColorSubFilter::GetFilterOptions() const {
    std::vector<std::string> options;
    for (auto& filter : lineConfig->settings.colorFilters) options.push_back(filter.filterString);
    return options;
}

VisualElementRef ColorSubFilter::GetVisualElement() {
    FilterSubFoldout::GetVisualElement();
    if (createdToggles.empty()) {
        content->Add(factory.GetLabel("No color filtering presets found."));
        content->Add(factory.GetLabel("Please add color filters in config node"));
        enableToggle->SetShown(false);
    }
    // Makes the configuration agree with the toggles from the start, since OptionChanged() copies
    // only later changes.
    for (auto& toggle : createdToggles) FilterOf(*toggle)->enabled = toggle->Value();
    return content;
}

std::shared_ptr<Toggle> ColorSubFilter::MakeOption(const std::string& option, bool isOn) const {
    auto& filters = lineConfig->settings.colorFilters;
    // The option must be the text of a configured filter, because the result of the search is used
    // unchecked.
    auto filter = std::ranges::find(filters, option, &ColorFilterConfiguration::filterString);
    return std::make_shared<ColorToggle>(option, isOn, filter->color);
}

/// The filter of this toggle. If several filters have the same text, returns the first one.
ColorFilterConfiguration* ColorSubFilter::FilterOf(const Toggle& option) const {
    // The result points into the configuration itself, so that callers can change the filter
    // through it.
    auto& filters = lineConfig->settings.colorFilters;
    return &*std::ranges::find(filters, option.Text(), &ColorFilterConfiguration::filterString);
}

void ColorSubFilter::EnabledChanged(bool value) {
    SwitchOptions(value);
    Apply();
    onChanged.Raise();
}

void ColorSubFilter::Apply() {
    // With the section switched on but no filter ticked, colouring stays off. Otherwise no message
    // could match, and the console would dim them all.
    auto isAny = std::ranges::any_of(lineConfig->settings.colorFilters, &ColorFilterConfiguration::enabled);
    enabled = enableToggle->Value() && isAny;
    lineConfig->enableColorFiltering = enabled;
}

void ColorSubFilter::OptionChanged(Toggle& option) {
    // Apply() looks at the enabled flags, so this one must be up to date before the call.
    FilterOf(option)->enabled = option.Value();
    Apply();
    FilterSubFoldout::OptionChanged(option);
}

}  // namespace Veltrane::TesterGUI
