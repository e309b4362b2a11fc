#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/network/Session.h"

namespace MasterServer {
struct AccountDataResponsePacket;
}

namespace Game {

/// Lets into a hosted world only whom the master server has sent there. The guest shows the token that he got
/// at his sign-in, and the host asks the master server whose it is.
class CustomNetAuthenticator : public Admission {
public:
    static void Describe(TypeBuilder<CustomNetAuthenticator>&) {}

    struct RequestMessage {
        static void Describe(TypeBuilder<RequestMessage>& type);
        std::string token, instanceName;
    };
    struct ResponseMessage {
        static void Describe(TypeBuilder<ResponseMessage>& type);
        uint8_t code = 0;  ///< 100: accepted
    };

    static inline Static<std::string> local_token;         ///< of this program's player; empty: not signed in
    static inline Static<std::string> local_instanceName;  ///< where he wants to play, or does
    static inline Static<std::string> hosted_instanceName;  ///< that others may join here; empty: none
    static inline StaticEvent<const ResponseMessage&> OnResponseMessageAction;

    void OnBegin(Session& session) override;
    void OnReached(Session& session) override;
    void OnGuest(Session& session, Client& client) override;
    void OnFrame() override;

private:
    /// Somebody who waits for the answer.
    struct Guest {
        int number;
        double until;
        std::string token = {};  ///< none: he hasn't shown one
    };
    void TakeRequest(Client& client, const RequestMessage& message);
    void TakeAccount(const MasterServer::AccountDataResponsePacket& account);
    void TakeResponse(const ResponseMessage& message);
    void Answer(int guest, int32_t account);  ///< 0: he isn't welcome

    WeakRef<Session> session;
    std::vector<Guest> guests;
    ScopedConnection accounts;
};

}  // namespace Game
