#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "sdk/ads/AdControllers.h"
#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/core/Core.h"

namespace Veltrane::Advertisements {

/// Access to an ad unit's controller without knowing the type of its results. The overlay for testers uses
/// it, see sdk/tester.
class AdUnitAccess {
public:
    using Tell = std::function<void(const std::string& message)>;
    virtual ~AdUnitAccess() = default;

    virtual IAdUnitControllerBase* Controller() const = 0;  ///< null if the ad unit has no controller
    virtual std::vector<std::shared_ptr<IAdProvider>> Providers() const = 0;
    virtual std::shared_ptr<IAdProvider> CurrentProvider() const = 0;
    virtual void Prepare(std::function<void(bool)> callback, const std::string& placement) = 0;
    /// The callback gets the result as text.
    virtual void Show(Tell callback, const std::string& placement) = 0;
    /// Reports the controller's events as text, until the returned connections are destroyed.
    virtual std::vector<ScopedConnection> Listen(const Tell& tell) = 0;
};

/// The result of Show() as text. For rewarded advertisements it begins with "WasRewarded:True " or
/// "WasRewarded:False ".
std::string DescribeShown(const IAdResult& result);
/// The result in a Finished event as text: success, reward, click, and the provider's class.
std::string DescribeFinished(const IAdResult& result);

template <class T>
class AdUnitAccessOf : public AdUnitAccess {
public:
    AdUnitAccessOf() {
        auto service = Core::GetService<IAdvertisementsService>();
        if (service) controller = service->GetAdUnitController<T>();
    }

    IAdUnitControllerBase* Controller() const override { return controller.get(); }
    std::vector<std::shared_ptr<IAdProvider>> Providers() const override {
        if (!controller) return {};
        return {controller->Providers().begin(), controller->Providers().end()};
    }
    std::shared_ptr<IAdProvider> CurrentProvider() const override {
        return controller ? controller->CurrentProvider() : nullptr;
    }
    void Prepare(std::function<void(bool)> callback, const std::string& placement) override {
        if (controller) controller->Prepare(std::move(callback), placement);
    }
    void Show(Tell callback, const std::string& placement) override {
        if (!controller) return;
        controller->Show(
            [callback = std::move(callback)](const std::shared_ptr<T>& result) {
                if (result) callback(DescribeShown(*result));
            },
            placement);
    }
    std::vector<ScopedConnection> Listen(const Tell& tell) override {
        std::vector<ScopedConnection> all;
        if (!controller) return all;
        auto listen = [&](Signal<>& event, const char* name) {
            all.emplace_back(event.Add([tell, name] { tell(std::string(name) + " event"); }));
        };
        listen(controller->Ready, "Ready");
        listen(controller->Showing, "Showing");
        listen(controller->Clicked, "Clicked");
        listen(controller->WillShow, "WillShow");
        listen(controller->ShowFailed, "ShowFailed");
        listen(controller->PrepareFailed, "PrepareFailed");
        all.emplace_back(controller->Finished.Add([tell](const std::shared_ptr<T>& result) {
            if (result) tell(DescribeFinished(*result));
        }));
        return all;
    }

private:
    std::shared_ptr<IAdUnitController<T>> controller;
};

}  // namespace Veltrane::Advertisements
