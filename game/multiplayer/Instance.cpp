#include "game/multiplayer/Instance.h"

#include "game/base/PlaceCopy.h"
#include "game/multiplayer/CustomNetManager.h"
#include "game/world/bots/BotSpawner.h"
#include "game/world/bots/CarAI.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"
#include "sdk/log/Log.h"

namespace Game {
namespace {

SceneObject& CopyAt(const Ref<SceneObject>& original, const Ref<SceneObject>& place) {
    if (!original || !place) throw ArgumentError("An instance's entry lacks its template or its place.");
    return *CopyTo(*original, place->Position(), place->Rotation());
}

}  // namespace

void VehicleEntry::Describe(TypeBuilder<VehicleEntry>& type) {
    type.Field<&VehicleEntry::name>()
        .Field<&VehicleEntry::vehicleTemplate>()
        .Field<&VehicleEntry::vehicleSpawnPoint>()
        .Field<&VehicleEntry::vehicleWayPoint>()
        .Field<&VehicleEntry::isNpc>()
        .Field<&VehicleEntry::vehicleNpcSpawnPoint>();
}
void WorldObjectEntry::Describe(TypeBuilder<WorldObjectEntry>& type) {
    type.Field<&WorldObjectEntry::name>()
        .Field<&WorldObjectEntry::worldObjectTemplate>()
        .Field<&WorldObjectEntry::worldObjectSpawnPoint>();
}
void NpcEntry::Describe(TypeBuilder<NpcEntry>& type) {
    type.Field<&NpcEntry::name>()
        .Field<&NpcEntry::npcTemplate>()
        .Field<&NpcEntry::npcSpawnPoint>()
        .Field<&NpcEntry::npcWayPoint>();
}
void Instance::Describe(TypeBuilder<Instance>& type) {
    type.Field<&Instance::uniqueName>()
        .Field<&Instance::vehicles>()
        .Field<&Instance::worldObjects>()
        .Field<&Instance::npcs>()
        .Field<&Instance::botSpawnerTemplate>()
        .Method(
            "Create", +[](const std::string& uniqueName) { Create(uniqueName); })
        .Method("AddPlayer",
                [](Instance& self, int32_t id, const Ref<Player>& player) {
                    if (player) self.AddPlayer(id, *player);
                })
        .Method("RemovePlayer", &Instance::RemovePlayer);
}

Instance* Instance::Create(const std::string& uniqueName) {
    auto& world = platform::World::Current();
    auto session = world.FindAny<CustomNetManager>();
    if (!session || !session->IsHost()) {
        EngineLog::Warning(
            "[Server] function 'Instance Instance::Create(System.String)' called when server "
            "was not active");
        return nullptr;
    }
    if (!session->instanceTemplate) throw ArgumentError("The session has no template for instances.");
    auto place = Vector3{0, 0, _boundsSize.z * static_cast<float>((*created)++)};
    auto instance = CopyTo(*session->instanceTemplate, place, {})->Find<Instance>();
    if (!instance) throw ArgumentError("The template for instances is none.");
    instance->uniqueName = uniqueName;
    (*instances)[uniqueName] = instance;
    instance->Owner().SetActive(true);
    return instance;
}

void Instance::AddPlayer(int32_t id, Player& player) { players[id] = &player; }

void Instance::RemovePlayer(int32_t id) {
    players.erase(id);
    if (players.empty()) Unregister();
}

/// Frees this instance's name, unless a newer instance already uses it.
void Instance::Unregister() {
    auto registered = instances->find(uniqueName);
    if (registered != instances->end() && registered->second.Get() == this) instances->erase(registered);
}

void Instance::OnDestroy() { Unregister(); }

void Instance::OnStart() {
    for (auto& entry : vehicles) AddVehicle(entry);
    for (auto& entry : worldObjects) Record(CopyAt(entry.worldObjectTemplate, entry.worldObjectSpawnPoint));
    for (auto& entry : npcs) AddNpc(entry);
    Veltrane::Log::InfoFormat("Instanced world objects: {0}", instancedServerWorldObjects.size());
}

void Instance::Record(SceneObject& object) {
    object.SetActive(true);
    instancedServerWorldObjects.push_back(&object);
    Veltrane::Log::InfoFormat("World object '{0}' instantiated", object.Name());
}

void Instance::AddVehicle(const VehicleEntry& entry) {
    auto& vehicle = CopyAt(entry.vehicleTemplate, entry.vehicleSpawnPoint);
    auto driving = vehicle.FindBelow<CarAI>(true);
    if (entry.vehicleWayPoint && driving) driving->currentWaypoint = entry.vehicleWayPoint;
    if (entry.isNpc) {
        auto& spawner = CopyAt(botSpawnerTemplate, entry.vehicleNpcSpawnPoint);
        if (auto bots = spawner.Find<BotSpawner>()) {
            bots->_targetedVehicle = vehicle.FindBelow<VehicleSync>(true);
            bots->instance = &Owner();
        }
        Record(spawner);
    }
    Record(vehicle);
}

void Instance::AddNpc(const NpcEntry& entry) {
    auto& spawner = CopyAt(entry.npcTemplate, entry.npcSpawnPoint);
    if (auto bots = spawner.Find<BotSpawner>()) {
        bots->_targetedWaypoint = entry.npcWayPoint;
        bots->instance = &Owner();
    }
    Record(spawner);
}

void RegisterInstance(TypeRegistry& types) {
    types.Add<VehicleEntry>("VehicleEntry");
    types.Add<WorldObjectEntry>("WorldObjectEntry");
    types.Add<NpcEntry>("NpcEntry");
    AddComponent<Instance>(types, "Game.Instance");
}

}  // namespace Game
