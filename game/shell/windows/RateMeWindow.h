#pragma once

#include "game/base/Stored.h"
#include "platform/core/Clock.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Asks for a rating in the store, after missions that the makers can choose. Time stands still meanwhile.
class RateMeWindow : public Veltrane::UI::HudWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<RateMeWindow>& type);
    static constexpr const char* WindowKey = "Rate Me Window";

    static inline const StoredFlag Rated{"Rated", FlagForm::One};
    /// It became due and has not been shown since.
    static inline const StoredFlag ForceShowRateMeWindow{"ForceShowRateMeWindow", FlagForm::One};

    bool ENABLE_RATE_ME = true;
    int32_t FIRST_RATE_ME_POPUP_ATTEMPT = 3;     ///< mission; -1: never
    int32_t RATE_ME_POPUP_ATTEMPT_INTERVAL = 5;  ///< missions; 0: only once, -1: never
    bool blockRateMeWindow = false;

    bool CanShowRateMeWindow();  ///< remembers that it is due, until it is shown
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
