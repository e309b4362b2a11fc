#include "game/monetisation/GadsmeBinding.h"

#include <algorithm>

#include "game/base/ComponentExtensions.h"
#include "game/base/IAdvertisements.h"
#include "game/base/RemoteValue.h"
#include "game/monetisation/DisplayAppController.h"
#include "game/monetisation/DisplayAppCrossPromoConfig.h"
#include "game/monetisation/GadsmePointerBlockHelper.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/world/controls/CameraManager.h"
#include "platform/core/Random.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/vendors/BillboardKit.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

void GadsmeBinding::Describe(TypeBuilder<GadsmeBinding>& type) {
    type.Field<&GadsmeBinding::forceClicableOnGameplay>()
        .Field<&GadsmeBinding::useOnlyCP>()
        .Field<&GadsmeBinding::useAllAvailableCP>()
        .Field<&GadsmeBinding::gadsmeCamera>()
        .Field<&GadsmeBinding::gadsmeCameraUI>()
        .Field<&GadsmeBinding::crossPromoOrder>()
        .Method("SetGadsmeCamera", [](GadsmeBinding& boards,
                                      const Ref<Camera>& camera) { boards.SetGadsmeCamera(camera.Get()); })
        .Method("SwitchCameraToUI", &GadsmeBinding::SwitchCameraToUI)
        .Method("SetInteractions", &GadsmeBinding::SetInteractions)
        .Method("SetCustomBlock", &GadsmeBinding::SetCustomBlock)
        .Method("SetClicableStateInSDK", &GadsmeBinding::SetClicableStateInSDK)
        .Method("CrossPromoClicked", [](GadsmeBinding& boards, const std::string& displayApp) {
            if (auto type = DisplayAppTypeIDs::Instance().Find(displayApp)) boards.CrossPromoClicked(*type);
        });
}

void GadsmeBinding::OnCreate() {
    SceneSingleton::OnCreate();
    CameraManager::OnActiveCamera.Add(this, &GadsmeBinding::SetGadsmeCamera);
    GadsmePointerBlockHelper::IsPointerBlockEvent.Add(this, &GadsmeBinding::SetCustomBlock);
    IAdvertisements::InitializationEvent.Add(this, &GadsmeBinding::ZQPluginsBindingInitialized);
    pointerBlock = SceneObjectExtensions::GetOrAddComponent<GadsmePointerBlockHelper>(Owner());
    pointerBlock->EnableCheckingInput(true, true);
}

void GadsmeBinding::OnStart() {
    if (Core::UI) {
        Core::UI->WindowFocused().Add(this, &GadsmeBinding::WindowFocusedHandle);
    }
    if (BillboardKit::Exists()) {
        auto& kit = BillboardKit::Current();
        // If an earlier scene has initialized the kit, billboards can be tapped at once.
        kit.areClickable = kit.IsInitialized();
        if (!kit.IsInitialized()) kit.Initialize();
    }
    SetGadsmeCamera(gadsmeCamera ? gadsmeCamera.Get() : Scenery::Current().CurrentCamera());
    StartRoutine(WaitForValues(*this));
}

Routine GadsmeBinding::WaitForValues(GadsmeBinding& self) {
    co_yield NextFrame();
    if (IAdvertisements::IsReady()) self.ZQPluginsBindingInitialized();
}

void GadsmeBinding::ZQPluginsBindingInitialized() {
    if (std::exchange(isInitialized, true)) return;
    isGadsmeEnabled = RemoteValue::GetParameter("GADSME_ENABLED", true) && !IAdvertisements::isInReview;
    IsGADSMEEnabled = isGadsmeEnabled;
    onlyCP = RemoteValue::GetParameter("GADSME_USE_ONLY_CP", useOnlyCP);
    areClicable = RemoteValue::GetParameter("GADSME_FORCE_CLICABLE_ON_GAMEPLAY", forceClicableOnGameplay);
    if (isGadsmeEnabled) InitCrossPromoButtons();
    auto window = Core::UI ? Core::UI->GetCurrentFocusedWindow() : nullptr;
    window ? WindowFocusedHandle(*window) : SetInteractions(false, false);
    IsInitializedEvent.RaiseLogged(ListenerError, isGadsmeEnabled, onlyCP, areClicable);
}

