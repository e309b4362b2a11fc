/*
 * Turns JSON text into the bytes and content type of a web request.
 */
#include "sdk/util/JsonPayload.h"

#include <span>

namespace Veltrane::Serialization {
namespace {

template <class Text>
Bytes BytesOf(const Text& text) {
    auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

}  // namespace

// `payload` is declared before `binaryData`, so it is already filled when BytesOf() reads it.
JsonPayload::JsonPayload(std::string json) : payload(std::move(json)), binaryData(BytesOf(payload)) {}

void JsonHttpContent::Fill(const std::string& json, TextEncoding encoding) {
    auto isWide = encoding == TextEncoding::Utf16;
    contentType = isWide ? "application/json; charset=utf-16" : "application/json; charset=utf-8";
    // UTF-16 units are copied in the machine's byte order.
    body = isWide ? BytesOf(ToUtf16(json)) : BytesOf(json);
}

}  // namespace Veltrane::Serialization
