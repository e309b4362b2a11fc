#include "game/money/Balances.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/world/people/CharactersController.h"
#include "game/world/people/Player.h"
#include "tests/game/shell/stores/StoresTest.h"

namespace Game {
namespace {

class CharactersControllerTest : public StoresTest {
protected:
    CharactersControllerTest() {
        auto& table = characters.charactersParameters;
        table.resize(3);
        for (int32_t i = 0; i < 3; ++i) table[static_cast<size_t>(i)].id = i;
        table[1].priceItem = {PriceType::RedDiamonds, 10};
        table[2].priceItem = {PriceType::Money, 800};
    }
    CharactersController& characters = *World::Current().Create("Characters")->Add<CharactersController>();
};

TEST_F(CharactersControllerTest, AreUnlockedForTheirPrice) {
    EXPECT_TRUE(characters.charactersParameters[0].IsUnlocked());
    EXPECT_EQ(Storage::Current().GetInt("Character0"), 5);
    auto& window = MakeWindow<CharactersWindow>(CharactersWindow::WindowKey);
    window.ShowSubPanel(1);
    window.UnlockCharacterButton();
    EXPECT_FALSE(characters.charactersParameters[1].IsUnlocked());
    Balances::RedDiamondsAmount = 25;
    window.UnlockCharacterButton();
    window.UnlockCharacterButton();
    EXPECT_EQ(Balances::RedDiamondsAmount, 15);
    EXPECT_EQ(CharactersController::ChoosedCharacter, 1);
    characters.UnlockCharacter(-1);
    characters.UnlockCharacter(3);
    EXPECT_FALSE(characters.charactersParameters[2].IsUnlocked());
}

TEST_F(CharactersControllerTest, TheFirstChoiceIsMadeOnceAndUnlocksNobody) {
    auto& window = MakeWindow<ChooseCharacterWindow>("Choose character");
    EXPECT_TRUE(ChooseCharacterWindow::IsFirstShow);
    window.ChooseCharacterButton(2);
    EXPECT_FALSE(ChooseCharacterWindow::IsFirstShow);
    EXPECT_EQ(Storage::Current().GetInt("IsFirstShow"), 1);
    EXPECT_TRUE(characters.charactersParameters[2].IsUsed());
    EXPECT_FALSE(characters.charactersParameters[2].IsUnlocked());
}

TEST_F(CharactersControllerTest, WhoIsPlayedButLockedCanOnlyBeUnlocked) {
    auto& window = MakeWindow<CharactersWindow>(CharactersWindow::WindowKey);
    for (auto part : {&window.unlockButton, &window.chooseButton, &window.inUseContent, &window.ownedContent})
        *part = World::Current().Create("Part");
    auto shown = [&](int32_t character) {
        window.ShowSubPanel(character);
        return std::vector{window.unlockButton->IsActive(), window.chooseButton->IsActive(),
                           window.inUseContent->IsActive(), window.ownedContent->IsActive()};
    };
    characters.SelectCharacter(2);
    EXPECT_EQ(shown(2), (std::vector{true, false, false, false}));
    EXPECT_EQ(shown(0), (std::vector{false, true, false, true}));
    characters.UnlockCharacter(2);
    EXPECT_EQ(shown(2), (std::vector{false, false, true, true}));
}

TEST_F(CharactersControllerTest, OneOfThePlayersIsThere) {
    for (int32_t i = 0; i < 3; ++i) {
        auto player = World::Current().Create("Player")->Add<Player>();
        player->playerID = i;
        characters.players.push_back(player);
    }
    characters.SelectCharacter(1);
    for (size_t i = 0; i < 3; ++i) EXPECT_EQ(characters.players[i]->Owner().IsActive(), i == 1);
    EXPECT_EQ(Player::Instance->Get(), characters.players[1]);
    characters.SelectCharacter(9);  // stored by a version that had more characters
    EXPECT_TRUE(characters.players[1]->Owner().IsActive());
    EXPECT_EQ(CharactersController::ChoosedCharacter, 1);
}

}  // namespace
}  // namespace Game
