#include "game/multiplayer/MSManager.h"

#include <utility>

#include "platform/core/TypeSource.h"

namespace MasterServer {

using namespace platform;

void MSManager::Describe(TypeBuilder<MSManager>& type) {
    type.Field<&MSManager::_connectionKey>().Field<&MSManager::_port>().Method("Stop", &MSManager::Stop);
}

void MSManager::OnCreate() {
    _netManager.Opened.Add([](Link& link) {
        peer = &link;
        OnPeerConnectedAction.Raise(link);
    });
    _netManager.Ended.Add([](Link& link, LinkEnd reason) {
        if (*peer == &link) peer = nullptr;
        OnPeerDisconnectedAction.Raise(link, reason);
    });
    _netManager.Received.Add([this](Link& link, std::span<const std::byte> message, Delivery delivery) {
        _netPacketProcessor.Read(link, message, delivery);
    });
    _netManager.Accept = [](Link& link, std::span<const std::byte> data) {
        ConnectionRequest request{link, data};
        OnConnectionRequestAction.Raise(request);
        return request.isAccepted;
    };
    _netManager.Failed.Add(
        [](const std::string& address, int error) { OnNetworkErrorAction.Raise(address, error); });
    _netManager.ReceivedUnconnected.Add([](const std::string& address, std::span<const std::byte> message) {
        OnNetworkReceiveUnconnectedAction.Raise(address, message);
    });
    Subscribe();
}

void MSManager::OnFrame() {
    _netManager.Poll();
    auto link = *peer;
    auto now = link ? link->Latency() : 0;
    if (now != std::exchange(latency, now) && link) OnNetworkLatencyUpdateAction.Raise(*link, now);
}

void MSManager::Stop() {
    if (!IsRunning()) return;
    peer = nullptr;
    _netManager.Close();
}

}  // namespace MasterServer
