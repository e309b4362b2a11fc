#include "sdk/tester/RegisterTypes.h"
#include "sdk/tester/ads/TesterGUIAdUnitTester.h"
#include "sdk/tester/ads/VendorFoldouts.h"
#include "tests/sdk/ads/ScriptedProvider.h"
#include "tests/support/FilledSection.h"

namespace Veltrane::Advertisements {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class AdPagesTest : public AdsTest {
protected:
    AdPagesTest() {
        TesterGUI::RegisterTesterTypes(TypeRegistry::Instance());
        Start(R"({ "AdvertisementsConfigNode": { "adUnitConfigs": [
            { "adUnitResultType": "ITestAdResult", "autoPrepare": false, "autoPrepareOnFinished": false,
              "selectorType": "Veltrane.Advertisements.Selectors.FirstReadySelector`1" } ] } })");
        provider = std::dynamic_pointer_cast<ScriptedProvider>(
            ads->GetAdUnitController<ITestAdResult>()->Providers().at(0));
        provider->preparing = [this] { provider->Tell(AdState::Ready); };
    }
    std::shared_ptr<ScriptedProvider> provider;
};

TEST_F(AdPagesTest, DrivesAUnitAndLogsWhatItTells) {
    AdvertisementsFoldout page;
    FilledSection section(page);
    auto& unit = section.Find<TesterGUI::Foldout>("ITestAdResult");
    section.Press("Prepare()", &unit);
    EXPECT_EQ(provider->preparations, 1);
    EXPECT_THAT(section.Texts(), Not(Contains("← Ready event"))) << "closed, it hears nothing";

    unit.SetOpen(true);
    section.Press("Show()", &unit);
    provider->Tell(AdState::Showing);
    provider->result->WasSuccess = true;
    provider->Tell(AdState::Finished);
    auto texts = section.Texts();
    EXPECT_THAT(texts, Contains("→ Called: Show(OnShowResult,\"default\");"));
    EXPECT_THAT(texts, Contains("← Showing event"));
    EXPECT_THAT(texts, Contains(HasSubstr("Finished Success:True Clicked:False")));
    EXPECT_THAT(texts, Contains(HasSubstr("ShowResult Callback for ITestAdResult Result: ")));
}

/// An answer may come when the overlay is long hidden.
TEST_F(AdPagesTest, AnswersMayComeTooLate) {
    AdvertisementsFoldout page;
    {
        FilledSection section(page);
        auto& unit = section.Find<TesterGUI::Foldout>("ITestAdResult");
        unit.SetOpen(true);
        section.Press("Show()", &unit);
        section.factory->Destroy();
    }
    provider->Tell(AdState::Showing);
    provider->Tell(AdState::Finished);
    EXPECT_EQ(provider->State(), AdState::Finished);
}

TEST_F(AdPagesTest, TellsWhenAServiceIsMissing) {
    TesterGUI::FirebaseFoldout page;
    FilledSection section(page);
    section.Press("Test Event");
    EXPECT_THAT(section.Texts(), Contains(HasSubstr("return exists ? False")));
    section.Press("Fetch Remote Config");
    EXPECT_TRUE(log.Has(LogLevel::Info, "No FirebaseRemoteConfig"));
}

}  // namespace
}  // namespace Veltrane::Advertisements
