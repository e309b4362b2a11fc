#include "sdk/effects/TransformationsController.h"

#include <algorithm>

#include "sdk/effects/TransformEffector.h"
#include "sdk/log/Log.h"

namespace Veltrane::Effects::Internal {
namespace {

template <class Parts>
auto PartOf(Parts& parts, int id) {
    return std::ranges::find(parts, id, [](auto& part) { return part.first; });
}

template <class Parts, class T>
void Put(Parts& parts, int id, const T& value) {
    auto known = PartOf(parts, id);
    if (known != parts.end()) {
        known->second = value;
    } else {
        parts.emplace_back(id, value);
    }
}

}  // namespace

/// These fields are copied with the object, which may be in the middle of an animation. When the copy's
/// controller is initialized, PutAtRest() uses them to bring the copy into the default pose.
void TransformationsController::Describe(TypeBuilder<TransformationsController>& type) {
    using Controller = TransformationsController;
    type.Field<&Controller::defaultLocalPosition>()
        .Field<&Controller::defaultRotation>()
        .Field<&Controller::defaultScale>()
        .Field<&Controller::lastAssignedPosition>()
        .Field<&Controller::lastAssignedRotation>()
        .Field<&Controller::lastAssignedScale>();
}

void TransformationsController::Initialize() {
    PutAtRest();
    FullRecache();
    isInitialized = true;
}

void TransformationsController::PutAtRest() {
    rectTransform = Find<platform::Rectangle>();
    if (LocalPosition() == lastAssignedPosition) SetLocalPosition(defaultLocalPosition);
    if (Owner().LocalRotation() == lastAssignedRotation) Owner().SetLocalRotation(defaultRotation);
    if (Owner().LocalScale() == lastAssignedScale) Owner().SetLocalScale(defaultScale);
}

int TransformationsController::Register(TransformEffector& transformEffector) {
    auto known = transformEffector.TransformationId();
    if (PartOf(positions, known) == positions.end()) return ++nextId;
    Log::Error("The transform effect is already registered. This may be a bug");
    return known;
}

void TransformationsController::Unregister(const TransformEffector& effector) {
    auto isIts = [id = effector.TransformationId()](auto& part) { return part.first == id; };
    std::erase_if(positions, isIts);
    std::erase_if(relativeScales, isIts);
    std::erase_if(rotations, isIts);
}

void TransformationsController::UpdatePosition(int id, const Vector3& position) {
    Put(positions, id, position);
    positionDirty = true;
    Wake();
}

void TransformationsController::UpdateRotation(int id, const Quaternion& rotation) {
    Put(rotations, id, rotation);
    rotationDirty = true;
    Wake();
}

void TransformationsController::UpdateRelativeScale(int id, const Vector3& scale) {
    Put(relativeScales, id, scale);
    scaleDirty = true;
    Wake();
}

void TransformationsController::SetAbsoluteScale(int id, const Vector3& scale) {
    absoluteScaleId = id;
    absoluteScale = scale;
    scaleDirty = true;
    Wake();
}

Vector3 TransformationsController::LocalPosition() const {
    auto& position = Owner().LocalPosition();
    if (!rectTransform) return position;
    auto anchored = rectTransform->AnchoredPosition();
    return {anchored.x, anchored.y, position.z};
}

void TransformationsController::SetLocalPosition(const Vector3& value) {
    if (rectTransform) {
        rectTransform->SetAnchoredPosition({value.x, value.y});
        auto& position = Owner().LocalPosition();
        if (position.z != value.z) Owner().SetLocalPosition({position.x, position.y, value.z});
    } else {
        Owner().SetLocalPosition(value);
    }
}

void TransformationsController::RecachePosition() {
    defaultLocalPosition = lastAssignedPosition = LocalPosition();
    defaultPosition = Owner().Position();
}

/// If something other than the effectors has moved the object, its new position becomes the default position,
/// to which the effectors' offsets are added.
void TransformationsController::NoticeMove() {
    constexpr float Nearest = 0.05f;
    if (!IsNear(LocalPosition(), lastAssignedPosition, Nearest)) RecachePosition();
}

void TransformationsController::FullRecache() {
    RecachePosition();
    defaultRotation = lastAssignedRotation = Owner().LocalRotation();
    defaultScale = lastAssignedScale = Owner().LocalScale();
}

void TransformationsController::Reparent(SceneObject* newParent) {
    NoticeMove();
    SetLocalPosition(defaultLocalPosition);
    Owner().SetLocalRotation(defaultRotation);
    Owner().SetParent(newParent);
    FullRecache();
    ApplyTransform();
    positionDirty = rotationDirty = true;
    Wake();
}

bool TransformationsController::IsNear(const Vector3& first, const Vector3& second, float distance) {
    auto way = first - second;
    return std::abs(way.x) < distance && std::abs(way.y) < distance && std::abs(way.z) < distance;
}

/// Applies the changes of this frame, then disables the controller until an effector makes another change. If
/// other code moves the object in the meantime, NoticeMove() detects it when the controller runs again.
void TransformationsController::OnLateFrame() {
    NoticeMove();
    ApplyTransform();
    SetEnabled(false);
}

void TransformationsController::ApplyTransform() {
    if (std::exchange(positionDirty, false)) {
        auto position = defaultLocalPosition;
        for (auto& [id, offset] : positions) position = position + offset;
        SetLocalPosition(position);
        lastAssignedPosition = LocalPosition();
    }
    if (std::exchange(scaleDirty, false)) {
        auto scale = absoluteScaleId >= 0 ? absoluteScale : defaultScale;
        for (auto& [id, factor] : relativeScales) scale = scale * factor;
        Owner().SetLocalScale(scale);
        lastAssignedScale = Owner().LocalScale();
    }
    if (std::exchange(rotationDirty, false)) {
        Quaternion turn;
        for (auto& [id, rotation] : rotations) turn = turn * rotation;
        Owner().SetLocalRotation(defaultRotation * turn);
        lastAssignedRotation = Owner().LocalRotation();
    }
}

void RegisterTransformationsController(TypeRegistry& types) {
    AddComponent<TransformationsController>(types, "Veltrane.Effects.Internal.TransformationsController");
}

}  // namespace Veltrane::Effects::Internal
