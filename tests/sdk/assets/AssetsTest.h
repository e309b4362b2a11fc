#pragma once

#include <gmock/gmock.h>
#include <optional>

#include "platform/bundles/Bundle.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/pictures/Picture.h"
#include "sdk/assets/AssetsRequestStatusCode.h"
#include "sdk/assets/AssetsUtility.h"
#include "sdk/assets/IAssetsService.h"
#include "sdk/assets/RegisterTypes.h"
#include "sdk/core/Core.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/util/ThreadUtility.h"
#include "tests/support/BundleFile.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Assets {

using testing::ElementsAre;
using testing::IsEmpty;
using Status = AssetsRequestStatusCode;

/// The SDK with the assets service beside a web server of the test's own. Files stay over a restart.
class AssetsTest : public testing::Test {
protected:
    AssetsTest() {
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        RegisterAssetsTypes(types);
    }
    ~AssetsTest() override { Stop(); }

    /// Starts the SDK. `resources` are the configured resources as JSON. A silent server is given up after
    /// 600 ms.
    void Start(const std::string& resources = "") {
        Stop();
        app.emplace(folder);
        Utility::ThreadUtility::Reset();
        Utility::ThreadUtility::SetMainThreadId();
        Resources::Current().Provide("Core/config",
                                     R"({ "servicesFacade": { "initializeCoreAutomatically": false },
            "CoreAssets": { "timeout": 600, "serverConfig": { "url": ")" +
                                         server.Url() + R"(/" }, "resources": [)" + resources + "] } }");
        Core::Initialize();
        ASSERT_TRUE(Core::IsInitialized()) << testing::PrintToString(log.Texts(LogLevel::Error));
        service = Core::Assets;
    }
    void Stop() {
        service = nullptr;
        Core::Reset();
        app.reset();
    }
    /// Waits until all downloads and background jobs have ended.
    void Settle() {
        for (int i = 0; i < 3; ++i) {
            MainThread::Current().WaitForBackground();
            app->Advance(std::chrono::milliseconds(20));
        }
    }

    std::filesystem::path PathTo(const std::string& path) const { return folder / "persistent" / path; }
    std::set<std::string> FilesBelow(const std::string& path) const {
        std::set<std::string> files;
        std::error_code isMissing;
        for (auto& entry : std::filesystem::recursive_directory_iterator(PathTo(path), isMissing)) {
            files.insert(entry.path().lexically_relative(PathTo(path)));
        }
        return files;
    }
    static std::string Png(int width) {
        auto file = Picture(width, 1).EncodePng();
        return {reinterpret_cast<const char*>(file.data()), file.size()};
    }
    static HttpReply PngReply(int width) {
        return {.body = Png(width), .headers = {{"Content-Type", "image/png"}}};
    }
    static int WidthOf(const std::shared_ptr<ITextureRequest>& request) {
        return request->LoadedTexture() ? request->LoadedTexture()->Width() : 0;
    }
    bool Logged(std::string_view part) const {
        for (auto& entry : log.Entries()) {
            if (entry.text.find(part) != std::string::npos) return true;
        }
        return false;
    }

    TestFolder folder;
    LogCapture log;
    GivenReply reply;
    HttpServer server{[this](const HttpCall&) { return reply.Get(); }};
    std::optional<TestApp> app;
    IAssetsService* service = nullptr;
};

}  // namespace Veltrane::Assets
