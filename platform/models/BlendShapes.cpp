#include "platform/models/BlendShapes.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/models/ModelView.h"
#include "platform/render/MeshView.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void BlendShapes::SetWeight(size_t shape, float weight) {
    if (Weight(shape) == weight) return;
    if (weights.size() <= shape) weights.resize(shape + 1);
    weights[shape] = weight;
    Blend();
}

/// Finds the model's part by its mesh, since the object may have been renamed.
bool BlendShapes::FindPart() {
    auto view = Find<MeshView>();
    auto shown = Owner().FindUpward<ModelView>();
    if (!view || !shown || !shown->model) return false;
    if (part && model == shown->model) return true;
    model = shown->model;
    part = nullptr;
    auto found = std::ranges::find(model->parts, view->mesh, &Model::Part::mesh);
    if (view->mesh && found != model->parts.end()) part = &*found;
    return part != nullptr;
}

void BlendShapes::Blend() {
    if (weights.empty() || !FindPart() || part->blendShapes.empty()) return;
    auto& mesh = Find<MeshView>()->OwnMesh();
    mesh.vertices = part->mesh->vertices;
    for (size_t i = 0; i < std::min(weights.size(), part->blendShapes.size()); ++i) {
        auto share = weights[i] / 100;
        if (share == 0) continue;
        auto& shape = part->blendShapes[i];
        for (size_t k = 0; k < mesh.vertices.size(); ++k) {
            mesh.vertices[k].position = mesh.vertices[k].position + shape.positions[k] * share;
            mesh.vertices[k].normal = mesh.vertices[k].normal + shape.normals[k] * share;
        }
    }
    for (auto& vertex : mesh.vertices) vertex.normal = Normalized(vertex.normal);
    ++mesh.version;
}

void RegisterBlendShapes(TypeRegistry& types) { AddComponent<BlendShapes>(types, "Platform.BlendShapes"); }

}  // namespace platform
