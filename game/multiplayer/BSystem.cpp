#include "game/multiplayer/BSystem.h"

#include <algorithm>
#include <cmath>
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

// Where a piece goes
//
// Each floor and each wall of full height has zones beside and above it, to which further floors and walls
// snap. Of all zones that have room for the chosen piece, FindZone() returns the zone nearest to the middle
// of the picture. Far from all zones, a floor lies on the ground where the player looks. Objects don't snap:
// FindRoom() returns the free place that is nearest to where the player looks.
namespace {

/// The camera's line of sight. It begins beside the player's head and ends at the first solid surface. If no
/// surface is near enough, `solid` is empty.
struct Sight {
    Vector3 from, to;
    std::optional<RayHit> solid;
};

Sight Look(LayerMask solid) {
    constexpr float _CameraForwardOffset = 2, _MaxPlacementDistance = 15, Head = 1.7f, Behind = 6;  // metres
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera) return {};
    auto& eye = camera->Owner();
    auto forward = eye.Rotation() * Vector3{0, 0, 1};
    auto start = _CameraForwardOffset, end = start + _MaxPlacementDistance;
    if (auto player = IslandPlayer::Local->Get()) {
        // The player means what is before him, not what is between him and the camera behind him.
        auto toHead = player->Owner().Position() + Vector3{0, Head, 0} - eye.Position();
        if (toHead.Length() < Behind) start = std::max(Dot(toHead, forward), 0.0f);
    }
    Ray ray{eye.Position() + forward * start, forward, end - start};
    auto hit = Physics::Current().Cast(ray, solid);
    return {ray.from, hit ? hit->point : ray.At(ray.length), hit};
}

bool IsClear(const Vector3& from, const Vector3& to, LayerMask solid) {
    auto way = to - from;
    return !Physics::Current().Cast({from, Normalized(way), way.Length()}, solid);
}

bool IsSame(const Vector3& place, const Vector3& other) {
    constexpr float Near = 0.02f;  // metres; in a guest's program, neighbouring pieces don't fit exactly
    return (place - other).Length() < Near;
}

const PlaceableSO* KindOf(const SceneObject& part) {
    auto piece = part.FindUpward<PlaceableObject>();
    return piece ? piece->placeableSO : nullptr;
}

/// Where the line of sight crosses the plane of a zone for the piece, relative to the zone. If it doesn't
/// cross the plane, the end of the line.
Vector3 SeenPoint(const Sight& sight, const SceneObject& zone, const PlaceableSO& piece) {
    auto turn = zone.Rotation().Inverse();
    auto from = turn * (sight.from - zone.Position()), way = turn * (sight.to - zone.Position()) - from;
    auto across = piece.type == Type::Wall ? &Vector3::z : &Vector3::y;
    auto share = -from.*across / way.*across;
    return from + way * (share > 0 && share < 1 ? share : 1);
}

/// Metres between what the player looks at and a zone for the piece, which is a floor or wall.
float Distance(const Sight& sight, const SceneObject& zone, const PlaceableSO& piece) {
    constexpr float Half = PlaceableSO::Size / 2;
    auto seen = SeenPoint(sight, zone, piece);
    auto inside = [&](float aside) { return std::clamp(aside, -Half, Half); };
    if (piece.type == Type::Wall) {  // people look at its middle or at its lower edge
        Vector3 middle{0, piece.height / 2 - Half, 0}, foot{inside(seen.x), -Half, 0};
        return std::min((seen - middle).Length(), (seen - foot).Length());
    }
    // Double the horizontal distance: who looks at a floor seldom means the place beside it.
    return std::abs(seen.y) + 2 * std::hypot(seen.x - inside(seen.x), seen.z - inside(seen.z));
}

/// True if a part of the piece would be in the picture, whether or not something hides it.
bool IsInPicture(const SceneObject& zone, const Sight& sight, const PlaceableSO& piece) {
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera) return false;
    auto half = piece.GetSize() * 0.5f, nearest = SeenPoint(sight, zone, piece);
    for (auto axis : {&Vector3::x, &Vector3::y, &Vector3::z})
        nearest.*axis = std::clamp(nearest.*axis, -half.*axis, half.*axis);
    auto place = camera->ToScreen(zone.Position() + zone.Rotation() * nearest);
    auto size = Screen::Current().Size();
    return place.z > 0 && place.x > 0 && place.x < size.x && place.y > 0 && place.y < size.y;
}

