#pragma once

#include "game/base/Stored.h"
#include "platform/core/Clock.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Asks the player to rate the game in the app store. Remote values determine after which missions it shows.
/// The game time stands still in the meantime.
class RateMeWindow : public Veltrane::UI::HudWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<RateMeWindow>& type);
    static constexpr const char* WindowKey = "Rate Me Window";

    static inline const StoredFlag Rated{"Rated", FlagForm::One};
    /// Set when the player is to be asked for a rating, and cleared when the window shows.
    static inline const StoredFlag ForceShowRateMeWindow{"ForceShowRateMeWindow", FlagForm::One};

    bool ENABLE_RATE_ME = true;
    int32_t FIRST_RATE_ME_POPUP_ATTEMPT = 3;  ///< missions before the window first shows; -1: never
    /// Missions until the window shows again; 0: it shows only once, -1: never.
    int32_t RATE_ME_POPUP_ATTEMPT_INTERVAL = 5;
    bool blockRateMeWindow = false;

    /// Whether to ask the player for a rating now. If so, sets ForceShowRateMeWindow: later calls then return
    /// true, too, until the window has shown.
    bool CanShowRateMeWindow();
    void IniRateMeWindow();
    void ButtonRate();
    void ButtonLater();
    void ProcessBackRequest() override { ButtonLater(); }
    void OnDestroy() override;

protected:
    void Initialize() override;
    void OnWillShow() override;
    void OnShown() override;
    void OnHidden() override;

private:
    bool IsDueByMission() const;

    TimeHold time;
    ScopedConnection remoteValues;
};

}  // namespace Game
