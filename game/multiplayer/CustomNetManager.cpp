#include "game/multiplayer/CustomNetManager.h"

#include "game/multiplayer/CustomNetworkManager.h"
#include "game/multiplayer/Instance.h"
#include "game/multiplayer/MSClient.h"
#include "platform/core/TypeSource.h"

namespace Game {

using MasterServer::MSClient;

void CustomNetManager::Describe(TypeBuilder<CustomNetManager>& type) {
    type.Field<&CustomNetManager::instanceTemplate>().Method("SendInstances",
                                                             &CustomNetManager::SendInstances);
}

void CustomNetManager::OnStop() { MSClient::SetState(MSClient::NetworkState::Lobby); }

void CustomNetManager::SendInstances() {
    std::vector<MasterServer::InstanceInfo> told;
    for (auto& [name, instance] : *Instance::instances) {
        if (instance)
            told.push_back({name, static_cast<int32_t>(instance->players.size()), MSClient::Ping()});
    }
    MSClient::SendInstances(told);
}

void RegisterCustomNetManager(TypeRegistry& types) {
    AddComponent<CustomNetworkManager, Session>(types, "Game.CustomNetworkManager");
    AddComponent<CustomNetManager, Session>(types, "Game.CustomNetManager");
}

}  // namespace Game
