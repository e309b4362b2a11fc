#pragma once

#include <functional>
#include <memory>

#include "platform/android/Android.h"
#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/ConsentPages.h"
#include "sdk/vendors/Mood.h"
#include "sdk/vendors/SimulatedPages.h"

namespace Veltrane {

/// Stands in for the plug-ins that the program has on a phone: the analytics swallow everything, remote
/// values come from a file, the player is asked for consent, and our own campaigns are shown.
class SimulatedPlugins : public AndroidStandIn {
public:
    explicit SimulatedPlugins(Mood mood);

protected:
    /// Without a player: all is granted at once, and remote values change nothing.
    enum class NoPlayer {};
    explicit SimulatedPlugins(NoPlayer) : hasPlayer(false) { AddPlugins(); }

private:
    using Listener = std::shared_ptr<JavaRef>;  ///< as told last

    void AddPlugins();
    void AddConsent();
    void AddAdvertisingId();
    void AddAnalytics();
    void AddRemoteValues();
    void AddMessages();

    /// On a thread of its own, as plug-ins do.
    void Answer(JavaRef listener, const char* method, JavaArguments arguments = {});
    void Later(std::function<void()> call);

    Mood mood = Mood::Usual;
    bool hasPlayer = true;
    ConsentPages consent;
    int questions = 0;         ///< for consent, so far
    ScopedConnection started;  ///< the SDK, for a question that waits for it
    SimulatedPages pages;
    std::shared_ptr<int> mark = std::make_shared<int>();  ///< what comes later than the end does nothing
};

/// For runs without a display, and tests.
class QuietPlugins : public SimulatedPlugins {
public:
    QuietPlugins() : SimulatedPlugins(NoPlayer()) {}
};

}  // namespace Veltrane
