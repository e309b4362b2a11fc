#include "platform/physics/Collider.h"

#include "platform/physics/PhysicsWorld.h"
#include "platform/physics/Shapes.h"

namespace platform {

void DescribeType(TypeBuilder<Form>& type) {
    type.Row("Box", Form::Box).Row("Ball", Form::Ball).Row("Capsule", Form::Capsule).Row("Mesh", Form::Mesh);
}

Collider::Collider() {
    static uint32_t created = 0;
    number = ++created;
}
Collider::~Collider() = default;

void Collider::Describe(TypeBuilder<Collider>& type) {
    type.Field<&Collider::form>()
        .Field<&Collider::center>()
        .Field<&Collider::size>()
        .Field<&Collider::isZone>()
        .Field<&Collider::grip>()
        .Field<&Collider::surface>();
}

void Collider::OnEnable() {
    physics = &Physics::Current();
    Attach();
    Owner().Watch(*this);
}

void Collider::OnDisable() {
    if (!physics) return;
    Owner().Unwatch(*this);
    physics->inside->movedColliders.Remove(*this);
    physics->inside->movedZones.Remove(*this);
    Detach();
    physics = nullptr;
}

void Collider::OnDestroy() {
    if (!hasIgnored || !Physics::Exists()) return;
    std::erase_if(Physics::Current().inside->ignored,
                  [this](uint64_t pair) { return pair >> 32 == number || uint32_t(pair) == number; });
}

Body* Collider::FindBody() const {
    for (auto object = &Owner(); object; object = object->Parent()) {
        if (auto found = object->Find<Body>(); found && found->physics) return found;
    }
    return nullptr;
}

void Collider::Attach() {
    activation = ++physics->inside->lastActivation;
    body = FindBody();
    shapedScale = Owner().Scale();
    shape = MakeShape(*this, shapedScale, body && !isZone);
    shape->setUserPointer(this);
    if (body) (isZone ? body->zones : body->colliders).push_back(this);
    if (body && !isZone) return body->MarkStale();
    alone = MakeAlone();
    alone->setUserPointer(this);
    Place();
    physics->inside->Add(*alone);
    // Update the contacts, so that zones notice this collider, and a new zone notices sleeping bodies inside.
    physics->inside->UpdateContactsOnce(*alone);
}

void Collider::Detach() {
    if (alone) physics->inside->Remove(*alone);
    if (body && !alone) body->MarkStale();
    if (body) std::erase(alone ? body->zones : body->colliders, this);
    alone.reset();
    body = nullptr;
}

std::unique_ptr<btCollisionObject> Collider::MakeAlone() {
    auto thing = std::make_unique<btCollisionObject>();
    thing->setCollisionShape(shape.get());
    thing->setUserIndex(static_cast<int>(Owned::ByCollider));
    thing->setFriction(Friction * grip);
    auto response = isZone ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0;
    thing->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT | response);
    thing->forceActivationState(ISLAND_SLEEPING);
    return thing;
}

void Collider::Place() {
    auto pose = TransformOf(Owner());
    pose.setOrigin(pose * ToBullet(ScaledCenter()));
    alone->setWorldTransform(pose);
    // OnPoseChange() is called again only after the pose was read. Read it now, to notice the next change.
    Owner().ToWorld();
}

btTransform Collider::PoseIn(const Body& of) const {
    auto pose = &of.Owner() == &Owner() ? btTransform::getIdentity()
                                        : TransformOf(of.Owner()).inverse() * TransformOf(Owner());
    pose.setOrigin(pose * ToBullet(ScaledCenter()));
    return pose;
}

void Collider::Reshape() {
    if (!physics) return;
    auto wasZone = alone && !alone->hasContactResponse();
    auto before = activation;
    Detach();
    Attach();
    // Keep the old `activation`, so that present touches continue instead of ending and beginning again.
    if (isZone == wasZone) activation = before;
}

void Collider::OnPoseChange() {
    auto& inside = *physics->inside;
    if (body && !alone && inside.isShowing) return;  // the collider only moved along with its body
    (isZone ? inside.movedZones : inside.movedColliders).Add(*this);
}

void Collider::Follow() {
    auto& object = Owner();
    object.ToWorld();
    // The collider can't have got another body if its body is on this object, or if it has neither a body nor
    // a parent object.
    auto isAtRoot = body ? &body->Owner() == &object : !object.Parent();
    if ((!isAtRoot && FindBody() != body) || object.Scale() != shapedScale) return Reshape();
    if (alone) {
        auto& inside = *physics->inside;
        if (!isZone) inside.WakeAround(*alone);
        Place();
        inside.UpdateContactsOnce(*alone);
        inside.bullet.updateSingleAabb(alone.get());
    } else if (&object != &body->Owner()) {
        body->UpdateCollider(*this);
    }
}

btCollisionObject* Collider::InWorld() const {
    return alone ? alone.get() : body && body->parts ? &body->parts->solid : nullptr;
}

Extent Collider::WorldExtent() const {
    auto own = shape && Owner().Scale() == shapedScale ? nullptr : MakeShape(*this, Owner().Scale(), false);
    auto pose = TransformOf(Owner());
    pose.setOrigin(pose * ToBullet(center * Owner().Scale()));
    btVector3 lower, upper;
    (own ? own : shape)->getAabb(pose, lower, upper);
    return {FromBullet(lower), FromBullet(upper)};
}

void RegisterCollider(TypeRegistry& types) {
    types.Add<Form>("Platform.Form");
    AddComponent<Collider>(types, "Platform.Collider");
}

}  // namespace platform
