#pragma once

#include "game/base/IAdvertisements.h"
#include "game/base/Stored.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// Gives money, red diamonds and tickets for watching a video. The reward grows with each video watched.
class UIVideoRewardButton : public Component {
public:
    static void Describe(TypeBuilder<UIVideoRewardButton>& type);

    int32_t moneyVideoRewardAmount = 0, redDiamondsVideoRewardAmount = 0, ticketsVideoRewardAmount = 0;
    int32_t moreMoneyPerVideo = 0, moreDiamondsPerVideo = 0;
    Ref<TextBox> moneyAmountLabel, redDiamondsAmountLabel, ticketsAmountLabel;

    bool clicked = false;  ///< whether the button waits for the end of its video
    int32_t moneyReward = 0;

    StoredInt VideoWatched() const;  ///< number of videos, stored under the object's name
    void TryWatchVideoButton();
    void AddReward(IAdvertisements::BonusType bonusType);
    void UpdateView();

    void OnStart() override;
    void OnEnable() override;

private:
    int32_t DiamondsReward() const;
};

}  // namespace Game
