#include <future>
#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "sdk/util/JsonPayload.h"
#include "sdk/util/ThreadUtility.h"
#include "sdk/web/UrlEncodedPayload.h"
#include "sdk/web/WebRequest.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Web {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class WebRequestTest : public testing::Test {
protected:
    using Request = std::shared_ptr<WebRequest>;

    Request Make(const std::string& target = "/", std::shared_ptr<const IWebRequestPayload> payload = {}) {
        auto request = std::make_shared<WebRequest>(server.Url(target), std::move(payload));
        request->Succeeded.Add([this] { events.push_back("succeeded"); });
        request->Failed.Add([this] { events.push_back("failed"); });
        request->Executed.Add([this] { events.push_back("executed"); });
        return request;
    }
    /// Sends the request and waits for its last event.
    void Send(const Request& request) {
        request->Send([this] { events.push_back("callback"); });
        MainThread::Current().WaitForBackground();
    }
    HttpCall LastCall() const { return server.Calls().back(); }

    TestApp app;
    LogCapture log;
    GivenReply reply;
    HttpServer server{[this](const HttpCall&) { return reply.Get(); }};
    std::vector<std::string> events;
};

TEST_F(WebRequestTest, SendsParametersInTheAddress) {
    auto payload = UrlEncodedPayload::CreateFromDictionary({{"a", "1"}, {"b", "x y"}, {"c", "ä/&~"}});
    EXPECT_EQ(payload.Payload(), "?a=1&b=x%20y&c=%C3%A4%2F%26~");
    EXPECT_EQ(UrlEncodedPayload::CreateFromDictionary({}).Payload(), "");

    reply = {.body = "ja", .headers = {{"Content-Type", "text/plain"}}};
    auto request = Make("/find", std::make_shared<UrlEncodedPayload>(payload));
    EXPECT_FALSE(request->HasResponse());
    EXPECT_FALSE(request->GetResponseHeader("Content-Type"));
    Send(request);
    EXPECT_THAT(events, ElementsAre("succeeded", "executed", "callback"));
    EXPECT_EQ(LastCall().method, "GET");
    EXPECT_EQ(LastCall().target, "/find?a=1&b=x%20y&c=%C3%A4%2F%26~");
    EXPECT_FALSE(LastCall().headers.contains("authorization"));
    EXPECT_EQ(request->Response()->Text, "ja");
    EXPECT_EQ(request->Response()->code, 200);
    EXPECT_TRUE(request->Response()->success);
    EXPECT_EQ(request->GetResponseHeader("content-type"), "text/plain");
    request->Send();
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(server.Calls().size(), 1u);
}

TEST_F(WebRequestTest, SendsAnObjectAsItsBody) {
    std::vector<int32_t> numbers = {1, 2};
    auto payload = Serialization::JsonPayload::CreatePostFromObject(numbers);
    auto request = Make("/save", std::make_shared<Serialization::JsonPayload>(payload));
    request->Authorization = "Bearer abc";
    Send(request);
    EXPECT_EQ(LastCall().method, "POST");
    EXPECT_EQ(LastCall().target, "/save");
    EXPECT_EQ(LastCall().body, payload.Payload());
    EXPECT_EQ(LastCall().headers["content-type"], "application/json");
    EXPECT_EQ(LastCall().headers["authorization"], "Bearer abc");
}

TEST_F(WebRequestTest, SetsEachHeaderInItsForm) {
    struct Case {
        std::string name, value, sentAs, sent;
    };
    for (auto& [name, value, sentAs, sent] :
         {Case{"X-Own", "1", "x-own", "1"}, Case{"user-agent", "Game", "user-agent", "Game"},
          Case{"Keep-Alive", "False", "connection", "close"}, Case{"Range", "bytes=2-", "range", "bytes=2-"},
          Case{"Content-Type", "text/plain", "content-type", "text/plain"},
          Case{"If-Modified-Since", "2024-05-01T17:30:00Z", "if-modified-since",
               "Wed, 01 May 2024 17:30:00 GMT"}}) {
        auto request = Make();
        request->SetRequestHeader(name, "replaced");
        request->SetRequestHeader(name, value);
        Send(request);
        EXPECT_EQ(LastCall().headers[sentAs], sent) << name;
    }
}

