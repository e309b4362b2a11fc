#pragma once

#include <gmock/gmock.h>

#include "platform/core/TypeRegistry.h"
#include "sdk/ads/AdvertisementsService.h"
#include "sdk/ads/RegisterTypes.h"
#include "sdk/ads/StateEventBase.h"
#include "sdk/ads/units/RegisterAdUnit.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHostService.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/services/RegisterTypes.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Advertisements {

/// An ad unit of the tests' own, whose providers do what the test says.
class ITestAdResult : public virtual IAdResult {};
class TestAdResult : public AdResultBase, public ITestAdResult {
public:
    using AdResultBase::AdResultBase;
};
class TestController : public AdUnitController<ITestAdResult> {
protected:
    Result GetDefaultResult() override { return std::make_shared<TestAdResult>(currentPlacement); }
};

class ScriptedProvider : public StateEventBase, public IAdUnitProvider<ITestAdResult> {
public:
    std::shared_ptr<ITestAdResult> CurrentResult() override { return result; }
    void Initialize() override {}
    void Deinitialize() override {}
    void Prepare(const std::string&) override {
        ++preparations;
        if (preparing) preparing();
    }
    void Show(const std::string& placement) override {
        result = std::make_shared<TestAdResult>(placement);
        if (showing) showing();
    }
    bool IsReady() const override { return isReady; }
    double ExpectedRevenue() const override { return revenue; }

    void Tell(AdState state) {
        isReady = state == AdState::Ready;
        SetState(state);
    }

    std::shared_ptr<ITestAdResult> result;
    std::function<void()> preparing, showing;
    bool isReady = false;
    double revenue = 0;
    int preparations = 0;
};

class ScriptedPaidProvider : public ScriptedProvider, public IPlacementCap {
public:
    bool IsCapped(const std::string&) const override { return isCapped; }
    bool isCapped = false;
};

class ScriptedCrossPromoProvider : public ScriptedProvider, public ICrossPromoProvider {
public:
    void AddTrackingParameter(const std::string&, const std::string& value) override { tag = value; }
    std::string tag;
};

inline void RegisterTestUnit(TypeRegistry& types) {
    RegisterCoreTypes(types);
    RegisterServicesTypes(types);
    RegisterAdsTypes(types);
    types.InAssembly("Tests");
    types.AddInterface<ITestAdResult, IAdResult>("Tests.ITestAdResult");
    RegisterAdUnit<ITestAdResult>(types);
    types.Add<TestController, AdUnitController<ITestAdResult>>("Tests.TestController");
    types.Add<ScriptedPaidProvider, IAdUnitProvider<ITestAdResult>>("Tests.ScriptedPaidProvider");
    types.Add<ScriptedCrossPromoProvider, IAdUnitProvider<ITestAdResult>, ICrossPromoProvider>(
        "Tests.ScriptedCrossPromoProvider");
}

/// The SDK with the ads service alone.
class AdsTest : public testing::Test {
protected:
    AdsTest() { RegisterTestUnit(TypeRegistry::Instance()); }
    ~AdsTest() override { Core::Reset(); }

    void Start(const char* config, std::vector<const Type*> others = {}) {
        Resources::Current().Provide("Core/config", config);
        others.insert(others.end(),
                      {&TypeOf<Host::IBehaviourHostService>(), &TypeOf<Host::BehaviourHostService>(),
                       &TypeOf<AdvertisementsService>()});
        Core::Reset(others);
        ads = Core::GetService<IAdvertisementsService>();
    }

    TestApp app;
    LogCapture log;
    IAdvertisementsService* ads = nullptr;
};

}  // namespace Veltrane::Advertisements
