#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/network/Links.h"
#include "platform/network/Networked.h"
#include "platform/network/Outbox.h"
#include "platform/network/PoseTrack.h"

namespace platform {

class Replicas;

/// A player in a hosted game. These objects exist only on the host, which has one for its own player, too.
class Client {
public:
    const int number;  ///< 1, 2 … in the order of connecting; 0 is the host's own player
    /// Identifies the player. The Admission can set an account number here, which stays the same when the
    /// player joins again. By default it is the same as `number`.
    int32_t account;
    Ref<SceneObject> player;  ///< the object that the player controls; destroyed when the player leaves
    int Latency() const { return link ? link->Latency() : 0; }  ///< milliseconds, one way

private:
    friend class Session;
    friend class Networked;
    friend class Replicas;
    Client(int number, Link* link) : number(number), account(number), link(link) {}

    Link* link;  ///< null for the host's own player
    /// The client's bit in Replica::seenBy. It is 0 until the client is admitted. After the client has left,
    /// another one can get the same bit.
    uint64_t bit = 0;
    bool isAdmitted = false, hasErred = false;
    Outbox outbox;
    SenderClock clock;  ///< estimates the client's time, to show the poses that it sends
};

/// Decides who may join. Put it on the same object as the Session. Without an Admission everybody may join.
class Admission : public Component {
public:
    /// Called when hosting or joining begins. Register the handlers for messages here.
    virtual void OnBegin(Session& /*session*/) {}
    /// Called on a client when it is connected to the host. Send a message here that says who the player is.
    virtual void OnConnected(Session& /*session*/) {}
    /// Called on the host when a client is connected. Call Session::Admit() or Refuse() for it, now or later.
    virtual void OnClientConnected(Session& /*session*/, Client& /*client*/) {}
};

/// Decides which objects each client sees. Put it on the same object as the Session. Without an Interest all
/// clients see all objects.
class Interest : public Component {
public:
    /// Whether the client sees the object. Not called for the client's own objects: it always sees them.
    virtual bool Sees(const Client& client, const SceneObject& object) = 0;
};

/// A multiplayer game. One program is the host: it decides about all objects and has a player of its own.
/// Others join it as clients. Single player is a hosted game with port 0: nobody can join, and nothing is
/// sent. The Session must be on the first object of its scene, and all programs must have loaded the same
/// scene.
class Session : public Component {
public:
    static void Describe(TypeBuilder<Session>& type);
    Session();
    ~Session() override;

    uint16_t port = 0;                       ///< UDP port for clients; 0: nobody can join
    int32_t mostClients = 15;                ///< not counting the host's own player
    std::string address = "127.0.0.1:7777";  ///< address and port of the host to join
    Ref<SceneObject> playerTemplate;         ///< copied for each player; null: players get no object
    /// Players start at the children of this object, used in turn. If null, they start at the Session's
    /// object.
    Ref<SceneObject> startPlaces;

    /// Starts a game as the host, after ending any other. Returns false if the port is taken, or while
    /// messages are being read, as in a handler of Joined: the host can play then, but nobody can join.
    bool Host();
    /// Starts to join the host at `address`, after ending any other game. Returns false if the address is
    /// invalid, or while messages are being read. Otherwise Joined or Left is raised later.
    bool Join();
    void Stop();
    void GiveUp();  ///< on a client: ends the game in the next frame, as if the host had refused it
    bool IsOpen() const { return IsHost() && links.Port() != 0; }  ///< whether clients can join
    bool IsHost() const { return stage == Stage::Hosting; }
    bool HasJoined() const { return stage == Stage::Joined; }
    Signal<> Joined;  ///< raised on a client when the host has admitted it
    /// Raised on a client when joining has failed or the game has ended. Stop() doesn't raise it.
    Signal<LinkEnd> Left;
    /// Calls a method once: now if this program is the host, otherwise after the next Host(). For components
    /// that spawn objects when they start, because the Session may start later.
    template <class T>
    void WhenHosting(T* who, void (T::*call)()) {
        if (IsHost()) return (who->*call)();
        waitingForHost.Add(who, call);
    }

    /// Shares an object with all clients. `copy` is the host's copy of `original`; the clients make their own
    /// copies. IsMadeToBeShared() tells what can be an original. The owner moves the object and may call its
    /// Commands; null means the host itself. A client refuses to own anything but its player. When the host
    /// destroys its copy, the copies of all clients are destroyed. Does nothing in single player.
    void Spawn(SceneObject& copy, const SceneObject& original, Client* owner = nullptr);

