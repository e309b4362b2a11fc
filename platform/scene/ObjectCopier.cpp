#include "platform/scene/ObjectCopier.h"

#include "platform/scene/WorldParts.h"

namespace platform {

ObjectCopier::ObjectCopier(World& world)
    : world(world), data([&world](const Type& type) { return world.parts->assetReaders.contains(&type); }) {}

SceneObject* ObjectCopier::Copy(const SceneObject& original, SceneObject* parent, Scene& scene) {
    // Copy all objects and components before any fields, since fields may refer to any of them. Attach the
    // copy to its parent only when it is complete: the parent may be the original, which would then copy its
    // own copy.
    auto copy = CopyStructure(original, nullptr, scene);
    if (parent) copy->MoveTo(parent, *parent->scene);
    for (auto& pair : components) {
        data.CopyFields(pair.original->Type(), pair.original->Described(), pair.copy->Described());
    }
    return copy;
}

SceneObject* ObjectCopier::CopyStructure(const SceneObject& original, SceneObject* parent, Scene& scene) {
    auto copy = world.Make(original.name, parent, scene);
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->isActiveSelf = original.isActiveSelf;
    copy->position = original.position;
    copy->rotation = original.rotation;
    copy->scale = original.scale;
    data.AddCopy(original, *copy);
    for (auto& component : original.components) {
        auto added = component->kind->create();
        added->isEnabled = component->isEnabled;
        copy->Attach(added, *component->kind);
        data.AddCopy(*component, *added);
        components.push_back({component.Held(), added});
    }
    for (auto child : original.children.All()) CopyStructure(*child, copy, scene);
    return copy;
}

}  // namespace platform
