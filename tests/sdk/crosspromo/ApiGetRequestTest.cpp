#include "sdk/crosspromo/waterfall/ApiGetRequest.h"
#include "tests/sdk/crosspromo/CrossPromoTest.h"

namespace Veltrane::CrossPromo::WaterfallSource {
namespace {

TEST(ApiGetRequestTest, FillsARoute) {
    EXPECT_EQ(Route("a/{id}/{}{b c}/{id}", {{"{id}", "7"}}).Build(), "a/7/{}{b c}/7");
    EXPECT_THROW(Route("a/{id}", {{"id", "7"}}).Build(), std::out_of_range);
}

TEST(ApiGetRequestTest, ReadsWhatTheServerAnswers) {
    TestApp app;
    LogCapture log;
    HttpServer server([](const HttpCall& call) {
        return call.target == "/good" ? HttpReply{.body = "[1,2]"} : HttpReply{.status = 404};
    });
    using Request = JsonApiGetRequest<std::vector<int32_t>>;
    using Headers = OrderedMap<std::string, std::string>;
    auto ask = [&](const char* route) {
        auto answer = std::make_shared<Request>(server.Url(""), Route(route), Headers())->SendAsync();
        MainThread::Current().WaitForBackground();
        app.Advance(0s);
        return answer.Result();
    };
    EXPECT_THAT(ask("good"), ElementsAre(1, 2));
    EXPECT_EQ(server.Calls().back().headers["accept"], "application/json");
    EXPECT_THAT(ask("bad"), testing::IsEmpty());
    EXPECT_THAT(log.Texts(LogLevel::Error), ElementsAre(HasSubstr("404")));
    Core::Reset();  // who asks for a service starts the SDK
}

}  // namespace
}  // namespace Veltrane::CrossPromo::WaterfallSource
