#pragma once

#include "platform/core/Action.h"
#include "platform/core/Signal.h"
#include "sdk/localization/ILocalizationService.h"

namespace Veltrane::Localization {

/// Calls a function whenever texts have to be translated again: when the SDK has started or restarted, and
/// when the language has changed.
class LanguageFollower : private ILanguageChangeObserver {
public:
    explicit LanguageFollower(Action<> changed) : changed(std::move(changed)) {}
    LanguageFollower(const LanguageFollower&) = delete;
    LanguageFollower& operator=(const LanguageFollower&) = delete;
    ~LanguageFollower() override { End(); }

    void Begin();  ///< calls the function at each change from now on, but not within Begin() itself
    void End();
    bool RegisteredInLocalizationService() const { return service != nullptr; }

    /// The localization service, or null if it hasn't started.
    static ILocalizationService* ReadyService();

private:
    void Register();
    void OnRegisteredToLanguageChanges() override {}
    void OnUnregisteredFromLanguageChanges() override { service = nullptr; }
    void OnLanguageChanged(const ILanguage&) override { changed(); }

    Action<> changed;
    /// The service that notifies this object. Null while not registered: the service unregisters its
    /// observers when it stops.
    ILocalizationService* service = nullptr;
    ScopedConnection starts;
};

}  // namespace Veltrane::Localization