/// Collects our games for billboards. The remote list replaces the one in the scene file. If
/// useAllAvailableCP is true, all our other games follow. A remote value can replace this flag, too. Games
/// without a link to the store are left out.
void GadsmeBinding::InitCrossPromoButtons() {
    std::vector<std::string> order;
    auto& types = DisplayAppTypeIDs::Instance();
    for (auto& name : RemoteValue::GetSplitParameters(';', "GADSME_CROSSPROMO_ORDER", "")) {
        if (auto type = types.Find(name, true)) {
            if (*type != DisplayAppEnumType::NONE) order.push_back(types.NameOf(*type));
        } else {
            EngineLog::Error("[VORNE] [GadsmeBinding] Cross Promo order: there is no \"" + name + "\"");
        }
    }
    if (!order.empty()) crossPromoOrder = order;
    if (RemoteValue::GetParameter("GADSME_USE_ALL_CROSSPROMO", useAllAvailableCP)) {
        for (auto info : DisplayAppCrossPromoConfig::Instance().AllAvailableIconInfos())
            crossPromoOrder.push_back(info->AppTypeID);
    }
    std::vector<std::string> available;
    for (auto& typeId : crossPromoOrder) {
        auto isRepeat = std::ranges::find(available, typeId) != available.end();
        if (!isRepeat && DisplayAppCrossPromo::IsUrlIconAvailable(typeId)) available.push_back(typeId);
    }
    crossPromoOrder = available;
}

DisplayAppCrossPromoInfo* GadsmeBinding::GetCrossPromoInfo() {
    if (crossPromoOrder.empty()) return nullptr;
    if (crossPromoPool->empty()) crossPromoPool = crossPromoOrder;
    auto next =
        crossPromoPool->begin() + Random::Current().Range(0, static_cast<int>(crossPromoPool->size()));
    auto typeId = *next;
    crossPromoPool->erase(next);
    return DisplayAppCrossPromoConfig::Instance().GetAppSettingsInfo(typeId);
}

void GadsmeBinding::CrossPromoClicked(DisplayAppEnumType displayApp) {
    auto canBeTapped =
        !GadsmePointerBlockHelper::blockGadsme && interactionsState == true && !touchBlockedState;
    if (canBeTapped && displayApp != DisplayAppEnumType::NONE)
        DisplayAppController::DisplayAppPage(displayApp, "gadsme_billboard");
}

void GadsmeBinding::SetGadsmeCamera(Camera* value) {
    gadsmeCamera = value;
    pointerBlock->UpdateGadsmeCamera(value);
    if (BillboardKit::Exists()) BillboardKit::Current().camera = value;
}

void GadsmeBinding::SwitchCameraToUI() {
    if (gadsmeCameraUI) SetGadsmeCamera(gadsmeCameraUI);
}

void GadsmeBinding::WindowFocusedHandle(const Veltrane::UI::IFocusable& window) {
    auto isPlaying = dynamic_cast<const GameplayWindow*>(&window) && window.IsFocused();
    GadsmePointerBlockHelper::blockGadsme = !isPlaying;
    SetInteractions(isPlaying && isGadsmeEnabled, false);
}

void GadsmeBinding::SetInteractions(bool state, bool fromGameplay) {
    auto areOn = state || (areClicable && fromGameplay);
    if (std::exchange(interactionsState, areOn) == areOn) return;
    pointerBlock->EnableCheckingInput(areOn, true);
    SetClicableStateInSDK(areOn && !touchBlockedState);
}

void GadsmeBinding::SetCustomBlock(bool isBlocked) {
    if (std::exchange(touchBlockedState, isBlocked) != isBlocked)
        SetClicableStateInSDK(interactionsState == true && !isBlocked);
}

void GadsmeBinding::SetClicableStateInSDK(bool state) {
    if (BillboardKit::Exists()) BillboardKit::Current().areClickable = state;
}

void RegisterGadsmeBinding(TypeRegistry& types) { AddComponent<GadsmeBinding>(types, "Game.GadsmeBinding"); }

}  // namespace Game
