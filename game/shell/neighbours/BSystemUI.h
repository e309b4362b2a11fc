#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

struct BSystem {
    static inline Static<bool> inMenu{false};  ///< the building menu is open
};

/// The menu of things to build.
class BSystemUI : public Component {
public:
    static void Describe(TypeBuilder<BSystemUI>& type);

    static inline Static<WeakRef<BSystemUI>> Instance;

    Ref<SceneObject> content;

    bool Active() const { return content && content->IsActive(); }
    void SetActive(bool active) {
        if (content) content->SetActive(active);
    }

    void OnCreate() override { Instance = this; }
};

}  // namespace Game
