#include "platform/render/MeshView.h"

#include "platform/core/TypeRegistry.h"
#include "platform/render/Scenery.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void MeshView::Describe(TypeBuilder<MeshView>& type) {
    type.Field<&MeshView::shape>().Field<&MeshView::color>();
}

Material* MeshView::OwnMaterial(std::string_view name) {
    auto& given = Shown()->materials;
    for (size_t at = 0; at < std::max(given.size(), materials.size()); ++at) {
        auto worn = at < materials.size() && materials[at] ? materials[at].get()
                    : at < given.size()                    ? given[at].get()
                                                           : nullptr;
        if (!worn || worn->name != name) continue;
        if (materials.size() <= at) materials.resize(at + 1);
        if (materials[at].use_count() != 1) materials[at] = std::make_shared<Material>(*worn);
        return materials[at].get();
    }
    return nullptr;
}

Mesh& MeshView::OwnMesh() {
    if (!ownMesh || mesh != ownMesh) {
        ownMesh = std::make_shared<Mesh>(*Shown());
        mesh = ownMesh;
    }
    return *ownMesh;
}

Bounds MeshView::Around() const { return Shown()->Around().In(Owner().ToWorld()); }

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

void RegisterMeshView(TypeRegistry& types) { AddComponent<MeshView>(types, "Platform.MeshView"); }

}  // namespace platform
