#include "sdk/data/Properties.h"
#include "sdk/json/Exceptions.h"
#include "tests/sdk/data/DataTest.h"

namespace Veltrane::Data {
namespace {

/// A registry over the containers "Local", "Internal" and "Cloud", which owns the property "coins" in its
/// second version.
class PropertiesTest : public ::testing::Test {
protected:
    PropertiesTest() {
        RegisterCoreTypes(TypeRegistry::Instance());
        RegisterDataTypes(TypeRegistry::Instance());
        Exceptions::Initialize(nullptr);
        auto node = std::make_shared<Configuration::DataConfigNode>();
        auto cloud = std::make_shared<Configuration::DataContainerConfiguration>();
        cloud->key = "Cloud";
        cloud->propertiesDefinitions = {{"coins", {"First", "Second"}}};
        node->dataContainers.push_back(cloud);
        properties.Initialize(node);
    }

    PropertyRecord Loaded(const std::string& key, const std::string& container, int32_t value) {
        auto record = std::make_shared<PropertyData>();
        record->Key = key;
        record->Property = std::make_shared<SmartProperty<int32_t>>(value);
        record->LoadingDataContainerKey = container;
        return record;
    }

    const ContainerKey local{"Local"}, cloud{"Cloud"};
    TestApp app;
    LogCapture log;
    Properties properties;
};

TEST_F(PropertiesTest, TheConfigurationPlacesAProperty) {
    auto coins = properties.GetProperty<int32_t>("coins", 5, local);
    auto record = properties.GetPropertyData("coins");
    EXPECT_EQ(record->CurrentDataContainerKey(), "Cloud");
    EXPECT_EQ(record->Version, 2u);
    EXPECT_TRUE(log.Has(LogLevel::Warning,
                        "Trying to get property 'coins' from container 'Local', but it is configured in Data "
                        "Config with container 'Cloud'. Container 'Cloud' will be used for this property."));
    EXPECT_EQ(properties.GetProperty<int32_t>("coins", 7, local), coins);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(coins->Value(), 5);
}

TEST_F(PropertiesTest, AnUnknownContainerMakesATemporaryProperty) {
    auto property = properties.GetProperty<float>("volume", 0.5f, ContainerKey("None"));
    ASSERT_TRUE(property);
    EXPECT_EQ(properties.GetPropertyData("volume")->CurrentDataContainerKey(), "");
    EXPECT_EQ(properties.GetProperty<float>("volume", 1, local), property);
    EXPECT_EQ(properties.GetPropertyData("volume")->CurrentDataContainerKey(), "Local");
}

TEST_F(PropertiesTest, AnotherTypeIsRefused) {
    properties.GetProperty<float>("volume", 0.5f, local);
    EXPECT_FALSE(properties.GetProperty<int32_t>("volume", 1, local));
    EXPECT_TRUE(log.Has(LogLevel::Error,
                        "Property with Key 'volume' was already created with different type "
                        "'Veltrane.SmartProperty`1[[System.Single, mscorlib]]'."));
}

TEST_F(PropertiesTest, UntypedRequestsCheckTheDefault) {
    auto text = properties.GetProperty("name", TypeOf<NullableString>(), Value("Ann"), local);
    EXPECT_EQ(properties.GetProperty<NullableString>("name", "", local), text);
    EXPECT_THROW(properties.GetProperty("speed", TypeOf<double>(), Value(1.5f), local), ArgumentError);
    EXPECT_FALSE(properties.ContainsPropertyKey("speed"));
}

TEST_F(PropertiesTest, ALoadedPropertyMovesToWhereItIsAskedFor) {
    properties.SetPropertyData(Loaded("level", "Local", 3));
    EXPECT_EQ(properties.GetProperty<int32_t>("level", 0, ContainerKey("Nowhere"))->Value(), 3);
    EXPECT_EQ(properties.GetPropertyData("level")->CurrentDataContainerKey(), "Local");
    EXPECT_TRUE(properties.MovedProperties.empty());
    EXPECT_EQ(properties.GetProperty<int32_t>("level", 0, cloud)->Value(), 3);
    EXPECT_TRUE(properties.WasPropertyMovedToOrFromContainer("Local"));
    EXPECT_TRUE(properties.WasPropertyMovedToOrFromContainer("Cloud"));
}

TEST_F(PropertiesTest, LoadingReachesWhoHoldsTheProperty) {
    auto held = properties.GetProperty<int32_t>("level", 1, local);
    auto created = 0, told = 0;
    properties.PropertyCreated.Add([&](auto&) { ++created; });
    held->ValueChanged().Add([&](auto& value) { told = value; });
    properties.SetPropertyData(Loaded("level", "Local", 3));
    properties.SetPropertyData(Loaded("other", "Local", 4));
    EXPECT_EQ(told, 3);
    EXPECT_EQ(created, 0);
}

TEST_F(PropertiesTest, AValueOfAnotherTypeLeavesThePropertyAsItIs) {
    auto held = properties.GetProperty<float>("level", 1.5f, local);
    properties.SetPropertyData(Loaded("level", "Local", 3));
    EXPECT_EQ(held->Value(), 1.5f);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(PropertiesTest, AStaleCopyNeverReplacesTheValueOfTheRightContainer) {
    auto right = Loaded("coins", "Cloud", 10), stale = Loaded("coins", "Local", 1);
    right->RequestDataContainerKey = stale->RequestDataContainerKey = "Cloud";
    for (auto& order : {std::pair(right, stale), std::pair(stale, right)}) {
        properties.RemoveProperty("coins");
        for (auto& source : {order.first, order.second}) {
            properties.SetPropertyData(std::make_shared<PropertyData>(*source));
        }
        EXPECT_EQ(properties.GetProperty<int32_t>("coins", 0, cloud)->Value(), 10);
        // The container "Local" gives up the property.
        EXPECT_TRUE(properties.WasPropertyMovedToOrFromContainer("Local"));
    }
}

TEST_F(PropertiesTest, ATagStaysAsFirstAskedFor) {
    properties.GetProperty<int32_t>("level", 1, local, "t");
    properties.GetProperty<int32_t>("level", 1, local);
    EXPECT_EQ(properties.GetPropertyData("level")->Tag(), "t");
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(PropertiesTest, ALoadedTagStaysUntilAnotherIsAskedFor) {
    for (std::string wanted : {"", "t", "u"}) {
        auto record = Loaded("level" + wanted, "Local", 3);
        record->LoadingTag = "t";
        properties.SetPropertyData(record);
        properties.GetProperty<int32_t>(record->Key, 0, local, wanted);
        EXPECT_EQ(properties.GetPropertyData(record->Key)->Tag(), wanted.empty() ? "t" : wanted);
    }
    EXPECT_FALSE(log.Has(LogLevel::Info,
                         "Changing tag for property 'levelt' from 't' to 't' based on request change."));
    EXPECT_TRUE(log.Has(LogLevel::Info,
                        "Changing tag for property 'levelu' from 't' to 'u' based on request change."));
}

}  // namespace
}  // namespace Veltrane::Data
