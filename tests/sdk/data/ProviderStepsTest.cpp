#include "sdk/data/DataProviderMetadata.h"
#include "sdk/data/PropertiesLoadedCallback.h"
#include "tests/sdk/data/DataTest.h"

namespace Veltrane::Data {
namespace {

/// Counts its starts in a property, and may end them badly.
class CountingProvider : public PlayerPrefsDataProvider,
                         public IDataContainerControllerPropertiesLoadedCallback {
public:
    static inline bool fails = false;
    Task<DataOperationResult> OnPropertiesLoaded(IDataContainerController& controller) override {
        if (fails)
            return FinishedTask(DataOperationResult::Failure(DataErrorCodes::InitializationFailed, "no"));
        auto starts = controller.GetProperty<int32_t>("starts");
        starts->SetValue(starts->Value() + 1);
        return controller.SaveProperty("starts");
    }
};

TEST_F(DataTest, AProviderHasItsOwnStepOnceThePropertiesAreThere) {
    TypeRegistry::Instance().Add<CountingProvider, IDataProvider>("CountingProvider");
    node.dataContainers[0]->dataContainerDefinitionHistory.back().providerTypeName = "CountingProvider";
    Start();
    Start();
    EXPECT_EQ(Number("starts")->Value(), 2);

    CountingProvider::fails = true;
    Start();
    CountingProvider::fails = false;
    EXPECT_TRUE(log.Has(LogLevel::Info, "Data container controller 'Local' initialization failed"));
}

TEST_F(DataTest, AProvidersMetadataIsStoredAsText) {
    using Veltrane::Serialization::Json;
    EXPECT_EQ(Json::SerializeToString(DataProviderMetadata{3, 7}),
              R"({"providerVersion":3,"dataVersion":7})");
}

}  // namespace
}  // namespace Veltrane::Data
