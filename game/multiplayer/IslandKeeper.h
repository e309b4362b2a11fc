#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Stores the player's own island every two seconds, when the program pauses, and when he leaves the island.
/// Restores it when he is back: what is built or lies there, whose the plots are, and what he carries. Put
/// this component on the same object as the Session. It does nothing while the player visits a friend.
class IslandKeeper : public Component {
public:
    static void Describe(TypeBuilder<IslandKeeper>&) {}

    void OnFrame() override;
    void OnDisable() override;
    void OnApplicationPause(bool) override { OnDisable(); }

private:
    void Store() const;
    void Restore();

    bool isRestored = false;
    double nextStoring = 0;  ///< in seconds of World's RealTime()
};

}  // namespace Game
