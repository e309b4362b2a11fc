#pragma once

namespace Game {

/// Base of components that mark their object: props that it touches come loose. See
/// KinematicRigidbodyController.
class LoosensProps {
public:
    virtual ~LoosensProps() = default;
};

}  // namespace Game
