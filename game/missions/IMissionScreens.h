#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"

namespace Game {

struct MissionDetails;

/// Lets missions show windows and wait for them. The implementation is in game/shell, a higher module. If a
/// scene lacks a window, waiting for it ends at once.
class IMissionScreens {
public:
    /// Null until game/shell has registered its types.
    static inline const IMissionScreens* Instance = nullptr;

    enum class Page { Game, Description, Rating, Results };

    virtual ~IMissionScreens() = default;

    // Conditions to wait for
    virtual Until IsVisible(Page page) const = 0;
    virtual Until IsClosed(Page page) const = 0;
    /// True when the scene is loaded and the player has chosen a character, if the scene asks for one.
    virtual Until IsSceneOpen() const = 0;
    virtual Until IsMenuClosed() const = 0;  ///< whether the main menu is closed
    /// True when the stores, the achievements and the settings are closed.
    virtual Until AreStoresClosed() const = 0;
    virtual Until IsPlayerFree() const = 0;    ///< no mission runs, and no results or rating window shows
    virtual bool IsNothingTaught() const = 0;  ///< whether no tutorial runs

    // Windows to show
    virtual void OpenMenu() const = 0;
    /// Asks the player for a rating after `delay` seconds. Returns false if he shouldn't be asked now.
    virtual bool AskForRating(float delay) const = 0;
    virtual void Ring() const = 0;  ///< lets the phone ring, which offers the next mission
    virtual void StopRinging() const = 0;
    virtual bool HideDescription() const = 0;  ///< false if the scene has no window for descriptions
    virtual void ShowDescription(MissionDetails* details) const = 0;
    /// Opens the list of missions, with the description of `details` above it. Closes them if they are open.
    virtual void ShowOrHideOffer(MissionDetails* details) const = 0;
    virtual void BeginSceneAnew() const = 0;  ///< reloads the scene
};

}  // namespace Game
