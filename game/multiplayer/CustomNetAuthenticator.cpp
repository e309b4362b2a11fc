#include "game/multiplayer/CustomNetAuthenticator.h"

#include <algorithm>

#include "game/multiplayer/Instance.h"
#include "game/multiplayer/MSClient.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"
#include "sdk/log/Log.h"

namespace Game {
namespace {

constexpr uint8_t Accepted = 100, Rejected = 200;
constexpr int32_t Nobody = 0;    // the account that the master server reports for an unknown token
constexpr double Patience = 10;  // seconds; a client that isn't admitted by then is rejected

bool IsHostedHere(const std::string& instance) {
    return !instance.empty() && (instance == *CustomNetAuthenticator::hosted_instanceName ||
                                 Instance::instances->contains(instance));
}

}  // namespace

void CustomNetAuthenticator::RequestMessage::Describe(TypeBuilder<RequestMessage>& type) {
    type.Field<&RequestMessage::token>().Field<&RequestMessage::instanceName>();
}
void CustomNetAuthenticator::ResponseMessage::Describe(TypeBuilder<ResponseMessage>& type) {
    type.Field<&ResponseMessage::code>();
}

void CustomNetAuthenticator::OnBegin(Session& begun) {
    session = &begun;
    guests.clear();
    accounts = MasterServer::MSClient::OnAccountData.Add(this, &CustomNetAuthenticator::TakeAccount);
    begun.ListenToClients<RequestMessage>(
        [this](Client& client, const RequestMessage& message) { TakeRequest(client, message); });
    begun.ListenToHost<ResponseMessage>([this](const ResponseMessage& message) { TakeResponse(message); });
}

// The following functions run on the client that wants to join.

void CustomNetAuthenticator::OnConnected(Session& reached) {
    reached.SendToHost(RequestMessage{*local_token, *local_instanceName});
}

void CustomNetAuthenticator::TakeResponse(const ResponseMessage& message) {
    Veltrane::Log::InfoFormat("CustomNetAuthenticator->OnResponseMessage->msg.code: {0}", message.code);
    OnResponseMessageAction.Raise(message);
    if (message.code != Accepted && session) session->GiveUp();
}

// The following functions run on the host.

void CustomNetAuthenticator::OnClientConnected(Session&, Client& client) {
    guests.push_back({client.number, World().Time().RealTime() + Patience});
}

void CustomNetAuthenticator::TakeRequest(Client& client, const RequestMessage& message) {
    auto guest = std::ranges::find(guests, client.number, &Guest::number);
    if (guest == guests.end() || !guest->token.empty()) return;
    auto canBeAsked = *MasterServer::MSClient::isAuthenticated && !message.token.empty();
    if (!canBeAsked || !IsHostedHere(message.instanceName)) return Answer(client.number, Nobody);
    guest->token = message.token;
    MasterServer::MSClient::SendPacket(MasterServer::AccountDataRequestPacket{message.token});
}

void CustomNetAuthenticator::TakeAccount(const MasterServer::AccountDataResponsePacket& account) {
    auto guest = std::ranges::find(guests, account.Token, &Guest::token);
    if (guest != guests.end() && !account.Token.empty()) Answer(guest->number, account.Id);
}

void CustomNetAuthenticator::Answer(int number, int32_t account) {
    std::erase_if(guests, [&](auto& guest) { return guest.number == number; });
    if (!session) return;
    auto& clients = session->Clients();
    auto client = std::ranges::find_if(clients, [&](auto& each) { return each->number == number; });
    if (client == clients.end()) return;  // the client has left
    auto isWelcome = account != Nobody && session->HasRoom();
    session->SendTo(**client, ResponseMessage{isWelcome ? Accepted : Rejected});
    if (isWelcome) {
        (*client)->account = account;
        session->Admit(**client);
    } else {
        session->Refuse(**client);
    }
}

void CustomNetAuthenticator::OnFrame() {
    if (guests.empty() || World().Time().RealTime() < guests.front().until) return;
    Answer(guests.front().number, Nobody);
}

void RegisterCustomNetAuthenticator(TypeRegistry& types) {
    types.Add<CustomNetAuthenticator::RequestMessage>("CustomNetAuthenticator.RequestMessage");
    types.Add<CustomNetAuthenticator::ResponseMessage>("CustomNetAuthenticator.ResponseMessage");
    AddComponent<CustomNetAuthenticator>(types, "Game.CustomNetAuthenticator");
}

}  // namespace Game
