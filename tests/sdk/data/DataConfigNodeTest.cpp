#include "sdk/data/DataConfigNode.h"
#include "sdk/data/Formatters.h"
#include "tests/sdk/data/DataTest.h"

namespace Veltrane::Data {
namespace {

using Configuration::DataConfigNode;

class DataConfigNodeTest : public ::testing::Test {
protected:
    DataConfigNodeTest() {
        RegisterCoreTypes(TypeRegistry::Instance());
        RegisterDataTypes(TypeRegistry::Instance());
    }
    TestApp app;
    LogCapture log;
};

TEST_F(DataConfigNodeTest, OlderVersionsAreBroughtUpToDate) {
    auto node = Veltrane::Serialization::Json::DeserializeFromString<DataConfigNode>(
        "{\"version\":1,\"dataContainers\":[{\"key\":\"A\",\"dataContainerDefinitionHistory\":["
        "{\"serializationFormat\":1},{\"serializationFormat\":0}]}]}");
    EXPECT_TRUE(node.UpgradeVersion());
    auto& history = node.dataContainers[0]->dataContainerDefinitionHistory;
    EXPECT_EQ(history[0].dataSerializerTypeName, "Veltrane.Data.Serialization.JsonDataSerializer");
    EXPECT_EQ(history[1].dataSerializerTypeName, "Veltrane.Data.Serialization.BinaryDataSerializer");
    EXPECT_EQ(node.internalDataContainer->CurrentDataContainerDefinition().dataSerializerTypeName,
              "Veltrane.Data.Serialization.JsonDataSerializer")
        << "not named by the node: stays as it is";
    EXPECT_EQ(node.version, 2);
    EXPECT_FALSE(node.UpgradeVersion());

    node = Veltrane::Serialization::Json::DeserializeFromString<DataConfigNode>(
        "{\"version\":1,\"internalDataContainer\":{\"dataContainerDefinitionHistory\":["
        "{\"serializationFormat\":1}]}}");
    node.UpgradeVersion();
    EXPECT_EQ(node.internalDataContainer->CurrentDataContainerDefinition().dataSerializerTypeName,
              "Veltrane.Data.Serialization.JsonDataSerializer");
}

TEST_F(DataConfigNodeTest, KeysMustDiffer) {
    DataConfigNode node;
    ConfigNode& base = node;
    EXPECT_FALSE(base.Validate()) << "it changes nothing";
    EXPECT_EQ(log.Count(LogLevel::Error), 0u);
    node.dataContainers.push_back(node.dataContainers[0]);
    EXPECT_FALSE(base.Validate());
    EXPECT_TRUE(
        log.Has(LogLevel::Error,
                "DataConfigNode: Data Container keys must be unique. Found duplicated Data Container keys: "
                "Local"));
}

TEST(FormattersTest, LongTextsAreCutBetweenCharacters) {
    constexpr auto most = StringContainerToDictionaryProviderFormatter::MaxStringLength;
    struct Case {
        std::string text;
        std::vector<size_t> chunks;  ///< in bytes
    };
    std::string smile = "😀";  // two units, four bytes
    for (auto& [text, chunks] :
         {Case{std::string(most, 'a'), {most}}, Case{std::string(most + 1, 'a'), {most, 1}},
          Case{std::string(most - 1, 'a') + smile, {most - 1, 4}},
          Case{std::string(most - 2, 'a') + smile + "b", {most + 2, 1}}}) {
        StringContainerToDictionaryProviderFormatter formatter;
        formatter.PushData({{"", "old"}, {"gone", "old"}}, "0");
        formatter.PushData({{"", text}}, "0");
        EXPECT_EQ(formatter.KeysToRemove, std::set<std::string>{"chunk_0_0__gone"});
        std::vector<size_t> sizes;
        for (auto [key, chunk] : formatter.GetAllData()) sizes.push_back(chunk.size());
        EXPECT_EQ(sizes, chunks);
        EXPECT_TRUE(formatter.PullData("0")[0].text == text);
    }
}

TEST(FormattersTest, ChunksComeBackByTagAndNumber) {
    StringContainerToDictionaryProviderFormatter formatter;
    formatter.SetLoadedData({{"chunk_0_10", "c"},
                             {"chunk_0_0__a__x", "1"},
                             {"chunk_0_2", "b"},
                             {"chunk_0_0__b__x", "2"},
                             {"chunk_0_0", "a"},
                             {"foreign__x", "3"}});
    std::string groups;
    for (auto& [tag, text] : formatter.PullData("0")) groups += tag + ":" + text + " ";
    EXPECT_EQ(groups, ":abc x:1 x:2 x:3 ");
}

}  // namespace
}  // namespace Veltrane::Data
