#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "platform/scene/World.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Native {

/// Manages proxies: scene objects that native code of the device calls by name. Each has a component that
/// receives the calls. Proxies aren't destroyed when another scene is loaded.
class NativeProxyUtility {
public:
    static SceneObject* NativeProxyParent();  ///< parent of all proxies, created on first use

    template <class T>
    using Initializer = std::function<void(T& proxy, std::span<const Ref<Component>> all)>;

    /// Returns the proxy with this type and name, or creates it. A new proxy is activated only after all its
    /// components were added and the initializer has run, so that they start on a complete object.
    template <class T>
    static T* GetOrAddNativeProxy(const std::string& name, const Initializer<T>& initializer,
                                  std::span<const Type* const> additionalComponents = {}) {
        if (auto proxy = Find(TypeOf<T>(), name)) return static_cast<T*>(proxy);
        auto object = World::Current().CreateInactive(name);
        auto proxy = object->Add<T>();
        for (auto type : additionalComponents) object->Add(*type);
        object->SetParent(NativeProxyParent());
        object->SetLocalPosition({});
        proxies.push_back({&TypeOf<T>(), name, proxy});
        if (initializer) initializer(*proxy, object->Components());
        object->SetActive(true);
        return proxy;
    }
    template <class T>
    static T* GetOrAddNativeProxy(const std::string& name,
                                  std::span<const Type* const> additionalComponents = {}) {
        return GetOrAddNativeProxy<T>(name, nullptr, additionalComponents);
    }

    /// Destroys the proxy's scene object. Returns false if there is no such proxy.
    template <class T>
    static bool RemoveNativeProxy(const std::string& name) {
        return Remove(TypeOf<T>(), name);
    }

private:
    struct Proxy {
        const Type* type;
        std::string name;
        Ref<Component> component;
    };
    static Component* Find(const Type& type, const std::string& name);
    static bool Remove(const Type& type, const std::string& name);

    static inline Ref<SceneObject> nativeProxyParent;
    static inline std::vector<Proxy> proxies;  ///< only a few, so a linear search is fast enough
};

}  // namespace Veltrane::Native
