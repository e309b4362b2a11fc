#include "sdk/data/DataSerializers.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/data/BinarySerializer.h"
#include "sdk/json/Json.h"

namespace Veltrane::Data::Serialization {

using Veltrane::Serialization::BinarySerializer;
using Veltrane::Serialization::Json;
using Veltrane::Serialization::JsonDeserializer;
using Veltrane::Serialization::JsonDocument;

std::string BinaryDataSerializer::Serialize(const Type& type, const void* value) {
    return BinarySerializer::SerializeToString(type, value);
}
void BinaryDataSerializer::Deserialize(const Type& type, void* target, std::string_view text) {
    BinarySerializer::Deserialize(type, target, text);
}
Task<std::string> BinaryDataSerializer::SerializeOnThread(const Type& type, const void* value) {
    return BinarySerializer::SerializeToStringAsync(type, value);
}

std::string JsonDataSerializer::Serialize(const Type& type, const void* value) {
    return Json::SerializeToString(type, value);
}
void JsonDataSerializer::Deserialize(const Type& type, void* target, std::string_view text) {
    JsonDeserializer::ReadInto(type, target, JsonDocument(text));
}

void RegisterDataSerializers(TypeRegistry& types) {
    types.AddInterface<IDataSerializer>("Veltrane.Data.Serialization.IDataSerializer");
    types.Add<BinaryDataSerializer, IDataSerializer>("Veltrane.Data.Serialization.BinaryDataSerializer");
    types.Add<JsonDataSerializer, IDataSerializer>("Veltrane.Data.Serialization.JsonDataSerializer");
}

}  // namespace Veltrane::Data::Serialization
