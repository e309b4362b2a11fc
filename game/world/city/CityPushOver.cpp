#include <algorithm>

#include "game/base/PlaySound.h"
#include "game/base/Smoothing.h"
#include "game/world/city/City.h"
#include "game/world/city/CityParts.h"
#include "game/world/props/KinematicRigidbodyController.h"
#include "platform/physics/Body.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"
#include "platform/scene/World.h"

namespace Game {

/// Estimates the mass of a thing that vehicles can knock over, in kilograms, from its size in metres.
static float MassOf(const Vector3& size) {
    // `Density` is that of mostly hollow things, in kg/m³. `Lightest` and `Heaviest` limit the mass, in kg.
    constexpr float Density = 50, Lightest = 8, Heaviest = 60;
    return std::clamp(size.x * size.y * size.z * Density, Lightest, Heaviest);
}

/// Adds a thing that stands firm until a vehicle hits it. Then the thing flies away, together with its
/// visible parts.
void City::AddLoose(const CityThing& thing, const CityKind& kind) {
    if (kind.boxes.empty()) return;
    auto& box = kind.boxes[0];
    auto size = box[1] * thing.Scale();
    auto solid = Solid(thing.model.c_str(), thing.at + thing.Rotation() * (box[0] * thing.Scale()),
                       thing.Rotation(), size);
    solid->SetLayer(Layers::ByName("Loose"));
    auto body = solid->Add<Body>();
    body->SetMass(MassOf(size));
    body->SetKinematic(true);
    solid->Add<KinematicRigidbodyController>()->soundsKeysOnActivateRigidbody = {"default_hit"};
    auto first = detailed.size();
    AddThing(thing, kind, solid);
    looks[solid] = {first, detailed.size()};
    solid->SetActive(true);
}

std::vector<MeshView*> City::LooksOf(const SceneObject& solid) const {
    std::vector<MeshView*> found;
    auto known = looks.find(&solid);
    if (known == looks.end()) return found;
    for (auto i = known->second.first; i < known->second.end; ++i) {
        if (auto& view = detailed[i].view) found.push_back(view.Get());
    }
    return found;
}

/// Makes a heap, for example of sand, so flat that vehicles can drive over it.
static Routine Flatten(WeakRef<SceneObject> heap) {
    // The heap sinks within `Length` seconds. `Left` and `Wider` are factors for its final height and width.
    constexpr float Left = 0.2f, Wider = 1.2f, Length = 0.5f;
    auto full = heap->LocalScale();
    for (float gone = 0; heap && gone < 1;) {
        gone = std::min(1.0f, gone + heap->World().Time().Delta() / Length);
        auto width = Mix(1, Wider, gone);
        heap->SetLocalScale(full * Vector3{width, Mix(1, Left, gone), width});
        co_yield NextFrame();
    }
}

/// A thing whose collider is a mesh is a heap, for example of sand: it is flattened. Other things get a Body,
/// so that they fall over or fly away.
bool City::PushOver(SceneObject& solid, float mass) {
    constexpr float Heavy = 300;  // kg; mass of a fallen thing that would have stopped a car
    auto& whole = heldMass.contains(solid.Parent()) ? *solid.Parent() : solid;
    auto found = heldMass.find(&whole);
    if (found == heldMass.end() || mass <= found->second) return false;
    auto holds = found->second;
    heldMass.erase(found);
    for (auto view : LooksOf(whole)) view->Owner().SetParent(&whole);
    if (whole.Find<Collider>()->form == Form::Mesh) {
        StartRoutine(Flatten(&whole));
        return true;
    }
    float weight = 0;
    for (auto part : whole.FindAllBelow<Collider>(true)) {
        part->Owner().SetLayer(Layers::ByName("Loose"));
        part->grip = 1;  // AddSolids() gives posts no grip: without it, a fallen post would slide for ever
        weight += MassOf(part->size);
    }
    whole.Add<Body>()->SetMass(holds > CarMass ? Heavy : weight);
    PlaySound("default_hit", &whole);
    return true;
}

}  // namespace Game
