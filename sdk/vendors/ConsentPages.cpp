/*
 * Opens the consent pages, writes the player's answer as JSON, stores it and hands it to the
 * waiting callbacks. Ask and ShowDetails queue their callback and open a page; its buttons lead to
 * Save, which stores the answer, and then to Finish, which closes the page and answers the whole
 * queue from storage. OpenDetails sets its switches by searching the stored text, so it depends on
 * the exact format that AnswerWith writes.
 */
#include "sdk/vendors/ConsentPages.h"

#include "platform/canvas/Button.h"
#include "platform/storage/Storage.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/Core.h"
#include "sdk/services/consent/VendorConsent.h"

namespace Veltrane {

namespace Templates = Privacy::Templates;

namespace {

constexpr const char* StorageKey = "SimulatedConsent";

std::string RowPath(const char* row) { return std::string("Panel/Content/List/Entries/") + row + "/Toggle"; }

/// Pauses the trial of a configuration patch while its page is open, because some players kill the program
/// instead of answering. It begins after a second: if the page itself crashes, the patch must be refused.
class TrialPauseOfPage : public Component {
public:
    void OnStart() override { StartRoutine(Begin(*this)); }
    // Ends the pause if it has begun; resetting an empty optional does nothing.
    void OnDisable() override { pause.reset(); }

private:
    static Routine Begin(TrialPauseOfPage& self) {
        co_yield RealSeconds(1);
        self.pause.emplace();
    }
    std::optional<TrialPause> pause;
};

}  // namespace

std::vector<ConsentPages::Service> ConsentPages::Services() {
    // The configuration or the property may be missing; the service keeps its entry in the list
    // even then.
    auto mediation = Core::Config ? Core::Config->GetProperty("MedleyConfigNode/serviceId") : nullptr;
    return {{"Statistics", Templates::Analytics},
            {"Advertisements", mediation ? mediation->Value().value_or("") : ""},
            {"Taste", Templates::PersonalisedAds},
            {"Friends", Templates::SocialNetwork}};
}

std::string ConsentPages::AnswerWith(const std::function<bool(const Service& service)>& isGranted) {
    std::string consents;
    for (auto& service : Services()) {
        // The first entry gets no comma. With the ids a and b, of which only a is granted, the
        // list becomes {"templateId":"a","status":true},{"templateId":"b","status":false}.
        consents += (consents.empty() ? "" : ",") + ("{\"templateId\":\"" + service.templateId) +
                    "\",\"status\":" + (isGranted(service) ? "true}" : "false}");
    }
    return "{\"shouldCollectConsent\":true,\"consents\":[" + consents + "]}";
}

std::string ConsentPages::AnswerForAll(bool isGranted) {
    return AnswerWith([isGranted](auto&) { return isGranted; });
}

void ConsentPages::Ask(bool again, Answered answered) {
    auto& storage = Storage::Current();
    auto needsAnswer = again || !storage.Has(StorageKey);
    if (!needsAnswer && !page) return answered(storage.GetString(StorageKey));
    requests.push_back(std::move(answered));
    // A request that needs an answer can arrive while ShowDetails has its page open. The page
    // stays, but leaving it now leads to the question instead of ending without an answer.
    isAsking = isAsking || needsAnswer;
    if (!page) OpenQuestion();
}

void ConsentPages::ShowDetails(Answered answered) {
    requests.push_back(std::move(answered));
    OpenDetails();
}

void ConsentPages::Open(const char* path) {
    // Only one page is open at a time. `page` is null afterwards if the new one couldn't be
    // opened, so callers check it before they add buttons.
    if (page) page->Close();
    page = UI::CoverPage::Open(path);
    if (page) page->Owner().Add<TrialPauseOfPage>();
}

void ConsentPages::OpenQuestion() {
    Open("UI/Windows/Consent");
    // Without a page nobody can answer, so a refusal is stored and the waiting requests still get
    // their reply.
    if (!page) return Save(AnswerForAll(false));
    page->At<Button>("Dialog/Refuse").Clicked.Add([this] { Save(AnswerForAll(false)); });
    page->At<Button>("Dialog/Agree").Clicked.Add([this] { Save(AnswerForAll(true)); });
    page->At<Button>("Dialog/Details").Clicked.Add([this] { OpenDetails(); });
}

/// Opens the details page. At first, only the switches of services that the player has agreed to before are
/// on.
void ConsentPages::OpenDetails() {
    Open("UI/Windows/ConsentDetails");
    if (!page) return Finish();
    auto known = Storage::Current().GetString(StorageKey);
    for (auto& service : Services()) {
        auto path = RowPath(service.row);
        auto on = Ref(page->Content().FindChild(path + "/On"));
        // Looks for the id followed by the status exactly as AnswerWith writes them. A refused or
        // unknown service isn't found, and its switch starts off.
        on->SetActive(known.find(service.templateId + "\",\"status\":true") != known.npos);
        page->At<Button>(path).Clicked.Add([on] { on->SetActive(!on->IsActive()); });
    }
    page->At<Button>("Panel/Content/Refuse").Clicked.Add([this] { Save(AnswerForAll(false)); });
    page->At<Button>("Panel/Content/Agree").Clicked.Add([this] { Save(AnswerForAll(true)); });
    page->At<Button>("Panel/Content/Save").Clicked.Add([this] {
        // The switches are read before Save runs, because Finish closes the page that holds them.
        Save(AnswerWith([this](auto& service) {
            return page->Content().FindChild(RowPath(service.row) + "/On")->IsActive();
        }));
    });
    auto leave = [this] { isAsking ? OpenQuestion() : Finish(); };
    page->At<Button>("Panel/Close").Clicked.Add(leave);
    page->BackPressed.Add(leave);
}

void ConsentPages::Save(const std::string& json) {
    Storage::Current().SetString(StorageKey, json);
    Storage::Current().Save();
    Finish();
}

void ConsentPages::Finish() {
    if (page) page->Close();
    page = nullptr;
    isAsking = false;
    auto json = Storage::Current().GetString(StorageKey);
    // The queue is emptied before the first call, so a callback may call Ask or ShowDetails again
    // without changing the vector that this loop walks through.
    for (auto& answered : std::exchange(requests, {})) answered(json);
}

}  // namespace Veltrane
