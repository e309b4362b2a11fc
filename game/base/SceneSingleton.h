#pragma once

#include "game/base/Static.h"
#include "platform/scene/World.h"

namespace Game {

/// Base of components of which a scene should have only one: `class Shop : public SceneSingleton<Shop>`. If
/// it has several, Instance() returns the one that was created first, until that is destroyed.
template <class T>
class SceneSingleton : public Component {
public:
    static T* Instance() {  ///< searches the loaded scenes if no instance is known
        if (!*instance) instance = World::Current().template FindAny<T>();
        return instance->Get();
    }
    static bool IsInstanceExists() { return Instance() != nullptr; }
    static bool IsInstanceNotNull() { return instance->Get() != nullptr; }

    void OnCreate() override {
        if (!*instance) instance = Find<T>();
    }

private:
    static inline Static<WeakRef<T>> instance;
};

}  // namespace Game
