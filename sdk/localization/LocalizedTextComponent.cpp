/*
 * Passes updates of a LocalizedText on to components that use the text. OnStart() connects the
 * signal and begins to follow the language; RaiseTextChanged() then decides which updates get
 * through. LocalizedTextSetter first moves a key from its older field into the text.
 */
#include "sdk/localization/LocalizedTextComponent.h"

#include <utility>

#include "sdk/log/Log.h"

namespace Veltrane::Localization {

void LocalizedTextComponent::Describe(TypeBuilder<LocalizedTextComponent>& type) {
    type.Field<&LocalizedTextComponent::localizedText>();
}

void LocalizedTextComponent::OnStart() {
    // Connected first, so that updates caused by the next two calls are already passed on.
    localizedText.ValueUpdated.Add(this, &LocalizedTextComponent::RaiseTextChanged);
    language.Begin();
    Update();
}

void LocalizedTextComponent::RaiseTextChanged() {
    auto isKey = localizedText.Entry().isValueLocalizedStringKey;
    // Without the service, the value of a key is the key itself, which shouldn't be shown.
    // Literals pass at once, even if their parameters are keys.
    if (!isKey || LanguageFollower::ReadyService()) TextUpdated();
}

void LocalizedTextSetter::Describe(TypeBuilder<LocalizedTextSetter>& type) {
    type.Field<&LocalizedTextSetter::textChanged>()
        .Field<&LocalizedTextSetter::localizedStringKey>(FormerName{"localeKey"})
        .FormerlyKnownAs("Veltrane.Localization.LocaleTextSetter");
}

void LocalizedTextSetter::OnStart() {
    auto& entry = localizedText.Entry();
    auto isFilled = !(entry.isValueLocalizedStringKey ? entry.localizedStringKey : entry.rawString).empty();
    if (!localizedStringKey.empty() && isFilled) {
        // The newer text wins, and the old key stays in its field.
        Log::ErrorFormat(
            "LocalizedTextSetter contains legacy localization key ({0}), but it cannot be restored to "
            "already filled localizedText ({1}).",
            localizedStringKey, entry.localizedStringKey);
    } else if (!localizedStringKey.empty()) {
        // The exchange empties the old field, so the key is moved only once.
        localizedText.SetLocalizedStringKey(std::exchange(localizedStringKey, {}));
    }
    // Called last, so that moving the key doesn't notify anyone before the start.
    LocalizedTextComponent::OnStart();
}

void RegisterLocalizedTextComponent(TypeRegistry& types) {
    types.Add<LocalizedTextComponent>("Veltrane.Localization.LocalizedTextComponent");
    AddComponent<LocalizedTextSetter, LocalizedTextComponent>(types,
                                                              "Veltrane.Localization.LocalizedTextSetter");
}

}  // namespace Veltrane::Localization
