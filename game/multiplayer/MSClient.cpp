#include "game/multiplayer/MSClient.h"

#include <algorithm>
#include <utility>

#include "game/base/JSON.h"
#include "game/master/Tools.h"
#include "game/multiplayer/CustomNetAuthenticator.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Device.h"
#include "sdk/log/Log.h"

namespace MasterServer {

using namespace platform;
using Game::CustomNetAuthenticator;

constexpr std::string_view ListenerError = "Error in a listener to the master server: ";

void MSClient::Describe(TypeBuilder<MSClient>& type) {
    type.Field<&MSClient::_address>()
        .Field<&MSClient::_passwordSalt>()
        .Method("Connect", &MSClient::Connect)
        .Method("SendInstances", &MSClient::SendInstances);
}

/// Only one MSClient may exist. It is kept when its scene is loaded again. The scene then creates a second
/// one, which destroys itself here.
void MSClient::OnCreate() {
    if (*Instance) return Owner().Destroy();
    Instance = this;
    Owner().KeepThroughLoads();
    if (!server->empty()) _address = *server;
    MSManager::OnCreate();
    connected = OnPeerConnectedAction.Add(this, &MSClient::SignIn);
    disconnected = OnPeerDisconnectedAction.Add(this, [this](Link&, LinkEnd reason) { End(reason); });
}

void MSClient::Subscribe() {
    _netPacketProcessor.Subscribe<AuthResponsePacket>(
        [this](Link& link, auto& packet) { TakeAnswer(link, packet); });
    _netPacketProcessor.Subscribe<InstancesPacket>([](Link&, auto& packet) {
        last_instances = Game::JSON::FromJson<InstanceInfo>(packet.JSON);
        OnInstancesAction.Raise();
    });
    _netPacketProcessor.Subscribe<ConnectionInfoPacket>([](Link&, auto& packet) {
        lastConnectionInfoPacket = packet;
        OnConnectionInfoAction.Raise();
    });
    _netPacketProcessor.Subscribe<AccountDataResponsePacket>(
        [](Link&, auto& packet) { OnAccountData.Raise(packet); });
}

void MSClient::SetState(NetworkState value) {
    _state = value;
    OnStateChanged.RaiseLogged(ListenerError);
}

// Connecting to the master server and signing in

void MSClient::Connect() {
    isReturning = false;  // the player has requested this connection, so a failure is reported
    if (isEnding) {
        connectsAgain = true;
    } else {
        Reach();
    }
}

void MSClient::Reach() {
    if (IsRunning()) return;
    PacketWriter request;
    request.Put(std::string_view(_connectionKey));
    // Makes Connect() wait for the next frame if an event handler calls it from here. Otherwise, a handler
    // that tries again after each failure would never return.
    isEnding = true;
    SetState(NetworkState::Pending);
    if (!_netManager.Connect(_address + ":" + std::to_string(_port), request.Bytes())) {
        SetState(NetworkState::Idle);
        OnConnectionFailed.RaiseLogged(ListenerError);
    }
    isEnding = false;
}

void MSClient::OnFrame() {
    if (!IsRunning()) isEnding = false;
    if (!isEnding && std::exchange(connectsAgain, false)) Reach();
    MSManager::OnFrame();
}

void MSClient::Stop() {
    connectsAgain = false;
    // If a handler of the network calls this, the link closes only after the handler has returned. Connect()
    // has to wait until then.
    if (IsRunning()) isEnding = true;
    MSManager::Stop();
}

void MSClient::SignIn(Link& link) {
    Veltrane::Log::Info("[MS] Connected");
    auto version = Device::Current().program.version;
    std::erase(version, '.');
    auto number = ParseInteger(version);
    if (!number) throw FormatError("The application's version is no number.");
    auto salt = _passwordSalt.empty() ? Tools::Salt : std::string_view(_passwordSalt);
    MasterServer::SendPacket(
        link, AuthRequestPacket{static_cast<int32_t>(*number), localAuthRequestType, localUsername,
                                localEmail, Tools::PBKDF2Hash(*localPassword, salt)});
}

void MSClient::TakeAnswer(Link& link, const AuthResponsePacket& packet) {
    isReturning = false;
    Veltrane::Log::InfoFormat("OnAuthResponsePacket: {0}", packet.Code);
    auto isSuccess = packet.Code == static_cast<uint8_t>(AuthCode::SignedIn) ||
                     packet.Code == static_cast<uint8_t>(AuthCode::Created);
    isEnding = !isSuccess;
    OnAuthResponse.RaiseLogged(ListenerError, packet.Code, packet.Token);
    if (!isSuccess) return link.Close();
    CustomNetAuthenticator::local_token = packet.Token;
    isAuthenticated = true;
    SetState(NetworkState::Lobby);
}

void MSClient::End(LinkEnd reason) {
    Veltrane::Log::InfoFormat("[MS] Disconnected: {0}", NameOf(reason));
    isEnding = true;
    isReturning |= std::exchange(*isAuthenticated, false) && reason != LinkEnd::ClosedHere;
    CustomNetAuthenticator::local_token = std::string();  // it was valid only for this connection
    SetState(NetworkState::Idle);
    if (isReturning) {
        localAuthRequestType = AuthRequestType::Authorization;
        SetState(NetworkState::Pending);
        StartRoutine(ComeBack(*this));
    } else if (reason != LinkEnd::ClosedHere) {
        OnConnectionFailed.RaiseLogged(ListenerError);
    }
    isEnding = false;
}

Routine MSClient::ComeBack(MSClient& client) {
    // Seconds. If the client reconnected sooner, the server might not have noticed the lost connection yet.
    // It would then refuse the player as already signed in (InUse).
    constexpr float Pause = 10;
    co_yield RealSeconds(Pause);
    if (client.isReturning) client.Reach();
}

void MSClient::SendInstances(const std::vector<InstanceInfo>& instances) {
    SendPacket(InstancesPacket{Game::JSON::ToJson(instances)});
}

int32_t MSClient::Ping() { return *peer ? (*peer)->Latency() : 0; }

void RegisterMasterServerClient(TypeRegistry& types) {
    RegisterPackets();
    AddComponent<MSManager>(types, "MasterServer.MSManager");
    AddComponent<MSClient, MSManager>(types, "MasterServer.MSClient");
}

}  // namespace MasterServer
