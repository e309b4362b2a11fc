/*
 * Fills the type registry with the SDK's types, one group after another, and arranges for the SDK
 * to start. The services, business and CrossPromo groups are left out when Android::Exists() is
 * false. The configuration hash is stored at once, but the start waits in a handler of
 * App::AfterFirstScene, so the caller can still register its own types in between.
 */
#include "sdk/ConnectSdk.h"

#include "platform/android/Android.h"
#include "platform/app/App.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/ads/RegisterTypes.h"
#include "sdk/assets/RegisterTypes.h"
#include "sdk/audio/RegisterTypes.h"
#include "sdk/business/RegisterTypes.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/controls/RegisterTypes.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/RegisterTypes.h"
#include "sdk/data/RegisterTypes.h"
#include "sdk/dialogs/RegisterTypes.h"
#include "sdk/effects/RegisterTypes.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/localization/RegisterTypes.h"
#include "sdk/services/RegisterTypes.h"
#include "sdk/tester/RegisterTypes.h"
#include "sdk/ui/RegisterTypes.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane {

void ConnectSdk(App& app, std::string configHash) {
    auto& types = TypeRegistry::Instance();
    // Read once, so that the three groups that depend on it are either all registered or all left
    // out.
    auto hasVendors = Android::Exists();
    RegisterCoreTypes(types);
    if (hasVendors) RegisterServicesTypes(types);
    Advertisements::RegisterAdsTypes(types);
    if (hasVendors) BusinessLogic::RegisterBusinessTypes(types);
    Events::RegisterEventTypes(types);
    Assets::RegisterAssetsTypes(types);
    if (hasVendors) CrossPromo::RegisterCrossPromoTypes(types);
    Data::RegisterDataTypes(types);
    Localization::RegisterLocalizationTypes(types);
    Effects::RegisterEffectTypes(types);
    Effects::ServeEffectData(Resources::Current(), World::Current());
    Audio::RegisterAudioTypes(types);
    UI::RegisterUITypes(types);
    UI::RegisterControlTypes(types);
    UI::RegisterDialogTypes(types);
    TesterGUI::RegisterTesterTypes(types);
    ConfigTools::ConfigHash = std::move(configHash);
    app.AfterFirstScene.Add([] {
        // Comes first, so that the id is already set if Core starts on the next line.
        Utility::ThreadUtility::SetMainThreadId();
        Core::IsInitialized();  // the first use of Core starts the SDK
    });
}

}  // namespace Veltrane
