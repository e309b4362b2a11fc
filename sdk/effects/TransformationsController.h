#pragma once

#include <utility>
#include <vector>

#include "platform/canvas/Rectangle.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Effects {

class TransformEffector;

namespace Internal {

/// Lets several effectors move one object at once: each tells its own part, and once per frame their sum is
/// added to the object's pose at rest. When something else moves the object, its new place is the rest from
/// then on.
///
/// A copy of the object begins at rest, as long as nobody has posed it otherwise.
class TransformationsController : public Component {
public:
    static void Describe(TypeBuilder<TransformationsController>& type);
    void Initialize();
    bool IsInitialized() const { return isInitialized; }

    int Register(TransformEffector& transformEffector);  ///< returns the id to tell changes under
    void Unregister(const TransformEffector& effector);
    void UpdatePosition(int id, const Vector3& position);
    void UpdateRotation(int id, const Quaternion& rotation);
    void UpdateRelativeScale(int id, const Vector3& scale);
    void SetAbsoluteScale(int id, const Vector3& scale);  ///< in place of the scale at rest

    void FullRecache();  ///< takes the present pose as that at rest
    void Reparent(SceneObject* newParent);
    void ApplyTransform();
    static bool IsNear(const Vector3& first, const Vector3& second, float distance);

    Vector3 LocalPosition() const;  ///< of a rectangle: from its anchors
    void SetLocalPosition(const Vector3& value);
    const Vector3& DefaultPosition() const { return defaultPosition; }  ///< in the world
    const Vector3& DefaultLocalPosition() const { return defaultLocalPosition; }
    const Quaternion& DefaultRotation() const { return defaultRotation; }
    const Vector3& DefaultScale() const { return defaultScale; }
    bool IsRectTransform() const { return bool(rectTransform); }

    void OnCreate() override { PutAtRest(); }
    void OnLateFrame() override;

private:
    template <class T>
    using Parts = std::vector<std::pair<int, T>>;  ///< by the effectors' ids, in the order of first reports
    void PutAtRest();
    void RecachePosition();
    void NoticeMove();
    void Wake() { SetEnabled(true); }

    Ref<platform::Rectangle> rectTransform;
    int nextId = 1;
    Vector3 defaultPosition, defaultLocalPosition, defaultScale;
    Quaternion defaultRotation;
    // As the effectors last made it
    Vector3 lastAssignedPosition, lastAssignedScale;
    Quaternion lastAssignedRotation;
    bool isInitialized = false;

    Parts<Vector3> positions, relativeScales;
    Parts<Quaternion> rotations;
    int absoluteScaleId = -1;
    Vector3 absoluteScale;
    bool positionDirty = false, rotationDirty = false, scaleDirty = false;
};

}  // namespace Internal
}  // namespace Veltrane::Effects
