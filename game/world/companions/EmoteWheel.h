#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Math.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/BackKeyHold.h"

namespace platform {
class Animator;
class Image;
class Picture;
}  // namespace platform

namespace Veltrane::UI {
class Label;
}

namespace Game {

/// A gesture, and its button on the EmoteWheel.
struct EmoteWheelItem {
    static void Describe(TypeBuilder<EmoteWheelItem>& type);

    std::string EmoteName, InfoText;  ///< translation keys
    std::string EmoteAnimationTriggerName;
    float EmoteAnimationLength = 1;         ///< seconds
    bool isOnlyUpperBodyAnimation = false;  ///< the character can walk during the gesture
    std::shared_ptr<Picture> EmoteIcon;
    Ref<Image> EmoteButtonImage, EmoteButtonIconImage;
    Color ButtonDeselectedColor, ButtonSelectedColor;

    void Load() const;
    void Select() const;
    void Deselect() const;
};

/// A menu with four gestures around a middle. A button opens and closes it. It also closes when the player
/// touches the screen outside it, presses the back key or a key for walking, or no longer has free hands. The
/// gestures move the character on the same object or, if there is none, the current player's character.
class EmoteWheel : public Component {
public:
    static void Describe(TypeBuilder<EmoteWheel>& type);

    enum Area { AreaTop, AreaDown, AreaRight, AreaLeft, AreaCentre };
    static inline Static<bool> isEmoteWheelActive{false};  ///< whether any wheel is open

    Ref<SceneObject> EmoteWheelUi;
    Ref<SceneObject> lineUiElement;
    std::vector<EmoteWheelItem> emotes;  ///< the index is an Area
    Ref<Veltrane::UI::Label> currentEmoteName, currentEmoteInfo;

    bool inEmoteWheel = false;  ///< whether this wheel is open
    bool isPlayingAnimation = false;
    bool Top = false, Down = false, Right = false, Left = false;  ///< whether the pointer is on this area

    void ToggleWheel();
    void Close();
    void PointAt(int32_t area);
    void Choose(int32_t area);  ///< closes the wheel and plays the area's gesture, if it has one

    void PlayEmote(const std::string& animationTriggerName, float animationLength,
                   bool isOnlyUpperBodyAnimation);
    void CmdPlayEmote(const std::string& animationTriggerName, bool isOnlyUpperBodyAnimation);
    void RpcPlayEmote(const std::string& animationTriggerName, bool isOnlyUpperBodyAnimation);
    void CancelAnimation();
    void BlockPlayer(bool block, bool blockCamera);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    SceneObject* Character() const;
    Animator* Figure() const;
    bool HasFreeHands() const;
    void BlendArms(float weight) const;
    void Open();
    static Routine EndEmote(EmoteWheel& self, float length);

    Routine playing;
    Vector2 walking;                    ///< direction of the walking keys in the last frame
    std::string gesture;                ///< trigger of the current or last gesture
    Veltrane::UI::BackKeyHold backKey;  ///< lets the back key close the wheel instead of a window
};

}  // namespace Game
