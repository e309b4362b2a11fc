#pragma once

#include <span>
#include <string>

#include "game/base/Static.h"
#include "game/master/PacketProcessor.h"
#include "platform/scene/Component.h"

namespace MasterServer {

/// The game's connection to the master server. There is only one at a time, so its events are static.
class MSManager : public platform::Component {
public:
    static void Describe(TypeBuilder<MSManager>& type);

    /// The request of another program to connect to this one. It is refused unless a handler sets
    /// `isAccepted`. The game never gets such requests, because it doesn't listen for connections.
    struct ConnectionRequest {
        platform::Link& from;
        std::span<const std::byte> data;
        bool isAccepted = false;
    };
    static inline Game::StaticEvent<ConnectionRequest&> OnConnectionRequestAction;
    /// Passes the address of the other program and the error's number (errno).
    static inline Game::StaticEvent<const std::string&, int> OnNetworkErrorAction;
    /// Raised when the latency of the connection has changed. Passes the new one in milliseconds.
    static inline Game::StaticEvent<platform::Link&, int> OnNetworkLatencyUpdateAction;
    /// Raised for a datagram that belongs to no connection, with the sender's address and the content.
    static inline Game::StaticEvent<const std::string&, std::span<const std::byte>>
        OnNetworkReceiveUnconnectedAction;
    static inline Game::StaticEvent<platform::Link&> OnPeerConnectedAction;
    static inline Game::StaticEvent<platform::Link&, platform::LinkEnd> OnPeerDisconnectedAction;

    /// Must be the same as the server's. It keeps other games out, but is no secret.
    std::string _connectionKey = "veltrane-town";
    int32_t _port = 25500;

    bool IsRunning() const { return _netManager.IsOpen(); }
    virtual void Stop();
    template <class Packet>
    static void SendPacket(const Packet& packet) {  ///< does nothing without a connection
        if (auto link = *peer) MasterServer::SendPacket(*link, packet);
    }
    template <class Packet>
    static void SendPacket(platform::Link& link, const Packet& packet) {
        MasterServer::SendPacket(link, packet);
    }
    /// Sends a packet that has a method Serialize() to write itself. Not used: the master server ignores such
    /// packets.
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
    virtual void Subscribe() {}  ///< registers the handlers of packets

    static inline Game::Static<platform::Link*> peer;  ///< the open connection, or null
    platform::Links _netManager;
    PacketProcessor _netPacketProcessor;

private:
    int latency = 0;  ///< milliseconds; the last measured latency of the connection
};

}  // namespace MasterServer
