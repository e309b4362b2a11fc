#pragma once

#include <string>
#include <vector>

#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::Localization {

/// A translation by its key, or a text as it stands.
struct LocalizedEntry {
    static void Describe(TypeBuilder<LocalizedEntry>& type);
    LocalizedEntry() = default;
    explicit LocalizedEntry(std::string text, bool isValueLocalizedStringKey = true);

    std::string GetTranslatedString() const;  ///< the key itself while there is no localization

    bool isValueLocalizedStringKey = true;
    std::string localizedStringKey;
    std::string rawString;
};

/// A text for people to fill in wherever it may be a translation or a literal, with parameters that are
/// either, too. Every change resolves it anew; a batch of changes does so once, at its end.
///
///     LocalizedText title("race_won", {LocalizedEntry("3", false)});
///     title.Value();
///
/// It does not follow the language by itself: whoever shows it calls MarkDirty().
class LocalizedText {
public:
    static void Describe(TypeBuilder<LocalizedText>& type);
    LocalizedText() = default;
    explicit LocalizedText(std::string localizedStringKey, std::vector<LocalizedEntry> parameters = {});
    explicit LocalizedText(LocalizedEntry entry, std::vector<LocalizedEntry> parameters = {});

    const std::string& Value();
    const std::string& ToString() const { return value; }  ///< as it was last resolved
    const LocalizedEntry& Entry() const { return localizedEntry; }
    std::vector<std::string> Parameters() const;

    void SetLocalizedStringKey(const NullableString& key);
    void SetRawString(const NullableString& text);
    void SetLocalizedStringParameter(int32_t index, std::string key);
    void SetRawStringParameter(int32_t index, std::string text);
    /// Changes nothing that is shown until somebody marks the text dirty.
    void SetParameterValue(int32_t index, std::string value, bool isValueLocalizedStringKey);

    void BeginBatchEdit() { batchEditingSemaphore.Raise(); }
    void EndBatchEdit();
    void MarkDirty();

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
