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
#include "sdk/services/RegisterTypes.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Data {

using namespace std::chrono_literals;

/// The SDK with its save data. A restart keeps the storage.
class DataTest : public ::testing::Test {
protected:
    DataTest() { Start("{}"); }
    ~DataTest() override { Core::Reset(); }

    void Start(const std::string& config) {
        Core::Reset();
        RegisterCoreTypes(TypeRegistry::Instance());
        RegisterDataTypes(TypeRegistry::Instance());
        Resources::Current().Provide("Core/config", config);
        Core::Initialize();
        EXPECT_TRUE(Core::IsInitialized()) << ::testing::PrintToString(log.Texts(LogLevel::Error));
        data = Core::Data;
    }

    TestApp app;
    LogCapture log;
    IDataService* data = nullptr;
};

}  // namespace Veltrane::Data
