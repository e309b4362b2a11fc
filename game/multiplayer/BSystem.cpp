#include "game/multiplayer/BSystem.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <tuple>
#include <utility>

#include "game/base/IBuildingMenu.h"
#include "game/base/LayerMasks.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/multiplayer/PropertyArea.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/TPCharacterController.h"
#include "game/world/controls/DesktopInput.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

using Type = PlaceableSO::Type;

namespace {

bool WasMousePressed() {
    // Ignores fingers: on a touch screen, a button places the piece.
    auto isPress = [](const Pointer& pointer) {
        return pointer.id == Pointer::MouseId && pointer.phase == Pointer::Phase::Began;
    };
    return std::ranges::any_of(Input::Current().Pointers(), isPress);
}

/// A point some metres in front of the camera, whether or not something is there. Empty without a camera.
std::optional<Vector3> ViewedPoint() {
    constexpr float Distance = 8;
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera) return {};
    auto& eye = camera->Owner();
    return eye.Position() + eye.Rotation() * Vector3{0, 0, Distance};
}

/// True if the player sees where a roof would lie on top of a wall. `zone` is one of the wall's zones.
bool IsTopInPicture(const Collider* zone) {
    auto camera = Scenery::Current().CurrentCamera();
    auto middle = zone->Owner().Position(), wall = zone->Owner().Parent()->Position();
    auto top = (middle + Vector3{wall.x, middle.y, wall.z}) * 0.5f;
    auto seen = camera ? camera->ToScreen(top) : Vector3();
    return seen.z > 0 && seen.y < Screen::Current().Size().y;
}

/// True if the wall to which the zone belongs reaches up to it. Fences and railings are lower.
bool IsOnTopOfWall(const Collider* zone) {
    constexpr float Near = 0.2f;  // metres
    auto& place = zone->Owner();
    return std::ranges::any_of(place.Parent()->FindAllBelow<Collider>(), [&](auto solid) {
        return !solid->isZone && solid->WorldExtent().upper.y > place.Position().y - Near;
    });
}

/// True while the viewed point is within `near` metres of `view`. Clears `view` when the player looks
/// elsewhere.
bool StillLooksAt(std::optional<Vector3>& view, float near) {
    auto now = view ? ViewedPoint() : std::nullopt;
    if (!now || (*now - *view).Length() > near) view.reset();
    return view.has_value();
}

/// The piece to which an object belongs, or the object itself if it belongs to none.
SceneObject* WholeOf(SceneObject& part) {
    auto piece = part.FindUpward<PlaceableObject>();
    return piece ? &piece->Owner() : &part;
}

/// True if the edge of a plot runs through the place of a piece.
bool IsAtPlotEdge(const PlaceableSO& piece, const Vector3& position, const Quaternion& rotation) {
    auto half = piece.GetSize() * 0.5f;
    auto plotAt = [&](float right, float ahead) {
        auto corner = position + rotation * Vector3{right * half.x, 0, ahead * half.z};
        auto isInside = [&](auto area) { return area->Overlaps({corner, corner}); };
        return std::ranges::find_if(*PropertyArea::properties, isInside);
    };
    auto first = plotAt(-1, -1);
    return plotAt(-1, 1) != first || plotAt(1, -1) != first || plotAt(1, 1) != first;
}

bool IsRoof(const PlaceableSO& piece) { return piece.category == "Roofs"; }

bool IsFloor(const PlaceableSO& piece) { return piece.type == Type::Floor && !IsRoof(piece); }

/// Whether the piece is a floor or lawn of this category. False if there is no piece.
bool IsGround(const PlaceableObject* piece, std::string_view category) {
    return piece && piece->placeableSO && piece->placeableSO->category == category;
}

