#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/SceneReader.h"
#include "tests/platform/scene/SceneTest.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace platform {
namespace {

enum class Wood { Oak, Fir };
void DescribeType(TypeBuilder<Wood>& type) { type.Row("Oak", Wood::Oak).Row("Fir", Wood::Fir); }

struct Lock {
    static void Describe(TypeBuilder<Lock>& type) { type.Field<&Lock::pins>(); }
    virtual ~Lock() = default;
    int pins = 0;
};
struct CodeLock : Lock {
    static void Describe(TypeBuilder<CodeLock>& type) { type.Field<&CodeLock::code>(); }
    std::string code;
};
struct Sign {
    std::string path;
};

class Handle : public Component {};
class Door : public Component {
public:
    static void Describe(TypeBuilder<Door>& type) {
        type.Field<&Door::width>(Alias{"w"}, FormerName{"breadth"})
            .Field<&Door::steps>()
            .Field<&Door::title>()
            .Field<&Door::initial>()
            .Field<&Door::wood>()
            .Field<&Door::offset>()
            .Field<&Door::color>()
            .Field<&Door::turn>()
            .Field<&Door::spot>()
            .Field<&Door::lock>()
            .Field<&Door::locks>()
            .Field<&Door::prices>()
            .Field<&Door::handle>()
            .Field<&Door::ways>()
            .Field<&Door::sign>()
            .Field<&Door::opened>()
            .Method("Open", &Door::Open)
            .Method("Lean", &Door::Lean)
            .Method("Grip", &Door::Grip)
            .Method("Swing", &Door::Swing)
            .Method("KnockAll", &Door::KnockAll)
            .Method("Write", [](Door& door, const std::vector<std::string>& all) { door.title = all.back(); })
            .Method("Write", [](Door& door, const std::string& text) { door.title = text; });
    }
    void Open(float to) { openTo = to; }
    void Lean() { ++leans; }
    void Grip(Ref<Handle> by) { gripped = by; }
    void Swing(float to, Ref<Handle> by) {
        openTo = to;
        gripped = by;
    }
    static void KnockAll(const std::string& how, int32_t times) { knocked = how + std::to_string(times); }
    static inline std::string knocked;

    float width = 1;
    uint8_t steps = 0;
    std::optional<std::string> title = "Door";
    char16_t initial = 'D';
    Wood wood = Wood::Oak;
    Vector3 offset;
    Color color;
    Quaternion turn;
    std::optional<Rect> spot;
    Lock lock;
    std::vector<std::shared_ptr<Lock>> locks;
    OrderedMap<int, float> prices;
    Ref<Handle> handle;
    std::vector<Ref<SceneObject>> ways;
    std::shared_ptr<Sign> sign;
    AuthoredCalls opened;

    float openTo = 0;
    int leans = 0;
    Ref<Handle> gripped;
};

class SceneReaderTest : public SceneTest {
protected:
    void SetUp() override {
        auto& types = TypeRegistry::Instance();
        types.Add<Wood>("Test.Wood");
        types.Add<Lock>("Test.Lock");
        types.Add<CodeLock, Lock>("Test.CodeLock");
        AddComponent<Handle>(types, "Test.Handle");
        AddComponent<Door>(types, "Test.Door");
        world.ReadAssetsWith<Sign>([](const std::string& path) {
            return path == "signs/exit" ? std::make_shared<Sign>(path) : nullptr;
        });
        world.FindTemplatesWith([this](const std::string& name) -> SceneObject* {
            auto found = scenes.find(name);
            return found == scenes.end() ? nullptr : world.ReadTemplate(name, found->second);
        });
    }

