/*
 * Builds a foldout for each ad unit type of the build, with buttons that call its controller, a
 * log, and a status block that is refreshed every 100 milliseconds. A TesterGUIAdUnitTester lives
 * only while its constructor runs, so the buttons and refresh functions hold their own shared copy
 * of the unit's access. Calls and their results reach the log through a weak pointer, and the log
 * drops them while its foldout is closed. The status block polls the controller and its providers
 * instead of listening to events.
 */
#include "sdk/tester/ads/TesterGUIAdUnitTester.h"

#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "sdk/ads/AdUnits.h"
#include "sdk/ads/AdvertisementsConfigNode.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/config/Config.h"
#include "sdk/log/Log.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::Advertisements {

using namespace TesterGUI;
using Rows = ElementFactoryExtensions;

namespace {

constexpr auto Placement = "default", StatusPlacement = "testergui";
constexpr int StatusRefreshTime = 100;  // milliseconds between two updates of the status
constexpr float LabelOpacity = 0.7f;
constexpr Color SelectedProviderColor{0.6f, 0.3f, 0.7f, 0.8f}, NoColor{1, 0, 0, 0};

std::string TimeTag() { return Format("(t={0:F2}s)", Clock::Current().RealTime()); }

// Removes only the first occurrence, so Without("BannerProvider", "Provider") gives "Banner". If
// the part is empty or not found, the text comes back unchanged.
std::string Without(std::string text, std::string_view part) {
    auto at = part.empty() ? text.npos : text.find(part);
    return at == text.npos ? text : text.erase(at, part.size());
}

std::string StateText(const IAdState& state) { return Format("{0}", NameOf(state.State())); }

// Creates the access class for this unit type by its registered name. The generic type must be
// registered for the unit, because the result of the lookup is dereferenced directly.
std::shared_ptr<AdUnitAccess> AccessTo(const Type& unit) {
    auto& type = *FindGenericType("Veltrane.Advertisements.AdUnitAccessOf`1", unit);
    auto made = type.Create();
    // Shares ownership with `made` but points to its AdUnitAccess base, whose address Cast()
    // finds. The whole object is therefore kept alive and is destroyed as the type it was created
    // as.
    return {made, static_cast<AdUnitAccess*>(type.Cast(made.get(), TypeOf<AdUnitAccess>()))};
}

}  // namespace

// The log of an ad unit

AdUnitControllerLogFoldout::AdUnitControllerLogFoldout(IElementFactory& factory, AdUnitAccess& unit)
    : LogFoldout(factory, "", true), section(factory.Foldout()) {
    constexpr int Many = 200;
    SetCapacity(Many);
    // The callback captures a bare `this`, so the connections are stored in this object and must
    // not outlive it.
    events = unit.Listen([this](const std::string& message) { LogIncoming(message); });
}

void AdUnitControllerLogFoldout::Log(const std::string& message) {
    // The foldout is held weakly, and a message that comes after its destruction is dropped like
    // one that comes while it is closed.
    auto around = section.lock();
    if (around && around->IsOpen()) LogFoldout::Log(message);
}

std::string AdUnitControllerLogFoldout::TimeText() const {
    return Format("{0:F3}s", Clock::Current().RealTime());
}

// The buttons and the state of one ad unit

TesterGUIAdUnitTester::TesterGUIAdUnitTester(IElementFactory& factory, const Type& unit, std::string name)
    : access(AccessTo(unit)), name(std::move(name)) {
    auto prefix = "[TesterGUIAdUnitTester:" + unit.Name() + "] ";
    if (!access->Controller()) Log::Error(prefix + "Controller was not returned");
    auto config =
        Core::Config ? Core::Config->GetConfigNode<Configuration::AdvertisementsConfigNode>() : nullptr;
    if (!config) Log::Error(prefix + "Config node was not returned");
    auto section = Rows::AddSubFactory(factory, this->name);
    // The log must exist before AddKeys() runs, because the buttons take a weak pointer to it
    // there. It is added to the section afterwards, so that it stands below the buttons.
    log = std::make_shared<AdUnitControllerLogFoldout>(*section, *access);
    // Without a config node, the unit is shown as not preparing itself.
    AddKeys(*section, config && config->GetConfigForAdUnit(unit).autoPrepare);
    section->Add(log);
    if (this->name != "Banner") AddStatus(*section, unit);
}