/// Whether the first floor, lawn or roof below the zone is of this category.
bool IsAbove(std::string_view category, const SceneObject& zone) {
    constexpr float Deep = 50;  // metres
    // Start below the zone, because a roof may already be there.
    Ray down{zone.Position() - Vector3{0, PlaceableSO::Thickness, 0}, {0, -1, 0}, Deep};
    auto hit = Physics::Current().Cast(down, MaskOf("PlaceableFloor"));
    return IsGround(hit ? hit->collider->Owner().FindUpward<PlaceableObject>() : nullptr, category);
}

/// Returns the zones above this kind of ground to which a roof snaps when the player looks at a zone or a
/// wall, the nearest first. Each wall has a zone for floors and roofs on each side. From outside a house, the
/// nearer one is outside, where a roof would hang in the air.
std::vector<Collider*> ZonesForRoof(std::string_view ground, const Collider& seen, const Vector3& eye) {
    auto piece = seen.Owner().FindUpward<PlaceableObject>();
    if (!piece || !piece->placeableSO) return {};
    auto zones = piece->Owner().FindAllBelow<Collider>();
    if (piece->placeableSO->type != Type::Wall)
        std::erase_if(zones, [&](auto each) { return each != &seen; });
    std::erase_if(zones, [&, layers = MaskOf("FloorTrigger")](auto each) {
        return !IsOn(layers, each->Owner()) || !IsAbove(ground, each->Owner());
    });
    std::ranges::sort(zones, {}, [&](auto each) { return (each->Owner().Position() - eye).Length(); });
    return zones;
}

/// True if the local player stands under a ceiling or roof that somebody has built.
bool IsUnderRoof() {
    constexpr float High = 50;  // metres
    auto player = IslandPlayer::Local->Get();
    if (!player) return false;
    Ray up{player->Owner().Position() + Vector3{0, 1, 0}, {0, 1, 0}, High};
    return Physics::Current().Cast(up, MaskOf("PlaceableFloor")).has_value();
}

/// Metres by which the search for zones ends behind the surface at which the player looks, or before it if
/// negative. It matters because many zones begin exactly at the surface of a floor or roof.
float ReachBehindSurface(const PlaceableSO& piece, bool isAtFloor) {
    constexpr float Near = 0.01f;
    // If the search went further, a wall could snap to the zone of a wall below the floor, and stand too low.
    if (piece.type == Type::Wall) return 0;
    // If the search went further, a roof could snap to a place outside the room, where the player doesn't see
    // it.
    if (IsRoof(piece) && (isAtFloor || IsUnderRoof())) return -Near;
    return Near;  // who looks at the edge of a floor means the place beside it
}

/// Returns the zones to which the piece can snap when the player looks along the ray, the best first. `solid`
/// is the solid object at which the ray ends, or null.
std::vector<Collider*> FindZones(const PlaceableSO& piece, const Ray& ray, const Collider* solid,
                                 LayerMask layers) {
    auto hits = Physics::Current().CastAll(ray, layers, Zones::Count);
    auto player = IslandPlayer::Local->Get();
    // The player means what is before him, not what is between him and the camera.
    auto isBehind = [&](const RayHit& hit) {
        auto way = player ? hit.point - player->Owner().Position() : ray.direction;
        return way.x * ray.direction.x + way.z * ray.direction.z < 0;
    };
    if (!std::ranges::all_of(hits, isBehind)) std::erase_if(hits, isBehind);
    // In a guest's program, zones in the same place are up to 1 mm apart. They need the same distance:
    // otherwise their order would change while the guest looks around, and the piece would turn.
    for (auto& hit : hits) {
        auto isThere = [&](const RayHit& other) {
            return (other.collider->Owner().Position() - hit.collider->Owner().Position()).Length() < 0.01f;
        };
        hit.distance = std::ranges::find_if(hits, isThere)->distance;
    }
    // Several pieces may have a zone in the same place. A wall takes that of a house's floor, so that its
    // outside faces the garden. Otherwise the furthest piece comes first: it is the wall that the player
    // faces.
    std::ranges::sort(hits, {}, [&](const RayHit& hit) {
        auto& owner = *hit.collider->Owner().Parent();
        auto isGarden = piece.type == Type::Wall && !IsGround(owner.Find<PlaceableObject>(), "Floors");
        auto ahead = Dot(owner.Position(), ray.direction);
        return std::tuple(std::round(hit.distance * 100), isGarden, -ahead);
    });
    std::vector<Collider*> zones, forRoof;
    for (auto& hit : hits) zones.push_back(hit.collider);
    if (!IsRoof(piece)) return zones;
    for (auto ground : {"Floors", "Garden"}) {  // a hut may stand on a lawn
        auto add = [&](const Collider& seen, auto isMeant) {
            std::ranges::copy_if(ZonesForRoof(ground, seen, ray.from), std::back_inserter(forRoof), isMeant);
        };
        for (auto zone : zones) add(*zone, [](auto) { return true; });
        // Who looks at a wall means the place on top of it. He must see this place, to know what he builds.
        if (solid) add(*solid, [](auto zone) { return IsOnTopOfWall(zone) && IsTopInPicture(zone); });
        if (!forRoof.empty()) return forRoof;
    }
    return zones;
}

}  // namespace

