#include "game/world/spare/RandomVariation.h"

#include "game/base/Pick.h"
#include "platform/animation/Animator.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/render/MeshView.h"

namespace Game {

void RandomMaterial::Describe(TypeBuilder<RandomMaterial>& type) {
    type.Field<&RandomMaterial::materials>().Method("RandomColor", &RandomMaterial::RandomColor);
}

void RandomMaterial::RandomColor() {
    if (materials.empty()) return;
    auto& chosen = Pick(materials);
    for (auto view : Owner().FindAllBelow<MeshView>(true)) {
        for (size_t i = 0; i < view->MaterialCount(); ++i) {
            auto material = view->MaterialAt(i);
            if (!material || material->name.find("_COLOR") == std::string::npos) continue;
            if (view->materials.size() <= i) view->materials.resize(i + 1);
            view->materials[i] = chosen;
        }
    }
}

void RandomStartAnimation::Describe(TypeBuilder<RandomStartAnimation>& type) {
    type.Field<&RandomStartAnimation::anim>()
        .Field<&RandomStartAnimation::animationName>()
        .Field<&RandomStartAnimation::minDelay>()
        .Field<&RandomStartAnimation::maxDelay>();
}

Routine RandomStartAnimation::PlayNowAndThen(RandomStartAnimation& self) {
    while (true) {
        co_yield Seconds(Random::Current().Range(self.minDelay, self.maxDelay));
        if (!self.anim) self.anim = self.Find<Animator>();
        if (self.anim) self.anim->Play(self.animationName);
    }
}

void RegisterRandomVariation(TypeRegistry& types) {
    AddComponent<RandomMaterial>(types, "Game.RandomMaterial");
    AddComponent<RandomStartAnimation>(types, "Game.RandomStartAnimation");
}

}  // namespace Game
