#pragma once

#include <string>

#include "game/base/Static.h"
#include "game/master/PacketProcessor.h"
#include "platform/scene/Component.h"

namespace MasterServer {

/// A game's end of the link to the master server. There is one at a time; who listens to it does so by class.
class MSManager : public platform::Component {
public:
    static void Describe(TypeBuilder<MSManager>& type);

    static inline Game::StaticEvent<platform::Link&> OnPeerConnectedAction;
    static inline Game::StaticEvent<platform::Link&, platform::LinkEnd> OnPeerDisconnectedAction;

    std::string _connectionKey = "veltrane-town";  ///< the server's own: tells games apart, and is no secret
    int32_t _port = 25500;

    bool IsRunning() const { return _netManager.IsOpen(); }
    void Stop();
    template <class Packet>
    static void SendPacket(const Packet& packet) {  ///< nowhere without a link
        if (auto link = *peer) MasterServer::SendPacket(*link, packet);
    }

    void OnCreate() override;
    void OnFrame() override { _netManager.Poll(); }
    void OnApplicationQuit() override { Stop(); }
    void OnDestroy() override { Stop(); }

protected:
    virtual void Subscribe() {}  ///< to packets

    static inline Game::Static<platform::Link*> peer;  ///< that is open
    platform::Links _netManager;
    PacketProcessor _netPacketProcessor;
};

}  // namespace MasterServer
