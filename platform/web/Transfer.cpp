#include "platform/web/Transfer.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <new>

#include "platform/core/Text.h"

namespace platform {
namespace {

constexpr long MostRedirects = 20;
constexpr size_t MostHeaderBytes = 1'000'000;
constexpr size_t MostErrorBytes = 1'000'000;   // of an error page that is received instead of a file
constexpr size_t MostUnusedBytes = 1'000'000;  // of the body of a redirect
constexpr int LongestWait = 60'000;  // ms; incoming data and CurlHandles::Wake() end the wait earlier

WebProblem ProblemOf(CURLcode result) {
    switch (result) {
        case CURLE_OK:
            return WebProblem::None;
        case CURLE_OPERATION_TIMEDOUT:
            return WebProblem::TimedOut;
        case CURLE_URL_MALFORMAT:
        case CURLE_UNSUPPORTED_PROTOCOL:
            return WebProblem::BadAddress;
        case CURLE_PEER_FAILED_VERIFICATION:
            return WebProblem::Untrusted;
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_GOT_NOTHING:
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR:
        case CURLE_PARTIAL_FILE:
            return WebProblem::NoConnection;
        default:
            return WebProblem::Other;
    }
}

/// True if the text has only characters that are allowed in methods and names of headers.
bool IsToken(std::string_view text) {
    return !text.empty() && std::all_of(text.begin(), text.end(), [](unsigned char c) {
        return std::isalnum(c) ||
               (c && std::string_view("!#$%&'*+-.^_`|~").find(char(c)) != std::string_view::npos);
    });
}

/// False if the text contains a line break or NUL. A line break would begin another header, or the body.
bool FitsInLine(std::string_view text) {
    return text.find_first_of(std::string_view("\r\n\0", 3)) == std::string_view::npos;
}

struct TooLargeError : std::runtime_error {
    TooLargeError() : std::runtime_error("The answer is larger than allowed.") {}
};

/// Converts a time limit from seconds to milliseconds, for libcurl. For both, 0 means no limit.
long Milliseconds(float seconds) {
    return seconds <= 0 ? 0 : std::max(1L, static_cast<long>(std::min(seconds, 1e6f) * 1000));
}

}  // namespace

CurlHandles::CurlHandles() {
    static const auto isReady = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    multi = isReady ? curl_multi_init() : nullptr;
    easy = isReady ? curl_easy_init() : nullptr;
    if (!multi || !easy) throw std::bad_alloc();
}

CurlHandles::~CurlHandles() {
    curl_easy_cleanup(easy);
    curl_multi_cleanup(multi);
}

Transfer::Transfer(CurlHandles& handles, const WebRequest& request, NewFile* file)
    : handles(handles), request(request), file(file) {
    curl_easy_reset(handles.easy);
    if (!SetAddress() || !SetHeaders()) return;
    SetMethod();
    SetRules();
}

Transfer::~Transfer() {
    curl_multi_remove_handle(handles.multi, handles.easy);
    curl_easy_reset(handles.easy);
    curl_slist_free_all(headerLines);
}

void Transfer::TrustOnLocalhost(const std::string& certificateFile) {
    if (isLocal) curl_easy_setopt(handles.easy, CURLOPT_CAINFO, certificateFile.c_str());
}

void Transfer::Refuse(WebProblem problem, std::string reason) {
    answer.problem = problem;
    answer.reason = std::move(reason);
}

bool Transfer::SetAddress() {
    struct Address {
        ~Address() {
            curl_free(text);
            curl_free(scheme);
            curl_free(host);
            curl_url_cleanup(parts);
        }
        CURLU* parts = curl_url();
        char* scheme = nullptr;
        char* host = nullptr;
        char* text = nullptr;
    } address;
    // The flags make libcurl percent-encode blanks and non-ASCII letters.
    auto isAddress = FitsInLine(request.url) &&
                     !curl_url_set(address.parts, CURLUPART_URL, request.url.c_str(),
                                   CURLU_ALLOW_SPACE | CURLU_URLENCODE) &&
                     !curl_url_get(address.parts, CURLUPART_SCHEME, &address.scheme, 0) &&
                     !curl_url_get(address.parts, CURLUPART_HOST, &address.host, 0) &&
                     !curl_url_get(address.parts, CURLUPART_URL, &address.text, 0);
    if (!isAddress ||
        (address.scheme != std::string_view("http") && address.scheme != std::string_view("https"))) {
        Refuse(WebProblem::BadAddress, "Not an http or https address: " + request.url);
        return false;
    }
    isLocal = address.host == std::string_view("localhost");
    curl_easy_setopt(handles.easy, CURLOPT_URL, address.text);
    return true;
}

bool Transfer::SetHeaders() {
    if (!IsToken(request.method)) {
        Refuse(WebProblem::BadRequest, "Not a method: " + request.method);
        return false;
    }
    for (auto& [name, value] : request.headers) {
        if (!IsToken(name) || !FitsInLine(value)) {
            Refuse(WebProblem::BadRequest, "A header that can't be sent: " + name);
            return false;
        }
        AddHeader(value.empty() ? name + ";" : name + ": " + value);
    }
    // A name without a value keeps libcurl from sending its own header of this name.
    if (!WasGiven("Expect")) AddHeader("Expect:");
    if (!WasGiven("Content-Type")) AddHeader("Content-Type:");
    if (!WasGiven("Accept-Encoding")) AddHeader(Format("Accept-Encoding: {0}", Unpacker::Encodings));
    curl_easy_setopt(handles.easy, CURLOPT_HTTPHEADER, headerLines);
    return true;
}

void Transfer::AddHeader(const std::string& text) {
    auto longer = curl_slist_append(headerLines, text.c_str());
    if (!longer) throw std::bad_alloc();
    headerLines = longer;
}

bool Transfer::WasGiven(std::string_view header) const {
    return std::any_of(request.headers.begin(), request.headers.end(),
                       [&](auto& given) { return ToLower(given.first) == ToLower(header); });
}

void Transfer::SetMethod() {
    auto& method = request.method;
    auto hasBody = !request.body.empty() || method == "POST" || method == "PUT" || method == "PATCH";
    if (hasBody) {
        curl_easy_setopt(handles.easy, CURLOPT_POSTFIELDSIZE_LARGE,
                         static_cast<curl_off_t>(request.body.size()));
        curl_easy_setopt(handles.easy, CURLOPT_POSTFIELDS,
                         request.body.empty() ? "" : (const char*)request.body.data());
    }
    if (method == "HEAD") {
        curl_easy_setopt(handles.easy, CURLOPT_NOBODY, 1L);
    } else if (method != (hasBody ? "POST" : "GET")) {
        curl_easy_setopt(handles.easy, CURLOPT_CUSTOMREQUEST, method.c_str());
    }
}

void Transfer::SetRules() {
    auto easy = handles.easy;
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, request.followRedirects ? 1L : 0L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, MostRedirects);
    // Our Unpacker decompresses the body, because libcurl doesn't notice if the end of compressed data is
    // missing.
    curl_easy_setopt(easy, CURLOPT_HTTP_CONTENT_DECODING, 0L);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, Milliseconds(request.timeLimit));
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // aborting doesn't wait for a DNS answer
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, errorText);

    using Receive = size_t (*)(char*, size_t, size_t, Transfer*);
    Receive onHeader = [](char* data, size_t, size_t size, Transfer* self) {
        return self->Guard(size, [&] { self->TakeHeader({data, size}); });
    };
    Receive onBody = [](char* data, size_t, size_t size, Transfer* self) {
        return self->Guard(size, [&] { self->TakeBody(std::as_bytes(std::span(data, size))); });
    };
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, onHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, onBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
}

