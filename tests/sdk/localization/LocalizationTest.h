#pragma once

#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/fonts/Font.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/data/RegisterTypes.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/RegisterTypes.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Localization {

/// The SDK with a few languages. Fonts are the test font: each letter half as wide as the size, a line 1.2
/// times.
class LocalizationTest : public testing::Test {
protected:
    LocalizationTest() {
        Core::Reset();
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        Events::RegisterEventTypes(types);
        Data::RegisterDataTypes(types);
        RegisterLocalizationTypes(types);
        Resources::Current().Provide("Localization/bidi", Files::ReadText("assets/Localization/bidi.json"));
    }
    ~LocalizationTest() override { Core::Reset(); }

    static constexpr const char* Texts = R"(
        "fontsConfiguration": [{ "fontName": "Test", "lineHeightOffset": 0 }],
        "languages": [{ "name": "English" }, { "name": "German" }, { "name": "Hebrew", "rightToLeft": true },
                      { "name": "Klingon", "isSupported": false }],
        "languageTranslationsCollection": {
            "english": { "play": "Play", "won": "Place {0} of {1}", "broken": "{0} } {", "menu": { "quit": "Quit" } },
            "german": { "play": "Spielen", "won": "Platz {0} von {1}" },
            "hebrew": { "play": "אב" } })";

    void Provide(const std::string& settings) {
        Resources::Current().Provide("Core/config",
                                     R"({ "servicesFacade": { "initializeCoreAutomatically": false },
                                "localization": {)" +
                                         settings + "} }");
    }
    /// Starts the SDK with these settings of the localization.
    void Start(const std::string& settings = Texts) {
        Provide(settings);
        Core::Initialize();
        ASSERT_TRUE(Core::IsInitialized()) << testing::PrintToString(log.Texts(LogLevel::Error));
        service = Core::Localization;
    }
    std::string Active() const { return service->ActiveLanguage() ? service->ActiveLanguage()->Name() : ""; }

    TestApp app;
    LogCapture log;
    ILocalizationService* service = nullptr;
};

}  // namespace Veltrane::Localization
