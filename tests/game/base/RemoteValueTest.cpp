#include "game/base/MultiProjectService.h"
#include "game/base/RemoteValue.h"
#include "game/missions/Mission.h"
#include "game/missions/MissionController.h"
#include "game/shell/windows/ResultsWindow.h"
#include "sdk/services/IFirebaseService.h"
#include "tests/game/GameTest.h"
#include "tests/game/TestRemoteConfigService.h"

namespace Game {

/// Records the events that it gets.
class TestAnalytics : public Veltrane::CoreService, public Veltrane::Firebase::IFirebaseService {
public:
    static void Describe(TypeBuilder<TestAnalytics>&) {}
    void LogEvent(std::string_view name) override { LogEvent(name, {}); }
    void LogEvent(std::string_view name, const Parameters& parameters) override {
        std::string text(name);
        for (auto [key, value] : parameters) text += " " + key + "=" + value.As<std::string>();
        events.push_back(text);
    }
    void LogEventOnce(std::string_view name) override { LogEvent(name); }
    void SetConsent(bool) override {}
    void SetUserId(const std::string&) override {}
    void SetUserPropertyString(const std::string&, const Veltrane::NullableString&) override {}
    Veltrane::NullableString AppInstanceId() const override { return {}; }
    void SetAppInstanceId(Veltrane::NullableString) override {}
    static inline std::vector<std::string> events;

protected:
    void Initialize() override { events.clear(); }
    void Deinitialize() override {}
};

namespace {

struct RegisteredService {
    RegisteredService() {
        auto& types = TypeRegistry::Instance();
        Veltrane::RegisterCoreTypes(types);
        types.Add<TestRemoteConfigService, Veltrane::CoreService>("Game.TestRemoteConfigService");
        types.Add<TestAnalytics, Veltrane::CoreService>("Game.TestAnalytics");
    }
};

class RemoteValueTest : private RegisteredService, public GameTest {
protected:
    RemoteValueTest() {
        RemoteValue::RemoteConfigLoadingSucceeded.Add([this] { ++successes; });
        RemoteValue::RemoteConfigLoadingFailed.Add([this] { ++failures; });
    }
    void Fetch(const Veltrane::Firebase::IFirebaseRemoteConfigService::Values& values) {
        RemoteValue::InitializeAndFetch(true);
        TestRemoteConfigService::succeed(values);
    }
    int successes = 0, failures = 0;
};

TEST_F(RemoteValueTest, GivesTheDefaultForWhatIsMissingOrDoesNotFit) {
    EXPECT_EQ(RemoteValue::GetParameter("count", 7), 7);
    Fetch({{"empty", ""},
           {"count", " +12 "},
           {"much", "3000000000"},
           {"comma", "0,5"},
           {"point", "0.5"},
           {"thousand", "1,250.5"},
           {"list", "0.5,2"},
           {"below", "(2)"},
           {"exponent", "1e2"},
           {"nan", "nan"},
           {"flag", " TRUE "},
           {"word", "yes"}});
    EXPECT_EQ(RemoteValue::GetParameter("missing"), "");
    EXPECT_EQ(RemoteValue::GetParameter("missing", "x"), "x");
    EXPECT_EQ(RemoteValue::GetParameter("empty", "x"), "");
    EXPECT_EQ(RemoteValue::GetParameter("word", "x", true), "YES");
    EXPECT_EQ(RemoteValue::GetParameter("empty", 3), 3);
    EXPECT_EQ(RemoteValue::GetParameter("count", 3), 12);
    EXPECT_EQ(RemoteValue::GetParameter("much", 3), 3);
    EXPECT_EQ(RemoteValue::GetParameter("comma", 1.0f), 5);
    EXPECT_EQ(RemoteValue::GetParameter("point", 1.0f), 0.5f);
    EXPECT_EQ(RemoteValue::GetParameter("thousand", 1.0f), 1250.5f);
    EXPECT_EQ(RemoteValue::GetParameter("list", 1.0f), 1);
    EXPECT_EQ(RemoteValue::GetParameter("below", 1.0f), -2);
    EXPECT_EQ(RemoteValue::GetParameter("exponent", 1.0f), 100);
    EXPECT_EQ(RemoteValue::GetParameter("nan", 1.0f), 1);
    EXPECT_TRUE(RemoteValue::GetParameter("flag", false));
    EXPECT_TRUE(RemoteValue::GetParameter("word", true));
}

TEST_F(RemoteValueTest, SplitsListsAndRefusesOnesWithAForeignPiece) {
    Fetch({{"gap", ",1,2,,3,"}, {"all", "1,2,3"}, {"none", ",,"}, {"floats", "0.5;2"}});
    using Texts = std::vector<std::string>;
    EXPECT_EQ(RemoteValue::GetSplitParameters(',', "gap", ""), (Texts{"1", "2", "", "3"}));
    EXPECT_EQ(RemoteValue::GetSplitParameters(',', "none", "x"), Texts());
    EXPECT_EQ(RemoteValue::GetSplitParameters(',', "missing", "a,b"), (Texts{"a", "b"}));
    EXPECT_EQ(RemoteValue::GetSplitParametersInt(',', "gap", ""), std::vector<int32_t>());
    EXPECT_EQ(RemoteValue::GetSplitParametersInt(',', "all", ""), (std::vector{1, 2, 3}));
    EXPECT_EQ(RemoteValue::GetSplitParametersFloat(';', "floats", ""), (std::vector{0.5f, 2.0f}));
}

TEST_F(RemoteValueTest, FetchesOnceAndKeepsOldValuesWhenAnotherFetchFails) {
    RemoteValue::InitializeAndFetch(false);
    RemoteValue::InitializeAndFetch(false);
    EXPECT_TRUE(log.Has(LogLevel::Error, "[VORNE] [RemoteValue] [InitializeAndFetch] IsFetching: true"));
    EXPECT_EQ(successes + failures, 0);
    TestRemoteConfigService::succeed({{"a", "1"}});
    EXPECT_EQ(successes, 1);
    RemoteValue::InitializeAndFetch(false);
    EXPECT_EQ(successes, 2);
    RemoteValue::InitializeAndFetch(true);
    TestRemoteConfigService::fail();
    EXPECT_EQ(failures, 1);
    EXPECT_TRUE(RemoteValue::IsRemoteConfigLoaded());
    EXPECT_EQ(RemoteValue::GetParameter("a", 0), 1);
}

TEST_F(RemoteValueTest, ReadsWhatHasChangedSinceTheFetch) {
    Fetch({{"a", "1"}});
    TestRemoteConfigService::values["a"] = "2";
    EXPECT_EQ(RemoteValue::GetParameter("a", 0), 2);
}

TEST_F(RemoteValueTest, AnalyticsHearOfWonMissionsOnceTheValuesAreThere) {
    auto& results = MakeWindow<ResultsWindow>("Results");
    auto missions = World::Current().Create("Missions")->Add<MissionController>();
    for (int32_t id : {0, 1}) {
        auto mission = World::Current().Create("Mission")->Add<Mission>();
        mission->missionDetails.id = id;
        missions->missions.emplace_back(mission);
    }
    results.ShowResultPage(true);
    EXPECT_EQ(TestAnalytics::events, std::vector<std::string>());
    Fetch({});
    results.ShowResultPage(true);
    EXPECT_EQ(TestAnalytics::events, std::vector<std::string>{"MISSION_COMPLETED MISSION_ID=2"});
}

TEST_F(RemoteValueTest, TheEndOfTheSdkEndsTheFetch) {
    RemoteValue::InitializeAndFetch(false);
    Core::ShutDown(true);
    EXPECT_FALSE(RemoteValue::IsFetching());
}

TEST_F(RemoteValueTest, FailsAtOnceWithoutAService) {
    Core::Reset({&TypeOf<MultiProjectService>()});
    RemoteValue::InitializeAndFetch(false);
    EXPECT_EQ(failures, 1);
    EXPECT_FALSE(RemoteValue::IsFetching());
}

}  // namespace
}  // namespace Game
