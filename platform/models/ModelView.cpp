#include "platform/models/ModelView.h"

#include "platform/core/TypeRegistry.h"
#include "platform/render/SkinnedView.h"
#include "platform/scene/World.h"

namespace platform {

void ModelView::Describe(TypeBuilder<ModelView>& type) {
    type.Field<&ModelView::model>().Field<&ModelView::colors>().Field<&ModelView::hiddenWithin>();
}

void ModelView::OnCreate() {
    if (model) Show(model);
}

void ModelView::Show(std::shared_ptr<Model> value) {
    for (auto& view : std::exchange(views, {})) {
        if (view) view->DestroyNow();
    }
    model = std::move(value);
    objects.clear();
    if (!model) return;

    // A single root part without a pose of its own gets no new object: this component's object stands for it.
    auto& parts = model->parts;
    auto hasOneRoot = std::ranges::count(parts, Model::None, &Model::Part::above) == 1 && !parts.empty() &&
                      parts[0].position == Vector3() && parts[0].rotation == Quaternion();
    for (auto& part : parts) {
        if (part.above == Model::None && hasOneRoot) {
            objects.push_back(&Owner());
            continue;
        }
        auto above = part.above == Model::None ? &Owner() : objects[part.above].Held();
        auto object = above->FindChild(part.name);
        if (!object) object = World().Create(part.name, above);
        object->SetLayer(Owner().Layer());
        object->SetLocalPosition(part.position);
        object->SetLocalRotation(part.rotation);
        objects.push_back(object);
    }
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].mesh) AddMesh(*objects[i], parts[i]);
    }
    for (auto [material, color] : colors) ApplyColor(material, color);
}

SceneObject* ModelView::Part(std::string_view name) const {
    auto found = model ? model->Find(name) : nullptr;
    if (!found || objects.empty()) return nullptr;  // `objects` is empty before OnCreate()
    return objects[found - model->parts.data()].Get();
}

void ModelView::AddMesh(SceneObject& object, const Model::Part& part) {
    auto view = object.Find<MeshView>();  // exists already if the object was copied
    if (!part.mesh->skin.empty()) {
        auto skinned = dynamic_cast<SkinnedView*>(view);
        if (!skinned) skinned = object.Add<SkinnedView>();
        skinned->bones.clear();
        for (auto bone : model->bones) skinned->bones.push_back(objects[bone]);
        view = skinned;
    } else if (!view) {
        view = object.Add<MeshView>();
    }
    view->mesh = part.mesh;
    view->farMesh = part.farMesh;
    view->materials.clear();
    view->hiddenWithin = hiddenWithin;
    views.push_back(view);
}

void ModelView::SetColor(std::string_view material, const Color& color) {
    colors[std::string(material)] = color;
    ApplyColor(std::string(material), color);
}

/// Colours a material in this view only: all its parts share one new copy of the model's material.
void ModelView::ApplyColor(const std::string& material, const Color& color) {
    if (!model) return;
    auto& given = model->materials;
    for (size_t at = 0; at < given.size(); ++at) {
        if (given[at]->name != material) continue;
        auto own = std::make_shared<Material>(*given[at]);
        own->color = color;
        for (auto& view : views) {
            if (!view) continue;
            if (view->materials.size() <= at) view->materials.resize(at + 1);
            view->materials[at] = own;
        }
    }
}

void RegisterModelView(TypeRegistry& types) { AddComponent<ModelView>(types, "Platform.ModelView"); }

}  // namespace platform
