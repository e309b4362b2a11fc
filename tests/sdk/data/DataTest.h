#pragma once

#include <chrono>
#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "platform/storage/Storage.h"
#include "sdk/core/Core.h"
#include "sdk/data/DataService.h"
#include "sdk/data/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/json/Json.h"
#include "sdk/util/ThreadUtility.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Data {

using namespace std::chrono_literals;

/// A provider whose disk the test holds: writes end when it says so, and as it says.
class HeldProvider : public PlayerPrefsDataProvider {
public:
    /// If null, writes end at once.
    static inline std::vector<TaskSource<DataOperationResult>>* held = nullptr;
    static inline bool fails = false;
    static inline bool isAway = false;  ///< for example because the player has no account there
    bool IsAvailable() const override { return !isAway; }

protected:
    void SetString(const std::string& key, const std::string& value) override {
        if (!fails) PlayerPrefsDataProvider::SetString(key, value);
    }
    void DeleteKey(const std::string& key) override {
        if (!fails) PlayerPrefsDataProvider::DeleteKey(key);
    }
    Task<DataOperationResult> Persist() override {
        if (held) return held->emplace_back().Task();
        if (!fails) return PlayerPrefsDataProvider::Persist();
        return FinishedTask(DataOperationResult::Failure(DataErrorCodes::CannotSaveData, "disk full"));
    }
};

/// The SDK with its save data. Starting it again keeps the storage.
class DataTest : public ::testing::Test {
protected:
    DataTest() { Start(); }
    ~DataTest() override {
        Core::Reset();
        HeldProvider::held = nullptr;
        HeldProvider::fails = HeldProvider::isAway = false;
    }

    /// Starts the SDK with the configuration in `node`.
    void Start() {
        Core::Reset();
        Utility::ThreadUtility::SetMainThreadId();
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        RegisterDataTypes(types);
        types.InAssembly("Test");
        types.Add<HeldProvider, IDataProvider>("HeldProvider");
        Resources::Current().Provide(
            "Core/config", "{\"data\":" + Veltrane::Serialization::Json::SerializeToString(node) + "}");
        Core::Initialize();
        EXPECT_TRUE(Core::IsInitialized()) << ::testing::PrintToString(log.Texts(LogLevel::Error));
        data = Core::Data;
    }

    /// A second container, "Cloud", after "Local".
    Configuration::DataContainerConfiguration& AddContainer() {
        auto container = std::make_shared<Configuration::DataContainerConfiguration>(*node.dataContainers[0]);
        container->key = "Cloud";
        container->uniqueDataIdentifier = "1";
        node.dataContainers.push_back(container);
        return *container;
    }

    std::shared_ptr<SmartProperty<int32_t>> Number(const std::string& key,
                                                   const std::string& container = "Local") {
        return data->GetProperty<int32_t>(key, 0, ContainerKey(container));
    }
    DataOperationResult SaveNow(const std::string& container = "Local") {
        auto saved = DataOperationResult::Failure("no answer");
        data->SaveImmediately(container, [&](auto&, const DataOperationResult& result) { saved = result; });
        return saved;
    }
    void FinishThreads() {
        MainThread::Current().WaitForBackground();
        app.Advance(0s);
    }
    Storage& Store() { return Storage::Current(); }

    TestApp app;
    LogCapture log;
    Configuration::DataConfigNode node;
    IDataService* data = nullptr;
};

}  // namespace Veltrane::Data
