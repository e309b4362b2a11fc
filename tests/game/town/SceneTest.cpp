#include <set>

#include "game/missions/Mission.h"
#include "game/missions/MissionController.h"
#include "game/missions/MissionGenericBase.h"
#include "game/missions/MissionPart.h"
#include "game/missions/MissionPath.h"
#include "game/missions/MissionTarget.h"
#include "game/missions/TriggerGame.h"
#include "game/missions/TriggerReset.h"
#include "game/monetisation/MissionsAds.h"
#include "game/monetisation/ZQPluginsBinding.h"
#include "game/money/UpgradeController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/KestrowManager.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/stores/GarageController.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/stores/UIVideoRewardButton.h"
#include "game/shell/stores/UIWeaponItem.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/SettingsWindow.h"
#include "game/world/bots/AISensor.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/CameraFollow.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/SteeringWheel.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/loot/ATMController.h"
#include "game/world/people/CharactersController.h"
#include "game/world/people/FollowTransform.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/sounds/AudioPlayer.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/animation/Animator.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/Canvases.h"
#include "platform/canvas/Graphic.h"
#include "platform/device/Screen.h"
#include "platform/models/ModelView.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Ragdoll.h"
#include "platform/physics/Wheel.h"
#include "platform/render/Camera.h"
#include "platform/resources/Resources.h"
#include "platform/scene/Layers.h"
#include "sdk/localization/Label.h"
#include "tests/game/town/NeedsTest.h"

