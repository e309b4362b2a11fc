#include "game/world/props/RandomChildActivator.h"

#include <vector>

#include "game/base/Pick.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void RandomChildActivator::OnEnable() {
    auto all = Owner().Children();
    std::vector<Ref<SceneObject>> children(all.begin(), all.end());
    if (children.empty()) return;
    for (auto& child : children) child->SetActive(false);
    Pick(children)->SetActive(true);
}

void RegisterRandomChildActivator(TypeRegistry& types) {
    AddComponent<RandomChildActivator>(types, "Game.RandomChildActivator");
}

}  // namespace Game
