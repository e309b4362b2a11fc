#pragma once

#include "sdk/tester/ConsoleLineHandler.h"
#include "sdk/tester/FilterSubFoldout.h"

namespace Veltrane::TesterGUI {

using LineConfig = std::shared_ptr<ConsoleLineHandlerConfiguration>;

/// Filters the console's messages by texts: those of the configuration, and one that the tester types.
class StringFilter : public FilterSubFoldout {
public:
    StringFilter(IElementFactory& factory, LineConfig lineConfig, std::string label)
        : FilterSubFoldout(factory), lineConfig(std::move(lineConfig)), label(std::move(label)) {}
    VisualElementRef GetVisualElement() override;

protected:
    std::vector<std::string> GetFilterOptions() const override;
    std::string Name() const override { return "Preconfigured Filters"; }
    std::string Title() const override { return label; }
    void SwitchOptions(bool areUsable) override;

private:
    void CustomTextChanged(const std::string& text);

    LineConfig lineConfig;
    std::string label;
    StringParam customText{"Custom Filter"};
    std::shared_ptr<Toggle> useCustom;
    std::shared_ptr<TextField> customField;
};

/// Base class for text filters that other modules add to the console. Its foldout is empty: derived classes
/// fill it.
class CustomStringSubFilter : public FilterSubFoldout {
public:
    CustomStringSubFilter(IElementFactory& factory, LineConfig lineConfig)
        : FilterSubFoldout(factory), lineConfig(std::move(lineConfig)) {}
    VisualElementRef GetVisualElement() override { return content = factory.GetSubFoldout(Name()); }

protected:
    std::vector<std::string> GetFilterOptions() const override { return {}; }
    std::string Name() const override { return "Custom"; }

    LineConfig lineConfig;
};

/// Turns the configuration's colour filters on and off. A message that contains the text of a filter is shown
/// in the colour of this filter.
class ColorSubFilter : public FilterSubFoldout {
public:
    ColorSubFilter(IElementFactory& factory, LineConfig lineConfig)
        : FilterSubFoldout(factory), lineConfig(std::move(lineConfig)) {}
    VisualElementRef GetVisualElement() override;

protected:
    std::vector<std::string> GetFilterOptions() const override;
    std::string Name() const override { return "Custom colors"; }
    void EnabledChanged(bool value) override;
    void OptionChanged(Toggle& option) override;
    std::shared_ptr<Toggle> MakeOption(const std::string& option, bool isOn) const override;

private:
    void Apply();
    ColorFilterConfiguration* FilterOf(const Toggle& option) const;

    LineConfig lineConfig;
};

}  // namespace Veltrane::TesterGUI
