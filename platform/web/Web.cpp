#include "platform/web/Web.h"

#include <array>
#include <cerrno>
#include <condition_variable>
#include <iconv.h>
#include <mutex>

#include "platform/core/Text.h"
#include "platform/web/Transfer.h"

namespace platform {
namespace {

/// The charset in a content type like "text/html; charset=utf-16", in lower case. Empty if it names none.
std::string CharsetOf(const std::string& contentType) {
    constexpr std::string_view Mark = "charset=";
    auto type = ToLower(contentType);
    auto at = type.find(Mark);
    if (at == std::string::npos) return "";
    auto name = type.substr(at + Mark.size());
    name = name.substr(0, name.find_first_of("; \t", 1));
    std::erase(name, '"');
    return name;
}

/// Converts text from the charset to UTF-8. Invalid bytes become U+FFFD. If the charset is unknown, the bytes
/// are returned unchanged.
std::string Recode(std::string_view bytes, const std::string& charset) {
    std::unique_ptr<void, decltype(&iconv_close)> converter(iconv_open("UTF-8", charset.c_str()),
                                                            &iconv_close);
    if (converter.get() == iconv_t(-1)) return static_cast<void>(converter.release()), std::string(bytes);
    std::string text;
    auto from = const_cast<char*>(bytes.data());
    auto left = bytes.size();
    while (left > 0) {
        std::array<char, 4096> part;
        auto to = part.data();
        auto room = part.size();
        auto hasFailed = iconv(converter.get(), &from, &left, &to, &room) == size_t(-1) && errno != E2BIG;
        text.append(part.data(), to);
        if (!hasFailed) continue;
        text += "\uFFFD";
        ++from, --left;
    }
    return text;
}

}  // namespace

std::string WebAnswer::BodyText() const {
    std::string_view bytes(reinterpret_cast<const char*>(body.data()), body.size());
    auto type = FindHeader("Content-Type");
    auto charset = type ? CharsetOf(*type) : "";
    if (!charset.empty() && charset != "utf-8") return Recode(bytes, charset);
    if (bytes.starts_with("\xEF\xBB\xBF")) bytes.remove_prefix(3);  // UTF-8's byte order mark
    return std::string(bytes);
}

const std::string* WebAnswer::FindHeader(std::string_view name) const {
    auto wanted = ToLower(name);
    for (auto& [key, value] : headers) {
        if (ToLower(key) == wanted) return &value;
    }
    return nullptr;
}

/// Runs the requests and keeps their CurlHandles for later ones. Counts the running calls, so that ~Web() can
/// wait for them.
class Web::HandlePool {
public:
    class Call {
    public:
        explicit Call(HandlePool& handlePool) : handlePool(handlePool) {
            std::lock_guard hold(handlePool.mutex);
            ++handlePool.calls;
        }
        ~Call() {
            std::lock_guard hold(handlePool.mutex);
            --handlePool.calls;
            handlePool.callEnded.notify_all();
        }
        Call(const Call&) = delete;
        Call& operator=(const Call&) = delete;

    private:
        HandlePool& handlePool;
    };

    std::shared_ptr<CurlHandles> Take() {
        std::lock_guard hold(mutex);
        if (idle.empty()) return std::make_shared<CurlHandles>();
        auto handles = std::move(idle.back());
        idle.pop_back();
        return handles;
    }
    void GiveBack(std::shared_ptr<CurlHandles> handles) {
        std::lock_guard hold(mutex);
        if (idle.size() < MostIdle) idle.push_back(std::move(handles));
    }

    WebAnswer Run(const WebRequest& request, NewFile* file, const std::function<void(float)>& progress,
                  const CancellationToken& token);

    void Close() {
        closing.Cancel();
        std::unique_lock hold(mutex);
        callEnded.wait(hold, [this] { return calls == 0; });
    }

    std::string localCertificate;  ///< path of a PEM file, or empty; see TrustOnLocalhost()

private:
    static constexpr size_t MostIdle = 4;

    std::mutex mutex;
    std::condition_variable callEnded;
    int calls = 0;
    std::vector<std::shared_ptr<CurlHandles>> idle;
    CancellationSource closing;
};

WebAnswer Web::HandlePool::Run(const WebRequest& request, NewFile* file,
                               const std::function<void(float)>& progress, const CancellationToken& token) {
    auto handles = Take();
    // The lambda owns the handles, too, because another thread may still call it when the request has ended.
    auto wake = [handles] { handles->Wake(); };
    ScopedConnection whenCancelled = token.WhenCancelled(wake);
    ScopedConnection whenClosing = closing.Token().WhenCancelled(wake);
    auto isAborted = [&] { return token.IsCancelled() || closing.Token().IsCancelled(); };
    WebAnswer answer;
    {  // the transfer must be destroyed before another request gets the handles
        Transfer transfer(*handles, request, file);
        if (!localCertificate.empty()) transfer.TrustOnLocalhost(localCertificate);
        answer = transfer.Run(isAborted, progress);
    }
    GiveBack(std::move(handles));
    return answer;
}

Web::Web() : handlePool(std::make_unique<HandlePool>()) {}
Web::~Web() { handlePool->Close(); }

void Web::TrustOnLocalhost(std::string certificateFile) {
    handlePool->localCertificate = std::move(certificateFile);
}

WebAnswer Web::SendNow(const WebRequest& request, const CancellationToken& token) {
    HandlePool::Call call(*handlePool);
    return handlePool->Run(request, nullptr, {}, token);
}

WebAnswer Web::DownloadNow(const WebRequest& request, const std::filesystem::path& target,
                           const std::function<void(float)>& progress, const CancellationToken& token) {
    HandlePool::Call call(*handlePool);
    WebAnswer answer;
    try {
        NewFile file(target);
        answer = handlePool->Run(request, &file, progress, token);
        auto isSuccess = answer.status >= 200 && answer.status < 300;
        if (answer.problem == WebProblem::None && isSuccess) file.Complete();
    } catch (const FileError& error) {
        answer.problem =
            error.Problem() == FileProblem::DiskFull ? WebProblem::DiskFull : WebProblem::Storage;
        answer.reason = error.what();
    }
    return answer;
}

Task<WebAnswer> Web::Send(WebRequest request, CancellationToken token) {
    auto call = std::make_shared<HandlePool::Call>(*handlePool);
    return InBackground(
        [this, call, request = std::move(request), token] { return SendNow(request, token); });
}

void Web::RunInBackground(std::function<void()> job) {
    auto call = std::make_shared<HandlePool::Call>(*handlePool);
    MainThread::Current().RunInBackground([call, job = std::move(job)] { job(); });
}

}  // namespace platform
