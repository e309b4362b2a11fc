/*
 * Supplies the copies for a pool of scene objects. BaseObjectPool decides when to call these
 * methods and stores the elements; here they copy the template, destroy copies and forward events
 * to the optional callbacks.
 */
#include "sdk/util/ObjectPools.h"

#include "platform/resources/Resources.h"

namespace Veltrane {
namespace {

SceneObject* LoadTemplate(const std::string& path) {
    auto original = Resources::Current().LoadTemplate(path);
    if (!original) {
        Exceptions::Throw(
            ArgumentError(Format("Resource Load Exception. The resource under {0} can't be found!", path)));
    }
    return original;
}

// Runs in the initializer list, so a null template stops construction before any copy is made.
SceneObject* Require(SceneObject* original) {
    if (!original) {
        Exceptions::Throw(
            ArgumentError("TemplateObjectPool requires template that is not a null reference."));
    }
    return original;
}

}  // namespace

TemplateObjectPool<SceneObject>::TemplateObjectPool(SceneObject* original, SceneObject* parent,
                                                    bool applyTemplateScale, Callbacks callbacks)
    : original(Require(original)),
      parent(parent),
      applyScale(applyTemplateScale),
      callbacks(std::move(callbacks)) {}

TemplateObjectPool<SceneObject>::TemplateObjectPool(const std::string& templatePath, SceneObject* parent,
                                                    bool applyTemplateScale, Callbacks callbacks)
    : original(LoadTemplate(templatePath)),
      parent(parent),
      applyScale(applyTemplateScale),
      callbacks(std::move(callbacks)) {}

Ref<SceneObject> TemplateObjectPool<SceneObject>::CreateElement() {
    // The template may have been destroyed since construction; the new element is null then.
    if (!original) return nullptr;
    Ref<SceneObject> element = World::Current().Copy(*original);
    element->SetPosition({});
    element->SetRotation({});
    if (parent) element->SetParent(parent);
    // Set after the parent, so the template's local scale is the final one.
    if (applyScale) element->SetLocalScale(original->LocalScale());
    if (callbacks.objectCreated) callbacks.objectCreated(element);
    return element;
}

void TemplateObjectPool<SceneObject>::DestroyElement(const Ref<SceneObject>& element) {
    // Called before destruction, while a living element can still be used.
    if (callbacks.willDestroyObject) callbacks.willDestroyObject(element);
    if (element) element->Destroy();
}

void TemplateObjectPool<SceneObject>::OnObjectTaken(const Ref<SceneObject>& element) {
    if (callbacks.objectTaken) callbacks.objectTaken(element);
}

void TemplateObjectPool<SceneObject>::OnObjectReturned(const Ref<SceneObject>& element) {
    // In a full pool, this runs just before DestroyElement(). With a maximum of 2 and 2 inactive,
    // a release calls objectReturned, then willDestroyObject.
    if (callbacks.objectReturned) callbacks.objectReturned(element);
}

}  // namespace Veltrane
