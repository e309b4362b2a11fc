#pragma once

#include <string_view>

#include "platform/audio/Audio.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/BackKeyHold.h"

namespace Veltrane::UI {

/// A page that covers the whole screen, for example an advertisement. While it is open, the game is paused
/// and silent, and only the page gets touches and the back key. It stays open when another scene is loaded.
///
///     auto page = CoverPage::Open("UI/Ads/FullScreen");
///     page->At<Button>("Close/Key").Clicked.Add([page] { page->Close(); });
///
/// Routines of the page must wait with RealSeconds, not Seconds, because the game time is stopped.
class CoverPage : public Component {
public:
    /// Shows a copy of the template. Returns null if there is no such template.
    static Ref<CoverPage> Open(std::string_view templatePath);
    void Close();  ///< the game continues at once

    SceneObject& Content() const { return *content; }  ///< the copy of the template
    /// The component T of the object at `path` below the content. Both must exist.
    template <class T>
    T& At(std::string_view path) const {
        return *Content().FindChild(path)->template Find<T>();
    }
    platform::Signal<> BackPressed;

    void OnFrame() override;
    void OnDestroy() override { LetGo(); }

private:
    void LetGo();

    Ref<SceneObject> content;
    platform::TimeHold time;
    platform::SilenceHold silence;
    BackKeyHold backKey;
};

}  // namespace Veltrane::UI
