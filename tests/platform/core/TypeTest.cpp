#include <gmock/gmock.h>

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace platform {
namespace {

using testing::ElementsAre;

// What a small program would describe: two interfaces, one of them virtual, a base and a derived class.

struct INamed {
    virtual ~INamed() = default;
    virtual std::string Name() const = 0;
};
struct IPainted : virtual INamed {
    virtual int Coats() const = 0;
};

struct Range {
    float from, to;
};

struct Wheel {
    int32_t size = 15;
    static void Describe(TypeBuilder<Wheel>& type) { type.Field<&Wheel::size>(); }
};

struct Vehicle {
    virtual ~Vehicle() = default;
    int32_t seats = 2;
    std::vector<std::shared_ptr<Wheel>> wheels;
    int Load(int32_t weight) { return seats * weight; }

    static void Describe(TypeBuilder<Vehicle>& type) {
        type.Field<&Vehicle::seats>(FormerName{"places"}, FormerName{"chairs"})
            .Field<&Vehicle::wheels>()
            .Method("Load", &Vehicle::Load)
            .With(Range{1, 2});
    }
};

struct Registered {
    int64_t number = 7;  // moves the bases of Truck away from its beginning
    virtual ~Registered() = default;
};

struct Truck : Registered, Vehicle, IPainted {
    Truck() = default;
    Truck(const std::string& label, int32_t seats) : label(label) { this->seats = seats; }

    float volume = 0.5f;
    std::string label;
    std::string Name() const override { return "Truck " + label; }
    int Coats() const override { return 3; }

    std::string Paint(const std::optional<std::string>& color) { return color ? *color : "none"; }
    std::string Paint(std::string_view color, int32_t coats) const { return Format("{0} {1}", color, coats); }
    static int Sum(int32_t a, int32_t b) { return a + b; }

    static void Describe(TypeBuilder<Truck>& type) {
        type.Field<&Truck::volume>(Alias{"vol"}, Range{0, 1})
            .Field<&Truck::label>()
            .Method("Paint",
                    static_cast<std::string (Truck::*)(const std::optional<std::string>&)>(&Truck::Paint))
            .Method("Paint",
                    static_cast<std::string (Truck::*)(std::string_view, int32_t) const>(&Truck::Paint))
            .Method("Sum", &Truck::Sum, Range{3, 4})
            .Constructor<std::string, int32_t>()
            .FormerlyKnownAs("Test.Lorry");
    }
};

enum class Gear : uint8_t { Neutral, First = 5, Reverse = 200 };
void DescribeType(TypeBuilder<Gear>& type) {
    type.Row("Neutral", Gear::Neutral).Row("First", Gear::First).Row("Reverse", Gear::Reverse);
}

template <class T>
struct Box {
    T content{};
    static void Describe(TypeBuilder<Box>& type) {
        type.Field("content", &Box::content).FormerlyKnownAs("Test.Crate");
    }
};

/// Never called. Stored data may name any container type that is used somewhere in the program's code.
[[maybe_unused]] void NameContainers() {
    TypeOf<std::vector<Truck>>();
    TypeOf<Array<Truck, 2>>();
    TypeOf<Array<Array<int16_t, 2>>>();
    TypeOf<OrderedMap<std::string, int32_t>>();
    TypeOf<std::vector<std::optional<int32_t>>>();
    TypeOf<std::vector<std::optional<float>>>();
    TypeOf<Array<Array<std::optional<int8_t>>>>();
}

class TypeTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        types.InAssembly("Test.Program");
        types.AddInterface<INamed>("Test.INamed");
        types.AddInterface<IPainted, INamed>("Test.IPainted");
        types.Add<Wheel>("Test.Wheel");
        types.Add<Vehicle>("Test.Vehicle");
        types.Add<Truck, Vehicle, IPainted>("Test.Truck");
        types.Add<Gear>("Test.Gear");
        types.AddGeneric<Box<int32_t>>("Test.Box", {&TypeOf<int32_t>()});
        types.AddGeneric<Box<Truck>>("Test.Box", {&TypeOf<Truck>()});
        types.AddGeneric<Box<Box<int32_t>>>("Test.Box", {&TypeOf<Box<int32_t>>()});
        types.AddGeneric<Box<std::optional<int8_t>>>("Test.Box", {&TypeOf<std::optional<int8_t>>()});
    }

    static inline auto& types = TypeRegistry::Instance();
    static inline const Type& truckType = TypeOf<Truck>();
};

