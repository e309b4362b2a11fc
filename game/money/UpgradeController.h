#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "platform/animation/Curve.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The upgrades that the player can buy: their levels, the values of these levels and their costs.
class UpgradeController : public Component {
public:
    struct Upgrade {
        static void Describe(TypeBuilder<Upgrade>& type);
        std::string upgradeName;
        float costMultiplier = 1;
        Curve upgradeCurve;  ///< value of the upgrade at each level

        int32_t UpgradeLevel() const;
        void SetUpgradeLevel(int32_t value) const;
        float GetUpgradeValue() const { return upgradeCurve.At(static_cast<float>(UpgradeLevel())); }
        void IncreaseUpgrade(int32_t value) const;
    };
    static void Describe(TypeBuilder<UpgradeController>& type);

    static constexpr int32_t HighestLevel = 200;
    static inline Static<WeakRef<UpgradeController>> Instance;
    /// The current values of the upgrades "earnings", "power", "health" and "loadout".
    static inline Static<float> earningsMultiplier{1}, powerMultiplier{1}, healthValue{1}, loadoutValue{0};
    static inline StaticEvent<const std::string&> OnUpgradeIncreased;
    static inline StaticEvent<> OnUpdateHealth;

    /// The order matters: average costs and mission rewards are computed from the first three only, which are
    /// health, power and earnings.
    std::vector<Upgrade> upgrades;
    /// Price of the next level, by the current level. It is multiplied by the upgrade's costMultiplier.
    Curve upgradeCostCurve;

    const Upgrade* GetUpgrade(std::string_view upgradeName) const;
    int32_t GetUpgradeLevel(std::string_view upgradeName) const;  ///< 0 for an unknown name
    float GetUpgradeValue(std::string_view upgradeName) const;
    float GetCost(std::string_view upgradeName) const;
    /// Total cost of raising an upgrade from level `fromLvl` to level `toLvl` + 1.
    float GetCost(std::string_view upgradeName, int fromLvl, int toLvl) const;
    float GetAvgCost() const;
    float GetAvgUpgradeLevel(bool all) const;  ///< of all upgrades, or only of the first three
    float GetMissionReward() const;
    void UpdateParameters(std::string_view upgradeName) const;

    void OnCreate() override { Instance = this; }
    void OnStart() override;

private:
    float CostOfFirstThree() const;
};

}  // namespace Game
