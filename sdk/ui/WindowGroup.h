#pragma once

#include <vector>

#include "sdk/ui/Window.h"

namespace Veltrane::UI {

/// Marks a branch of a scene whose windows are to be registered. It puts them to sleep as soon as it exists.
class WindowGroup : public Component {
public:
    std::vector<Window*> GetWindows() const;  ///< the nearest one on each branch below
    void OnCreate() override;
};

/// A helper of the scene's authors that must not outlive the search for windows.
class PurgeableUIHierarchy : public Component {
public:
    static void Describe(TypeBuilder<PurgeableUIHierarchy>& type) {
        type.Method("Purge", &PurgeableUIHierarchy::Purge);
    }
    void Purge();
};

}  // namespace Veltrane::UI
