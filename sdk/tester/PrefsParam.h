#pragma once

#include <optional>
#include <string>

#include "platform/core/Signal.h"
#include "platform/core/Text.h"
#include "platform/storage/Storage.h"
#include "sdk/log/Log.h"

namespace Veltrane::TesterGUI {

/// A setting of a tester's that outlives the program, kept as a text in the device's store and read once.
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
    T ReadValue() const;  ///< throws FormatError for a text that is no T

    const T& Value() const { return lastValue; }
    /// On disk at once: a crash may be what is being tested.
    void SetValue(const T& value) {
        if (value == lastValue) return;
        SaveValue(value);
        onChanged.Raise();
    }
    void SaveValue(const T& newValue) {
        lastValue = newValue;
        Storage::Current().SetString(key, FormatArgument(newValue).As(""));
        Storage::Current().Save();
    }

    Signal<> onChanged;

private:
    std::string key;
    T lastValue;
};

template <>
inline std::string PrefsParam<std::string>::ReadValue() const {
    return Storage::Current().GetString(key);
}

template <>
inline bool PrefsParam<bool>::ReadValue() const {
    auto text = ToLower(Trim(Storage::Current().GetString(key)));
    if (text != "true" && text != "false") throw FormatError("String was not recognized as a valid Boolean.");
    return text == "true";
}

template <>
inline float PrefsParam<float>::ReadValue() const {
    auto number = ParseNumber(Trim(Storage::Current().GetString(key)));
    if (!number) throw FormatError("Input string was not in a correct format.");
    return static_cast<float>(*number);
}

using BoolParam = PrefsParam<bool>;
using FloatParam = PrefsParam<float>;
using StringParam = PrefsParam<std::string>;

}  // namespace Veltrane::TesterGUI
