#pragma once

#include "game/base/Namespaces.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"

namespace Game {

/// A service that the SDK's configuration can name. It does nothing except log when the SDK starts and stops.
class MultiProjectService : public Veltrane::CoreService {
public:
    static void Describe(TypeBuilder<MultiProjectService>&) {}

protected:
    void Initialize() override;
    void Deinitialize() override;
};

/// Base of the game's sections of the configuration. Each section must override Key().
class GameConfigNode : public Veltrane::ConfigNode {
public:
    static void Describe(TypeBuilder<GameConfigNode>& type);
    bool EnableByDefault = true;
    std::string_view Key() const override;  ///< always throws: each section must override this function
};

}  // namespace Game
