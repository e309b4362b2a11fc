#pragma once

#include <memory>

#include "platform/scene/Component.h"
#include "sdk/effects/EffectData.h"
#include "sdk/log/Log.h"

namespace Veltrane::Effects {

/// One kind of change in an effect, for example a fade or a shake. The effect adds its effectors as
/// components to the object that it animates.
class Effector : public Component {
public:
    virtual bool AssignData(std::shared_ptr<Internal::EffectorData> newData);
    virtual void Process(const Curve& defaultCurve, const Internal::EffectBehaviour& behaviour,
                         bool transition);
    virtual void ProcessPlayForward(float t, bool transition) = 0;
    virtual void ProcessPlayReversed(float t, bool transition) = 0;
    virtual void Reset() = 0;
    /// Called when the UI element of a TransitionShow or TransitionHide effect begins to show or hide.
    /// `takesPart` is true when the effect belongs to that transition.
    virtual void BeginTransition(bool /*takesPart*/) {}

private:
    std::shared_ptr<Internal::EffectorData> internalData;
};

/// Gives an effector the typed settings Data(). Before AssignData() has succeeded they are empty, and reading
/// a value throws std::out_of_range.
template <class Base, class TData>
class EffectorWith : public Base {
public:
    TData& Data() const { return *data; }
    bool AssignData(std::shared_ptr<Internal::EffectorData> newData) override {
        if (!Base::AssignData(newData)) return false;
        auto own = std::dynamic_pointer_cast<TData>(newData);
        if (!own) {
            Log::ErrorFormat("The assigned data can't be cast to {0}. Assuming defaults.",
                             TypeOf<TData>().Name());
            return false;
        }
        data = std::move(own);
        return true;
    }

private:
    std::shared_ptr<TData> data = std::make_shared<TData>();
};

}  // namespace Veltrane::Effects
