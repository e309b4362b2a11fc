#pragma once

#include <memory>

namespace platform {

/// All current requests for a state, for example paused time or silence. Each request is a Hold object. The
/// state lasts as long as Any() returns true.
class Holds {
public:
    bool Any() const { return !taken.expired(); }  ///< whether at least one Hold is taken

private:
    friend class Hold;
    struct Mark {};
    std::weak_ptr<Mark> taken;  ///< all taken holds share the Mark and keep it alive
};

/// A request for the state of a Holds object, in force from Take() until Release() or its destruction. Each
/// derived class, such as TimeHold, stands for one state. A Hold may outlive the Holds.
///
/// A component must call Release() in OnDestroy(): its memory may exist longer than the component.
class Hold {
public:
    Hold() = default;
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;

    void Release() { mark.reset(); }
    bool IsTaken() const { return mark != nullptr; }

protected:
    void Take(Holds& of) {
        if (IsTaken()) return;
        mark = of.taken.lock();
        if (!mark) of.taken = mark = std::make_shared<Holds::Mark>();
    }

private:
    std::shared_ptr<Holds::Mark> mark;
};

}  // namespace platform
