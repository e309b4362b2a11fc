#include <atomic>
#include <gmock/gmock.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <zlib.h>

#include "platform/web/Web.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TestFolder.h"

namespace platform {
namespace {

using Sending = HttpReply::Sending;
using testing::ElementsAre;

constexpr float FarTooLong = 30;  ///< seconds until a test that hangs is ended

Bytes ToBytes(std::string_view text) {
    auto bytes = std::as_bytes(std::span(text));
    return Bytes(bytes.begin(), bytes.end());
}

/// Compresses the text as a server does for the encoding "gzip" or "deflate".
std::string Pack(const std::string& text, bool isGzip) {
    z_stream stream{};
    deflateInit2(&stream, 9, Z_DEFLATED, isGzip ? 31 : 15, 8, Z_DEFAULT_STRATEGY);
    std::string packed(text.size() + 100, '\0');
    stream.next_in = (Bytef*)text.data();
    stream.avail_in = static_cast<uInt>(text.size());
    stream.next_out = (Bytef*)packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

HttpReply Answer(const HttpCall& call) {
    auto& target = call.target;
    if (target == "/hello") return {200, "hello", {{"X-Mood", "good"}}};
    if (target == "/missing") return {404, "no such page", {{"X-Mood", "bad"}}};
    if (target == "/broken") return {503, "come back later"};
    if (target == "/gzip") return {200, Pack("unpacked", true), {{"Content-Encoding", "gzip"}}};
    if (target == "/deflate") return {200, Pack("unpacked", false), {{"Content-Encoding", "deflate"}}};
    if (target == "/latin") return {200, "f\xFCr", {{"Content-Type", "text/plain; charset=ISO-8859-1"}}};
    if (target == "/utf-16") {
        return {
            200, std::string("f\0\xFC\0r", 5), {{"Content-Type", "text/plain; charset=\"UTF-16LE\"; a=b"}}};
    }
    if (target == "/moved") return {302, "moved", {{"Location", "/hello"}}};
    if (target == "/circle") return {302, "", {{"Location", "/circle"}}};
    if (target == "/to-file") return {302, "", {{"Location", "file:///etc/passwd"}}};
    if (target == "/silent") return {200, "", {}, Sending::Silent};
    if (target == "/stalled") return {200, std::string(1000, 'x'), {}, Sending::Stalled};
    if (target == "/trickling") return {200, std::string(100'000, 'x'), {}, Sending::Trickling};
    if (target == "/cut") return {200, std::string(1000, 'x'), {}, Sending::Broken};
    return {200, "echo"};
}

class WebTest : public testing::Test {
protected:
    WebAnswer Get(const std::string& target) {
        return web.SendNow({.url = server.Url(target), .timeLimit = FarTooLong});
    }

    HttpServer server{Answer};
    Web web;
};

TEST_F(WebTest, SendsMethodHeadersAndBody) {
    struct Case {
        std::string method, body;
    };
    for (auto& [method, body] : {Case{"GET", ""}, Case{"POST", std::string("a\0b", 3)}, Case{"POST", ""},
                                 Case{"PUT", "x"}, Case{"DELETE", ""}, Case{"PROPFIND", "y"}}) {
        auto answer = web.SendNow({.url = server.Url("/a b?c=\xC3\xBC&d=%20"),
                                   .method = method,
                                   .headers = {{"X-Key", "value: 1"}, {"X-Empty", ""}},
                                   .body = ToBytes(body),
                                   .timeLimit = FarTooLong});
        EXPECT_EQ(answer.BodyText(), "echo") << answer.reason;
        auto call = server.Calls().back();
        EXPECT_EQ(call.method, method);
        EXPECT_EQ(call.target, "/a%20b?c=%c3%bc&d=%20");
        EXPECT_EQ(call.body, body);
        EXPECT_EQ(call.headers["x-key"], "value: 1");
        EXPECT_TRUE(call.headers.contains("x-empty"));
        EXPECT_FALSE(call.headers.contains("content-type"));
    }
    EXPECT_EQ(server.ConnectionCount(), 1u);
}

TEST_F(WebTest, GivesWhatTheServerSaidWhateverTheStatus) {
    auto answer = Get("/missing");
    EXPECT_EQ(answer.problem, WebProblem::None);
    EXPECT_EQ(answer.status, 404);
    EXPECT_EQ(answer.BodyText(), "no such page");
    ASSERT_TRUE(answer.FindHeader("x-mood"));
    EXPECT_EQ(*answer.FindHeader("x-mood"), "bad");
    EXPECT_EQ(Get("/broken").status, 503);

    auto headersOnly = web.SendNow({.url = server.Url("/hello"), .method = "HEAD", .timeLimit = FarTooLong});
    EXPECT_EQ(headersOnly.status, 200);
    EXPECT_TRUE(headersOnly.body.empty());
}

TEST_F(WebTest, UnpacksBodies) {
    EXPECT_EQ(Get("/gzip").BodyText(), "unpacked");
    EXPECT_EQ(Get("/deflate").BodyText(), "unpacked");
    EXPECT_EQ(Get("/latin").BodyText(), "f\xC3\xBCr");
    EXPECT_EQ(Get("/utf-16").BodyText(), "f\xC3\xBC\uFFFD");  // the last letter is incomplete
}

TEST_F(WebTest, TellsCutAnswersFromWholeOnes) {
    const std::string ok = "HTTP/1.1 200 OK\r\n", gzip = ok + "Content-Encoding: gzip\r\n\r\n";
    auto packed = Pack("unpacked", true);
    struct Case {
        std::string sent;
        WebProblem problem;
        std::string body;
    };
    for (auto& [sent, problem, body] :
         {Case{ok, WebProblem::NoConnection, ""}, Case{ok + "X-Mood: go", WebProblem::NoConnection, ""},
          Case{ok + "\r\n", WebProblem::None, ""},
          Case{ok + "\r\nuntil the end", WebProblem::None, "until the end"},
          Case{ok + "Content-Length: 99999999999999999999\r\n\r\nabc", WebProblem::NoConnection, "abc"},
          Case{ok + "Content-Length: 6\r\nContent-Length: 3\r\n\r\nabcdef", WebProblem::NoConnection, "abc"},
          Case{"HTTP/1.1 206 Part\r\nContent-Range: bytes 0-2/6\r\n\r\nabc", WebProblem::NoConnection, "abc"},
          Case{ok + "X-Long: one\r\n Content-Encoding: br\r\n\r\nabc", WebProblem::None, "abc"},
          Case{gzip, WebProblem::NoConnection, ""},
          Case{gzip + packed.substr(0, 5), WebProblem::NoConnection, ""},
          Case{gzip + packed.substr(0, packed.size() - 1), WebProblem::NoConnection, "unpacked"},
          Case{gzip + packed, WebProblem::None, "unpacked"},
          Case{gzip + packed + packed, WebProblem::None, "unpackedunpacked"},
          Case{gzip + "plain after all", WebProblem::Other, ""},
          Case{ok + "Content-Encoding: br\r\n\r\nx", WebProblem::Other, ""}}) {
        HttpServer other([&sent](auto&) { return HttpReply{.body = sent, .sending = Sending::Raw}; });
        auto answer = web.SendNow({.url = other.Url(), .timeLimit = FarTooLong});
        EXPECT_EQ(answer.problem, problem) << sent << answer.reason;
        EXPECT_EQ(answer.BodyText(), body) << sent;

        TestFolder folder;
        Files::Write(folder / "file", "old");
        web.DownloadNow({.url = other.Url(), .timeLimit = FarTooLong}, folder / "file");
        EXPECT_EQ(Files::ReadText(folder / "file"), problem == WebProblem::None ? body : "old") << sent;
    }
}

TEST_F(WebTest, EndsAnswersThatGrowTooLarge) {
    TestFolder folder;
    auto packed = Pack(std::string(10'000'000, 'x'), true);
    HttpServer bomb([&](const HttpCall& call) {
        if (call.target == "/redirect")
            return HttpReply{302, std::string(20'000'000, 'x'), {{"Location", "/"}}};
        if (call.target == "/headers") {
            std::string lines = "HTTP/1.1 200 OK\r\n";
            for (int i = 0; i < 100'000; ++i) lines += "X-More: and more\r\n";
            return HttpReply{.body = lines, .sending = Sending::Raw};
        }
        return HttpReply{call.target == "/missing" ? 404 : 200, packed, {{"Content-Encoding", "gzip"}}};
    });
    WebRequest request{.url = bomb.Url(), .timeLimit = FarTooLong, .sizeLimit = 9'999'999};
    EXPECT_EQ(web.SendNow(request).problem, WebProblem::TooLarge);
    request.sizeLimit += 1;
    EXPECT_EQ(web.SendNow(request).problem, WebProblem::None);
    request.url = bomb.Url("/missing");  // the size limit holds for the file, not for an error page
    EXPECT_EQ(web.DownloadNow(request, folder / "file").problem, WebProblem::TooLarge);
    request.url = bomb.Url("/redirect");
    EXPECT_EQ(web.SendNow(request).problem, WebProblem::TooLarge);
    request.url = bomb.Url("/headers");
    EXPECT_NE(web.SendNow(request).problem, WebProblem::None);
}

TEST_F(WebTest, FollowsRedirectsWhenAllowed) {
    auto followed = Get("/moved");
    EXPECT_EQ(followed.status, 200);
    EXPECT_EQ(followed.BodyText(), "hello");
    EXPECT_FALSE(followed.FindHeader("Location"));

    auto stayed =
        web.SendNow({.url = server.Url("/moved"), .timeLimit = FarTooLong, .followRedirects = false});
    EXPECT_EQ(stayed.status, 302);
    EXPECT_EQ(stayed.BodyText(), "moved");

    EXPECT_EQ(Get("/circle").problem, WebProblem::Other);
}

TEST_F(WebTest, RefusesWhatIsNoWebAddress) {
    for (std::string url :
         {"", "hello", "file:///etc/passwd", "ftp://127.0.0.1/", "http://", "http://a\r\nb/"}) {
        EXPECT_EQ(web.SendNow({.url = url, .timeLimit = FarTooLong}).problem, WebProblem::BadAddress) << url;
    }
    auto answer = Get("/to-file");
    EXPECT_EQ(answer.problem, WebProblem::BadAddress);
    EXPECT_TRUE(answer.body.empty());
}

TEST_F(WebTest, RefusesHeadersThatWouldBecomeOthers) {
    std::vector<WebRequest> requests = {{.headers = {{"X-Key", "a\r\nX-Admin: yes"}}},
                                        {.headers = {{"X-Key: a\r\nX-Admin", "yes"}}},
                                        {.headers = {{"", "yes"}}},
                                        {.method = "GET /other HTTP/1.1\r\nX-Admin: yes\r\n\r\nGET"}};
    for (auto& request : requests) {
        request.url = server.Url();
        EXPECT_EQ(web.SendNow(request).problem, WebProblem::BadRequest);
    }
    EXPECT_TRUE(server.Calls().empty());
}

TEST_F(WebTest, TellsNoConnectionFromATimeOut) {
    int freePort;
    {
        freePort = HttpServer(Answer).Port();
    }
    auto unanswered = web.SendNow({.url = "http://127.0.0.1:" + std::to_string(freePort)});
    EXPECT_EQ(unanswered.problem, WebProblem::NoConnection);
    EXPECT_EQ(unanswered.status, 0);
    EXPECT_NE(unanswered.reason, "");
    EXPECT_EQ(Get("/cut").problem, WebProblem::NoConnection);

    auto late = web.SendNow({.url = server.Url("/silent"), .timeLimit = 0.05f});
    EXPECT_EQ(late.problem, WebProblem::TimedOut);
    auto stalled = web.SendNow({.url = server.Url("/stalled"), .timeLimit = FarTooLong, .stallLimit = 0.05f});
    EXPECT_EQ(stalled.problem, WebProblem::TimedOut);
    EXPECT_EQ(stalled.reason, "The connection has stalled.");
    WebRequest trickling{.url = server.Url("/trickling"), .timeLimit = FarTooLong, .stallLimit = 0.3f};
    EXPECT_EQ(web.SendNow(trickling).reason, "The connection has stalled.");
    WebRequest patient{.url = server.Url("/silent"), .timeLimit = FarTooLong, .answerLimit = 0.05f};
    EXPECT_EQ(web.SendNow(patient).reason, "No answer came in time.");
}

/// Cancels once the server has received the request. Only that can end the request before its time limit.
TEST(WebAbortTest, EndsAWaitingRequestFromAnotherThread) {
    CancellationSource cancel;
    std::atomic<int> reached = 0;
    HttpServer server([&](const HttpCall&) {
        ++reached;
        cancel.Cancel();
        return HttpReply{200, "", {}, Sending::Silent};
    });
    Web web;
    WebRequest request{.url = server.Url(), .timeLimit = FarTooLong};
    EXPECT_EQ(web.SendNow(request, cancel.Token()).problem, WebProblem::Aborted);
    EXPECT_EQ(web.SendNow(request, cancel.Token()).problem, WebProblem::Aborted);
    EXPECT_EQ(reached, 1);
}

TEST_F(WebTest, KeepsConcurrentRequestsApart) {
    constexpr int Threads = 8, RequestsOfEach = 200;
    std::atomic<int> wrong = 0;
    std::vector<std::jthread> threads;
    for (int i = 0; i < Threads; ++i) {
        threads.emplace_back([&, target = i % 2 ? "/hello" : "/moved"] {
            for (int n = 0; n < RequestsOfEach; ++n) wrong += Get(target).BodyText() != "hello";
        });
    }
    threads.clear();
    EXPECT_EQ(wrong, 0);
}

class WebSendTest : public WebTest {
protected:
    ManualTime time;
    MainThread mainThread{time};
};

TEST_F(WebSendTest, AnswersOnTheMainThread) {
    auto task = web.Send({.url = server.Url("/hello"), .timeLimit = FarTooLong});
    bool wasHere = false;
    task.WhenDone([&] { wasHere = mainThread.IsHere(); });
    mainThread.WaitForBackground();
    EXPECT_FALSE(task.IsDone());
    mainThread.Run();
    EXPECT_TRUE(wasHere);
    EXPECT_EQ(task.Result().BodyText(), "hello");
}

TEST_F(WebSendTest, AbortsWhatStillRunsAtItsEnd) {
    auto other = std::make_unique<Web>();
    auto task = other->Send({.url = server.Url("/silent"), .timeLimit = FarTooLong});
    other.reset();
    mainThread.WaitForBackground();
    mainThread.Run();
    EXPECT_EQ(task.Result().problem, WebProblem::Aborted);
}

class WebDownloadTest : public WebTest {
protected:
    WebAnswer Download(const std::string& target, float stallLimit = 0) {
        return web.DownloadNow({.url = server.Url(target), .timeLimit = FarTooLong, .stallLimit = stallLimit},
                               path, [this](float share) { progress.push_back(share); });
    }

    TestFolder folder;
    std::filesystem::path path = folder / "file";
    std::vector<float> progress;
};

TEST_F(WebDownloadTest, WritesTheFile) {
    auto answer = Download("/hello");
    EXPECT_EQ(answer.problem, WebProblem::None);
    EXPECT_TRUE(answer.body.empty());
    EXPECT_EQ(Files::ReadText(path), "hello");
    ASSERT_FALSE(progress.empty());
    EXPECT_EQ(progress.back(), 1);
}

TEST_F(WebDownloadTest, LeavesTheOldFileWhenItFails) {
    Files::Write(path, "old");
    EXPECT_EQ(Download("/missing").BodyText(), "no such page");
    EXPECT_EQ(Download("/cut").problem, WebProblem::NoConnection);
    EXPECT_EQ(Download("/stalled", 0.05f).problem, WebProblem::TimedOut);
    EXPECT_EQ(Files::ReadText(path), "old");
    EXPECT_THAT(folder.Names(), ElementsAre("file"));

    auto nowhere = web.DownloadNow({.url = server.Url("/hello")}, path / "below");
    EXPECT_EQ(nowhere.problem, WebProblem::Storage);
}

/// An HTTPS server for one connection, with a certificate that no authority has signed.
class UntrustedServer {
public:
    UntrustedServer() {
        auto key = EVP_EC_gen("P-256");
        auto certificate = X509_new();
        X509_gmtime_adj(X509_getm_notBefore(certificate), -1000);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 100'000);
        X509_set_pubkey(certificate, key);
        auto name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, (const unsigned char*)"127.0.0.1", -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        X509_sign(certificate, key, EVP_sha256());
        context = SSL_CTX_new(TLS_server_method());
        SSL_CTX_use_certificate(context, certificate);
        SSL_CTX_use_PrivateKey(context, key);
        X509_free(certificate);
        EVP_PKEY_free(key);

        listener = BIO_new_accept("127.0.0.1:0");
        BIO_do_accept(listener);
        port = std::atoi(BIO_get_accept_port(listener));
        thread = std::thread([this] {
            BIO_do_accept(listener);
            auto connection = SSL_new(context);
            auto caller = BIO_pop(listener);
            SSL_set_bio(connection, caller, caller);
            SSL_accept(connection);
            SSL_free(connection);
        });
    }
    ~UntrustedServer() {
        thread.join();
        BIO_free(listener);
        SSL_CTX_free(context);
    }
    std::string Url() const { return "https://127.0.0.1:" + std::to_string(port); }

private:
    SSL_CTX* context;
    BIO* listener;
    int port;
    std::thread thread;
};

TEST_F(WebTest, RefusesAnUnknownCertificate) {
    UntrustedServer untrusted;
    auto answer = web.SendNow({.url = untrusted.Url(), .timeLimit = FarTooLong});
    EXPECT_EQ(answer.problem, WebProblem::Untrusted) << answer.reason;
}

}  // namespace
}  // namespace platform