TEST_F(TypeTest, FieldsComeOwnFirstThenTheBases) {
    std::vector<std::string> names;
    for (auto& field : truckType.Fields()) names.push_back(field.Name());
    EXPECT_THAT(names, ElementsAre("volume", "label", "seats", "wheels"));

    Truck truck;
    auto seats = truckType.FindField("seats");
    *static_cast<int32_t*>(seats->In(&truck)) = 9;
    EXPECT_EQ(truck.seats, 9);
    EXPECT_EQ(&seats->DeclaringType(), &TypeOf<Vehicle>());
}

TEST_F(TypeTest, FieldsAreFoundByNameAliasAndFormerName) {
    EXPECT_EQ(truckType.FindField("vol"), truckType.FindField("volume"));
    EXPECT_EQ(truckType.FindField("chairs"), truckType.FindField("seats"));
    EXPECT_EQ(truckType.FindField("places"), truckType.FindField("seats"));
    EXPECT_EQ(truckType.FindField("Seats"), nullptr);
    EXPECT_EQ(truckType.FindField("vol")->Markers().Find<Range>()->to, 1);
}

TEST_F(TypeTest, CastsReachEveryParent) {
    Truck truck;
    truck.label = "A";
    EXPECT_EQ(truckType.Cast(&truck, TypeOf<Vehicle>()), static_cast<Vehicle*>(&truck));
    auto named = static_cast<INamed*>(truckType.Cast(&truck, TypeOf<INamed>()));
    EXPECT_EQ(named->Name(), "Truck A");
    EXPECT_TRUE(truckType.IsAssignableTo(TypeOf<INamed>()));
    EXPECT_FALSE(TypeOf<Vehicle>().IsAssignableTo(truckType));
    EXPECT_EQ(truckType.Cast(&truck, TypeOf<Wheel>()), nullptr);
    EXPECT_EQ(truckType.Base(), &TypeOf<Vehicle>());
    EXPECT_THAT(truckType.Interfaces(), ElementsAre(&TypeOf<IPainted>()));
    EXPECT_EQ(&RuntimeTypeOf<INamed>(truck), &truckType);
}

TEST_F(TypeTest, MarkersAreOnExactlyOneTypeOrInherited) {
    EXPECT_FALSE(truckType.Markers().Has<Range>());
    ASSERT_NE(truckType.FindInherited<Range>(), nullptr);
    EXPECT_EQ(truckType.FindInherited<Range>()->to, 2);
}

TEST_F(TypeTest, MethodsAreCalledByNameWithExactArguments) {
    Truck truck;
    auto call = [&](std::string_view name, std::vector<Value> arguments) {
        std::vector<const Type*> parameters;
        for (auto& argument : arguments) parameters.push_back(argument.Type());
        auto method = truckType.FindMethod(name, parameters);
        if (!method) return Value("no such method");
        return method->Invoke(truckType.Cast(&truck, method->DeclaringType()), arguments);
    };
    EXPECT_EQ(call("Paint", {"red"}), Value("red"));
    EXPECT_EQ(call("Paint", {"red", 2}), Value("red 2"));
    EXPECT_EQ(call("Sum", {2, 3}), Value(5));
    EXPECT_EQ(call("Load", {10}), Value(20));
    EXPECT_EQ(call("Load", {10.0f}), Value("no such method"));
    EXPECT_EQ(call("Sum", {2}), Value("no such method"));

    auto paint = truckType.FindMethod("Paint", std::vector{&TypeOf<std::string>()});
    EXPECT_EQ(paint->Invoke(&truck, std::vector<Value>{nullptr}), Value("none"));
    EXPECT_THROW(paint->Invoke(&truck, std::vector<Value>{1}), InvalidCast);
    EXPECT_THROW(paint->Invoke(&truck, std::vector<Value>{}), InvalidCast);
}

