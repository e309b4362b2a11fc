#include <set>

#include "game/master/Tools.h"
#include "game/multiplayer/CustomNetAuthenticator.h"
#include "game/multiplayer/CustomNetworkManager.h"
#include "game/multiplayer/Island.h"
#include "game/multiplayer/MSClient.h"
#include "game/multiplayer/PlayerLook.h"
#include "game/multiplayer/UIServerList.h"
#include "game/world/people/CharactersController.h"
#include "platform/core/MainThread.h"
#include "server/MasterServer.h"
#include "tests/game/GameTest.h"
#include "tests/support/network/OtherProgram.h"
#include "tests/support/network/SimulatedNetwork.h"

namespace Game {
namespace {

using MasterServer::MSClient;

/// One of the programs whose players meet on an island. The first one also runs the master server.
class Visitor {
public:
    explicit Visitor(const std::string& name) : name(name) {
        StartSdk();
        Resources::Current().Provide("scenes/Island", R"({"objects": [
            { "name": "Session",
              "components": [{ "Game.CustomNetworkManager": { "port": 7777, "playerTemplate": "Player" } },
                             { "Game.CustomNetAuthenticator": {} }, { "Game.Island": {} }],
              "children": [{ "name": "Player", "active": false, "components": [
                  { "Platform.NetworkPose": {} }, { "Game.PlayerLook": { "people": ["a", "b", "c", "d"] } }] }] },
            { "name": "Master server", "components": [{ "MasterServer.MSClient": {} }] },
            { "name": "List", "components": [{ "Game.UIServerList": {} }] }]})");
        World::Current().LoadNow("Island");
    }
    ~Visitor() { Core::Reset(); }

    void Advance(Ticks length) {
        for (; length > Ticks(0); length -= 20ms) {
            if (server) server->Poll();
            MainThread::Current().WaitForBackground();
            app.Advance(20ms);
        }
    }
    void Serve(const char* key = "veltrane-town") {
        server.emplace(MasterServer::ServerSetup{.connectionKey = key, .accounts = folder / "accounts"});
        EXPECT_TRUE(server->Start());
    }
    void SignUp() {
        MSClient::localAuthRequestType = MasterServer::AuthRequestType::AccountCreation;
        MSClient::localUsername = name;
        MSClient::localEmail = name + "@mail.com";
        MSClient::localPassword = std::string("secret1");
        MSClient::Instance->Get()->Connect();
        Advance(1s);
        EXPECT_TRUE(*MSClient::isAuthenticated) << name;
    }
    CustomNetworkManager& Session() { return *CustomNetworkManager::Instance->Get(); }

    std::string name;
    TestFolder folder;
    TestApp app;
    SimulatedNetwork network{app.Time()};
    std::optional<MasterServer::Server> server;
};

/// Runs Anna's island, which others may visit, for `length`.
void KeepHarbour(Ticks length) {
    Visitor anna("anna");
    anna.Serve();
    anna.SignUp();
    Island::Name("Harbour");
    anna.Advance(length);
}

TEST(IslandTest, LetsInWhomTheMasterServerSentAndSendsHomeTheOthers) {
    OtherProgram other([] {
        Visitor anna("anna");
        CharactersController::ChoosedCharacter = 2;
        World::Current().LoadNow("Island");
        anna.Advance(100ms);
        anna.Serve();
        anna.SignUp();
        Island::Name("Harbour");
        anna.Advance(2500ms);
        EXPECT_EQ(anna.Session().Clients().size(), 1u);  // nobody joins without the master server's consent
        anna.Advance(3s);
        EXPECT_EQ(anna.Session().Clients().size(), 2u);
        World::Current().LoadNow("Island");
        anna.Advance(2s);
    });
    Visitor ben("benjamin");
    CharactersController::ChoosedCharacter = 2;
    ben.Advance(1s);
    ben.SignUp();
    CustomNetAuthenticator::local_instanceName = std::string("Harbour");
    Island::Visit("127.0.0.1:7777");
    ben.Advance(2s);
    EXPECT_TRUE(ben.Session().IsHost());  // refused, so he is back on his own island

    for (int presses = 0; presses < 9; ++presses) {
        MSClient::SendPacket(MasterServer::GetConnectionInfoPacket{"Harbour"});
        ben.Advance(20ms);
    }
    ben.Advance(2s);
    ASSERT_TRUE(ben.Session().HasJoined());
    EXPECT_TRUE(ben.Session().Player());
    std::set<int32_t> looks;
    for (auto look : World::Current().FindAll<PlayerLook>()) looks.insert(look->number);
    EXPECT_EQ(looks, (std::set<int32_t>{2, 3})) << "the host is whom both chose, the guest the next";
    ben.Advance(2s);
    EXPECT_TRUE(ben.Session().IsHost());  // the host's island was started again
    EXPECT_TRUE(*MSClient::isAuthenticated);
}

