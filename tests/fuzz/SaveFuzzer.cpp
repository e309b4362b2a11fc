// Any bytes read as save data. Beside what the sanitizers find, one thing must hold: what was read and
// written again is read as the same.

#include <algorithm>
#include <cstdlib>

#include "sdk/data/BinarySerializer.h"
#include "sdk/data/PropertyData.h"
#include "sdk/log/Log.h"
#include "tests/sdk/data/Everything.h"

// Replaces the logger, which would need half the engine.
namespace Veltrane {
void Log::Write(Severity, std::string_view, uint32_t, Object*, LogSite) {}
void Log::Write(Severity, MessageBuilder builder, uint32_t, Object*, LogSite) { builder(); }
}  // namespace Veltrane

namespace {

using namespace Veltrane;
using Serialization::BinarySerializer;
using Group = OrderedMap<std::string, std::shared_ptr<Data::PropertyData>>;

template <class T>
void ReadAndWrite(std::span<const std::byte> stream) {
    Bytes written;
    try {
        written = BinarySerializer::Serialize(BinarySerializer::Deserialize<T>(stream));
    } catch (const std::exception&) {
        return;
    }
    auto again =
        BinarySerializer::Serialize(BinarySerializer::Deserialize<T>(std::span<const std::byte>(written)));
    if (again != written) std::abort();
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    auto& types = TypeRegistry::Instance();
    types.InAssembly("Core");
    types.AddInterface<ISmartProperty>("Veltrane.ISmartProperty");
    types.AddGeneric<SmartProperty<float>, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<float>()});
    types.AddGeneric<TextProperty, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<std::string>()});
    types.InAssembly("Data");
    types.Add<Data::PropertyData>("Veltrane.Data.PropertyData");
    RegisterEverything(types);
    Exceptions::Initialize(nullptr);
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    auto stream = std::as_bytes(std::span(data, size));
    if (stream.empty()) return 0;
    ReadAndWrite<Group>(stream);
    ReadAndWrite<Everything>(stream);
    return 0;
}
