#include <gtest/gtest.h>

#include "platform/core/TypeRegistry.h"
#include "platform/render/Camera.h"
#include "platform/render/RegisterTypes.h"
#include "platform/scene/World.h"
#include "sdk/tester/BasicInspectorFoldout.h"
#include "tests/support/FilledSection.h"
#include "tests/support/TestApp.h"

namespace Veltrane::TesterGUI {
namespace {

TEST(BasicInspectorTest, ASliderReachesWhatItsFieldAllows) {
    TestApp app;
    RegisterRenderTypes(TypeRegistry::Instance());
    auto camera = World::Current().Create("Eye")->Add<Camera>();
    BasicInspectorFoldout inspector;
    FilledSection section(inspector);
    section.Find<Foldout>("Eye (0)").SetOpen(true);
    auto& slider = section.Find<Slider>("fieldOfView");
    slider.SetValue(1000);
    EXPECT_EQ(camera->fieldOfView, 179);
    slider.SetValue(0);
    EXPECT_EQ(camera->fieldOfView, 1);
}

struct Door : Component {
    static void Describe(TypeBuilder<Door>& type) { type.Method("Knock", &Door::Knock); }
    void Knock() { ++knocks; }
    int knocks = 0;
};
struct Gate : Door {
    static void Describe(TypeBuilder<Gate>& type) { type.Method("Open", &Gate::Open); }
    void Open() {}
};

TEST(BasicInspectorTest, MethodsOfBaseClassesHaveButtonsToo) {
    TestApp app;
    AddComponent<Door>(TypeRegistry::Instance(), "Test.Door");
    AddComponent<Gate, Door>(TypeRegistry::Instance(), "Test.Gate");
    auto gate = World::Current().Create("Gate")->Add<Gate>();
    BasicInspectorFoldout inspector;
    FilledSection section(inspector);
    section.Find<Foldout>("Gate (0)").SetOpen(true);
    section.Press("Open");
    section.Press("Knock");
    EXPECT_EQ(gate->knocks, 1);
}

TEST(BasicInspectorTest, ManyChildrenAreAllListed) {
    TestApp app;
    auto& crowd = *World::Current().Create("Crowd");
    for (int i = 1; i <= 201; ++i) World::Current().Create(std::to_string(i), &crowd);
    BasicInspectorFoldout inspector;
    FilledSection section(inspector);
    section.Find<Foldout>("Crowd (201)").SetOpen(true);
    for (auto [title, first, last] :
         {std::tuple("1 to 100", 1, 100), {"101 to 200", 101, 200}, {"201 to 201", 201, 201}}) {
        auto& part = section.Find<Foldout>(title);
        part.SetOpen(true);
        for (int i = first; i <= last; ++i) section.Find<Foldout>(Format("- {0} (0)", i), &part);
        EXPECT_EQ(part.Children().size(), static_cast<size_t>(last - first + 1));
    }
}

}  // namespace
}  // namespace Veltrane::TesterGUI
