#include "sdk/web/WebRequest.h"

#include <array>
#include <chrono>
#include <typeinfo>
#include <utility>

#include "platform/core/Errors.h"
#include "platform/core/LocalTime.h"
#include "platform/core/Text.h"
#include "sdk/json/DateTimeText.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"
#include "sdk/web/DispatchEvent.h"
#include "sdk/web/UrlEncodedPayload.h"

namespace Veltrane::Web {
namespace {

/// The date in the form of HTTP headers: "Mon, 01 Jan 2024 00:00:00 GMT".
std::string HttpDate(const std::string& text) {
    using namespace std::chrono;
    constexpr std::array Days = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    constexpr std::array Months = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                   "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    auto local = ParseDateTime(text);
    if (!local) throw FormatError("No date for a request's header: " + text);

    auto moment = sys_days(year(1) / January / 1) + floor<seconds>(ToUtc(*local).ticks);
    auto day = floor<days>(moment);
    year_month_day date(day);
    hh_mm_ss time(moment - day);
    return Format("{0}, {1:D2} {2} {3:D4} {4:D2}:{5:D2}:{6:D2} GMT", Days[weekday(day).c_encoding()],
                  unsigned(date.day()), Months[unsigned(date.month()) - 1], int(date.year()),
                  int(time.hours().count()), int(time.minutes().count()), int(time.seconds().count()));
}

bool ReadSwitch(const std::string& text) {
    auto value = ToLower(Trim(text));
    if (value == "true") return true;
    if (value == "false") return false;
    throw FormatError("Neither true nor false: " + text);
}

/// The headers of a request. Names that differ only in letter case are the same header.
class HeaderList {
public:
    void Set(std::string name, std::string value) {
        if ((name + value).find_first_of("\r\n") != std::string::npos) {
            throw ArgumentError("A request's header can't have line breaks.");
        }
        for (auto& header : headers) {
            if (ToLower(header.first) == ToLower(name)) return void(header.second = std::move(value));
        }
        headers.emplace_back(std::move(name), std::move(value));
    }
    /// Sets a header that the caller has asked for. Checks or converts the values of some headers, for
    /// example dates.
    void SetCustom(const std::string& name, const std::string& value, bool hasBody) {
        auto key = ToLower(name);
        if (key == "date" || key == "if-modified-since") {
            Set(name, HttpDate(value));
        } else if (key == "keep-alive") {
            Set("Connection", ReadSwitch(value) ? "keep-alive" : "close");
        } else if (key == "content-length") {  // only checked: the body's real length is sent
            if (!ParseInteger(value)) throw FormatError("No length for a request's header: " + value);
        } else if (key != "transfer-encoding" || hasBody) {
            Set(name, value);
        }
    }
    void SetDefault(std::string name, std::string value) {
        for (auto& header : headers) {
            if (ToLower(header.first) == ToLower(name)) return;
        }
        Set(std::move(name), std::move(value));
    }
    auto Take() { return std::move(headers); }

private:
    std::vector<std::pair<std::string, std::string>> headers;
};

}  // namespace

WebRequest::WebRequest(std::string url, std::shared_ptr<const IWebRequestPayload> payload)
    : Url(std::move(url)),
      Payload(payload ? std::move(payload) : std::make_shared<UrlEncodedPayload>()),
      Method(Payload->DefaultMethod()),
      ContentType(Payload->ContentType()) {}

std::string WebRequest::FullUrl() const {
    return Payload && Payload->AttachToUri() ? Url + Payload->Payload() : Url;
}

void WebRequest::SetRequestHeader(std::string name, std::string value) {
    if (auto known = customHeaders.Find(name)) {
        *known = std::move(value);
    } else {
        customHeaders.Add(std::move(name), std::move(value));
    }
}

NullableString WebRequest::GetResponseHeader(std::string_view name) const {
    auto value = hasResponse ? answer.FindHeader(name) : nullptr;
    return value ? NullableString(*value) : std::nullopt;
}

platform::WebRequest WebRequest::Prepare() const {
    platform::WebRequest prepared{.url = FullUrl(), .method = Method};
    prepared.answerLimit = prepared.stallLimit = static_cast<float>(Timeout) / 1000;
    if (auto body = Payload ? Payload->BinaryData() : std::nullopt) prepared.body = std::move(*body);

    HeaderList headers;
    if (!ContentType.empty()) headers.Set("Content-Type", ContentType);
    for (auto [name, value] : customHeaders) headers.SetCustom(name, value, !prepared.body.empty());
    if (!Authorization.empty()) headers.Set("Authorization", Authorization);
    if (!AutomaticDecompression) headers.SetDefault("Accept-Encoding", "identity");
    prepared.headers = headers.Take();
    return prepared;
}

void WebRequest::Send(std::function<void()> callback) {
    if (sent.exchange(true)) {
        return Exceptions::Throw(std::logic_error("A web request can be sent only once: " + Url));
    }
    // Prepare() may throw, so it is called before the callback is stored. Otherwise, a callback that holds
    // this request would stay stored, and neither of the two would ever be freed.
    auto prepared = Prepare();
    sendCallback = std::move(callback);
    platform::Web::Current().RunInBackground(
        [self = shared_from_this(), prepared = std::move(prepared)] { self->Execute(prepared); });
}

void WebRequest::Execute(const platform::WebRequest& prepared) {
    try {
        answer = platform::Web::Current().SendNow(prepared, abort.Token());
        response.code = answer.status;
        if (answer.problem != WebProblem::None) {
            response.message = answer.reason;
        } else {
            response.Text = answer.BodyText();
            response.success = answer.status < 400;
            if (!response.success) {
                response.message = Format("The remote server returned an error: ({0}).", answer.status);
            }
        }
    } catch (const std::exception& error) {
        Log::ErrorFormat("Unhandled exception with request ({0})\n{1}", typeid(error).name(), error.what());
        response = {.Text = {}, .message = error.what()};
    }
    answer.body = {};
    Finish();
}

void WebRequest::Finish() {
    hasResponse = true;
    auto self = shared_from_this();
    auto inMainThread = DispatchEventsInMainThread;
    DispatchEvent(inMainThread,
                  [self] { (self->response.success ? self->Succeeded : self->Failed).Raise(); });
    DispatchEvent(inMainThread, [self] { self->Executed.Raise(); });
    DispatchEvent(inMainThread, [self] {
        if (auto callback = std::exchange(self->sendCallback, {})) callback();
    });
}

}  // namespace Veltrane::Web
