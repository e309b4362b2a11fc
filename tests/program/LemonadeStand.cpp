#include "tests/program/LemonadeStand.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"

namespace Lemonade {

using namespace Veltrane;

void StandConfigNode::Describe(TypeBuilder<StandConfigNode>& type) {
    type.Field<&StandConfigNode::price>().Field<&StandConfigNode::reward>();
}

void Stand::Describe(TypeBuilder<Stand>& type) {
    type.Method("SellGlass", &Stand::SellGlass).Method("WatchVideo", &Stand::WatchVideo);
}

void Stand::Initialize() { config = Core::Config->GetConfigNode<StandConfigNode>(); }

void Stand::SellGlass() { Core::Stand->Earn(Core::Stand->config->price); }

void Stand::WatchVideo() {
    using Ads = Advertisements::AdvertisementsServiceExtensions;
    auto videos = Ads::GetRewardedController(Core::GetService<Advertisements::IAdvertisementsService>());
    // A second request would get the result of the first video, too, and pay for it again.
    if (!videos || std::exchange(Core::Stand->isVideoAwaited, true)) return;
    videos->Show([](auto& result) {
        if (!Core::Stand) return;
        Core::Stand->isVideoAwaited = false;
        if (result->WasRewarded) Core::Stand->Earn(Core::Stand->config->reward);
    });
}

std::shared_ptr<SmartProperty<int32_t>> Stand::CoinsProperty() {
    return Core::Data->GetProperty<int32_t>("coins");
}

void Stand::Earn(int32_t amount) {
    auto coins = CoinsProperty();
    coins->SetValue(coins->Value() + amount);
    Core::Data->SaveProperty("coins");
}

void RegisterLemonadeTypes(TypeRegistry& types) {
    types.InAssembly("Lemonade");
    types.Add<StandConfigNode>("Lemonade.StandConfigNode");
    types.Add<Stand, CoreService>("Lemonade.Stand");
}

}  // namespace Lemonade
