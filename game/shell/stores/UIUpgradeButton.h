#pragma once

#include <string>

#include "game/base/IAdvertisements.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// Buys the next level of an upgrade for money, or gives it for watching a video.
class UIUpgradeButton : public Component {
public:
    static void Describe(TypeBuilder<UIUpgradeButton>& type);

    std::string upgradeName;
    Ref<TextBox> lvlLabel, priceLabel;
    std::string upgradeAudioName;
    Ref<Image> buttonOffImage;  ///< covers the button while it can't be used
    Ref<SceneObject> forMoneyContainer, forVideoContainer;

    bool isForVideo = false;

    bool CanRise();        ///< false at the highest level
    bool IsEnoughMoney();  ///< whether the player can pay for the next level
    bool CanBuy() { return isForVideo || IsEnoughMoney(); }
    void UpdateView();
    void Upgrade();
    void OnButtonClicked();
    void OnVideoWatched(IAdvertisements::BonusType bonusType);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override { UpdateView(); }

private:
    void LookUp();

    bool isStale = true;  ///< whether an upgrade was bought since `level` and `cost` were read
    int32_t level = 0, cost = 0;
};

}  // namespace Game
