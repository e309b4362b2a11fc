#pragma once

#include "sdk/tester/ElementFactory.h"
#include "sdk/tester/PrefsParam.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

class TesterGUIService;

/// The first object of the name on or below another one. Throws when there has to be one.
SceneObject* FindNamed(SceneObject& document, std::string_view name, bool isRequired = false);

/// Fills the panel's layout and keeps it working, for one showing.
class DocumentBinding {
public:
    static constexpr auto LayoutScaleKey = "TESTERGUI_LAYOUT", DPIKey = "TESTERGUI_DPI";
    static constexpr float DefaultLayout = 34, DefaultDPI = 160;
    static constexpr Vector2 LayoutScaleRange{20, 80}, DPIScaleRange{60, 300};

    DocumentBinding(SceneObject& document, TesterGUIService& service);
    ~DocumentBinding();

private:
    void KeepClearOfNotches();
    void BindHeader() const;
    void BindLayoutSlider();
    void BindScaleSlider();
    void PlaceConsole();
    void AddSections();
    void AddSection(ITesterGUIFoldout& section);
    void OpenConsoleSection(Foldout& section) const;
    void ApplyLayout(float toolsShare);
    void ApplyScale(float dpi);
    std::shared_ptr<Slider> AdoptSlider(const char* name, const char* text, Vector2 range, float value);

    SceneObject& document;
    TesterGUIService& service;
    platform::Elements::Panel& panel;
    SceneObject *view, *tools;  ///< the places of the console and of the sections, may be none
    std::shared_ptr<TesterGUIConfigNode> config;
    FloatParam layout{LayoutScaleKey, DefaultLayout}, scale{DPIKey, DefaultDPI};
    StringParam foldoutPref{"FoldoutPref"};
    Vector2 layoutSize;  ///< of the canvas, as it was made
    std::shared_ptr<VisualElement> column;
    std::vector<std::shared_ptr<ElementFactory>> sections;
    ScopedConnection resizes;
};

}  // namespace Veltrane::TesterGUI
