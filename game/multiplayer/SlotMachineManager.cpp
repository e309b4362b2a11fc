#include "game/multiplayer/SlotMachineManager.h"

#include <algorithm>

#include "game/base/LocalizeString.h"
#include "game/base/Pick.h"
#include "game/base/Show.h"
#include "game/multiplayer/LocalVisitor.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/UIMessage.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/props/Placing.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/InputNames.h"
#include "platform/core/TypeSource.h"
#include "platform/resources/Resources.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {
namespace {

constexpr const char* WinnerTexts[] = {"friends/won_1", "friends/won_2", "friends/won_3",
                                       "friends/won_4", "friends/won_5", "friends/won_6"};
constexpr const char* LostTexts[] = {"friends/lost_1", "friends/lost_2", "friends/lost_3", "friends/lost_4"};

}  // namespace

void PrizeItem::Describe(TypeBuilder<PrizeItem>& type) {
    type.Field<&PrizeItem::PrizeName>()
        .Field<&PrizeItem::PrizeSprite>()
        .Field<&PrizeItem::TriplePrizeValue>()
        .Field<&PrizeItem::DoublePrizeValue>();
}

void SlotMachineManager::Describe(TypeBuilder<SlotMachineManager>& type) {
    type.Field<&SlotMachineManager::defaultBet>()
        .Field<&SlotMachineManager::maxMultiplierValue>()
        .Field<&SlotMachineManager::symbols>()
        .Field<&SlotMachineManager::reelImages>()
        .Field<&SlotMachineManager::prizes>()
        .Field<&SlotMachineManager::interactKey>()
        .Field<&SlotMachineManager::interactUI>()
        .Field<&SlotMachineManager::slotMachineCamera>()
        .Field<&SlotMachineManager::source>()
        .Field<&SlotMachineManager::interactSounds>()
        .Field<&SlotMachineManager::betSounds>()
        .Field<&SlotMachineManager::spinSounds>()
        .Field<&SlotMachineManager::winSounds>()
        .Field<&SlotMachineManager::loseSounds>()
        .Method("SpinReels", &SlotMachineManager::SpinReels)
        .Method("ResetBetValue", &SlotMachineManager::ResetBetValue)
        .Method("UpdateReelImages", &SlotMachineManager::UpdateReelImages)
        .Method("CheckWinningCombinations", &SlotMachineManager::CheckWinningCombinations)
        .Method("DisplayWinningText", &SlotMachineManager::DisplayWinningText)
        .Method("DisplayLostText", &SlotMachineManager::DisplayLostText)
        .Method("LockCursor", &TPCameraController::LockCursor);
}

SlotMachineManager* SlotMachineManager::InReach() {
    auto machine = near->Get();
    return machine && machine->inTrigger && !machine->usingSlotMachine ? machine : nullptr;
}

void SlotMachineManager::OnStart() {
    reelPositions.assign(reelImages.size(), 0);
    for (auto& symbol : symbols) pictures.push_back(Resources::Current().LoadPicture(symbol));
    ResetBetValue();
    UpdateReelImages();
}

void SlotMachineManager::OnEnter(Collider& visitor) {
    auto visiting = LocalVisitor(visitor);
    if (!visiting) return;
    player = visiting;
    near = this;
    inTrigger = true;
    SetActive(interactUI, true);
}

void SlotMachineManager::OnLeave(Collider& visitor) {
    if (LocalVisitor(visitor)) EndVisit();
}

/// Stops the reels, and ends the visit here, because OnLeave isn't called when the zone is disabled.
void SlotMachineManager::OnDisable() {
    isSpinning = false;
    EndVisit();
}

void SlotMachineManager::EndVisit() {
    if (usingSlotMachine) Leave();
    player = {};
    inTrigger = false;
    SetActive(interactUI, false);
}

void SlotMachineManager::OnFrame() {
    if (interactUI && interactUI->IsActive()) TurnToCamera(*interactUI);
    if (!inTrigger && !usingSlotMachine) return;
    using Keys = DesktopInput;
    if (!usingSlotMachine) {
        if (Keys::WentDown(interactKey) && !TPCameraController::IsBusy()) TakeSeat();
        return;
    }
    if (isSpinning) return;
    auto isClosed = !window || (window->IsHidden() && !window->IsRegisteredInShowQueue());
    if (isClosed || Keys::WentDown(interactKey) || Keys::WentDown(Key::Back)) {
        Leave();
    } else if (Keys::WentDown(Key::Enter)) {
        SpinReels();
    } else if (Keys::WentDown(Key::Space)) {
        RaiseBet();
    } else if (Keys::WentDown(Key::Tab)) {
        RaiseBetToMost();
    }
}

void SlotMachineManager::TakeSeat() {
    window = Core::UI ? Core::UI->ShowWindow("Slot machine") : nullptr;
    if (!window) return;
    SetInShop(player.Get(), true);
    usingSlotMachine = true;
    SetActive(slotMachineCamera, true);
    auto when = [this](const std::string& part, auto call) {
        if (auto key = InWindow<Button>(part)) {
            keys.emplace_back(key->Clicked.Add([this, call] {
                if (!isSpinning) (this->*call)();
            }));
        }
    };
    when("More", &SlotMachineManager::RaiseBet);
    when("Most", &SlotMachineManager::RaiseBetToMost);
    when("Spin", &SlotMachineManager::SpinReels);
    ResetBetValue();
    ShowTranslation(InWindow<TextBox>("Result"), "friends/play_money");
    ShowText(InWindow<TextBox>("Last win/Value"), "$0");
    UpdateReelImages();
    KeepWindowOpen(isSpinning);  // the reels may still turn from the last visit
    Play(interactSounds);
}

