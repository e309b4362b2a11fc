#pragma once

#include "sdk/core/TesterContract.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

class DocumentBinding;
class FpsCounterService;
class OutputPanel;
class StatusDisplayer;

/// Finds the sections of all modules, shows the panel and remembers whether it was open.
class TesterGUIService : public CoreService, public virtual ITesterGUIService {
public:
    static void Describe(TypeBuilder<TesterGUIService>& type);
    TesterGUIService();
    ~TesterGUIService() override;

    void Show() override;
    void Hide() override { Hide(true); }
    void Hide(bool savePreference);
    bool IsVisible() const override { return isVisible; }
    bool IsReady() const;                          ///< false until the SDK runs: sections ask all services
    void AttachToDocument(SceneObject& document);  ///< fills the panel that is being shown

    void DisplayStatus(const std::string& message);  ///< nothing while it is hidden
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
    std::vector<std::shared_ptr<ITesterGUIFoldout>> toolFoldouts;  ///< in their order
    std::unique_ptr<StatusDisplayer> statusDisplayHandler;
    std::unique_ptr<DocumentBinding> binding;
    bool isVisible = false, areSectionsMade = false;
    ScopedConnection started;
    ScopedConnection taken;  ///< somebody destroyed the panel
};

}  // namespace Veltrane::TesterGUI
