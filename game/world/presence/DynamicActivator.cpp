#include "game/world/presence/DynamicActivator.h"

#include "game/world/people/Player.h"

namespace Game {

void DynamicActivator::Describe(TypeBuilder<DynamicActivator>& type) {
    type.Field<&DynamicActivator::objects>()
        .Field<&DynamicActivator::distance>()
        .Field<&DynamicActivator::getAllChildren>();
}

void DynamicActivator::OnEnable() { StartRoutine(CheckVicinityCoro()); }

void DynamicActivator::OnStart() {
    if (!getAllChildren) return;
    auto children = Owner().Children();
    objects.assign(children.begin(), children.end());
}

Routine DynamicActivator::CheckVicinityCoro() { return CheckVicinity(*this); }

Routine DynamicActivator::CheckVicinity(DynamicActivator& self) {
    while (true) {
        for (size_t i = 0; i < self.objects.size(); ++i) {
            self.Look(self.objects[i]);
            co_yield Seconds(1 / static_cast<float>(self.objects.size()));
            co_yield EndOfFrame();
        }
        co_yield EndOfFrame();
    }
}

void DynamicActivator::Look(const Ref<SceneObject>& object) const {
    auto player = Player::Instance->Get();
    if (!player || !object || object->Parent() != &Owner()) return;
    object->SetActive((object->Position() - player->Owner().Position()).Length() < distance);
}

void RegisterDynamicActivator(TypeRegistry& types) {
    AddComponent<DynamicActivator>(types, "Game.DynamicActivator");
}

}  // namespace Game
