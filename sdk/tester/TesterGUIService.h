#pragma once

#include "sdk/core/TesterContract.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

class DocumentBinding;
class FpsCounterService;
class OutputPanel;
class StatusDisplayer;

/// The service of the tester overlay. It creates the sections of all modules, shows and hides the panel, and
/// stores whether it was open.
class TesterGUIService : public CoreService, public virtual ITesterGUIService {
public:
    static void Describe(TypeBuilder<TesterGUIService>& type);
    TesterGUIService();
    ~TesterGUIService() override;

    void Show() override;
    void Hide() override { Hide(true); }
    /// If savePreference is true, stores that the overlay is closed. Otherwise, the next start may open it
    /// again, see rememberStateBetweenSessions.
    void Hide(bool savePreference);
    bool IsVisible() const override { return isVisible; }
    bool IsReady() const;                          ///< false until the SDK is initialized
    void AttachToDocument(SceneObject& document);  ///< called by TesterGUIDocumentHandler with a new panel

    void DisplayStatus(const std::string& message);  ///< does nothing while the overlay is hidden
    OutputPanel& Console() const { return *console; }
    const std::vector<std::shared_ptr<ITesterGUIFoldout>>& Sections() const { return toolFoldouts; }

    void ShowFPSCounter() override;
    void HideFPSCounter() override;
    void PlaceFPSMarker(const std::string& description) override;
    void SetFPSPosition(const Rect& normalizedRect) override;

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    void OnCoreInitialized();
    void CreateToolInstances();
    std::shared_ptr<ITesterGUIFoldout> MakeSection(const Type& type) const;

    std::unique_ptr<OutputPanel> console;
    std::vector<std::shared_ptr<ITesterGUIFoldout>> toolFoldouts;  ///< sorted by class name
    std::unique_ptr<StatusDisplayer> statusDisplayHandler;
    std::unique_ptr<DocumentBinding> binding;
    bool isVisible = false, areSectionsMade = false;
    ScopedConnection started;
    ScopedConnection panelDestroyed;  ///< notifies this service when other code destroys the panel
};

}  // namespace Veltrane::TesterGUI
