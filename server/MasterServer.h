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
    std::string connectionKey;       ///< must be the same in the game; it is no secret
    std::filesystem::path accounts;  ///< SQLite file, created if it is missing
    int32_t oldestVersion = 10;      ///< oldest game that can sign in; 10 means "1.0"
    uint16_t gamePort = 7777;        ///< the port that the hosts of islands use
    size_t mostGuests = 500;         ///< number of players that can be signed in at the same time
};

/// Signs players in, and tells them which islands they can visit and where. Create a MainThread
/// before the server, and call its WaitForBackground() before you destroy the server.
class Server {
public:
    explicit Server(const ServerSetup& setup);
    bool Start();  ///< returns false if the port is taken
    void Poll() { links.Poll(); }

private:
    /// A game that is connected. Its player isn't always signed in.
    struct Guest {
        int number;              ///< identifies the guest; not used again after he has left
        bool isWaiting = false;  ///< whether his request to sign in is being checked
        int64_t account = 0;     ///< 0 until he is signed in
        std::string username = {}, token = {};
        std::vector<InstanceInfo> instances = {};  ///< instances that the guest hosts
        /// Number of the host whose address this guest got last, or 0. Only that host can look up this
        /// guest's account by the token.
        int seeksHost = 0;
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
    /// Requests to sign in that wait to be checked, by IP address. Only one is checked at a time, because
    /// this takes a whole core and 32 MB of memory.
    std::map<std::string, std::deque<Request>> requests;
    std::string lastServed;  ///< IP address of the last request that was checked
    bool isChecking = false;
    platform::Links links;  ///< destroyed first, because its handlers use the other fields
};

}  // namespace MasterServer
