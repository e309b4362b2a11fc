#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/network/Session.h"

namespace MasterServer {
struct AccountDataResponsePacket;
}

namespace Game {

/// Admits only players who are signed in at the master server and have asked it for this host's address.
/// A client sends the token that it got when signing in, and the host asks the master server whose token
/// it is.
class CustomNetAuthenticator : public Admission {
public:
    static void Describe(TypeBuilder<CustomNetAuthenticator>&) {}

    struct RequestMessage {
        static void Describe(TypeBuilder<RequestMessage>& type);
        std::string token, instanceName;
    };
    struct ResponseMessage {
        static void Describe(TypeBuilder<ResponseMessage>& type);
        uint8_t code = 0;  ///< 100: accepted, 200: rejected
    };

    static inline Static<std::string> local_token;  ///< the local player's token; empty: he isn't signed in
    static inline Static<std::string> local_instanceName;  ///< the world that the local player wants to join
    /// Name under which others can join the local player's island; empty: they can't.
    static inline Static<std::string> hosted_instanceName;
    static inline StaticEvent<const ResponseMessage&> OnResponseMessageAction;

    void OnBegin(Session& session) override;
    void OnConnected(Session& session) override;
    void OnClientConnected(Session& session, Client& client) override;
    void OnFrame() override;

private:
    /// A client that waits to be admitted.
    struct Guest {
        int number;
        double until;            ///< RealTime() at which the client is rejected, in seconds
        std::string token = {};  ///< empty until the client has sent it
    };
    void TakeRequest(Client& client, const RequestMessage& message);
    void TakeAccount(const MasterServer::AccountDataResponsePacket& account);
    void TakeResponse(const ResponseMessage& message);
    void Answer(int guest, int32_t account);  ///< rejects him if the account is 0 or no room is left

    WeakRef<Session> session;
    std::vector<Guest> guests;
    ScopedConnection accounts;
};

}  // namespace Game