/// True if the player sees the middle of a zone. Stairs, a corner or a fence may hide it, so another point is
/// enough, too: for a wall, above or below the middle; for a floor or roof above his head, beside the middle
/// or nearest to him; for other floors, where he looks.
bool IsInSight(const SceneObject& zone, const Sight& sight, const PlaceableSO& piece, LayerMask solid) {
    constexpr float Half = PlaceableSO::Size / 2, Above = 0.3f, Aside = 1.2f;  // metres
    if (!IsInPicture(zone, sight, piece)) return false;
    auto isSeen = [&](const Vector3& point) {
        return IsClear(sight.from, zone.Position() + zone.Rotation() * point, solid);
    };
    if (isSeen({})) return true;
    if (piece.type == Type::Wall) return isSeen({0, Aside, 0}) || isSeen({0, -Aside, 0});
    auto isSeenNear = [&](const Vector3& point, float half) {
        return isSeen({std::clamp(point.x, -half, half), Above, std::clamp(point.z, -half, half)});
    };
    auto eye = zone.Rotation().Inverse() * (sight.from - zone.Position());
    if (eye.y >= 0) return isSeenNear(SeenPoint(sight, zone, piece), Half - 0.3f);
    for (auto x : {Aside, -Aside}) {
        if (isSeen({x, 0, Aside}) || isSeen({x, 0, -Aside})) return true;
    }
    return isSeenNear(eye, Half + 0.03f);
}

/// What a roof in this zone would cover: 2 for a room, 1 for a lawn, 0 for the bare ground.
int Covered(const SceneObject& zone) {
    Ray down{zone.Position() - Vector3{0, PlaceableSO::Thickness, 0}, {0, -1, 0}};
    auto below = Physics::Current().Cast(down, MaskOf("PlaceableFloor"));
    auto floor = below ? KindOf(below->collider->Owner()) : nullptr;
    return !floor ? 0 : floor->isOutdoors ? 1 : 2;
}

/// Returns the zone that the player means, or null.
SceneObject* FindZone(const PlaceableSO& piece, const Sight& sight, LayerMask layers, LayerMask solid) {
    constexpr float Near = 2.2f, Worse = 0.3f, Steady = 0.4f;  // metres
    struct Place {
        SceneObject* zone;
        float distance;
        int holders;  // pieces that have a zone here
    };
    std::vector<Place> near;
    for (auto built : *PlaceableObject::all) {
        for (auto zone : built->Owner().Children()) {
            auto distance = IsOn(layers, *zone) ? Distance(sight, *zone, piece) : Near;
            if (distance >= Near) continue;
            // For a wall, prefer the zones of a room's floor: there its outside faces the garden, and it
            // stands on the floor, not on the wall below.
            auto& holder = *built->placeableSO;
            if (piece.type == Type::Wall && (holder.type == Type::Wall || holder.isOutdoors))
                distance += Worse;
            auto isHere = [&](auto& place) { return IsSame(place.zone->Position(), zone->Position()); };
            auto place = std::ranges::find_if(near, isHere);
            if (place == near.end()) place = near.insert(place, {zone, distance, 0});
            ++place->holders;
            if (distance < place->distance) *place = {zone, distance, place->holders};
        }
    }
    if (piece.isRoof) {  // it covers a room or, if there is none, a lawn: a hut may stand there
        auto best = 1;
        for (auto& place : near) best = std::max(best, Covered(*place.zone));
        std::erase_if(near, [&](auto& place) { return Covered(*place.zone) < best; });
    }
    for (auto& [zone, distance, holders] : near) {
        // A floor belongs where many pieces hold it: above a room, not beside its wall.
        if (piece.type == Type::Floor) distance += 1.0f / static_cast<float>(holders);
        // Another place must be clearly nearer than the present one, or the piece would jump to and fro.
        if (BSystem::canPlace && IsSame(zone->Position(), BSystem::position)) distance -= Steady;
    }
    std::ranges::sort(near, {}, &Place::distance);
    auto hasRoom = [&](auto& place) {
        return !piece.CheckBox(place.zone->Position(), place.zone->Rotation(), solid);
    };
    auto isFree = [&](auto& place) { return IsInSight(*place.zone, sight, piece, solid) && hasRoom(place); };
    auto found = std::ranges::find_if(near, isFree);
    // If there is no room for a wall, the player is told what is in its way.
    if (found == near.end() && piece.type == Type::Wall) found = std::ranges::find_if_not(near, hasRoom);
    return found == near.end() ? nullptr : found->zone;
}