void TesterGUIAdUnitTester::AddKeys(IElementFactory& section, bool preparesItself) {
    // A weak pointer, because callbacks may come after the overlay was hidden and the log destroyed.
    std::weak_ptr<AdUnitControllerLogFoldout> weak = log;
    auto tell = [weak](const std::string& message) {
        if (auto living = weak.lock()) living->LogIncoming(message);
    };
    auto send = [weak](const std::string& message) {
        if (auto living = weak.lock()) living->LogSent(message);
    };
    auto isRewarded = name == "Rewarded";
    // `unit = access` and `name = name` copy the members. A plain [=] would capture `this`, and
    // the tester is already destroyed when somebody clicks.
    Rows::AddButton(section, "Show()", [=, unit = access, name = name] {
        send(Format("Called: Show(OnShowResult,\"{0}\");", Placement));
        unit->Show(
            [=](const std::string& result) {
                tell(Format(
                    isRewarded ? "ShowResult Callback: {0} {1} {2}" : "ShowResult Callback for {0} {1} {2}",
                    name, result, TimeTag()));
            },
            Placement);
    });
    auto prepare = Rows::AddButton(section, "Prepare()", [=, unit = access, name = name] {
        send(Format("Called: .Prepare(OnPrepare,\"{0}\");", Placement));
        unit->Prepare(
            [=](bool isReady) {
                tell(Format("PrepareResult Callback for {0} Ready : {1} {2}", name, isReady, TimeTag()));
            },
            Placement);
    });
    // Only the look changes: the button still calls Prepare() when the unit prepares itself.
    if (preparesItself) prepare->SetOpacity(0.8f);
    Rows::AddLabel(section, preparesItself ? "Auto prepare: Enabled" : "Auto prepare: Disabled");
    if (name != "Banner") return;
    Rows::AddLabel(section, "Hide:");
    Rows::AddButton(section, "Hide()", [=, unit = access] {
        send("Called: Hide();");
        // The cast gives null if there is no controller or if it is not a banner controller. The
        // click then only leaves its line in the log.
        if (auto banner = dynamic_cast<IBannerController*>(unit->Controller())) banner->Hide();
    });
    Rows::AddButton(section, "Destroy()", [=, unit = access] {
        send("Called: Destroy()");
        if (auto banner = dynamic_cast<IBannerController*>(unit->Controller())) banner->Destroy();
    });
}

void TesterGUIAdUnitTester::AddStatus(IElementFactory& section, const Type& unit) const {
    // Shortens the type's name step by step: a type named IRewardedAdResult becomes IRewardedAd,
    // then IRewarded, then Rewarded. With that, shortName() turns a provider class named
    // FooRewardedProvider into Foo.
    auto unitName = Without(Without(unit.Name(), "Result"), "Ad");
    if (unitName.starts_with('I')) unitName.erase(0, 1);
    auto shortName = [unitName](const IAdProvider& provider) {
        return Without(Without(ClassNameOf(provider), unitName), "Provider");
    };
    auto status = Rows::AddSubFactory(section, "Controller Status " + unitName);

    // Keeps each provider together with its label, so that the refresh function below can mark the
    // active one.
    std::vector<std::pair<std::shared_ptr<IAdProvider>, std::shared_ptr<Label>>> providers;
    for (auto& provider : access->Providers()) {
        auto label = std::make_shared<Label>(shortName(*provider), UIStyles::markedLabel);
        label->SetOpacity(LabelOpacity);
        status->Add(label);
        providers.emplace_back(provider, label);
        auto keys = Rows::AddRow(*status);
        // These two buttons call the provider directly, past the controller, with a placement of
        // their own. They write nothing to the log.
        Rows::AddButton(*keys, "Prepare", [provider] { provider->Prepare(StatusPlacement); });
        Rows::AddButton(*keys, "Show", [provider] { provider->Show(StatusPlacement); });
        auto state = Rows::AddLabel(*status, "Status: ");
        // The provider is shared, but the label is a bare pointer, so this function must not run
        // after the label is destroyed.
        auto refresh = [provider, state = state.get()] {
            state->SetText(
                Format("   Status: [{0}]\n   [Ready:{1}]", StateText(*provider), provider->IsReady()));
        };
        Rows::ExecuteEvery(*status, refresh, StatusRefreshTime, true);
    }

    Rows::AddLabel(*status, "Controller status:")->SetOpacity(LabelOpacity);
    auto text = Rows::AddLabel(*status, "Controller status:");
    auto refresh = [unit = access, providers, shortName, text = text.get()] {
        auto controller = unit->Controller();
        // Without a controller, the text and the marks of the last refresh stay as they are.
        if (!controller) return;
        auto current = unit->CurrentProvider();
        for (auto& [provider, label] : providers) {
            // Compares pointers, so only the provider object in use is marked. NoColor has an
            // alpha of 0, which makes the background of the others transparent.
            label->SetColor(provider == current ? SelectedProviderColor : NoColor);
        }
        text->SetText(current ? Format("Active provider: [{0}]\n[Ready:{1}] [State:{2}]", shortName(*current),
                                       controller->IsReady(), StateText(*controller))
                              : Format("No active provider: [Null] [State:{0}]", StateText(*controller)));
    };
    Rows::ExecuteEvery(*status, refresh, StatusRefreshTime, true);
}

// The section with all ad units

void AdvertisementsFoldout::FillContent(IElementFactory& factory) {
    Rows::AddLabel(factory, "Available ad units:");
    // The tester is a temporary. All that must last is owned by the factory's elements or captured
    // by their callbacks.
    for (auto unit : GetAdResultTypes()) TesterGUIAdUnitTester(factory, *unit, AdUnitNameOf(*unit));
}

void RegisterAdvertisementsFoldout(TypeRegistry& types) {
    types.Add<AdvertisementsFoldout, ITesterGUIFoldout>("Veltrane.Advertisements.AdvertisementsFoldout");
}

}  // namespace Veltrane::Advertisements
