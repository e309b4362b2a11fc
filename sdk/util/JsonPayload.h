#pragma once

#include <string>

#include "sdk/json/Json.h"
#include "sdk/util/WebRequestPayload.h"

namespace Veltrane::Serialization {

/// An object as JSON text, for the SDK's web requests.
class JsonPayload : public IWebRequestPayload {
public:
    template <class T>
    static JsonPayload CreatePostFromObject(const T& object) {
        return JsonPayload(Json::SerializeToString(object));
    }

    std::string Payload() const override { return payload; }
    std::string ContentType() const override { return "application/json"; }
    std::string DefaultMethod() const override { return "POST"; }
    bool AttachToUri() const override { return false; }
    std::optional<Bytes> BinaryData() const override { return binaryData; }

    /// These setters are independent: a new text doesn't change the binary data.
    void SetPayload(std::string text) { payload = std::move(text); }
    void SetBinaryData(std::optional<Bytes> body) { binaryData = std::move(body); }

private:
    explicit JsonPayload(std::string json);

    std::string payload;
    std::optional<Bytes> binaryData;
};

enum class TextEncoding { Utf8, Utf16 };

/// An object as JSON text, for the body of the platform layer's web requests.
class JsonHttpContent {
public:
    template <class T>
    explicit JsonHttpContent(const T& object, TextEncoding encoding = TextEncoding::Utf8) {
        Fill(Json::SerializeToString(object), encoding);
    }

    std::string contentType;  ///< with the character set, for example "application/json; charset=utf-8"
    Bytes body;

private:
    void Fill(const std::string& json, TextEncoding encoding);
};

}  // namespace Veltrane::Serialization
