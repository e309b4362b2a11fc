#pragma once

#include "platform/canvas/EventSystem.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::TesterGUI {

/// Carries the panel on an object that outlives all scenes, also when one of them brought it along. The panel
/// exists only while it is shown.
class TesterGUIDocumentHandler : public Component {
public:
    static void Describe(TypeBuilder<TesterGUIDocumentHandler>& type);
    static TesterGUIDocumentHandler& Instance();  ///< made when there is none
    static bool IsDocumentVisible() { return instance && instance->document; }
    static void ShowStatic();
    static void HideStatic();

    bool ShowUIDocument();
    void HideUIDocument();
    SceneObject* Doc() const { return document; }  ///< the panel, none while it is hidden

    bool showOnStart = false;  ///< set in a scene file: shows the panel with the scene, once the SDK runs

    void OnStart() override;
    void OnLateFrame() override;  ///< after everybody else has heard of the back key
    void OnDestroy() override { backKey.Release(); }

private:
    bool CheckDocument();
    bool BuildUI();

    static inline Ref<TesterGUIDocumentHandler> instance;
    Ref<SceneObject> document;
    ScopedConnection started;
    UI::BackKeyHold backKey;
    bool wasChecked = false, isDocumentValid = false;
};

}  // namespace Veltrane::TesterGUI