TEST(IslandTest, OfManyLooksChosenAtOnceOnlyTheLastIsTaken) {
    Visitor anna("anna");
    anna.Advance(100ms);
    auto& look = *World::Current().FindAny<PlayerLook>();
    auto before = look.number;
    for (auto choice : {1, 2, 3}) look.Choose(choice);
    EXPECT_EQ(look.number, before);
    anna.Advance(40ms);
    EXPECT_EQ(look.number, 3);
}

TEST(IslandTest, AGuestMayLeaveBeforeTheMasterServerTellsWhoHeIs) {
    Visitor anna("anna");
    anna.Advance(100ms);
    MasterServer::AccountDataResponsePacket account;
    account.Token = "of a guest who has left";
    MSClient::OnAccountData.Raise(account);
    EXPECT_TRUE(anna.Session().IsHost());
}

/// The master server knows a host on its own machine only as 127.0.0.1.
TEST(IslandTest, AHostBesideTheMasterServerIsReachedFromOtherMachines) {
    Visitor ben("benjamin");
    ben.Advance(100ms);
    MSClient::Instance->Get()->_address = "10.0.0.5";
    MSClient::lastConnectionInfoPacket = MasterServer::ConnectionInfoPacket{"127.0.0.1:7777"};
    MSClient::OnConnectionInfoAction.Raise();
    ben.Advance(100ms);
    EXPECT_EQ(ben.Session().address, "10.0.0.5:7777");
}

TEST(IslandTest, GuestsGoHomeToNameAnIsland) {
    OtherProgram other([] { KeepHarbour(5s); });
    Visitor ben("benjamin");
    ben.Advance(1s);
    ben.SignUp();
    CustomNetAuthenticator::local_instanceName = std::string("Harbour");
    MSClient::SendPacket(MasterServer::GetConnectionInfoPacket{"Harbour"});
    ben.Advance(2s);
    EXPECT_TRUE(ben.Session().HasJoined());

    // He hosted an island before and has lost his link to the master server since: that only matters
    // at home.
    auto& hosted = *CustomNetAuthenticator::hosted_instanceName;
    hosted = "Lake";
    MSClient::last_instances = {{"Lake", 1, 20}};
    MSClient::OnStateChanged.Raise();
    MSClient::OnInstancesAction.Raise();
    EXPECT_EQ(hosted, "Lake");

    Island::Name("Lake");
    ben.Advance(1s);
    EXPECT_TRUE(ben.Session().IsHost());
    MSClient::SendPacket(MasterServer::GetInstancesPacket());
    ben.Advance(500ms);
    auto& islands = *MSClient::last_instances;
    EXPECT_TRUE(std::ranges::any_of(islands, [](auto& each) { return each.uniqueName == "Lake"; }));
}

