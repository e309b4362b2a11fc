#pragma once

#include "platform/core/EngineLog.h"
#include "sdk/tester/PrefsParam.h"

namespace Veltrane::TesterGUI {

/// A stored setting that several objects may change: Value() reads it from the store each time. Each access
/// is logged.
template <class T>
class PrefsParamPrefs {
public:
    explicit PrefsParamPrefs(const std::string& name, T defaultValue = {})
        : key("PrefsParam_" + name), value(std::move(defaultValue)) {}

    bool HasValue() const { return Storage::Current().Has(key); }
    /// Throws FormatError if the stored text can't be read as a T.
    const T& Value() {
        if (HasValue()) value = ReadStored<T>(key);
        platform::EngineLog::Info(Format("returning Value {0}", value));
        return value;
    }
    void SetValue(const T& newValue) {
        platform::EngineLog::Info(Format("Writing {0} = {1}", key, newValue));
        value = newValue;
        WriteStored(key, value);
        onChanged.Raise();
    }

    Signal<> onChanged;

private:
    std::string key;
    T value;
};

}  // namespace Veltrane::TesterGUI
