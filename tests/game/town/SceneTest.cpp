#include <set>

#include "game/shell/missions/GameManager.h"
#include "game/shell/missions/Mission.h"
#include "game/shell/missions/MissionController.h"
#include "game/shell/missions/MissionGenericBase.h"
#include "game/shell/missions/MissionPart.h"
#include "game/shell/missions/MissionPath.h"
#include "game/shell/missions/MissionTarget.h"
#include "game/shell/neighbours/ZQPluginsBinding.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/CharactersController.h"
#include "game/shell/stores/GarageController.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/values/UpgradeController.h"
#include "game/shell/windows/SettingsWindow.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/FollowTransform.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/people/WeaponsController.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "platform/canvas/Button.h"
#include "platform/physics/Collider.h"
#include "platform/resources/Resources.h"
#include "platform/scene/Layers.h"
#include "sdk/localization/ILocalizationService.h"
#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

/// What the code expects of a scene and finds by type, name, tag or layer. Says what is missing.
class SceneTest : public TownTest {
protected:
    void Need(bool isThere, const std::string& otherwise) {
        if (!isThere) missing.push_back(otherwise);
    }
    template <class T>
    void NeedOne(const char* name) {
        auto count = World::Current().FindAll<T>(true).size();
        Need(count == 1, Format("There must be one {0}, not {1}.", name, count));
    }
    void NeedText(const std::string& key) {
        std::string text;
        for (auto language : Core::Localization->GetAllLanguages()) {
            Need(key.empty() || Core::Localization->TryGetString(key, language, text),
                 Format("\"{0}\" has no text in {1}.", key, language->Name()));
        }
    }
    void CheckSingles() {
        NeedOne<GameManager>("GameManager");
        NeedOne<MissionController>("MissionController");
        NeedOne<UpgradeController>("UpgradeController");
        NeedOne<CharactersController>("CharactersController");
        NeedOne<GameInput>("GameInput");
        NeedOne<CameraManager>("CameraManager");
        NeedOne<ZQPluginsBinding>("ZQPluginsBinding");
        NeedOne<GarageController>("GarageController");
        auto settings = World::Current().FindAny<SettingsWindow>(true);
        Need(settings && settings->qualityResolutionHQ && settings->qualityResolutionLow,
             "The settings don't reach the resolution.");
        for (auto name : {"Camera_Vehicle", "PlayerFollowCamera", "MainCamera"})
            Need(World::Current().FindByName(name), Format("No object is called \"{0}\".", name));
        for (auto name : {"DroppedMoney", "DroppedRubin"})
            Need(!!Resources::Current().LoadTemplate(name), Format("Nobody can drop a {0}.", name));
        auto waypoints = World::Current().FindAll<AIWaypointSystem>();
        Need(std::ranges::any_of(waypoints,
                                 [](auto waypoint) {
                                     return waypoint->Owner().Tag() == "BOTWAYPOINT" &&
                                            !waypoint->isCarWaypoint;
                                 }),
             "Frightened people don't know where to run.");
    }
    void CheckColliders() {
        for (auto collider : World::Current().FindAll<Collider>(true)) {
            auto& owner = collider->Owner();
            if (collider->isZone) continue;
            Need(owner.Tag() != "Player" || owner.Find<Health>(), owner.Name() + " can't be hurt.");
            Need(owner.Tag() != "Vehicle" || owner.Find<VehicleHealth>(), owner.Name() + " can't be broken.");
        }
    }
    void CheckCharacters() {
        auto& controller = *CharactersController::Ins->Get();
        auto awake = 0;
        Need(controller.players.size() == controller.charactersParameters.size(),
             "Not every character in the table has a player object.");
        for (size_t i = 0; i < controller.players.size(); ++i) {
            auto& player = *controller.players[i];
            auto& name = player.Owner().Name();
            awake += player.Owner().IsActive();
            Need(player.playerID == int(i) && controller.charactersParameters[i].id == int(i),
                 name + " has another number as player than in the table.");
            Need(player.isPlayer, name + " can't be played.");
            auto weapons = player.Find<WeaponsController>();
            for (auto& weapon : FindStore<GunStoreWindow>().items)
                Need(weapons && weapons->weaponsParent && weapons->weaponsParent->FindChild(weapon.name),
                     name + " has no " + weapon.name + ".");
            for (auto pivot : World::Current().FindAll<FollowTransform>(true))
                Need(!pivot->Owner().IsBelow(player.Owner()), "The cameras' pivot sleeps with " + name + ".");
        }
        Need(awake == 1, Format("{0} characters are awake at the start.", awake));
    }
    template <class T>
    static T& FindStore() {
        return *World::Current().FindAny<T>(true);
    }
    void CheckDetails(const MissionDetails& details, std::set<int>& ids) {
        Need(ids.insert(details.id).second, Format("Two missions have the id {0}.", details.id));
        for (auto& key : {details.tittleTextKey, details.descriptionTextKey, details.completedTextKey,
                          details.failTextKey})
            NeedText(key);
        Need(!!details.iconSprite, details.tittleTextKey + " has no picture.");
    }
    void CheckMissions() {
        auto& controller = *MissionController::Ins->Get();
        std::set<int> ids;
        std::set<std::string> saves;
        for (auto& parent : {controller.missionsPointSavesParent, controller.missionsTriggerSavesParent}) {
            for (auto save : parent->Children())
                Need(saves.insert(save->Name()).second, "Two places are called " + save->Name() + ".");
        }
        for (size_t i = 0; i < controller.missions.size(); ++i) {
            auto& mission = *controller.missions[i];
            auto& name = mission.Owner().Name();
            CheckDetails(mission.missionDetails, ids);
            Need(mission.missionDetails.id == int(i), name + " is not at the place of its id.");
            Need(!mission.Owner().IsActive(), name + " is on at the start.");
            Need(mission.saveNameObject && saves.contains(mission.saveNameObject->Name()),
                 name + " begins anew nowhere.");
            auto targets = mission.Owner().FindAllBelow<MissionTarget>(true);
            Need(targets.size() == 1 && !targets[0]->Owner().FindUpward<MissionPart>() &&
                     !targets[0]->Find<Collider>() && targets[0]->stepsToComplete == 1,
                 name + " never ends.");
            for (auto part : mission.Owner().FindAllBelow<MissionPart>(true))
                Need(part->Owner().FindBelow<MissionPath>(true),
                     Format("The arrow shows no way in part {0} of {1}.", part->partIndex, name));
        }
        Need(!controller.genericMissions.empty(), "After the last mission there is nothing to do.");
        for (auto& mission : controller.genericMissions) {
            CheckDetails(mission->missionDetails, ids);
            Need(mission->missionDetails.id < MissionDetails::FirstBonusId,
                 "An endless mission has a bonus's id.");
        }
        for (auto& mission : controller.bonusMissions) {
            CheckDetails(mission->missionDetails, ids);
            Need(mission->missionDetails.id >= MissionDetails::FirstBonusId &&
                     mission->missionDetails.isBonusMission,
                 "A bonus mission has no bonus's id.");
        }
        for (int i = 1; i <= 4; ++i) NeedText(Format("mission_fail_default_{0}", i));
    }
    void CheckKeys() {
        for (auto button : World::Current().FindAll<Button>(true)) {
            for (auto& call : button->calls.calls) {
                if (call.operation != "ShowWindow" && call.operation != "HideWindow") continue;
                auto key = call.argument.As<std::string>();
                Need(Core::UI->GetWindow(key),
                     Format("{0} looks for a window \"{1}\".", button->Owner().Name(), key));
            }
        }
    }
    void CheckStores() {
        auto& vehicles = FindStore<CarStoreWindow>().vehicles;
        auto& garage = *GarageController::Instance->Get();
        for (auto& vehicle : vehicles) {
            NeedText(vehicle.name);
            Need(vehicle.price % 50 == 0 && !vehicle.templateName.empty(),
                 "A price or name is wrong: " + vehicle.name);
            for (auto& other : vehicles)
                Need(&other == &vehicle || other.templateName.find(vehicle.templateName) == std::string::npos,
                     vehicle.templateName + " is part of " + other.templateName + ".");
        }
        Need(garage.vehicleTemplates.size() == garage.playerTeleportPosition.size(),
             "Not every vehicle in the garage has a place beside it.");
        for (auto& vehicle : garage.vehicleTemplates)
            Need(std::ranges::any_of(vehicles,
                                     [&](auto& sold) { return vehicle->Name() == sold.templateName; }),
                 "Nobody sells the garage's " + vehicle->Name() + ".");

        auto& weapons = FindStore<GunStoreWindow>().items;
        Need(weapons.front().name == "fists", "The first weapon isn't fists.");
        Need(std::ranges::is_partitioned(weapons, [](auto& weapon) { return !weapon.isGun; }),
             "Guns stand before fists.");
        for (auto& weapon : weapons) NeedText(weapon.name);
        for (auto name : {"health", "power", "earnings", "engine", "loadout", "turbo"})
            Need(UpgradeController::Instance->Get()->GetUpgrade(name),
                 Format("{0} can't be upgraded.", name));

        std::set<std::string> trophies;
        for (auto& trophy : FindStore<AchievementsWindow>().achievements) {
            trophies.insert(trophy.nameLocKey);
            Need(!trophy.targetValues.empty(), trophy.nameLocKey + " has no target.");
        }
        for (auto id : {"walker", "playa", "thief", "handcuff", "carmageddon", "driver", "destructor",
                        "detective", "ad-dict"})
            Need(trophies.contains(id), Format("Nobody counts for \"{0}\".", id));
    }

    std::vector<std::string> missing;
};

TEST_F(SceneTest, TheTownHoldsWhatTheGameNeeds) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(20ms);
    CheckSingles();
    CheckColliders();
    CheckCharacters();
    CheckMissions();
    CheckStores();
    CheckKeys();
    EXPECT_THAT(missing, testing::IsEmpty());
}

}  // namespace
}  // namespace Game
