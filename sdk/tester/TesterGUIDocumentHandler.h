#pragma once

#include "platform/canvas/EventSystem.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::TesterGUI {

/// Creates the overlay's panel when it is shown, and destroys it when it is hidden. The component can be part
/// of a scene; otherwise it is created when needed. Its object stays when another scene is loaded.
class TesterGUIDocumentHandler : public Component {
public:
    static void Describe(TypeBuilder<TesterGUIDocumentHandler>& type);
    static TesterGUIDocumentHandler& Instance();  ///< created if there is none
    static bool IsDocumentVisible() { return instance && instance->document; }
    static void ShowStatic();
    static void HideStatic();

    bool ShowUIDocument();
    void HideUIDocument();
    SceneObject* Doc() const { return document; }  ///< the panel's root object, or null while it is hidden

    /// Can be set in a scene file: shows the panel as soon as the scene is loaded and the SDK runs.
    bool showOnStart = false;

    void OnStart() override;
    /// The back key closes an open list of choices, otherwise the panel. This happens late in the frame, so
    /// that the game's windows, which get the key again without the panel, don't react to the same press.
    void OnLateFrame() override;
    void OnDestroy() override { backKey.Release(); }

private:
    bool CheckDocument();
    bool BuildUI();

    static inline Ref<TesterGUIDocumentHandler> instance;
    Ref<SceneObject> document;
    ScopedConnection started;
    UI::BackKeyHold backKey;
    bool wasChecked = false, isDocumentValid = false;
    bool hadInput = false;  ///< whether the panel got the input in the previous frame, and no page above it
};

}  // namespace Veltrane::TesterGUI
