#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"

namespace platform {
class Camera;
}

namespace Game {

class VehicleDriver;
struct MissionDetails;

/// Shows the progress of the mission, the load of the truck, and how long the player has stayed on a
/// TriggerInGameButton, the pad in front of a parked machine.
class GameplayUserInterface : public Component {
public:
    /// The icon and the progress bar for one type of mission.
    struct MissionLayout {
        static void Describe(TypeBuilder<MissionLayout>& type);
        std::string missionType;
        std::shared_ptr<Picture> missionIcon, missionProgressBarSprite;
    };
    static void Describe(TypeBuilder<GameplayUserInterface>& type);

    static inline Static<WeakRef<GameplayUserInterface>> Instance;
    /// 0 to 1. At 1, the player has stayed on the pad long enough and gets into the machine.
    static inline Static<float> GetInVehicleProgressValue{0};

    std::vector<MissionLayout> missionLayouts;
    Ref<Rectangle> canvasRectTransform;
    Ref<Camera> mainCamera;
    Ref<Image> getInVehicleProgress;
    Ref<SceneObject> missionBarContainer;
    Ref<Image> missionProgressBar, missionIconType;
    Ref<TextBox> missionProgressLabel;
    Ref<SceneObject> loadoutContainer;
    Ref<Image> loadoutProgressBar;
    Ref<TextBox> loadoutProgressLabel;
    /// Seconds by which the progress bar, which hangs above the player, lags behind him.
    float smoothTime = 0.1f;

    Vector2 velocity;
    WeakRef<VehicleDriver> currentVehicleDriver;

    /// The place on a canvas at which a position in the world appears, relative to the canvas's pivot.
    static Vector2 WorldToCanvasPosition(Rectangle& canvas, const Camera& camera, const Vector3& position);

    void OnCreate() override { Instance = this; }
    void OnFrame() override;

private:
    void FollowPlayer();
    // These return false when there is nothing to show.
    bool ShowMission(MissionDetails& details);
    bool ShowLoad(const std::string& missionType);
};

}  // namespace Game
