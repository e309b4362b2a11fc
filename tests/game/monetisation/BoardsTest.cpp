#include <set>

#include "game/monetisation/GadsmeBinding.h"
#include "game/monetisation/GadsmePointerBlockHelper.h"
#include "game/monetisation/GadsmeSceneObject.h"
#include "game/monetisation/MissionsAds.h"
#include "platform/device/Screen.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/render/Camera.h"
#include "sdk/ui/StandardWindow.h"
#include "tests/game/monetisation/AdvertisementsTest.h"

namespace Game {
namespace {

/// A partner for billboards that has no picture until the test provides one.
class TestBoards : public BillboardKit {
public:
    bool IsInitialized() const override { return true; }
    void Initialize() override {}
    void Add(Placement& placement) override { placements.push_back(&placement); }
    void Remove(Placement& placement) override { std::erase(placements, &placement); }
    std::vector<Placement*> placements;
};

class BoardsTest : public AdvertisementsTest {
protected:
    BoardsTest() {
        auto& resources = Resources::Current();
        resources.Provide("DisplayAppTypeIDs",
                          R"({ "appTypeIDs": ["NONE", "A_One", "B_Two", "C_Three", "V_Own"] })");
        resources.Provide("DisplayAppCrossPromoConfig", R"({ "crossPromoSettings": [
            { "AdsetName": "A", "AppTypeID": "A_One", "AppID_GP": "com.one", "AppIcon": "one" },
            { "AdsetName": "B", "AppTypeID": "B_Two", "AppID_GP": "com.two", "AppIcon": "two" },
            { "AdsetName": "C", "AppTypeID": "C_Three", "AppID_GP": "com.three", "AppIcon": "three" },
            { "AdsetName": "V", "AppTypeID": "V_Own", "AppID_GP": "com.veltrane.game", "AppIcon": "own" }] })");
        World::Current().Create("Binding of boards")->Add<GadsmeBinding>();
        for (int i = 0; i < 3; ++i) boards.push_back(MakeBoard());
        app.Advance(100ms);
    }

    Ref<GadsmeSceneObject> MakeBoard() {
        auto object = World::Current().CreateInactive("Board");
        auto board = object->Add<GadsmeSceneObject>();
        board->content = World::Current().Create("Content", object);
        board->placement = World::Current().Create("Partner", board->content)->Add<PictureView>();
        auto house = World::Current().Create("House", board->content);
        board->crossPromoObject = house->Add<GadsmeCrossPromoObject>();
        board->crossPromoObject->crossPromoContents = {World::Current().Create("Seen", house)};
        object->SetActive(true);
        return board;
    }
    static bool ShowsOurs(const GadsmeSceneObject& board) {
        return board.crossPromoObject->crossPromoContents[0]->IsActive();
    }
    static int GameOn(const GadsmeSceneObject& board) {
        return static_cast<int>(*DisplayAppTypeIDs::Instance().Find(board.crossPromoObject->displayApp));
    }

    TestBoards partner;
    std::vector<Ref<GadsmeSceneObject>> boards;
};

TEST_F(BoardsTest, ShowEachOfOurChosenGamesOnceBeforeAnyComesAgain) {
    Deliver({{"GADSME_CROSSPROMO_ORDER", ";b_two;A_One;B_TWO;None;V_Own;Nobody;"}});
    std::set<int> first{GameOn(*boards[0]), GameOn(*boards[1])};
    EXPECT_EQ(first, (std::set{0, 1})) << "neither this game nor one that wasn't chosen";
    EXPECT_TRUE(first.contains(GameOn(*boards[2]))) << "a new round";
    EXPECT_TRUE(
        log.Has(LogLevel::Error, "[VORNE] [GadsmeBinding] Cross Promo order: there is no \"Nobody\""));
}

TEST_F(BoardsTest, APartnersPictureTakesThePlaceOfOursUntilItFails) {
    Deliver({{"GADSME_USE_ALL_CROSSPROMO", "true"}});
    ASSERT_EQ(partner.placements.size(), 3u);
    EXPECT_TRUE(ShowsOurs(*boards[0]));
    partner.placements[0]->ContentLoaded.Raise(std::make_shared<Picture>(2, 2));
    EXPECT_FALSE(ShowsOurs(*boards[0]));
    EXPECT_TRUE(boards[0]->placement->Owner().IsActive());
    partner.placements[0]->ContentFailed.Raise();
    EXPECT_TRUE(ShowsOurs(*boards[0]));
}

TEST_F(BoardsTest, ThePartnerKnowsHowASceneIsSeenAndWhetherItsBoardsCanBeTapped) {
    Deliver({});
    partner.areClickable = true;  // as the scene before left it
    World::Current().FindAny<GadsmeBinding>()->Owner().DestroyNow();
    Ref<Camera> camera = World::Current().Create("Camera")->Add<Camera>();
    World::Current().Create("Binding of boards")->Add<GadsmeBinding>();
    app.Advance(100ms);
    EXPECT_EQ(partner.camera.Get(), camera.Get());
    EXPECT_FALSE(partner.areClickable) << "no game is running";
    camera->Owner().DestroyNow();
    EXPECT_FALSE(partner.camera);
}

