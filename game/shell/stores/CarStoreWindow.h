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

/// The vehicle store. It also knows which vehicles the player owns.
class CarStoreWindow : public BalancesWindow, public IVehicleStore {
public:
    struct VehicleParameter {
        static void Describe(TypeBuilder<VehicleParameter>& type);
        std::string name;
        std::string templateName;  ///< part of the names of the vehicle's scene objects
        bool useRedDiamonds = false;
        bool allowPartialPayment = false;
        int32_t price = 0;
        std::string description;
        std::shared_ptr<Picture> icon;
        float maxSpeed = 0;  ///< share of the fastest vehicle's speed, for display
        /// False for vehicles that aren't listed, for example free machines on a building site.
        bool isShown = true;

        bool IsBought() const;
        void SetBought(bool value) const;
        bool IsUsed() const;
        int32_t PartialPaymentAmount() const;  ///< money paid so far

        int32_t GetStartingPrice() const;
        int32_t RemainingPrice() const;
        int32_t GetPrice() const { return allowPartialPayment ? RemainingPrice() : GetStartingPrice(); }
        /// Adds a part payment; the caller takes the money from the balance. Returns true if this has paid
        /// the rest, so that the vehicle is now bought.
        bool AddMoneyPartially(int32_t amount) const;
        void Buy() const;
    };
    static void Describe(TypeBuilder<CarStoreWindow>& type);

    static inline Static<float> PriceMultiplier{1};
    static inline const AttentionDot Dot{"CarStoreWindow_ShowAttentionIcons",
                                         "CarStoreWindow_AttentionDotLastTime"};

    Curve moneyPriceCurve;  ///< price by index in `vehicles`, for SetPrices()
    bool showResourcesHUD = true;
    std::vector<Ref<SceneObject>> attentionIcons;
    std::vector<VehicleParameter> vehicles;
    Ref<UIVehicleItem> uiItemTemplate;
    std::vector<Ref<UIVehicleItem>> uiItems;
    Ref<SceneObject> content;  ///< parent of the items

    /// Finds the first vehicle whose templateName is part of the given name. Null if there is none.
    const VehicleParameter* GetVehicleParameters(std::string_view templateName) const;
    bool IsBought(std::string_view templateName) const override;
    void Open() override { Show(); }

    void TryBuyWeapon(UIVehicleItem& item);  ///< sells a vehicle (despite its name)
    bool CanBuySomething() const;
    void TryShowAttentionIcons();
    void UpdateAttentionIcons() { Dot.ShowOn(attentionIcons); }
    void UpdateView();
    void SetPrices();  ///< sets the money prices from moneyPriceCurve; a tool for authors of scenes

protected:
    void Initialize() override;
    void OnWillShow() override;
    bool ShowsBalances() const override { return showResourcesHUD; }
    void OnWillHide() override;

private:
    void BuildItems();
    bool initialize = false;  ///< whether the items have been created (despite its name)
    ScopedConnection balances;
};

}  // namespace Game
