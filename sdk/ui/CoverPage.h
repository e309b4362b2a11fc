#pragma once

#include <string_view>

#include "platform/audio/Audio.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/BackKeyHold.h"

namespace Veltrane::UI {

/// A page over everything else, as a phone's other programs show them above ours: the game stands still and
/// silent behind it, and touches and the back key reach only the page, whatever the game does to its own
/// input. It outlives loads of scenes.
///
///     auto page = CoverPage::Open("UI/Ads/FullScreen");
///     page->At<Button>("Close/Key").Clicked.Add([page] { page->Close(); });
///
/// Its waits must not run on scaled time, which stands still: use RealSeconds.
class CoverPage : public Component {
public:
    /// With a copy of the template; none when it can't be had.
    static Ref<CoverPage> Open(std::string_view templatePath);
    void Close();  ///< its owner may do this any time; the game goes on at once

    SceneObject& Content() const { return *content; }  ///< the copy
    /// A component of the template, which is there.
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
