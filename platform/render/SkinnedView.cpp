#include "platform/render/SkinnedView.h"

#include "platform/core/TypeRegistry.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void SkinnedView::Describe(TypeBuilder<SkinnedView>& type) { type.Field<&SkinnedView::bones>(); }

Bounds SkinnedView::Around() const {
    // Multiplies the radius, because moving limbs reach further than the mesh at rest.
    constexpr float Stretched = 1.3f;
    auto& shown = *Shown();
    auto around = shown.Around();
    around.radius *= Stretched;
    auto root = bones.empty() || shown.toBones.empty() ? nullptr : bones[0].Get();
    return around.Transformed(root ? root->ToWorld() * shown.toBones[0] : Owner().ToWorld());
}

void RegisterSkinnedView(TypeRegistry& types) {
    AddComponent<SkinnedView, MeshView>(types, "Platform.SkinnedView");
}

}  // namespace platform
