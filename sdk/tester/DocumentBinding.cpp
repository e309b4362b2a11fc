/*
 * Connects the objects of a loaded panel layout with the tester's service: header, close button,
 * sliders, console and sections. The constructor does all of this once, finding objects by name.
 * The background and the close button are required, while most other parts are skipped if the
 * layout lacks them. Slider changes are stored, applied and reported as a status. The destructor
 * undoes what would outlast the panel.
 */
#include "sdk/tester/DocumentBinding.h"

#include "platform/canvas/Canvas.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/ScrollArea.h"
#include "platform/canvas/Stack.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/EngineLog.h"
#include "platform/device/Device.h"
#include "platform/device/Screen.h"
#include "platform/elements/Panel.h"
#include "sdk/log/Log.h"
#include "sdk/tester/ConsoleFoldout.h"
#include "sdk/tester/OutputPanel.h"
#include "sdk/tester/TesterGUIService.h"
#include "sdk/tester/UIObjectNames.h"
#include "sdk/tester/UIStyles.h"

namespace Veltrane::TesterGUI {

SceneObject* FindNamed(SceneObject& document, std::string_view name, bool isRequired) {
    auto found = document.Name() == name ? &document : nullptr;
    for (auto child : document.Children()) {
        // Searches depth first and leaves isRequired out, so that a branch without the name
        // doesn't throw. Only the outermost call does, after the whole tree has been searched.
        if (!found) found = FindNamed(*child, name);
    }
    if (!found && isRequired) throw ArgumentError("The panel's layout has no \"" + std::string(name) + "\".");
    return found;
}

DocumentBinding::DocumentBinding(SceneObject& document, TesterGUIService& service)
    : document(document),
      service(service),
      panel(*document.Find<platform::Elements::Panel>()),
      view(FindNamed(document, UIObjectNames::OutputPanelName)),
      tools(FindNamed(document, UIObjectNames::ToolbarPanelName)),
      config(TesterGUIConfigNode::Current()) {
    // Called once directly, because the event reports only later changes of the screen.
    KeepClearOfNotches();
    resizes = Screen::Current().Changed.Add(this, &DocumentBinding::KeepClearOfNotches);
    BindHeader();
    constexpr auto Luma = UIStyles::baseBgLuma;
    FindNamed(document, UIObjectNames::Background, true)
        ->Find<Image>()
        ->SetColor({Luma, Luma, Luma, config->displayConfiguration.backgroundOpacity});
    auto close = std::make_shared<Button>();
    panel.Adopt(close, *FindNamed(document, UIObjectNames::CloseButtonName, true));
    close->Clicked.Add([&service] { service.Hide(); });
    BindLayoutSlider();
    BindScaleSlider();
    if (tools) {
        // The console comes first, because its section reads from it whether it is visible, and
        // PlaceConsole() sets that.
        PlaceConsole();
        AddSections();
    }
}

DocumentBinding::~DocumentBinding() {
    // This function refers to this object and to a foldout of the panel, so the console must not
    // keep it any longer.
    service.Console().showMore = nullptr;
    for (auto& section : sections) section->Destroy();
}

void DocumentBinding::KeepClearOfNotches() {
    auto inner = FindNamed(document, "Safe area");
    if (!inner) return;
    auto& screen = Screen::Current();
    auto& safe = screen.SafeArea();
    // Anchors are shares of the screen. If the safe area of a screen 2000 wide reaches from 100 to
    // 1900, the anchors are 0.05 and 0.95.
    auto share = [size = screen.Size()](float x, float y) { return Vector2{x / size.x, y / size.y}; };
    Rectangle::Of(*inner).SetAnchors(share(safe.x, safe.y), share(safe.Right(), safe.Top()));
}

void DocumentBinding::BindHeader() const {
    auto header = FindNamed(document, UIObjectNames::AppHeaderLabel);
    auto text = header ? header->Find<TextBox>() : nullptr;
    if (!text) return;
    auto& program = Device::Current().program;
    text->SetText(Format("{0} {1} \n{2}  ", program.name, program.version, program.packageId));
}

// Sliders

std::shared_ptr<Slider> DocumentBinding::AdoptSlider(const char* name, const char* text, Vector2 range,
                                                     float value) {
    auto body = FindNamed(document, name);
    if (!body) return nullptr;
    auto slider = std::make_shared<Slider>(text, range.x, range.y, value);
    panel.Adopt(slider, *body);
    return slider;
}

void DocumentBinding::BindLayoutSlider() {
    auto slider = AdoptSlider(UIObjectNames::ConsolePosSliderName, "Split", LayoutScaleRange, layout.Value());
    if (slider) {
        slider->ValueChanged.Add([this](float value) {
            layout.SetValue(value);
            ApplyLayout(value);
            service.DisplayStatus(Format("Layout split {0}", value));
        });
    }
    // The stored split also applies to a layout that has no slider for it.
    ApplyLayout(slider ? slider->Value() : layout.Value());
}

void DocumentBinding::ApplyLayout(float toolsShare) {
    // A share of 30 gives an edge at 0.7: the console fills the left 70 percent and the tools the
    // rest.
    auto edge = 1 - toolsShare / 100;
    auto stretch = [](SceneObject* object, float from, float to) {
        if (object) Rectangle::Of(*object).SetAnchors({from, 0}, {to, 1});
    };
    stretch(view, 0, edge);
    stretch(tools, edge, 1);
}

void DocumentBinding::BindScaleSlider() {
    auto slider = AdoptSlider(UIObjectNames::ScreenScaleSliderName, "Scale", DPIScaleRange, scale.Value());
    // Without the slider, the template's scaling stays as it is, and the stored value is not
    // applied.
    if (!slider) return;
    slider->ValueChanged.Add([this](float value) {
        scale.SetValue(value);
        ApplyScale(value);
        service.DisplayStatus(Format("Setting dpi: {0}", value));
    });
    ApplyScale(slider->Value());
}

/// Changes the size in which the panel's contents appear. With DefaultDPI, it is the size in the template.
/// With twice that value, everything appears half as large.
void DocumentBinding::ApplyScale(float dpi) {
    auto canvas = document.Find<Canvas>();
    if (!canvas) return;
    auto scaling = canvas->Scaling();
    // Remembers the template's size on the first call, when layoutSize is still zero. Each call
    // scales from this size: 800 becomes 1600 at twice DefaultDPI and 800 again at DefaultDPI.
    // Scaling the current size instead would add up the changes.
    if (layoutSize == Vector2{}) layoutSize = scaling.reference;
    scaling.reference = layoutSize * (dpi / DefaultDPI);
    canvas->SetScaling(scaling);
}

// Console and sections

void DocumentBinding::PlaceConsole() {
    if (!view) return Log::InfoFormat("[{0}] No output element found.", "TesterGUIService");
    auto& console = service.Console();
    panel.Show(console.GetVisualElement(), *view);
    console.SetConsoleContainer(*view);
    console.SetVisible(config->console.showConsole);
}

void DocumentBinding::AddSections() {
    column = std::make_shared<VisualElement>("Sections");
    panel.Show(column, *tools);
    for (auto& section : service.Sections()) {
        // A section that throws is logged, and the sections after it are still added.
        try {
            AddSection(*section);
        } catch (const std::exception& error) {
            Log::ErrorFormat("[TesterGUI] Exception while getting foldout content for {0}: {1}",
                             section->Name(), error.what());
        }
    }
}

void DocumentBinding::AddSection(ITesterGUIFoldout& section) {
    auto factory = ElementFactory::ForSection(section.Name());
    // Stored before the section is filled, so that the destructor also destroys it if
    // FillContent() throws or adds nothing.
    sections.push_back(factory);
    auto foldout = factory->Foldout();
    auto name = section.Name();
    foldout->SetOpen(name == foldoutPref.Value());
    foldout->Opened.Add([this, name](bool isOpen) {
        // Closing a section doesn't clear the name, so the section opened last is open again in
        // the next panel.
        if (isOpen) foldoutPref.SetValue(name);
    });
    section.FillContent(*factory);
    if (foldout->Children().empty()) return;
    column->Add(foldout);
    if (dynamic_cast<ConsoleFoldout*>(&section))
        service.Console().showMore = [this, foldout = foldout.get()] { OpenConsoleSection(*foldout); };
}

void DocumentBinding::OpenConsoleSection(Foldout& section) const {
    // Switches between open and closed, then scrolls to the section in both cases.
    section.SetOpen(!section.IsOpen());
    auto scroll = tools->Find<ScrollArea>();
    auto list = column->Body();
    if (!scroll || !list) return;
    // Opening or closing changes the heights, so the list must be arranged before positions are
    // read from it.
    list->Find<Stack>()->Arrange();
    auto& place = Rectangle::Of(*section.Body());
    // The part of the list that doesn't fit. With a list 1500 high and tools 500 high, it is 1000,
    // so a section that begins 400 below the top gives position 0.4. One at 1200 is limited to 1,
    // and a list that fits stays at 0.
    auto room = Rectangle::Of(*list).Size().y - Rectangle::Of(*tools).Size().y;
    auto above = -place.UpperOffset().y;
    scroll->SetPosition({0, room > 0 ? std::min(above / room, 1.0f) : 0});
}

}  // namespace Veltrane::TesterGUI
