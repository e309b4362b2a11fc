/*
 * Builds the widgets of an overlay section and connects their signals to the callbacks that the
 * section passes in. ForSection makes the root factory around a new foldout, and GetFactory wraps
 * other elements in child factories. A parent owns its children while they point back to it
 * weakly, so Destroy can walk down the tree and IsBranchExpanded can climb it without an ownership
 * cycle. An element that a getter such as GetButton returns is not attached yet; the caller passes
 * it to Add.
 */
#include "sdk/tester/ElementFactory.h"

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "sdk/tester/BoolStatusDisplay.h"
#include "sdk/tester/LogFoldout.h"
#include "sdk/tester/PrefsParam.h"
#include "sdk/tester/ProgressBar.h"
#include "sdk/tester/Row.h"
#include "sdk/tester/UIStyles.h"
#include "sdk/tester/ValueBox.h"
#include "sdk/util/UIElementExtensions.h"

namespace Veltrane::TesterGUI {

std::shared_ptr<ElementFactory> ElementFactory::ForSection(const std::string& name) {
    // The qualifier is needed because plain Foldout means the method of that name inside this
    // class.
    auto foldout = std::make_shared<TesterGUI::Foldout>(name, UIStyles::toolbarFoldout);
    auto factory = std::make_shared<ElementFactory>(foldout, name);
    factory->logTarget = foldout;
    return factory;
}

ElementFactory::ElementFactory(VisualElementRef content, std::string name)
    : content(std::move(content)), labelText(std::move(name)) {}

/// Removes the signal handlers of the section's elements. A handler may own its element, which would then
/// never be freed.
ElementFactory::~ElementFactory() { content->DisconnectAll(); }

void ElementFactory::Destroy() {
    // A Destroyed handler may drop the last other reference to this factory, so this one keeps it
    // alive until the function ends.
    auto kept = shared_from_this();
    // Parts end before the element that contains them. Emptying `made` first means that a factory
    // created by a handler during the loop can't invalidate the iteration, and that a second call
    // doesn't destroy the same parts again.
    for (auto& factory : std::exchange(made, {})) factory->Destroy();
    Destroyed.RaiseLogged("A section failed to end: ");
    content->DisconnectAll();
}

// The element that this factory fills

std::string ElementFactory::Text() const {
    // Content that is neither a text element nor a row gives an empty string here and is left
    // unchanged by SetText.
    if (auto element = std::dynamic_pointer_cast<platform::Elements::TextElement>(content))
        return element->Text();
    auto row = std::dynamic_pointer_cast<Row>(content);
    return row ? row->name->Text() : "";
}

void ElementFactory::SetText(const std::string& value) {
    if (auto element = std::dynamic_pointer_cast<platform::Elements::TextElement>(content))
        element->SetText(value);
    if (auto row = std::dynamic_pointer_cast<Row>(content)) row->SetName(value);
}

std::shared_ptr<Foldout> ElementFactory::Foldout() const {
    return std::dynamic_pointer_cast<TesterGUI::Foldout>(content);
}

bool ElementFactory::IsExpanded() const {
    auto foldout = Foldout();
    return foldout && foldout->IsOpen();
}

void ElementFactory::SetExpanded(bool value) {
    if (auto foldout = Foldout()) foldout->SetOpen(value);
}

// Climbs to the root: the result is true if this foldout and those of all factories above it are
// open. Content that isn't a foldout counts as closed, so one such factory on the way makes the
// result false. A factory without a living parent counts as the root.
bool ElementFactory::IsBranchExpanded() const {
    auto above = parentFactory.lock();
    return IsExpanded() && (!above || above->IsBranchExpanded());
}

// In a section named "Ads", the message "done" becomes a new label in the foldout and the log line
// "[Ads] done". A child factory has neither a target nor a name, so it just logs "[] done".
void ElementFactory::LogResult(const std::string& message) {
    if (logTarget) logTarget->Add(GetLabel(message));
    EngineLog::Info("[" + labelText + "] " + message);
}

// The factory must already be owned by a shared_ptr: shared_from_this() throws std::bad_weak_ptr
// otherwise, for example when called from the constructor.
IElementFactory::Ref ElementFactory::GetFactory(const VisualElementRef& element) {
    auto factory = std::make_shared<ElementFactory>(element);
    factory->parentFactory = std::static_pointer_cast<ElementFactory>(shared_from_this());
    made.push_back(factory);
    return factory;
}

IElementFactory::Ref ElementFactory::GetRow(const std::string& name) {
    return GetFactory(std::make_shared<Row>(name));
}

// Creating elements

std::shared_ptr<Label> ElementFactory::GetLabel(const std::string& label) {
    return std::make_shared<Label>(label);
}

std::shared_ptr<Button> ElementFactory::GetButton(const std::string& label, Call callback) {
    auto button = std::make_shared<Button>(label);
    button->Clicked.Add(std::move(callback));
    return button;
}

std::shared_ptr<Toggle> ElementFactory::GetToggle(const std::string& label, OnBool callback,
                                                  bool defaultValue) {
    auto toggle = std::make_shared<Toggle>(label, defaultValue);
    toggle->ValueChanged.Add(std::move(callback));
    return toggle;
}

std::shared_ptr<Toggle> ElementFactory::GetToggle(const std::string& label, const std::string& prefKey,
                                                  OnBool callback, bool defaultValue) {
    // The value saved under `prefKey` takes precedence over `defaultValue`. `callback` is
    // connected after the toggle has received it, so a caller that depends on the initial state
    // must read it from the returned toggle.
    auto stored = std::make_shared<BoolParam>(prefKey, defaultValue);
    auto toggle = GetToggle(label, std::move(callback), stored->Value());
    // The handler shares ownership of the parameter, which has to outlive this function.
    toggle->ValueChanged.Add([stored](bool value) { stored->SetValue(value); });
    return toggle;
}

std::shared_ptr<TextField> ElementFactory::GetTextField(const std::string& textFieldLabel,
                                                        const std::string& initialValue, OnText onChanged) {
    auto field = std::make_shared<TextField>(textFieldLabel, initialValue);
    field->TextChanged.Add(std::move(onChanged));
    return field;
}

std::shared_ptr<Slider> ElementFactory::GetSlider(const std::string& label, float lowValue, float highValue,
                                                  float currentValue) {
    return std::make_shared<Slider>(label, lowValue, highValue, currentValue);
}

std::shared_ptr<Slider> ElementFactory::GetSlider(const std::string& label, float defaultValue,
                                                  OnFloat callback) {
    auto slider = GetSlider(label, 0, 1, defaultValue);
    slider->ValueChanged.Add(std::move(callback));
    return slider;
}

// The range is fixed at 0 to 1. A caller with other limits sets them on the returned slider, as
// the FPS section does for its opacity.
std::shared_ptr<Slider> ElementFactory::GetSlider(const std::string& label, const std::string& prefKey,
                                                  float defaultValue, OnFloat callback) {
    auto stored = std::make_shared<FloatParam>(prefKey, defaultValue);
    auto slider = GetSlider(label, 0, 1, stored->Value());
    slider->ValueChanged.Add([stored](float value) { stored->SetValue(value); });
    slider->ValueChanged.Add(std::move(callback));
    return slider;
}

std::shared_ptr<DropDown> ElementFactory::GetDropdownField(const std::string& label, OnText callback,
                                                           const std::vector<std::string>& choices) {
    auto field = std::make_shared<DropDown>(label, choices);
    field->ValueChanged.Add(std::move(callback));
    return field;
}

std::shared_ptr<Foldout> ElementFactory::GetSubFoldout(const std::string& name) {
    return std::make_shared<TesterGUI::Foldout>(name, UIStyles::subFoldout);
}

// Confirm runs `confirmed` but leaves the foldout open; a caller that wants it closed does so in
// its callback.
std::shared_ptr<Foldout> ElementFactory::GetConfirmation(const std::string& foldoutName, Call confirmed) {
    auto foldout = GetSubFoldout(foldoutName);
    // A raw pointer, because the foldout will own this button and the button owns the handler. A
    // shared_ptr here would close a cycle and keep all three alive.
    auto cancel = GetButton("Cancel", [foldout = foldout.get()] { foldout->SetOpen(false); });
    cancel->SetTemplate(UIStyles::cancelButton);
    auto confirm = GetButton("Confirm", std::move(confirmed));
    confirm->SetTemplate(UIStyles::confirmButton);
    foldout->Add(cancel);
    foldout->Add(confirm);
    return foldout;
}

VisualElementRef ElementFactory::GetValueLabel(const std::string& label, const NullableString& value,
                                               bool copyable) {
    return std::make_shared<ValueBox>(label, value, copyable);
}

VisualElementRef ElementFactory::GetRoundedBox() {
    return Utility::UIElementExtensions::MakeElementBubble(std::make_shared<VisualElement>());
}

BoolStatusRef ElementFactory::GetBoolStatus(const std::string& name, bool value) {
    return std::make_shared<BoolStatusDisplay>(name, value);
}

ProgressBarRef ElementFactory::GetProgressBar(const std::string& name) {
    return std::make_shared<ProgressBar>(name);
}

LogFoldoutRef ElementFactory::GetLogFoldout(const std::string& name) {
    return std::make_shared<LogFoldout>(*this, name);
}

VisualElementRef ElementFactory::GetOnOffToggle(const std::string& parameterName, bool defaultValue,
                                                Call onAction, Call offAction) {
    auto row = std::make_shared<Row>("-");
    auto on = GetButton("On", std::move(onAction)), off = GetButton("Off", std::move(offAction));
    // Repaints the row for one state: with `isOn` true, "On" gets opacity 1 and "Off" gets 0.4.
    // The pointers are raw because both buttons keep a copy of this lambda and the row keeps the
    // buttons.
    auto show = [row = row.get(), on = on.get(), off = off.get(), parameterName](bool isOn) {
        constexpr float Faint = 0.4f;
        on->SetOpacity(isOn ? 1 : Faint);
        off->SetOpacity(isOn ? Faint : 1);
        row->SetName(Format("{0} : {1}", parameterName, isOn));
    };
    on->Clicked.Add([show] { show(true); });
    off->Clicked.Add([show] { show(false); });
    // Shows the default without running either action, and replaces the placeholder text "-".
    show(defaultValue);
    row->Add(on);
    row->Add(off);
    return row;
}

VisualElementRef ElementFactory::AddOnOffToggle(const std::string& parameterName, bool defaultValue,
                                                Call onAction, Call offAction) {
    auto row = GetOnOffToggle(parameterName, defaultValue, std::move(onAction), std::move(offAction));
    Add(row);
    return row;
}

}  // namespace Veltrane::TesterGUI
