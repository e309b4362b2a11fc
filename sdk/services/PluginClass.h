#pragma once

#include <mutex>
#include <string_view>

#include "platform/android/Java.h"
#include "sdk/log/Log.h"

namespace Veltrane {

/// A plug-in's Java class that a service calls. Calls before Open() and after Close() are ignored. Exceptions
/// are only logged, so that a lost event doesn't disturb the game. Any thread may use it.
class PluginClass {
public:
    void Open(JavaRef opened) { Exchange(std::move(opened)); }
    void Close() { Exchange(nullptr); }
    bool IsOpen() const { return Get() != nullptr; }

    void CallLogged(std::string_view method, const JavaArguments& arguments = {}) const {
        auto plugin = Get();
        if (!plugin) return;
        try {
            plugin->Call(method, arguments);
        } catch (const std::exception& error) {
            Log::WarningFormat("A plug-in has failed in '{0}': {1}", method, error.what());
        }
    }

private:
    JavaRef Get() const {
        std::lock_guard hold(lock);
        return plugin;
    }
    /// Replaces the object. The old one is swapped into `other`, so that it is destroyed after the lock is
    /// released and other threads don't have to wait for that.
    void Exchange(JavaRef other) {
        std::lock_guard hold(lock);
        plugin.swap(other);
    }

    mutable SpinLock lock;
    JavaRef plugin;
};

}  // namespace Veltrane
