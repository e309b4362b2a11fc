#pragma once

#include "sdk/host/Worker.h"
#include "sdk/ui/UIElement.h"

namespace Veltrane::UI {

/// A request that waits for its turn in the hierarchy's queue. One that a later request makes needless leaves
/// the queue untold: neither of its callbacks runs. "Needless" is a guess from the order alone.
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
    /// The task ends with the request.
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
    /// What the history brings back is never left out: the screen would stay empty.
    bool MustRun() const override { return args->MustRun || args->CallType == CallType::History; }

private:
    ShowArgs args;
};

class UIHideElementTask : public UITask {
public:
    UIHideElementTask(UIElement& element, HideArgs args) : UITask(element), args(std::move(args)) {}
    void Execute() override;
    bool WouldCancel(const Work::Task& earlier) const override;
    bool LeadsSomewhere() const override { return false; }
    bool MustRun() const override { return args->MustRun; }

private:
    HideArgs args;
};

}  // namespace Veltrane::UI
