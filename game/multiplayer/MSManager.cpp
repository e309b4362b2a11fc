#include "game/multiplayer/MSManager.h"

#include "platform/core/TypeSource.h"

namespace MasterServer {

using namespace platform;

void MSManager::Describe(TypeBuilder<MSManager>& type) {
    type.Field<&MSManager::_connectionKey>().Field<&MSManager::_port>();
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
    Subscribe();
}

void MSManager::Stop() {
    if (!IsRunning()) return;
    peer = nullptr;
    _netManager.Close();
}

}  // namespace MasterServer
