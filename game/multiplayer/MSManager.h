#pragma once

#include <span>
#include <string>

#include "game/base/Static.h"
#include "game/master/PacketProcessor.h"
#include "platform/scene/Component.h"

namespace MasterServer {

/// A game's end of the link to the master server. There is one at a time; who listens to it does so by class.
class MSManager : public platform::Component {
public:
    static void Describe(TypeBuilder<MSManager>& type);

    /// Somebody wants a link to this program, were it to listen. He gets it when a handler accepts.
    struct ConnectionRequest {
        platform::Link& from;
        std::span<const std::byte> data;
        bool isAccepted = false;
    };
    static inline Game::StaticEvent<ConnectionRequest&> OnConnectionRequestAction;
    static inline Game::StaticEvent<const std::string&, int> OnNetworkErrorAction;       ///< address, errno
    static inline Game::StaticEvent<platform::Link&, int> OnNetworkLatencyUpdateAction;  ///< ms
    /// Address and content of what came without a link.
    static inline Game::StaticEvent<const std::string&, std::span<const std::byte>>
        OnNetworkReceiveUnconnectedAction;
    static inline Game::StaticEvent<platform::Link&> OnPeerConnectedAction;
    static inline Game::StaticEvent<platform::Link&, platform::LinkEnd> OnPeerDisconnectedAction;

    std::string _connectionKey = "veltrane-town";  ///< the server's own: tells games apart, and is no secret
    int32_t _port = 25500;

    bool IsRunning() const { return _netManager.IsOpen(); }
    virtual void Stop();
    template <class Packet>
    static void SendPacket(const Packet& packet) {  ///< nowhere without a link
        if (auto link = *peer) MasterServer::SendPacket(*link, packet);
    }
    template <class Packet>
    static void SendPacket(platform::Link& link, const Packet& packet) {
        MasterServer::SendPacket(link, packet);
    }
    /// For a packet that writes itself. The master server passes over such ones.
    template <class Packet>
    static void SendPacketSerializable(platform::Link& link, const Packet& packet) {
        constexpr uint8_t OwnForm = 50;
        platform::PacketWriter message;
        message.Put(OwnForm);
        packet.Serialize(message);
        link.Send(message.Bytes());
    }

    void OnCreate() override;
    void OnFrame() override;
    void OnApplicationQuit() override { Stop(); }
    void OnDestroy() override { Stop(); }

protected:
    virtual void Subscribe() {}  ///< to packets

    static inline Game::Static<platform::Link*> peer;  ///< that is open
    platform::Links _netManager;
    PacketProcessor _netPacketProcessor;

private:
    int latency = 0;  ///< that was told last
};

}  // namespace MasterServer