namespace Game {
namespace {

/// Checks what the code expects of a scene and finds there by type, name, tag or layer.
class SceneTest : public NeedsTest {
protected:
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
        auto ride = World::Current().FindByName("Camera_Vehicle");
        Need(ride && ride->Find<CameraFollow>() && ride->Find<Camera>() && !ride->Find<Camera>()->IsEnabled(),
             "Two cameras show the picture.");
        auto cameras = World::Current().FindAll<Camera>(true);
        Need(std::ranges::count_if(cameras,
                                   [](auto camera) { return camera->Owner().Tag() == "MainCamera"; }) == 1,
             "Not one camera is the main one.");
        Need(Physics::Current().DoLayersTouch(VehicleEnter::Layer, Layers::ByName("Player")),
             "Nobody is noticed beside a car.");
        for (auto name : {"Player", "Bot", "Vehicle", "Vehicles", "Default"})
            Need(Layers::ByName(name) >= 0, Format("There is no layer {0}.", name));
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
    /// Checks all people: the player's character, the other characters and everybody else.
    void CheckPeople() {
        for (auto mind : World::Current().FindAll<PlayerAI>(true)) {
            auto& who = mind->Owner();
            auto& name = who.Name();
            auto player = who.Find<Player>();
            auto health = who.Find<Health>();
            if (!player || !health) {
                Need(false, name + " is only half a person.");
                continue;
            }
            auto isPlayer = player->isPlayer;
            Need(who.Tag() == "Player" && who.Layer() == Layers::ByName(isPlayer ? "Player" : "Bot"),
                 name + " is not known as somebody.");
            Need(player->IsEnabled() == isPlayer && mind->IsEnabled() != isPlayer, name + " has two wills.");
            Need((mind->allyGroupID == 0) == isPlayer, name + " fights nobody.");
            Need(!!health->ragdollMainRigidbody && who.FindBelow<Ragdoll>(true), name + " can't fall.");
            Need(who.Find<PlayerInteraction>() && who.Find<MMAModule>(), name + " can't use a car or fists.");
            Need(isPlayer || who.FindBelow<Navigator>(true) || mind->forceIdle, name + " can't walk.");
            auto weapons = who.Find<WeaponsController>();
            auto shoots = mind->botType == PlayerAI::BotTypeEnum::PatrolShooter ||
                          mind->botType == PlayerAI::BotTypeEnum::GuardShooter;
            Need(!shoots || (weapons && weapons->currentWeapon), name + " has nothing to shoot with.");
            Need(mind->botType != PlayerAI::BotTypeEnum::GuardShooter || mind->protectedObject ||
                     who.FindUpward<MissionGenericBase>(),
                 name + " guards nothing.");
            if (isPlayer)
                Need(who.Find<PlayerInventoryModule>() && who.Find<ManageTPController>() &&
                         who.Find<ThirdPersonController>(),
                     name + " can't be moved.");
            if (auto animator = who.Find<Animator>()) plans.insert(animator->plan);
        }
        Need(plans.size() == 1, "People live by different plans.");
        for (auto& plan : plans) CheckPlan(*plan);
    }
    void CheckPlan(const AnimatorPlan& plan) {
        Need(plan.layers.size() == 3, "People have no layers for arms and fear.");
        std::set<std::string> states;
        std::set<std::string> calls;
        for (auto [clip, rules] : plan.clips) {
            for (auto& event : rules.events) calls.insert(event.call);
        }
        Need(calls.contains("OnFootstep") && calls.contains("OnLand"), "Nobody hears steps.");
        for (auto& layer : plan.layers) {
            for (auto& state : layer.states) {
                states.insert(state.name);
                auto isBlow = state.name.starts_with("Punch") || state.name.starts_with("Kick");
                if (!isBlow || state.name == "KickOut") continue;
                auto clip = state.clips.empty() ? nullptr : plan.clips.Find(state.clips[0].name);
                Need(clip && std::ranges::any_of(clip->events,
                                                 [](auto& event) {
                                                     return event.call == "AnimEvent" &&
                                                            event.text.find("Hit") != std::string::npos;
                                                 }),
                     state.name + " hits nobody.");
            }
        }
        for (auto name : {"Idle Walk Run Blend", "EnterVehicle0", "EnterVehicle1", "ExitVehicle0",
                          "ExitVehicle1", "GetKickedOut", "KickOut", "Handcuff", "Handcuffed",
                          "standingupbelly", "InAir", "FearfulRunning", "HandsUp"})
            Need(states.contains(name), Format("Nobody knows how to do {0}.", name));
        for (auto car : World::Current().FindAll<VehicleSync>(true)) {
            for (auto& seat : car->_seats) {
                for (auto id : {seat.AnimID, seat.AnimShortenedID})
                    Need(states.contains(Format("EnterVehicle{0}", id)) &&
                             states.contains(Format("ExitVehicle{0}", id)),
                         Format("Nobody gets into the {0} by way {1}.", car->Owner().Name(), id));
            }
        }
        for (auto name : {"FearfulRunning", "HandsUp"})
            Need(std::ranges::any_of(plan.layers.back().states,
                                     [&](auto& state) { return state.name == name; }),
                 Format("{0} is no matter of the arms.", name));
        for (auto [parameter, count] : {std::pair("Punch", 5), std::pair("Kick", 4)}) {
            for (int i = 0; i < count; ++i) {
                auto begins = [&](const Transition& way) {
                    return std::ranges::any_of(way.when, [&](auto& condition) {
                        return condition.parameter == parameter &&
                               (!condition.is || *condition.is == static_cast<float>(i)) &&
                               (!condition.above || *condition.above < static_cast<float>(i)) &&
                               (!condition.below || *condition.below > static_cast<float>(i));
                    });
                };
                Need(std::ranges::any_of(plan.layers[0].fromAny, begins) ||
                         std::ranges::any_of(plan.layers[0].states[0].next, begins),
                     Format("{0} {1} is no blow.", parameter, i));
            }
        }
    }
    void CheckWaypoints() {
        for (auto waypoint : World::Current().FindAll<AIWaypointSystem>(true)) {
            auto zone = waypoint->Find<Collider>();
            auto& name = waypoint->Owner().Name();
            Need(zone && zone->isZone, name + " is a waypoint without a place.");
            if (waypoint->isCarWaypoint) continue;
            Need(IsOnGround(waypoint->Owner().Position()), "Nobody reaches " + name + ".");
        }
    }
    /// How far in front of the car's middle a wheel is, in metres.
    static float Along(const CarController& car, size_t wheel) {
        return car.Owner().ToWorld().Inverse().Apply(car.wheelsCollider[wheel]->Owner().Position()).z;
    }
    /// Checks what lets the player in: a zone and a button that he can tap. In the traffic, both
    /// belong to the visible car, not to the object with the seats.
    void CheckDoor(const TrafficCar* traffic, const VehicleSync& seats) {
        auto& name = seats.Owner().Name();
        auto& whole = traffic ? traffic->Owner() : seats.Owner();
        auto isOutside = [&](const Component& part) {
            return !traffic || !part.Owner().IsBelow(seats.Owner());
        };
        Need(std::ranges::any_of(whole.FindAllBelow<VehicleEnter>(true),
                                 [&](auto zone) { return isOutside(*zone) && zone->VehicleSync == &seats; }),
             "Nobody gets into the " + name + ".");
        auto hasSign = [&](ButtonVehicle* button) {
            auto sign = button->getInButton ? button->getInButton->Find<Collider>() : nullptr;
            return isOutside(*button) && button->vehicleSync == &seats && sign &&
                   sign->Owner().Layer() == Layers::ByName("Vehicles");
        };
        Need(std::ranges::any_of(whole.FindAllBelow<ButtonVehicle>(true), hasSign),
             "Nobody can tap on the " + name + ".");
        Need(!traffic || (!seats.Owner().IsActive() && seats._aiPlayers.empty()),
             "The " + name + " in the traffic is there twice.");
    }
    void CheckVehicles() {
        for (auto car : World::Current().FindAll<CarController>(true)) {
            auto& owner = car->Owner();
            auto& name = owner.Name();
            auto seats = owner.Find<VehicleSync>();
            Need(owner.Tag() == "Vehicle" && owner.Layer() == Layers::ByName("Vehicles"),
                 name + " isn't known as a vehicle.");
            Need(seats && owner.Find<Body>() && owner.Find<VehicleHealth>() && owner.Find<CarAI>(),
                 name + " isn't all there.");
            Need(
                seats && !seats->_seats.empty() && seats->_seats[0].EnterPoint && seats->_seats[0].DriverSeat,
                name + " has no seat for a driver.");
            Need(car->CarHornID >= 0 && car->CarHornID <= 2, name + " has no horn.");
            Need(std::ranges::none_of(owner.Find<ModelView>()->model->materials,
                                      [](auto& look) { return look->finish == Material::Finish::Window; }),
                 name + " shows lit rooms behind its windows at night.");
            Need(owner.FindChild("indicator hint arrow anchor"), name + " has no place for the arrow.");
            Need(car->CarHornSoundTemplate && owner.Find<VehicleHealth>()->VehicleExplosionTemplate &&
                     owner.Find<VehicleHealth>()->VehicleDestroyedTemplate,
                 name + " leaves no wreck.");
            auto sensor = owner.FindBelow<AISensor>(true);
            Need(sensor && sensor->carAI.Get() == owner.Find<CarAI>(), name + " sees nobody ahead.");
            Need(!owner.IsActive() || (car->wheelsCollider.size() == 4 && Along(*car, 0) > 0 &&
                                       Along(*car, 1) > 0 && Along(*car, 2) < 0 && Along(*car, 3) < 0),
                 name + " steers with the wrong wheels.");
            Need(!owner.IsActive() || !seats || HasRoom(seats->_seats[0].EnterPoint->Position(), &owner),
                 "Nobody can stand beside the " + name + ".");
            auto traffic = owner.FindUpward<TrafficCar>();
            if (seats && (!traffic || traffic->IsDriving())) CheckDoor(traffic, *seats);
        }
    }
    void CheckControls() {
        Need(World::Current().FindAny<TriggerReset>(true), "Who falls out of the world falls for ever.");
        auto wheel = World::Current().FindAny<SteeringWheel>(true);
        Need(wheel && wheel->currentGear == 2, "Cars begin in reverse.");
        auto& hud = FindStore<GameplayWindow>();
        Need(
            hud.movingJoystick && hud.healthBar && hud.getOUTButton && hud.tutorialHandMovingOutVehicleButton,
            "The HUD lacks a control.");
        for (auto key : {"Mission", "Missions", "Phone", "Loading Window", "Question Window",
                         "Waiting Window", "Rate Me Window", "Characters Window"})
            Need(Core::UI->GetWindow(key), Format("There is no \"{0}\".", key));
        std::set<std::string> videos;
        for (auto button : World::Current().FindAll<UIVideoRewardButton>(true))
            Need(videos.insert(button->Owner().Name()).second,
                 "Two video buttons are called " + button->Owner().Name() + ".");
    }
    void CheckColliders() {
        for (auto collider : World::Current().FindAll<Collider>(true)) {
            auto& owner = collider->Owner();
            if (collider->isZone) continue;
            constexpr int Unnoticed = 31;
            Need(owner.Layer() != Unnoticed, owner.Name() + " is never noticed.");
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
            auto fists =
                weapons && weapons->weaponsParent ? weapons->weaponsParent->FindChild("fists") : nullptr;
            Need(fists && !fists->Find<Weapon>()->shootingWeapon, name + " has no fists.");
            for (auto& weapon : FindStore<GunStoreWindow>().items)
                Need(weapons && weapons->weaponsParent && weapons->weaponsParent->FindChild(weapon.name),
                     name + " has no " + weapon.name + ".");
            for (auto pivot : World::Current().FindAll<FollowTransform>(true))
                Need(!pivot->Owner().IsBelow(player.Owner()), "The cameras' pivot sleeps with " + name + ".");
        }
        auto& window = FindStore<CharactersWindow>();
        auto tiles = window.Owner().FindAllBelow<UICharacterElement>(true);
        Need(controller.players.size() == window.panels.size() &&
                 controller.players.size() == window.characterElements.size(),
             "Not every character can be chosen.");
        for (size_t i = 0; i < window.panels.size(); ++i)
            Need(window.panels[i]->Name() == controller.charactersParameters[i].name &&
                     tiles[i] == window.characterElements[i].Get(),
                 window.panels[i]->Name() + " is not at the same place in the window and in the table.");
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
        NeedText("endless_melee_failed");
    }
    /// Billboards must stand free on level ground, beside the ways.
    void CheckBoards() {
        auto boards = World::Current().FindAny<MissionsAds>(true);
        auto missions = MissionController::Ins->Get()->missions.size();
        if (!boards || boards->gadsmeAds.size() != missions)
            return Need(false, "Not each mission has a board.");
        for (auto& board : boards->gadsmeAds) {
            auto place = board->Position();
            auto ground = Physics::Current().Cast({place + Vector3{0, 2, 0}, {0, -1, 0}, 4});
            auto height = ground ? place.y + 2 - ground->distance : -100;
            Need(std::abs(height - place.y) < 0.1f,
                 Format("{0} stands at {1} where the ground is at {2}.", board->Name(), place.y, height));
            auto near = Physics::Current().WithinBox(place + Vector3{0, 1.8f, 0}, {4.2f, 2.8f, 1.2f},
                                                     board->Rotation());
            for (auto other : near)
                Need(other->AttachedTo(), Format("{0} stands in {1}.", board->Name(), other->Owner().Name()));
        }
    }
    void CheckKeys() {
        for (auto label : World::Current().FindAll<Veltrane::UI::Label>(true))
            NeedText(label->LocalizedStringKey());
        for (auto button : World::Current().FindAll<Button>(true)) {
            for (auto& call : button->calls.calls) {
                if (call.operation != "ShowWindow" && call.operation != "HideWindow") continue;
                auto key = call.arguments.at(0).As<std::string>();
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
        for (size_t i = 0; i < garage.playerTeleportPosition.size(); ++i) {
            auto place = garage.playerTeleportPosition[i]->Position();
            auto nearest = std::ranges::min_element(garage.vehicleTemplates, {}, [&](auto& vehicle) {
                return (vehicle->Position() - place).Length();
            });
            Need(*nearest == garage.vehicleTemplates[i] && (*nearest)->Find<VehicleSync>(),
                 "Who comes for the " + garage.vehicleTemplates[i]->Name() + " stands elsewhere.");
        }

        auto& weapons = FindStore<GunStoreWindow>().items;
        Need(weapons.front().name == "fists", "The first weapon isn't fists.");
        Need(std::ranges::is_partitioned(weapons, [](auto& weapon) { return !weapon.isGun; }),
             "Guns stand before fists.");
        auto pay = UpgradeController::Instance->Get()->GetMissionReward();
        Need(std::ranges::any_of(weapons,
                                 [&](auto& weapon) {
                                     return weapon.isGun && !weapon.useRedDiamonds &&
                                            static_cast<float>(weapon.price) <= pay;
                                 }),
             "Nobody can afford a gun after a mission.");
        for (auto& weapon : weapons) {
            NeedText(weapon.name);
            Need(weapon.useRedDiamonds || weapon.price % 50 == 0, "A price is wrong: " + weapon.name);
        }
        auto& gunStore = FindStore<GunStoreWindow>();
        gunStore.ShowTab(GunStoreWindow::GunTab);
        for (auto& card : gunStore.uiItems)
            Need(card->icon->Shown() == card->WeaponParameters.icon,
                 "The store hides the picture of a " + card->WeaponParameters.name + ".");
        for (auto name : {"health", "power", "earnings", "engine", "loadout", "turbo"})
            Need(UpgradeController::Instance->Get()->GetCost(name) > 0,
                 Format("{0} can't be upgraded, or costs nothing.", name));
        for (auto machine : World::Current().FindAll<ATMController>(true)) {
            auto zone = machine->atmParent ? machine->atmParent->Find<Collider>() : nullptr;
            Need(zone && zone->Owner().Layer() == Layers::ByName("Vehicles"),
                 "Nobody can tap on " + machine->Owner().Name() + ".");
        }

        std::set<std::string> trophies;
        for (auto& trophy : FindStore<AchievementsWindow>().achievements) {
            trophies.insert(trophy.nameLocKey);
            Need(!trophy.targetValues.empty(), trophy.nameLocKey + " has no target.");
        }
        for (auto id : {"walker", "playa", "thief", "handcuff", "marksman", "carmageddon", "driver",
                        "destructor", "detective", "ad-dict"})
            Need(trophies.contains(id), Format("Nobody counts for \"{0}\".", id));
    }

    /// While an advertisement is about to open, taps must not reach what it will cover.
    void CheckAdvertisements() {
        auto ads = World::Current().FindAny<ZQPluginsBinding>();
        auto blocker = ads ? ads->blockInputForInterstitial.Get() : nullptr;
        Need(blocker && !blocker->IsActive(), "Nothing blocks touches before an advertisement.");
        if (!blocker) return;
        blocker->SetActive(true);
        auto& screen = Screen::Current();
        for (Vector2 place : {Vector2(0.01f, 0.01f), Vector2(0.5f, 0.5f), Vector2(0.99f, 0.99f)}) {
            auto touched = Canvases::Current().TouchedAt({place.x * static_cast<float>(screen.Width()),
                                                          place.y * static_cast<float>(screen.Height())});
            Need(touched && &touched->Owner() == blocker, "A tap goes through the touch blocker.");
        }
        blocker->SetActive(false);
    }

    void CheckWaterfront() {
        constexpr float Loud = 25;
        std::vector<Vector3> waves;
        for (auto sound : World::Current().FindAll<AudioPlayer>(true)) {
            for (auto clip : {"sounds/sea_loop", "sounds/harbour_loop"}) {
                if (sound->audioEntity.clip == Resources::Current().LoadClip(clip))
                    waves.push_back(sound->Owner().Position());
            }
        }
        std::pair<const char*, Vector3> places[] = {{"the promenade", {-161, 0, 5}},
                                                    {"the pier", {-250, 0, 35}},
                                                    {"the ferris wheel", {-165, 0, 84}},
                                                    {"the long beach", {-215, 0, 230}},
                                                    {"the docks", {-254, 0, -250}}};
        for (auto& [name, place] : places) {
            auto isNear = [&](auto& wave) { return (wave - place).Length() < Loud; };
            Need(std::ranges::any_of(waves, isNear), Format("The sea is silent at {0}.", name));
        }
    }

    void CheckAll() {
        CheckSingles();
        CheckAdvertisements();
        CheckPeople();
        CheckWaypoints();
        CheckVehicles();
        CheckControls();
        CheckColliders();
        CheckCharacters();
        CheckMissions();
        CheckBoards();
        CheckStores();
        CheckKeys();
        CheckWaterfront();
        Need(UpgradeController::healthValue >= 100, "The player has too little health to begin with.");
    }

    std::set<std::shared_ptr<AnimatorPlan>> plans;
};

TEST_F(SceneTest, TheTownHoldsWhatTheGameNeeds) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(20ms);
    CheckAll();
    EXPECT_THAT(missing, testing::IsEmpty());
}

TEST_F(SceneTest, AnyCarInTheStreetsCanBeTaken) {
    ASSERT_TRUE(app.Start("Town"));
    Pass(3s);
    CheckVehicles();
    std::set<std::string> kinds;
    for (auto car : World::Current().FindAll<TrafficCar>()) kinds.insert(car->Owner().Name());
    EXPECT_GE(kinds.size(), 8);
    EXPECT_THAT(missing, testing::IsEmpty());
}

TEST_F(SceneTest, ThePoliceGameHoldsItsLessonsToo) {
    ASSERT_TRUE(app.Start("Police"));
    Pass(20ms);
    CheckAll();
    auto& school = *KestrowManager::Instance->Get();
    Need(school.tutorialFirstDriveCar && school.tutorialFirstDriveContainer && school.joystick &&
             school.playerFirstTutorialPosition,
         "There is no first drive.");
    auto calls = [](const AuthoredCalls& event, const char* operation, auto argument) {
        return std::ranges::any_of(event.calls, [&](auto& call) {
            return call.operation == operation &&
                   (call.arguments.empty() || !call.arguments[0].template Is<std::string>() ||
                    call.arguments[0].template As<std::string>() == argument);
        });
    };
    auto ends = World::Current().FindAll<TriggerGame>(true);
    Need(std::ranges::any_of(
             ends,
             [&](auto zone) { return calls(zone->OnTriggerEnterEvent, "FirstDriveCarGetOutStage", ""); }),
         "Nobody gets out of the first car.");
    Need(calls(school.tutorialFirstDriveCar->Find<VehicleHealth>()->OnVehicleDestroyed, "EndFirstDrive", ""),
         "Who wrecks the first car learns nothing more.");
    Need(calls(school.joystick->onPointerDownEvent, "HideTutorial", KestrowManager::UseJoystick),
         "The phone stays silent for good.");
    Need(school.handcuffTarget && calls(school.handcuffTarget->Find<PlayerInteraction>()->HandcuffedEvent,
                                        "HideTutorialHandcuffButton", ""),
         "The handcuffs' hint never goes.");
    EXPECT_THAT(missing, testing::IsEmpty());
}

/// After a defeat the scene is loaded again, and the player starts where the mission begins.
TEST_F(TownTest, AMissionBeginsAnewWhereItBegan) {
    constexpr int AtTheBuildingSite = 3;
    for (int beginning = 0; beginning < 2; ++beginning) {
        ASSERT_TRUE(app.Start("Town"));
        Pass(1s);
        if (beginning == 0) MissionController::Ins->Get()->ActivateMission(AtTheBuildingSite);
        Pass(100ms);
    }
    auto place = MissionController::Ins->Get()->missionsPointSavesParent->FindChild("mission_3_start");
    ASSERT_TRUE(place);
    EXPECT_LT((Player::Instance->Get()->Owner().Position() - place->Position()).Length(), 3);
}

}  // namespace
}  // namespace Game
