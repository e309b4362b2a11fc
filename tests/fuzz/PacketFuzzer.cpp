// Any bytes as packets between games and the master server, and any text as the list of islands in one: the
// first byte chooses the kind. Beside what the sanitizers find, a list that was read must survive being
// written.

#include <cstdlib>

#include "game/base/JSON.h"
#include "game/master/PacketProcessor.h"
#include "platform/core/EngineLog.h"
#include "sdk/log/Log.h"

// Replaces the logger, which would need half the engine. Messages are built but not written.
namespace Veltrane {
void Log::Write(Severity, std::string_view, uint32_t, Object*, LogSite) {}
void Log::Write(Severity, MessageBuilder builder, uint32_t, Object*, LogSite) { builder(); }
}  // namespace Veltrane

using namespace MasterServer;
using namespace platform;

namespace {

PacketProcessor packets;
std::vector<uint64_t> kinds;

template <class... Packets>
void SubscribeAll() {
    (packets.Subscribe<Packets>([](Link&, const Packets&) {}), ...);
    kinds = {NameNumber(TypeOf<Packets>().FullName())...};
}

void ReadList(std::string_view text) {
    auto list = Game::JSON::FromJson<InstanceInfo>(text);
    auto again = Game::JSON::FromJson<InstanceInfo>(Game::JSON::ToJson(list));
    if (again.size() != list.size()) std::abort();
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    RegisterPackets();
    SubscribeAll<AuthRequestPacket, AuthResponsePacket, AccountDataRequestPacket, AccountDataResponsePacket,
                 GetInstancesPacket, InstancesPacket, GetConnectionInfoPacket, ConnectionInfoPacket,
                 PlacedObjectsPacket, GetInventoryPacket>();
    EngineLog::SetOutput([](const EngineLog::Entry&) {});
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0) return 0;
    auto rest = std::span(data, size).subspan(1);
    try {
        if (data[0] == '{') {
            ReadList({reinterpret_cast<const char*>(data), size});
        } else {
            PacketWriter message;
            message.Put(Marker);
            message.Put(kinds[data[0] % kinds.size()]);
            message.Put(std::as_bytes(rest));
            Link link;
            packets.Read(link, message.Bytes(), Delivery::Reliable);
        }
    } catch (const std::exception&) {  // invalid packets are refused with an exception
    }
    return 0;
}