TEST_F(TypeTest, CreatesWithAndWithoutArguments) {
    auto truck = std::static_pointer_cast<Truck>(truckType.Create(std::vector<Value>{"B", 4}));
    EXPECT_EQ(truck->Name(), "Truck B");
    EXPECT_EQ(truck->seats, 4);
    EXPECT_EQ(std::static_pointer_cast<Truck>(truckType.Create())->seats, 2);
    EXPECT_THROW(truckType.Create(std::vector<Value>{4, "B"}), NotSupportedError);
    EXPECT_THROW(TypeOf<INamed>().Create(), NotSupportedError);
}

TEST_F(TypeTest, EnumerationsTellTheirRows) {
    auto& gears = TypeOf<Gear>();
    std::vector<std::pair<std::string, int64_t>> rows;
    for (auto& row : gears.Rows()) rows.emplace_back(row.name, row.value);
    EXPECT_THAT(rows, ElementsAre(std::pair{"Neutral", 0}, std::pair{"First", 5}, std::pair{"Reverse", 200}));
    Gear gear = Gear::Reverse;
    EXPECT_EQ(gears.Access().enumRead(&gear), 200);
    gears.Access().enumWrite(&gear, 5);
    EXPECT_EQ(gear, Gear::First);
}

TEST_F(TypeTest, StoredNamesAreFoundAndWrittenAgain) {
    const std::string names[] = {
        "System.Int32, mscorlib",
        "Test.Truck, Test.Program",
        "Test.Truck[,], Test.Program",
        "Test.Box`1[[System.Int32, mscorlib]], Test.Program",
        "Test.Box`1[[Test.Box`1[[System.Int32, mscorlib]], Test.Program]], Test.Program",
        "System.Collections.Generic.List`1[[Test.Truck, Test.Program]], mscorlib",
        "System.Collections.Generic.List`1[[System.Nullable`1[[System.Int32, mscorlib]], mscorlib]], "
        "mscorlib",
        "System.Int16[,][], mscorlib",
        "System.Collections.Generic.Dictionary`2[[System.String, mscorlib],[System.Int32, mscorlib]], "
        "mscorlib",
    };
    for (auto& name : names) {
        auto type = types.Find(name);
        ASSERT_TRUE(type) << name;
        EXPECT_EQ(type->QualifiedName(), name);
        EXPECT_EQ(types.Find(type->FullName()), type) << name;
    }
    EXPECT_EQ(types.Find("Test.Truck, Test.Program, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null"),
              &truckType);
    EXPECT_EQ(types.Find("Test.Truck, Other.Program"), nullptr);
    EXPECT_EQ(TypeOf<Box<Truck>>().Name(), "Box`1[[Test.Truck, Test.Program]]");
}

/// Older programs stored "System.Nullable" without its argument.
TEST_F(TypeTest, PlainNullablesAreFoundWhenOnlyOneTypeCanBeMeant) {
    using Maybe = std::optional<int8_t>;
    const std::pair<std::string, const Type*> cases[] = {
        {"Test.Box`1[[System.Nullable, mscorlib]], Test.Program", &TypeOf<Box<Maybe>>()},
        {"System.Nullable[], mscorlib", &TypeOf<Array<Maybe>>()},
        {"System.Nullable[][], mscorlib", &TypeOf<Array<Array<Maybe>>>()},
        {"System.Nullable[,], mscorlib", nullptr},
        {"System.Collections.Generic.List`1[[System.Nullable, mscorlib]], mscorlib",
         nullptr},  // ambiguous: int or float
    };
    for (auto& [name, type] : cases) EXPECT_EQ(types.Find(name), type) << name;
}

