#pragma once

#include "sdk/core/TesterContract.h"
#include "sdk/tester/PrefsParam.h"

namespace Veltrane::TesterGUI {

/// Base of filters for the console: a foldout with a toggle for each option, and one for the whole filter.
/// The filter is off at first; the options' state is stored on the device.
class FilterSubFoldout : public std::enable_shared_from_this<FilterSubFoldout> {
public:
    explicit FilterSubFoldout(IElementFactory& factory) : factory(factory) {}
    virtual ~FilterSubFoldout() = default;

    virtual VisualElementRef GetVisualElement();  ///< creates the foldout, which keeps this object alive
    /// Texts of the ticked options. Empty while the filter is off.
    std::vector<std::string> CurrentFilter() const {
        return enabled ? currentFilter : std::vector<std::string>();
    }
    bool IsEnabled() const { return enabled; }
    Signal<> onChanged;

protected:
    virtual std::vector<std::string> GetFilterOptions() const = 0;
    virtual std::string Name() const = 0;
    virtual std::string Title() const { return Name(); }
    virtual std::shared_ptr<Toggle> MakeOption(const std::string& option, bool isOn) const;
    virtual void SwitchOptions(bool areUsable);
    virtual void EnabledChanged(bool value);
    virtual void OptionChanged(Toggle& option);

    void SetInFilter(const std::string& text, bool isIn);

    IElementFactory& factory;
    std::shared_ptr<Foldout> content;
    std::shared_ptr<Toggle> enableToggle;
    std::vector<std::shared_ptr<Toggle>> createdToggles;
    std::vector<std::string> currentFilter;
    bool enabled = false;

private:
    void AddOption(const std::string& option);
};

}  // namespace Veltrane::TesterGUI
