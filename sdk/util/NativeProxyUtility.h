#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "platform/scene/World.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Native {

/// Scene objects that the device's side calls by their names, each with a component that takes the calls.
/// They stay through scene loads.
class NativeProxyUtility {
public:
    static SceneObject* NativeProxyParent();  ///< of all of them; made when it isn't there

    template <class T>
    using Initializer = std::function<void(T& proxy, std::span<const Ref<Component>> all)>;

    /// A new one is active only when everything is in its place and the initializer has run, so that its
    /// components are created on a complete object.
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

    /// With its object; false when there was none.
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
    static inline std::vector<Proxy> proxies;  ///< a handful for the whole program
};

}  // namespace Veltrane::Native
