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

/// A gesture, and its part of the wheel.
struct EmoteWheelItem {
    static void Describe(TypeBuilder<EmoteWheelItem>& type);

    std::string EmoteName, InfoText;  ///< keys of the languages
    std::string EmoteAnimationTriggerName;
    float EmoteAnimationLength = 1;         ///< seconds
    bool isOnlyUpperBodyAnimation = false;  ///< he may walk meanwhile
    std::shared_ptr<Picture> EmoteIcon;
    Ref<Image> EmoteButtonImage, EmoteButtonIconImage;
    Color ButtonDeselectedColor, ButtonSelectedColor;

    void Load() const;
    void Select() const;
    void Deselect() const;
};

/// Four gestures around a middle. A button opens the wheel and closes it again; so does a touch beside it,
/// the back key, a key for walking, and whatever keeps the hands busy. It moves the character that it is on;
/// one among the controls serves whoever is the player.
class EmoteWheel : public Component {
public:
    static void Describe(TypeBuilder<EmoteWheel>& type);

    enum Area { AreaTop, AreaDown, AreaRight, AreaLeft, AreaCentre };
    static inline Static<bool> isEmoteWheelActive{false};  ///< somebody's is open

    Ref<SceneObject> EmoteWheelUi;
    Ref<SceneObject> lineUiElement;
    std::vector<EmoteWheelItem> emotes;  ///< by area
    Ref<Veltrane::UI::Label> currentEmoteName, currentEmoteInfo;

    bool inEmoteWheel = false;  ///< this one is open
    bool isPlayingAnimation = false;
    bool Top = false, Down = false, Right = false, Left = false;  ///< where the pointer is

    void ToggleWheel();
    void Close();
    void PointAt(int32_t area);
    void Choose(int32_t area);  ///< plays the gesture and closes the wheel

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
    void Open();
    static Routine EndEmote(EmoteWheel& self, std::string trigger, float length);

    Routine playing;
    Vector2 walking;                    ///< by keys, when it last looked
    Veltrane::UI::BackKeyHold backKey;  ///< or it would answer a phone that rings meanwhile
};

}  // namespace Game
