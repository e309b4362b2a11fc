#pragma once

#include "platform/core/Action.h"
#include "platform/core/Signal.h"
#include "sdk/localization/ILocalizationService.h"

namespace Veltrane::Localization {

/// Tells when texts have to be looked up again: the SDK is ready, for the first time or after a restart, or
/// has another language.
class LanguageFollower : private ILanguageChangeObserver {
public:
    explicit LanguageFollower(Action<> changed) : changed(std::move(changed)) {}
    LanguageFollower(const LanguageFollower&) = delete;
    LanguageFollower& operator=(const LanguageFollower&) = delete;
    ~LanguageFollower() override { End(); }

    void Begin();  ///< doesn't tell of the present language
    void End();
    bool RegisteredInLocalizationService() const { return service != nullptr; }

    /// None until its texts can be asked for.
    static ILocalizationService* ReadyService();

private:
    void Register();
    void OnRegisteredToLanguageChanges() override {}
    void OnUnregisteredFromLanguageChanges() override { service = nullptr; }
    void OnLanguageChanged(const ILanguage&) override { changed(); }

    Action<> changed;
    ILocalizationService* service = nullptr;  ///< tells its observers before it goes
    ScopedConnection starts;
};

}  // namespace Veltrane::Localization
