#pragma once

#include "sdk/core/TesterContract.h"

namespace Veltrane::TesterGUI {

/// Creates the elements of a section in the tester overlay. It also owns the factories that it has created
/// for parts of the section, and destroys them together with the section.
class ElementFactory : public IElementFactory {
public:
    /// Creates the factory of a whole section. Its content is a new foldout with this name.
    static std::shared_ptr<ElementFactory> ForSection(const std::string& name);
    explicit ElementFactory(VisualElementRef content, std::string name = "");
    ~ElementFactory() override;
    /// Call this when the panel is hidden. Raises Destroyed in this factory and in all factories that it has
    /// created.
    void Destroy();

    std::string Text() const override;
    void SetText(const std::string& value) override;
    const VisualElementRef& Content() const override { return content; }
    std::shared_ptr<TesterGUI::Foldout> Foldout() const override;
    bool IsExpanded() const override;
    void SetExpanded(bool value) override;
    bool IsBranchExpanded() const override;
    void Clear() override { content->Clear(); }
    void Add(const VisualElementRef& element) override { content->Add(element); }
    void LogResult(const std::string& message) override;

    Ref GetSubFactory(const std::string& name) override { return GetFactory(GetSubFoldout(name)); }
    Ref GetFactory(const VisualElementRef& element) override;
    Ref GetRow(const std::string& name) override;

    using IElementFactory::GetToggle;
    std::shared_ptr<Label> GetLabel(const std::string& label) override;
    std::shared_ptr<Button> GetButton(const std::string& label, Call callback) override;
    std::shared_ptr<Toggle> GetToggle(const std::string& label, OnBool callback, bool defaultValue) override;
    std::shared_ptr<Toggle> GetToggle(const std::string& label, const std::string& prefKey, OnBool callback,
                                      bool defaultValue) override;
    std::shared_ptr<TextField> GetTextField(const std::string& textFieldLabel,
                                            const std::string& initialValue = "",
                                            OnText onChanged = nullptr) override;
    std::shared_ptr<Slider> GetSlider(const std::string& label, float lowValue = 0, float highValue = 1,
                                      float currentValue = 0) override;
    std::shared_ptr<Slider> GetSlider(const std::string& label, float defaultValue,
                                      OnFloat callback) override;
    std::shared_ptr<Slider> GetSlider(const std::string& label, const std::string& prefKey,
                                      float defaultValue, OnFloat callback) override;
    std::shared_ptr<DropDown> GetDropdownField(const std::string& label, OnText callback,
                                               const std::vector<std::string>& choices) override;
    std::shared_ptr<TesterGUI::Foldout> GetSubFoldout(const std::string& name) override;
    std::shared_ptr<TesterGUI::Foldout> GetConfirmation(const std::string& foldoutName,
                                                        Call confirmed) override;
    VisualElementRef GetValueLabel(const std::string& label, const NullableString& value,
                                   bool copyable) override;
    VisualElementRef GetRoundedBox() override;
    BoolStatusRef GetBoolStatus(const std::string& name, bool value) override;
    ProgressBarRef GetProgressBar(const std::string& name) override;
    LogFoldoutRef GetLogFoldout(const std::string& name) override;

    /// A row with the buttons "On" and "Off". Its text shows which of them was pressed last, or
    /// `defaultValue` if none was pressed yet.
    VisualElementRef GetOnOffToggle(const std::string& parameterName, bool defaultValue, Call onAction,
                                    Call offAction);
    VisualElementRef AddOnOffToggle(const std::string& parameterName, bool defaultValue, Call onAction,
                                    Call offAction);

private:
    VisualElementRef content;
    std::string labelText;  ///< the section's name; empty in factories for parts of a section
    /// LogResult() adds its messages to this foldout. Null in factories for parts of a section.
    std::shared_ptr<TesterGUI::Foldout> logTarget;
    std::weak_ptr<ElementFactory> parentFactory;
    std::vector<std::shared_ptr<ElementFactory>> made;
};

}  // namespace Veltrane::TesterGUI
