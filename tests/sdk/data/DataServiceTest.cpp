#include "sdk/data/DataService.h"
#include "tests/sdk/data/DataTest.h"

namespace Veltrane::Data {
namespace {

TEST_F(DataTest, PropertiesAreSharedByKey) {
    auto volume = data->GetProperty("volume", 0.5f, data->DefaultLocalContainerKey());
    EXPECT_EQ(data->GetProperty<float>("volume"), volume);
    EXPECT_EQ(data->GetProperty<NullableString>("language")->Value(), std::nullopt);
}

}  // namespace
}  // namespace Veltrane::Data
