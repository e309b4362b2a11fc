#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/events/Event.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "tests/support/TestApp.h"

namespace Veltrane::Events {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> calls;

struct LampColor : EventParameterComponent {
    std::string color = "red";
};
struct OtherParameter : EventParameterComponent {};

struct Lamp : Component {
    static void Describe(TypeBuilder<Lamp>& type) {
        type.FormerlyKnownAs("Test.Candle")
            .Method("Light", &Lamp::Light)
            .Method("Dim", &Lamp::Dim)
            .Method("Blink", &Lamp::Blink)
            .Method("Far", &Lamp::Far)
            .Method("Say", &Lamp::Say)
            .Method("Break", &Lamp::Break)
            .Method("Paint", &Lamp::Paint);
    }
    void Light() { calls.push_back(Owner().Name() + " lit"); }
    static void Dim(float share) { calls.push_back("dim " + NumberText(share)); }
    static void Blink(int32_t times) { calls.push_back("blink " + NumberText(times)); }
    static void Far(int64_t) { calls.push_back("far"); }
    static void Say(std::string_view text) { calls.push_back("say " + std::string(text)); }
    static void Break() { throw std::runtime_error("It broke."); }
    static void Paint(Ref<LampColor> color) { calls.push_back("paint " + color->color); }
};

class EventTest : public testing::Test {
protected:
    EventTest() {
        Core::Reset({});
        calls.clear();
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        RegisterEventTypes(types);
        types.InAssembly("Test");
        AddComponent<Lamp>(types, "Test.Lamp");
        AddComponent<LampColor, EventParameterComponent>(types, "Test.LampColor");
        AddComponent<OtherParameter, EventParameterComponent>(types, "Test.OtherParameter");
    }
    ~EventTest() override { Core::Reset(); }

    static EventAction<> Call(std::string method, ParameterType parameter) {
        EventAction<> action;
        action.classType = "Test.Lamp";
        action.classMethod = std::move(method);
        action.parameterType = parameter;
        action.parameters.intParameter = 5;
        action.parameters.floatParameter = 0.5f;
        action.parameters.stringParameter = "on";
        return action;
    }

    TestApp app;
    LogCapture log;
};

TEST_F(EventTest, CallsMethodsWithTheirFixedArgumentsInOrder) {
    Event<> event;
    event.actions = {Call("Blink", ParameterType::Int), Call("Far", ParameterType::Int),
                     Call("Say", ParameterType::String), Call("Unknown", ParameterType::Void),
                     Call("Dim", ParameterType::Float)};
    event.actions[2].classType = "Test.Candle";
    event.Execute();
    EXPECT_THAT(calls, IsEmpty()) << "nothing is resolved yet";

    event.Initialize();
    event.actions[0].parameters.intParameter = 7;  // no effect: the event has already been initialized
    event.Execute();
    EXPECT_THAT(calls, ElementsAre("blink 5", "say on", "dim 0.5"));
}

TEST_F(EventTest, AParameterComponentChoosesTheMethodByItsClass) {
    auto object = World::Current().Create("Parameters");
    auto color = object->Add<LampColor>();
    Event<> event;
    event.actions.assign(3, Call("Paint", ParameterType::Component));
    event.actions[0].parameters.parametersComponent = color;
    event.actions[1].parameters.parametersComponent = object->Add<OtherParameter>();
    event.Initialize();
    EXPECT_TRUE(log.Has(LogLevel::Error, "Event definition error. Event cannot be initialized"));
    event.Execute();
    EXPECT_THAT(calls, ElementsAre("paint red"));

    color->DestroyNow();
    event.Execute();
    EXPECT_EQ(calls.size(), 1u);
}

TEST_F(EventTest, SkipsTargetsThatAreGone) {
    auto hall = World::Current().Create("Hall"), cellar = World::Current().Create("Cellar");
    Event<> event;
    event.actions.assign(4, Call("Light", ParameterType::Void));
    event.actions[0].actionComponent = hall->Add<Lamp>();
    cellar->Add<Lamp>();
    event.actions[1].actionComponent = cellar;  // scene files name the object, not the component
    event.actions[3] = Call("Blink", ParameterType::Int);
    event.Initialize();
    event.Execute();
    EXPECT_THAT(calls, ElementsAre("Hall lit", "Cellar lit", "blink 5"));

    calls.clear();
    hall->DestroyNow();
    event.Execute();
    EXPECT_THAT(calls, ElementsAre("Cellar lit", "blink 5"));
    EXPECT_TRUE(log.Has(LogLevel::Warning, "The target of the action 'Test.Lamp.Light' is gone."));
}

TEST_F(EventTest, ATypedEventCarriesItsValue) {
    Event<float> event;
    event.actions = {Call("Dim", ParameterType::EventDefined), Call("Dim", ParameterType::Float),
                     Call("Dim", ParameterType::EventDefined), Call("Dim", ParameterType::Float)};
    event.actions[2].classType = event.actions[3].classType = "Test.Candle";
    event.Initialize();
    event.Initialize();
    event.Execute(0.25f);
    event.Execute(0.75f);
    EXPECT_THAT(calls, ElementsAre("dim 0.25", "dim 0.5", "dim 0.5", "dim 0.75", "dim 0.5", "dim 0.5"))
        << "a former name counts only for fixed arguments";
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Undefined action"));
}

TEST_F(EventTest, AnErrorEndsTheExecution) {
    Event<> event;
    event.actions = {Call("Blink", ParameterType::Int), Call("Break", ParameterType::Void),
                     Call("Blink", ParameterType::Int)};
    event.Initialize();
    EXPECT_THROW(event.Execute(), std::runtime_error);
    EXPECT_THAT(calls, ElementsAre("blink 5"));
}

}  // namespace
}  // namespace Veltrane::Events
