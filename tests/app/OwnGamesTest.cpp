#include "game/base/IAdvertisements.h"
#include "game/missions/MissionProgress.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "tests/app/AppFixture.h"

using namespace platform;
using namespace std::chrono_literals;
using namespace Veltrane::CrossPromo;

namespace {

using OwnGamesTest = AppFixture;

TEST_F(OwnGamesTest, AFilmThatComesWhileTheMenuIsOpenIsShownThere) {
    Game::StoredInt("IsFirstShow") = 1;  // a player who has played before, so the main menu opens by itself
    Game::MissionProgress::PlayerMissionsAttempts = 1;
    Game::IAdvertisements::EndReview();
    app.Start("Workbench/Menus");
    app.Advance(5s);
    ASSERT_EQ(Visible(), "Main menu");

    auto film = std::make_shared<Asset>();
    film->RemoteUri = "http://localhost/square.webm";
    film->LocalUri = "assets/Promo/tumblecab/square.webm";
    WaterfallEntry game;
    game.targetPlacement = "default";
    game.contents.emplace_back(nullptr, film);
    CrossPromoService::Current().GetAdUnitController(AdUnit::EmbeddedSquare)->SetWaterfallsData({game});
    app.Advance(1s);
    EXPECT_TRUE(World::Current().FindByName("Main menu")->FindChild("Promotion")->IsActive());
}

}  // namespace
