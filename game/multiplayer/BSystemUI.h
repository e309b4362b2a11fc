#pragma once

#include "game/base/IBuildingMenu.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The menu of things to build.
class BSystemUI : public Component, public IBuildingMenu {
public:
    static void Describe(TypeBuilder<BSystemUI>& type);

    Ref<SceneObject> content;

    bool Active() const override { return content && content->IsActive(); }
    void SetActive(bool active) override {
        if (content) content->SetActive(active);
    }

    void OnCreate() override { Instance = this; }
};

}  // namespace Game
