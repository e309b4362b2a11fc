#include "game/multiplayer/RunLocalHostManager.h"

#include "platform/core/TypeSource.h"

namespace Game {

void RunLocalHostManager::Describe(TypeBuilder<RunLocalHostManager>& type) {
    type.Field<&RunLocalHostManager::NetworkManager>().Method("HostServer", &RunLocalHostManager::HostServer);
}

void RunLocalHostManager::OnStart() {
    if (!NetworkManager) NetworkManager = Find<Session>();
    HostServer();
}

void RegisterRunLocalHostManager(TypeRegistry& types) {
    AddComponent<RunLocalHostManager>(types, "Game.RunLocalHostManager");
}

}  // namespace Game