    /// A scene with one door that has these fields.
    std::string WithDoor(const std::string& fields) {
        return R"({"objects": [{ "name": "Hall", "components": [{ "Test.Door": )" + fields + "}]}]}";
    }
};

TEST_F(SceneReaderTest, SetsEveryKindOfField) {
    scenes["S"] = R"({ "objects": [ // a comment
        { "name": "Hall", "tag": "Inside", "layer": "UI", "position": [1, 2, 3], "rotation": [0, 90, 0],
          "scale": [2, 2, 2],
          "components": [
            { "enabled": false, "Test.Door": {
                "breadth": 2.5, "steps": 255, "title": null, "initial": "É", "wood": "Fir", "offset": [0, 1.5, -2],
                "color": [1, 0.5, 0], "turn": [0, 180, 0], "spot": [1, 2, 3, 4],
                "lock": { "pins": 4 }, "locks": [{ "pins": 1 }, null, { "$type": "Test.CodeLock", "code": "42", "pins": 2 }],
                "prices": { "10": 0.5, "2": 4 },
                "handle": "Knob", "ways": [".", "/Yard/Gate", null], "sign": "signs/exit",
                "opened": [
                    { "target": "/Yard", "component": "Test.Door", "call": "Open", "argument": 3 },
                    { "target": "/Yard", "component": "Test.Door", "call": "Lean" },
                    { "target": "/Yard", "component": "Test.Door", "call": "Grip", "argument": "Knob" },
                    { "target": "Knob", "call": "SetActive", "argument": false } ] } } ],
          "children": [{ "name": "Knob", "components": [{ "Test.Handle": {} }] }] },
        { "name": "Yard", "active": false, "layer": 7, "components": [{ "Test.Door": {} }],
          "children": [{ "name": "Gate" }] } ] })";
    ASSERT_TRUE(world.LoadNow("S"));
    auto hall = world.FindByName("Hall");
    auto knob = hall->FindChild("Knob");
    auto yard = world.ActiveScene()->Roots()[1];
    EXPECT_EQ(hall->Tag(), "Inside");
    EXPECT_EQ(hall->Layer(), 5);
    EXPECT_EQ(hall->LocalScale().x, 2);
    EXPECT_NEAR(hall->LocalEuler().y, 90, 1e-3);
    EXPECT_FALSE(yard->IsActive());
    EXPECT_EQ(yard->Layer(), 7);

    auto& door = *hall->Find<Door>();
    EXPECT_FALSE(door.IsEnabled());
    EXPECT_EQ(door.width, 2.5f);
    EXPECT_EQ(door.steps, 255);
    EXPECT_EQ(door.title, std::nullopt);
    EXPECT_EQ(door.initial, u'É');
    EXPECT_EQ(door.wood, Wood::Fir);
    EXPECT_EQ(door.offset, (Vector3{0, 1.5f, -2}));
    EXPECT_EQ(door.color, (Color{1, 0.5f, 0, 1}));
    EXPECT_NEAR(door.turn.ToEuler().y, 180, 1e-3);
    EXPECT_EQ(door.spot, (Rect{1, 2, 3, 4}));
    EXPECT_EQ(door.lock.pins, 4);
    ASSERT_EQ(door.locks.size(), 3u);
    EXPECT_EQ(door.locks[0]->pins, 1);
    EXPECT_EQ(door.locks[1], nullptr);
    auto codeLock = std::dynamic_pointer_cast<CodeLock>(door.locks[2]);
    ASSERT_TRUE(codeLock);
    EXPECT_EQ(codeLock->code, "42");
    EXPECT_EQ(codeLock->pins, 2);
    EXPECT_EQ(door.prices, (OrderedMap<int, float>{{10, 0.5f}, {2, 4}}));
    EXPECT_EQ(door.handle, knob->Find<Handle>());
    EXPECT_THAT(door.ways, ElementsAre(hall, yard->FindChild("Gate"), nullptr));
    EXPECT_EQ(door.sign->path, "signs/exit");

    door.opened.Run();
    auto& other = *yard->Find<Door>();
    EXPECT_EQ(other.openTo, 3);
    EXPECT_EQ(other.leans, 1);
    EXPECT_EQ(other.gripped, door.handle);
    EXPECT_FALSE(knob->IsActive());
}

TEST_F(SceneReaderTest, CallsMayHaveSeveralArguments) {
    scenes["S"] = R"({ "objects": [
        { "name": "Hall", "components": [{ "Test.Handle": {} }, { "Test.Door": { "opened": [
            { "target": ".", "component": "Test.Door", "call": "Swing", "arguments": [0.5, "."] },
            { "class": "Test.Door", "call": "KnockAll", "arguments": ["softly", 3] },
            { "target": "/Yard", "call": "SetActive", "arguments": [false] } ] } }] },
        { "name": "Yard" }] })";
    ASSERT_TRUE(world.LoadNow("S"));
    auto& door = *world.FindAny<Door>();
    door.opened.Run(true);
    EXPECT_EQ(door.openTo, 0.5f);
    EXPECT_EQ(door.gripped, door.Owner().Find<Handle>());
    EXPECT_EQ(Door::knocked, "softly3");
    EXPECT_FALSE(world.ActiveScene()->Roots()[1]->IsActive());

    auto copy = world.Copy(door.Owner());
    copy->Find<Door>()->opened.Run();
    EXPECT_EQ(copy->Find<Door>()->gripped, copy->Find<Handle>());
    scenes["None"] = WithDoor(
        R"({ "opened": [{ "target": ".", "component": "Test.Door", "call": "Swing", "arguments": [1, null] }] })");
    world.LoadNow("None");
    auto& free = *world.FindByName("Hall")->Find<Door>();
    free.opened.Run();
    EXPECT_EQ(free.openTo, 1);
}

