#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "sdk/util/ThreadUtility.h"
#include "sdk/web/FileDownloadRequest.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Web {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Status = FileDownloaderStatusCode;

class FileDownloadRequestTest : public testing::Test {
protected:
    std::shared_ptr<FileDownloadRequest> Make(const std::string& url, int32_t timeout = 0) {
        auto request = std::make_shared<FileDownloadRequest>(url, (folder / "file").string(), timeout);
        request->OverwriteIfExists = true;
        request->DownloadProgressChangedTo.Add([this](float progress) { lastProgress = progress; });
        request->Succeded.Add([this] { events.push_back("succeeded"); });
        request->Failed.Add([this] { events.push_back("failed"); });
        request->Executed.Add([this] { events.push_back("executed"); });
        return request;
    }
    static void Finish(const std::shared_ptr<FileDownloadRequest>& request) {
        request->StartDownload();
        MainThread::Current().WaitForBackground();
    }

    TestFolder folder;
    TestApp app;
    LogCapture log;
    GivenReply reply;
    HttpServer server{[this](const HttpCall&) { return reply.Get(); }};
    std::vector<std::string> events;
    float lastProgress = -1;
};

TEST_F(FileDownloadRequestTest, BringsTheFile) {
    std::string body(300'000, 'x');
    reply = {.body = body, .headers = {{"Content-Type", "image/png"}}};
    auto request = Make(server.Url());
    Finish(request);
    EXPECT_THAT(events, ElementsAre("succeeded", "executed"));
    EXPECT_EQ(Files::ReadText(folder / "file"), body);
    EXPECT_EQ(lastProgress, 1);
    EXPECT_EQ(request->DownloadProgress(), 1);
    EXPECT_EQ(request->StatusCode(), Status::Success);
    EXPECT_EQ(request->GetResponseHeader("content-type"), "image/png");
}

TEST_F(FileDownloadRequestTest, KeepsTheOldFileWhenItFails) {
    using Sending = HttpReply::Sending;
    struct Case {
        HttpReply reply;
        int32_t status;
    };
    std::string body(100'000, 'x');
    for (auto& [answer, status] :
         {Case{{.status = 404, .body = body}, Status::BadWebRequest},
          Case{{.status = 503}, Status::ServerError}, Case{{.status = 304}, Status::BadWebRequest},
          Case{{.body = body, .sending = Sending::Broken}, Status::UnknownError},
          Case{{.body = body, .sending = Sending::Stalled}, Status::Timeout},
          Case{{.sending = Sending::Silent}, Status::Timeout}}) {
        Files::Write(folder / "file", "old");
        events.clear();
        reply = answer;
        auto request = Make(server.Url(), 100);
        Finish(request);
        EXPECT_THAT(events, ElementsAre("failed", "executed"));
        EXPECT_EQ(request->StatusCode(), status) << request->Error();
        EXPECT_EQ(request->Error() == "Request timed out.", status == Status::Timeout);
        EXPECT_TRUE(request->Completed());
        EXPECT_EQ(Files::ReadText(folder / "file"), "old");
        EXPECT_THAT(folder.Names(), ElementsAre("file"));
    }
    auto request = Make("ftp://127.0.0.1/");
    Finish(request);
    EXPECT_EQ(request->StatusCode(), Status::BadWebRequest);
}

TEST_F(FileDownloadRequestTest, RefusesAnExistingDestination) {
    Files::Write(folder / "file", "old");
    auto request = Make(server.Url());
    request->OverwriteIfExists = false;
    request->StartDownload();
    EXPECT_THAT(events, ElementsAre("failed", "executed"));
    EXPECT_EQ(request->StatusCode(), Status::FileAlreadyExist);
    EXPECT_EQ(request->Error(), "Destination target file (" + (folder / "file").string() +
                                    ") exists. Set OverwriteIfExists to true, if you want to enable file "
                                    "overwrites.");
    EXPECT_THAT(server.Calls(), IsEmpty());
}

TEST_F(FileDownloadRequestTest, CanBeCancelled) {
    reply = {.body = std::string(1000, 'x'), .sending = HttpReply::Sending::Stalled};
    for (auto isEarly : {true, false}) {
        events.clear();
        auto request = Make(server.Url());
        if (isEarly) request->CancelDownload();
        request->StartDownload();
        if (!isEarly) request->CancelDownload();
        MainThread::Current().WaitForBackground();
        EXPECT_THAT(events, ElementsAre("failed", "executed"));
        EXPECT_EQ(request->StatusCode(), Status::WebRequestCanceled);
        EXPECT_EQ(request->Error(), "Request has been cancelled.");
        EXPECT_THAT(folder.Names(), IsEmpty());
    }
}

TEST_F(FileDownloadRequestTest, TellsTheMainThread) {
    Utility::ThreadUtility::Reset();
    reply = {.status = 404};
    auto request = Make(server.Url());
    request->DispatchEventsInMainThread = true;
    Finish(request);
    EXPECT_THAT(events, IsEmpty());
    Utility::ThreadUtility::InvokeAwaitingCallbacks();
    EXPECT_THAT(events, ElementsAre("failed", "executed"));
}

TEST_F(FileDownloadRequestTest, AHandlerThatFailsKeepsNothingFromTheOthers) {
    Utility::ThreadUtility::SetMainThreadId();
    Files::Write(folder / "file", "old");
    auto request = Make(server.Url());
    request->OverwriteIfExists = false;
    request->DispatchEventsInMainThread = true;
    request->Failed.Add([] { throw ArgumentError("broken"); });
    request->StartDownload();
    EXPECT_THAT(events, ElementsAre("failed", "executed"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error in an event of a web request: broken"));
    Utility::ThreadUtility::Reset();
}

TEST_F(FileDownloadRequestTest, TellsWhatTheDiskRefuses) {
    Files::MakeFolder(folder / "file" / "inner");
    auto request = Make(server.Url());
    Finish(request);
    EXPECT_EQ(request->StatusCode(), Status::FileSaveFailed);
}

TEST_F(FileDownloadRequestTest, CanBeStartedOnce) {
    auto request = Make(server.Url());
    Finish(request);
    Finish(request);
    EXPECT_THAT(events, ElementsAre("succeeded", "executed"));
}

TEST_F(FileDownloadRequestTest, NamesTheFileLikeItsUrl) {
    FileDownloadRequest request(server.Url("/a/logo.png"), Utility::TargetDirectory::Cache);
    EXPECT_EQ(request.DestinationPath(), Files::Current().Roots().cache / "logo.png");
}

}  // namespace
}  // namespace Veltrane::Web
