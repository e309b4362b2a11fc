#include "game/shell/spare/TestGoogleDoc.h"

#include <span>

#include "platform/core/EngineLog.h"
#include "sdk/web/UrlEncodedPayload.h"
#include "sdk/web/WebRequest.h"

namespace Game {
namespace {

using Veltrane::Web::UrlEncodedPayload;

/// Sends the fields in the body of a POST request instead of the URL.
class FormPayload : public UrlEncodedPayload {
public:
    explicit FormPayload(const OrderedMap<std::string, std::string>& fields) {
        SetPayload(CreateFromDictionary(fields).Payload().substr(1));  // without the leading "?"
    }
    std::string DefaultMethod() const override { return "POST"; }
    bool AttachToUri() const override { return false; }
    std::optional<Bytes> BinaryData() const override {
        auto text = Payload();
        auto bytes = std::as_bytes(std::span(text));
        return Bytes(bytes.begin(), bytes.end());
    }
};

}  // namespace

void TestGoogleDoc::Describe(TypeBuilder<TestGoogleDoc>& type) {
    type.Field<&TestGoogleDoc::url>().Field<&TestGoogleDoc::addTest>().Method(
        "SendDataToGoogleSheet", &TestGoogleDoc::SendDataToGoogleSheet);
}

Routine TestGoogleDoc::PostToGoogleSheets(std::string text) {
    auto payload = std::make_shared<FormPayload>(OrderedMap<std::string, std::string>{{"text", text}});
    auto request = std::make_shared<Veltrane::Web::WebRequest>(url, payload);
    request->Send();
    co_yield Until([&request] { return request->HasResponse(); });
    auto& response = *request->Response();
    if (response.success) {
        EngineLog::Info("Success: " + response.Text.value_or(""));
    } else {
        EngineLog::Error("Error: " + response.message);
    }
}

void RegisterTestGoogleDoc(TypeRegistry& types) { AddComponent<TestGoogleDoc>(types, "Game.TestGoogleDoc"); }

}  // namespace Game