TEST_F(SceneReaderTest, CallsFindTheOperationThatTakesTheirArgument) {
    for (auto [argument, title] : {std::pair(R"("Exit")", "Exit"), {R"(["No", "way"])", "way"}}) {
        scenes["S"] = WithDoor(R"({ "opened": [
            { "target": ".", "component": "Test.Door", "call": "Write", "argument": )" +
                               std::string(argument) + "}]}");
        ASSERT_TRUE(world.LoadNow("S"));
        auto& door = *world.FindAny<Door>();
        door.opened.Run();
        EXPECT_EQ(door.title, title);
    }
}

TEST_F(SceneReaderTest, CallsMayTakeWhatTheRaiseCarries) {
    scenes["S"] = WithDoor(R"({ "opened": [
        { "target": ".", "component": "Test.Door", "call": "Open" },
        { "target": ".", "component": "Test.Door", "call": "Lean" } ] })");
    world.LoadNow("S");
    auto& door = *world.FindAny<Door>();
    door.opened.Run(0.75f);
    EXPECT_EQ(door.openTo, 0.75f);
    EXPECT_EQ(door.leans, 1);
    LogCapture log;
    door.opened.Run();  // the event has no target
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(door.leans, 2);
}

TEST_F(SceneReaderTest, PlacesTemplatesAndChangesThem) {
    scenes["Cabin"] =
        R"({ "name": "Cabin", "tag": "Home", "components": [{ "Test.Door": { "width": 3, "steps": 2 } }],
                           "children": [{ "name": "Knob", "components": [{ "Test.Handle": {} }] }] })";
    scenes["S"] = R"({"objects": [{ "name": "First", "template": "Cabin", "position": [5, 0, 0],
                                    "components": [{ "Test.Door": { "steps": 4, "handle": "Knob" } },
                                                   { "Test.Door": {} }] },
                                  { "template": "Cabin" },
                                  { "name": "Changed", "template": "Cabin", "children": [
                                      { "name": "Knob", "tag": "Round" }, { "name": "Knob" }] },
                                  { "name": "Street", "template": "House", "children": [
                                      { "name": "Cabin/Knob", "active": false }] }]})";
    scenes["House"] = R"({ "name": "House", "children": [{ "template": "Cabin" }] })";
    ASSERT_TRUE(world.LoadNow("S"));
    auto changed = world.FindByName("Changed");
    ASSERT_EQ(changed->Children().size(), 2u) << "the template has one of them";
    EXPECT_EQ(changed->Children()[0]->Tag(), "Round");
    EXPECT_TRUE(changed->Children()[0]->Find<Handle>());
    EXPECT_FALSE(world.FindByName("Street")->FindChild("Cabin/Knob")->IsActiveSelf());

    auto first = world.FindByName("First");
    EXPECT_EQ(first->Tag(), "Home");
    EXPECT_EQ(first->Position().x, 5);
    auto doors = first->FindAll<Door>();
    ASSERT_EQ(doors.size(), 2u);
    EXPECT_EQ(doors[0]->width, 3);
    EXPECT_EQ(doors[0]->steps, 4);
    EXPECT_EQ(doors[0]->handle, first->FindBelow<Handle>());
    EXPECT_EQ(world.FindByName("Cabin")->Find<Door>()->steps, 2);
}

TEST_F(SceneReaderTest, ATemplateNeverRunsItself) {
    auto original =
        world.ReadTemplate("Cabin", R"({ "name": "Cabin", "components": [{ "Test.Door": {} }] })");
    AdvanceFrames(1);
    EXPECT_TRUE(original->IsActiveSelf());
    EXPECT_FALSE(original->IsActive());
    EXPECT_TRUE(world.FindAll<Door>(true).empty());
    EXPECT_TRUE(world.Copy(*original)->IsActive());
    world.CreateScene("Other");
    EXPECT_FALSE(original->IsDestroyed());
}