/// Runs `take` within a callback of libcurl. An exception must not pass through libcurl, so it is caught and
/// stored as the answer's problem. Returns `size`, or another number after an exception: then libcurl ends
/// the transfer.
template <class Take>
size_t Transfer::Guard(size_t size, Take take) {
    try {
        take();
        return size;
    } catch (const FileError& error) {
        Refuse(error.Problem() == FileProblem::DiskFull ? WebProblem::DiskFull : WebProblem::Storage,
               error.what());
    } catch (const TooLargeError& error) {
        Refuse(WebProblem::TooLarge, error.what());
    } catch (const std::exception& error) {
        Refuse(WebProblem::Other, error.what());
    }
    return size + 1;
}

void Transfer::TakeHeader(std::string_view text) {
    headerBytes += text.size();
    if (headerBytes > MostHeaderBytes) throw TooLargeError();
    if (text.starts_with("HTTP/")) {  // a new answer begins, for example after a redirect or "100 Continue"
        answer.headers.clear();
        areHeadersWhole = false;
        long status = 0;
        curl_easy_getinfo(handles.easy, CURLINFO_RESPONSE_CODE, &status);
        answer.status = static_cast<int>(status);
        return;
    }
    if (Trim(text).empty()) areHeadersWhole = true;
    // An indented line continues the value of the previous header.
    if ((text.starts_with(' ') || text.starts_with('\t')) && !answer.headers.empty()) {
        (answer.headers.back().second += ' ') += Trim(text);
        return;
    }
    auto colon = text.find(':');
    if (colon == std::string_view::npos) return;
    answer.headers.emplace_back(Trim(text.substr(0, colon)), Trim(text.substr(colon + 1)));
}

