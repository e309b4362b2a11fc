#include "platform/render/MeshView.h"

#include "platform/render/Scenery.h"

namespace platform {

void MeshView::Describe(TypeBuilder<MeshView>& type) {
    type.Field("shape", &MeshView::shape).Field("color", &MeshView::color);
}

void MeshView::OnEnable() {
    scenery = &Scenery::Current();
    place = scenery->meshes.size();
    scenery->meshes.push_back(this);
}

void MeshView::OnDisable() {
    auto& meshes = scenery->meshes;
    meshes[place] = meshes.back();
    meshes[place]->place = place;
    meshes.pop_back();
}

}  // namespace platform
