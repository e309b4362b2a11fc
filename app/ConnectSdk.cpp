#include "app/ConnectSdk.h"

#include "platform/app/App.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/ConfigTools.h"
#include "sdk/core/Core.h"
#include "sdk/core/RegisterTypes.h"
#include "sdk/util/ThreadUtility.h"

void ConnectSdk(platform::App& app) {
    Veltrane::RegisterCoreTypes(platform::TypeRegistry::Instance());
    Veltrane::ConfigTools::ConfigHash = VELTRANE_CONFIG_HASH;
    app.AfterFirstScene.Add([] {
        Veltrane::Utility::ThreadUtility::SetMainThreadId();
        Core::IsInitialized();  // the first use, when nobody was earlier
    });
}