void Transfer::TakeBody(std::span<const std::byte> bytes) {
    if (bodyBytes == 0 && IsPacked()) unpacker.emplace();
    bodyBytes += bytes.size();
    if (!unpacker) return Keep(bytes);
    unpacker->Add(bytes, [this](auto unpacked) { Keep(unpacked); });
}

bool Transfer::IsPacked() const {
    auto encoding = answer.FindHeader("Content-Encoding");
    if (!encoding || encoding->empty() || ToLower(*encoding) == "identity") return false;
    if (!Unpacker::Knows(ToLower(*encoding))) throw FormatError("It is packed as " + *encoding + ".");
    return true;
}

void Transfer::Keep(std::span<const std::byte> bytes) {
    keptBytes += bytes.size();
    // The size limit of a download is meant for the disk. An error page is kept in memory, so its limit is
    // lower.
    auto isPageOfError = file && !IsSuccess();
    if (keptBytes > (isPageOfError ? std::min(request.sizeLimit, MostErrorBytes) : request.sizeLimit)) {
        throw TooLargeError();
    }
    if (file && IsSuccess()) {
        file->Append(bytes);
    } else {
        answer.body.insert(answer.body.end(), bytes.begin(), bytes.end());
    }
}

WebAnswer Transfer::Run(const std::function<bool()>& isAborted, const std::function<void(float)>& progress) {
    if (answer.problem == WebProblem::None) Perform(isAborted, progress);
    return std::move(answer);
}

