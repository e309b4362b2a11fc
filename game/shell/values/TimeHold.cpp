#include "game/shell/values/TimeHold.h"

#include "platform/core/Clock.h"

namespace Game {

void TimeHold::Take() {
    if (std::exchange(isTaken, true)) return;
    holders->push_back(this);
    Clock::Current().SetScale(0);
}

void TimeHold::Release() {
    if (!std::exchange(isTaken, false)) return;
    std::erase(*holders, this);
    if (holders->empty() && Clock::Exists()) Clock::Current().SetScale(1);
}

void TimeHold::ReleaseAll() {
    for (auto holder : *holders) holder->isTaken = false;
    holders->clear();
    Clock::Current().SetScale(1);
}

}  // namespace Game
