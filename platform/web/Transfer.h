#pragma once

#include <chrono>
#include <curl/curl.h>
#include <memory>
#include <optional>
#include <string>

#include "platform/files/NewFile.h"
#include "platform/web/Unpacker.h"
#include "platform/web/Web.h"

namespace platform {

/// What libcurl needs for one request at a time. Kept for the next one, it keeps its connections open.
class Line {
public:
    Line();
    ~Line();
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    void Wake() { curl_multi_wakeup(multi); }  ///< from any thread: whoever waits looks around

    CURLM* multi;
    CURL* easy;
};

/// One request on its way.
class Transfer {
public:
    /// With a file, the body of a successful answer goes there.
    Transfer(Line& line, const WebRequest& request, NewFile* file);
    ~Transfer();
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    /// Instead of the known authorities, and for this machine's own servers only.
    void TrustOnLocalhost(const std::string& certificateFile);

    /// Between two waits it asks whether to go on, and tells the progress.
    WebAnswer Run(const std::function<bool()>& isAborted, const std::function<void(float)>& progress);

private:
    using Clock = std::chrono::steady_clock;

    bool SetAddress();
    bool SetHeaders();
    void SetMethod();
    void SetRules();
    void AddHeader(const std::string& line);
    bool WasGiven(std::string_view header) const;

    void Refuse(WebProblem problem, std::string reason);
    void Perform(const std::function<bool()>& isAborted, const std::function<void(float)>& progress);
    bool HasMovedOn();
    void Conclude(CURLcode result);
    bool IsBodyCut() const;
    bool IsLengthMissed() const;
    bool IsPacked() const;
    size_t ReceivedBytes() const;
    void TellProgress(const std::function<void(float)>& progress);
    bool IsSuccess() const { return answer.status >= 200 && answer.status < 300; }

    void TakeHeader(std::string_view line);
    void TakeBody(std::span<const std::byte> bytes);
    void Keep(std::span<const std::byte> bytes);  ///< unpacked
    template <class Take>
    size_t Guard(size_t size, Take take);

    Line& line;
    const WebRequest& request;
    NewFile* file;
    WebAnswer answer;
    curl_slist* headerLines = nullptr;
    bool isLocal = false;  ///< goes to this machine
    char errorText[CURL_ERROR_SIZE] = "";
    std::optional<Unpacker> unpacker;
    size_t headerBytes = 0, bodyBytes = 0, keptBytes = 0;
    bool areHeadersWhole = false;
    size_t countedBytes = 0;  ///< of the body, at its last move
    Clock::time_point lastMove = Clock::now();
    float toldProgress = -2;  ///< nothing yet
};

}  // namespace platform
