#include "game/money/UpgradeController.h"

#include <algorithm>

#include "game/base/Rounding.h"
#include "game/base/Stored.h"

namespace Game {

namespace {

// Average costs and mission rewards use only the first three upgrades: health, power and earnings.
constexpr size_t AveragedUpgrades = 3;

StoredInt LevelOf(const std::string& name) { return StoredInt("upgrade_" + name); }

}  // namespace

void UpgradeController::Upgrade::Describe(TypeBuilder<Upgrade>& type) {
    type.Field<&Upgrade::upgradeName>().Field<&Upgrade::costMultiplier>().Field<&Upgrade::upgradeCurve>();
}

int32_t UpgradeController::Upgrade::UpgradeLevel() const { return LevelOf(upgradeName); }
void UpgradeController::Upgrade::SetUpgradeLevel(int32_t value) const { LevelOf(upgradeName) = value; }

void UpgradeController::Upgrade::IncreaseUpgrade(int32_t value) const {
    SetUpgradeLevel(std::clamp(Saturated(int64_t{UpgradeLevel()} + value), 0, HighestLevel));
    if (auto all = Instance->Get()) all->UpdateParameters(upgradeName);
    OnUpgradeIncreased.Raise(upgradeName);
}

void UpgradeController::Describe(TypeBuilder<UpgradeController>& type) {
    type.Field<&UpgradeController::upgrades>().Field<&UpgradeController::upgradeCostCurve>();
}

void UpgradeController::OnStart() {
    for (auto& upgrade : upgrades) UpdateParameters(upgrade.upgradeName);
}

const UpgradeController::Upgrade* UpgradeController::GetUpgrade(std::string_view upgradeName) const {
    auto found = std::ranges::find(upgrades, upgradeName, &Upgrade::upgradeName);
    return found == upgrades.end() ? nullptr : &*found;
}

int32_t UpgradeController::GetUpgradeLevel(std::string_view upgradeName) const {
    auto upgrade = GetUpgrade(upgradeName);
    return upgrade ? upgrade->UpgradeLevel() : 0;
}

float UpgradeController::GetUpgradeValue(std::string_view upgradeName) const {
    auto upgrade = GetUpgrade(upgradeName);
    return upgrade ? upgrade->GetUpgradeValue() : 0;
}

float UpgradeController::GetCost(std::string_view upgradeName) const {
    if (upgradeName == "turbo") return RoundTo(upgradeCostCurve.At(GetAvgUpgradeLevel(true)), 10);
    auto upgrade = GetUpgrade(upgradeName);
    if (!upgrade) return 0;
    auto level = static_cast<float>(upgrade->UpgradeLevel());
    return RoundTo(upgradeCostCurve.At(level) * upgrade->costMultiplier, 5);
}

float UpgradeController::GetCost(std::string_view upgradeName, int fromLvl, int toLvl) const {
    auto upgrade = GetUpgrade(upgradeName);
    if (!upgrade) return 0;
    float sum = 0;
    for (int level = fromLvl; level <= toLvl; ++level)
        sum += upgradeCostCurve.At(static_cast<float>(level)) * upgrade->costMultiplier;
    return RoundTo(sum, 5);
}

float UpgradeController::CostOfFirstThree() const {
    float sum = 0;
    for (size_t i = 0; i < std::min(AveragedUpgrades, upgrades.size()); ++i)
        sum += GetCost(upgrades[i].upgradeName);
    return sum;
}
float UpgradeController::GetAvgCost() const { return CostOfFirstThree() / AveragedUpgrades; }
float UpgradeController::GetMissionReward() const { return CostOfFirstThree() * 2.1f / AveragedUpgrades; }

float UpgradeController::GetAvgUpgradeLevel(bool all) const {
    auto count = all ? upgrades.size() : std::min(AveragedUpgrades, upgrades.size());
    if (count == 0) return 0;
    float sum = 0;
    for (size_t i = 0; i < count; ++i) sum += static_cast<float>(upgrades[i].UpgradeLevel());
    return sum / static_cast<float>(all ? count : AveragedUpgrades);
}

void UpgradeController::UpdateParameters(std::string_view upgradeName) const {
    auto value = GetUpgradeValue(upgradeName);
    if (upgradeName == "health") {
        healthValue = value;
        OnUpdateHealth.Raise();
    } else if (upgradeName == "power") {
        powerMultiplier = value;
    } else if (upgradeName == "earnings") {
        earningsMultiplier = value;
    } else if (upgradeName == "loadout") {
        loadoutValue = value;
    }
}

void RegisterUpgradeController(TypeRegistry& types) {
    AddComponent<UpgradeController>(types, "Game.UpgradeController");
}

}  // namespace Game