void BSystem::Describe(TypeBuilder<BSystem>& type) {
    type.Field<&BSystem::_defaultMask>()
        .Field<&BSystem::_objectMask>()
        .Field<&BSystem::_floorMask>()
        .Field<&BSystem::_wallMask>()
        .Field<&BSystem::_placeObstacleMask>()
        .Field<&BSystem::placeableObjectTemplate>()
        .Method("Rotate", &BSystem::Rotate);
}

void BSystem::OnCreate() {
    if (*Instance) throw NotSupportedError("Instance");
    Instance = this;
    // The zones at the edges of pieces are only there for ray casts, so they must not collide with anything.
    for (auto layer = 0; layer < 32; ++layer) {
        Physics::Current().SetLayersTouch(Layers::ByName("FloorTrigger"), layer, false);
        Physics::Current().SetLayersTouch(Layers::ByName("WallTrigger"), layer, false);
    }
    OnCurrentPlaceableSOChangedAction.Add(this, &BSystem::ChooseMask);
    Choose(nullptr);
}

void BSystem::OnDestroy() { currentPlaceableSO = nullptr; }

void BSystem::Choose(const PlaceableSO* placeable) {
    currentPlaceableSO = placeable;
    OnCurrentPlaceableSOChangedAction.Raise();
}

void BSystem::ChooseMask() {
    auto chosen = *currentPlaceableSO;
    _raycastForwardMask = !chosen                       ? _defaultMask
                          : chosen->type == Type::Floor ? _floorMask
                          : chosen->type == Type::Wall  ? _wallMask
                                                        : _objectMask;
    _forwardHitGO = {};
    lastBuiltView.reset();
    if (chosen && chosen != taken) takenView.reset();
    isTurned = takenView.has_value();  // a piece that was taken back keeps its rotation
    canPlace = false;
}

void BSystem::Rotate() {
    auto chosen = *currentPlaceableSO;
    auto angles = rotation->ToEuler();
    angles.y += chosen && chosen->type == Type::Wall ? 180 : 90;
    rotation = Quaternion::FromEuler(angles);
    isTurned = true;
}

void BSystem::Place() {
    // If the piece can't be built, `lastBuiltView` is cleared, so that the hint with the reason is shown.
    lastBuiltView = canPlace ? ViewedPoint() : std::nullopt;
    takenView.reset();
    if (canPlace) OnPlaceRequestAction.Raise();
}

void BSystem::TakeBack() {
    auto system = Instance->Get();
    auto piece = _editTarget->Get();
    if (!system || !piece) return;
    position = piece->Owner().Position();
    rotation = piece->Owner().Rotation();
    system->taken = piece->placeableSO;
    system->takenView = ViewedPoint();
    OnEditRequestAction.Raise();
}

