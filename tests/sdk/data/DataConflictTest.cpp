#include "sdk/data/DataConflictController.h"
#include "tests/sdk/data/DataTest.h"

namespace Veltrane::Data {
namespace {

/// A provider that says it has found another version.
class SyncedProvider : public PlayerPrefsDataProvider {
public:
    /// Starts that wait for the test; if null, starts don't wait.
    static inline std::vector<TaskSource<Result>>* held = nullptr;

    Task<Result> Initialize(bool readOnly) override {
        return held ? held->emplace_back().Task() : PlayerPrefsDataProvider::Initialize(readOnly);
    }
    void Conflict(std::string& decision) {
        auto other = std::make_shared<SyncedProvider>();
        other->DataIdentifier = "other";
        OrderedMap<std::string, ConflictingDataProviders> conflict;
        conflict.Add("", {std::make_shared<PlayerPrefsDataProvider>(), other});
        auto decide = [&decision](const char* how) { return [&decision, how] { decision += how; }; };
        DataUpdateConflict.Raise(conflict,
                                 ConflictActions{decide("current "), decide("other "), decide("failed ")});
    }
};

class DataConflictTest : public DataTest {
protected:
    DataConflictTest() {
        TypeRegistry::Instance().Add<SyncedProvider, IDataProvider>("SyncedProvider");
        AddContainer().initializeConflictingContainers = true;
        for (auto& container : node.dataContainers) {
            container->dataContainerDefinitionHistory[0].providerTypeName = "SyncedProvider";
        }
        Start();
        data->Conflicts().DataConflict.Add([this](auto& told) { conflicts.push_back(told); });
        data->Conflicts().DataConflictResolutionFinished.Add(
            [this](auto& told) { statuses.push_back(told); });
    }
    SyncedProvider& Provider(const char* key) {
        return dynamic_cast<SyncedProvider&>(*static_cast<DataService*>(data)->GetDataProvider(key));
    }
    void Check(std::string& localDecision, std::string& cloudDecision) {
        auto &local = Provider("Local"), &cloud = Provider("Cloud");
        local.WillCheckDataConflict.Raise();
        cloud.WillCheckDataConflict.Raise();
        local.Conflict(localDecision);
        local.DataConflictChecked.Raise();
        EXPECT_TRUE(conflicts.empty());
        cloud.Conflict(cloudDecision);
        cloud.DataConflictChecked.Raise();
    }

    std::vector<std::shared_ptr<IDataConflict>> conflicts;
    std::vector<IDataConflictResolutionStatus> statuses;
};

TEST_F(DataConflictTest, OneConflictForAllContainersAndOneStatus) {
    std::string local, cloud;
    Check(local, cloud);
    ASSERT_EQ(conflicts.size(), 1u);
    EXPECT_TRUE(data->Conflicts().IsResolvingConflict());
    auto& conflict = *conflicts[0];
    auto& ofCloud = **conflict.DataContainersConflicts.Find("Cloud");
    EXPECT_TRUE(ofCloud.GetAlternativeReadOnlyDataContainer("DefaultProfile")->IsInitialized());
    EXPECT_FALSE(ofCloud.GetCurrentReadOnlyDataContainer("Nobody"));
    EXPECT_EQ(conflict.GetAlternativeReadOnlyDataContainer("Cloud", "DefaultProfile"),
              ofCloud.GetAlternativeReadOnlyDataContainer("DefaultProfile"));
    EXPECT_FALSE(conflict.GetCurrentReadOnlyDataContainer("Nowhere"));

    ofCloud.UseAlternativeData();
    conflict.UseCurrentData();
    conflict.UseAlternativeData();
    EXPECT_TRUE(conflict.IsResolved());
    EXPECT_EQ(local, "current ");
    EXPECT_EQ(cloud, "other ");

    Provider("Cloud").DataConflictResolutionFinished.Raise(true, "no network");
    EXPECT_TRUE(statuses.empty());
    Provider("Local").DataConflictResolutionFinished.Raise(false, "");
    ASSERT_EQ(statuses.size(), 1u);
    EXPECT_FALSE(statuses[0].IsSuccessful());
    EXPECT_TRUE(statuses[0].IsCoreRestartRequired());
    EXPECT_TRUE(statuses[0].IsDataContainerConflictResolutionSuccessful("Local"));
    EXPECT_EQ(statuses[0].GetDataContainerConflictResolutionError("Cloud"), "no network");
    EXPECT_FALSE(data->Conflicts().IsResolvingConflict());
}

TEST_F(DataConflictTest, ACheckWithoutAConflictTellsNothing) {
    Provider("Local").WillCheckDataConflict.Raise();
    Provider("Local").DataConflictChecked.Raise();
    EXPECT_TRUE(conflicts.empty());
    EXPECT_FALSE(data->Conflicts().IsResolvingConflict());
}

TEST_F(DataConflictTest, WhatAFurtherCheckFindsMeanwhileIsToldTogether) {
    std::vector<TaskSource<DataOperationResult>> starts;
    SyncedProvider::held = &starts;
    std::string decision;
    for (auto key : {"Cloud", "Local"}) {
        Provider(key).WillCheckDataConflict.Raise();
        Provider(key).Conflict(decision);
        Provider(key).DataConflictChecked.Raise();
    }
    SyncedProvider::held = nullptr;
    EXPECT_TRUE(conflicts.empty());
    while (!starts.empty()) {
        auto first = starts.front();
        starts.erase(starts.begin());
        first.Succeed(DataOperationResult::Success());
        app.Advance(20ms);
    }
    ASSERT_EQ(conflicts.size(), 1u);
    EXPECT_EQ(conflicts[0]->DataContainersConflicts.size(), 2u);
}

TEST_F(DataConflictTest, AConflictWithUnreadableDataIsGivenUp) {
    std::vector<TaskSource<DataOperationResult>> starts;
    SyncedProvider::held = &starts;
    std::string decision;
    auto& provider = Provider("Cloud");
    provider.WillCheckDataConflict.Raise();
    provider.Conflict(decision);
    provider.DataConflictChecked.Raise();
    SyncedProvider::held = nullptr;
    ASSERT_EQ(starts.size(), 1u);
    starts[0].Succeed(DataOperationResult::Failure("unreadable"));
    app.Advance(20ms);
    EXPECT_EQ(decision, "failed ");
    EXPECT_TRUE(conflicts.empty());
}

TEST_F(DataConflictTest, TheOlderHandlerAnswersForEachContainer) {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
    auto& older = data->Conflicts().DataConflictLegacy;
#pragma GCC diagnostic pop
    older.Add([](auto&, auto& current, auto& alternative, auto&, auto& useAlternative) {
        EXPECT_TRUE(current->IsInitialized());
        EXPECT_TRUE(alternative->IsInitialized());
        useAlternative();
    });
    std::string local, cloud;
    Check(local, cloud);
    conflicts[0]->UseCurrentData();
    EXPECT_EQ(local + cloud, "other other ");
}

}  // namespace
}  // namespace Veltrane::Data
