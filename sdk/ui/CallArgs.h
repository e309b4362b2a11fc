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

/// The start of the log message when a handler of a window's event throws. The other handlers are still
/// called, and the window continues.
inline constexpr std::string_view ListenerError = "Error in a window's callback: ";

/// Who requested a show or hide: other code, or the back history.
enum class CallType : int32_t { Manual = 0, History = 1 };
/// Who enabled or disabled a window: other code, the lock by a modal window, or the back history.
enum class EnableCallType : int32_t { Manual = 0, UiLock = 1, History = 2 };

/// Functions that are called once and then removed. If one throws, the exception is logged, and the others
/// are still called.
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

/// A request to a window. All functions that carry it out get this object and can add callbacks for its end.
/// Then either SuccessCallback or FailCallback is run. Exceptions: both may be run if Terminate() is called
/// during a transition, and neither is run if the queue drops the request, see UITask.
class UICallArgs {
public:
    bool IsTerminated() const { return isTerminated; }
    CallbackList SuccessCallback;
    CallbackList FailCallback;
    Ref<IWindow> CallSourceWindow;  ///< the window that caused this request; null if other code did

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
    /// If true, a show may interrupt a hide of the same element, and a hide may interrupt a show. If false,
    /// the request waits in the queue.
    bool OverrideCall = true;
    bool CausedCallOverride = false;  ///< true if the request interrupted the opposite transition
    bool SkipTransition = false;
    bool SkipQueue = false;
    /// If true, the queue never drops the request, not even if a later request would undo it. See Worker.
    bool MustRun = false;
    UI::CallType CallType = UI::CallType::Manual;
};

class ShowCallArgs : public ShowHideCallArgs {
public:
    /// If true, a standard window that is shown removes all other windows from the history.
    bool ClearHistoryWhenShown = false;
};

class HideCallArgs : public ShowHideCallArgs {
public:
    bool UnfocusAtStart = false;  ///< the window loses the focus at the start of the hide, not at its end
    /// If false, the previous window of the history isn't shown again when this window hides.
    bool TriggerHierarchyEvents = true;
};

class EnableCallArgs : public UICallArgs {
public:
    EnableCallType CallType = EnableCallType::Manual;
    bool OverrideHierarchyLock = false;  ///< enables the window even if a modal window locks it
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
