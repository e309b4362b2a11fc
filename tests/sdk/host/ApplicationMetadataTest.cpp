#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "sdk/core/Core.h"
#include "sdk/host/ApplicationMetadataFoldout.h"
#include "sdk/host/ApplicationMetadataService.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/host/SystemLocaleProvider.h"
#include "tests/support/FilledSection.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace Veltrane::Metadata;
using testing::ElementsAre;

namespace {

constexpr const char* Settings = R"({ "core_applicationMetadata": {
    "privacyPolicyUrl": "https://a/privacy", "termsOfServiceUrl": "https://a/terms",
    "localizedUrls": [ { "privacyPolicyUrl": "https://none" },
                       { "isoLanguageCode": "DE", "privacyPolicyUrl": "https://a/de", "termsOfServiceUrl": "" } ] } })";

class ApplicationMetadataTest : public testing::Test {
protected:
    ApplicationMetadataTest() {
        RegisterCoreTypes(TypeRegistry::Instance());
        Device::Current().program.packageId = "com.veltrane.test";
    }
    ~ApplicationMetadataTest() override { Core::Reset(); }

    IApplicationMetadataService& Start(const char* config) {
        Resources::Current().Provide("Core/config", config);
        Core::Reset({&TypeOf<ApplicationMetadataService>()});
        return *Core::GetService<IApplicationMetadataService>();
    }

    TestApp app;
    LogCapture log;
};

TEST_F(ApplicationMetadataTest, ChoosesAddressesByTheDevicesLanguage) {
    auto& metadata = Start(Settings);
    auto& language = Device::Current().facts.language;
    EXPECT_EQ(metadata.GetPrivacyPolicyUrl(), "https://a/privacy");
    EXPECT_EQ(metadata.GetTermsOfServiceUrl(), "https://a/terms");
    language = "de";
    EXPECT_EQ(metadata.GetPrivacyPolicyUrl(), "https://a/de");
    EXPECT_EQ(metadata.GetTermsOfServiceUrl(), "") << "an entry counts even with an empty address";
    language = "";
    EXPECT_EQ(metadata.GetPrivacyPolicyUrl(), "https://a/privacy")
        << "an entry without a language never counts";
}

TEST_F(ApplicationMetadataTest, AsksForTheMobileLayout) {
    EXPECT_EQ(Start(Settings).GetPrivacyPolicyUrl(true), "https://a/privacy?layout=mobile");
    EXPECT_EQ(Start("{}").GetTermsOfServiceUrl(true), "?layout=mobile");
}

TEST_F(ApplicationMetadataTest, ShowsTestersWhichApplicationItIs) {
    TesterGUI::ApplicationMetadataFoldout foldout;
    Start(Settings);
    EXPECT_THAT(FilledSection(foldout).Texts(), ElementsAre("App identifier = com.veltrane.test",
                                                            "StoreApplicationIdentifier = com.veltrane.test",
                                                            "AppStore Id (meta) = no value"));

    Resources::Current().Provide("Core/config",
                                 R"({"servicesFacade":{"initializeCoreAutomatically":false}})");
    Core::Reset();
    EXPECT_THAT(FilledSection(foldout).Texts(),
                ElementsAre("App identifier = com.veltrane.test",
                            "StoreApplicationIdentifier: No metadata service or value not set"));
}

TEST_F(ApplicationMetadataTest, KnowsTheDevicesLocale) {
    auto& facts = Device::Current().facts;
    facts.language = "pt", facts.region = "BR";
    EXPECT_EQ(SystemLocaleProvider::CultureInfo(), "pt-BR");
    EXPECT_EQ(SystemLocaleProvider::RegionInfo(), "BR");
    facts.region = "";
    EXPECT_EQ(SystemLocaleProvider::CultureInfo(), "pt");
}

}  // namespace
