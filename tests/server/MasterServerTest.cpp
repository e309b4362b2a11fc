#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sqlite3.h>

#include "game/base/JSON.h"
#include "game/master/Tools.h"
#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "server/MasterServer.h"
#include "tests/support/TestFolder.h"
#include "tests/support/network/SimulatedNetwork.h"

using namespace platform;
using namespace std::chrono_literals;
using testing::ElementsAre;

namespace MasterServer {
namespace {

/// The game's side of the link, for signing in.
class Game {
public:
    Game() {
        links.Received.Add([this](Link& from, std::span<const std::byte> bytes, Delivery delivery) {
            packets.Read(from, bytes, delivery);
        });
        links.Ended.Add(
            [this](Link&, LinkEnd end) { codes.push_back(-static_cast<int>(end) - 1), link = nullptr; });
        packets.Subscribe<AuthResponsePacket>(
            [this](Link&, auto& packet) { codes.push_back(packet.Code), token = packet.Token; });
        packets.Subscribe<InstancesPacket>([this](Link&, auto& packet) { instances = packet.JSON; });
        packets.Subscribe<AccountDataResponsePacket>([this](Link&, auto& packet) { account = packet; });
        packets.Subscribe<ConnectionInfoPacket>([this](Link&, auto& packet) { address = packet.Address; });
    }
    void Connect(std::string_view key = "veltrane-town") {
        PacketWriter request;
        request.Put(key);
        link = links.Connect("127.0.0.1:25500", request.Bytes());
    }

    Links links;
    PacketProcessor packets;
    Link* link = nullptr;
    std::vector<int> codes;
    std::string token, instances, address;
    AccountDataResponsePacket account;
};

class MasterServerTest : public testing::Test {
protected:
    MasterServerTest() { EXPECT_TRUE(server.Start()); }
    /// A check of a password may still run. It uses the server, which is destroyed next.
    ~MasterServerTest() override { mainThread.WaitForBackground(); }
    void Advance(Ticks length = 500ms) {
        for (; length > Ticks(0); length -= 20ms) {
            time.Advance(20ms);
            server.Poll();
            for (auto game : {&anna, &ben}) game->links.Poll();
            for (auto game : others) game->links.Poll();
            mainThread.WaitForBackground();
            mainThread.Run();
        }
    }
    AuthRequestPacket Request(AuthRequestType type, std::string name, std::string password) {
        return {10, type, name, name + "@mail.com", Tools::PBKDF2Hash(password)};
    }
    int Ask(Game& game, const AuthRequestPacket& request) {
        if (!game.link) game.Connect(), Advance();
        SendPacket(*game.link, request);
        Advance();
        return game.codes.empty() ? 0 : game.codes.back();
    }