void BSystem::OnFrame() {
    auto& input = Input::Current();
    auto isBusy = TPCameraController::IsBusy();
    if (Core::UI && DesktopInput::WentDown(Key::X) && (IBuildingMenu::inMenu || !isBusy)) {
        IBuildingMenu::inMenu ? Core::UI->HideWindow("Build") : Core::UI->ShowWindow("Build");
        return;
    }
    _editTarget = WeakRef<PlaceableObject>();
    inTheWay = WeakRef<SceneObject>();
    isPlayerInTheWay = false;
    if (isBusy) return;
    if (!*currentPlaceableSO) {
        FindTarget();
        if (*_editTarget && input.WentDown(Key::E)) TakeBack();
        return;
    }
    canPlace = FindPlace();
    // Where he has just built, there is no room for another piece, but a hint about this would look as if
    // building had failed.
    if (StillLooksAt(lastBuiltView, 1.5f)) {
        hint.clear();
        inTheWay = WeakRef<SceneObject>();
        isPlayerInTheWay = false;
    }
    if (input.WentDown(Key::R)) Rotate();
    if (WasMousePressed()) Place();
}

/// Returns what the player looks at: a solid object or, while he builds, the zone to which the chosen piece
/// snaps. For a zone, only the `collider` of the result is set.
std::optional<RayHit> BSystem::Look() const {
    constexpr float _CameraForwardOffset = 2, _MaxPlacementDistance = 15;
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera) return {};
    auto& eye = camera->Owner();
    auto forward = eye.Rotation() * Vector3{0, 0, 1};
    Ray ray{eye.Position() + forward * _CameraForwardOffset, forward, _MaxPlacementDistance};
    auto triggers = _raycastForwardMask & (MaskOf("FloorTrigger") | MaskOf("WallTrigger"));
    auto solid = Physics::Current().Cast(ray, _raycastForwardMask & ~triggers);
    auto chosen = *currentPlaceableSO;
    if (!chosen || !triggers) return solid;
    auto seen = solid ? solid->collider->Owner().FindUpward<PlaceableObject>() : nullptr;
    auto isAtFloor = seen && seen->placeableSO && IsFloor(*seen->placeableSO);
    if (solid) ray.length = solid->distance + ReachBehindSurface(*chosen, isAtFloor);
    auto zones = FindZones(*chosen, ray, solid ? solid->collider : nullptr, triggers);
    if (zones.empty()) return solid;
    // Take the first one with room, because the player may look over a fence or through a door at the place
    // that he means.
    auto hasRoom = [&](auto zone) {
        auto& place = zone->Owner();
        return !chosen->CheckBox(place.Position(), place.Rotation(), _placeObstacleMask);
    };
    auto free = std::ranges::find_if(zones, hasRoom);
    // An existing floor lies in zones of its neighbours. If the player looks at it, return the floor, so that
    // FindPlace() gives the right hint.
    if (free == zones.end() && chosen->type == Type::Floor && isAtFloor) return solid;
    RayHit hit;
    hit.collider = free == zones.end() ? zones.front() : *free;
    return hit;
}

void BSystem::FindTarget() {
    // Who walks past a house doesn't aim at it.
    auto walker = TPCharacterController::Local->Get();
    if (walker && walker->inputDirection != Vector3()) return;
    auto hit = Look();
    auto placed = hit ? hit->collider->Owner().FindUpward<PlaceableObject>() : nullptr;
    auto player = IslandPlayer::Local->Get();
    if (placed && player && player->MayTakeBack(*placed)) _editTarget = placed;
}

/// Puts the chosen piece where the player looks: exactly into a zone, or onto a solid object.
void BSystem::MoveTo(const RayHit& hit) {
    auto& object = hit.collider->Owner();
    auto isNew = _forwardHitGO.Get() != &object;
    if (isNew) {
        _forwardHitGO = &object;
        _forwardHitIsTrigger = Layers::NameOf(object.Layer()).find("Trigger") != std::string::npos;
    }
    if (_forwardHitIsTrigger) {
        if ((object.Position() - *position).Length() > 0.01f) isTurned = false;
        position = object.Position();
        // Take the zone's rotation only once, when the camera begins to look at it. Otherwise the player
        // couldn't rotate the piece. Several pieces may have a zone in the same place.
        if (isNew && !isTurned) rotation = object.Rotation();
    } else {
        position = hit.point + Vector3{0, (*currentPlaceableSO)->GetSize().y / 2, 0};
    }
}

