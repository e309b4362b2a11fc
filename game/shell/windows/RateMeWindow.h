#pragma once

#include "game/base/Stored.h"
#include "platform/core/Clock.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Asks the player to rate the game in the app store. Remote values set after which missions. The game time
/// stands still while the window shows.
class RateMeWindow : public Veltrane::UI::HudWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<RateMeWindow>& type);
    static constexpr const char* WindowKey = "Rate Me Window";

    static inline const StoredFlag Rated{"Rated", FlagForm::One};
    /// Set when the window is due, until it has shown.
    static inline const StoredFlag ForceShowRateMeWindow{"ForceShowRateMeWindow", FlagForm::One};

    bool ENABLE_RATE_ME = true;
    int32_t FIRST_RATE_ME_POPUP_ATTEMPT = 3;  ///< missions before the first question; -1: never ask
    /// Missions between two questions; 0: ask only once, -1: never.
    int32_t RATE_ME_POPUP_ATTEMPT_INTERVAL = 5;
    bool blockRateMeWindow = false;

    /// Whether the window is due. The answer "yes" is stored until the window has shown.
    bool CanShowRateMeWindow();
    void IniRateMeWindow();
    void ButtonRate();
    void ButtonLater();
    void ProcessBackRequest() override { ButtonLater(); }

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
