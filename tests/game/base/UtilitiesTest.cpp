#include "game/base/ComponentExtensions.h"
#include "game/base/JSON.h"
#include "game/base/Later.h"
#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/SceneSingleton.h"
#include "game/base/StoredTime.h"
#include "game/base/WeightedRandomBag.h"
#include "game/shell/spare/ImageAnimator.h"
#include "game/shell/spare/TestGoogleDoc.h"
#include "platform/pictures/Picture.h"
#include "sdk/controls/Toggle.h"
#include "tests/game/GameTest.h"
#include "tests/support/HttpServer.h"

namespace Game {
namespace {

struct OnlyOne : SceneSingleton<OnlyOne> {
    static void Describe(TypeBuilder<OnlyOne>&) {}
};

using UtilitiesTest = GameTest;

TEST_F(UtilitiesTest, TheFirstSingletonStaysUntilItGoes) {
    EXPECT_FALSE(OnlyOne::IsInstanceExists());
    auto first = World::Current().Create("First")->Add<OnlyOne>();
    auto second = World::Current().Create("Second")->Add<OnlyOne>();
    EXPECT_EQ(OnlyOne::Instance(), first);
    first->Owner().DestroyNow();
    EXPECT_FALSE(OnlyOne::IsInstanceNotNull());
    EXPECT_EQ(OnlyOne::Instance(), second);
}

struct Guest : Component {
    static void Describe(TypeBuilder<Guest>&) {}
    ~Guest() override { ++forgotten; }
    void Hear(int words) { heard += words; }
    static inline int forgotten = 0;
    int heard = 0;
};

TEST_F(UtilitiesTest, ADelayedCallHoldsNobody) {
    int calls = 0;
    Guest::forgotten = 0;
    auto stays = World::Current().Create("Stays")->Add<Guest>();
    auto goes = World::Current().Create("Goes")->Add<Guest>();
    for (auto guest : {stays, goes}) {
        AfterRealSeconds(*guest, 1, [&](Guest&) { ++calls; });
        AfterSeconds(*guest, 1, [&](Guest&) { ++calls; });
    }
    goes->Owner().Destroy();
    app.Advance(40ms);
    EXPECT_EQ(Guest::forgotten, 1);
    app.Advance(2s);
    EXPECT_EQ(calls, 2);
}

TEST_F(UtilitiesTest, WhoIsGoneHearsNothingThoughSomebodyHoldsHim) {
    Signal<int> signal;
    Ref<Guest> guest = World::Current().Create("Guest")->Add<Guest>();
    signal.Add(guest.Get(), &Guest::Hear);
    signal.Add(guest.Get(), [](Guest& self, int words) { self.Hear(words); });
    signal.Add(guest.Get(), [&](int words) { guest.Held()->Hear(words); });
    signal.Raise(1);
    EXPECT_EQ(guest->heard, 3);
    guest->Owner().DestroyNow();
    signal.Raise(1);
    EXPECT_EQ(guest.Held()->heard, 3);
}

TEST_F(UtilitiesTest, ABagGivesTheEarlierItemOnTheBorder) {
    WeightedRandomBag<int> bag;
    EXPECT_EQ(bag.GetRandom(), 0);
    bag.AddEntry(5, 1);
    bag.AddEntry(6, 3);
    Random::Current().Script({0, 0.25, 0.26, 1});
    for (int expected : {5, 5, 6, 6}) EXPECT_EQ(bag.GetRandom(), expected);
}

TEST_F(UtilitiesTest, ListsTravelAsJson) {
    EXPECT_EQ(JSON::ToJson(std::vector<int32_t>()), R"({"Items":[]})");
    EXPECT_EQ(JSON::FromJson<int32_t>(JSON::ToJson(std::vector{3, 4})), (std::vector{3, 4}));
}

TEST_F(UtilitiesTest, ComponentsAroundLeaveOutTheirOwnObject) {
    auto parent = World::Current().Create("Parent");
    auto child = World::Current().Create("Child", parent);
    auto above = parent->Add<SwitchPanels>(), below = child->Add<SwitchPanels>();
    using Found = std::vector<SwitchPanels*>;
    EXPECT_EQ(ComponentExtensions::GetComponentsOnlyInChildren<SwitchPanels>(*above), Found{below});
    EXPECT_EQ(ComponentExtensions::GetComponentsOnlyInParents<SwitchPanels>(*below), Found{above});
    EXPECT_EQ(SceneObjectExtensions::GetOrAddComponent<SwitchPanels>(*parent), above);
    EXPECT_EQ(ComponentExtensions::RemoveComponentsInChildren<SwitchPanels>(*above, true), 2);
    EXPECT_FALSE(child->Find<SwitchPanels>());
}

TEST_F(UtilitiesTest, PicturesFlipOnceOrRoundAndRound) {
    for (bool loops : {false, true}) {
        auto object = World::Current().Create("Animation");
        auto image = object->Add<Image>();
        auto animator = object->Add<ImageAnimator>();
        int firstPasses = 0, passes = 0;
        animator->OnAnimationLoopedFirstTime.Add([&](auto&) { ++firstPasses; });
        animator->OnAnimationLooped.Add([&](auto&) { ++passes; });
        app.Advance(200ms);  // the animator has no pictures
        animator->loop = loops;
        ImageAnimator::Pictures pictures{std::make_shared<Picture>(1, 1), std::make_shared<Picture>(1, 1)};
        animator->PlayAnimation(pictures, 0.1f, !loops);
        EXPECT_EQ(image->Shown(), pictures[0]);
        app.Advance(120ms);
        EXPECT_EQ(image->Shown(), pictures[1]);
        app.Advance(100ms);
        EXPECT_EQ(image->Shown(), pictures[loops ? 0 : 1]);
        app.Advance(200ms);
        EXPECT_EQ(animator->isPlaying, loops);
        EXPECT_EQ(firstPasses, 1);
        EXPECT_EQ(passes, loops ? 2 : 1);
    }
}

TEST_F(UtilitiesTest, AToggleLeadsThroughThePanels) {
    auto object = World::Current().CreateInactive("Switch");
    auto toggle = object->Add<Veltrane::UI::Toggle>();
    auto panels = object->Add<SwitchPanels>();
    for (auto name : {"A", "B", "C"}) panels->Panels.push_back(World::Current().Create(name));
    object->SetActive(true);
    for (int shown : {1, 2, 0}) {
        toggle->SetIsOn(!toggle->IsOn());
        for (int i = 0; i < 3; ++i) EXPECT_EQ(panels->Panels[size_t(i)]->IsActiveSelf(), i == shown);
    }
}

TEST_F(UtilitiesTest, AMomentThatCannotBeReadWasLongAgo) {
    StoredTime time("time");
    EXPECT_GT(time.SecondsSince(), 1e9);
    Storage::Current().SetString("time", "soon");
    EXPECT_GT(time.SecondsSince(), 1e9);
    time.SetNow();
    app.Advance(5s);
    EXPECT_NEAR(time.SecondsSince(), 5, 1);
}

TEST_F(UtilitiesTest, ATextIsPostedToASpreadsheet) {
    HttpServer server([](const HttpCall& call) { return HttpReply{.body = "got " + call.body}; });
    auto poster = World::Current().Create("Poster")->Add<TestGoogleDoc>();
    poster->url = server.Url("/");
    poster->StartRoutine(poster->PostToGoogleSheets("a b"));
    MainThread::Current().WaitForBackground();
    app.Advance(40ms);
    EXPECT_EQ(log.Texts(LogLevel::Info).back(), "Success: got text=a%20b");
}

TEST_F(UtilitiesTest, ABuildWithoutSettingsIsOfNoVariant) {
    EXPECT_EQ(MultiProjectTypeConfig::MultiProjectType(), Unknown);
    Resources::Current().Provide("MultiProjectTypeConfig", R"({ "projectType": "Variant41" })");
    EXPECT_TRUE(MultiProjectTypeConfig::ItsProjectType({Variant38, Variant41}));
    EXPECT_FALSE(MultiProjectTypeConfig::ItsProjectType({}));
    EXPECT_EQ(MultiProjectTypeConfig::Instance()->ProjectName(), "<b>Variant41</b>");
}

}  // namespace
}  // namespace Game