TEST_F(WebRequestTest, RefusesHeadersThatCantBeSent) {
    struct Case {
        std::string name, value;
    };
    for (auto& [name, value] :
         {Case{"X-Own", "1\r\nHost: evil"}, Case{"X-Own: 1\nHost", "evil"}, Case{"Date", "soon"},
          Case{"Content-Length", "long"}, Case{"Keep-Alive", "maybe"}}) {
        auto request = Make();
        request->SetRequestHeader(name, value);
        EXPECT_ANY_THROW(Send(request)) << name;
    }
    auto request = Make();
    request->Authorization = "a\r\nb: c";
    EXPECT_THROW(Send(request), ArgumentError);
    EXPECT_TRUE(events.empty());
    EXPECT_TRUE(server.Calls().empty());
}

TEST_F(WebRequestTest, TellsWhatWentWrong) {
    using Sending = HttpReply::Sending;
    struct Case {
        HttpReply reply;
        int32_t code;
        NullableString text;
        std::string message;
    };
    std::string body(1000, 'x');
    for (auto& [answer, code, text, message] :
         {Case{{.status = 404, .body = "no page"}, 404, "no page", "(404)"},
          Case{{.status = 503}, 503, "", "(503)"}, Case{{.sending = Sending::Silent}, 0, {}, ""},
          Case{{.body = body, .sending = Sending::Stalled}, 200, {}, ""},
          Case{{.body = body, .sending = Sending::Broken}, 200, {}, ""},
          Case{{.body = "HTTP/1.1 200 OK\r\nX: ", .sending = Sending::Raw}, 200, {}, ""}}) {
        events.clear();
        reply = answer;
        auto request = Make();
        request->Timeout = 400;  // milliseconds; enough for the headers on a busy machine
        Send(request);
        EXPECT_THAT(events, ElementsAre("failed", "executed", "callback"));
        EXPECT_FALSE(request->Response()->success);
        EXPECT_EQ(request->Response()->code, code);
        EXPECT_EQ(request->Response()->Text, text);
        EXPECT_FALSE(request->Response()->message.empty());
        EXPECT_THAT(request->Response()->message, HasSubstr(message));
    }
}

TEST_F(WebRequestTest, EndsWhenAborted) {
    reply = {.sending = HttpReply::Sending::Silent};
    auto request = Make();
    request->Send();
    request->Abort();
    MainThread::Current().WaitForBackground();
    EXPECT_THAT(events, ElementsAre("failed", "executed"));
    EXPECT_EQ(request->Response()->code, 0);
}

TEST_F(WebRequestTest, CantBeAbortedBeforeItIsSent) {
    auto request = Make();
    request->Abort();
    Send(request);
    EXPECT_THAT(events, ElementsAre("succeeded", "executed", "callback"));
}

TEST_F(WebRequestTest, TellsTheMainThreadInOrder) {
    Utility::ThreadUtility::Reset();
    auto request = Make();
    request->DispatchEventsInMainThread = true;
    Send(request);
    EXPECT_TRUE(events.empty());
    Utility::ThreadUtility::InvokeAwaitingCallbacks();
    EXPECT_THAT(events, ElementsAre("succeeded", "executed", "callback"));
}

TEST_F(WebRequestTest, GoesOnWhenAHandlerThrows) {
    auto request = Make();
    request->Succeeded.Add([] { throw std::runtime_error("oops"); });
    Send(request);
    EXPECT_THAT(events, ElementsAre("succeeded", "executed", "callback"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(WebRequestTest, NeedsNobodyToHoldIt) {
    Make()->Send([this] { events.push_back("callback"); });
    MainThread::Current().WaitForBackground();
    EXPECT_THAT(events, ElementsAre("succeeded", "executed", "callback"));
}

}  // namespace
}  // namespace Veltrane::Web