/// Returns the place for an object: on the floor or ground where the player looks or, if there is no room,
/// the nearest free place. If it finds none, it returns the place where the player looks.
Vector3 FindRoom(const PlaceableSO& piece, const Quaternion& rotation, const Sight& sight, LayerMask solid) {
    constexpr float Furthest = 2.5f, Step = 0.2f, Gap = 0.01f, Uneven = 0.02f;  // metres
    constexpr int Most = 24;                                                    // places to try
    auto up = piece.size.y / 2;
    auto room = piece.size - Vector3{0, 2 * Gap, 0}, half = rotation * room * 0.5f;
    auto x = std::abs(half.x) + Gap, z = std::abs(half.z) + Gap;
    // If the player looks at a wall or at other furniture, the object stands on the floor below.
    Ray down{sight.solid->point + sight.solid->normal * Gap, {0, -1, 0}};
    auto ground = Physics::Current().Cast(down, solid & ~MaskOf("Placeable"));
    auto wanted = (ground ? ground->point : sight.to) + Vector3{0, up, 0};
    auto away = [&](const Vector3& place) { return (place - wanted).Length(); };
    auto isGood = [&](const Vector3& place) {  // in the same room, and not over an edge
        auto below = Physics::Current().Cast({place, {0, -1, 0}, up + Uneven}, solid);
        return below && below->distance > up - Uneven && IsClear(sight.from, place, solid);
    };
    for (auto people : {MaskOf("Player"), LayerMask(0)}) {  // the second search ignores people: they can move
        std::vector<Vector3> places{wanted};
        for (int tries = 0; tries < Most && !places.empty(); ++tries) {
            auto nearest = std::ranges::min_element(places, {}, away);
            auto place = *nearest;
            places.erase(nearest);
            auto inTheWay = piece.Obstacles(place, rotation, solid);
            if (inTheWay.empty()) inTheWay = Physics::Current().WithinBox(place, room, rotation, people);
            if (inTheWay.empty() && (place == wanted || isGood(place))) return place;
            if (inTheWay.empty()) continue;
            // The ground is in the way on slopes, and at the edges of plots, where low stones lie.
            if (inTheWay.front()->form == Form::Mesh) {
                for (auto far = Step; place == wanted && far < std::max(x, z); far += Step) {
                    for (auto way : {Vector3{far, 0, 0}, {-far, 0, 0}, {0, 0, far}, {0, 0, -far}})
                        places.push_back(wanted + way);
                }
                continue;
            }
            auto [lower, upper] = inTheWay.front()->WorldExtent();  // try its four sides
            for (auto aside : {lower.x - x, upper.x + x}) places.push_back({aside, place.y, place.z});
            for (auto aside : {lower.z - z, upper.z + z}) places.push_back({place.x, place.y, aside});
            std::erase_if(places, [&](auto& each) { return away(each) > Furthest; });
        }
    }
    return wanted;
}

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
    lastBuiltView.reset();
    if (chosen != taken.piece) {
        auto player = IslandPlayer::Local->Get();
        if (taken.piece && player) player->GiveUp();
        taken = {};
        takenView.reset();
    }
    canPlace = false;
}

void BSystem::Rotate() {
    auto chosen = *currentPlaceableSO;
    auto angles = rotation->ToEuler();
    angles.y += chosen && chosen->type == Type::Wall ? 180 : 90;
    rotation = Quaternion::FromEuler(angles);
}

void BSystem::Place() {
    // If there is no place for the piece, clear `lastBuiltView`, so that the hint with the reason is shown.
    // If FindPlace() finds a place although `canPlace` is false, the player has just built and still looks
    // there. Then do nothing: he may have clicked once too often.
    if (canPlace) {
        lastBuiltView = ViewedPoint();
    } else if (*currentPlaceableSO && !FindPlace()) {
        lastBuiltView.reset();
    }
    takenView.reset();
    if (!canPlace) return;
    taken.piece = nullptr;
    OnPlaceRequestAction.Raise();
}

void BSystem::LetGo() {
    auto system = Instance->Get();
    auto player = IslandPlayer::Local->Get();
    if (system && player) {
        auto& old = system->taken;
        if (old.piece && old.piece->HitsSomebody(old.position, old.rotation)) {
            position = old.position;
            rotation = old.rotation;
            system->takenView = ViewedPoint();
            return;  // he keeps the piece, and a hint tells him the reason
        }
        old = {};
        player->PutBack();
    }
    Choose(nullptr);
}

void BSystem::TakeBack() {
    auto system = Instance->Get();
    auto piece = _editTarget->Get();
    if (!system || !piece) return;
    position = piece->Owner().Position();
    rotation = piece->Owner().Rotation();
    // Pressing E twice at the same piece is one request: the host only answers the first time.
    if (!system->taken.piece || !IsSame(system->taken.position, position)) request = request + 1;
    system->taken = {piece->placeableSO, position, rotation};
    system->takenView = ViewedPoint();
    OnEditRequestAction.Raise();
}

