#pragma once

#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Component.h"
#include "sdk/localization/LanguageFollower.h"
#include "sdk/localization/LocalizedText.h"

namespace Veltrane::Localization {

/// Holds a text that follows the language, for others to use. A translation is told of once the SDK is ready.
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
    void Tell();

    LanguageFollower language{Action<>(this, &LocalizedTextComponent::Update)};
};

/// Hands its text to the calls that its author set up.
class LocalizedTextSetter : public LocalizedTextComponent {
public:
    static void Describe(TypeBuilder<LocalizedTextSetter>& type);

    AuthoredCalls textChanged;

    void OnStart() override;

protected:
    void TextUpdated() override { textChanged.Run(localizedText.Value()); }

private:
    std::string localizedStringKey;  ///< of older scenes
};

}  // namespace Veltrane::Localization