/// Moves an object aside by as little as it takes to have room, for example beside a wall. It still covers
/// the place where the player looks, so it can't end up behind the wall.
void BSystem::MakeRoom() {
    // Metres. The ground below the object's middle may be higher or lower by at most `Uneven`. Otherwise, the
    // object would hang in the air over an edge or a slope.
    constexpr float Step = 0.1f, Uneven = 0.02f;
    auto& piece = **currentPlaceableSO;
    auto half = piece.size * 0.5f;
    auto wanted = *position;
    auto hasRoom = [&] { return !piece.CheckBox(*position, *rotation, _placeObstacleMask); };
    if (hasRoom()) return;
    auto isOnGround = [&] {
        auto ground = Physics::Current().Cast({*position, {0, -1, 0}, half.y + Uneven}, _placeObstacleMask);
        return ground && ground->distance > half.y - Uneven;
    };
    for (auto aside = Step; aside < std::max(half.x, half.z); aside += Step) {
        for (auto [right, ahead] :
             {std::pair(0, 1), {1, 0}, {0, -1}, {-1, 0}, {1, 1}, {1, -1}, {-1, -1}, {-1, 1}}) {
            Vector3 way{right * std::min(aside, half.x), 0, ahead * std::min(aside, half.z)};
            position = wanted + *rotation * way;
            if (isOnGround() && hasRoom()) return;
        }
    }
    position = wanted;
}

bool BSystem::FindPlace() {
    auto chosen = *currentPlaceableSO;
    // A piece that was taken back stays in its place until the player looks elsewhere, so that he can put it
    // back.
    auto isInOldPlace = chosen == taken && StillLooksAt(takenView, 0.5f);
    auto hit = isInOldPlace ? std::nullopt : Look();
    hint = hit || isInOldPlace ? "" : "friends/too_far";
    if (!hint.empty()) return false;
    if (hit) MoveTo(*hit);
    auto isOnSolid = hit && !_forwardHitIsTrigger;
    if (isOnSolid && chosen->type == Type::Object && hit->normal.y > 0.5f) MakeRoom();
    auto player = IslandPlayer::Local->Get();
    auto isFloor = chosen->type == Type::Floor;
    auto built = isOnSolid ? hit->collider->Owner().FindUpward<PlaceableObject>() : nullptr;
    auto isAtBuilding = built && built->placeableSO && built->placeableSO->type != Type::Object;
    if (!chosen->CanBePlacedOnGround() && isOnSolid) {
        hint = "friends/needs_edge";
    } else if (player && !player->MayBuild(*chosen, *position, *rotation)) {
        hint = "friends/others_plot";
    } else if (isFloor && isAtBuilding) {
        // Who looks at a wall, for example inside a hut, means the place above it. At the wall's upper edge
        // there would be room for a floor, but it would hang askew.
        auto isAtFloor = IsFloor(*built->placeableSO) && !IsRoof(*chosen);
        hint = isAtFloor ? "friends/floor_here" : "friends/look_higher";
        if (isAtFloor) inTheWay = &built->Owner();
    } else if (built && built->placeableSO == chosen) {
        hint = "friends/no_room";  // a bed doesn't stand on another one
        inTheWay = &built->Owner();
    } else if (auto obstacles = chosen->Obstacles(*position, *rotation, _placeObstacleMask);
               !obstacles.empty()) {
        // Only the island's ground has this surface. It isn't level at the beach, nor at the edges of plots,
        // where low stones lie.
        auto isGround = [](auto solid) { return solid->surface == "sand"; };
        auto thing = std::ranges::find_if_not(obstacles, isGround);
        if (thing != obstacles.end()) inTheWay = WholeOf((*thing)->Owner());
        hint = *inTheWay                                     ? "friends/no_room"
               : IsAtPlotEdge(*chosen, *position, *rotation) ? "friends/plot_edge"
                                                             : "friends/not_here";
    } else if (chosen->HitsSomebody(*position, *rotation)) {
        auto builder = player ? &player->Owner() : nullptr;
        isPlayerInTheWay = !chosen->HitsSomebody(*position, *rotation, builder);
        hint = isPlayerInTheWay ? "friends/in_own_way" : "friends/no_room";
    }
    return hint.empty();
}

