/*
 * Connects the save stream classes with bytes, Base64 text and background tasks. Writing refuses
 * null values and then lets a SaveStreamWriter produce the bytes; reading decodes text if
 * necessary and passes the bytes to a SaveStreamReader. Both use the shared static settings, so
 * data must be read with the member selection it was written with.
 */
#include "sdk/data/BinarySerializer.h"

#include "sdk/data/Base64.h"
#include "sdk/data/SaveStreamReader.h"
#include "sdk/data/SaveStreamWriter.h"

namespace Veltrane::Serialization {
namespace {

bool IsNone(const Type& type, const void* input) {
    // A nullable type, such as a pointer, can be null although `input` itself isn't. Its target is
    // examined for that.
    return !input || (type.IsNullable() && type.Access().target && !type.Access().target(input));
}

/// Copies the object's values. Another thread can then call Finish() to convert them to bytes, even if the
/// object changes in the meantime.
std::shared_ptr<const SaveStreamWriter> Capture(const Type& type, const void* input,
                                                MemberSelection members) {
    if (IsNone(type, input)) throw ArgumentNullError("input");
    return std::make_shared<SaveStreamWriter>(type, input, members);
}

}  // namespace

void BinarySerializer::SetLegacyDataCompatibleMode(bool isWanted) {
    // If the mode stays the same, settings chosen through Reinitialize() are kept.
    if (std::exchange(legacyDataCompatible, isWanted) == isWanted) return;
    Reinitialize(isWanted ? LegacyBinarySettings : DefaultBinarySettings);
}

Bytes BinarySerializer::Serialize(const Type& type, const void* input) {
    if (IsNone(type, input)) Exceptions::Throw(ArgumentNullError("input"));
    return SaveStreamWriter(type, input, settings).Finish();
}

std::string BinarySerializer::SerializeToString(const Type& type, const void* input) {
    return ToBase64(Serialize(type, input));
}

Task<Bytes> BinarySerializer::SerializeAsync(const Type& type, const void* input) {
    // Capture() runs on the calling thread, before the task starts, and takes the settings along.
    // Only Finish() runs in the background, and the shared pointer keeps the writer alive until
    // then.
    return InBackground([captured = Capture(type, input, settings)] { return captured->Finish(); });
}

Task<std::string> BinarySerializer::SerializeToStringAsync(const Type& type, const void* input) {
    auto captured = Capture(type, input, settings);
    return InBackground([captured] { return ToBase64(captured->Finish()); });
}

void BinarySerializer::Deserialize(const Type& type, void* target, std::string_view input) {
    if (input.empty()) return Exceptions::Throw(ArgumentNullError("input"));
    Deserialize(type, target, FromBase64(input));
}

void BinarySerializer::Deserialize(const Type& type, void* target, std::span<const std::byte> input) {
    if (input.empty()) return Exceptions::Throw(ArgumentNullError("input"));
    SaveStreamReader(input, settings).ReadRoot(type, target);
}

}  // namespace Veltrane::Serialization