TEST_F(BoardsTest, FindTheirPartsThemselves) {
    Resources::Current().Provide("scenes/Boards", R"({"objects": [
        { "name": "Bare", "components": [{ "Game.GadsmeSceneObject": {} }] },
        { "name": "Large board", "components": [{ "Game.GadsmeSceneObject": { "crossPromoObject": "House" } }],
          "children": [
              { "name": "Partner", "components": [{ "Platform.PictureView": {} }] },
              { "name": "House", "components": [{ "Game.GadsmeCrossPromoObject": {
                    "crossPromoContent": "Seen", "displayApp": "B_Two" } }],
                "children": [{ "name": "Seen", "position": [1, 2, 3] }] }] }]})");
    ASSERT_TRUE(World::Current().LoadNow("Boards", LoadMode::Additive));
    EXPECT_FALSE(World::Current().FindByName("Bare")) << "a board without a picture is switched off";
    Deliver({{"GADSME_USE_ALL_CROSSPROMO", "true"}});
    auto board = World::Current().FindByName("Large board")->Find<GadsmeSceneObject>();
    EXPECT_EQ(board->content, &board->Owner());
    EXPECT_TRUE(board->placement);
    auto& house = board->crossPromoObject->Owner();
    EXPECT_EQ(house.Position(), Vector3(1, 2, 3));
    EXPECT_EQ(house.FindChild("Seen")->Position(), Vector3(1, 2, 3));
}

TEST_F(BoardsTest, StayClosedToTapsWhateverTheRemoteValuesSay) {
    boards[0]->DisablePlacementCollider();
    Deliver({{"GADSME_USE_ALL_CROSSPROMO", "true"}, {"GADSME_FORCE_CLICABLE_ON_GAMEPLAY", "true"}});
    ASSERT_EQ(partner.placements.size(), 3u);
    EXPECT_FALSE(partner.placements[0]->isClickable);
    EXPECT_FALSE(ShowsOurs(*boards[0]));
    EXPECT_TRUE(partner.placements[1]->isClickable);
}

TEST_F(BoardsTest, OpenTheStoreOnlyForATapThatIsMeantForThem) {
    Deliver({{"GADSME_USE_ALL_CROSSPROMO", "true"}});
    auto visits = 0;
    ScopedConnection opening = Device::Current().OpeningWebAddress.Add([&](auto&) { ++visits; });
    auto binding = World::Current().FindAny<GadsmeBinding>();
    binding->SetGadsmeCamera(World::Current().Create("Camera")->Add<Camera>());
    auto play = [&] {  // as the HUD does when it gets the focus
        GadsmePointerBlockHelper::blockGadsme = false;
        binding->SetInteractions(true, false);
    };
    auto tap = [&] {
        auto middle = Screen::Current().Size() * 0.5f;
        Input::Current().PointerDown(middle);
        app.Advance(40ms);
        boards[0]->CrossPromoClicked();
        Input::Current().PointerUp(middle);
        app.Advance(100ms);
    };
    play();
    auto& menu = MakeWindow<Veltrane::UI::StandardWindow>("Menu");
    menu.Show();
    app.Advance(1s);
    tap();
    EXPECT_EQ(visits, 0) << "it was meant for the menu";
    menu.Hide();
    app.Advance(1s);
    play();
    auto car = World::Current().Create("Car");
    car->SetPosition({0, 0, 5});
    car->Add<Collider>()->size = {4, 4, 4};
    app.Advance(40ms);
    tap();
    EXPECT_EQ(visits, 0) << "it was meant for the car";
    car->Destroy();
    app.Advance(40ms);
    tap();
    EXPECT_EQ(visits, 1);
}

TEST_F(BoardsTest, AreEmptyInReview) {
    Device::Current().program.version = "9.0";
    auto missions = World::Current().Create("Missions")->Add<MissionsAds>();
    missions->gadsmeAds = {World::Current().Create("Board of a mission")};
    Deliver({});
    app.Advance(2s);
    EXPECT_FALSE(boards[0]->content->IsActive());
    EXPECT_FALSE(missions->gadsmeAds[0]->IsActive());
    EXPECT_TRUE(partner.placements.empty());
}

TEST_F(BoardsTest, OfMissionsAreThereOnlyForTheCurrentOne) {
    auto missions = World::Current().Create("Missions")->Add<MissionsAds>();
    for (int i = 0; i < 4; ++i) missions->gadsmeAds.push_back(World::Current().Create("Board of a mission"));
    Deliver({});
    for (auto current : {2, 3}) {
        Storage::Current().SetInt("CurrentMission", current);
        app.Advance(1100ms);
        for (int i = 0; i < 4; ++i) EXPECT_EQ(missions->gadsmeAds[size_t(i)]->IsActive(), i == current) << i;
    }
}

}  // namespace
}  // namespace Game
