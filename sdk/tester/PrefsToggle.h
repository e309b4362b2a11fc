#pragma once

#include <memory>

#include "sdk/core/TesterContract.h"
#include "sdk/tester/PrefsParam.h"

namespace Veltrane::TesterGUI {

/// A toggle whose state is stored on the device, with the toggle's text as the key.
class PrefsToggle : public Toggle {
public:
    explicit PrefsToggle(const std::string& name, bool defaultValue = false)
        : PrefsToggle(name, std::make_unique<BoolParam>(name, defaultValue)) {}

    const std::unique_ptr<BoolParam> prefs;

private:
    PrefsToggle(const std::string& name, std::unique_ptr<BoolParam> stored)
        : Toggle(name, stored->Value()), prefs(std::move(stored)) {
        ValueChanged.Add([this](bool value) { prefs->SetValue(value); });
    }
};

}  // namespace Veltrane::TesterGUI
