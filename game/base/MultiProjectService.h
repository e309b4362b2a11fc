#pragma once

#include "game/base/Namespaces.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"

namespace Game {

/// The game as a module of the SDK.
class MultiProjectService : public Veltrane::CoreService {
public:
    static void Describe(TypeBuilder<MultiProjectService>&) {}

protected:
    void Initialize() override;
    void Deinitialize() override;
};

/// What the game's sections of the configuration derive from; each needs a key of its own.
class GameConfigNode : public Veltrane::ConfigNode {
public:
    static void Describe(TypeBuilder<GameConfigNode>& type);
    bool EnableByDefault = true;
    std::string_view Key() const override;  ///< throws here
};

}  // namespace Game
