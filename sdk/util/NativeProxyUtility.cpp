/*
 * Keeps a list of proxy components, found by type and name, under one parent object that outlives
 * scene changes.
 */
#include "sdk/util/NativeProxyUtility.h"

#include <algorithm>

namespace Veltrane::Native {
namespace {

constexpr const char* NativeProxyParentName = "NativeProxyParent";

}  // namespace

SceneObject* NativeProxyUtility::NativeProxyParent() {
    // The parent is created again if it was destroyed.
    if (!nativeProxyParent) {
        nativeProxyParent = World::Current().Create(NativeProxyParentName);
        nativeProxyParent->KeepThroughLoads();
    }
    return nativeProxyParent;
}

Component* NativeProxyUtility::Find(const Type& type, const std::string& name) {
    // Entries of destroyed components go first, so their names can be used again.
    std::erase_if(proxies, [](auto& proxy) { return !proxy.component; });
    for (auto& proxy : proxies) {
        if (proxy.type == &type && proxy.name == name) return proxy.component;
    }
    return nullptr;
}

bool NativeProxyUtility::Remove(const Type& type, const std::string& name) {
    auto component = Find(type, name);
    if (!component) return false;
    // Removes the entry before its object is destroyed, so the list doesn't keep it.
    std::erase_if(proxies, [&](auto& proxy) { return proxy.component.Held() == component; });
    component->Owner().Destroy();
    return true;
}

}  // namespace Veltrane::Native
