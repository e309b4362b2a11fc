#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Puts a copy of `original` at each of the city's places of one kind, for example "cash_machine".
class AtPlaces : public Component {
public:
    static void Describe(TypeBuilder<AtPlaces>& type);

    std::string kind;
    Ref<SceneObject> original;

    void OnCreate() override;
};

}  // namespace Game