void Transfer::Perform(const std::function<bool()>& isAborted, const std::function<void(float)>& progress) {
    curl_multi_add_handle(handles.multi, handles.easy);
    auto begin = Clock::now();
    auto wait = LongestWait;
    for (auto limit : {request.stallLimit, request.answerLimit}) {
        if (limit > 0) wait = std::min(wait, static_cast<int>(Milliseconds(limit)));
    }
    while (true) {
        if (isAborted()) return Refuse(WebProblem::Aborted, "The request was aborted.");
        int running = 0;
        if (auto error = curl_multi_perform(handles.multi, &running)) {
            return Refuse(WebProblem::Other, curl_multi_strerror(error));
        }
        if (progress) ReportProgress(progress);
        if (running == 0) break;
        // libcurl discards the body of a redirect without calling TakeBody(), so its size is limited here.
        if (ReceivedBytes() > bodyBytes + MostUnusedBytes) {
            return Refuse(WebProblem::TooLarge, "The redirect is larger than allowed.");
        }
        int moving = 0;
        curl_multi_poll(handles.multi, nullptr, 0, wait, &moving);
        auto now = Clock::now();
        if (moving > 0 && HasMovedOn()) lastMove = now;
        if (request.stallLimit > 0 && now - lastMove >= std::chrono::duration<float>(request.stallLimit)) {
            return Refuse(WebProblem::TimedOut, "The connection has stalled.");
        }
        if (request.answerLimit > 0 && !areHeadersWhole &&
            now - begin >= std::chrono::duration<float>(request.answerLimit)) {
            return Refuse(WebProblem::TimedOut, "No answer came in time.");
        }
    }
    int left = 0;
    while (auto message = curl_multi_info_read(handles.multi, &left)) {
        if (message->msg == CURLMSG_DONE) Conclude(message->data.result);
    }
}

/// True if enough data has arrived since `lastMove` to restart the time limit `stallLimit`. While the body
/// arrives, this takes 100 bytes per second of the limit: otherwise a server that sends single bytes could
/// keep the request running forever. Before the body, any data is enough: `answerLimit` limits that time, if
/// it is set.
bool Transfer::HasMovedOn() {
    constexpr float LeastPerSecond = 100;  // bytes
    if (!areHeadersWhole) return true;
    auto received = ReceivedBytes();
    if (double(received - countedBytes) < double(LeastPerSecond * request.stallLimit)) return false;
    countedBytes = received;
    return true;
}

void Transfer::Conclude(CURLcode result) {
    if (answer.problem != WebProblem::None) return;
    if (result != CURLE_OK) {
        Refuse(ProblemOf(result), *errorText ? errorText : curl_easy_strerror(result));
    } else if (!areHeadersWhole || IsBodyCut()) {
        Refuse(WebProblem::NoConnection, "The connection ended before the answer did.");
    }
}

bool Transfer::IsBodyCut() const {
    if (answer.status == 206 && !WasGiven("Range")) return true;
    if (unpacker) return !unpacker->IsWhole();  // compressed data marks its own end
    if (request.method == "HEAD" || answer.status == 204 || answer.status == 304) return false;
    if (answer.FindHeader("Transfer-Encoding")) return false;
    if (answer.FindHeader("Content-Length")) return IsLengthMissed();
    return bodyBytes == 0 && answer.FindHeader("Content-Encoding");
}

/// True if the received body is shorter than a "Content-Length" header says. libcurl checks this, too, but
/// misses two cases: it ignores a length that is too large for its numbers, and if there are several such
/// headers, it reads only the last one.
bool Transfer::IsLengthMissed() const {
    return std::ranges::any_of(answer.headers, [this](auto& header) {
        if (ToLower(header.first) != "content-length") return false;
        uint64_t length = 0;
        auto& text = header.second;
        auto result = std::from_chars(text.data(), text.data() + text.size(), length);
        return result.ec == std::errc::result_out_of_range || length > bodyBytes;
    });
}

size_t Transfer::ReceivedBytes() const {
    curl_off_t received = 0;
    curl_easy_getinfo(handles.easy, CURLINFO_SIZE_DOWNLOAD_T, &received);
    return static_cast<size_t>(received);
}

void Transfer::ReportProgress(const std::function<void(float)>& progress) {
    if (!IsSuccess()) return;
    curl_off_t length = -1;
    curl_easy_getinfo(handles.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    auto share =
        length > 0 ? std::min(1.0f, static_cast<float>(double(ReceivedBytes()) / double(length))) : -1;
    if (std::exchange(reportedProgress, share) != share) progress(share);
}

}  // namespace platform
