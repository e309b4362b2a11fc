#include "tests/sdk/crosspromo/CrossPromoTest.h"

namespace Veltrane::CrossPromo {
namespace {

/// Answers as the test says, without a network. The last answer stands for all that follow.
class ScriptedWeb : public Web {
public:
    explicit ScriptedWeb(std::vector<WebAnswer> answers) : answers(std::move(answers)) {}
    ~ScriptedWeb() override { MainThread::Current().WaitForBackground(); }
    WebAnswer SendNow(const WebRequest& request, const CancellationToken&) override {
        std::lock_guard hold(mutex);
        urls.push_back(request.url);
        return answers[std::min(urls.size(), answers.size()) - 1];
    }
    size_t Count() {
        std::lock_guard hold(mutex);
        return urls.size();
    }

private:
    std::mutex mutex;
    std::vector<WebAnswer> answers;
    std::vector<std::string> urls;
};

WebAnswer Status(int status, const std::string& text = "") {
    WebAnswer answer;
    answer.status = status;
    auto bytes = std::as_bytes(std::span(text));
    answer.body.assign(bytes.begin(), bytes.end());
    return answer;
}

WebAnswer NoConnection() {
    WebAnswer answer;
    answer.problem = WebProblem::NoConnection;
    return answer;
}

class NetworkHandlerTest : public testing::Test {
protected:
    NetworkHandlerTest() {  // who asks for a service would start the SDK
        Resources::Current().Provide("Core/config",
                                     R"({"servicesFacade":{"initializeCoreAutomatically":false}})");
    }
    ~NetworkHandlerTest() override {
        Core::Reset();
        NetworkHandler::OfflineUntil = 0;
    }
    /// Lets the time pass in steps of half a second, and runs the background jobs of each step.
    void Pass(int seconds) {
        for (int i = 0; i < seconds * 2; ++i) {
            app.Time().Advance(500ms);
            for (int round = 0; round < 3; ++round) {
                MainThread::Current().WaitForBackground();
                app.Advance(0s);
            }
        }
    }
    Task<NullableString> Post(bool returnEarly = false) {
        return NetworkHandler::Create()->SendJsonPostAsync("https://host/old?a=1", "/new", std::string("x"),
                                                           "[T]", returnEarly);
    }
    TestApp app;
    LogCapture log;
};

TEST_F(NetworkHandlerTest, PutsTheRouteInPlaceOfThePath) {
    EXPECT_EQ(NetworkHandler::WithPath("https://host:1/x/y?z=/", "/r"), "https://host:1/r?z=/");
    EXPECT_EQ(NetworkHandler::WithPath("http://host", "/r"), "http://host/r");
}

TEST_F(NetworkHandlerTest, TriesAgainAfterAServerErrorAndNotAfterARefusal) {
    ScriptedWeb web({Status(503), Status(200, "yes"), Status(404), Status(204)});
    auto answer = Post();
    Pass(1);
    EXPECT_EQ(answer.Result(), "yes");
    for (int i = 0; i < 2; ++i) {
        answer = Post();
        Pass(1);
        EXPECT_EQ(answer.Result(), std::nullopt);
    }
    EXPECT_EQ(web.Count(), 4u);
}

TEST_F(NetworkHandlerTest, TriesInRowsWithPausesUntilThereIsAConnection) {
    ScriptedWeb web({NoConnection()});
    auto early = Post(true);
    Pass(1);
    EXPECT_TRUE(early.IsDone() && !early.Result());
    EXPECT_TRUE(NetworkHandler::Offline());
    Pass(70);
    EXPECT_FALSE(NetworkHandler::Offline()) << "for ever, when nobody asks again";
    auto answer = Post();
    Pass(60);
    EXPECT_EQ(web.Count(), 1u + 6u);
    Pass(3);
    EXPECT_GT(web.Count(), 7u);
    EXPECT_FALSE(answer.IsDone());
}

TEST_F(NetworkHandlerTest, AnAnswerThatIsTooLongIsOneAllTheSame) {
    auto tooLarge = NoConnection();
    tooLarge.problem = WebProblem::TooLarge;
    ScriptedWeb web({NoConnection(), tooLarge});
    auto answer = Post();
    Pass(2);
    EXPECT_TRUE(answer.IsDone() && !answer.Result());
    EXPECT_FALSE(NetworkHandler::Offline());
}

TEST_F(NetworkHandlerTest, GivesAServerHalfAnHourToRecover) {
    ScriptedWeb web({Status(500)});
    auto answer = NetworkHandler::Create()->SendGetAsync("http://host/", "[T]");
    Pass(2100);
    EXPECT_EQ(web.Count(), 12u);
    ASSERT_TRUE(answer.IsDone());
    EXPECT_FALSE(answer.Result());
}

}  // namespace
}  // namespace Veltrane::CrossPromo
