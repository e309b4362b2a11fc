#pragma once

#include <memory>

namespace platform {

/// What its owner leaves off for as long as anybody wants that: time, sound.
class Holds {
public:
    bool Any() const { return !taken.expired(); }
    void EndAll() {  ///< whoever still had one has it no more
        if (auto mark = taken.lock()) *mark = false;
        taken.reset();
    }

private:
    friend class Hold;
    std::weak_ptr<bool> taken;  ///< shared by all who hold; false once it has been ended for them
};

/// One for each who may hold; it lets go when it ends. One that outlives what it holds is harmless.
class Hold {
public:
    Hold() = default;
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;

    void Release() { mark.reset(); }
    bool IsTaken() const { return mark && *mark; }

protected:
    void Take(Holds& of) {
        if (IsTaken()) return;
        mark = of.taken.lock();
        if (!mark) of.taken = mark = std::make_shared<bool>(true);
    }

private:
    std::shared_ptr<bool> mark;
};

}  // namespace platform
