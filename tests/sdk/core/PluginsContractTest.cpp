#include <gtest/gtest.h>

#include "platform/core/TypeRegistry.h"
#include "sdk/core/PluginsContract.h"
#include "sdk/core/StoreEvents.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/json/Json.h"

namespace Veltrane {
namespace {

TEST(PluginsContractTest, ALoginTravelsAsText) {
    RegisterCoreTypes(TypeRegistry::Instance());
    Native::FacebookLoginResult login{{"secret", "ann", {}, {"email", "friends"}}};
    auto text = Serialization::Json::SerializeToString(login);
    auto tree = Serialization::Json::GetPropertyTreeFromJson(text);
    auto read = Serialization::Json::DeserializeFromPropertyTree<Native::FacebookLoginResult>(*tree);
    EXPECT_EQ(read->accessToken.userId, "ann") << text;
    EXPECT_EQ(read->accessToken.permissions, login.accessToken.permissions);
}

TEST(PluginsContractTest, ATrackerWithoutParametersTellsTheEventAllTheSame) {
    struct Tracker : Plugins::ITracking {
        using ITracking::LogEvent;
        void LogEvent(std::string_view name) override { told = name; }
        std::string told;
    } tracker;
    tracker.LogEvent("level_up", {{"level", "3"}});
    EXPECT_EQ(tracker.told, "level_up");
}

TEST(PluginsContractTest, AStoreTellsHowAPursesContentHasChanged) {
    Signal<const std::string&, int64_t, int64_t> currencyChangedFrom;
    int64_t earned = 0;
    Store::StoreCurrencyChangedFromEventDelegate listener(
        [&](const std::string&, int64_t count, int64_t previousCount) { earned = count - previousCount; });
    currencyChangedFrom.Add(listener);
    currencyChangedFrom.Raise("coins", 5'000'000'000, 4'999'999'990);
    EXPECT_EQ(earned, 10);
}

}  // namespace
}  // namespace Veltrane
