#pragma once

#include <utility>
#include <vector>

#include "platform/canvas/Rectangle.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Effects {

class TransformEffector;

namespace Internal {

/// Combines the changes of several effectors that move, rotate or scale the same object. Each effector
/// reports its own offset from the object's default pose. Once per frame the controller applies all of them
/// together. When something else moves the object, its new position becomes the default.
///
/// A copy of an object that is being animated starts in the default pose.
class TransformationsController : public Component {
public:
    static void Describe(TypeBuilder<TransformationsController>& type);
    void Initialize();
    bool IsInitialized() const { return isInitialized; }

    int Register(TransformEffector& transformEffector);  ///< returns the id for the methods below
    void Unregister(const TransformEffector& effector);
    void UpdatePosition(int id, const Vector3& position);
    void UpdateRotation(int id, const Quaternion& rotation);
    void UpdateRelativeScale(int id, const Vector3& scale);
    /// Sets the scale that is used instead of the default scale. Relative scales are still multiplied by it.
    void SetAbsoluteScale(int id, const Vector3& scale);

    void FullRecache();  ///< makes the current pose the default
    void Reparent(SceneObject* newParent);
    void ApplyTransform();
    static bool IsNear(const Vector3& first, const Vector3& second, float distance);

    Vector3 LocalPosition() const;  ///< for a UI rectangle, the position relative to its anchors
    void SetLocalPosition(const Vector3& value);
    const Vector3& DefaultPosition() const { return defaultPosition; }  ///< in world space
    const Vector3& DefaultLocalPosition() const { return defaultLocalPosition; }
    const Quaternion& DefaultRotation() const { return defaultRotation; }
    const Vector3& DefaultScale() const { return defaultScale; }
    bool IsRectTransform() const { return bool(rectTransform); }

    void OnCreate() override { PutAtRest(); }
    void OnLateFrame() override;

private:
    template <class T>
    using Parts = std::vector<std::pair<int, T>>;  ///< pairs of an effector's id and its latest value
    void PutAtRest();
    void RecachePosition();
    void NoticeMove();
    void Wake() { SetEnabled(true); }

    Ref<platform::Rectangle> rectTransform;
    int nextId = 1;
    Vector3 defaultPosition, defaultLocalPosition, defaultScale;
    Quaternion defaultRotation;
    // The pose that this controller set last. If the object has another pose, something else has moved it.
    Vector3 lastAssignedPosition, lastAssignedScale;
    Quaternion lastAssignedRotation;
    bool isInitialized = false;

    Parts<Vector3> positions, relativeScales;
    Parts<Quaternion> rotations;
    int absoluteScaleId = -1;  ///< id of the effector that set absoluteScale; -1 if none has
    Vector3 absoluteScale;
    bool positionDirty = false, rotationDirty = false, scaleDirty = false;
};

}  // namespace Internal
}  // namespace Veltrane::Effects
