#pragma once

namespace Game {

/// Base of components that let their object knock props loose by touching them. See
/// KinematicRigidbodyController.
class LoosensProps {
public:
    virtual ~LoosensProps() = default;
};

}  // namespace Game