void BSystemPreview::Describe(TypeBuilder<BSystemPreview>& type) {
    type.Field<&BSystemPreview::_material>().Field<&BSystemPreview::_materialEdit>().Method(
        "UpdateModel", &BSystemPreview::UpdateModel);
}

void BSystemPreview::OnCreate() {
    if (*Instance) throw NotSupportedError("Instance");
    Instance = this;
    BSystem::OnCurrentPlaceableSOChangedAction.Add(this, &BSystemPreview::UpdateModel);
}

void BSystemPreview::UpdateModel() {
    if (_model) _model->Destroy();
    _model = nullptr;
    auto chosen = *BSystem::currentPlaceableSO;
    auto original = chosen ? Resources::Current().LoadTemplate(chosen->modelTemplate) : nullptr;
    if (!original) return;
    _model = World().CreateInactive("Preview", &Owner());
    World().Copy(*original, _model.Get());
    for (auto solid : _model->FindAllBelow<Collider>(true)) solid->SetEnabled(false);
    _model->SetActive(true);
    modelMaterial = std::make_shared<Material>(_material);  // OnLateFrame() sets its colour
    for (auto view : _model->FindAllBelow<MeshView>(true))
        view->materials.assign(view->Shown()->materials.size(), modelMaterial);
    _model->SetActive(false);
}

/// A material as it looks through a coloured film.
static std::shared_ptr<Material> Covered(const Material* material, const Color& film) {
    auto covered = std::make_shared<Material>(material ? *material : Material());
    auto& color = covered->color;
    for (auto part : {&Color::red, &Color::green, &Color::blue})
        color.*part += (film.*part - color.*part) * film.alpha;
    return covered;
}

/// Colours the object with _materialEdit, and gives the previous one its own colours back. Null marks
/// nothing.
void BSystemPreview::Mark(SceneObject* object) {
    if (marked.Get() == object) return;
    marked = WeakRef(object);
    for (auto& [view, materials] : ownMaterials) {
        if (view) view->materials = std::move(materials);
    }
    ownMaterials.clear();
    if (!object) return;
    for (auto view : object->FindAllBelow<MeshView>()) {
        std::vector<std::shared_ptr<Material>> covered;
        for (size_t at = 0; at < view->MaterialCount(); ++at)
            covered.push_back(Covered(view->MaterialAt(at), _materialEdit.color));
        ownMaterials.emplace_back(view, std::exchange(view->materials, std::move(covered)));
    }
}

void BSystemPreview::OnLateFrame() {
    auto target = BSystem::_editTarget->Get();
    Mark(target ? &target->Owner() : BSystem::inTheWay->Get());
    if (!_model) return;
    auto isMarked = BSystem::editMode || BSystem::isPlayerInTheWay;
    modelMaterial->color = (isMarked ? _materialEdit : _material).color;
    _model->SetActive(BSystem::canPlace || BSystem::isPlayerInTheWay);
    _model->SetPosition(*BSystem::position);
    _model->SetRotation(*BSystem::rotation);
}

void RegisterBSystem(TypeRegistry& types) {
    AddComponent<BSystem>(types, "Game.BSystem");
    AddComponent<BSystemPreview>(types, "Game.BSystemPreview");
}

}  // namespace Game
