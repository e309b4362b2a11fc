#pragma once

namespace Game {

/// Marks components whose object knocks fixed props loose when it touches them, as vehicles do. See
/// KinematicRigidbodyController.
class LoosensProps {
public:
    virtual ~LoosensProps() = default;
};

}  // namespace Game
