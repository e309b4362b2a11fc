#include <iostream>

#include "platform/app/App.h"
#include "platform/core/TypeRegistry.h"
#include "platform/desktop/Window.h"
#include "sdk/ConnectSdk.h"
#include "sdk/core/Core.h"
#include "sdk/util/CoreModuleInfo.h"
#include "sdk/vendors/Vendors.h"
#include "tests/program/LemonadeStand.h"

using namespace platform;

/// Opens the lemonade stand without a display, prints the versions of the SDK's modules, and sells a glass.
/// Start it in the folder that contains "assets".
int main() {
    Veltrane::Vendors vendors;
    App app(AppSetup({.name = "Lemonade",
                      .maker = "Lemonade stands",
                      .packageId = "com.example.lemonade",
                      .version = STAND_VERSION}));
    Veltrane::ConnectSdk(app, VELTRANE_CONFIG_HASH);
    Lemonade::RegisterLemonadeTypes(TypeRegistry::Instance());
    Window window(app, Device::Current().program.name, Window::Place::Offscreen);
    if (!app.Start("Stand")) return 1;
    while (!app.IsQuitting()) {
        window.ReadEvents();
        app.BeginFrame();
        window.Draw();
        app.EndFrame();
        if (!Core::IsInitialized()) continue;
        for (auto& module : Veltrane::ModuleInfo::CoreModuleInfo::ModulesSorted())
            std::cout << module.displayName << ' ' << module.Version().ToString() << '\n';
        Lemonade::Stand::SellGlass();
        app.Quit(Core::Stand->Coins() > 0 ? 0 : 1);
    }
    return app.ExitCode();
}
