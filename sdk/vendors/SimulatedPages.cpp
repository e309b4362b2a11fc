/*
 * Stands in for the Java classes of a plug-in that shows pages. AddTo() registers one class for
 * each kind of page and one for stores. A call to show a page becomes a Request, which pairs the
 * shared Kind with an ad id. Show() reads the page from a file and displays one game as an
 * advertisement or several as a list, while ShowBanner() puts a picture in an overlay. SendEvent()
 * reports what happens to the listener of the Kind. There is one banner at a time: `banner` holds
 * its request and `shownBanner` its scene object.
 */
#include "sdk/vendors/SimulatedPages.h"

#include "platform/canvas/Button.h"
#include "platform/canvas/Image.h"
#include "platform/core/MainThread.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/json/Json.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/Overlay.h"
#include "sdk/vendors/SimulatedAdvertisement.h"

namespace Veltrane {

using Serialization::Json;
using UI::Label;
using UI::Overlay;

namespace {

constexpr std::string_view Package = "com.quillfen.crosspromotion.";
constexpr std::string_view Card = "UI/Parts/PromoCard";

const std::string& TextIn(const JavaArguments& arguments, size_t at) {
    return std::get<std::string>(arguments.at(at));
}

std::string Language() {
    auto language = Core::Localization ? Core::Localization->ActiveLanguage() : nullptr;
    // Takes the language part of the culture, for example "de" from "de-AT". Without a
    // localization service or an active language, it is English.
    return language ? language->CultureInfo().substr(0, 2) : "en";
}

std::optional<PageContent> ReadPage(const std::string& path, const std::string& replacements) {
    try {
        return PageContent::Read(Files::ReadText(path), replacements);
    } catch (const FileError&) {
        // A file that can't be read counts as a page that can't be shown: Show() and ShowBanner()
        // then send "shown" with "false".
        return std::nullopt;
    }
}

std::shared_ptr<Picture> ReadPicture(const std::string& path) {
    try {
        return path.empty() ? nullptr : Picture::Decode(Files::ReadBytes(path));
    } catch (const FileError&) {
        return nullptr;
    }
}

std::string ListOf(const std::vector<std::string>& texts) { return Json::SerializeToString(texts); }

/// The data of a "click" event for a game, as JSON in the format of the real pages.
std::string ClickOn(const PageContent::Game& game) {
    return "{\"type\":\"app\",\"platformId\":" + Json::SerializeToString(game.platformId) +
           ",\"links\":" + ListOf(game.clicks) + "}";
}

std::string ImpressionOf(const std::vector<PageContent::Game>& games) {
    std::vector<std::string> ids;
    std::string data;
    for (auto& game : games) {
        ids.push_back(game.platformId);
        data += (data.empty() ? "" : ",") + ("{\"platformId\":" + Json::SerializeToString(game.platformId)) +
                ",\"links\":" + ListOf(game.impressions) + "}";
    }
    return "{\"type\":\"app\",\"platformIds\":" + ListOf(ids) + ",\"data\":[" + data + "]}";
}

/// Opens a web page of the campaign server instead of an app store.
void OpenStore(const std::string& query) {
    auto server = Core::Config
                      ? Core::Config->GetProperty("CrossPromoWaterfallSourceConfigNode/customServerUrl")
                      : nullptr;
    if (server) Device::Current().OpenWebAddress(server->Value().value_or("") + "/pages/store.html?" + query);
}

void OpenLink(const std::string& link) {
    auto query = link.find('?');
    // Keeps the query if there is one: "details?id=a.b" gives "id=a.b". Otherwise, the last part
    // of the path becomes the id: "apps/id42" gives "id=id42". Without a slash, npos + 1 is 0, so
    // the whole link is used.
    OpenStore(query != link.npos ? link.substr(query + 1) : "id=" + link.substr(link.rfind('/') + 1));
}

}  // namespace

void SimulatedPages::Request::SendEvent(const char* event, std::string data) const {
    // Copies the fields, because the Request may be gone by the next frame. `event` stays a
    // pointer, so pass a string literal. The listener is looked up when the event is sent: one
    // that was set in the meantime gets it, and without one the event is dropped.
    MainThread::Current().PostAfter(0, [kind = kind, adId = adId, event, data = std::move(data)] {
        if (kind->listener) kind->listener->Call("OnAdEventReceived", {adId, std::string(event), data});
    });
}

void SimulatedPages::AddTo(AndroidStandIn& android, VendorBehaviour newBehaviour, bool isPlayed) {
    behaviour = newBehaviour;
    hasPlayer = isPlayed;
    for (auto name : {"WebViewInterstitial", "WebViewRewarded", "WebViewMoreGames", "WebViewBanner"}) {
        // Each class has its own Kind, so a listener set on one class gets no events of the
        // others.
        auto kind = std::make_shared<Kind>();
        kind->name = name;
        kind->isRewarded = kind->name == "WebViewRewarded";
        android.AddClass(std::string(Package) + name, MethodsOf(kind));
    }
    auto open = [](const JavaArguments& arguments) -> JavaValue {
        OpenLink(TextIn(arguments, 1));
        return {};
    };
    auto openApp = [](const JavaArguments& arguments) -> JavaValue {
        OpenStore("id=" + TextIn(arguments, 0));
        return {};
    };
    android.AddClass(std::string(Package) + "Store",
                     {{"Open", open}, {"OpenDeeplinkWithIntent", open}, {"OpenAppDirectly", openApp}});
}

JavaProxy::Methods SimulatedPages::MethodsOf(const std::shared_ptr<Kind>& kind) {
    auto listen = [kind](const JavaArguments& arguments) -> JavaValue {
        kind->listener = std::get<JavaRef>(arguments.at(0));
        return {};
    };
    auto show = [this, kind](const JavaArguments& arguments) -> JavaValue {
        Show({kind, TextIn(arguments, 0)}, TextIn(arguments, 1), TextIn(arguments, 2));
        return {};
    };
    JavaProxy::Methods methods{{"SetAdEventListener", listen}};
    if (kind->name != "WebViewBanner") {
        // "WebViewRewarded" becomes "ShowRewarded", so the method names depend on the class names
        // in AddTo().
        methods["Show" + kind->name.substr(std::string_view("WebView").size())] = show;
        return methods;
    }
    methods["ShowBanner"] = [this, kind](const JavaArguments& arguments) -> JavaValue {
        ShowBanner({kind, TextIn(arguments, 0)}, TextIn(arguments, 1), TextIn(arguments, 2));
        return {};
    };
    methods["HideBanner"] = [this](auto&) -> JavaValue { return HideBanner(), JavaValue(); };
    methods["UnloadBanner"] = [this](auto&) -> JavaValue { return UnloadBanner(), JavaValue(); };
    return methods;
}

void SimulatedPages::Show(const Request& request, const std::string& path, const std::string& replacements) {
    if (behaviour == VendorBehaviour::Silent) return;
    auto page = hasPlayer ? ReadPage(path, replacements) : std::nullopt;
    // Exactly one game is shown as an advertisement. A page with several games or none becomes a
    // list.
    auto isShown = page && (page->games.size() == 1 ? ShowGame(request, *page) : ShowList(request, *page));
    request.SendEvent("shown", isShown ? "true" : "false");
    if (!isShown) return request.SendEvent("hidden", "false");
    // A single game outside WebViewMoreGames sends no "impression" event, and ShowGame() leaves
    // the data of its "click" event empty.
    auto tellsByGame = page->games.size() != 1 || request.kind->name == "WebViewMoreGames";
    if (tellsByGame) request.SendEvent("impression", ImpressionOf(page->games));
}

bool SimulatedPages::ShowGame(const Request& request, const PageContent& page) {
    auto& game = page.games.front();
    SimulatedAdvertisement::Content content;
    content.name = game.name;
    content.line = game.LineIn(Language());
    content.icon = game.Icon();
    content.video = page.video;
    content.picture = ReadPicture(page.picture);
    if (!content.picture) content.picture = content.icon;
    // A countdown of 0 becomes 1 second and 45 becomes 30, while 12 stays as it is.
    content.secondsToClose = std::clamp(page.countdown, 1.0f, 30.0f);
    content.isRewarded = request.kind->isRewarded;
    // Shared by two callbacks: `earned` sets it, and `closed` reads it later to say in "hidden"
    // whether the player has earned the reward.
    auto isEarned = std::make_shared<bool>(false);
    auto isList = request.kind->name == "WebViewMoreGames";
    return SimulatedAdvertisement::Open(
        std::move(content),
        {.clicked = [request, data = isList ? ClickOn(game) : ""] { request.SendEvent("click", data); },
         .earned = [isEarned] { *isEarned = true; },
         .closed = [request, isEarned] { request.SendEvent("hidden", *isEarned ? "true" : "false"); }});
}

/// Adds a few games per frame, because it takes time to decode their pictures.
Routine SimulatedPages::FillList(Request request, std::vector<PageContent::Game> games,
                                 SceneObject& entries) {
    constexpr size_t InEachFrame = 4;
    // The request and the games are passed by value, because the caller's page may be gone when
    // the routine continues in a later frame. `entries` is a reference, so it must outlive the
    // routine.
    auto language = Language();
    for (size_t i = 0; i < games.size(); ++i) {
        // With 10 games, the routine waits before indexes 4 and 8, so it adds 4, 4 and 2 games.
        if (i > 0 && i % InEachFrame == 0) co_yield NextFrame();
        auto& game = games[i];
        auto entry = World::Current().Copy(*Resources::Current().LoadTemplate(Card), &entries);
        entry->FindChild("Name")->Find<Label>()->SetTextDirectly(game.name);
        entry->FindChild("Text")->Find<Label>()->SetTextDirectly(game.LineIn(language));
        entry->FindChild("Back/Picture")->Find<Image>()->SetPicture(game.Icon());
        entry->FindChild("Play")->Find<Button>()->Clicked.Add(
            [request, data = ClickOn(game)] { request.SendEvent("click", data); });
    }
}

bool SimulatedPages::ShowList(const Request& request, const PageContent& page) {
    // Checked before the cover page is opened, because FillList() uses the template without a
    // check.
    auto hasCard = Resources::Current().LoadTemplate(Card) != nullptr;
    auto cover = hasCard ? UI::CoverPage::Open("UI/Windows/MoreGames") : nullptr;
    if (!cover) return false;
    auto& entries = *cover->Content().FindChild("Panel/Content/Shelf/Entries");
    // Remove the sample entries that the template contains.
    while (!entries.Children().empty()) entries.Children().front()->DestroyNow();
    cover->StartRoutine(FillList(request, page.games, entries));
    auto close = [cover, request] {
        cover->Close();
        request.SendEvent("hidden", "false");
    };
    auto& key = cover->At<Button>("Panel/Close");
    // In the template, the Close button calls a function that hides a window of the game. Remove that call,
    // because this page isn't one of the game's windows.
    key.calls = {};
    // The button and the back key share one function, so "hidden" is sent either way. Its data is
    // "false", because a list gives no reward.
    key.Clicked.Add(close);
    cover->BackPressed.Add(close);
    return true;
}

void SimulatedPages::ShowBanner(const Request& request, const std::string& path,
                                const std::string& replacements) {
    if (behaviour == VendorBehaviour::Silent) return;
    if (banner && banner->adId != request.adId) {
        // If "a" is visible and "b" is requested, "a" gets "override", "hidden" and "unloaded"
        // before "b" gets "shown". Another request with the same id just hides the old banner.
        banner->SendEvent("override");
        UnloadBanner();
    }
    HideBanner();
    // Set after HideBanner(), which sends "hidden" for the previous request, and before the page
    // is read, so that a request that fails can be unloaded too.
    banner = request;
    auto page = hasPlayer ? ReadPage(path, replacements) : std::nullopt;
    auto picture = page ? ReadPicture(page->picture) : nullptr;
    if (!picture) return request.SendEvent("shown", "false");
    Overlay overlay("Banner", "UI/Ads/Banner", Overlay::BannerOrder);
    if (!overlay.root) return request.SendEvent("shown", "false");
    overlay.content->FindChild("View/Picture")->Find<Image>()->SetPicture(picture);
    overlay.content->Find<Button>()->Clicked.Add([request] { request.SendEvent("click"); });
    overlay.root->SetActive(true);
    shownBanner = overlay.root;
    request.SendEvent("shown", "true");
}

void SimulatedPages::HideBanner() {
    if (!shownBanner) return;
    shownBanner->Destroy();
    shownBanner = nullptr;
    // `banner` has a value here: ShowBanner() sets it before shownBanner, and UnloadBanner() hides
    // the banner before it clears the request.
    banner->SendEvent("hidden");
}

void SimulatedPages::UnloadBanner() {
    HideBanner();
    // The request is cleared here, so a second call sends nothing. A banner that is already hidden
    // still gets "unloaded".
    if (auto last = std::exchange(banner, std::nullopt)) last->SendEvent("unloaded");
}

}  // namespace Veltrane
