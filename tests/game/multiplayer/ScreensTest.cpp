#include "game/multiplayer/MSClient.h"
#include "game/multiplayer/UIAuth.h"
#include "game/multiplayer/UIFadeImage.h"
#include "game/multiplayer/UIStuff.h"
#include "tests/game/GameTest.h"
#include "tests/support/network/SimulatedNetwork.h"

namespace Game {
namespace {

using MasterServer::MSClient;
using Veltrane::UI::InputField;

using ScreensTest = GameTest;

TEST_F(ScreensTest, TheFadeStaysUntilNobodyWantsIt) {
    auto fade = World::Current().Create("Fade")->Add<UIFadeImage>();
    fade->_fadeImage = World::Current().Create("Cover")->Add<Image>();
    fade->_fadeImage->SetColor({0, 0, 0, 0});
    auto isDone = false;
    fade->Show(1, [&] { isDone = true; });
    app.Advance(1s);
    EXPECT_TRUE(isDone);
    fade->Show(1);
    fade->Hide();
    app.Advance(1s);
    EXPECT_FLOAT_EQ(fade->_fadeImage->OwnColor().alpha, 1);
    fade->Hide();
    app.Advance(1s);
    EXPECT_FALSE(fade->_fadeImage->Owner().IsActive());
}

TEST_F(ScreensTest, AnAccountNeedsAPassword) {
    SimulatedNetwork network(app.Time());
    auto client = World::Current().Create("Master server")->Add<MSClient>();
    auto object = World::Current().Create("Form");
    object->SetActive(false);
    auto form = object->Add<UIAuth>();
    auto input = [&](const char* name) { return World::Current().Create(name)->Add<InputField>(); };
    form->_rUsernameIF = input("Name");
    form->_rEmailIF = input("Email");
    form->_rPasswordIF = input("Password");
    form->_rContinueButton = World::Current().Create("Continue")->Add<Button>();
    object->SetActive(true);
    form->_rPasswordIF->SetText("short");
    form->_rContinueButton->OnSubmit();
    EXPECT_EQ(MSClient::State(), MSClient::NetworkState::Idle);
    form->_rPasswordIF->SetText("secret1");
    form->_rContinueButton->OnSubmit();
    EXPECT_EQ(MSClient::State(), MSClient::NetworkState::Pending);
    client->Stop();
}

}  // namespace
}  // namespace Game
