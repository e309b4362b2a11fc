#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/master/PacketProcessor.h"
#include "server/Accounts.h"

namespace MasterServer {

struct ServerSetup {
    uint16_t port = 25500;
    std::string connectionKey;  ///< 13 characters that every game of ours knows: no secret
    std::filesystem::path accounts;
    int32_t oldestVersion = 10;  ///< of a game that may sign in: "1.0" without its dots
    uint16_t gamePort = 7777;    ///< where hosts let others join
    size_t mostGuests = 500;     ///< signed in
};

/// Signs players in and tells them where others play. Needs a MainThread, and that nothing runs in its
/// background any more when it ends.
class Server {
public:
    explicit Server(const ServerSetup& setup);
    bool Start();  ///< false when the port is taken
    void Poll() { links.Poll(); }

private:
    /// Somebody with an open link.
    struct Guest {
        int number;              ///< tells whether he is still the same after a wait
        bool isWaiting = false;  ///< to be signed in
        int64_t account = 0;
        std::string username = {}, token = {};
        std::vector<InstanceInfo> instances = {};  ///< that he hosts
        int seeksHost = 0;                         ///< the guest whose address he asked for last
    };
    struct Request {
        int guest;
        AuthRequestPacket packet;
    };
    struct Outcome {
        AuthCode code;
        int64_t account = 0;
        std::string username = {};
    };

    void TakeRequest(platform::Link& link, const AuthRequestPacket& packet);
    std::optional<AuthCode> Judge(const AuthRequestPacket& packet) const;
    std::pair<platform::Link* const, Guest>* Find(int number);
    void CheckNext();
    Outcome Check(const AuthRequestPacket& packet);
    void Conclude(int guest, const std::optional<Outcome>& outcome);
    void Answer(platform::Link& link, AuthCode code, const std::string& token = "");
    void TakeInstances(platform::Link& link, const InstancesPacket& packet);
    void TellInstances(platform::Link& link);
    void TellConnection(platform::Link& link, const std::string& instance);
    void TellAccount(platform::Link& link, const std::string& token);
    bool IsOfOther(const Guest& guest, const std::string& instance) const;
    Guest* SignedIn(platform::Link& link);
    std::optional<Request> TakeNext();

    ServerSetup setup;
    Accounts accounts;
    PacketProcessor packets;
    std::map<platform::Link*, Guest> guests;
    int lastGuest = 0;
    /// By machine. One is checked at a time: each takes a core and 32 MB.
    std::map<std::string, std::deque<Request>> requests;
    std::string lastServed;  ///< the machine whose turn it was; the next one follows it
    bool isChecking = false;
    platform::Links links;  ///< goes first
};

}  // namespace MasterServer
