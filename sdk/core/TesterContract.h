#pragma once

// How any module adds a section to the tester overlay without knowing the overlay:
//
//     class AudioFoldout : public ITesterGUIFoldout {
//         std::string Name() const override { return "Audio"; }
//         void FillContent(IElementFactory& factory) override {
//             using Rows = ElementFactoryExtensions;
//             auto playing = Rows::AddLabel(factory, "No sound is playing");
//             Rows::AddButton(factory, "Play a click", [] { Core::Audio->Play("click"); });
//             Rows::ExecuteEvery(factory, [playing] { playing->SetText(Playing()); }, 100);
//         }
//     };
//
// Register the class with ITesterGUIFoldout as its interface: the overlay makes one of every such class and
// has it filled each time it is shown. A section's factory and all that it made live until the overlay is
// hidden; whoever may call later than that (an answer from a network) holds the handle that it writes to.

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/elements/Button.h"
#include "platform/elements/DropDown.h"
#include "platform/elements/Foldout.h"
#include "platform/elements/Label.h"
#include "platform/elements/Slider.h"
#include "platform/elements/TextField.h"
#include "platform/elements/Toggle.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/log/Log.h"

namespace Veltrane::TesterGUI {

using VisualElement = platform::Elements::Element;
using VisualElementRef = std::shared_ptr<VisualElement>;
using platform::Elements::Button;
using platform::Elements::DropDown;
using platform::Elements::Foldout;
using platform::Elements::Label;
using platform::Elements::Slider;
using platform::Elements::TextField;
using platform::Elements::Toggle;

namespace Elements {

class IGetVisualElement {
public:
    virtual ~IGetVisualElement() = default;
    virtual VisualElementRef GetVisualElement() = 0;  ///< to be added somewhere
};

/// An on/off indicator with a text.
class IBoolStatusDisplay : public virtual IGetVisualElement {
public:
    virtual bool Value() const = 0;
    virtual void SetValue(bool value) = 0;
};

/// A horizontal bar with a text.
class IProgressBar : public virtual IGetVisualElement {
public:
    virtual std::string Text() const = 0;
    virtual void SetText(const std::string& value) = 0;
    virtual bool RightToLeft() const = 0;
    virtual void SetRightToLeft(bool value) = 0;
    virtual bool IsWarning() const = 0;
    virtual void SetIsWarning(bool value) = 0;
    virtual int Percent() const = 0;
    virtual void SetPercent(int value) = 0;
    virtual float NormalizedValue() const = 0;
    virtual void SetNormalizedValue(float value) = 0;  ///< kept from 0 to 1
    virtual bool IsActive() const = 0;
    virtual void SetIsActive(bool value) = 0;  ///< otherwise it is dim
};

}  // namespace Elements

namespace Foldouts {

/// The last messages, and how many there were.
class ILogFoldout : public virtual Elements::IGetVisualElement {
public:
    virtual bool LogTimes() const = 0;
    virtual void SetLogTimes(bool value) = 0;
    virtual int Capacity() const = 0;
    virtual void SetCapacity(int value) = 0;
    virtual void Log(const std::string& message) = 0;
    virtual void Clear() = 0;
    virtual void LogIncoming(const std::string& message) = 0;
    virtual void LogSent(const std::string& message) = 0;
};

}  // namespace Foldouts

using BoolStatusRef = std::shared_ptr<Elements::IBoolStatusDisplay>;
using ProgressBarRef = std::shared_ptr<Elements::IProgressBar>;
using LogFoldoutRef = std::shared_ptr<Foldouts::ILogFoldout>;

/// Makes the rows of one section. What it gets for somebody is seen once it is added; the shorter way to both
/// is ElementFactoryExtensions.
class IElementFactory : public std::enable_shared_from_this<IElementFactory> {
public:
    using Ref = std::shared_ptr<IElementFactory>;
    using Call = std::function<void()>;
    using OnBool = std::function<void(bool)>;
    using OnFloat = std::function<void(float)>;
    using OnText = std::function<void(const std::string&)>;

    virtual ~IElementFactory() = default;

    /// Of the content: a foldout's title, a button's or a toggle's text, a row's name.
    virtual std::string Text() const = 0;
    virtual void SetText(const std::string& value) = 0;
    virtual const VisualElementRef& Content() const = 0;              ///< what Add() appends to
    virtual std::shared_ptr<TesterGUI::Foldout> Foldout() const = 0;  ///< the content, when it is one
    virtual bool IsExpanded() const = 0;
    virtual void SetExpanded(bool value) = 0;
    /// Whether the contents of this and of all factories above are open foldouts.
    virtual bool IsBranchExpanded() const = 0;
    Signal<> Destroyed;  ///< the overlay is hidden, the panel is gone

    virtual void Clear() = 0;
    virtual void Add(const VisualElementRef& element) = 0;
    /// Below the section's rows and into the log. For the factory that FillContent() was given.
    virtual void LogResult(const std::string& message) = 0;

