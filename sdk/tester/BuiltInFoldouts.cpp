/*
 * Fills five sections of the tester overlay: module versions, facts about the app and device,
 * cleanup actions, custom parameters and time control. Each FillContent runs through once and adds
 * rows; labels show what was read at that moment, while buttons and sliders act later through
 * their handlers. Handlers therefore copy what they need or refer to elements that must still
 * exist when they run. The registration at the end makes the sections known to the type registry
 * under the shared foldout interface.
 */
#include "sdk/tester/BuiltInFoldouts.h"

#include <sys/utsname.h>

#include "platform/android/Android.h"
#include "platform/app/App.h"
#include "platform/core/Clock.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "platform/storage/Storage.h"
#include "sdk/core/Core.h"
#include "sdk/data/IDataService.h"
#include "sdk/host/SystemLocaleProvider.h"
#include "sdk/tester/FrameRateSlider.h"
#include "sdk/util/Application.h"
#include "sdk/util/CoreModuleInfo.h"
#include "sdk/util/Platform.h"

namespace Veltrane::TesterGUI {

using Rows = ElementFactoryExtensions;

void ModuleInfoFoldout::FillContent(IElementFactory& factory) {
    std::string all = "Core Module Versions:\n";
    auto modules = ModuleInfo::CoreModuleInfo::ModulesSorted();
    // Used for both the clipboard text and the rows, so the two always mark streams alike.
    auto streamOf = [](auto& module) {
        auto stream = module.Stream();
        return stream == "beta" ? "" : " / " + stream.value_or("");
    };
    for (auto& module : modules) {
        all += Format("{0} : {1}", module.displayName, module.Version()) + streamOf(module) + "\n";
    }
    // The text is captured by copy, because the button is pressed after this method has returned.
    Rows::AddButton(factory, "Copy versions to clipboard", [all] {
        platform::Input::Current().SetClipboardText(all);
        EngineLog::Info("Module versions Copied to clipboard:\n");
    });
    for (auto& module : modules) {
        Rows::AddCopiableValue(factory, module.displayName,
                               Format("{0} {1}", module.id, module.Version()) + streamOf(module));
    }
}

void BasicAppInfoFoldout::FillContent(IElementFactory& factory) {
    auto& facts = Device::Current().facts;
    auto& program = Device::Current().program;
    Rows::AddLabel(factory, "Region: " + facts.region);
    Rows::AddLabel(factory, "System language: " + facts.language);
    Rows::AddLabel(factory, "Platform: " + std::string(Platform::CurrentPlatformName()));
    if (!facts.installer.empty()) Rows::AddLabel(factory, "Installer: " + facts.installer);
    Rows::AddLabel(factory, Format("Company name: {0}", program.maker));
    Rows::AddCopiableValue(factory, "Product Name", program.name);
    // The engine is part of the program, so it has the program's version number.
    Rows::AddCopiableValue(factory, "Engine version", program.version);
    // Zeroed first, so the texts are empty rather than random memory if uname fails.
    utsname system{};
    uname(&system);
    Rows::AddCopiableValue(factory, "Operating system", Format("{0} {1}", system.sysname, system.release));
    Rows::AddCopiableValue(factory, "Version:", program.version);
    Rows::AddCopiableValue(factory, "Persistent Data Path", Host::Application::PersistentDataPath());
    Rows::AddCopiableValue(factory, "Console log path", "standard error");
}

namespace {

/// Deletes all files except the key-value store, which is in the same folder and has its own button.
void ClearPersistentData() {
    namespace fs = std::filesystem;
    constexpr std::string_view Store = "storage";
    fs::path folder = Host::Application::PersistentDataPath();
    // The directory iterator would throw for a folder that doesn't exist.
    if (!Files::FolderExists(folder)) return;
    // Paths are collected first and deleted afterwards, because it is unspecified whether a
    // running directory iterator notices entries removed meanwhile.
    std::vector<fs::path> found;
    for (auto& entry : fs::directory_iterator(folder)) {
        // Compares only the beginning of the name, so an entry such as "storage.bak" is spared
        // too.
        if (!entry.path().filename().string().starts_with(Store)) found.push_back(entry.path());
    }
    for (auto& path : found) fs::remove_all(path);
}

}  // namespace

void CleanupFoldout::FillContent(IElementFactory& factory) {
    auto path = Host::Application::PersistentDataPath();
    Rows::AddLabel(factory, path);
    // The factory is captured by reference and must live as long as the button. The path is copied
    // for the message only; ClearPersistentData asks for the folder itself.
    Rows::AddButton(factory, "Clear Persistent Data Path", [&factory, path] {
        factory.LogResult("Deleting everything in " + path);
        ClearPersistentData();
    });
    Rows::AddButton(factory, "Clear stored values", [&factory] {
        // Otherwise the SDK would store its save data again when the program ends.
        if (Core::Data) Core::Data->ClearAll();
        Storage::Current().DeleteAll();
        // Saving comes after the deletion, so that the emptied store is what gets saved.
        Storage::Current().Save();
        factory.LogResult("The key-value store was cleared");
    });
    Rows::AddButton(factory, "CrashTest", [&factory] {
        factory.LogResult("Starting crash test (Android only)");
        Android::Current().Crash();
    });
    Rows::AddConfirmation(factory, "Quit", [] { platform::App::Current().Quit(); });
    Rows::AddButton(factory, "Core Reinit", [] {
        EngineLog::Info("Re-initializing Core");
        // The game's windows are destroyed with the SDK. Loading the scene again creates new ones.
        auto load = [](bool hasStarted) {
            // Without a successful start the scene isn't loaded again.
            if (hasStarted) World::Current().Load(World::Current().ActiveScene()->Name());
        };
        // Initialize is handed over as the callback of Deinitialize instead of being called after
        // it, so the new start waits for the shutdown to report back.
        Core::Deinitialize([load] { Core::Initialize(load); });
    });
}

void CustomParameters::Describe(TypeBuilder<CustomParameters>& type) {
    type.With(DefaultVisibilityAttribute{false});
}

void CustomParameters::FillContent(IElementFactory& factory) {
    auto parameters = World::Current().FindAll<ICustomParameter>();
    if (parameters.empty()) {
        Rows::AddLabel(factory, "No custom parameter listeners found \n Add ParameterReceiver to the scene");
        factory.Content()->SetShown(false);
        return;
    }
    for (auto parameter : parameters) {
        // Only a parameter that is also a component gets this caption. The slider has an empty
        // title, so other parameters appear without a name.
        if (dynamic_cast<Component*>(parameter))
            Rows::AddLabel(factory, "[" + parameter->Name() + "] " + parameter->ParameterName());
        auto range = parameter->Range();
        // range.x is the lower end and range.y the upper. A value above the range starts at its
        // end: 15 in a range of 0 to 10 gives 10. Values below the range are passed on unchanged.
        auto slider = factory.GetSlider("", range.x, range.y, std::min(parameter->Value(), range.y));
        slider->ValueChanged.Add([living = platform::Ref<ICustomParameter>(parameter)](float value) {
            // The object behind the parameter may be gone by the time the slider moves.
            if (living) living->SetValue(value);
        });
        factory.Add(slider);
    }
}

void TimeFoldout::FillContent(IElementFactory& factory) {
    auto label = Rows::AddLabel(factory, "Time scale:");
    auto scale = factory.GetSlider("Time Scale:", 0, 2, Clock::Current().Scale());
    scale->ValueChanged.Add([label](float value) {
        Clock::Current().SetScale(value);
        // Reads the scale back from the clock, so the label shows what is in effect rather than
        // what was asked for.
        label->SetText(Format("Time scale: {0}", Clock::Current().Scale()));
    });
    factory.Add(scale);
    auto rateLabel = Rows::AddLabel(factory, "Target Frame Rate");
    AddFrameRateSlider(factory,
                       [rateLabel](int rate) { rateLabel->SetText(Format("Target Frame Rate ={0}", rate)); });
    // Sets the clock directly instead of going through the slider, so a scale beyond the slider's
    // range still works: the last button gives the clock 4 although the slider ends at 2. The
    // slider is captured as a bare pointer and must outlive the button.
    auto addKey = [&](const char* text, float value) {
        Rows::AddButton(factory, text, [scale = scale.get(), value] {
            Clock::Current().SetScale(value);
            scale->SetValueSilently(value);
        });
    };
    addKey("Freeze time", 0);
    addKey("Normal time", 1);
    addKey("Time Scale=0.25", 0.25f);
    addKey("Time Scale=2", 2);
    addKey("Time Scale=4", 4);
}

// Each section is registered under its full name as text, so renaming a class doesn't change its
// registered name unless the string is edited too.
void RegisterBuiltInFoldouts(TypeRegistry& types) {
    types.Add<ModuleInfoFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.ModuleInfoFoldout");
    types.Add<BasicAppInfoFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.BasicAppInfoFoldout");
    types.Add<CleanupFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.CleanupFoldout");
    types.Add<CustomParameters, ITesterGUIFoldout>("Veltrane.TesterGUI.CustomParameters");
    types.Add<TimeFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.TimeFoldout");
}

}  // namespace Veltrane::TesterGUI
