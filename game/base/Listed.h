#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A list of all components of class T. T has to call Add() in its OnCreate(). Use the list for frequent
/// searches: World::FindAll() looks at every object of the city, which takes several milliseconds.
template <class T>
class Listed {
public:
    static void Add(T& component) { all->emplace_back(&component); }

    static std::vector<T*> Active() {
        std::erase_if(*all, [](auto& each) { return !each; });
        std::vector<T*> active;
        for (auto& each : *all) {
            if (each->Owner().IsActive()) active.push_back(each.Get());
        }
        return active;
    }

private:
    static inline Static<std::vector<WeakRef<T>>> all;
};

}  // namespace Game
