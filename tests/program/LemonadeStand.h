#pragma once

#include <memory>

#include "platform/core/TypeRegistry.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/data/IDataService.h"

/// An example of a small program on the SDK: a lemonade stand. It has a section in the configuration,
/// its own service, windows (in assets/scenes/Stand.scene), money that is saved, and a video that earns
/// coins.
namespace Lemonade {

/// The section "lemonade" of the configuration.
struct StandConfigNode : Veltrane::ConfigNode {
    static constexpr std::string_view ConfigKey = "lemonade";
    std::string_view Key() const override { return ConfigKey; }
    static void Describe(platform::TypeBuilder<StandConfigNode>& type);

    int32_t price = 1;   ///< coins that a glass costs
    int32_t reward = 0;  ///< coins that a video earns
};

/// Sells lemonade. Available as Core::Stand, like the SDK's own services.
///
/// It names no services that it requires. So it starts after those of the SDK, and may use all of them.
class Stand : public Veltrane::CoreService {
public:
    /// Registers the functions that buttons in the scene call.
    static void Describe(platform::TypeBuilder<Stand>& type);
    static void SellGlass();
    static void WatchVideo();

    int32_t Coins() const { return CoinsProperty()->Value(); }

protected:
    void Initialize() override;
    void Deinitialize() override {}

private:
    /// The saved money. Don't keep this property: a property that was cleared is no longer saved.
    static std::shared_ptr<Veltrane::SmartProperty<int32_t>> CoinsProperty();
    void Earn(int32_t amount);

    bool isVideoAwaited = false;
    std::shared_ptr<StandConfigNode> config;
};

void RegisterLemonadeTypes(platform::TypeRegistry& types);

}  // namespace Lemonade

namespace Core {
inline Veltrane::ServiceSlot<Lemonade::Stand> Stand;
}
