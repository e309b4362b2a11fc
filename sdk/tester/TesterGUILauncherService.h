#pragma once

#include "platform/input/Input.h"
#include "sdk/core/CoreService.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

/// Opens the overlay after a stroke of a finger that passes the screen's corners in the configured order.
class TesterGUILauncherService : public CoreService {
public:
    static void Describe(TypeBuilder<TesterGUILauncherService>& type);

    void ShowTesterGUI();
    void HideTesterGUI();
    void ToggleTesterGUI();

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    void OnCoreInitialized();
    void OnUpdate();
    void CalculateScreenCorners();
    ScreenCorner GetCorner(Vector2 point) const;
    void TrackTouch(Vector2 point);
    void ResetTracking();

    LauncherConfiguration configuration;
    Vector2 vTopLeft, vBottomLeft, vTopRight, vBottomRight;  ///< the inner vertex of each corner's area
    ScreenCorner lastCorner = ScreenCorner::None;
    size_t currentSequenceIndex = 0;  ///< how many corners the stroke has passed
    ScopedConnection started, frames, resizes;
};

}  // namespace Veltrane::TesterGUI
