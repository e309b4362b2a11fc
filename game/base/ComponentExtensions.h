#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Finds components on the objects below or above a component's object, without those on the object itself.
struct ComponentExtensions {
    template <class T>
    static std::vector<T*> GetComponentsOnlyInChildren(const Component& c, bool includeInactive = false) {
        auto found = c.Owner().FindAllBelow<T>(includeInactive);
        std::erase_if(found, [&](T* component) { return &component->Owner() == &c.Owner(); });
        return found;
    }
    template <class T>
    static std::vector<T*> GetComponentsOnlyInParents(const Component& c, bool includeInactive = false) {
        std::vector<T*> found;
        for (auto object = c.Owner().Parent(); object; object = object->Parent()) {
            if (!includeInactive && !object->IsActive()) continue;
            auto here = object->FindAll<T>();
            found.insert(found.end(), here.begin(), here.end());
        }
        return found;
    }
    /// Destroys the components of this type on the object and below it, and returns their number. They
    /// are destroyed at once if `isUsedInEditor` is set, otherwise at the end of the frame.
    template <class T>
    static int RemoveComponentsInChildren(const Component& c, bool isUsedInEditor = false) {
        return RemoveBelow<T>(c.Owner(), isUsedInEditor);
    }

private:
    friend struct SceneObjectExtensions;
    template <class T>
    static int RemoveBelow(const SceneObject& object, bool isUsedInEditor) {
        auto found = object.FindAllBelow<T>(true);
        for (auto component : found) isUsedInEditor ? component->DestroyNow() : component->Destroy();
        return static_cast<int>(found.size());
    }
};

struct SceneObjectExtensions {
    template <class T>
    static T* GetOrAddComponent(SceneObject& go, bool seekChildren = false) {
        auto found = seekChildren ? go.FindBelow<T>(true) : go.Find<T>();
        return found ? found : go.Add<T>();
    }
    template <class T>
    static int RemoveComponentsInChildren(SceneObject& go, bool isUsedInEditor = false) {
        return ComponentExtensions::RemoveBelow<T>(go, isUsedInEditor);
    }
};

}  // namespace Game
