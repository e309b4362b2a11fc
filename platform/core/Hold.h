#pragma once

#include <memory>

namespace platform {

/// All current requests for a state, for example paused time or silence. Each request is a Hold object. The
/// state lasts as long as Any() returns true.
class Holds {
public:
    bool Any() const { return !taken.expired(); }  ///< whether at least one Hold is taken
    void EndAll() {                                ///< releases all holds
        if (auto mark = taken.lock()) *mark = false;
        taken.reset();
    }

private:
    friend class Hold;
    /// Points to a flag that all taken holds share and keep alive. It is true until EndAll() releases them.
    std::weak_ptr<bool> taken;
};

/// A request for the state of a Holds object, in force from Take() until Release() or its destruction. Each
/// derived class, such as TimeHold, stands for one state. A Hold may outlive the Holds.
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
