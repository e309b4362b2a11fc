#include "game/multiplayer/Island.h"

#include <algorithm>

#include "game/multiplayer/CustomNetAuthenticator.h"
#include "game/multiplayer/CustomNetworkManager.h"
#include "game/multiplayer/MSClient.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/UIPopup.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

using MasterServer::MSClient;

namespace {

constexpr auto FriendsKey = Key::L;

std::string WordsFor(LinkEnd reason) {
    if (reason == LinkEnd::Refused) return "friends/refused";
    if (reason == LinkEnd::Unreachable) return "friends/unreachable";
    return reason == LinkEnd::Lost ? "friends/cut_off" : "friends/host_gone";
}

}  // namespace

void Island::Describe(TypeBuilder<Island>& type) { type.Method("ShowFriends", &Island::ShowFriends); }

void Island::OnStart() {
    if (!NetworkManager) NetworkManager = Find<Session>();
    if (NetworkManager) Begin();
    StartRoutine(OpenWindows(std::exchange(*farewell, {})));
}

void Island::Begin() {
    auto& session = *NetworkManager;
    MSClient::OnStateChanged.Add(this, &Island::FollowState);
    MSClient::OnInstancesAction.Add(this, &Island::TakeName);
    session.Left.Add(this, &Island::GoHome);
    auto host = std::exchange(*visited, {});
    if (!host.empty()) {
        session.address = host;
        if (!session.Join()) GoHome(LinkEnd::Unreachable);
        return;
    }
    HostServer();
    auto isClosed = !session.IsOpen() && !CustomNetAuthenticator::hosted_instanceName->empty();
    if (isClosed && farewell->empty()) farewell = "friends/closed";
    if (auto manager = dynamic_cast<CustomNetworkManager*>(&session)) {
        manager->NetworkManagerEvent_OnPlayerConnected.Add(this, [this](Client&) { Report(); });
        manager->PlayerLeaves.Add(this, [this](Client& client) { Report(&client); });
    }
    Claim(*CustomNetAuthenticator::hosted_instanceName);
}

void Island::FollowState() {
    auto form = Core::UI ? Core::UI->GetWindow("Sign in") : nullptr;
    if (*MSClient::isAuthenticated && form && form->IsVisible()) {
        form->Hide();
        ShowFriends();
    }
    Claim(wanted.empty() ? *CustomNetAuthenticator::hosted_instanceName : wanted);
}

/// Begins to give the island a new name: asks the master server for the names of all islands. When they
/// arrive, TakeName() reports the new name if it is free. The master server would ignore a taken name without
/// an answer. The player's own island is removed from the master server's list first, because it may already
/// be there under this name.
void Island::Claim(std::string name) {
    wanted = std::move(name);
    if (wanted.empty() || !NetworkManager->IsOpen() || !*MSClient::isAuthenticated) return;
    MSClient::SendInstances({});
    MSClient::SendPacket(MasterServer::GetInstancesPacket());
}

void Island::TakeName() {
    // While the player visits a friend, his own island isn't hosted, so it needs no name.
    if (wanted.empty() || !NetworkManager->IsOpen()) return;
    auto name = std::exchange(wanted, {});
    auto& hosted = *CustomNetAuthenticator::hosted_instanceName;
    auto& others = *MSClient::last_instances;
    if (std::ranges::find(others, name, &MasterServer::InstanceInfo::uniqueName) == others.end()) {
        hosted = name;
        if (Core::UI) Core::UI->HideWindow("Create server");
    } else {
        if (hosted == name) hosted.clear();
        UIPopup::Tell("friends/name_taken");
    }
    Report();
    MSClient::SendPacket(MasterServer::GetInstancesPacket());
}

/// Tells the master server the island's name and number of players, without the `leaving` player. Does
/// nothing if nobody can join.
void Island::Report(const Client* leaving) const {
    auto& name = *CustomNetAuthenticator::hosted_instanceName;
    if (name.empty() || !NetworkManager->IsOpen() || !*MSClient::isAuthenticated) return;
    int32_t players = 0;
    for (auto& client : NetworkManager->Clients()) players += client->player && client.get() != leaving;
    MSClient::SendInstances({{name, players, MSClient::Ping()}});
}

void Island::Name(const std::string& name) {
    auto island = World::Current().FindAny<Island>();
    if (!island || !island->NetworkManager) return;
    auto& session = *island->NetworkManager;
    if (session.IsOpen()) return island->Claim(name);
    if (session.IsHost()) return UIPopup::Tell("friends/closed");
    CustomNetAuthenticator::hosted_instanceName = name;
    island->BeginAnew();  // if the player is visiting a friend, this returns him to his own island
}

void Island::Visit(const std::string& address) {
    auto island = World::Current().FindAny<Island>();
    if (!island || !island->NetworkManager) return;
    auto& session = *island->NetworkManager;
    if (!session.IsHost() && session.address == address) {  // the player is there already, or is joining
        if (Core::UI) Core::UI->HideWindow("Server list");
        return;
    }
    visited = address;
    MSClient::SendInstances({});  // nobody can visit the player's own island while he is away
    island->BeginAnew();
}

void Island::GoHome(LinkEnd reason) {
    if (isOver) return;
    farewell = WordsFor(reason);
    BeginAnew();
}

/// Loads the scene again, but only once: further calls do nothing. The new scene joins the host in `visited`
/// and clears `visited`, so if it were loaded twice, the player would end up on his own island.
void Island::BeginAnew() {
    if (!std::exchange(isOver, true)) World().Load(Owner().InScene()->Name());
}

Routine Island::OpenWindows(std::string told) {
    co_yield Until([] { return Core::IsInitialized() && Core::UI; });
    Core::UI->ShowWindow("Island");
    if (!told.empty()) UIPopup::Tell(told);
}

void Island::ShowFriends() {
    if (!Core::UI) return;
    auto isSignedIn = *MSClient::isAuthenticated;
    Core::UI->ShowWindow(isSignedIn ? "Server list" : "Sign in");
    if (isSignedIn) MSClient::SendPacket(MasterServer::GetInstancesPacket());
}

void Island::OnFrame() {
    if (Input::Current().WentDown(FriendsKey) && !TPCameraController::IsBusy()) ShowFriends();
}

/// Removes the island from the master server's list. If the next scene hosts the island again, it is added
/// again.
void Island::OnDestroy() { MSClient::SendInstances({}); }

void RegisterIsland(TypeRegistry& types) { AddComponent<Island, RunLocalHostManager>(types, "Game.Island"); }

}  // namespace Game
