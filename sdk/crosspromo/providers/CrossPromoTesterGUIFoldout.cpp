/*
 * Fills a section of the tester overlay with buttons that request ads from CrossPromoService, show
 * them and report their events. The dropdown writes the chosen placement to a field, which the
 * handlers read when a button is pressed, so a later choice also affects existing buttons. The
 * service is looked up at each press, and a missing service is treated like a missing ad.
 */
#include "sdk/crosspromo/providers/CrossPromoTesterGUIFoldout.h"

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"

namespace Veltrane::Advertisements::CrossPromoProvider {

using namespace CrossPromo;
using Rows = TesterGUI::ElementFactoryExtensions;

namespace {

// Adds listeners that own a copy of `tell` and their finished text, so they need neither `name`
// nor this call's locals later. For the name "Banner", the first text is "[CrossPromoTesterGUI]
// Banner Shown".
template <class Tell>
void ReportEvents(IAd& ad, const std::string& name, const Tell& tell) {
    auto follow = [&](Signal<>& event, const char* what) {
        event.Add([tell, text = "[CrossPromoTesterGUI] " + name + " " + what] { tell(text); });
    };
    follow(ad.Shown, "Shown");
    follow(ad.ShowFailed, "ShowFailed");
    follow(ad.Hidden, "Hidden");
    follow(ad.Clicked, "Clicked");
}

}  // namespace

void CrossPromoTesterGUIFoldout::FillContent(TesterGUI::IElementFactory& factory) {
    auto tell = Rows::Teller(factory);  // shows messages; only logs them after the overlay was closed
    // Takes the factory by reference because it runs only during FillContent(). The button handler
    // runs later and therefore copies `unit` and `tell`.
    auto addShow = [&](AdUnit unit) {
        Rows::AddButton(factory, "Show " + ToText(unit), [this, unit, tell] { ShowAd(unit, tell); });
    };

    Rows::AddLabel(factory, "Placement");
    std::vector<std::string> placements = {"default", CrossPromoConfigNode::OfflineQueueName};
    auto config = CrossPromoConfigNode::Current();
    placements.insert(placements.end(), config->additionalQueues.begin(), config->additionalQueues.end());
    placement = placements.front();  // the dropdown also starts with the first placement
    Rows::AddDropdownField(factory, "", [this](auto& chosen) { placement = chosen; }, placements);

    Rows::AddLabel(factory, "Show ads");
    // The banner from this loop uses the chosen placement and is not stored, so HideBanner() can't
    // reach it. The separate button below goes through ShowBanner(), which stores its banner.
    for (auto unit : {AdUnit::Rewarded, AdUnit::Interstitial, AdUnit::Banner}) addShow(unit);
    Rows::AddButton(factory, "Show Banner", [this, tell] { ShowBanner(tell); });
    Rows::AddButton(factory, "HideBanner", [this] { HideBanner(); });
    addShow(AdUnit::MoreGames);

    Rows::AddLabel(factory, "Check availability");
    for (auto unit : {AdUnit::Rewarded, AdUnit::Interstitial, AdUnit::Banner, AdUnit::MoreGames}) {
        Rows::AddButton(factory, "Is Available " + ToText(unit), [this, unit] { ReportAvailability(unit); });
    }
}

void CrossPromoTesterGUIFoldout::ShowAd(AdUnit unit, const Tell& tell) const {
    auto service = Core::GetService<CrossPromoService>();
    auto ad = service ? service->GetAd(unit, placement) : nullptr;
    if (!ad) return EngineLog::Info("no ad");
    // Listeners are added before Show(), so that events raised during that call are reported too.
    ReportEvents(*ad, ToText(unit), tell);
    ad->Show();
}

void CrossPromoTesterGUIFoldout::ShowBanner(const Tell& tell) {
    auto service = Core::GetService<CrossPromoService>();
    // Replaces the stored banner even if the request yields null; HideBanner() then only logs a
    // message.
    banner = service ? service->GetAd<Banner>() : nullptr;
    if (!banner) return tell("No banner");
    ReportEvents(*banner, "Banner", tell);
    banner->Show();
}

void CrossPromoTesterGUIFoldout::HideBanner() const {
    if (!banner) return EngineLog::Info("No Banner");
    banner->Hide();
}

void CrossPromoTesterGUIFoldout::ReportAvailability(AdUnit unit) const {
    auto service = Core::GetService<CrossPromoService>();
    auto isAvailable = service && service->IsAdAvailable(unit, placement);
    EngineLog::Info(Format("[CrossPromo] {0} available? {1}", ToText(unit), isAvailable));
}

void RegisterCrossPromoTester(TypeRegistry& types) {
    types.Add<CrossPromoTesterGUIFoldout, TesterGUI::ITesterGUIFoldout>(
        "Veltrane.Advertisements.CrossPromoProvider.CrossPromoTesterGUIFoldout");
}

}  // namespace Veltrane::Advertisements::CrossPromoProvider
