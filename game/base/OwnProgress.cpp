#include "game/base/OwnProgress.h"

#include <algorithm>
#include <array>

#include "game/base/Stored.h"
#include "platform/core/TypeSource.h"

namespace Game {

namespace {

/// What belongs to the player and his device, wherever he plays.
constexpr std::array<std::string_view, 19> Everywhere{"AudioEnabled",
                                                      "HighQuality",
                                                      "VibrationEnabled",
                                                      "ChoosedLanguage",
                                                      "Rated",
                                                      "ForceShowRateMeWindow",
                                                      "IsFirstShow",
                                                      "ChoosedCharacter",
                                                      "RedDiamondsAmount",
                                                      "TicketsAmount",
                                                      "TutorialState",
                                                      "CurrentTutorialStep",
                                                      "Tutorial Use Joystick_Completed",
                                                      "Tutorial Take First Mission_Completed",
                                                      "ShowSteeringTutorial",
                                                      "ShowSteeringArrowsTutorial",
                                                      "Tutorial_UIVirtualJoystick_Completed",
                                                      "isTutorialHandShowed",
                                                      "TutorialHandShowd"};

}  // namespace

std::string_view PlaceOf(std::string_view key) {
    static std::string place;
    auto& own = *OwnProgress::Current;
    if (own.empty() || std::ranges::count(Everywhere, key) > 0) return key;
    place.assign(own).append(key);
    return place;
}

void OwnProgress::Describe(TypeBuilder<OwnProgress>& type) { type.Field<&OwnProgress::name>(); }

void RegisterOwnProgress(TypeRegistry& types) { AddComponent<OwnProgress>(types, "Game.OwnProgress"); }

}  // namespace Game
