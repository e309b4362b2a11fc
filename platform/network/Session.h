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

/// Who takes part in a host's game, as the host knows him.
class Client {
public:
    const int number;         ///< 1, 2 … in the order of coming; 0 is the host's own player
    int32_t person;           ///< the same when he comes again, if the Admission knows him; else his number
    Ref<SceneObject> player;  ///< what he moves; goes with him
    int Latency() const { return link ? link->Latency() : 0; }  ///< ms, one way

private:
    friend class Session;
    friend class Networked;
    friend class Replicas;
    Client(int number, Link* link) : number(number), person(number), link(link) {}

    Link* link;        ///< none for the host's own player
    uint64_t bit = 0;  ///< his in Replica::seenBy, free again once he is gone; none until he is admitted
    bool isAdmitted = false, hasErred = false;
    Outbox outbox;
    SenderClock clock;  ///< by which his poses are told
};

/// Decides who may join, beside a Session. Without one everybody may.
class Admission : public Component {
public:
    virtual void OnBegin(Session& /*session*/) {}  ///< hosting or joining: the time to listen for messages
    /// A client has reached the host, and should tell with a message who he is.
    virtual void OnReached(Session& /*session*/) {}
    /// Somebody has reached this host, and waits to be admitted or refused.
    virtual void OnGuest(Session& /*session*/, Client& /*client*/) {}
};

/// Decides what each client sees, beside a Session. Without one everybody sees everything.
class Interest : public Component {
public:
    virtual bool Sees(const Client& client, const SceneObject& object) = 0;  ///< not asked of his own objects
};

/// A game that several programs share. One is the host: it has the truth of every object and a player of its
/// own. In single player that is all there is to it: nobody can join, no port is open, and nothing costs
/// anything. It must be the first object of its scene, and both sides must have loaded the same one.
class Session : public Component {
public:
    static void Describe(TypeBuilder<Session>& type);
    Session();
    ~Session() override;

    uint16_t port = 0;                       ///< where others join; 0: they can't
    int32_t mostClients = 15;                ///< beside the host's own player
    std::string address = "127.0.0.1:7777";  ///< of the host to join
    Ref<SceneObject> playerTemplate;         ///< for each player; none: they have none
    Ref<SceneObject> startPlaces;            ///< its children, for one player after the other; none: here

    /// Ends a game that was joined. False when others can't come in, for the port is taken: one may play all
    /// the same.
    bool Host();
    /// Ends one that was hosted. False when the address is none. All else is told by Joined and Left.
    bool Join();
    void Stop();
    void GiveUp();  ///< to join, with the next frame: as if the host had refused
    bool IsOpen() const { return IsHost() && links.Port() != 0; }  ///< others can come in
    bool IsHost() const { return stage == Stage::Hosting; }
    bool HasJoined() const { return stage == Stage::Joined; }
    Signal<> Joined;       ///< the host let this program in
    Signal<LinkEnd> Left;  ///< a game that was joined, or tried to, is over
    /// Calls a method once this program is the host: now, or as soon as Host() was called. For components
    /// that place something at their start, which may come before the session's.
    template <class T>
    void WhenHosting(T* who, void (T::*call)()) {
        if (IsHost()) return (who->*call)();
        waitingForHost.Add(who, call);
    }

    /// What the host puts into everybody's world: a copy of a template, or of an object of the scene. The
    /// owner moves it and gives it commands; none is the host's own player. When it is destroyed here, it is
    /// everywhere.
    void Spawn(SceneObject& copy, const SceneObject& original, Client* owner = nullptr);

    /// Messages are records with a registered name, and reach who is not admitted yet, too. Of each kind the
    /// last handler counts, until Stop().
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

    bool HasRoom() const { return links.HasRoom(); }  ///< for one more to be admitted
    void Admit(Client& client);
    void Refuse(Client& client);  ///< once he has heard what was sent before
    const std::vector<std::unique_ptr<Client>>& Clients() const { return clients; }
    SceneObject* Player() const { return player; }  ///< of this program
    Links::Traffic Total() const { return links.Total(); }

    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override { Stop(); }

protected:
    virtual void OnJoin(Client& client);         ///< he was let in: makes his player
    virtual void OnLeave(Client& /*client*/) {}  ///< his player is still there
    virtual void OnStop() {}                     ///< hosting or not
    /// Reads what a client sent or, without one, the host. What can't be read ends a client's link: he would
    /// send more of it. Of the host it is left out, and so is what fails here.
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
    /// Reads a message, and returns what is to be done with it.
    using Handler = std::function<std::function<void()>(Client*, PacketReader&)>;
    using Handlers = std::unordered_map<uint64_t, Handler>;
    void TakeMessage(const Handlers& handlers, Client* from, PacketReader& body);
    void DoAsked(Client* from, const std::function<void()>& deed);
    void TakeFromClient(Client& from, Part kind, PacketReader& part);
    void TakeFromHost(Part kind, PacketReader& part);
    void Open(Link& link);
    void End(Link& link, LinkEnd reason);

    Stage stage = Stage::Alone;
    Links links;
    Link* toHost = nullptr;
    Outbox outbox;  ///< to the host
    bool hasHostErred = false;
    Ref<SceneObject> player;
    std::vector<std::unique_ptr<Client>> clients;
    std::vector<std::unique_ptr<Client>> former;  ///< until the next frame: one may just be speaking
    std::optional<LinkEnd> end;                   ///< of the link to the host, not yet told
    Signal<> waitingForHost;                      ///< each handler is called once
    int lastNumber = 0;
    size_t lastStart = 0;
    Handlers ofHost, ofClients;
    std::unique_ptr<Replicas> replicas;  ///< none while nobody can join
    double nextSending = 0;

    static inline Client* asker = nullptr;
};

}  // namespace platform
