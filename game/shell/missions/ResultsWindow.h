#pragma once

#include "game/Static.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// Tells how a mission ended.
class ResultsWindow : public Veltrane::UI::StandardWindow {
public:
    static inline Static<bool> IsShown{false};
    static inline StaticEvent<> OnShowResultsWindowEvent;

    void ShowResultPage(bool isWin);

    void OnDisable() override;

protected:
    void OnShown() override;
    void OnWillHide() override;
    void OnHidden() override;
};

}  // namespace Game