TEST_F(SceneReaderTest, RefusesBadFilesWithPlaceAndReason) {
    scenes["Ring"] = R"({ "template": "Ring" })";
    struct Case {
        std::string text, place, reason;
    };
    std::string deep = R"({"objects": )";
    for (int i = 0; i < 5000; ++i) deep += R"([{ "name": "A", "children": )";
    deep += "[]";
    for (int i = 0; i < 5000; ++i) deep += "}]";
    const Case cases[] = {
        {"{\n  \"objects\": [,]}", "line 2", "syntax error"},
        {std::string(100'000, '['), "line 1", "syntax error"},
        {deep + "}", "/A/A/A", "nested too deeply"},
        {R"({"objects": [{ "name": 1 }]})", "name", "A text is expected here, not 1."},
        {R"({"objects": [{}]})", "", "needs a name"},
        {R"({"objects": [5]})", "", "not 5"},
        {R"({"objects": [{ "name": "A", "layer": "Nowhere" }]})", "/A, layer", "\"Nowhere\""},
        {R"({"objects": [{ "name": "A", "layer": 32 }]})", "/A, layer", "0 to 31"},
        {R"({"objects": [{ "name": "A", "children": [{ "name": "B", "size": 1 }] }]})", "/A/B", "'size'"},
        {R"({"objects": [{ "name": "A", "components": [{ "Test.Window": {} }] }]})", "/A, Test.Window",
         "no component"},
        {R"({"objects": [{ "name": "A", "components": [{ "Test.Lock": {} }] }]})", "/A, Test.Lock",
         "no component"},
        {R"({"objects": [{ "name": "A", "components": ["Test.Door"] }]})", "/A", "A component"},
        {R"({"objects": [{ "name": "A", "template": "Missing" }]})", "/A", "no template 'Missing'"},
        {R"({"objects": [{ "name": "A", "template": "Ring" }]})", "", "within itself"},
        {WithDoor(R"({ "height": 1 })"), "/Hall, Test.Door", "no field 'height'"},
        {WithDoor(R"({ "width": "wide" })"), "/Hall, Test.Door, width",
         "A number is expected here, not \"wide\"."},
        {WithDoor(R"({ "width": 1e200 })"), "width", "A number"},
        {WithDoor(R"({ "steps": 256 })"), "steps", "from 0 to 255"},
        {WithDoor(R"({ "steps": -1 })"), "steps", "from 0 to 255"},
        {WithDoor(R"({ "initial": "ab" })"), "initial", "one character"},
        {WithDoor(R"({ "wood": "Birch" })"), "wood", "Oak, Fir"},
        {WithDoor(R"({ "offset": [1, 2] })"), "offset",
         "A list of 3 numbers is expected here, not a list of 2."},
        {WithDoor(R"({ "locks": [{}, { "pins": 0.5 }] })"), "locks[1], pins", "whole number"},
        {WithDoor(R"({ "locks": [{ "$type": "Test.Door" }] })"), "locks[0]", "Test.Lock"},
        {WithDoor(R"({ "prices": { "much": 1 } })"), "prices", "whole number"},
        {WithDoor(R"({ "sign": "signs/none" })"), "sign", "'signs/none'"},
        {WithDoor(R"({ "handle": "/Hal" })"), "/Hall, Test.Door, handle", "no object '/Hal'"},
        {WithDoor(R"({ "handle": "Knob" })"), "handle", "no object 'Knob'"},
        {WithDoor(R"({ "handle": "/Hall" })"), "handle", "no Test.Handle"},
        {WithDoor(R"({ "ways": [".", 3] })"), "ways[1]", "path of an object"},
        {WithDoor(R"({ "opened": [{ "target": ".", "component": "Test.Door", "call": "Close" }] })"),
         "opened[0]", "'Close'"},
        {WithDoor(
             R"({ "opened": [{ "target": ".", "component": "Test.Door", "call": "Open", "argument": "x" }] })"),
         "opened[0], argument", "A number"},
        {WithDoor(R"({ "opened": [{ "target": ".", "call": "Open" }] })"), "opened[0]", "component"},
        {WithDoor(R"({ "opened": [{ "class": "Test.Door", "call": "KnockAll", "arguments": ["a"] }] })"),
         "opened[0]", "'KnockAll'"},
        {WithDoor(R"({ "opened": [{ "class": "Test.Door", "call": "Lean" }] })"), "opened[0]", "'Lean'"},
        {WithDoor(R"({ "opened": [{ "class": "Test.Door", "call": "KnockAll", "arguments": ["a", "b"] }] })"),
         "opened[0], arguments[1]", "whole number"},
        {WithDoor(R"({ "opened": [{ "target": ".", "call": "SetActive", "arguments": [true, true] }] })"),
         "opened[0]", "'SetActive'"},
    };
    for (auto& [text, place, reason] : cases) {
        SCOPED_TRACE(text.substr(0, 120));
        scenes["Bad"] = text;
        LogCapture log;
        EXPECT_EQ(world.LoadNow("Bad"), nullptr);
        auto errors = log.Texts(LogLevel::Error);
        ASSERT_FALSE(errors.empty());
        EXPECT_THAT(errors.back(), AllOf(HasSubstr(place), HasSubstr(reason)));
        EXPECT_TRUE(world.FindAll<Door>(true).empty());
    }
}

}  // namespace
}  // namespace platform
