#include "game/world/companions/EmoteWheel.h"

#include "game/base/IBuildingMenu.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/OnFoot.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "platform/animation/Animator.h"
#include "platform/canvas/Image.h"
#include "sdk/localization/Label.h"

namespace Game {

void EmoteWheelItem::Describe(TypeBuilder<EmoteWheelItem>& type) {
    type.Field<&EmoteWheelItem::EmoteName>()
        .Field<&EmoteWheelItem::InfoText>()
        .Field<&EmoteWheelItem::EmoteAnimationTriggerName>()
        .Field<&EmoteWheelItem::EmoteAnimationLength>()
        .Field<&EmoteWheelItem::isOnlyUpperBodyAnimation>()
        .Field<&EmoteWheelItem::EmoteIcon>()
        .Field<&EmoteWheelItem::EmoteButtonImage>()
        .Field<&EmoteWheelItem::EmoteButtonIconImage>()
        .Field<&EmoteWheelItem::ButtonDeselectedColor>()
        .Field<&EmoteWheelItem::ButtonSelectedColor>();
}

void EmoteWheelItem::Load() const {
    if (EmoteButtonIconImage && EmoteIcon) EmoteButtonIconImage->SetPicture(EmoteIcon);
    Deselect();
}

void EmoteWheelItem::Select() const {
    if (EmoteButtonImage) EmoteButtonImage->SetColor(ButtonSelectedColor);
}

void EmoteWheelItem::Deselect() const {
    if (EmoteButtonImage) EmoteButtonImage->SetColor(ButtonDeselectedColor);
}

void EmoteWheel::Describe(TypeBuilder<EmoteWheel>& type) {
    type.Field<&EmoteWheel::EmoteWheelUi>()
        .Field<&EmoteWheel::lineUiElement>()
        .Field<&EmoteWheel::emotes>()
        .Field<&EmoteWheel::currentEmoteName>()
        .Field<&EmoteWheel::currentEmoteInfo>()
        .Method("ToggleWheel", &EmoteWheel::ToggleWheel)
        .Method("Close", &EmoteWheel::Close)
        .Method("PlayEmote", &EmoteWheel::PlayEmote)
        .Method("CmdPlayEmote", &EmoteWheel::CmdPlayEmote)
        .Method("RpcPlayEmote", &EmoteWheel::RpcPlayEmote)
        .Method("CancelAnimation", &EmoteWheel::CancelAnimation);
}

void EmoteWheel::OnCreate() { isEmoteWheelActive = false; }

void EmoteWheel::OnStart() {
    for (auto& emote : emotes) emote.Load();
}

SceneObject* EmoteWheel::Character() const {
    auto player = Player::Instance->Get();
    return Find<Player>() || !player ? &Owner() : &player->Owner();
}

Animator* EmoteWheel::Figure() const { return Character()->Find<Animator>(); }

bool EmoteWheel::HasFreeHands() const {
    auto player = Character()->Find<Player>();
    auto health = Character()->Find<Health>();
    auto inventory = Character()->Find<PlayerInventoryModule>();
    auto isBusy = inventory && (!inventory->HasFreeHands() || inventory->isAiming);
    auto isDown = health && !health->IsStanding();
    return player && player->isPlayer && !isDown && !isBusy && !PlayerInventoryModule::inWeaponWheel;
}

/// While the wheel is open, windows don't get the back key. They get it again one frame after the wheel has
/// closed: otherwise the press that closed the wheel would also close a window.
void EmoteWheel::OnFrame() {
    if (!inEmoteWheel) return backKey.Release();
    auto way = DesktopInput::Direction();
    auto wantsToWalk = std::exchange(walking, way) != way && way != Vector2();
    if (!HasFreeHands() || wantsToWalk || DesktopInput::WentDown(Key::Back)) Close();
}

/// Ends a running gesture at once. EndEmote() can't end it later, because routines stop when their object
/// becomes inactive, for example when the walking controls are hidden.
void EmoteWheel::OnDisable() {
    Close();
    backKey.Release();
    if (isPlayingAnimation) CancelAnimation();
}

void EmoteWheel::ToggleWheel() {
    if (inEmoteWheel) {
        Close();
    } else if (!isEmoteWheelActive && IsActive() && HasFreeHands()) {
        Open();
    }
}

void EmoteWheel::Open() {
    inEmoteWheel = true;
    isEmoteWheelActive = true;
    walking = DesktopInput::Direction();
    backKey.Take();
    if (IBuildingMenu::inMenu) {
        IBuildingMenu::inMenu = false;
        if (auto menu = IBuildingMenu::Instance->Get()) menu->SetActive(false);
    }
    if (EmoteWheelUi) EmoteWheelUi->SetActive(true);
    PointAt(AreaCentre);
}

void EmoteWheel::Close() {
    if (!std::exchange(inEmoteWheel, false)) return;
    isEmoteWheelActive = false;
    if (EmoteWheelUi) EmoteWheelUi->SetActive(false);
}

void EmoteWheel::PointAt(int32_t area) {
    if (area < AreaTop || area > AreaCentre) return;
    Top = area == AreaTop;
    Down = area == AreaDown;
    Right = area == AreaRight;
    Left = area == AreaLeft;
    auto pointed = static_cast<size_t>(area) < emotes.size() ? &emotes[static_cast<size_t>(area)] : nullptr;
    for (auto& emote : emotes) emote.Deselect();
    if (pointed) pointed->Select();
    for (auto label : {currentEmoteName.Get(), currentEmoteInfo.Get()}) {
        if (label) label->Owner().SetActive(pointed);
    }
    if (lineUiElement) lineUiElement->SetActive(pointed);
    if (!pointed) return;
    if (currentEmoteName) currentEmoteName->SetText(pointed->EmoteName, {});
    if (currentEmoteInfo) currentEmoteInfo->SetText(pointed->InfoText, {});
}

void EmoteWheel::Choose(int32_t area) {
    Close();
    if (area < 0 || static_cast<size_t>(area) >= emotes.size()) return;
    auto& emote = emotes[static_cast<size_t>(area)];
    PlayEmote(emote.EmoteAnimationTriggerName, emote.EmoteAnimationLength, emote.isOnlyUpperBodyAnimation);
}

// Playing gestures

void EmoteWheel::PlayEmote(const std::string& animationTriggerName, float animationLength,
                           bool isOnlyUpperBodyAnimation) {
    if (!IsActive()) return;  // the routine that ends the gesture wouldn't run
    if (isPlayingAnimation) CancelAnimation();
    isPlayingAnimation = true;
    gesture = animationTriggerName;
    if (!isOnlyUpperBodyAnimation) BlockPlayer(true, false);
    auto player = Character()->Find<Player>();
    if (player && player->isPlayer) RpcPlayEmote(animationTriggerName, isOnlyUpperBodyAnimation);
    playing = StartRoutine(EndEmote(*this, animationLength));
}

void EmoteWheel::CmdPlayEmote(const std::string& animationTriggerName, bool isOnlyUpperBodyAnimation) {
    RpcPlayEmote(animationTriggerName, isOnlyUpperBodyAnimation);
}

void EmoteWheel::RpcPlayEmote(const std::string& animationTriggerName, bool isOnlyUpperBodyAnimation) {
    if (isOnlyUpperBodyAnimation) BlendArms(1);
    if (auto animator = Figure()) animator->Trigger(animationTriggerName);
}

/// Sets how much a gesture of the upper body moves the arms, from 0 to 1. MMAModule has to know the weight,
/// because it sets it again in each frame of a fight.
void EmoteWheel::BlendArms(float weight) const {
    if (auto animator = Figure()) animator->SetLayerWeight(2, weight);
    if (auto fists = Character()->Find<MMAModule>()) fists->layer2Weight = fists->layer2WeightTarget = weight;
}

Routine EmoteWheel::EndEmote(EmoteWheel& self, float length) {
    co_yield Seconds(length);
    self.CancelAnimation();
}

void EmoteWheel::CancelAnimation() {
    StopRoutine(playing);
    isPlayingAnimation = false;
    BlendArms(0);
    if (auto animator = Figure()) {
        animator->ResetTrigger(gesture);
        // A gesture's state has the name of its trigger. Another state, for example a fall, goes on.
        if (animator->State() == gesture) animator->Play(OnFoot, 0.2f);
    }
    BlockPlayer(false, false);
}

/// Keeps the player from moving. He can still be hit.
void EmoteWheel::BlockPlayer(bool block, bool blockCamera) {
    if (auto controller = Character()->Find<ThirdPersonController>())
        controller->BlockPlayer(block, blockCamera);
    if (auto animator = Figure(); animator && block) animator->Set("Speed", 0);
}

void RegisterEmoteWheel(TypeRegistry& types) {
    types.Add<EmoteWheelItem>("Game.EmoteWheelItem");
    AddComponent<EmoteWheel>(types, "Game.EmoteWheel");
}

}  // namespace Game
