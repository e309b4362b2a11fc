#pragma once

// Any module can add a section to the tester overlay:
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
// Register the class with ITesterGUIFoldout as its interface. The overlay creates one object of each such
// class, and calls its FillContent() each time the overlay is shown. The factory and its elements exist until
// the overlay is hidden. A callback that may come later, for example with a network response, must capture
// the shared pointer of the element that it changes.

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

/// Base of indicators, for example a progress bar, that a section can show.
class IGetVisualElement {
public:
    virtual ~IGetVisualElement() = default;
    virtual VisualElementRef GetVisualElement() = 0;  ///< pass it to IElementFactory::Add()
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
    virtual void SetNormalizedValue(float value) = 0;  ///< clamped to the range 0 to 1
    virtual bool IsActive() const = 0;
    virtual void SetIsActive(bool value) = 0;  ///< if false, the bar is dimmed
};

}  // namespace Elements

namespace Foldouts {

/// A foldout with the latest messages. Its title shows how many there were in all.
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

/// Creates the elements of one section. Elements from the Get… methods only become visible when they are
/// passed to Add(). ElementFactoryExtensions does both in one call.
class IElementFactory : public std::enable_shared_from_this<IElementFactory> {
public:
    using Ref = std::shared_ptr<IElementFactory>;
    using Call = std::function<void()>;
    using OnBool = std::function<void(bool)>;
    using OnFloat = std::function<void(float)>;
    using OnText = std::function<void(const std::string&)>;

    virtual ~IElementFactory() = default;

    /// The text of Content(): the title of a foldout, the text of a button or toggle, or the name of a row.
    virtual std::string Text() const = 0;
    virtual void SetText(const std::string& value) = 0;
    virtual const VisualElementRef& Content() const = 0;              ///< the element to which Add() appends
    virtual std::shared_ptr<TesterGUI::Foldout> Foldout() const = 0;  ///< null if Content() isn't a foldout
    virtual bool IsExpanded() const = 0;
    virtual void SetExpanded(bool value) = 0;
    /// True if this factory's foldout and all foldouts around it are open. False if the content of this
    /// factory or of one of its parent factories isn't a foldout.
    virtual bool IsBranchExpanded() const = 0;
    Signal<> Destroyed;  ///< raised when the overlay is hidden

    virtual void Clear() = 0;
    virtual void Add(const VisualElementRef& element) = 0;
    /// Writes the message to the log. The factory that is passed to FillContent() also adds it at the end of
    /// the section.
    virtual void LogResult(const std::string& message) = 0;

    /// Returns a factory for the contents of a new foldout, which is closed at first.
    virtual Ref GetSubFactory(const std::string& name) = 0;
    virtual Ref GetFactory(const VisualElementRef& element) = 0;
    /// Returns a factory for the contents of a new row, which shows its elements side by side. The row begins
    /// with `name`, unless that is empty.
    virtual Ref GetRow(const std::string& name) = 0;

    virtual std::shared_ptr<Label> GetLabel(const std::string& label) = 0;
    virtual std::shared_ptr<Button> GetButton(const std::string& label, Call callback) = 0;
    virtual std::shared_ptr<Toggle> GetToggle(const std::string& label, OnBool callback,
                                              bool defaultValue) = 0;
    std::shared_ptr<Toggle> GetToggle(const std::string& label, bool defaultValue, OnBool callback) {
        return GetToggle(label, std::move(callback), defaultValue);
    }
    /// Elements with a `prefKey` keep their value from run to run: it is stored on the device under this key.
    virtual std::shared_ptr<Toggle> GetToggle(const std::string& label, const std::string& prefKey,
                                              OnBool callback, bool defaultValue) = 0;
    virtual std::shared_ptr<TextField> GetTextField(const std::string& textFieldLabel,
                                                    const std::string& initialValue = "",
                                                    OnText onChanged = nullptr) = 0;
    virtual std::shared_ptr<Slider> GetSlider(const std::string& label, float lowValue = 0,
                                              float highValue = 1, float currentValue = 0) = 0;
    /// Sliders with a callback have the range 0 to 1.
    virtual std::shared_ptr<Slider> GetSlider(const std::string& label, float defaultValue,
                                              OnFloat callback) = 0;
    virtual std::shared_ptr<Slider> GetSlider(const std::string& label, const std::string& prefKey,
                                              float defaultValue, OnFloat callback) = 0;
    /// The first choice is selected until the tester selects another one.
    virtual std::shared_ptr<DropDown> GetDropdownField(const std::string& label, OnText callback,
                                                       const std::vector<std::string>& choices) = 0;
    virtual std::shared_ptr<TesterGUI::Foldout> GetSubFoldout(const std::string& name) = 0;
    /// A foldout with two buttons: "Cancel" closes it, "Confirm" calls `confirmed`.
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

/// One section of the tester overlay.
class ITesterGUIFoldout {
public:
    virtual ~ITesterGUIFoldout() = default;
    virtual std::string Name() const = 0;  ///< the title
    /// Called each time the overlay is shown, with a new factory. If it adds nothing, the section is hidden.
    virtual void FillContent(IElementFactory& factory) = 0;
};

/// Decides whether a section is shown if the configuration doesn't mention the section. Sections without this
/// attribute are shown. Add it to the section's type with TypeBuilder::With().
struct DefaultVisibilityAttribute {
    bool enabledByDefault;
};

/// Implemented by sections that have work to do before they are first shown, and when the overlay's service
/// stops.
class IStartOnTesterGUIServiceInitialize {
public:
    virtual ~IStartOnTesterGUIServiceInitialize() = default;
    virtual void OnInitialize() = 0;    ///< called when the overlay is first shown
    virtual void OnDeinitialize() = 0;  ///< called when the overlay's service stops
};

/// Implemented by components with a number that testers can change by a slider.
class ICustomParameter {
public:
    virtual ~ICustomParameter() = default;
    virtual std::string ParameterName() const = 0;
    virtual float Value() const = 0;
    virtual void SetValue(float value) = 0;
    virtual Vector2 Range() const = 0;  ///< x: the lowest value, y: the highest value
    virtual SceneObject* Object() const = 0;
    virtual std::string Name() const = 0;  ///< name of the object
};

/// Shows and hides the tester overlay, and its graph of frame times.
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

/// Methods that create an element with the factory and add it to the factory's content.
struct ElementFactoryExtensions {
    using Factory = IElementFactory;

    /// Calls `toExecute` every `intervalMs` milliseconds while the factory's content is part of the overlay.
    /// If `onlyWhenExpanded` is true, skips the call while IsBranchExpanded() is false.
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

    /// Returns a function that reports a message, for example the result of a button press. It writes the
    /// message to the log and, while the section exists, also adds it to the section.
    static Factory::OnText Teller(Factory& factory) {
        return [weak = factory.weak_from_this()](const std::string& message) {
            if (auto living = weak.lock()) AddLabel(*living, message);
            Log::Info(message);
        };
    }

    // These functions add to the element `target` instead of the factory's content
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
