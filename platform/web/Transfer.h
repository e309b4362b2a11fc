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

/// The libcurl handles for one request at a time. Use the same object for later requests: it keeps its
/// connections to servers open.
class CurlHandles {
public:
    CurlHandles();
    ~CurlHandles();
    CurlHandles(const CurlHandles&) = delete;
    CurlHandles& operator=(const CurlHandles&) = delete;

    /// Makes a running Transfer call `isAborted` at once. Any thread may call this.
    void Wake() { curl_multi_wakeup(multi); }

    CURLM* multi;
    CURL* easy;
};

/// Performs one web request. The handles, the request and the file must outlive it.
class Transfer {
public:
    /// If `file` isn't null, the body of a successful answer is written to it.
    Transfer(CurlHandles& handles, const WebRequest& request, NewFile* file);
    ~Transfer();
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    /// For requests to "localhost": trusts the certificate in this PEM file, not the system's certificates.
    /// Does nothing for other hosts.
    void TrustOnLocalhost(const std::string& certificateFile);

    /// Performs the request and returns when it has ended. Until then, calls `isAborted` and `progress` on
    /// this thread; `progress` may be empty.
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
    void ReportProgress(const std::function<void(float)>& progress);
    bool IsSuccess() const { return answer.status >= 200 && answer.status < 300; }

    void TakeHeader(std::string_view line);
    void TakeBody(std::span<const std::byte> bytes);
    void Keep(std::span<const std::byte> bytes);  ///< stores a piece of the decompressed body
    template <class Take>
    size_t Guard(size_t size, Take take);

    CurlHandles& handles;
    const WebRequest& request;
    NewFile* file;
    WebAnswer answer;
    curl_slist* headerLines = nullptr;
    bool isLocal = false;  ///< the host is "localhost"
    char errorText[CURL_ERROR_SIZE] = "";
    std::optional<Unpacker> unpacker;
    /// Bytes received so far. `bodyBytes` counts the body as it was sent, `keptBytes` after decompression.
    size_t headerBytes = 0, bodyBytes = 0, keptBytes = 0;
    bool areHeadersWhole = false;
    size_t countedBytes = 0;  ///< bytes of the body that had arrived at the time `lastMove`
    /// When HasMovedOn() last returned true. The request fails if this is `stallLimit` seconds ago.
    Clock::time_point lastMove = Clock::now();
    float reportedProgress = -2;  ///< last value given to `progress`; -2 before the first
};

}  // namespace platform
