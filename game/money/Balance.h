#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"

namespace Game {

/// What the player has of one currency. It lies in the store and is read and written there at once; whoever
/// shows it hears of each change. It holds whatever is set, and stops at the largest number.
class Balance {
public:
    explicit Balance(std::string key) : amount(std::move(key)) {}
    /// One that is earned: its changes are heard, and stores look what the player can afford now. Quick
    /// changes make one sound; the moment until which it is quiet is the application's real time.
    Balance(std::string key, std::string sound, Static<float>& quietUntil)
        : amount(std::move(key)), sound(std::move(sound)), quietUntil(&quietUntil) {}
    Balance(const Balance&) = delete;

    operator int32_t() const { return amount; }
    void operator=(int32_t value) const;
    void operator+=(int32_t value) const;
    bool TrySpend(int32_t price) const;  ///< false, and nothing is spent, when there is less

private:
    void PlayItsSound() const;

    StoredInt amount;
    std::string sound;
    Static<float>* quietUntil = nullptr;
};

}  // namespace Game