TEST_F(TypeTest, FormerNamesLeadToTheCurrentType) {
    types.AddFormerName("Test.Truck", "Test.Wagon");
    const std::pair<std::string, const Type*> cases[] = {
        {"Test.Lorry", &truckType},
        {"Test.Lorry, Test.Program", &truckType},
        {"Test.Wagon", &truckType},
        {"Test.Lorry[,], Test.Program", &TypeOf<Array<Truck, 2>>()},
        {"Test.Box`1[[Test.Lorry, Test.Program]], Test.Program", &TypeOf<Box<Truck>>()},
        {"Test.Crate`1[[Test.Wagon, Test.Program]], Test.Program", &TypeOf<Box<Truck>>()},
        {"Test.Nobody", nullptr},
    };
    for (auto& [name, type] : cases) {
        EXPECT_EQ(types.FindIncludingFormerNames(name), type) << name;
        EXPECT_EQ(types.Find(name), nullptr) << name;
    }
    EXPECT_THROW(types.AddFormerName("Test.Vehicle", "Test.Lorry"), ArgumentError);
}

TEST_F(TypeTest, AddingAgainChangesNothing) {
    auto count = types.All().size();
    types.Add<Truck, Vehicle, IPainted>("Test.Truck");
    EXPECT_EQ(types.All().size(), count);
    EXPECT_EQ(truckType.Interfaces().size(), 1u);
    EXPECT_THROW(types.Add<Truck>("Test.Bus"), ArgumentError);
    // Truck has already been described with Vehicle as its base class.
    EXPECT_THROW(types.AddInterface<Vehicle>("Test.Vehicle"), ArgumentError);
}

struct Bus : Vehicle {
    int32_t doors = 2;
    static void Describe(TypeBuilder<Bus>& type) { type.Field<&Bus::doors>(); }
};
struct SchoolBus : Bus {};

TEST_F(TypeTest, ATypeIsRefusedWithoutWhatItsStoredFormNeeds) {
    auto refusal = [](auto add) -> std::string {
        try {
            add();
            return "";
        } catch (const ArgumentError& error) {
            return error.what();
        }
    };
    EXPECT_EQ(refusal([] { types.Add<Bus>("Test.Bus"); }),
              "Type 'Test.Bus' must be registered with its base class 'platform::(anonymous "
              "namespace)::Vehicle', or the fields of that are not stored.");
    EXPECT_THAT(refusal([] { types.Add<SchoolBus, Vehicle>("Test.SchoolBus"); }),
                testing::HasSubstr("with its base class 'platform::(anonymous namespace)::Bus'"));
    EXPECT_THAT(refusal([] { types.AddGeneric<Box<Bus>>("Test.Box", {&TypeOf<Bus>()}); }),
                testing::HasSubstr("must be registered before generic types that use it"));
    EXPECT_EQ(refusal([] {
                  types.Add<Bus, Vehicle>("Test.Bus");
                  types.Add<SchoolBus, Bus>("Test.SchoolBus");
                  types.AddGeneric<Box<Bus>>("Test.Box", {&TypeOf<Bus>()});
              }),
              "");
}

