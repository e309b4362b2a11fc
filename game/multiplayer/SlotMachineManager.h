#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/input/Input.h"
#include "platform/physics/TouchListener.h"
#include "platform/render/PictureView.h"
#include "platform/sounds/SoundSource.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/ui/Window.h"

namespace Game {

struct PrizeItem {
    static void Describe(TypeBuilder<PrizeItem>& type);
    std::string PrizeName;
    std::string PrizeSprite;  ///< the winning symbol, one of SlotMachineManager::symbols
    int32_t TriplePrizeValue = 0, DoublePrizeValue = 0;
};

/// A slot machine. Only the local player sees its game, and it neither takes nor pays real game money.
///
///     away ─→ in the zone ─ F ─→ seated, its window is open ─ Enter ─→ spinning ─→ seated
class SlotMachineManager : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<SlotMachineManager>& type);

    int32_t defaultBet = 50, currentBet = 50;
    int32_t multiplier = 1, maxMultiplierValue = 3;
    std::vector<std::string> symbols;          ///< paths of the pictures on the reels
    std::vector<Ref<PictureView>> reelImages;  ///< the reels of the machine in the 3D world
    std::vector<size_t> reelPositions;         ///< index of the symbol that each reel shows
    std::vector<PrizeItem> prizes;
    bool isSpinning = false, inTrigger = false, usingSlotMachine = false;
    Key interactKey = Key::F;  ///< the player sits down at the machine, or leaves it
    Ref<SceneObject> interactUI, slotMachineCamera;
    Ref<SoundSource> source;
    std::vector<std::shared_ptr<Clip>> interactSounds, betSounds, spinSounds, winSounds, loseSounds;

    static SlotMachineManager* InReach();  ///< the machine at which the player can take a seat, or null
    void TakeSeat();

    void SpinReels();
    void ResetBetValue() { SetBet(1); }
    void RaiseBet();  ///< after the highest bet comes the lowest again
    void RaiseBetToMost();
    void UpdateReelImages();
    void CheckWinningCombinations();  ///< shows the prize for the present symbols
    void DisplayWinningText();
    void DisplayLostText();

    void OnStart() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnEnter(Collider& visitor) override;
    void OnLeave(Collider& visitor) override;

private:
    void Leave();
    void EndVisit();
    void SetBet(int32_t times);
    Routine Turn();
    void KeepWindowOpen(bool isKept);
    void Win(int32_t value);
    template <class T>
    T* InWindow(const std::string& part) const;
    void Play(const std::vector<std::shared_ptr<Clip>>& sounds);

    static inline Static<WeakRef<SlotMachineManager>> near;
    std::vector<std::shared_ptr<Picture>> pictures;  ///< the pictures of `symbols`, in the same order
    WeakRef<SceneObject> player;
    WeakRef<Veltrane::UI::Window> window;
    std::vector<ScopedConnection> keys;
    Veltrane::UI::BackKeyHold backKey;  ///< taken while the reels turn, so that the window stays open
};

}  // namespace Game
