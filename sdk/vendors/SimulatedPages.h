#pragma once

#include "platform/android/Android.h"
#include "platform/scene/SceneObject.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/Mood.h"
#include "sdk/vendors/PageContent.h"

namespace Veltrane {

/// Stands in for our plug-in that shows the pages of our own campaigns and opens stores, see
/// sdk/crosspromo/pages/WebViewPlugin.h. Pages are drawn by the game's own means, and a store is a page of
/// the campaign server.
class SimulatedPages {
public:
    /// Without a player no page can be shown.
    void AddTo(AndroidStandIn& android, Mood mood, bool hasPlayer);

private:
    /// One of the plug-in's classes, with its listener.
    struct Kind {
        std::string name;
        bool isRewarded = false;
        JavaRef listener;
    };
    /// A page that was asked for.
    struct Request {
        std::shared_ptr<Kind> kind;
        std::string adId;
        void Tell(const char* event, std::string data = "") const;  ///< in the next frame
    };

    JavaProxy::Methods MethodsOf(const std::shared_ptr<Kind>& kind);
    void Show(const Request& request, const std::string& path, const std::string& replacements);
    static bool ShowGame(const Request& request, const PageContent& page);
    static bool ShowList(const Request& request, const PageContent& page);
    static Routine FillList(Request request, std::vector<PageContent::Game> games, SceneObject& entries);
    void ShowBanner(const Request& request, const std::string& path, const std::string& replacements);
    void HideBanner();
    void UnloadBanner();

    Mood mood = Mood::Usual;
    bool hasPlayer = false;
    std::optional<Request> banner;
    Ref<SceneObject> shownBanner;
};

}  // namespace Veltrane
