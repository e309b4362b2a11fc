#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"

namespace Game {

/// The player's amount of one currency. Every access reads or writes the stored game directly, and each
/// change raises Balances::OnResourcesChanged. Assignments aren't checked, so the amount can be negative.
/// Sums and differences stop at the limits of int32_t.
class Balance {
public:
    explicit Balance(std::string key) : amount(std::move(key)) {}
    /// A currency with a sound for changes. Each assignment also raises Balances::OnResourcesSet.
    /// `quietUntil` is the real time, in seconds, until which no further sound plays: quick changes make only
    /// one sound.
    Balance(std::string key, std::string sound, Static<float>& quietUntil)
        : amount(std::move(key)), sound(std::move(sound)), quietUntil(&quietUntil) {}
    Balance(const Balance&) = delete;

    operator int32_t() const { return amount; }
    void operator=(int32_t value) const;
    void operator+=(int32_t value) const;
    bool TrySpend(int32_t price) const;  ///< false if the player has less: then nothing is spent

private:
    void PlayItsSound() const;

    StoredInt amount;
    std::string sound;
    Static<float>* quietUntil = nullptr;
};

}  // namespace Game
