#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Puts a copy of an object at each place of the city of a kind: "cash_machine".
class AtPlaces : public Component {
public:
    static void Describe(TypeBuilder<AtPlaces>& type);

    std::string kind;
    Ref<SceneObject> original;

    void OnCreate() override;
};

}  // namespace Game
