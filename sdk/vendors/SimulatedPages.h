#pragma once

#include "platform/android/Android.h"
#include "platform/scene/SceneObject.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/PageContent.h"
#include "sdk/vendors/VendorBehaviour.h"

namespace Veltrane {

/// Simulates our plug-in that shows HTML pages of our own campaigns and opens app stores, see
/// sdk/crosspromo/pages/WebViewPlugin.h. The content of the pages is shown by the game's user interface.
/// Instead of an app store, a web page of the campaign server is opened.
class SimulatedPages {
public:
    /// Adds the plug-in's classes to `android`. `hasPlayer` is false if nobody plays, for example in tests.
    /// Then requests to show a page fail.
    void AddTo(AndroidStandIn& android, VendorBehaviour behaviour, bool hasPlayer);

private:
    /// One of the plug-in's Java classes, each of which shows another kind of page. `listener` is the object
    /// that the SDK has set to receive the events of these pages.
    struct Kind {
        std::string name;
        bool isRewarded = false;
        JavaRef listener;
    };
    /// A request to show a page.
    struct Request {
        std::shared_ptr<Kind> kind;
        std::string adId;
        /// Sends the event to the listener in the next frame.
        void SendEvent(const char* event, std::string data = "") const;
    };

    JavaProxy::Methods MethodsOf(const std::shared_ptr<Kind>& kind);
    void Show(const Request& request, const std::string& path, const std::string& replacements);
    static bool ShowGame(const Request& request, const PageContent& page);
    static bool ShowList(const Request& request, const PageContent& page);
    static Routine FillList(Request request, std::vector<PageContent::Game> games, SceneObject& entries);
    void ShowBanner(const Request& request, const std::string& path, const std::string& replacements);
    void HideBanner();
    void UnloadBanner();

    VendorBehaviour behaviour = VendorBehaviour::Usual;
    bool hasPlayer = false;
    std::optional<Request> banner;
    Ref<SceneObject> shownBanner;
};

}  // namespace Veltrane
