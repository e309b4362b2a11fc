#include "server/MasterServer.h"

#include <algorithm>

#include "game/base/JSON.h"
#include "game/master/Tools.h"
#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "platform/core/Text.h"

// How a player signs in:
//
//  1. The game connects with the connection key, and sends an AuthRequestPacket.
//  2. Judge() refuses requests with an invalid form.
//  3. Check() hashes the password, and finds or creates the account. It runs in the background.
//  4. The server sends an AuthResponsePacket, with a token after a success. After a failure, the game closes
//     the link.
//
// The log contains only the numbers of accounts, never addresses, tokens or hashes of passwords.

namespace MasterServer {
namespace {

using namespace platform;
using Game::JSON;

constexpr size_t KnocksPerMachine = 10;  // limit of connections from one IP address that aren't signed in yet
constexpr size_t MostInstances = 32;
constexpr size_t LongestName = 96;      // bytes, for 24 letters of up to 4 bytes each
constexpr size_t LongestList = 32'767;  // UTF-16 code units; a packet can't contain a longer text
constexpr int MostPlayers = 16;

bool IsHash(const std::string& text) {
    return text.size() == 40 && text.find_first_not_of("0123456789ABCDEF") == std::string::npos;
}

}  // namespace

Server::Server(const ServerSetup& setup) : setup(setup), accounts(setup.accounts) {
    RegisterPackets();
    links.Accept = [key = setup.connectionKey](Link&, std::span<const std::byte> request) {
        return PacketReader(request).TakeText() == key;
    };
    links.Opened.Add([this](Link& link) { guests.emplace(&link, Guest{++lastGuest}); });
    links.Ended.Add([this](Link& link, LinkEnd) { guests.erase(&link); });
    links.Received.Add([this](Link& link, std::span<const std::byte> message, Delivery delivery) {
        try {
            packets.Read(link, message, delivery);
        } catch (const FormatError&) {
            // The program at the other end is faulty or hostile, so its next packets would be invalid, too.
            link.Close();
            throw;
        }
    });
    packets.Subscribe<AuthRequestPacket>([this](Link& link, auto& packet) { TakeRequest(link, packet); });
    packets.Subscribe<InstancesPacket>([this](Link& link, auto& packet) { TakeInstances(link, packet); });
    packets.Subscribe<GetInstancesPacket>([this](Link& link, auto&) { TellInstances(link); });
    packets.Subscribe<GetConnectionInfoPacket>(
        [this](Link& link, auto& packet) { TellConnection(link, packet.InstanceUniqueName); });
    packets.Subscribe<AccountDataRequestPacket>(
        [this](Link& link, auto& packet) { TellAccount(link, packet.Token); });
}

bool Server::Start() { return links.Listen(setup.port, setup.mostGuests, KnocksPerMachine); }

// Signing in

/// Returns the reason for refusing the request at once, or nothing if its form is valid.
std::optional<AuthCode> Server::Judge(const AuthRequestPacket& packet) const {
    if (packet.ClientVersion < setup.oldestVersion) return AuthCode::OutdatedVersion;
    if (!IsHash(packet.EncryptedPassword)) return AuthCode::BadPassword;
    if (packet.Type != AuthRequestType::AccountCreation) return std::nullopt;
    if (!Tools::IsValidEmail(packet.Email)) return AuthCode::BadEmail;
    if (!Tools::IsValidUsername(packet.Username)) return AuthCode::BadUsername;
    return std::nullopt;
}

void Server::TakeRequest(Link& link, const AuthRequestPacket& packet) {
    auto& guest = guests.at(&link);
    if (guest.account != 0 || std::exchange(guest.isWaiting, true)) return;
    if (auto refusal = Judge(packet)) return Conclude(guest.number, Outcome{*refusal});
    requests[link.Machine()].push_back({guest.number, packet});
    if (!isChecking) CheckNext();
}

/// Finds a guest by his Guest::number. Returns null if he has left.
std::pair<Link* const, Server::Guest>* Server::Find(int number) {
    auto place = std::ranges::find_if(guests, [&](auto& each) { return each.second.number == number; });
    return place == guests.end() ? nullptr : &*place;
}

/// Takes the next request from the queue, from each IP address in turn. So many requests from one address
/// don't delay the others.
std::optional<Server::Request> Server::TakeNext() {
    while (!requests.empty()) {
        auto next = requests.upper_bound(lastServed);
        if (next == requests.end()) next = requests.begin();
        lastServed = next->first;
        auto& waiting = next->second;
        // Skip all requests of guests who have left, not only one per call. Otherwise somebody could fill the
        // memory with requests by connecting and leaving again and again.
        while (!waiting.empty() && !Find(waiting.front().guest)) waiting.pop_front();
        std::optional<Request> request;
        if (!waiting.empty()) {
            request = std::move(waiting.front());
            waiting.pop_front();
        }
        if (waiting.empty()) requests.erase(next);
        if (request) return request;
    }
    return std::nullopt;
}

void Server::CheckNext() {
    auto next = TakeNext();
    isChecking = next.has_value();
    if (!next) return;
    MainThread::Current().RunInBackground([this, request = *next] {
        std::optional<Outcome> outcome;
        RunLogged([&] { outcome = Check(request.packet); }, "Error while somebody signed in: ");
        MainThread::Current().Post([this, guest = request.guest, outcome] {
            CheckNext();
            Conclude(guest, outcome);
        });
    });
}

/// Finds or creates the account. Runs in the background, because the hash takes a quarter of a second,
/// and the disk may be slow.
Server::Outcome Server::Check(const AuthRequestPacket& packet) {
    auto& password = packet.EncryptedPassword;
    if (packet.Type == AuthRequestType::AccountCreation) {
        auto account = accounts.Create(packet.Username, packet.Email, PasswordHash::Make(password));
        return account ? Outcome{AuthCode::Created, *account, packet.Username} : Outcome{AuthCode::NameTaken};
    }
    auto known = accounts.Find(packet.Email);
    // A password is checked even for an unknown e-mail address. Otherwise the quick answer would show that
    // it has no account.
    auto isRight = known.value_or(Account{}).password.Fits(password) && known;
    return isRight ? Outcome{AuthCode::SignedIn, known->id, known->username}
                   : Outcome{AuthCode::WrongCredentials};
}

/// Answers a request to sign in. Closes the link instead if `outcome` is empty, because the check has failed
/// with an error, or if the server is full.
void Server::Conclude(int number, const std::optional<Outcome>& outcome) {
    auto place = Find(number);
    if (!place) return;
    auto& [link, guest] = *place;
    guest.isWaiting = false;
    if (!outcome || (outcome->account != 0 && !links.HasRoom())) return link->Close();
    if (outcome->account == 0) return Answer(*link, outcome->code);
    auto isInUse =
        std::ranges::any_of(guests, [&](auto& each) { return each.second.account == outcome->account; });
    if (isInUse) return Answer(*link, AuthCode::InUse);
    guest.account = outcome->account;
    guest.username = outcome->username;
    guest.token = Tools::GetToken();
    link->Keep();
    EngineLog::Info("Account " + std::to_string(guest.account) + " signed in.");
    Answer(*link, outcome->code, guest.token);
}

void Server::Answer(Link& link, AuthCode code, const std::string& token) {
    SendPacket(link, AuthResponsePacket{static_cast<uint8_t>(code), token});
}

// The list of islands that players host, and how to reach them

Server::Guest* Server::SignedIn(Link& link) {
    auto& guest = guests.at(&link);
    return guest.account != 0 ? &guest : nullptr;
}

/// True if another guest already hosts an instance with this name. Then `guest` may not use the name, because
/// players who want to visit the other host would be sent to him, and he would get their tokens.
bool Server::IsOfOther(const Guest& guest, const std::string& instance) const {
    return std::ranges::any_of(guests, [&](auto& each) {
        auto& other = each.second;
        return &other != &guest && std::ranges::find(other.instances, instance, &InstanceInfo::uniqueName) !=
                                       other.instances.end();
    });
}

void Server::TakeInstances(Link& link, const InstancesPacket& packet) {
    auto guest = SignedIn(link);
    if (!guest) return;
    auto told = JSON::FromJson<InstanceInfo>(packet.JSON);
    auto isTooLong = [](auto& each) { return each.uniqueName.size() > LongestName; };
    if (told.size() > MostInstances || std::ranges::any_of(told, isTooLong))
        throw FormatError("More instances than anybody hosts, or a longer name.");
    std::erase_if(told, [&](auto& each) { return IsOfOther(*guest, each.uniqueName); });
    guest->instances = std::move(told);
}

void Server::TellInstances(Link& link) {
    if (!SignedIn(link)) return;
    std::vector<InstanceInfo> all;
    // Take the first instance of each host, then the second ones, and so on. So each host keeps some when the
    // list is too long and its end is cut off.
    for (size_t i = 0; i < MostInstances; ++i) {
        for (auto& [host, guest] : guests) {
            if (i < guest.instances.size()) all.push_back(guest.instances[i]);
        }
    }
    auto list = JSON::ToJson(all);
    for (size_t length; (length = ToUtf16(list).size()) > LongestList; list = JSON::ToJson(all))
        all.resize(all.size() * LongestList / length);  // keep as many instances as fit
    SendPacket(link, InstancesPacket{list});
}

void Server::TellConnection(Link& link, const std::string& name) {
    auto asking = SignedIn(link);
    if (!asking) return;
    std::string address;
    asking->seeksHost = 0;
    for (auto& [host, guest] : guests) {
        auto found = std::ranges::find(guest.instances, name, &InstanceInfo::uniqueName);
        if (found == guest.instances.end()) continue;
        address = "full";
        if (found->numberOfPlayers >= MostPlayers) break;
        address = host->Machine() + ':' + std::to_string(setup.gamePort);
        asking->seeksHost = guest.number;
        break;
    }
    SendPacket(link, ConnectionInfoPacket{address});
}

void Server::TellAccount(Link& link, const std::string& token) {
    auto host = SignedIn(link);
    if (!host) return;
    AccountDataResponsePacket answer;
    answer.Token = token;
    for (auto& [other, guest] : guests) {
        if (guest.account == 0 || guest.token != token || guest.seeksHost != host->number) continue;
        answer.Id = static_cast<int32_t>(guest.account);
        answer.Username = guest.username;
    }
    SendPacket(link, answer);
}

}  // namespace MasterServer
