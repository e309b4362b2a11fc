#pragma once

#include <string>
#include <string_view>

#include "platform/core/Task.h"
#include "platform/core/TypeOf.h"
#include "sdk/data/DataConfigNode.h"

namespace Veltrane::Data::Serialization {

/// Converts the values of a container to text and back. The configuration names the class to use, see
/// DataContainerDefinition.
class IDataSerializer {
public:
    virtual ~IDataSerializer() = default;
    virtual Data::SerializationFormat SerializationFormat() const = 0;
    virtual std::string Serialize(const Type& type, const void* value) = 0;
    /// `target` must be a newly constructed object. Throws if the text is damaged.
    virtual void Deserialize(const Type& type, void* target, std::string_view text) = 0;
};

/// Implemented by serializers that can work on another thread.
class IDataThreadedSerializer {
public:
    virtual ~IDataThreadedSerializer() = default;
    /// Copies the value before it returns, so the caller may change the value while the task is running.
    virtual Task<std::string> SerializeOnThread(const Type& type, const void* value) = 0;
};

/// Writes the binary format of save data as Base64 text, see SaveStream.h.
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
