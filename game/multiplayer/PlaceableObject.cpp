#include "game/multiplayer/PlaceableObject.h"

#include "game/base/PlaceCopy.h"
#include "game/multiplayer/BSystem.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "platform/network/Session.h"
#include "platform/physics/Collider.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Game {

using Kind = PlaceableSO::Type;
using Direction = PlaceableSO::Direction;

void PlaceableObject::Describe(TypeBuilder<PlaceableObject>& type) {
    type.Field<&PlaceableObject::ownerId>(Synchronised())
        .Field<&PlaceableObject::placeableSOUniqueName>(Synchronised())
        .Method(
            "Place", +[](int32_t ownerId, const std::string& uniqueName, const Vector3& position,
                         const Quaternion& rotation) { Place(ownerId, uniqueName, position, rotation); });
}

SceneObject* PlaceableObject::Place(int32_t ownerId, const std::string& uniqueName, const Vector3& position,
                                    const Quaternion& rotation) {
    auto system = BSystem::Instance->Get();
    if (!system || !system->placeableObjectTemplate) throw ArgumentError("There is nothing to build with.");
    auto& original = *system->placeableObjectTemplate;
    auto copy = CopyTo(original, position, rotation);
    copy->SetName(uniqueName);
    auto placed = copy->Find<PlaceableObject>();
    if (!placed) throw ArgumentError("The template for what is built is none.");
    placed->ownerId = ownerId;
    placed->placeableSOUniqueName = uniqueName;
    if (auto session = World::Current().FindAny<Session>()) session->Spawn(*copy, original);
    copy->SetActive(true);
    return copy;
}

void PlaceableObject::OnCreate() {
    placeableSO = PlaceableSO::GetPlaceableSO(placeableSOUniqueName);
    if (!placeableSO) {
        EngineLog::Warning("Nobody knows how to build '" + placeableSOUniqueName + "'.");
        return;
    }
    Owner().SetName(placeableSOUniqueName);
    ShowModel();
    if (placeableSO->type == Kind::Floor) CreateFloorTriggers();
    if (placeableSO->type == Kind::Wall && placeableSO->height == PlaceableSO::Size) CreateWallTriggers();
}

/// Adds the model of the piece. It stays inactive until all its objects have the piece's layer, so that its
/// colliders are never on a wrong one.
void PlaceableObject::ShowModel() {
    auto original = Resources::Current().LoadTemplate(placeableSO->modelTemplate);
    if (!original) return;
    Owner().SetLayer(Layers::ByName(placeableSO->type == Kind::Floor ? "PlaceableFloor" : "Placeable"));
    auto model = World().CreateInactive("Model", &Owner());
    World().Copy(*original, model);
    auto spread = [layer = Owner().Layer()](auto& self, SceneObject& object) -> void {
        object.SetLayer(layer);
        for (auto child : object.Children()) self(self, *child);
    };
    spread(spread, *model);
    model->SetActive(true);
}

void PlaceableObject::CreateTrigger(Direction direction, Kind type, const Vector3& position) {
    constexpr const char* Names[] = {"Backward", "Left", "Forward", "Right"};
    auto kind = std::string(type == Kind::Floor ? "Floor" : "Wall") + "Trigger";
    auto trigger = World().CreateInactive(Names[static_cast<int>(direction)] + kind, &Owner());
    trigger->SetLocalPosition(position);
    trigger->SetLocalEuler(PlaceableSO::GetDirectionEulerAngleY(direction));
    trigger->SetLayer(Layers::ByName(kind));
    auto zone = trigger->Add<Collider>();
    zone->isZone = true;
    zone->size = PlaceableSO::SizeOf(type) + Vector3{0.04f, 0, 0.04f};
    trigger->SetActive(true);
}

/// Creates the zones to which further pieces snap. Neighbouring pieces overlap by the thickness of a wall, so
/// the distance between their centres is smaller than their size.
void PlaceableObject::CreateFloorTriggers() {
    constexpr auto Cell = PlaceableSO::Size - PlaceableSO::Thickness, Edge = Cell / 2,
                   Up = (PlaceableSO::Size + PlaceableSO::Thickness) / 2;
    CreateTrigger(Direction::Backward, Kind::Floor, {0, 0, -Cell});
    CreateTrigger(Direction::Left, Kind::Floor, {-Cell, 0, 0});
    CreateTrigger(Direction::Forward, Kind::Floor, {0, 0, Cell});
    CreateTrigger(Direction::Right, Kind::Floor, {Cell, 0, 0});
    CreateTrigger(Direction::Backward, Kind::Wall, {0, Up, -Edge});
    CreateTrigger(Direction::Left, Kind::Wall, {-Edge, Up, 0});
    CreateTrigger(Direction::Forward, Kind::Wall, {0, Up, Edge});
    CreateTrigger(Direction::Right, Kind::Wall, {Edge, Up, 0});
}

void PlaceableObject::CreateWallTriggers() {
    constexpr auto Edge = (PlaceableSO::Size - PlaceableSO::Thickness) / 2,
                   Up = (PlaceableSO::Size + PlaceableSO::Thickness) / 2;
    CreateTrigger(Direction::Backward, Kind::Floor, {0, Up, -Edge});
    CreateTrigger(Direction::Forward, Kind::Floor, {0, Up, Edge});
    CreateTrigger(Direction::Backward, Kind::Wall, {0, PlaceableSO::Size, 0});
}

void BuiltPiece::Describe(TypeBuilder<BuiltPiece>& type) {
    type.Field<&BuiltPiece::placeableSOUniqueName>()
        .Field<&BuiltPiece::position>()
        .Field<&BuiltPiece::rotation>()
        .Field<&BuiltPiece::ownerId>();
}
void BuiltPiece::Place() const {
    PlaceableObject::Place(ownerId, placeableSOUniqueName, position, Quaternion::FromEuler(rotation));
}

void FirstPieces::Describe(TypeBuilder<FirstPieces>& type) { type.Field<&FirstPieces::objects>(); }

void FirstPieces::OnStart() {
    if (auto session = World().FindAny<Session>()) session->WhenHosting(this, &FirstPieces::Place);
}

void FirstPieces::Place() {
    for (auto& piece : objects) piece.Place();
}

void RegisterPlaceableObject(TypeRegistry& types) {
    types.Add<BuiltPiece>("Game.BuiltPiece");
    AddComponent<PlaceableObject, Networked>(types, "Game.PlaceableObject");
    AddComponent<FirstPieces>(types, "Game.FirstPieces");
}

}  // namespace Game
