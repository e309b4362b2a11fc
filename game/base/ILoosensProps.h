#pragma once

namespace Game {

/// Beside a body that loosens the props it touches, however light it is.
class ILoosensProps {
public:
    virtual ~ILoosensProps() = default;
};

}  // namespace Game
