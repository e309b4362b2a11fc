#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/GameState.h"
#include "game/shell/stores/AttentionDot.h"
#include "game/shell/stores/BalancesWindow.h"
#include "platform/animation/Curve.h"
#include "platform/canvas/Image.h"

namespace Game {

class UIWeaponItem;

/// The weapon store. It also decides which weapons the player carries: one melee weapon and one gun.
class GunStoreWindow : public BalancesWindow {
public:
    struct WeaponParameters {
        static void Describe(TypeBuilder<WeaponParameters>& type);
        std::string name;  ///< name of the scene objects of this weapon, and translation key of its name
        bool useRedDiamonds = false;
        int32_t price = 0;
        std::string description;
        std::shared_ptr<Picture> icon;
        float accuracy = 0, damage = 0;  ///< 0 to 1, only for display
        bool isMelee = false, isGun = false;
        bool inaccessible = false;  ///< not sold in the store

        bool IsBought() const;
        void SetBought(bool value) const;
        bool IsEquipped() const;
        void SetEquipped(bool value) const;
        int32_t GetPrice(int32_t roundTo = 50) const;  ///< prices in red diamonds aren't rounded
    };
    enum Tab : int32_t { MeleeTab = 0, GunTab = 1 };
    static void Describe(TypeBuilder<GunStoreWindow>& type);

    static inline Static<WeakRef<GunStoreWindow>> Instance;
    static inline Static<float> PriceMultiplier{1};
    static constexpr auto& EquipedMeleeWeaponName = GameState::EquipedMeleeWeaponName;
    static constexpr auto& EquipedGunName = GameState::EquipedGunName;
    static inline Static<std::shared_ptr<const WeaponParameters>> EquipedMeleeWeapon, EquipedGunWeapon;
    static inline const AttentionDot Dot{"GunStore_ShowAttentionIcons",
                                         "GunStoreWindow_AttentionDotLastTime"};

    Curve moneyPriceCurve;  ///< price by index in `items`, for SetPrices()
    bool showResourcesHud = true;
    std::vector<Ref<SceneObject>> attentionIcons;
    std::vector<WeaponParameters> items;
    Ref<UIWeaponItem> uiItemTemplate;
    Ref<SceneObject> content;  ///< parent of the items
    std::vector<Ref<Image>> currentWeaponImages;
    std::vector<Ref<SceneObject>> tabs;
    int32_t currentTab = MeleeTab;
    bool allWeapons = false;  ///< if true, each tab lists all weapons

    std::vector<WeakRef<UIWeaponItem>> uiItems;

    void ShowTab(int32_t tab);
    void UpdateView();
    /// The first equipped weapon in the list, a gun or a melee weapon. Null if there is none.
    const WeaponParameters* GetEquipedWeapon() const;
    void TryBuyWeapon(UIWeaponItem& item);
    void TryEquipWeapon(UIWeaponItem& item);
    bool CanBuySomething() const;
    void TryShowAttentionIcons();
    void UpdateAttentionIcons() { Dot.ShowOn(attentionIcons); }
    void SetPrices();  ///< sets the money prices from moneyPriceCurve; a tool for authors of scenes

protected:
    void Initialize() override;
    void OnWillShow() override;
    bool ShowsBalances() const override { return showResourcesHud; }

private:
    ScopedConnection balances;
    bool IsListed(const WeaponParameters& weapon) const;
    static void Remember(Static<std::shared_ptr<const WeaponParameters>>& place,
                         const WeaponParameters* weapon);
};

}  // namespace Game
