#include "sdk/crosspromo/AdQueue.h"
#include "tests/sdk/crosspromo/CrossPromoTest.h"

namespace Veltrane::CrossPromo {
namespace {

/// Without an assets service nothing arrives but what the test brings.
class AdQueueTest : public testing::Test {
protected:
    AdQueueTest() {
        Resources::Current().Provide("Core/config",
                                     R"({"servicesFacade":{"initializeCoreAutomatically":false}})");
    }
    ~AdQueueTest() override { Core::Reset(); }

    AssetPtr Add(const std::string& name) {
        auto ad = std::make_shared<AdData>();
        ad->name = name;
        auto video = std::make_shared<Asset>();
        video->RemoteUri = name;
        ad->contents = {Content(nullptr, video)};
        queue.Add(ad);
        return video;
    }
    std::string Next() {
        auto ad = queue.GetNextReadyQueueElement(false, true);
        return ad ? ad->name : "none";
    }
    bool IsAsked(const char* name) { return service.AssetsDownloadManager().IsQueued(name); }

    TestApp app;
    LogCapture log;
    CrossPromoService service;
    AdQueue queue{service, "default"};
};

TEST_F(AdQueueTest, GivesWhatIsReadyAndComesBackToWhatWasNot) {
    auto first = Add("first");
    Add("second");
    EXPECT_EQ(Next(), "none");
    Add("third")->LocalUri = "there";
    EXPECT_EQ(Next(), "third");
    EXPECT_TRUE(IsAsked("first") && IsAsked("second"));
    first->LocalUri = "there";
    EXPECT_EQ(Next(), "first");
    EXPECT_EQ(Next(), "third");
    queue.Advance();
    EXPECT_EQ(Next(), "first");
}

TEST_F(AdQueueTest, AsksForFilesOfThatManyAdvertisements) {
    for (auto name : {"a", "b", "c"}) Add(name);
    queue.StartDownloadingAssets(2);
    EXPECT_TRUE(IsAsked("a") && IsAsked("b"));
    EXPECT_FALSE(IsAsked("c"));
    queue.StartDownloadingAssets(9);
    EXPECT_TRUE(IsAsked("c"));
}

}  // namespace
}  // namespace Veltrane::CrossPromo