/// While `isKept` is set, neither the back key nor the close button hides the window, so that the player sees
/// what he has won.
void SlotMachineManager::KeepWindowOpen(bool isKept) {
    isKept ? backKey.Take() : backKey.Release();
    auto close = window ? FindPart<Button>(&window->Owner(), "Panel/Close") : nullptr;
    if (close) close->SetInteractable(!isKept);
}

void SlotMachineManager::Leave() {
    SetInShop(player.Get(), false);
    KeepWindowOpen(false);
    usingSlotMachine = false;
    keys.clear();
    SetActive(slotMachineCamera, false);
    if (window && window->IsVisible()) window->Hide();
}

void SlotMachineManager::SetBet(int32_t times) {
    multiplier = times;
    currentBet = defaultBet * multiplier;
    ShowText(InWindow<TextBox>("Bet/Value"), "$" + std::to_string(currentBet));
}

void SlotMachineManager::RaiseBet() {
    SetBet(multiplier < maxMultiplierValue ? multiplier + 1 : 1);
    Play(betSounds);
}

void SlotMachineManager::RaiseBetToMost() {
    SetBet(maxMultiplierValue);
    Play(betSounds);
}

void SlotMachineManager::SpinReels() {
    if (isSpinning || symbols.empty()) return;
    isSpinning = true;
    if (usingSlotMachine) KeepWindowOpen(true);
    Play(spinSounds);
    ShowText(InWindow<TextBox>("Result"), "");
    StartRoutine(Turn());
}

/// The reels turn one after the other. Each makes about two full turns and stops at a random symbol.
Routine SlotMachineManager::Turn() {
    auto count = symbols.size();
    for (auto& reel : reelPositions) {
        auto target = static_cast<size_t>(Random::Current().Range(0, static_cast<int>(count)));
        for (auto steps = target + 2 * count - reel; steps > 0; --steps) {
            reel = (reel + 1) % count;
            UpdateReelImages();
            co_yield Seconds(0.05f);
        }
        co_yield Seconds(0.2f);
    }
    isSpinning = false;
    if (usingSlotMachine) KeepWindowOpen(false);
    CheckWinningCombinations();
}

void SlotMachineManager::UpdateReelImages() {
    if (pictures.empty()) return;
    for (size_t i = 0; i < reelPositions.size(); ++i) {
        auto& picture = pictures[reelPositions[i]];
        if (reelImages[i]) reelImages[i]->picture = picture;
        ShowPicture(InWindow<Image>("Reel " + std::to_string(i + 1) + "/Symbol"), picture);
    }
}

/// The player wins the prize of a symbol that is on two neighbouring reels. If these are the middle and the
/// right one, he also wins the prize of the left symbol. The window then shows only one of the two prizes:
/// the one that is later in `prizes`.
void SlotMachineManager::CheckWinningCombinations() {
    if (reelPositions.size() < 3) return;
    auto& first = symbols[reelPositions[0]];
    auto& second = symbols[reelPositions[1]];
    auto& third = symbols[reelPositions[2]];
    if (first != second && second != third) {
        if (auto original = InWindow<UIMessage>("Toast")) {
            auto message = CopyEntry(Ref(original), original->Owner().Parent());
            message->Owner().SetActive(true);
            message->ShowMessage(LocalizeString::GetLocalize("friends/nothing_won", "Nothing won"));
        }
        DisplayLostText();
        return Play(loseSounds);
    }
    auto areAllEqual = first == second && second == third;
    for (auto& prize : prizes) {
        if (prize.PrizeSprite == first || prize.PrizeSprite == second)
            Win(areAllEqual ? prize.TriplePrizeValue : prize.DoublePrizeValue);
    }
}

void SlotMachineManager::Win(int32_t value) {
    ShowText(InWindow<TextBox>("Last win/Value"), "$" + std::to_string(value));
    DisplayWinningText();
    Play(winSounds);
}

void SlotMachineManager::DisplayWinningText() {
    ShowTranslation(InWindow<TextBox>("Result"), Pick(WinnerTexts));
}
void SlotMachineManager::DisplayLostText() { ShowTranslation(InWindow<TextBox>("Result"), Pick(LostTexts)); }

/// Finds a part of the window. Null unless the player sits at this machine: all machines use the same window.
template <class T>
T* SlotMachineManager::InWindow(const std::string& part) const {
    return usingSlotMachine && window ? FindPart<T>(&window->Owner(), "Panel/Content/Machine/" + part)
                                      : nullptr;
}

void SlotMachineManager::Play(const std::vector<std::shared_ptr<Clip>>& sounds) {
    if (!source || sounds.empty()) return;
    source->clip = Pick(sounds);
    source->Play();
}

void RegisterSlotMachineManager(TypeRegistry& types) {
    types.Add<PrizeItem>("Game.PrizeItem");
    AddComponent<SlotMachineManager>(types, "Game.SlotMachineManager");
}

}  // namespace Game
