#pragma once

#include <string>
#include <string_view>

#include "platform/scene/SceneObject.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

/// Creates a canvas above the game's windows, with a copy of a template inside the safe area. The canvas
/// stays when another scene is loaded. It is inactive at first, so that components can be added before
/// `root` is activated.
struct Overlay {
    /// Sorting orders for the canvas. Both are above the testers' panel, which has 30000.
    static constexpr int BannerOrder = 31000, PageOrder = 32000;

    SceneObject* root = nullptr;     ///< null if there is no such template
    SceneObject* content = nullptr;  ///< the copy of the template

    Overlay(std::string name, std::string_view templatePath, int order);
};

}  // namespace Veltrane::UI
