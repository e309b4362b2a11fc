#pragma once

#include <string>
#include <vector>

#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::Localization {

/// Either the key of a translation or a literal text.
struct LocalizedEntry {
    static void Describe(TypeBuilder<LocalizedEntry>& type);
    LocalizedEntry() = default;
    explicit LocalizedEntry(std::string text, bool isValueLocalizedStringKey = true);

    std::string GetTranslatedString() const;  ///< returns the key if there is no localization service

    bool isValueLocalizedStringKey = true;
    std::string localizedStringKey;
    std::string rawString;
};

/// A text with parameters, for members that are stored in scene files. The text and each parameter are either
/// a translation or a literal. Every change updates Value() at once, except between BeginBatchEdit() and
/// EndBatchEdit(): then it is updated once, at the end.
///
///     LocalizedText title("race_won", {LocalizedEntry("3", false)});
///     title.Value();
///
/// The value isn't updated when the language changes: code that shows it must then call MarkDirty(), as
/// LocalizedTextComponent does.
class LocalizedText {
public:
    static void Describe(TypeBuilder<LocalizedText>& type);
    LocalizedText() = default;
    explicit LocalizedText(std::string localizedStringKey, std::vector<LocalizedEntry> parameters = {});
    explicit LocalizedText(LocalizedEntry entry, std::vector<LocalizedEntry> parameters = {});

    const std::string& Value();
    const std::string& ToString() const { return value; }  ///< like Value(), but may be outdated
    const LocalizedEntry& Entry() const { return localizedEntry; }
    std::vector<std::string> Parameters() const;

    void SetLocalizedStringKey(const NullableString& key);
    void SetRawString(const NullableString& text);
    void SetLocalizedStringParameter(int32_t index, std::string key);
    void SetRawStringParameter(int32_t index, std::string text);
    /// Unlike the functions above, doesn't update the value: call MarkDirty() afterwards.
    void SetParameterValue(int32_t index, std::string value, bool isValueLocalizedStringKey);

    void BeginBatchEdit() { batchEditingSemaphore.Raise(); }
    void EndBatchEdit();
    void MarkDirty();

    [[deprecated("Use SetLocalizedStringKey instead.")]]
    void SetLocaleKey(const NullableString& key) {
        SetLocalizedStringKey(key);
    }
    [[deprecated("Use SetLocalizedStringParameter instead.")]]
    void SetLocaleKeyParameter(int32_t index, std::string key) {
        SetLocalizedStringParameter(index, std::move(key));
    }

    Signal<> BecameDirty;
    Signal<> ValueUpdated;

private:
    void UpdateValue();
    std::string Resolve() const;

    LocalizedEntry localizedEntry;
    std::vector<LocalizedEntry> localizedTextParams;
    bool isDirty = true;
    Semaphore batchEditingSemaphore;
    std::string value;
};

}  // namespace Veltrane::Localization
