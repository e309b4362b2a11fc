#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"

namespace Game {

struct MissionDetails;

/// What the flow of missions asks of the windows, which lie above it. A window that a scene lacks counts as
/// closed, and the game as visible.
class IMissionScreens {
public:
    /// The shell's: it registers them with its types.
    static inline const IMissionScreens* Instance = nullptr;

    enum class Page { Game, Description, Rating, Results };

    virtual ~IMissionScreens() = default;

    // To wait for
    virtual Until IsVisible(Page page) const = 0;
    virtual Until IsClosed(Page page) const = 0;
    virtual Until IsSceneOpen() const = 0;      ///< and a character is chosen
    virtual Until IsMenuClosed() const = 0;     ///< the main one
    virtual Until AreStoresClosed() const = 0;  ///< and whatever else the menu leads to
    virtual Until IsPlayerFree() const = 0;     ///< out in the world, and has nothing else to do
    virtual bool IsNothingTaught() const = 0;   ///< by tutorials

    // To show
    virtual void OpenMenu() const = 0;
    virtual bool AskForRating(float delay) const = 0;  ///< false when it isn't due
    virtual void Ring() const = 0;
    virtual void StopRinging() const = 0;
    virtual bool HideDescription() const = 0;  ///< false in a scene without any
    virtual void ShowDescription(MissionDetails* details) const = 0;
    virtual void ShowOrHideOffer(MissionDetails* details) const = 0;  ///< its description, above the list
    virtual void BeginSceneAnew() const = 0;
};

}  // namespace Game
