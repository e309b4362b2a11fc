#pragma once

#include "sdk/host/Worker.h"
#include "sdk/ui/UIElement.h"

namespace Veltrane::UI {

/// A request in the WindowQueue to show or hide an element. If a later request makes it needless, for example
/// a hide after a show, it is dropped, and neither of its callbacks is called. To find needless requests, the
/// queue only compares them with each other (see Worker), not with the element's state. So a request to show
/// a visible element isn't dropped.
class UITask : public Work::Task {
public:
    explicit UITask(UIElement& element) : targetElement(&element) {}
    const Ref<UIElement>& TargetElement() const { return targetElement; }

    bool WouldCancel(const Work::Task&) const override { return false; }
    bool IsTheSameAs(const Work::Task& other) const override {
        return typeid(other) == typeid(*this) &&
               static_cast<const UITask&>(other).targetElement.Held() == targetElement.Held();
    }

protected:
    template <class Opposite>
    bool Undoes(const Work::Task& earlier) const {
        auto opposite = dynamic_cast<const Opposite*>(&earlier);
        return opposite && opposite->TargetElement().Held() == targetElement.Held();
    }
    /// Makes the task end when the request has succeeded or failed.
    template <class Args>
    void Follow(Args& args);

private:
    Ref<UIElement> targetElement;
};

class UIShowElementTask : public UITask {
public:
    UIShowElementTask(UIElement& element, ShowArgs args) : UITask(element), args(std::move(args)) {}
    const ShowArgs& Args() const { return args; }
    void Execute() override;
    bool WouldCancel(const Work::Task& earlier) const override;
    /// If true, the queue never drops the request. This holds for all requests by the back history, because
    /// the screen would stay empty without them.
    bool MustRun() const override { return args->MustRun || args->CallType == CallType::History; }

private:
    ShowArgs args;
};

class UIHideElementTask : public UITask {
public:
    UIHideElementTask(UIElement& element, HideArgs args) : UITask(element), args(std::move(args)) {}
    void Execute() override;
    bool WouldCancel(const Work::Task& earlier) const override;
    bool CanBeDetour() const override { return false; }
    bool MustRun() const override { return args->MustRun; }

private:
    HideArgs args;
};

}  // namespace Veltrane::UI
