#include "platform/models/Held.h"

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/models/ModelView.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void Held::Describe(TypeBuilder<Held>& type) { type.Field<&Held::by>(); }

void Held::OnCreate() {
    auto above = Owner().Parent();
    auto holder = above ? above->FindUpward<ModelView>() : nullptr;
    auto part = holder ? holder->Part(by) : nullptr;
    if (!part) {
        EngineLog::Error(Format("Nothing above '{0}' has a part '{1}' to hold it.", Owner().Name(), by),
                         &Owner());
        return;
    }
    auto atRest = holder->model->AtRest(by);
    auto back = atRest.rotation.Inverse();
    Owner().SetParent(part, false);
    Owner().SetLocalRotation(back);
    Owner().SetLocalPosition(back * -atRest.position);
}

void RegisterHeld(TypeRegistry& types) { AddComponent<Held>(types, "Platform.Held"); }

}  // namespace platform
