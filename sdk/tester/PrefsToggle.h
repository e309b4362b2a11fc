#pragma once

#include <memory>

#include "sdk/core/TesterContract.h"
#include "sdk/tester/PrefsParam.h"

namespace Veltrane::TesterGUI {

/// A switch that keeps its state under its own text.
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
