#include "sdk/assets/AssetsService.h"
#include "sdk/assets/RegisterTypes.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/crosspromo/RegisterTypes.h"
#include "sdk/json/Json.h"
#include "tests/sdk/services/ServicesTest.h"
#include "tests/support/HttpServer.h"

namespace Veltrane::CrossPromo {
namespace {

class CampaignConsentTest : public ServicesTest {
protected:
    CampaignConsentTest()
        : ServicesTest({&TypeOf<Assets::IAssetsService>(), &TypeOf<Assets::AssetsService>(),
                        &TypeOf<CrossPromoService>()}) {
        Assets::RegisterAssetsTypes(TypeRegistry::Instance());
        RegisterCrossPromoTypes(TypeRegistry::Instance());
    }
    /// What the server was asked since the last look: "queue identifier".
    std::vector<std::string> TakeQueries() {
        for (int i = 0; i < 3; ++i) {
            MainThread::Current().WaitForBackground();
            app.Advance(0s);
        }
        std::vector<std::string> queries;
        auto calls = server.Calls();
        for (; seen < calls.size(); ++seen) {
            auto query = Serialization::Json::GetPropertyTreeFromJson(calls[seen].body);
            auto text = [&](const char* key) { return query->GetProperty(key)->Value().value_or(""); };
            queries.push_back(text("queueName") + " " + text("gaid"));
        }
        return queries;
    }

    HttpServer server{[](const HttpCall&) { return HttpReply{.status = 204}; }};
    size_t seen = 0;
};

TEST_F(CampaignConsentTest, SendsTheIdentifierOnlyWhileTheUserAllowsIt) {
    Start(std::string(Asking) +
          R"(,"CrossPromoWaterfallSourceConfigNode":{"useProductionServer":false,"customServerUrl":")" +
          server.Url("") + "\"}");
    ASSERT_TRUE(Core::IsInitialized()) << testing::PrintToString(log.Texts(LogLevel::Error));
    const std::string none = CrossPromoService::NoAdvertisingId;
    EXPECT_THAT(TakeQueries(), ElementsAre("offline " + none));
    AnswerConsent("");
    AnswerIdentifier(false);
    AnswerIdentifier(false);  // asked for once more, to be sent
    EXPECT_THAT(TakeQueries(), ElementsAre("default id"));
    EXPECT_EQ(CrossPromoService::Current().CachedAdvertisingId(), "id");

    auto consents = Core::GetService<Privacy::IConsentService>();
    consents->AskForConsentAsync(Privacy::ConsentType::AdvertisingIdentifier).Detach();
    AnswerIdentifier(true);
    EXPECT_THAT(TakeQueries(), ElementsAre("default " + none));
    EXPECT_EQ(CrossPromoService::Current().CachedAdvertisingId(), none);
}

}  // namespace
}  // namespace Veltrane::CrossPromo
