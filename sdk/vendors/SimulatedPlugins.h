#pragma once

#include <functional>
#include <memory>

#include "platform/android/Android.h"
#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/ConsentPages.h"
#include "sdk/vendors/SimulatedPages.h"
#include "sdk/vendors/VendorBehaviour.h"

namespace Veltrane {

/// Simulates the plug-ins that the program has on a phone. Analytics events are ignored, remote values come
/// from the resource "Vendors/remote-values", ConsentPages asks for consent, and SimulatedPages shows our own
/// campaigns.
class SimulatedPlugins : public AndroidStandIn {
public:
    explicit SimulatedPlugins(VendorBehaviour behaviour);

protected:
    /// Selects the constructor for runs in which nobody plays, for example tests. Consent is then given at
    /// once, and the fetched remote values don't change the configuration.
    enum class NoPlayer {};
    explicit SimulatedPlugins(NoPlayer) : hasPlayer(false) { AddPlugins(); }

private:
    using Listener = std::shared_ptr<JavaRef>;  ///< holds the Java listener that the SDK set last

    void AddPlugins();
    void AddConsent();
    void AddAdvertisingId();
    void AddAnalytics();
    void AddRemoteValues();
    void AddMessages();

    /// Calls a method of the listener on another thread, like real plug-ins. If `hasPlayer` is false, calls
    /// it at once on this thread.
    void Answer(JavaRef listener, const char* method, JavaArguments arguments = {});
    void Later(std::function<void()> call);
    void OpenWhenStarted(std::function<void()> open);

    VendorBehaviour behaviour = VendorBehaviour::Usual;
    bool hasPlayer = true;
    ConsentPages consent;
    std::vector<std::function<void()>> early;  ///< calls that wait for the start of the SDK
    int restarts = 0;                          ///< how often the SDK has stopped so far
    ScopedConnection started, restart;
    SimulatedPages pages;
    /// Timers hold a weak_ptr to it, and do nothing once this object is destroyed.
    std::shared_ptr<int> lifetime = std::make_shared<int>();
};

/// Simulated plug-ins for tests and for runs without a display.
class QuietPlugins : public SimulatedPlugins {
public:
    QuietPlugins() : SimulatedPlugins(NoPlayer()) {}
};

}  // namespace Veltrane