    /// Messages are records of registered types. They can be sent even before the client is admitted. Each
    /// type has one handler: a new handler replaces the old one, and Stop() removes all.
    template <class Message>
    void SendToHost(const Message& message) {
        if (IsClient()) PutMessage(outbox, TypeOf<Message>(), &message);
    }
    template <class Message>
    void SendTo(Client& client, const Message& message) {
        PutMessage(client.outbox, TypeOf<Message>(), &message);
    }
    template <class Message>
    void ListenToHost(std::function<void(const Message&)> handler) {
        ofHost[NumberOf<Message>()] = [handler](Client*, PacketReader& body) {
            return [handler, message = Read<Message>(body)] { handler(message); };
        };
    }
    template <class Message>
    void ListenToClients(std::function<void(Client&, const Message&)> handler) {
        ofClients[NumberOf<Message>()] = [handler](Client* from, PacketReader& body) {
            return [handler, from, message = Read<Message>(body)] { handler(*from, message); };
        };
    }

    bool HasRoom() const { return links.HasRoom(); }  ///< true if another client can be admitted
    void Admit(Client& client);                       ///< lets it join, or refuses it if there is no room
    void Refuse(Client& client);  ///< ends the link after all messages sent before have arrived
    const std::vector<std::unique_ptr<Client>>& Clients() const { return clients; }
    SceneObject* Player() const { return player; }  ///< the object of this program's player, or null
    Links::Traffic Total() const { return links.Total(); }

    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override { Stop(); }

protected:
    /// Called when a client is admitted, and for the host's own player when the game begins. Creates the
    /// player's object.
    virtual void OnJoin(Client& client);
    virtual void OnLeave(Client& /*client*/) {}  ///< called before the player's object is destroyed
    virtual void OnStop() {}  ///< called when the game has ended, on the host or on a client
    /// Reads a message from a client, or from the host if `from` is null. If a client's message can't be
    /// read, its link is closed, because more such messages would follow. Unreadable parts of the host's
    /// messages are skipped. Exceptions of handlers are only logged.
    void Take(Client* from, std::span<const std::byte> message);

private:
    friend class Networked;
    friend class Replicas;
    friend struct Replica;
    enum class Stage : uint8_t { Alone, Hosting, Joining, Joined };

    const SceneObject& NextStart();
    bool IsClient() const { return stage == Stage::Joining || stage == Stage::Joined; }
    void Begin(Stage value);
    Client& Add(Link* link);
    static void PutMessage(Outbox& to, const platform::Type& type, const void* message);
    template <class Message>
    static uint64_t NumberOf() {
        return NameNumber(TypeOf<Message>().FullName());
    }
    template <class Message>
    static Message Read(PacketReader& from) {
        Message message;
        TakeValue(from, TypeOf<Message>(), &message);
        return message;
    }
    /// Reads a message and returns a function that calls the handler with it. These are two steps, because
    /// Take() treats errors while reading differently from errors of the handler.
    using Handler = std::function<std::function<void()>(Client*, PacketReader&)>;
    using Handlers = std::unordered_map<uint64_t, Handler>;
    void TakeMessage(const Handlers& handlers, Client* from, PacketReader& body);
    void RunForClient(Client* from, const std::function<void()>& call);
    void TakeFromClient(Client& from, Part kind, PacketReader& part);
    void TakeFromHost(Part kind, PacketReader& part);
    void Open(Link& link);
    void End(Link& link, LinkEnd reason);

    Stage stage = Stage::Alone;
    Links links;
    Link* toHost = nullptr;
    Outbox outbox;  ///< on a client: messages to the host
    bool hasHostErred = false;
    Ref<SceneObject> player;
    std::vector<std::unique_ptr<Client>> clients;
    /// Clients that have left. They are kept until the next frame, because a handler may still use them.
    std::vector<std::unique_ptr<Client>> former;
    std::optional<LinkEnd> end;  ///< why the link to the host has ended; empty again when Left was raised
    Signal<> waitingForHost;     ///< handlers of WhenHosting(), called once
    int lastNumber = 0;
    size_t lastStart = 0;
    Handlers ofHost, ofClients;
    std::unique_ptr<Replicas> replicas;  ///< null in single player
    double nextSending = 0;              ///< when to send the next changes, in seconds of World's RealTime()

    static inline Client* caller = nullptr;  ///< see Networked::Caller()
};

}  // namespace platform
