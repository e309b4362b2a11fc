#include "platform/canvas/Button.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using SceneFilesTest = GameTest;

/// No scene of ours calls these; others may.
TEST_F(SceneFilesTest, MayCallWhatIsThereForThem) {
    struct Call {
        const char *component, *name, *arguments;
    };
    for (auto& [component, name, arguments] : {
             Call{"MissionController", "SetPlayerPosition", R"("/It")"},
             {"MainMenuWindow", "UpgradeButtonsState", "true"},
             {"CarStoreWindow", "SetPrices", ""},
             {"GunStoreWindow", "SetPrices", ""},
             {"CharactersWindow", "Show", R"("Ida")"},
             {"TutorialGangster", "ShowTutorialStep", R"("Tutorial Use Joystick", 2.5)"},
             {"KestrowManager", "ShowTutorialHandcuffButton", R"("/It")"},
             {"KestrowManager", "ShowTutorialDelay", R"("MissionButton", 3)"},
             {"ExperienceManager", "GainExperienceScalable", "100, 3"},
             {"DeathScreen", "SetUpDeathScreen", R"([1, 2, 3], "Ben")"},
             {"CarController", "CmdSetBrakeLights", "true"},
             {"CarController", "CmdSetReverseLights", "true"},
             {"CarController", "EscModule", ""},
             {"CarController", "Revs", "0.5"},
             {"CarController", "ApplyInput", "0.1, 1, 3, 0, 0"},
             {"CarController", "CmdHorn", R"(1, [0, 1, 2], [0, 90, 0], "Car")"},
             {"Health", "TakeDamage", R"(10, "Gun", [0, 0, 1], false)"},
             {"VehicleHealth", "TakeDamage", "10, true, false"},
             {"VehicleHealth", "DestroyVehicle", "[0, 1, 2], [0, 90, 0]"},
             {"PlayerAI", "SetEnemyTarget", R"("/It")"},
             {"AchievementsWindow", "IncreaseAchievement", R"("driver", 5)"},
             {"ShopItem", "BuyItem", ""},
             {"UIServerList", "Connect", R"("127.0.0.1:7777")"},
             {"BSystemUI", "LoadDefault", ""},
             {"BSystemUI", "PathReturn", ""},
         }) {
        auto type = "\"Game." + std::string(component) + '"';
        auto text = R"({"objects": [{ "name": "It", "active": false, "components": [{ )" + type +
                    R"(: {} }] }, { "name": "Key", "components": [{ "Platform.Button": { "clicked": [
                    { "target": "/It", "component": )" +
                    type + R"(, "call": ")" + name + '"' +
                    (*arguments ? R"(, "arguments": [)" + std::string(arguments) + ']' : "") + "}] } }] }]}";
        Resources::Current().Provide("scenes/Calls", text);
        ASSERT_TRUE(World::Current().LoadNow("Calls")) << component << '.' << name;
        World::Current().FindByName("Key")->Find<Button>()->OnSubmit();  // and it breaks nothing
    }
}

TEST_F(SceneFilesTest, MaySetWhatIsThereForThem) {
    for (auto component : {
             R"("CarController": { "intensityEsc": 0.2 })",
             R"("SkinnedSurfaceScatter": { "template": "/It" })",
             R"("PlayerAI": { "HasHandsUp": true, "isfearful": true, "isfearfulWalking": true })",
             R"("AISensor": { "canHorn": false })",
             R"("UISlot": { "amountContent": "/It", "cooldownIndicator": "/It" })",
             R"("UIDragAndDrop": { "_button": "Secondary" })",
             R"("ShopItem": { "Scale": [2, 2, 1] })",
             R"("SlotMachineManager": { "interactKey": "Digit7" })",
             R"("LoadingScreen": { "loadingTexts": ["Rowing", "Landing"] })",
         }) {
        auto text = R"({"objects": [{ "name": "It", "active": false, "components": [{ "Game.)" +
                    std::string(component).substr(1) + "}] }]}";
        Resources::Current().Provide("scenes/Fields", text);
        EXPECT_TRUE(World::Current().LoadNow("Fields")) << component;
    }
}

}  // namespace
}  // namespace Game
