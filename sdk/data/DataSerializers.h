#pragma once

#include <string>
#include <string_view>

#include "platform/core/Task.h"
#include "platform/core/TypeOf.h"
#include "sdk/data/DataConfigNode.h"

namespace Veltrane::Data::Serialization {

/// Turns the values of a container into text and back. Made by its type's name.
class IDataSerializer {
public:
    virtual ~IDataSerializer() = default;
    virtual Data::SerializationFormat SerializationFormat() const = 0;
    virtual std::string Serialize(const Type& type, const void* value) = 0;
    /// The target is new. Throws for a damaged text.
    virtual void Deserialize(const Type& type, void* target, std::string_view text) = 0;
};

class IDataThreadedSerializer {
public:
    virtual ~IDataThreadedSerializer() = default;
    /// The value may change as soon as the call has returned.
    virtual Task<std::string> SerializeOnThread(const Type& type, const void* value) = 0;
};

/// The save stream as Base64.
class BinaryDataSerializer : public IDataSerializer, public IDataThreadedSerializer {
public:
    Data::SerializationFormat SerializationFormat() const override {
        return Data::SerializationFormat::Binary;
    }
    std::string Serialize(const Type& type, const void* value) override;
    void Deserialize(const Type& type, void* target, std::string_view text) override;
    Task<std::string> SerializeOnThread(const Type& type, const void* value) override;
};

class JsonDataSerializer : public IDataSerializer {
public:
    Data::SerializationFormat SerializationFormat() const override { return Data::SerializationFormat::Json; }
    std::string Serialize(const Type& type, const void* value) override;
    void Deserialize(const Type& type, void* target, std::string_view text) override;
};

}  // namespace Veltrane::Data::Serialization
