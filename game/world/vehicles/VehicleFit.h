#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class ModelView;
}

namespace Game {

/// Suits the objects of a template, which all vehicles share, to the model of this vehicle. Must come right
/// after the ModelView in the object's list of components, so that those after it find everything in place.
/// Finds the objects by their names:
///
///     hub_fl …            the Wheel for the part "wheel_fl"
///     enter_fl …          on the ground beside the part "seat_fl", for getting out
///     pull_fl …           on the ground beside the part "seat_fl", for dragging others out
///     front               at the vehicle's front end, for the sensor and the smoke
///     top                 above the roof
///     enter zone          all around: the player can get in from there
///     parts/wreck         gets the same model in black
///
/// The first two Colliders on the same object become the body and the cabin.
class VehicleFit : public Component {
public:
    static void Describe(TypeBuilder<VehicleFit>&) {}

    /// Removes the seats that the model doesn't have. Can be called before OnCreate(), which
    /// runs only when the vehicle is first active.
    void DropSeats();

    void OnCreate() override;

private:
    struct Shape {
        Vector3 lower, upper;
        Vector3 Center() const { return (lower + upper) * 0.5f; }
        Vector3 Size() const { return upper - lower; }
    };
    Shape Measure(float above) const;  ///< of the parts above this height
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
