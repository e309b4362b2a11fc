#pragma once

#include "sdk/tester/ElementFactory.h"
#include "sdk/tester/PrefsParam.h"
#include "sdk/tester/TesterGUIConfigNode.h"

namespace Veltrane::TesterGUI {

class TesterGUIService;

/// Returns the first object with this name: `document` or an object below it. If there is none, returns null,
/// or throws ArgumentError with `isRequired`.
SceneObject* FindNamed(SceneObject& document, std::string_view name, bool isRequired = false);

/// Fills the overlay's panel with its console and sections, and handles its sliders and buttons. A new
/// DocumentBinding is created each time the overlay is shown.
class DocumentBinding {
public:
    static constexpr auto LayoutScaleKey = "TESTERGUI_LAYOUT", DPIKey = "TESTERGUI_DPI";
    /// DefaultLayout is the sections' share of the panel's width, in percent. DefaultDPI is the value of
    /// the scale slider at which the contents have their normal size. Higher values make them smaller.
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
    /// The template's objects that contain the console and the sections. Null if the template lacks them.
    SceneObject *view, *tools;
    std::shared_ptr<TesterGUIConfigNode> config;
    FloatParam layout{LayoutScaleKey, DefaultLayout}, scale{DPIKey, DefaultDPI};
    StringParam foldoutPref{"FoldoutPref"};
    Vector2 layoutSize;                     ///< CanvasScaling::reference of the panel's canvas at DefaultDPI
    std::shared_ptr<VisualElement> column;  ///< parent element of the sections
    std::vector<std::shared_ptr<ElementFactory>> sections;
    ScopedConnection resizes;
};

}  // namespace Veltrane::TesterGUI
