#pragma once

#include <memory>

#include "platform/core/TypeRegistry.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/data/IDataService.h"

/// A small program on the SDK, as an example: a lemonade stand. It has a section in the configuration, a
/// service of its own, windows (in assets/scenes/Stand.scene), money that is saved, and a video that pays.
namespace Lemonade {

/// The configuration's section "lemonade".
struct StandConfigNode : Veltrane::ConfigNode {
    static constexpr std::string_view ConfigKey = "lemonade";
    std::string_view Key() const override { return ConfigKey; }
    static void Describe(platform::TypeBuilder<StandConfigNode>& type);

    int32_t price = 1;   ///< coins for a glass
    int32_t reward = 0;  ///< coins for a video
};

/// Sells lemonade. Reached as Core::Stand, like the SDK's own services.
///
/// It names no services that it requires. So it starts after those of the SDK, and may use all of them.
class Stand : public Veltrane::CoreService {
public:
    /// What the buttons in the scene call.
    static void Describe(platform::TypeBuilder<Stand>& type);
    static void SellGlass();
    static void WatchVideo();

    int32_t Coins() const { return coins->Value(); }

protected:
    void Initialize() override;
    void Deinitialize() override { coins = nullptr; }

private:
    void Earn(int32_t amount);

    std::shared_ptr<StandConfigNode> config;
    std::shared_ptr<Veltrane::SmartProperty<int32_t>> coins;
};

void RegisterLemonadeTypes(platform::TypeRegistry& types);

}  // namespace Lemonade

namespace Core {
inline Veltrane::ServiceSlot<Lemonade::Stand> Stand;
}
