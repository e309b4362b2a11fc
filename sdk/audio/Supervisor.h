#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Audio {

/// Checks once per frame whether observed objects, such as sounds, have ended, and then calls back.
class Supervisor : public Component {
public:
    class IObservationRequest {
    public:
        virtual ~IObservationRequest() = default;
        virtual bool IsCompleted() const = 0;
        virtual void ValidateConditionFulfilled() const = 0;
    };

    /// An observed object with the two functions that were passed to Observe(). If `validateFunction` is
    /// empty, the observation ends at the first check.
    template <class T>
    class ObservationRequest : public IObservationRequest {
    public:
        ObservationRequest(T objectToObserve, std::function<bool(const T&)> validateFunction,
                           std::function<void()> validateConditionFulfilled)
            : objectToObserve(std::move(objectToObserve)),
              validateFunction(std::move(validateFunction)),
              validateConditionFulfilled(std::move(validateConditionFulfilled)) {}

        bool IsCompleted() const override { return !validateFunction || validateFunction(objectToObserve); }
        void ValidateConditionFulfilled() const override {
            if (validateConditionFulfilled) validateConditionFulfilled();
        }

    private:
        T objectToObserve;
        std::function<bool(const T&)> validateFunction;
        std::function<void()> validateConditionFulfilled;
    };

    static Supervisor& Instance();  ///< created on first use

    /// Calls `validateFunction` with the object once per frame. When it returns true, calls
    /// `validateConditionFulfilled` and stops observing the object.
    template <class T>
    static void Observe(T objectToObserve, std::function<bool(const T&)> validateFunction,
                        std::function<void()> validateConditionFulfilled) {
        Instance().observedObjects.push_back(std::make_shared<ObservationRequest<T>>(
            std::move(objectToObserve), std::move(validateFunction), std::move(validateConditionFulfilled)));
    }
    static void StopWatchingAll() { Instance().observedObjects.clear(); }
    static void Deinitialize();

    void OnFrame() override;

private:
    static inline Ref<Supervisor> instance;
    using Requests = std::vector<std::shared_ptr<IObservationRequest>>;
    Requests observedObjects, removeList;
};

}  // namespace Veltrane::Audio
