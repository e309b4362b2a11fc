#pragma once

#include <string>
#include <string_view>

#include "platform/scene/SceneObject.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// A canvas of its own above the game's, which outlives loads of scenes, with a copy of a template in the
/// part of the screen that no notch takes. It waits, inactive, for what else its maker adds.
struct Overlay {
    /// The testers' panel has 30000.
    static constexpr int BannerOrder = 31000, PageOrder = 32000;

    SceneObject* root = nullptr;     ///< none when the template can't be had
    SceneObject* content = nullptr;  ///< the copy

    Overlay(std::string name, std::string_view templatePath, int order);
};

}  // namespace Veltrane::UI
