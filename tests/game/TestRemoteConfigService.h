#pragma once

#include "game/base/Namespaces.h"
#include "sdk/core/CoreService.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Game {

/// Answers when the test says so, with values that the test may change later.
class TestRemoteConfigService : public Veltrane::CoreService,
                                public Veltrane::Firebase::IFirebaseRemoteConfigService {
public:
    static void Describe(TypeBuilder<TestRemoteConfigService>&) {}
    void FetchRemoteConfig(std::function<void(const Values&)> success, std::function<void()> fail) override {
        succeed = [success = std::move(success)](const Values& delivered) {
            values = delivered;
            success(values);
        };
        this->fail = std::move(fail);
    }
    static inline std::function<void(const Values&)> succeed;
    static inline std::function<void()> fail;
    static inline Values values;

    Signal<>& FirebaseRemoteConfigInitializedSuccessful() override { return happened; }
    Signal<Values&>& RemoteConfigLoadingSucceeded() override { return loaded; }
    Signal<>& RemoteConfigLoadingFailed() override { return happened; }
    Signal<const Values&, const std::vector<std::string>&>& RemoteConfigUpdated() override { return updated; }
    bool IsRemoteConfigInitialized() const override { return true; }
    bool IsRemoteConfigLoaded() const override { return false; }
    bool IsFetching() const override { return false; }
    Values& RemoteConfig() override { return values; }
    void FetchRemoteConfig() override {}
    Task<const Values*> FetchRemoteConfigAsync() override { co_return nullptr; }

private:
    Signal<> happened;
    Signal<Values&> loaded;
    Signal<const Values&, const std::vector<std::string>&> updated;

protected:
    void Initialize() override {}
    void Deinitialize() override {}
};

}  // namespace Game
