#include "sdk/host/BehaviourWatcher.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane {

void RegisterBehaviourWatcher(TypeRegistry& types) {
    AddComponent<BehaviourWatcher>(types, "Veltrane.BehaviourWatcher");
}

}  // namespace Veltrane
