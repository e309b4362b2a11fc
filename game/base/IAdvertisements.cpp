#include "game/base/IAdvertisements.h"

#include "game/base/RemoteValue.h"
#include "platform/scene/World.h"

namespace Game {

IAdvertisements* IAdvertisements::Instance() {
    static Static<WeakRef<IAdvertisements>> known;
    if (!*known) known = platform::World::Current().FindAny<IAdvertisements>();
    if (!*known) EngineLog::Error("[Mezu] ZQPluginsBinding not found!");
    return known->Get();
}

bool IAdvertisements::IsReady() { return RemoteValue::IsRemoteConfigLoaded(); }

}  // namespace Game
