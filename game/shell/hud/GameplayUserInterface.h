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

/// How far the mission has got, how full the truck is, and how long one still has to hold to get in.
class GameplayUserInterface : public Component {
public:
    /// What the progress of one kind of missions looks like.
    struct MissionLayout {
        static void Describe(TypeBuilder<MissionLayout>& type);
        std::string missionType;
        std::shared_ptr<Picture> missionIcon, missionProgressBarSprite;
    };
    static void Describe(TypeBuilder<GameplayUserInterface>& type);

    static inline Static<WeakRef<GameplayUserInterface>> Instance;
    static inline Static<float> GetInVehicleProgressValue{0};  ///< 0 to 1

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
    float smoothTime = 0.1f;  ///< seconds

    Vector2 velocity;
    WeakRef<VehicleDriver> currentVehicleDriver;

    /// Where on a canvas something in the world is seen, from the canvas's pivot.
    static Vector2 WorldToCanvasPosition(Rectangle& canvas, const Camera& camera, const Vector3& position);

    void OnCreate() override { Instance = this; }
    void OnFrame() override;

private:
    void FollowPlayer();
    // Whether there is something to show
    bool ShowMission(MissionDetails& details);
    bool ShowLoad(const std::string& missionType);
};

}  // namespace Game