TEST(IslandTest, LetsNobodyInWhoLiesOrIsSilent) {
    OtherProgram other([] { KeepHarbour(70s); });
    Visitor ben("benjamin");
    ben.Advance(1s);
    ben.SignUp();
    World::Current().FindByName("List")->DestroyNow();
    ben.Session().Find<Island>()->DestroyNow();  // the test sends ben's requests itself
    MSClient::SendPacket(MasterServer::GetConnectionInfoPacket{"Harbour"});
    ben.Advance(1s);
    std::optional<LinkEnd> end;
    ben.Session().Left.Add([&](LinkEnd reason) { end = reason; });
    auto come = [&](const std::string& token, const std::string& instance) {
        CustomNetAuthenticator::local_token = token;
        CustomNetAuthenticator::local_instanceName = instance;
        end.reset();
        EXPECT_TRUE(ben.Session().Join());
        ben.Advance(12s);
        return ben.Session().HasJoined();
    };
    auto token = *CustomNetAuthenticator::local_token;
    for (auto& [shown, instance] : {std::pair(std::string(), "Harbour"),
                                    {MasterServer::Tools::GetToken(), "Harbour"},
                                    {token, "Lake"}}) {
        EXPECT_FALSE(come(shown, instance)) << shown << " for " << instance;
        EXPECT_EQ(end, LinkEnd::Refused);
    }
    EXPECT_TRUE(come(token, "Harbour"));
    ben.Session().Find<CustomNetAuthenticator>()->DestroyNow();
    EXPECT_FALSE(come(token, "Harbour"));
    EXPECT_EQ(end, LinkEnd::Refused);
}

TEST(IslandTest, IsCalledLikeNoOther) {
    OtherProgram other([] { KeepHarbour(5s); });
    Visitor ben("benjamin");
    ben.Advance(1s);
    ben.SignUp();
    ben.Advance(1s);
    for (auto& [wanted, expected] : {std::pair("Lake", "Lake"), {"Harbour", "Lake"}, {"Lake", "Lake"}}) {
        Island::Name(wanted);
        ben.Advance(500ms);
        EXPECT_EQ(*CustomNetAuthenticator::hosted_instanceName, expected) << wanted;
        EXPECT_EQ(MSClient::last_instances->size(), 2u);
    }
}

TEST(IslandTest, ComesBackToAMasterServerThatBeginsAnew) {
    Visitor anna("anna");
    anna.Serve();
    anna.SignUp();
    Island::Name("Harbour");
    auto failures = 0;
    MSClient::OnConnectionFailed.Add([&] { ++failures; });
    anna.server.reset();
    anna.Advance(30s);
    EXPECT_FALSE(*MSClient::isAuthenticated);
    anna.Serve();
    anna.Advance(20s);
    EXPECT_TRUE(*MSClient::isAuthenticated);
    EXPECT_EQ(failures, 0);  // nobody asked for a connection, so no failure is reported
    MSClient::SendPacket(MasterServer::GetInstancesPacket());
    anna.Advance(1s);
    ASSERT_EQ(MSClient::last_instances->size(), 1u);
    EXPECT_EQ(MSClient::last_instances->front().uniqueName, "Harbour");
}

TEST(IslandTest, TellsOfAMasterServerThatRefusesOrEndsDuringASignIn) {
    Visitor anna("anna");
    anna.Serve("another key");
    auto failures = 0;
    MSClient::OnConnectionFailed.Add([&] { ++failures; });
    MSClient::Instance->Get()->Connect();
    anna.Advance(1s);
    EXPECT_EQ(std::exchange(failures, 0), 1);
    anna.server.reset();
    anna.Serve();
    MSClient::OnPeerConnectedAction.Add([&](Link&) { anna.server.reset(); });
    MSClient::Instance->Get()->Connect();
    anna.Advance(20s);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(MSClient::State(), MSClient::NetworkState::Idle);
}

TEST(IslandTest, WhoSignsInHimselfHearsOfTheFailure) {
    Visitor anna("anna");
    anna.Serve();
    anna.SignUp();
    auto failures = 0;
    MSClient::OnConnectionFailed.Add([&] { ++failures; });
    anna.server.reset();
    anna.Advance(1s);  // the game itself tries again only some seconds later
    MSClient::localAuthRequestType = MasterServer::AuthRequestType::AccountCreation;
    MSClient::Instance->Get()->Connect();
    anna.Advance(30s);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(MSClient::State(), MSClient::NetworkState::Idle);
    EXPECT_EQ(*MSClient::localAuthRequestType, MasterServer::AuthRequestType::AccountCreation);
}

}  // namespace
}  // namespace Game
