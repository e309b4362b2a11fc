#include "game/world/people/PoseFade.h"

#include "game/base/Smoothing.h"
#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Ragdoll.h"
#include "platform/scene/World.h"

namespace Game {

void PoseFade::Begin(SceneObject& figure) {
    auto ragdoll = figure.FindBelow<Ragdoll>();
    if (!ragdoll) return;
    auto fade = figure.Find<PoseFade>();
    if (!fade) fade = figure.Add<PoseFade>();
    fade->age = 0;
    fade->parts.clear();
    for (auto& body : ragdoll->Bodies()) {
        if (!body) continue;
        auto& bone = body->Owner();
        auto isFirst = fade->parts.empty();
        fade->parts.push_back({&bone, bone.Position(), isFirst ? bone.Rotation() : bone.LocalRotation()});
    }
    // The limbs of a person who has never fallen have no Bodies yet. Then only his hips are blended, which
    // carry all other parts.
    auto view = figure.Find<ModelView>();
    auto hips = view && fade->parts.empty() ? view->Part("hips") : nullptr;
    if (hips) fade->parts.push_back({hips, hips->Position(), hips->Rotation()});
}

void PoseFade::OnLateFrame() {
    constexpr float Length = 0.45f;  // seconds that the blend takes
    // Metres between the hips in the old pose and in the animation. If they are farther apart, the blend
    // ends, or he would seem to fly.
    constexpr float Farthest = 3;
    age += World().Time().Delta();
    auto share = Share(age / Length);
    if (share >= 1 || parts.empty()) return Destroy();
    share = share * share * (3 - 2 * share);
    auto& first = parts.front();
    auto isFar = first.object && (first.place - first.object->Position()).Length() > Farthest;
    if (isFar) return Destroy();
    if (first.object) {
        first.object->SetPosition(Mix(first.place, first.object->Position(), share));
        first.object->SetRotation(Mix(first.rotation, first.object->Rotation(), share));
    }
    for (size_t i = 1; i < parts.size(); ++i) {
        auto& part = parts[i];
        if (part.object)
            part.object->SetLocalRotation(Mix(part.rotation, part.object->LocalRotation(), share));
    }
}

void RegisterPoseFade(TypeRegistry& types) { AddComponent<PoseFade>(types, "Game.PoseFade"); }

}  // namespace Game
