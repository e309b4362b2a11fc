/*
 * Starts the fetch of the remote values at the right moment of the SDK's start and patches the
 * configuration with one of them. If the start waits for the patch, Initialize() first brings up
 * the analytics and the plug-in, fetches when the plug-in is ready and sets a time limit. If not,
 * it fetches once the core is initialized. Success, failure and timeout all lead to Finish(),
 * which hands control back to the SDK through the stored callback.
 */
#include "sdk/services/remote/FirebaseRemoteConfigHandler.h"

#include "platform/core/MainThread.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/Core.h"
#include "sdk/core/CoreConfigNodes.h"
#include "sdk/log/Log.h"
#include "sdk/services/analytics/AndroidFirebase.h"
#include "sdk/services/remote/FirebaseRemoteConfigConfigNode.h"

namespace Veltrane::Firebase {

using Configuration::FirebaseRemoteConfigConfigNode;

namespace {

// A missing key is worth a warning, but an empty patch is skipped silently, because then there is
// just nothing to change.
void ApplyPatchFrom(const RemoteValues& values, const std::string& key) {
    auto patch = values.Find(key);
    if (!patch) {
        Log::Warning("Cannot apply remote diff from Firebase Remote Config. No Core Config diff with key: " +
                     key);
    } else if (!patch->empty()) {
        FirebaseRemoteConfigHandler::ApplyPatchFromRemoteConfig(*patch);
        Log::Info("Core Config patched with remote diff from Firebase Remote Config.");
    }
}

}  // namespace

void FirebaseRemoteConfigHandler::ApplyPatchFromRemoteConfig(const std::string& diff) {
    if (!diff.empty()) ConfigTools::ApplyPatch(std::string(diff));
}

bool FirebaseRemoteConfigHandler::FetchDelayedUntilConsentObtained() const {
    return Core::Config->GetConfigNode<FirebaseRemoteConfigConfigNode>()->delayFetchUntilConsent;
}

void FirebaseRemoteConfigHandler::Initialize(std::function<void()> configDownloadedCallback) {
    // Stored first, because Finish() can already be reached within this call, for example if the
    // key is empty.
    coreConfigPatchingCompletedCallback = std::move(configDownloadedCallback);
    coreDiffKey = Core::Config->GetConfigNode<FirebaseRemoteConfigConfigNode>()->coreDiffKey;
    auto isAwaited = Core::Config->GetConfigNode<ServicesFacadeConfigNode>()->waitForRemoteConfig;
    if (coreDiffKey.empty()) {
        constexpr auto text =
            "Core remote config key is empty in Firebase Remote Config Config Node. Cannot download remote "
            "diff.";
        if (isAwaited) throw std::runtime_error(text);
        Log::Warning(text);
        return Finish();
    }
    if (!isAwaited) {
        // If the core is already initialized, its signal may not come again, so the fetch starts
        // at once.
        if (Core::IsInitialized()) return Fetch();
        ready = Core::InitializationSucceeded.Add(this, &FirebaseRemoteConfigHandler::Fetch);
        return;
    }
    Log::Info("Waiting for config.");
    try {
        Analytics->Initialize();
        if (remote->IsInitialized()) return Fetch();  // an earlier start of the SDK has initialized it
        // Connected before remote->Initialize(), so that an answer given during that call isn't
        // missed.
        ready =
            remote->FirebaseRemoteConfigInitializedSuccessful.Add(this, &FirebaseRemoteConfigHandler::Fetch);
        remote->Initialize();
        GiveUpWaitingLater();
    } catch (const std::exception& error) {
        Log::ErrorFormat("Downloading Firebase Remote Config failed.\n{0}", error.what());
        // Without this, a late answer of the plug-in would still start a fetch after the failure.
        ready.Disconnect();
        Finish();
    }
}

/// Lets the SDK start after 60 seconds even if the plug-in never answers. Values that arrive later are still
/// applied.
void FirebaseRemoteConfigHandler::GiveUpWaitingLater() {
    constexpr float LongestWait = 60;  // seconds
    MainThread::Current().PostAfter(LongestWait, [known = weak_from_this()] {
        auto self = known.lock();
        // An empty callback means that Finish() has already run. If the patch came after 5
        // seconds, the timer finds nothing to do at 60.
        if (!self || !self->coreConfigPatchingCompletedCallback) return;
        Log::Error("Downloading Firebase Remote Config failed.");
        self->Finish();
    });
}

void FirebaseRemoteConfigHandler::Fetch() {
    // One start needs one fetch, so a repeated signal must not lead here again. The callbacks
    // below hold only a weak pointer, because the fetch can outlast this handler.
    ready.Disconnect();
    Log::Info("Fetching remote config.");
    auto whileLiving = [known = weak_from_this()](auto step) {
        if (auto living = known.lock()) step(*living);
    };
    remote->FetchRemoteConfig(
        [whileLiving](const RemoteValues& values) {
            whileLiving([&](auto& self) {
                // Finish() must be called even if the patch is invalid: the SDK's start may wait for it.
                RunLogged([&] { ApplyPatchFrom(values, self.coreDiffKey); }, "No config patch: ");
                self.Finish();
            });
        },
        [whileLiving] {
            whileLiving([](auto& self) {
                Log::Error("Downloading Firebase Remote Config failed.");
                self.Finish();
            });
        });
}

void FirebaseRemoteConfigHandler::Finish() {
    // The member is emptied before the call. So the callback runs once, even if the time limit
    // passes first and the fetch ends later, or if the callback itself leads back here.
    if (auto callback = std::exchange(coreConfigPatchingCompletedCallback, nullptr)) callback();
}

void FirebaseRemoteConfigHandler::Deinitialize(std::function<void()> callback) {
    // Stops a fetch that hasn't begun. The shared remote object isn't deinitialized here and keeps
    // its values.
    ready.Disconnect();
    if (callback) callback();
}

void RegisterFirebaseRemoteConfigHandler(TypeRegistry& types) {
    types.Add<FirebaseRemoteConfigHandler, Initialization::IRemoteConfigHandler>(
        "Veltrane.Firebase.FirebaseRemoteConfigHandler");
}

}  // namespace Veltrane::Firebase
