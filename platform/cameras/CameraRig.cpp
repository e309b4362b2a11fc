#include "platform/cameras/CameraRig.h"

#include <algorithm>

#include "platform/render/Camera.h"

namespace platform {
namespace {

/// Returns a rotation about the same axis by only a share (0 to 1) of the angle. A turn by more than 180
/// degrees is replaced by the shorter turn in the other direction.
Quaternion ShareOf(const Quaternion& turn, float share) {
    auto axis = Vector3{turn.x, turn.y, turn.z} * (turn.w < 0 ? -1.0f : 1.0f);
    auto length = axis.Length();
    if (length < 1e-6f) return {};
    auto degrees = 2 * std::atan2(length, std::abs(turn.w)) / DegreesToRadians;
    return Quaternion::AngleAxis(degrees * share, axis * (1 / length));
}

}  // namespace

void CameraRig::Describe(TypeBuilder<CameraRig>& type) {
    type.Field<&CameraRig::camera>()
        .Field<&CameraRig::target>()
        .Field<&CameraRig::lookAt>()
        .Field<&CameraRig::stages>()
        .Field<&CameraRig::priority>()
        .Field<&CameraRig::fieldOfView>()
        .Field<&CameraRig::glide>();
}

void CameraRig::OnEnable() {
    CameraRigs::Current().rigs.push_back(this);
    Cut();
}

void CameraRig::OnDisable() { std::erase(CameraRigs::Current().rigs, this); }

Camera* CameraRig::Moved() const { return camera ? camera.Get() : Find<Camera>(); }

void CameraRig::Cut() {
    for (auto& stage : stages) {
        if (stage) stage->Cut();
    }
    for (auto& component : Owner().Components()) {
        if (auto stage = dynamic_cast<CameraStage*>(component.Get())) stage->Cut();
    }
}

CameraView CameraRig::Look(float seconds) {
    CameraView view{Owner().Position(), Owner().Rotation(), fieldOfView};
    for (auto& stage : stages) {
        if (stage) stage->Shape(view, *this, seconds);
    }
    for (auto& component : Owner().Components()) {
        auto stage =
            component && component->IsActive() ? dynamic_cast<CameraStage*>(component.Get()) : nullptr;
        if (stage) stage->Shape(view, *this, seconds);
    }
    return view;
}

void CameraRigs::Update(float seconds) {
    FindNext();
    for (auto& lead : leads) {
        if (lead.next) Move(lead, seconds);
    }
}

void CameraRigs::FindNext() {
    std::erase_if(leads, [](const Lead& lead) { return !lead.camera; });
    for (auto& lead : leads) lead.next = nullptr;
    for (auto rig : rigs) {
        auto camera = rig->Moved();
        if (!camera) continue;
        auto lead = std::ranges::find(leads, camera, [](const Lead& known) { return known.camera.Get(); });
        if (lead == leads.end()) {
            leads.push_back({camera, {}, rig, {}, {}, 0, 0});
        } else if (!lead->next || rig->priority >= lead->next->priority) {
            lead->next = rig;
        }
    }
    for (auto& lead : leads) {
        // If no rig moves the camera in this frame, the next rig starts without a glide.
        if (!lead.next) lead.rig = nullptr;
        if (lead.rig.Held() || !lead.next) continue;
        // A camera's first rig starts without a glide.
        lead.rig = lead.next;
        lead.glided = lead.next->glide;
    }
}

void CameraRigs::Move(Lead& lead, float seconds) {
    auto& rig = *lead.next;
    auto& object = lead.camera->Owner();
    auto isNew = lead.rig.Get() != &rig;
    if (isNew) rig.Cut();
    CameraView before{object.Position(), object.Rotation(), lead.camera->fieldOfView};
    auto view = rig.Look(seconds);
    if (isNew) {
        // Store how the old view differs from the new one. The difference is added to the new view below, and
        // fades.
        lead.rig = &rig;
        lead.glided = 0;
        lead.aside = before.place - view.place;
        lead.turned = before.rotation * view.rotation.Inverse();
        lead.widened = before.fieldOfView - view.fieldOfView;
    }
    rig.Owner().SetPosition(view.place);
    rig.Owner().SetRotation(view.rotation);
    if (lead.glided < rig.glide) {
        auto way = lead.glided / rig.glide;
        auto left = 1 - way * way * (3 - 2 * way);
        view.place = view.place + lead.aside * left;
        view.rotation = ShareOf(lead.turned, left) * view.rotation;
        view.fieldOfView += lead.widened * left;
        lead.glided += seconds;
    }
    object.SetPosition(view.place);
    object.SetRotation(view.rotation);
    lead.camera->fieldOfView = view.fieldOfView;
    // While the camera glides out of a wall, it still needs the plane of the view before.
    if (view.cut != Camera::NoCut || lead.glided >= rig.glide) lead.camera->cut = view.cut;
}

void RegisterCameraRig(TypeRegistry& types) { AddComponent<CameraRig>(types, "Platform.CameraRig"); }

}  // namespace platform
