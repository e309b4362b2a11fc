#include "game/world/spare/ParticleMenu.h"

#include "game/base/PlaceCopy.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/Text.h"

namespace Game {

void ParticleExamples::Describe(TypeBuilder<ParticleExamples>& type) {
    type.Field<&ParticleExamples::title>()
        .Field<&ParticleExamples::description>()
        .Field<&ParticleExamples::isWeaponEffect>()
        .Field<&ParticleExamples::particleSystemGO>()
        .Field<&ParticleExamples::particlePosition>()
        .Field<&ParticleExamples::particleRotation>();
}

void ParticleMenu::Describe(TypeBuilder<ParticleMenu>& type) {
    type.Field<&ParticleMenu::particleSystems>()
        .Field<&ParticleMenu::gunObject>()
        .Field<&ParticleMenu::spawnLocation>()
        .Field<&ParticleMenu::title>()
        .Field<&ParticleMenu::description>()
        .Field<&ParticleMenu::navigationDetails>()
        .Method("Navigate", &ParticleMenu::Navigate);
}

void ParticleMenu::OnStart() {
    Navigate(0);
    currentIndex = 0;
}

void ParticleMenu::Navigate(int32_t i) {
    auto count = static_cast<int32_t>(particleSystems.size());
    if (count == 0) return;
    currentIndex = ((currentIndex + i) % count + count) % count;
    auto& shown = particleSystems[static_cast<size_t>(currentIndex)];
    if (currentGO) currentGO->Destroy();
    currentGO = nullptr;
    if (shown.particleSystemGO) {
        auto& place = spawnLocation ? *spawnLocation : Owner();
        currentGO = CopyTo(*shown.particleSystemGO, place.Position() + shown.particlePosition,
                           Quaternion::FromEuler(shown.particleRotation));
        currentGO->SetActive(true);
    }
    if (gunObject) gunObject->SetActive(shown.isWeaponEffect);
    if (title) title->SetText(shown.title);
    if (description) description->SetText(shown.description);
    if (navigationDetails) navigationDetails->SetText(Format("{0} out of {1}", currentIndex + 1, count));
}

void RegisterParticleMenu(TypeRegistry& types) {
    types.Add<ParticleExamples>("Game.ParticleExamples");
    AddComponent<ParticleMenu>(types, "Game.ParticleMenu");
}

}  // namespace Game