TEST_F(TypeTest, NamesFromOutsideDoNoHarm) {
    std::string deep = "Test.Box`1[[";
    for (int i = 0; i < 15; ++i) deep += deep;
    std::string manyArrays = "Test.Truck";
    for (int i = 0; i < 100'000; ++i) manyArrays += "[]";
    const std::string names[] = {
        "",
        ",",
        "[",
        "]",
        "`",
        "Test.Truck[",
        "Test.Truck]",
        "Test.Truck[]]",
        "Test.Box`1",
        "Test.Box`1[[System.Int32]",
        "Test.Box`1[]",
        "Test.Box`99999999999[[System.Int32]]]",
        "Test.Box`1[[System.Int32, mscorlib],]",
        std::string("Test.Truck\0x", 12),
        std::string(100'000, '['),
        deep,
        "Test.Truck[" + std::string(100'000, ',') + "]",
        "Test.Truck" + std::string(100'000, '[').append("]"),
        manyArrays,
    };
    for (auto& name : names) EXPECT_EQ(types.FindIncludingFormerNames(name), nullptr) << name.substr(0, 60);
}

TEST_F(TypeTest, ListsArraysAndMapsAreReachedWithoutTheirTypes) {
    std::vector<int32_t> list{1, 2};
    auto& listAccess = TypeOf<std::vector<int32_t>>().Access();
    listAccess.listResize(&list, 3);
    *static_cast<int32_t*>(listAccess.listAt(&list, 2)) = 5;
    EXPECT_THAT(list, ElementsAre(1, 2, 5));

    OrderedMap<std::string, int32_t> map{{"b", 1}};
    auto& mapAccess = TypeOf<decltype(map)>().Access();
    std::string key = "a";
    *static_cast<int32_t*>(mapAccess.mapInsert(&map, &key)) = 2;
    EXPECT_EQ(mapAccess.mapInsert(&map, &key), nullptr);
    std::string order;
    mapAccess.mapForEach(&map,
                         [&](const void* each, void*) { order += *static_cast<const std::string*>(each); });
    EXPECT_EQ(order, "ba");
    EXPECT_EQ(*map.Find("a"), 2);

    Array<int32_t, 2> array;
    auto& arrayAccess = TypeOf<decltype(array)>().Access();
    arrayAccess.arrayReset(&array, std::vector<size_t>{2, 3});
    *static_cast<int32_t*>(arrayAccess.listAt(&array, 5)) = 8;
    EXPECT_EQ(array(1, 2), 8);
    EXPECT_THROW(arrayAccess.arrayReset(&array, std::vector<size_t>{size_t{1} << 33, size_t{1} << 33}),
                 ArgumentError);
}

// Value

TEST_F(TypeTest, AValueIsReadOnlyAsWhatItIs) {
    EXPECT_EQ(Value(5).As<int32_t>(), 5);
    EXPECT_THROW(Value(5).As<int64_t>(), InvalidCast);
    EXPECT_THROW(Value(5).As<float>(), InvalidCast);
    EXPECT_THROW(Value(5).As<std::string>(), InvalidCast);
    EXPECT_THROW(Value().As<int32_t>(), InvalidCast);
    EXPECT_EQ(Value(Gear::First).As<Gear>(), Gear::First);
    EXPECT_EQ(Value(Gear::First).Type(), &TypeOf<Gear>());
    EXPECT_THROW(Value(Gear::First).As<uint8_t>(), InvalidCast);
    EXPECT_EQ(Value("text").As<std::optional<std::string>>(), "text");
    EXPECT_EQ(Value(std::string_view("text")).As<std::string>(), "text");
    EXPECT_EQ(Value().As<std::optional<int32_t>>(), std::nullopt);
    EXPECT_TRUE(Value(std::optional<int32_t>()).IsNull());
    try {
        Value(5).As<Truck>();
        FAIL();
    } catch (const InvalidCast& error) {
        EXPECT_STREQ(error.what(), "Cannot cast 'System.Int32' to 'Test.Truck'.");
    }
}

TEST_F(TypeTest, ACollectionIsReadAsAnotherOneThatIsStoredAlike) {
    using Texts = std::vector<std::string>;
    using NullableTexts = std::vector<std::optional<std::string>>;
    EXPECT_THAT(Value(NullableTexts{"a", ""}).As<Texts>(), ElementsAre("a", ""));
    EXPECT_THAT(Value(Texts{"a", ""}).As<NullableTexts>(), ElementsAre("a", ""));
    EXPECT_THROW(Value(NullableTexts{"a", std::nullopt}).As<Texts>(), InvalidCast);
    EXPECT_THROW(Value(Texts{"a"}).As<Array<std::string>>(), InvalidCast);

    std::vector<std::shared_ptr<Wheel>> wheels{std::make_shared<Wheel>(Wheel{17})};
    EXPECT_EQ(Value(wheels).As<std::vector<Wheel>>()[0].size, 17);
    EXPECT_EQ(Value(std::vector{Wheel{18}}).As<decltype(wheels)>()[0]->size, 18);
    wheels.push_back(nullptr);
    EXPECT_THROW(Value(wheels).As<std::vector<Wheel>>(), InvalidCast);
    std::vector<std::shared_ptr<Vehicle>> vehicles{std::make_shared<Truck>()};
    EXPECT_THROW(Value(vehicles).As<std::vector<Vehicle>>(), InvalidCast) << "a truck is more than a vehicle";

    OrderedMap<std::string, Array<Texts, 2>> map{{"x", Array<Texts, 2>({1, 2})}};
    map["x"](0, 1) = {"b"};
    auto read = Value(map).As<OrderedMap<std::string, Array<NullableTexts, 2>>>();
    EXPECT_THAT(read["x"](0, 1), ElementsAre("b"));
}

TEST_F(TypeTest, ASharedObjectIsKnownByItsOwnType) {
    auto truck = std::make_shared<Truck>("C", 3);
    Value value = std::shared_ptr<Vehicle>(truck);
    EXPECT_EQ(value.Type(), &truckType);
    EXPECT_EQ(value.As<std::shared_ptr<Truck>>(), truck);
    EXPECT_EQ(value.As<std::shared_ptr<INamed>>()->Name(), "Truck C");
    EXPECT_THROW(value.As<std::shared_ptr<Wheel>>(), InvalidCast);
    EXPECT_EQ(value, Value(truck));
    EXPECT_NE(value, Value(std::make_shared<Truck>("C", 3)));
    EXPECT_EQ(Value().As<std::shared_ptr<Truck>>(), nullptr);
    EXPECT_EQ(Value(Wheel{17}).As<std::shared_ptr<Wheel>>()->size, 17);
}

TEST_F(TypeTest, CopiesWhatLiesBehindAField) {
    std::shared_ptr<Vehicle> vehicle = std::make_shared<Truck>("D", 1);
    std::optional<std::string> text;
    std::optional<int32_t> number = 3;
    auto copy = [](auto& field) {
        return Value::CopyOf(TypeOf<std::remove_reference_t<decltype(field)>>(), &field);
    };
    EXPECT_EQ(copy(vehicle).As<std::shared_ptr<Truck>>(), vehicle);
    EXPECT_TRUE(copy(text).IsNull());
    EXPECT_EQ(copy(number), Value(3));
    vehicle = nullptr;
    EXPECT_TRUE(copy(vehicle).IsNull());
}

class Lamp : public Object, public INamed {
public:
    std::string Name() const override { return "Lamp"; }
};

TEST_F(TypeTest, AValueCarriesAReferenceToASceneObject) {
    Ref<Lamp> lamp = new Lamp();
    Value value = lamp;
    EXPECT_EQ(value.As<Ref<Lamp>>(), lamp);
    EXPECT_EQ(value.As<Ref<INamed>>()->Name(), "Lamp");
    EXPECT_THROW(value.As<Ref<IPainted>>(), InvalidCast);
    EXPECT_THROW(value.As<std::string>(), InvalidCast);
    EXPECT_TRUE(Value(Ref<Lamp>()).IsNull());
    EXPECT_EQ(Value().As<Ref<Lamp>>(), nullptr);
}

}  // namespace
}  // namespace platform
