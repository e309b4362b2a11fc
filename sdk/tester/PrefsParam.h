#pragma once

#include <optional>
#include <string>

#include "platform/core/Signal.h"
#include "platform/core/Text.h"
#include "platform/storage/Storage.h"
#include "sdk/log/Log.h"

namespace Veltrane::TesterGUI {

/// Reads the text that is stored under the key as a T. Throws FormatError if it has another format.
template <class T>
T ReadStored(const std::string& key);

template <>
inline std::string ReadStored(const std::string& key) {
    return Storage::Current().GetString(key);
}

template <>
inline bool ReadStored(const std::string& key) {
    auto text = ToLower(Trim(Storage::Current().GetString(key)));
    if (text != "true" && text != "false") throw FormatError("String was not recognized as a valid Boolean.");
    return text == "true";
}

template <>
inline float ReadStored(const std::string& key) {
    auto number = ParseNumber(Trim(Storage::Current().GetString(key)));
    if (!number) throw FormatError("Input string was not in a correct format.");
    return static_cast<float>(*number);
}

template <class T>
void WriteStored(const std::string& key, const T& value) {
    Storage::Current().SetString(key, FormatArgument(value).As(""));
    Storage::Current().Save();
}

/// A setting of the tester overlay that is stored on the device. The constructor reads the stored value, if
/// there is one.
template <class T>
class PrefsParam {
public:
    explicit PrefsParam(const std::string& name, T defaultValue = {})
        : key(GetKey(name)), lastValue(std::move(defaultValue)) {
        if (!HasValue()) return;
        try {
            lastValue = ReadValue();
        } catch (const std::exception& error) {
            Log::ErrorFormat(
                "[TesterGUI:PrefsParam] Failed to parse stored value for key {0}={1} with exception '{2}'. "
                "This issue should be transient - will dissapear when new values are serialized",
                key, Storage::Current().GetString(key), error.what());
        }
    }

    static std::string GetKey(const std::string& name) { return "TesterGuiPrefs_" + name; }
    bool HasValue() const { return Storage::Current().Has(key); }
    T ReadValue() const { return ReadStored<T>(key); }

    const T& Value() const { return lastValue; }
    /// Saves the value to disk at once, because the application may crash during tests.
    void SetValue(const T& value) {
        if (value == lastValue) return;
        SaveValue(value);
        onChanged.Raise();
    }
    void SaveValue(const T& newValue) {  ///< like SetValue(), but doesn't call onChanged
        lastValue = newValue;
        WriteStored(key, newValue);
    }

    Signal<> onChanged;

private:
    std::string key;
    T lastValue;
};

using BoolParam = PrefsParam<bool>;
using FloatParam = PrefsParam<float>;
using StringParam = PrefsParam<std::string>;

}  // namespace Veltrane::TesterGUI
