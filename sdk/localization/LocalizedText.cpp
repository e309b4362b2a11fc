/*
 * Resolves a key or literal and its parameters into one string, which is cached. The public
 * setters end in MarkDirty(), which raises BecameDirty and, outside a batch edit, computes the
 * value and raises ValueUpdated. SetParameterValue() leaves that step to its caller. Until the
 * localization service is ready, keys stand for themselves and parameters aren't inserted, so the
 * text has to be marked dirty again afterwards.
 */
#include "sdk/localization/LocalizedText.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/json/Exceptions.h"
#include "sdk/localization/CompositeText.h"
#include "sdk/localization/LanguageFollower.h"
#include "sdk/log/Log.h"

namespace Veltrane::Localization {

void LocalizedEntry::Describe(TypeBuilder<LocalizedEntry>& type) {
    type.Field<&LocalizedEntry::isValueLocalizedStringKey>(FormerName{"isLocaleKey"})
        .Field<&LocalizedEntry::localizedStringKey>(FormerName{"localeKey"})
        .Field<&LocalizedEntry::rawString>()
        .FormerlyKnownAs("Veltrane.UI.LabelText");
}

// In the body, the flag's name means the argument. LocalizedEntry("3", false) fills rawString and
// leaves the key empty.
LocalizedEntry::LocalizedEntry(std::string text, bool isValueLocalizedStringKey)
    : isValueLocalizedStringKey(isValueLocalizedStringKey) {
    (isValueLocalizedStringKey ? localizedStringKey : rawString) = std::move(text);
}

std::string LocalizedEntry::GetTranslatedString() const {
    if (!isValueLocalizedStringKey) return rawString;
    auto service = LanguageFollower::ReadyService();
    return service ? service->GetString(localizedStringKey) : localizedStringKey;
}

void LocalizedText::Describe(TypeBuilder<LocalizedText>& type) {
    type.Field<&LocalizedText::localizedEntry>(FormerName{"labelText"})
        .Field<&LocalizedText::localizedTextParams>(FormerName{"labelTextParams"})
        .FormerlyKnownAs("Veltrane.UI.LabelContent");
}

// A plain string is taken as a key; for a literal, pass a LocalizedEntry with false.
LocalizedText::LocalizedText(std::string localizedStringKey, std::vector<LocalizedEntry> parameters)
    : LocalizedText(LocalizedEntry(std::move(localizedStringKey)), std::move(parameters)) {}

LocalizedText::LocalizedText(LocalizedEntry entry, std::vector<LocalizedEntry> parameters)
    : localizedEntry(std::move(entry)), localizedTextParams(std::move(parameters)) {}

// Resolves a dirty text even during a batch edit, and raises ValueUpdated then. The returned
// reference shows later updates too.
const std::string& LocalizedText::Value() {
    if (isDirty) UpdateValue();
    return value;
}

std::vector<std::string> LocalizedText::Parameters() const {
    std::vector<std::string> texts;
    for (auto& parameter : localizedTextParams) texts.push_back(parameter.GetTranslatedString());
    return texts;
}

void LocalizedText::UpdateValue() {
    value = Resolve();
    // Cleared before the signal: a handler that calls Value() would otherwise start the update
    // again, without end.
    isDirty = false;
    ValueUpdated.Raise();
}

std::string LocalizedText::Resolve() const {
    auto service = LanguageFollower::ReadyService();
    // With the parameter "3", the literal "Lap {0}" stays as it is without a service and becomes
    // "Lap 3" with one.
    if (!service || localizedTextParams.empty()) return localizedEntry.GetTranslatedString();
    return localizedEntry.isValueLocalizedStringKey
               ? service->GetStringFormat(localizedEntry.localizedStringKey, Parameters())
               : ComposeText(localizedEntry.rawString, Parameters());
}

void LocalizedText::SetLocalizedStringKey(const NullableString& key) {
    if (!key) Log::Warning("Setting null reference as a key. Make sure this was intended!");
    localizedEntry.isValueLocalizedStringKey = true;
    localizedEntry.localizedStringKey = key.value_or("");
    MarkDirty();
}

void LocalizedText::SetRawString(const NullableString& text) {
    if (!text) Log::Warning("Setting null reference as a text. Make sure this was intended!");
    localizedEntry.isValueLocalizedStringKey = false;
    localizedEntry.rawString = text.value_or("");
    MarkDirty();
}

void LocalizedText::SetLocalizedStringParameter(int32_t index, std::string key) {
    SetParameterValue(index, std::move(key), true);
    MarkDirty();
}

void LocalizedText::SetRawStringParameter(int32_t index, std::string text) {
    SetParameterValue(index, std::move(text), false);
    MarkDirty();
}

void LocalizedText::SetParameterValue(int32_t index, std::string text, bool isKey) {
    if (index < 0) {
        Exceptions::Throw(ArgumentOutOfRangeError("index"));
        return;
    }
    // Entries added before the index are keys with an empty text, since that is the default of
    // LocalizedEntry.
    if (size_t(index) >= localizedTextParams.size()) localizedTextParams.resize(size_t(index) + 1);
    auto& entry = localizedTextParams[size_t(index)];
    // The entry's other string keeps its content, but is ignored because of this flag.
    entry.isValueLocalizedStringKey = isKey;
    (isKey ? entry.localizedStringKey : entry.rawString) = std::move(text);
}

void LocalizedText::EndBatchEdit() {
    // Released before the check, because this batch's own hold would keep the semaphore locked.
    batchEditingSemaphore.Release();
    // A batch without changes, or one whose changes Value() has already resolved, raises no
    // further ValueUpdated.
    if (isDirty && batchEditingSemaphore.IsUnlocked()) UpdateValue();
}

void LocalizedText::MarkDirty() {
    isDirty = true;
    // At this point ToString() still returns the previous text.
    BecameDirty.Raise();
    if (batchEditingSemaphore.IsUnlocked()) UpdateValue();
}

void RegisterLocalizedText(TypeRegistry& types) {
    types.Add<LocalizedEntry>("Veltrane.Localization.LocalizedEntry");
    types.Add<LocalizedText>("Veltrane.Localization.LocalizedText");
}

}  // namespace Veltrane::Localization
