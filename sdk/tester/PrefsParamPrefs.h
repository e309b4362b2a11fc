#pragma once

#include "platform/core/EngineLog.h"
#include "sdk/tester/PrefsParam.h"

namespace Veltrane::TesterGUI {

/// A setting that several may change: each look at it reads the store. The engine's log tells of every use.
template <class T>
class PrefsParamPrefs {
public:
    explicit PrefsParamPrefs(const std::string& name, T defaultValue = {})
        : key("PrefsParam_" + name), value(std::move(defaultValue)) {}

    bool HasValue() const { return Storage::Current().Has(key); }
    /// Throws FormatError when the store holds a text that is no T.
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
