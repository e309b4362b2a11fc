#pragma once

#include <memory>

#include "game/base/Stored.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/FreeWindow.h"

namespace Veltrane::Audio {
class ICoreAudioSource;
}

namespace Game {

/// A phone call that offers the player a mission. He can only accept it.
class PhoneHUD : public Veltrane::UI::FreeWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<PhoneHUD>& type);

    static inline const StoredFlag TutorialHandShowd{"TutorialHandShowd", FlagForm::One};

    Ref<SceneObject> tutorialHand;
    Ref<SceneObject> phone;     ///< shown only while the GameplayWindow shows
    Ref<TextBox> missionTitle;  ///< title of the offered mission
    Ref<Image> callerFace;

    std::shared_ptr<Veltrane::Audio::ICoreAudioSource> ringing;

    void ReceivedCall();
    void RingSofter();
    void StopRingingAudio();
    void ProcessBackRequest() override { ReceivedCall(); }

    void OnDisable() override;

protected:
    void Initialize() override;
    void OnWillShow() override;
    void OnShown() override;
    void OnWillHide() override;

private:
    void ShowCaller();
    void LetBeSeen(bool isSeen);
    void Ring();

    bool hasRungLong = false;
    ScopedConnection windowShows, windowHides;
};

}  // namespace Game