    virtual Ref GetSubFactory(const std::string& name) = 0;  ///< of a new closed foldout
    virtual Ref GetFactory(const VisualElementRef& element) = 0;
    virtual Ref GetRow(const std::string& name) = 0;  ///< side by side, behind the name when there is one

    virtual std::shared_ptr<Label> GetLabel(const std::string& label) = 0;
    virtual std::shared_ptr<Button> GetButton(const std::string& label, Call callback) = 0;
    virtual std::shared_ptr<Toggle> GetToggle(const std::string& label, OnBool callback,
                                              bool defaultValue) = 0;
    std::shared_ptr<Toggle> GetToggle(const std::string& label, bool defaultValue, OnBool callback) {
        return GetToggle(label, std::move(callback), defaultValue);
    }
    /// Those with a key begin with what was stored under it, and store each change.
    virtual std::shared_ptr<Toggle> GetToggle(const std::string& label, const std::string& prefKey,
                                              OnBool callback, bool defaultValue) = 0;
    virtual std::shared_ptr<TextField> GetTextField(const std::string& textFieldLabel,
                                                    const std::string& initialValue = "",
                                                    OnText onChanged = nullptr) = 0;
    virtual std::shared_ptr<Slider> GetSlider(const std::string& label, float lowValue = 0,
                                              float highValue = 1, float currentValue = 0) = 0;
    virtual std::shared_ptr<Slider> GetSlider(const std::string& label, float defaultValue,
                                              OnFloat callback) = 0;
    virtual std::shared_ptr<Slider> GetSlider(const std::string& label, const std::string& prefKey,
                                              float defaultValue, OnFloat callback) = 0;
    /// The first choice is selected.
    virtual std::shared_ptr<DropDown> GetDropdownField(const std::string& label, OnText callback,
                                                       const std::vector<std::string>& choices) = 0;
    virtual std::shared_ptr<TesterGUI::Foldout> GetSubFoldout(const std::string& name) = 0;
    /// "Cancel" closes it, "Confirm" does it.
    virtual std::shared_ptr<TesterGUI::Foldout> GetConfirmation(const std::string& foldoutName,
                                                                Call confirmed) = 0;
    virtual VisualElementRef GetValueLabel(const std::string& label, const NullableString& value,
                                           bool copyable) = 0;
    VisualElementRef GetCopiableValue(const std::string& label, const NullableString& value) {
        return GetValueLabel(label, value, true);
    }
    virtual VisualElementRef GetRoundedBox() = 0;
    virtual BoolStatusRef GetBoolStatus(const std::string& name, bool value) = 0;
    virtual ProgressBarRef GetProgressBar(const std::string& name) = 0;
    virtual LogFoldoutRef GetLogFoldout(const std::string& name) = 0;
};

/// One section of the overlay.
class ITesterGUIFoldout {
public:
    virtual ~ITesterGUIFoldout() = default;
    virtual std::string Name() const = 0;  ///< the title
    /// At every showing, with a new factory. A section that adds nothing is not shown.
    virtual void FillContent(IElementFactory& factory) = 0;
};

/// Given to a section's type with With(): whether it is shown when the configuration says nothing of it.
struct DefaultVisibilityAttribute {
    bool enabledByDefault;
};

/// For sections that have something to begin and to end.
class IStartOnTesterGUIServiceInitialize {
public:
    virtual ~IStartOnTesterGUIServiceInitialize() = default;
    virtual void OnInitialize() = 0;    ///< right after the construction, at the first showing
    virtual void OnDeinitialize() = 0;  ///< as the overlay's service ends
};

/// A component with a number that testers may change.
class ICustomParameter {
public:
    virtual ~ICustomParameter() = default;
    virtual std::string ParameterName() const = 0;
    virtual float Value() const = 0;
    virtual void SetValue(float value) = 0;
    virtual Vector2 Range() const = 0;  ///< lowest, highest
    virtual SceneObject* Object() const = 0;
    virtual std::string Name() const = 0;  ///< the object's
};

/// The overlay, as others see it.
class ITesterGUIService : public virtual ICoreService {
public:
    static void Describe(TypeBuilder<ITesterGUIService>& type) {
        type.With(ServiceIdentifyingTypeAttribute());
    }

    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual bool IsVisible() const = 0;
    Signal<bool> OnVisibilityChanged;
    Signal<> Hidden;

    virtual void ShowFPSCounter() = 0;
    virtual void HideFPSCounter() = 0;
    virtual void PlaceFPSMarker(const std::string& description) = 0;
    virtual void SetFPSPosition(const Rect& normalizedRect) = 0;
};

/// Gets something from the factory and adds it.
struct ElementFactoryExtensions {
    using Factory = IElementFactory;

    /// While the factory's content is in the panel.
    static void ExecuteEvery(Factory& factory, Factory::Call toExecute, int intervalMs,
                             bool onlyWhenExpanded = false) {
        auto run = [weak = factory.weak_from_this(), toExecute = std::move(toExecute), onlyWhenExpanded] {
            auto living = onlyWhenExpanded ? weak.lock() : nullptr;
            if (!onlyWhenExpanded || (living && living->IsBranchExpanded())) toExecute();
        };
        factory.Content()->Every(static_cast<float>(intervalMs) / 1000, std::move(run));
    }

