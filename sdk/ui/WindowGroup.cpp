/*
 * Deactivates the outermost windows below a component's object when that component is created,
 * lets a helper object destroy itself on request, and registers both component types.
 */
#include "sdk/ui/WindowGroup.h"

#include "platform/core/TypeRegistry.h"
#include "platform/scene/SceneObject.h"
#include "sdk/util/ExtensionMethods.h"

namespace Veltrane::UI {

std::vector<Window*> WindowGroup::GetWindows() const { return GetFirstComponents<Window>(*this); }

void WindowGroup::OnCreate() {
    // Windows nested in another window keep their own active state.
    for (auto window : GetWindows()) window->Owner().SetActive(false);
}

void PurgeableUIHierarchy::Purge() { Owner().Destroy(); }

void RegisterWindowGroup(TypeRegistry& types) {
    AddComponent<WindowGroup>(types, "Veltrane.UI.Internal.WindowGroup");
    AddComponent<PurgeableUIHierarchy>(types, "Veltrane.UI.Internal.PurgeableUIHierarchy");
}

}  // namespace Veltrane::UI
