#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class ModelView;
}

namespace Game {

/// Fits what a template says of every vehicle to the model that this one wears. It stands right behind the
/// ModelView, and knows its objects by their names:
///
///     hub_fl …            the Wheel for the part "wheel_fl"
///     enter_fl, pull_fl   on the ground beside the part "seat_fl": where one gets out, and drags others out
///     front, rear         at the ends; sensor and lights
///     top                 above the roof
///     enter zone          all around, as far as one may stand from it to get in
///     parts/wreck         wears the same model, burnt out
///
/// The first two Colliders beside it become the body and the cabin.
class VehicleFit : public Component {
public:
    static void Describe(TypeBuilder<VehicleFit>&) {}

    void DropSeats();  ///< that the model lacks; also for a vehicle that is still hidden in the traffic

    void OnCreate() override;

private:
    struct Shape {
        Vector3 lower, upper;
        Vector3 Center() const { return (lower + upper) * 0.5f; }
        Vector3 Size() const { return upper - lower; }
    };
    Shape Measure(float above) const;  ///< what is higher than that
    void DressWreck();
    void PlaceWheels();
    void PlaceSeats(const Shape& body);
    void PlaceSmoke(const Shape& body);
    void ShapeColliders(const Shape& body);
    void ShapeEnterZone(const Shape& body);
    void Place(const char* name, const Vector3& at);

    WeakRef<ModelView> model;
};

}  // namespace Game
