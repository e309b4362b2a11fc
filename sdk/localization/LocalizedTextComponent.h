#pragma once

#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Component.h"
#include "sdk/localization/LanguageFollower.h"
#include "sdk/localization/LocalizedText.h"

namespace Veltrane::Localization {

/// Base of components with a text that is updated when the language changes. TextUpdated() is called after
/// each update. For a translation, it isn't called before the SDK has started, because translations aren't
/// available yet.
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

/// Each time its text changes, calls the methods that are listed in the scene file, with the text as
/// argument.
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
