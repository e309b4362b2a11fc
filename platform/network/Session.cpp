#include "platform/network/Session.h"

#include <algorithm>

#include "platform/core/EngineLog.h"
#include "platform/network/NetworkPose.h"
#include "platform/network/Replicas.h"
#include "platform/scene/World.h"

// How a client joins its host. Outbox.h lists the parts of their messages.
//
// 1. The client connects and sends a fingerprint of its scene and program. The host refuses a different one.
// 2. Client and host exchange the messages of the Admission, until the host calls Admit() or Refuse().
// 3. The host sends Admitted, then for each object that the client sees: Spawned (create it) and Filled (its
//    fields).
// 4. From then on, the host sends Changed, Gone (an object was destroyed), Call and Poses.
//    The client sends Call, and the Poses of its own objects.

namespace platform {
namespace {

constexpr double SendingInterval = 0.05;  // seconds
constexpr int MostPlaces = 63;  // clients have a bit each in Replica::seenBy; the last bit is the host's own
constexpr uint64_t OwnBit = uint64_t(1) << MostPlaces;

std::span<const std::byte> BytesOf(const uint64_t& number) { return std::as_bytes(std::span(&number, 1)); }

/// Sets Session::caller while a client's Command runs.
class Asking {
public:
    Asking(Client*& caller, Client& client) : caller(caller) { caller = &client; }
    ~Asking() { caller = nullptr; }

private:
    Client*& caller;
};

}  // namespace

Session::Session() = default;
Session::~Session() = default;

void Session::Describe(TypeBuilder<Session>& type) {
    type.Field<&Session::port>()
        .Field<&Session::mostClients>()
        .Field<&Session::address>()
        .Field<&Session::playerTemplate>()
        .Field<&Session::startPlaces>();
}

void Session::OnCreate() {
    links.Opened.Add(this, &Session::Open);
    links.Received.Add([this](Link& link, std::span<const std::byte> message, Delivery) {
        Take(static_cast<Client*>(link.user), message);
    });
    links.Ended.Add(this, &Session::End);
    if (port == 0) return;
    replicas = std::make_unique<Replicas>(*this);
    replicas->AddScene();
}

// Hosting, joining and stopping a game

void Session::Begin(Stage value) {
    stage = value;
    nextSending = 0;
    if (auto admission = Find<Admission>()) admission->OnBegin(*this);
}

bool Session::Host() {
    Stop();
    auto isOpen = port == 0;
    if (replicas) {
        auto places = static_cast<size_t>(std::clamp(mostClients, 1, MostPlaces));
        isOpen = links.Listen(port, places);
        auto own = replicas->Fingerprint();
        links.Accept = [own](Link&, std::span<const std::byte> request) {
            return std::ranges::equal(request, BytesOf(own));
        };
    }
    Begin(Stage::Hosting);
    OnJoin(Add(nullptr));
    if (!isOpen) EngineLog::Warning("Nobody can join: port " + std::to_string(port) + " is taken.", this);
    waitingForHost.RaiseLogged("Error when a shared game began: ");
    waitingForHost.Clear();
    return isOpen;
}

bool Session::Join() {
    Stop();
    if (!replicas) {
        replicas = std::make_unique<Replicas>(*this);
        replicas->AddScene();
    }
    auto own = replicas->Fingerprint();
    toHost = links.Connect(address, BytesOf(own));
    if (toHost) Begin(Stage::Joining);
    return toHost != nullptr;
}

void Session::Stop() {
    if (stage == Stage::Alone) return;
    links.Close();
    toHost = nullptr;
    if (replicas) replicas->DestroySpawned();
    for (auto& client : clients) {
        if (client->player) client->player->Destroy();
    }
    std::ranges::move(clients, std::back_inserter(former));
    clients.clear();
    ofHost.clear(), ofClients.clear();
    outbox = {};
    hasHostErred = false;
    end.reset();
    stage = Stage::Alone;
    OnStop();
}

void Session::GiveUp() {
    if (IsClient()) end = LinkEnd::Refused;
}

// Clients that join and leave, and their objects

Client& Session::Add(Link* link) {
    auto& client = *clients.emplace_back(new Client(link ? ++lastNumber : 0, link));
    if (link) link->user = &client;
    client.isAdmitted = !link;
    client.bit = link ? 0 : OwnBit;
    return client;
}

void Session::Admit(Client& client) {
    if (client.isAdmitted) return;
    if (!HasRoom()) return Refuse(client);
    client.link->Keep();
    client.isAdmitted = true;
    uint64_t taken = 0;
    for (auto& each : clients) taken |= each->bit;
    client.bit = ~taken & (taken + 1);  // the lowest free bit
    PutPart(client.outbox.parts, Part::Admitted, [&](PacketWriter& to) { to.Put(client.number); });
    replicas->SendDestroyed(client);
    OnJoin(client);
}

void Session::Refuse(Client& client) {
    client.outbox.SendTo(*client.link);
    client.link->Refuse();
}

const SceneObject& Session::NextStart() {
    auto places = startPlaces ? startPlaces->Children() : std::span<SceneObject* const>();
    return places.empty() ? Owner() : *places[lastStart++ % places.size()];
}

void Session::OnJoin(Client& client) {
    if (!playerTemplate) return;
    auto copy = World().Copy(*playerTemplate);
    auto& start = NextStart();
    copy->SetPosition(start.Position());
    copy->SetRotation(start.Rotation());
    client.player = copy;
    if (!client.link) player = copy;
    Spawn(*copy, *playerTemplate, client.link ? &client : nullptr);
    copy->SetActive(true);
}

void Session::Spawn(SceneObject& copy, const SceneObject& original, Client* owner) {
    if (!replicas) return;
    if (!IsHost()) throw NotSupportedError("Only the host may spawn objects.");
    replicas->Add(copy, NameOfOriginal(original), owner && owner->link ? owner : nullptr);
}

void Session::Open(Link& link) {
    auto admission = Find<Admission>();
    if (IsHost()) {
        auto& client = Add(&link);
        if (admission) {
            admission->OnClientConnected(*this, client);
        } else {
            Admit(client);
        }
    } else if (admission) {
        admission->OnConnected(*this);
    }
}

void Session::End(Link& link, LinkEnd reason) {
    if (IsClient() && !end) end = reason;
    // Only a host has clients to remove. A host may also have stopped already: several links can end at the
    // same time, and a handler for an earlier one may have called Stop().
    if (!IsHost()) return;
    auto client = static_cast<Client*>(link.user);
    if (client->isAdmitted) RunLogged([&] { OnLeave(*client); }, "Error after a client left: ");
    auto place = std::ranges::find(clients, client, &std::unique_ptr<Client>::get);
    if (place == clients.end()) return;  // OnLeave() has stopped the game
    replicas->Forget(*client);
    former.push_back(std::move(*place));
    clients.erase(place);
}

// Receiving and sending in each frame

void Session::OnFrame() {
    if (!links.IsOpen()) return;
    former.clear();
    links.Poll();
    if (auto reason = end) {
        Stop();
        return Left.RaiseLogged("Error after the end of a shared game: ", *reason);
    }
    replicas->ShowPoses(World().Time().RealTime());
}

void Session::OnLateFrame() {
    if (!links.IsOpen()) return;
    auto now = World().Time().RealTime();
    if (now < nextSending) return;
    nextSending = std::max(nextSending + SendingInterval, now);
    if (IsHost()) replicas->SendChanges();
    if (IsHost() || HasJoined()) replicas->SendPoses(now);
    if (toHost) outbox.SendTo(*toHost);
    for (auto& client : clients) {
        if (client->link) client->outbox.SendTo(*client->link);
    }
    links.Flush();
}

// Writing and reading messages

void Session::PutMessage(Outbox& to, const platform::Type& type, const void* message) {
    PutPart(to.parts, Part::Message, [&](PacketWriter& part) {
        part.Put(NameNumber(type.FullName()));
        PutValue(part, type, message);
    });
}

/// Runs a message's handler or a remote call. Only the first error of each sender is logged, because a faulty
/// program would cause many.
void Session::RunForClient(Client* from, const std::function<void()>& call) {
    try {
        call();
    } catch (...) {
        if (!std::exchange(from ? from->hasErred : hasHostErred, true))
            EngineLog::CaughtError("Error while doing what another program asked: ", this);
    }
}

void Session::TakeMessage(const Handlers& handlers, Client* from, PacketReader& body) {
    auto found = handlers.find(body.Take<uint64_t>());
    if (found != handlers.end()) RunForClient(from, found->second(from, body));
}

void Session::Take(Client* from, std::span<const std::byte> message) {
    PacketReader parts(message);
    while (!parts.IsAtEnd() && links.IsOpen()) {
        try {
            auto kind = parts.Take<Part>();
            PacketReader part(parts.Take(parts.Take<uint32_t>()));
            if (from) {
                TakeFromClient(*from, kind, part);
            } else {
                TakeFromHost(kind, part);
            }
        } catch (const std::exception&) {
            if (from || !std::exchange(hasHostErred, true))
                EngineLog::CaughtError("Error in what another program sent: ", this);
            if (from) return from->link->Close();
        }
    }
}

void Session::TakeFromClient(Client& from, Part kind, PacketReader& part) {
    if (kind == Part::Message) {
        TakeMessage(ofClients, &from, part);
    } else if (kind == Part::Call && from.isAdmitted) {
        Asking asking(caller, from);
        replicas->TakeCall(&from, part);
    } else if ((kind == Part::Poses || kind == Part::Rest) && from.isAdmitted) {
        replicas->TakePoses(&from, part, kind == Part::Rest, World().Time().RealTime());
    } else if (kind != Part::Call && kind != Part::Poses && kind != Part::Rest) {
        throw FormatError("No client sends this.");
    }
}

void Session::TakeFromHost(Part kind, PacketReader& part) {
    switch (kind) {
        case Part::Message:
            return TakeMessage(ofHost, nullptr, part);
        case Part::Admitted:
            stage = Stage::Joined;
            return Joined.RaiseLogged("Error after joining a shared game: ");
        case Part::Spawned:
            return replicas->TakeSpawned(part);
        case Part::Filled:
            return replicas->TakeFilled(part);
        case Part::Gone:
            return replicas->TakeDestroyed(part);
        case Part::Changed:
            return replicas->TakeChanged(part);
        case Part::Call:
            return replicas->TakeCall(nullptr, part);
        case Part::Poses:
        case Part::Rest:
            return replicas->TakePoses(nullptr, part, kind == Part::Rest, World().Time().RealTime());
    }
}

void RegisterSession(TypeRegistry& types) {
    AddComponent<Networked>(types, "Platform.Networked");
    AddComponent<NetworkPose, Networked>(types, "Platform.NetworkPose");
    AddComponent<Session>(types, "Platform.Session");
}

}  // namespace platform
