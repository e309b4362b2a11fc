#include "game/base/OwnProgress.h"

#include <algorithm>
#include <array>

#include "game/base/Stored.h"
#include "platform/core/TypeSource.h"

namespace Game {

namespace {

/// Prefixes of the keys of characters, weapons and achievements. All scenes share these values.
/// Otherwise, the player would pay for the same weapon once per scene, and could get the
/// reward for the same achievement once per scene.
constexpr std::array<std::string_view, 7> Owned{"Character",   "Bought",       "Equip",        "CurrentValue",
                                                "TargetIndex", "WaitForClaim", "Achievements_"};

/// Other keys that all scenes share, for example settings.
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

bool IsPlayersOwn(std::string_view key) {
    return std::ranges::any_of(Owned, [&](auto start) { return key.starts_with(start); }) ||
           std::ranges::count(Everywhere, key) > 0;
}

}  // namespace

std::string_view StoredName(std::string_view key) {
    static std::string place;
    auto& own = *OwnProgress::Current;
    if (own.empty() || IsPlayersOwn(key)) return key;
    place.assign(own).append(key);
    return place;
}

void OwnProgress::Describe(TypeBuilder<OwnProgress>& type) { type.Field<&OwnProgress::name>(); }

void RegisterOwnProgress(TypeRegistry& types) { AddComponent<OwnProgress>(types, "Game.OwnProgress"); }

}  // namespace Game
