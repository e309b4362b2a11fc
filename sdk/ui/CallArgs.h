#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/EngineLog.h"
#include "platform/core/Ref.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::UI {

class IWindow;

/// What a listener throws is logged behind this. The window's step goes on, and the other listeners hear of
/// it.
inline constexpr std::string_view ListenerError = "Error in a window's callback: ";

enum class CallType : int32_t { Manual = 0, History = 1 };
enum class EnableCallType : int32_t { Manual = 0, UiLock = 1, History = 2 };

/// Called once each and forgotten. One that throws is logged, and the others go on.
class CallbackList {
public:
    void Add(std::function<void()> callback) {
        if (callback) callbacks.push_back(std::move(callback));
    }
    void Run() {
        auto taken = std::exchange(callbacks, {});
        for (auto& callback : taken) RunLogged(callback, "Error in the callback of a window's request: ");
    }
    void Clear() { callbacks.clear(); }

private:
    std::vector<std::function<void()>> callbacks;
};

/// One request to a window on its way through the steps that carry it out. Whoever joins the request adds a
/// callback; exactly one of the two lists runs, unless a terminated transition still reports its end.
class UICallArgs {
public:
    bool IsTerminated() const { return isTerminated; }
    CallbackList SuccessCallback;
    CallbackList FailCallback;
    Ref<IWindow> CallSourceWindow;  ///< whose step caused this request; none for an outside caller

    void Terminate() {
        if (isTerminated) return;
        isTerminated = true;
        FailCallback.Run();
    }
    void OnSuccessCallback() { SuccessCallback.Run(); }
    void OnFailCallback() { FailCallback.Run(); }

private:
    bool isTerminated = false;
};

class ShowHideCallArgs : public UICallArgs {
public:
    bool OverrideCall = true;         ///< may interrupt an opposite transition of the element
    bool CausedCallOverride = false;  ///< did so
    bool SkipTransition = false;
    bool SkipQueue = false;
    bool MustRun = false;  ///< however needless it looks beside the others in the queue
    UI::CallType CallType = UI::CallType::Manual;
};

class ShowCallArgs : public ShowHideCallArgs {
public:
    bool ClearHistoryWhenShown = false;  ///< a standard window becomes the only history entry
};

class HideCallArgs : public ShowHideCallArgs {
public:
    bool UnfocusAtStart = false;         ///< instead of at the end of the hide
    bool TriggerHierarchyEvents = true;  ///< moves the back history
};

class EnableCallArgs : public UICallArgs {
public:
    EnableCallType CallType = EnableCallType::Manual;
    bool OverrideHierarchyLock = false;  ///< even while a modal window locks the others
};

class DisableCallArgs : public UICallArgs {
public:
    EnableCallType CallType = EnableCallType::Manual;
};

using ShowArgs = std::shared_ptr<ShowCallArgs>;
using HideArgs = std::shared_ptr<HideCallArgs>;
using EnableArgs = std::shared_ptr<EnableCallArgs>;
using DisableArgs = std::shared_ptr<DisableCallArgs>;

}  // namespace Veltrane::UI
