/*
 * Runs queued requests to show or hide an element: Execute subscribes to the callbacks in the
 * arguments and hands these to the element, and the callbacks later end the task.
 */
#include "sdk/ui/UITask.h"

namespace Veltrane::UI {

template <class Args>
void UITask::Follow(Args& args) {
    // The callbacks may be called after the task's destruction: it is dropped when its window is removed.
    auto task = weak_from_this();
    args.SuccessCallback.Add([task] {
        if (auto running = task.lock()) running->Success();
    });
    args.FailCallback.Add([task] {
        if (auto running = task.lock()) running->Fail();
    });
}

void UIShowElementTask::Execute() {
    UITask::Execute();
    // The element may have been destroyed while the request waited. No callback would come then,
    // so the task fails at once.
    if (!TargetElement()) {
        Fail();
        return;
    }
    // Subscribed before the call, because the request may already finish inside InvokeShow.
    Follow(*args);
    TargetElement()->InvokeShow(args);
}

bool UIShowElementTask::WouldCancel(const Work::Task& earlier) const {
    return Undoes<UIHideElementTask>(earlier);
}

void UIHideElementTask::Execute() {
    UITask::Execute();
    if (!TargetElement()) {
        Fail();
        return;
    }
    Follow(*args);
    TargetElement()->InvokeHide(args);
}

bool UIHideElementTask::WouldCancel(const Work::Task& earlier) const {
    return Undoes<UIShowElementTask>(earlier);
}

}  // namespace Veltrane::UI
