#include "game/shell/spare/ImageAnimator.h"

#include "game/base/Show.h"
#include "platform/core/Clock.h"
#include "sdk/controls/Toggle.h"

namespace Game {

void ImageAnimator::Describe(TypeBuilder<ImageAnimator>& type) {
    type.Field<&ImageAnimator::frameArray>()
        .Field<&ImageAnimator::framerate>()
        .Field<&ImageAnimator::loop>()
        .Method("StopPlaying", &ImageAnimator::StopPlaying);
}

void ImageAnimator::OnCreate() {
    image = Find<Image>();
    PlayAnimation(frameArray, framerate, false);
}

void ImageAnimator::PlayAnimation(const Pictures& pictures, float secondsPerFrame, bool /*loop*/) {
    frameArray = pictures;
    framerate = secondsPerFrame;
    currentFrame = 0;
    timer = 0;
    loopCounter = 0;
    isPlaying = !frameArray.empty();
    if (isPlaying) ShowPicture(image.Get(), frameArray.front());
}

void ImageAnimator::OnFrame() {
    if (!isPlaying) return;
    timer += Clock::Current().Delta();
    if (timer < framerate) return;
    timer -= framerate;
    currentFrame = (currentFrame + 1) % static_cast<int32_t>(frameArray.size());
    if (currentFrame == 0 && !loop) {
        isPlaying = false;
    } else {
        ShowPicture(image.Get(), frameArray[static_cast<size_t>(currentFrame)]);
    }
    if (currentFrame != 0) return;
    if (++loopCounter == 1) OnAnimationLoopedFirstTime.Raise(*this);
    OnAnimationLooped.Raise(*this);
}

void SwitchPanels::Describe(TypeBuilder<SwitchPanels>& type) {
    type.Field<&SwitchPanels::Panels>().Method("OnToggleClick", &SwitchPanels::OnToggleClick);
}

void SwitchPanels::OnCreate() {
    if (auto toggle = Find<Veltrane::UI::Toggle>())
        changes = toggle->ValueChanged().Add([this](bool isOn) { OnToggleClick(isOn); });
}

void SwitchPanels::OnToggleClick(bool /*isActive*/) {
    if (Panels.empty()) return;
    activePanel = (activePanel + 1) % static_cast<int32_t>(Panels.size());
    SetOneActive(Panels, activePanel);
}

void RegisterImageAnimator(TypeRegistry& types) {
    AddComponent<ImageAnimator>(types, "Game.ImageAnimator");
    AddComponent<SwitchPanels>(types, "Game.SwitchPanels");
}

}  // namespace Game