    TestFolder folder;
    ManualTime time;
    SimulatedNetwork network{time};
    MainThread mainThread{time};
    ServerSetup setup{.connectionKey = "veltrane-town", .accounts = folder / "accounts"};
    Server server{setup};
    Game anna, ben;
    std::vector<Game*> others;
};

constexpr auto New = AuthRequestType::AccountCreation, Known = AuthRequestType::Authorization;

std::string ListOf(const std::string& name, int players = 3) {
    return R"({"Items":[{"uniqueName":")" + name + R"(","numberOfPlayers":)" + std::to_string(players) +
           R"(,"ping":20}]})";
}

TEST_F(MasterServerTest, SignsInWhoHasAnAccountAndKnowsItsPassword) {
    LogCapture log;
    EXPECT_EQ(Ask(anna, Request(New, "anna", "secret1")), 101);
    EXPECT_EQ(anna.token.size(), 32u);
    EXPECT_EQ(Ask(ben, Request(Known, "anna", "secret1")), 205);
    EXPECT_EQ(Ask(ben, Request(New, "anna", "secret2")), 207);
    EXPECT_EQ(Ask(ben, Request(Known, "anna", "secret2")), 203);
    EXPECT_EQ(Ask(ben, Request(Known, "nobody", "secret2")), 203);
    anna.links.Close();
    Advance();
    EXPECT_EQ(Ask(ben, Request(Known, "anna", "secret1")), 100);
    EXPECT_NE(ben.token, anna.token);

    std::string stored;  // contents of the database and of its log file
    for (auto& entry : std::filesystem::directory_iterator(folder / "")) {
        std::ifstream file(entry.path(), std::ios::binary);
        stored.append(std::istreambuf_iterator<char>(file), {});
    }
    EXPECT_NE(stored.find("anna@mail.com"), std::string::npos);
    for (auto& secret : {std::string("secret1"), Tools::PBKDF2Hash("secret1"), anna.token, ben.token}) {
        EXPECT_EQ(stored.find(secret), std::string::npos);
        for (auto& entry : log.Entries()) EXPECT_EQ(entry.text.find(secret), std::string::npos);
    }
}

TEST_F(MasterServerTest, RefusesWhatCantBeRight) {
    auto good = Request(New, "anna", "secret1");
    auto with = [&](auto change) {
        auto request = good;
        change(request);
        return Ask(anna, request);
    };
    EXPECT_EQ(with([](auto& request) { request.ClientVersion = 9; }), 202);
    EXPECT_EQ(with([](auto& request) { request.Email = "anna"; }), 212);
    EXPECT_EQ(with([](auto& request) { request.EncryptedPassword = "secret1"; }), 213);
    EXPECT_EQ(with([](auto& request) { request.Username = "a"; }), 214);
    ben.Connect("another key");
    Advance();
    EXPECT_THAT(ben.codes, ElementsAre(-1 - static_cast<int>(LinkEnd::Refused)));
}

TEST_F(MasterServerTest, GoesOnAfterTroubleWithTheDisk) {
    sqlite3* other = nullptr;
    sqlite3_open((folder / "accounts").c_str(), &other);
    ASSERT_EQ(sqlite3_exec(other, "DROP TABLE accounts", nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(other);
    for (auto type : {New, Known}) {
        EXPECT_EQ(Ask(anna, Request(type, "anna", "secret1")), -1 - static_cast<int>(LinkEnd::Closed));
    }
    Accounts anew(folder / "accounts");
    EXPECT_EQ(Ask(ben, Request(New, "benjamin", "secret1")), 101);
}

TEST_F(MasterServerTest, ForgetsRequestsOfWhoDoesNotWait) {
    Game carla;
    anna.Connect(), ben.Connect(), carla.Connect();
    others.push_back(&carla);
    Advance();
    for (auto name : {"anna", "hasty"}) SendPacket(*anna.link, Request(New, name, "secret1"));
    SendPacket(*ben.link, Request(New, "benjamin", "secret1"));
    SendPacket(*carla.link, Request(New, "carla", "secret1"));
    for (auto game : {&anna, &ben, &carla}) game->links.Poll();
    server.Poll();  // one request is checked while the others wait
    ben.links.Close(), carla.links.Close();
    ben.link = nullptr;
    server.Poll();
    Advance();
    EXPECT_THAT(anna.codes, ElementsAre(101));
    for (auto name : {"hasty", "benjamin", "carla"}) {
        EXPECT_EQ(Ask(ben, Request(Known, name, "secret1")), 203) << name;
    }
    others.clear();
}

TEST_F(MasterServerTest, TellsWhereOthersPlay) {
    auto list = ListOf("Harbour");
    Ask(anna, Request(New, "anna", "secret1"));
    SendPacket(*anna.link, InstancesPacket{list});
    Ask(ben, Request(New, "benjamin", "secret1"));
    SendPacket(*ben.link, GetInstancesPacket());
    SendPacket(*ben.link, GetConnectionInfoPacket{"Harbour"});
    Advance();
    EXPECT_EQ(ben.instances, list);
    EXPECT_EQ(ben.address, "127.0.0.1:7777");
    SendPacket(*anna.link, InstancesPacket{ListOf("Harbour", 16)});
    Advance();
    SendPacket(*ben.link, GetConnectionInfoPacket{"Harbour"});
    Advance();
    EXPECT_EQ(ben.address, "full");
    anna.links.Close();
    Advance();
    SendPacket(*ben.link, GetConnectionInfoPacket{"Harbour"});
    Advance();
    EXPECT_EQ(ben.address, "");
}

TEST_F(MasterServerTest, TellsAHostOnlyOfGuestsThatItSentThere) {
    Ask(anna, Request(New, "anna", "secret1"));
    Ask(ben, Request(New, "benjamin", "secret1"));
    SendPacket(*anna.link, InstancesPacket{ListOf("Harbour")});
    Advance();
    SendPacket(*ben.link, InstancesPacket{ListOf("Harbour")});  // ignored: the name belongs to anna
    Advance();
    auto ask = [&] {
        SendPacket(*anna.link, AccountDataRequestPacket{ben.token});
        Advance();
        return anna.account.Id;
    };
    EXPECT_EQ(ask(), 0);
    SendPacket(*ben.link, GetConnectionInfoPacket{"Harbour"});
    Advance();
    EXPECT_EQ(ask(), 2);
    EXPECT_EQ(anna.account.Username, "benjamin");
    SendPacket(*ben.link, GetConnectionInfoPacket{"Elsewhere"});
    Advance();
    EXPECT_EQ(ask(), 0);
}

TEST_F(MasterServerTest, EndsTheLinkOfWhoAsksForMuchAtOnce) {
    Ask(anna, Request(New, "anna", "secret1"));
    auto answers = 0;
    anna.packets.Subscribe<InstancesPacket>([&](Link&, auto&) { ++answers; });
    PacketWriter message;
    message.Put(Marker);
    for (int i = 0; i < 10'000; ++i) message.Put(NameNumber("MasterServer.GetInstancesPacket"));
    anna.link->Send(message.Bytes());
    Advance(2s);
    EXPECT_LE(answers, 10);
    EXPECT_EQ(anna.codes.back(), -1 - static_cast<int>(LinkEnd::Closed));
}

TEST_F(MasterServerTest, EndsTheLinkOfWhoCantBeRead) {
    Ask(anna, Request(New, "anna", "secret1"));
    PacketWriter message;
    message.Put(Marker);
    message.Put(NameNumber("Nonsense"));
    anna.link->Send(message.Bytes());
    Advance();
    EXPECT_EQ(anna.codes.back(), -1 - static_cast<int>(LinkEnd::Closed));
    // These would crowd the islands of others out of the list.
    for (auto& list : {ListOf(std::string(97, 'a')), ::Game::JSON::ToJson(std::vector<InstanceInfo>(33))}) {
        EXPECT_EQ(Ask(anna, Request(Known, "anna", "secret1")), 100);
        SendPacket(*anna.link, InstancesPacket{list});
        Advance();
        EXPECT_EQ(anna.codes.back(), -1 - static_cast<int>(LinkEnd::Closed)) << list.substr(0, 60);
    }
}

TEST_F(MasterServerTest, ServesMachinesInTurn) {
    std::vector<Game> crowd(8);
    for (auto& each : crowd) {
        others.push_back(&each);
        each.Connect();
        each.links.Poll();
        network.machines[static_cast<uint16_t>(SimulatedNetwork::firstPort + others.size())] = "10.0.0.1";
    }
    anna.Connect(), ben.Connect();
    Advance();
    ASSERT_TRUE(anna.link && ben.link);
    for (auto& each : crowd) SendPacket(*each.link, Request(Known, "nobody", "secret1"));
    for (auto& each : crowd) each.links.Poll();
    server.Poll();
    SendPacket(*anna.link, Request(New, "anna", "secret1"));
    auto checked = [&] {
        return std::ranges::count_if(crowd, [](auto& each) { return !each.codes.empty(); });
    };
    for (int i = 0; i < 100 && anna.codes.empty(); ++i) Advance(20ms);
    EXPECT_EQ(anna.codes.back(), 101);
    EXPECT_LE(checked(), 2);
    others.clear();
}

TEST_F(MasterServerTest, ListsEverybodysFirstInstanceBeforeAnybodysSecond) {
    std::vector<InstanceInfo> many;
    for (int i = 0; i < 32; ++i) many.push_back({std::string(90, 'a') + std::to_string(i)});
    std::vector<Game> hosts(10);  // on one machine: only those who haven't signed in are limited
    for (size_t i = 0; i < hosts.size(); ++i) {
        for (auto& each : many) each.uniqueName[0] = static_cast<char>('a' + i);
        others.push_back(&hosts[i]);
        Ask(hosts[i], Request(New, "host" + std::to_string(i), "secret1"));
        SendPacket(*hosts[i].link, InstancesPacket{::Game::JSON::ToJson(many)});
    }
    Ask(anna, Request(New, "anna", "secret1"));
    SendPacket(*anna.link, InstancesPacket{ListOf("Harbour")});
    SendPacket(*anna.link, GetInstancesPacket());
    Advance();
    auto listed = ::Game::JSON::FromJson<InstanceInfo>(anna.instances);
    auto most = hosts.size() + 1;
    ASSERT_GT(listed.size(), most);
    EXPECT_TRUE(std::ranges::any_of(std::span(listed).first(most),
                                    [](auto& each) { return each.uniqueName == "Harbour"; }));
    others.clear();
}

TEST_F(MasterServerTest, TellsOfAsManyInstancesAsFit) {
    std::vector<InstanceInfo> many;
    for (int i = 0; i < 32; ++i) many.push_back({std::string(60, '\x01') + std::to_string(i)});
    Ask(anna, Request(New, "anna", "secret1"));
    std::vector<Game> hosts(3);  // each sends 14,000 characters
    for (size_t i = 0; i < hosts.size(); ++i) {
        for (auto& each : many) each.uniqueName[0] = static_cast<char>('a' + i);
        others.push_back(&hosts[i]);
        Ask(hosts[i], Request(New, "host" + std::to_string(i), "secret1"));
        SendPacket(*hosts[i].link, InstancesPacket{::Game::JSON::ToJson(many)});
    }
    Advance();
    SendPacket(*anna.link, GetInstancesPacket());
    Advance();
    EXPECT_GT(anna.instances.size(), 30'000u);
    EXPECT_GT(::Game::JSON::FromJson<InstanceInfo>(anna.instances).size(), 64u);
    others.clear();
}

TEST(ToolsTest, KnowsWhatCanBeRight) {
    using namespace Tools;
    for (auto good : {"ida_9@gmail.com", "a.b-c@mail.de"}) EXPECT_TRUE(IsValidEmail(good)) << good;
    for (auto bad : {"Ida@gmail.com", "ida@gmail.co.uk", "ida@own.com", "@gmail.com", "ida@gmail.com\n", ""})
        EXPECT_FALSE(IsValidEmail(bad)) << bad;
    EXPECT_TRUE(IsValidUsername("ida_") && IsValidUsername("Ida456789012"));
    for (auto bad : {"ida", "Ida4567890123", "ida!", "[\\]^", "ida`"})
        EXPECT_FALSE(IsValidUsername(bad)) << bad;
    EXPECT_TRUE(IsValidPassword("a1!@=+") && !IsValidPassword("") && !IsValidPassword("with space"));
    EXPECT_EQ(TrimMultipleSpaces("  a \t b\n"), "a b");
    std::string blanks(500'000, ' '), letters(500'000, 'a');
    EXPECT_EQ(TrimMultipleSpaces("a" + blanks + "b"), "a b");
    EXPECT_TRUE(IsValidStr(letters, 1, letters.size(), "^[a-z]+$"));
    EXPECT_EQ(GetToken().size(), 32u);
    EXPECT_TRUE(IsValidRecoveryCode(GenRecoveryCode()));
}

TEST(PacketsTest, TravelAsBytesThatOtherSidesExpect) {
    RegisterPackets();
    PacketWriter bytes;
    AuthResponsePacket answer{100, "AB"};
    PutValue(bytes, TypeOf<AuthResponsePacket>(), &answer);
    auto text = std::string(reinterpret_cast<const char*>(bytes.Bytes().data()), bytes.Size());
    EXPECT_EQ(text, std::string("\x64\x02\0\0\0AB", 7));
    EXPECT_EQ(NameNumber("a"), 0xAF63DC4C8601EC8C);  // the published value of this hash
    EXPECT_EQ(Tools::PBKDF2Hash("").size(), 40u);
}

}  // namespace
}  // namespace MasterServer