    static Factory::Ref AddSubFactory(Factory& factory, const std::string& name) {
        return AddContent(factory, factory.GetSubFactory(name));
    }
    static Factory::Ref AddRow(Factory& factory, const std::string& name = "") {
        return AddContent(factory, factory.GetRow(name));
    }
    static auto AddLabel(Factory& factory, const std::string& label) {
        return Add(factory, factory.GetLabel(label));
    }
    static auto AddButton(Factory& factory, const std::string& label, Factory::Call callback) {
        return Add(factory, factory.GetButton(label, std::move(callback)));
    }
    static auto AddToggle(Factory& factory, const std::string& label, Factory::OnBool callback,
                          bool defaultValue) {
        return Add(factory, factory.GetToggle(label, std::move(callback), defaultValue));
    }
    static auto AddToggle(Factory& factory, const std::string& label, bool defaultValue,
                          Factory::OnBool callback) {
        return AddToggle(factory, label, std::move(callback), defaultValue);
    }
    static auto AddTextField(Factory& factory, const std::string& label, const std::string& initialValue = "",
                             Factory::OnText onChanged = nullptr) {
        return Add(factory, factory.GetTextField(label, initialValue, std::move(onChanged)));
    }
    static auto AddSlider(Factory& factory, const std::string& label) {
        return Add(factory, factory.GetSlider(label));
    }
    static auto AddSlider(Factory& factory, const std::string& label, float defaultValue,
                          Factory::OnFloat callback) {
        return Add(factory, factory.GetSlider(label, defaultValue, std::move(callback)));
    }
    static auto AddDropdownField(Factory& factory, const std::string& label, Factory::OnText callback,
                                 const std::vector<std::string>& choices) {
        return Add(factory, factory.GetDropdownField(label, std::move(callback), choices));
    }
    static auto AddSubFoldout(Factory& factory, const std::string& name) {
        return Add(factory, factory.GetSubFoldout(name));
    }
    static auto AddConfirmation(Factory& factory, const std::string& name, Factory::Call confirmed) {
        return Add(factory, factory.GetConfirmation(name, std::move(confirmed)));
    }
    static auto AddCopiableValue(Factory& factory, const std::string& label, const NullableString& value) {
        return Add(factory, factory.GetCopiableValue(label, value));
    }
    static auto AddValueLabel(Factory& factory, const std::string& label, const NullableString& value,
                              bool copyable = false) {
        return Add(factory, factory.GetValueLabel(label, value, copyable));
    }
    static auto AddRoundedBox(Factory& factory) { return Add(factory, factory.GetRoundedBox()); }
    static auto AddBoolStatus(Factory& factory, const std::string& name, bool value) {
        return AddHandle(*factory.Content(), factory.GetBoolStatus(name, value));
    }
    static auto AddProgressBar(Factory& factory, const std::string& name) {
        return AddHandle(*factory.Content(), factory.GetProgressBar(name));
    }
    static auto AddLogFoldout(Factory& factory, const std::string& name = "") {
        return AddHandle(*factory.Content(), factory.GetLogFoldout(name));
    }

    /// Tells what has become of a press: in the log, and in the section as long as it is there.
    static Factory::OnText Teller(Factory& factory) {
        return [weak = factory.weak_from_this()](const std::string& message) {
            if (auto living = weak.lock()) AddLabel(*living, message);
            Log::Info(message);
        };
    }

    // To an element instead of the factory's content
    static auto AddLabelTo(Factory& factory, const std::string& text, VisualElement& target) {
        auto label = factory.GetLabel(text);
        target.Add(label);
        return label;
    }
    static auto AddButtonTo(Factory& factory, const std::string& text, Factory::Call callback,
                            VisualElement& target) {
        auto button = factory.GetButton(text, std::move(callback));
        target.Add(button);
        return button;
    }
    static auto AddProgressBarTo(Factory& factory, const std::string& text, VisualElement& target) {
        return AddHandle(target, factory.GetProgressBar(text));
    }
    static auto AddLogFoldoutTo(Factory& factory, const std::string& text, VisualElement& target) {
        return AddHandle(target, factory.GetLogFoldout(text));
    }

private:
    template <class Added>
    static std::shared_ptr<Added> Add(Factory& factory, std::shared_ptr<Added> element) {
        factory.Add(element);
        return element;
    }
    static Factory::Ref AddContent(Factory& factory, Factory::Ref added) {
        factory.Add(added->Content());
        return added;
    }
    template <class Handle>
    static std::shared_ptr<Handle> AddHandle(VisualElement& target, std::shared_ptr<Handle> handle) {
        target.Add(handle->GetVisualElement());
        return handle;
    }
};

}  // namespace Veltrane::TesterGUI
