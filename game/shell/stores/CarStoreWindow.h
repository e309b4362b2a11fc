#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/base/IVehicleStore.h"
#include "game/shell/stores/AttentionDot.h"
#include "game/shell/stores/BalancesWindow.h"
#include "platform/animation/Curve.h"
#include "platform/pictures/Picture.h"

namespace Game {

class UIVehicleItem;

/// Sells vehicles and knows which ones are the player's.
class CarStoreWindow : public BalancesWindow, public IVehicleStore {
public:
    struct VehicleParameter {
        static void Describe(TypeBuilder<VehicleParameter>& type);
        std::string name;
        std::string templateName;  ///< part of the names of the vehicle's objects
        bool useRedDiamonds = false;
        bool allowPartialPayment = false;
        int32_t price = 0;
        std::string description;
        std::shared_ptr<Picture> icon;
        float maxSpeed = 0;   ///< as a share of the fastest one's
        bool isShown = true;  ///< machines that stand at their work and cost nothing aren't

        bool IsBought() const;
        void SetBought(bool value) const;
        bool IsUsed() const;
        int32_t PartialPaymentAmount() const;  ///< money paid so far

        int32_t GetStartingPrice() const;
        int32_t RemainingPrice() const;
        int32_t GetPrice() const { return allowPartialPayment ? RemainingPrice() : GetStartingPrice(); }
        /// Records money that the caller takes; true when that was the last of it and the vehicle is bought.
        bool AddMoneyPartially(int32_t amount) const;
        void Buy() const;
    };
    static void Describe(TypeBuilder<CarStoreWindow>& type);

    static inline Static<float> PriceMultiplier{1};
    static inline const AttentionDot Dot{"CarStoreWindow_ShowAttentionIcons",
                                         "CarStoreWindow_AttentionDotLastTime"};

    Curve moneyPriceCurve;  ///< for SetPrices()
    bool showResourcesHUD = true;
    std::vector<Ref<SceneObject>> attentionIcons;
    std::vector<VehicleParameter> vehicles;
    Ref<UIVehicleItem> uiItemTemplate;
    std::vector<Ref<UIVehicleItem>> uiItems;
    Ref<SceneObject> content;  ///< the items' parent

    /// The vehicle of an object of that name; the first one that fits.
    const VehicleParameter* GetVehicleParameters(std::string_view templateName) const;
    bool IsBought(std::string_view templateName) const override;
    void Open() override { Show(); }

    void TryBuyWeapon(UIVehicleItem& item);  ///< sells a vehicle, whatever its name says
    bool CanBuySomething() const;
    void TryShowAttentionIcons();
    void UpdateAttentionIcons() { Dot.ShowOn(attentionIcons); }
    void UpdateView();
    void SetPrices();  ///< for whoever authors them

protected:
    void Initialize() override;
    void OnWillShow() override;
    bool ShowsBalances() const override { return showResourcesHUD; }
    void OnWillHide() override;

private:
    void BuildItems();
    bool initialize = false;  ///< the items are built
    ScopedConnection balances;
};

}  // namespace Game
