#pragma once

#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Component.h"
#include "sdk/localization/LanguageFollower.h"
#include "sdk/localization/LocalizedText.h"

namespace Veltrane::Localization {

/// Base of components with a text that is updated when the language changes. TextUpdated() is called after
/// each update, but for translations only once the SDK has started.
class LocalizedTextComponent : public Component {
public:
    static void Describe(TypeBuilder<LocalizedTextComponent>& type);

    LocalizedText& Text() { return localizedText; }
    bool RegisteredInLocalizationService() const { return language.RegisteredInLocalizationService(); }

    void OnStart() override;
    void OnDestroy() override { language.End(); }

protected:
    virtual void TextUpdated() = 0;

    LocalizedText localizedText;

private:
    void Update() { localizedText.MarkDirty(); }
    void RaiseTextChanged();

    LanguageFollower language{Action<>(this, &LocalizedTextComponent::Update)};
};

/// Passes its text to calls that are defined in the scene file, each time the text changes.
class LocalizedTextSetter : public LocalizedTextComponent {
public:
    static void Describe(TypeBuilder<LocalizedTextSetter>& type);

    AuthoredCalls textChanged;

    void OnStart() override;

protected:
    void TextUpdated() override { textChanged.Run(localizedText.Value()); }

private:
    std::string localizedStringKey;  ///< set by older scenes; OnStart() moves it into localizedText
};

}  // namespace Veltrane::Localization
