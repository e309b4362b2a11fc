#include <ranges>

#include "platform/canvas/Button.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using SceneFilesTest = GameTest;

/// Calls of methods that none of our scenes uses, but that other scenes may use.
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
             {"TriggerInGameButton", "HandleOnVehicleBoughtEvent", R"({ "templateName": "Skid steer" })"},
             {"CoreAudioWrapper", "PlayAudio", R"("car_horn", true, 0.5)"},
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
        World::Current().FindByName("Key")->Find<Button>()->OnSubmit();  // the calls must not break anything
    }
}

/// Calls with any arguments: wrong ones may be refused, but must not break anything.
TEST_F(SceneFilesTest, MayCallTheOperationsOfEachMode) {
    struct Class {
        std::string_view name, operations;
    };
    for (auto& [name, operations] : {
             Class{"DemolitionBuilding",
                   "EnableDemolition DestroyAll CheckIsDemolished FindFloatingParts ActivateParticles "
                   "GetRubble "
                   "DestroyingRubble UpdateRubbleParts ClearAllRubble ResetPrefs Log"},
             {"DemolitionBuildingChunk", "Hit ActivateRigidBody Free FreeAll CheckIsDemolished"},
             {"DemolitionBuildingPart", "ActivateRigidBody Hit Free DisablePart"},
             {"DemolitionVehicleController", "Collision"},
             {"DemolitionRigidbodyController", "ActivateRigidBody AddForce CheckFreeNeighbors"},
             {"TransportingVehicleController",
              "LoadCargo UnloadCargo ClearCargo ShowLoadoutProgressBar HideLoadoutProgressBar"},
             {"DestroyingMachineController", "EnableParticle DisableParticles"},
             {"ConstructionBuildingController", "SetFinalStage CompleteBuilding Reset"},
             {"CompactorVehicleController", "ActivateCompactor UpdateState"},
             {"TriggerInGameButton",
              "ButtonState RemainingPriceUpdate GetInVehicle BuyVehicle DropPurchaseFunds "
              "HandleOnVehicleBoughtEvent"},
             {"DemolitionConstructionManager",
              "ShowTutorial HideTutorial TutorialStepCompleted HandleOnVehicleBoughtEvent"},
             {"Instance", "Create AddPlayer RemovePlayer"},
             {"PlayerInventoryModule", "Add Remove"},
             {"ItemDrop", "OnClientInteract"},
             {"ShopItem", "SetUpItem"},
             {"ItemShopInteraction", "DisableItemShopUI LockCursor"},
             {"BSystem", "Rotate"},
             {"PlaceableObject", "Place"},
             {"BSystemPreview", "UpdateModel"},
             {"BSystemDebug", "Choose"},
             {"BSystemUI", "SetActive LoadDefault OnOptionSelect PathReturn OnItemSelect ResetUI"},
             {"UICategory", "ClearOptions SelectOption"},
             {"SlotMachineManager",
              "SpinReels ResetBetValue UpdateReelImages CheckWinningCombinations DisplayWinningText "
              "DisplayLostText LockCursor"},
             {"UIAuth", "ChangeContent"},
             {"UIPopup", "Show"},
             {"UIConfirmation", "Show"},
             {"UIServerList", "Connect"},
             {"ChatSystem", "OnSend AppendMessage"},
             {"KillMessage", "ShowKillMessage"},
             {"UIMessage", "ShowMessage"},
             {"UIFadeImage", "Show Hide"},
             {"ZQPluginsBinding",
              "TryShowInterstitialAd TryShowInterstitialByAdBreak ForceInterstitialOnNextShow "
              "ShowInterstitialAd "
              "ResetInterstitial ShowVideo ResetResultScreenVideoCounter ShowBanner HideBanner "
              "DisplayAppReviewPage RegisterPush ShowRODO"},
             {"GameplayInterstitials", "ResetInterval"},
             {"BannerController", "RefreshBanner ForceHideBanner"},
             {"EventSystemController", "SetEventSystem"},
             {"InReviewObjectActivator", "CheckInReview SetReviewState"},
             {"LocalNotificationBinding", "ScheduleNotifications ClearNotifications RegisterPush"},
             {"UsercentricsButton", "ButtonClick"},
             {"GadsmeBinding",
              "SetGadsmeCamera SwitchCameraToUI SetInteractions SetCustomBlock SetClicableStateInSDK "
              "CrossPromoClicked"},
             {"GadsmePointerBlockHelper", "EnableCheckingInput"},
             {"GadsmeCrossPromoObject", "SetEnable"},
             {"GadsmeSceneObject",
              "RandomizeCrossPromoObject ContentFailed DisablePlacementCollider CrossPromoClicked"},
         }) {
        auto fullName = "Game." + std::string(name);
        Resources::Current().Provide("scenes/Calls", R"({"objects": [{ "name": "It", "components": [{ ")" +
                                                         fullName + R"(": {} }] }]})");
        ASSERT_TRUE(World::Current().LoadNow("Calls")) << name;
        auto type = TypeRegistry::Instance().Find(fullName);
        for (auto word : operations | std::views::split(' ')) {
            std::string_view operation(word.begin(), word.end());
            const Method* method = nullptr;
            for (auto each = type; each && !method; each = each->Base()) {
                auto found = std::ranges::find(each->Methods(), operation, &Method::Name);
                if (found != each->Methods().end()) method = &*found;
            }
            ASSERT_TRUE(method) << name << '.' << operation;
            std::vector<Value> arguments;
            for (auto parameter : method->Parameters())
                arguments.push_back(Value::CopyOf(*parameter, parameter->Create().get()));
            Ref<SceneObject> it = World::Current().FindByName("It");
            if (!it) break;  // the last call has destroyed the object
            RunLogged(
                [&] {
                    EXPECT_TRUE(
                        it->Components()[0]->CallByName(operation, std::span<const Value>(arguments)));
                },
                "Refused: ");
        }
        app.Advance(40ms);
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