void BSystem::Hold(int32_t answered) {
    auto system = Instance->Get();
    if (system && answered == request && system->taken.piece && !*currentPlaceableSO)
        Choose(system->taken.piece);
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
    // Who clicks twice wants one piece, unless he has looked at another place in the meantime. A hint that
    // the piece he has just built is in the way would look as if building had failed.
    if (StillLooksAt(lastBuiltView, canPlace ? 0.2f : 1)) {
        canPlace = false;
        hint.clear();
        inTheWay = WeakRef<SceneObject>();
        isPlayerInTheWay = false;
    }
    if (input.WentDown(Key::R)) Rotate();
    if (WasMousePressed()) Place();
}

void BSystem::FindTarget() {
    // Who walks past a house doesn't aim at it.
    auto walker = TPCharacterController::Local->Get();
    if (walker && walker->inputDirection != Vector3()) return;
    auto seen = Look(_defaultMask).solid;
    auto placed = seen ? seen->collider->Owner().FindUpward<PlaceableObject>() : nullptr;
    auto player = IslandPlayer::Local->Get();
    if (placed && player && player->MayTakeBack(*placed)) _editTarget = placed;
}

/// Moves the chosen piece to the place that the player means. If there is none, sets the hint.
void BSystem::MoveToSight() {
    auto& piece = **currentPlaceableSO;
    auto zones = _raycastForwardMask & (MaskOf("FloorTrigger") | MaskOf("WallTrigger"));
    auto solid = _raycastForwardMask & ~zones;
    auto sight = Look(solid);
    if (auto zone = FindZone(piece, sight, zones, solid)) {
        // While the place stays the same, so does the rotation: the player may have turned the piece.
        if (!IsSame(zone->Position(), position)) rotation = zone->Rotation();
        position = zone->Position();
        return;
    }
    auto seen = sight.solid ? KindOf(sight.solid->collider->Owner()) : nullptr;
    auto isAtBuilding = seen && seen->type != Type::Object;
    if (!sight.solid) {
        hint = "friends/too_far";
    } else if (piece.type == Type::Object) {
        position = FindRoom(piece, rotation, sight, solid);
    } else if (piece.type == Type::Wall) {
        hint = "friends/needs_edge";
    } else if (isAtBuilding && !seen->isRoof && !seen->isStairs && piece.isStairs) {
        hint = "friends/stairs_floor";
        inTheWay = seen->type == Type::Floor ? WholeOf(sight.solid->collider->Owner()) : nullptr;
    } else if (isAtBuilding && seen->type == Type::Floor && !seen->isRoof && !piece.isRoof) {
        hint = "friends/floor_here";
        inTheWay = WholeOf(sight.solid->collider->Owner());
    } else if (isAtBuilding && seen->isRoof && piece.isRoof) {
        hint = "friends/no_room";
        inTheWay = WholeOf(sight.solid->collider->Owner());
    } else if (isAtBuilding || piece.isRoof) {
        hint = "friends/look_higher";
    } else {
        position = sight.solid->point + Vector3{0, piece.GetSize().y / 2, 0};
    }
}

bool BSystem::FindPlace() {
    auto& piece = **currentPlaceableSO;
    auto player = IslandPlayer::Local->Get();
    hint.clear();
    // A piece that was taken back stays in its place until the player looks elsewhere, so that he can put it
    // back.
    if (&piece != taken.piece || !StillLooksAt(takenView, 0.5f)) MoveToSight();
    if (!hint.empty()) return false;
    if (player && !player->MayBuild(piece, *position, *rotation)) {
        hint = player->plot < 0 ? "friends/no_plot" : "friends/others_plot";
    } else if (auto obstacles = piece.Obstacles(*position, *rotation, _placeObstacleMask);
               !obstacles.empty()) {
        // The ground isn't level at the beach, nor at the edges of plots, where low stones lie.
        auto isGround = [](auto solid) { return solid->form == Form::Mesh; };
        auto thing = std::ranges::find_if_not(obstacles, isGround);
        if (thing != obstacles.end()) inTheWay = WholeOf((*thing)->Owner());
        hint = *inTheWay                                   ? "friends/no_room"
               : IsAtPlotEdge(piece, *position, *rotation) ? "friends/plot_edge"
                                                           : "friends/not_here";
    } else if (piece.HitsSomebody(*position, *rotation)) {
        auto builder = player ? &player->Owner() : nullptr;
        isPlayerInTheWay = !piece.HitsSomebody(*position, *rotation, builder);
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
