#pragma once

#include <vector>

#include "sdk/ui/Window.h"

namespace Veltrane::UI {

/// Put this component on an object of a scene to register the windows below it. It deactivates them as soon
/// as it is created, so that they stay hidden until they are shown.
class WindowGroup : public Component {
public:
    /// The windows below this object, without those inside other windows.
    std::vector<Window*> GetWindows() const;
    void OnCreate() override;
};

/// Marks an object that only helps to edit a scene. It is destroyed after the scene was searched for windows.
class PurgeableUIHierarchy : public Component {
public:
    static void Describe(TypeBuilder<PurgeableUIHierarchy>& type) {
        type.Method("Purge", &PurgeableUIHierarchy::Purge);
    }
    void Purge();
};

}  // namespace Veltrane::UI
