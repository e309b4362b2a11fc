/*
 * Draws the business logic section of the testers' overlay from the running BusinessLogicService:
 * the histories of its three trackers, buttons for test events, and the data that
 * AttributionLogicService reports. If the service isn't running, the section stays empty. The
 * buttons look the service up again when pressed, because it may have stopped since the section
 * was drawn. Test events take the same path through the trackers as real ones and so can reach the
 * vendors.
 */
#include "platform/core/TypeRegistry.h"
#include "sdk/business/AttributionLogicService.h"
#include "sdk/business/BusinessLogicService.h"
#include "sdk/business/CustomAdImpressionInfo.h"
#include "sdk/core/Core.h"

namespace Veltrane::BusinessLogic {
namespace {

BusinessLogicService* Running() {
    // The registered service is known by its interface, but the overlay needs the trackers of the
    // concrete class. Another implementation, or one that isn't initialized, counts as not
    // running, since the trackers are null before the start.
    auto service = dynamic_cast<BusinessLogicService*>(Core::GetService<IBusinessLogicService>());
    return service && service->IsInitialized() ? service : nullptr;
}

}  // namespace

/// A section of the testers' overlay. Shows the events that were sent, and has buttons that send test events.
class BusinessLogicFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "Business Logic"; }
    void FillContent(TesterGUI::IElementFactory& factory) override {
        using Rows = TesterGUI::ElementFactoryExtensions;
        auto service = Running();
        if (!service) return;
        // These are drawn once here. Later entries redraw their own part, because each history
        // remembers the element it was given.
        service->Impressions()->History().GetVisualElement(factory);
        service->Analytics()->History().GetVisualElement(factory);
        service->Purchases()->History().GetVisualElement(factory);

        // The presses are lambdas without captures, so they convert to plain function pointers.
        // The stored callback copies that pointer and holds no reference to the factory or to the
        // service.
        auto button = [&factory](const char* label, void (*press)(BusinessLogicService& service)) {
            Rows::AddButton(factory, label, [press] {
                if (auto running = Running()) press(*running);
            });
        };
        button("Track Ad Impression", [](auto& running) {
            running.TrackCustomAdImpression(CustomAdImpressionInfo(Attribution::AdRevenueMediation::Custom,
                                                                   "TesterGUI", static_cast<double>(0.1f),
                                                                   "TesterGUI", "TesterGUI", "TesterGUI"));
        });
        button("Track Dummy Ad Fill", [](auto& running) { running.Analytics()->TrackAdFill("dummy_ad"); });
        button("Track Dummy Ad Display",
               [](auto& running) { running.Analytics()->TrackAdDisplay("dummy_ad", "dummy_placement"); });
        button("Track Dummy Ad Fail",
               [](auto& running) { running.Analytics()->TrackAdFail("dummy_ad", "dummy_placement"); });

        auto data = Rows::AddSubFactory(factory, "Additional Data");
        // The map is built anew for this display, so it shows what the current build reports even
        // if no attribution service received it.
        for (auto [key, value] : AttributionLogicService::GetAdditionalData())
            Rows::AddCopiableValue(*data, key, value);
    }
};

void RegisterBusinessLogicFoldout(TypeRegistry& types) {
    types.Add<BusinessLogicFoldout, TesterGUI::ITesterGUIFoldout>(
        "Veltrane.BusinessLogic.BusinessLogicFoldout");
}

}  // namespace Veltrane::BusinessLogic
