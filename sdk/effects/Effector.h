#pragma once

#include <memory>

#include "platform/scene/Component.h"
#include "sdk/effects/EffectData.h"
#include "sdk/log/Log.h"

namespace Veltrane::Effects {

/// Makes one change to the object that an effect animates. The effect adds it there.
class Effector : public Component {
public:
    virtual bool AssignData(std::shared_ptr<Internal::EffectorData> newData);
    virtual void Process(const Curve& defaultCurve, const Internal::EffectBehaviour& behaviour,
                         bool transition);
    virtual void ProcessPlayForward(float t, bool transition) = 0;
    virtual void ProcessPlayReversed(float t, bool transition) = 0;
    virtual void Reset() = 0;
    /// A show or a hide begins, of an effect that takes part in one of them only.
    virtual void BeginTransition(bool /*takesPart*/) {}

private:
    std::shared_ptr<Internal::EffectorData> internalData;
};

/// An effector that reads its values as TData. Without them it has an empty record, whose missing values
/// throw.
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
