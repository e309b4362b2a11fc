#pragma once

#include "game/base/Stored.h"
#include "platform/core/Clock.h"
#include "sdk/json/DateTimeText.h"

namespace Game {

/// A stored point in time, in UTC. If it is missing or unreadable, it is DateTime(), in the year 1.
class StoredTime {
public:
    explicit StoredTime(std::string key) : text(std::move(key)) {}
    operator DateTime() const { return Veltrane::ParseDateTime(text.Get()).value_or(DateTime()); }
    void operator=(DateTime value) const { text = Veltrane::ToText(value); }

    void SetNow() const { *this = Clock::Current().UtcNow(); }
    double SecondsSince() const {
        return std::chrono::duration<double>(Clock::Current().UtcNow().ticks - DateTime(*this).ticks).count();
    }

private:
    StoredText text;
};

}  // namespace Game
