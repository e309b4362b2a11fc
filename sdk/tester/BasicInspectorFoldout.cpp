/*
 * Builds a tree of foldouts from the loaded scenes, using runtime type descriptions to show
 * components. FillContent adds the root objects, and AddObject passes each one to AddLazily, which
 * calls FillObject when the foldout is opened. FillObject adds the components and then, through
 * AddChildren, the next level of objects, so the work follows what the tester opens instead of the
 * size of the scene. Handlers run long after the rows were made, so they hold references to
 * objects and components and test them before each use.
 */
#include "sdk/tester/BasicInspectorFoldout.h"

#include <algorithm>
#include <set>

#include "platform/core/RangeAttribute.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/core/Value.h"
#include "platform/scene/World.h"

namespace Veltrane::TesterGUI {

using Rows = ElementFactoryExtensions;

namespace {

const Type& KindOf(const Component& component) { return RuntimeTypeOf(component); }

// A dynamic_cast to void* gives the address of the complete object, which matches the runtime type
// from KindOf. With multiple inheritance the Component part may lie at a different address, and
// field access from there would hit the wrong memory.
void* DataOf(const Ref<Component>& component) { return dynamic_cast<void*>(component.Get()); }

/// The numbers of a vector, colour or rectangle, for example "(1, 0.5, 0)". Empty for other types.
std::string RowOfNumbers(const Type& type, const void* value) {
    // Relies on these types storing their numbers as consecutive floats, with no padding between
    // them.
    auto numbers = static_cast<const float*>(value);
    for (auto [row, count] : {std::pair(&TypeOf<Vector2>(), 2),
                              {&TypeOf<Vector3>(), 3},
                              {&TypeOf<Vector4>(), 4},
                              {&TypeOf<Color>(), 4},
                              {&TypeOf<Rect>(), 4}}) {
        // Types are compared by address, which needs a single description object for each type.
        if (row != &type) continue;
        std::string text;
        for (int i = 0; i < count; ++i) text += (i > 0 ? ", " : "(") + NumberText(numbers[i]);
        return text + ")";
    }
    return "";
}

// Text for fields that can't be edited. AddField handles Single, Int32 and Boolean before it calls
// this, so they have no case here and would end up as the bare type name.
std::string TextOf(const Type& type, const void* value) {
    // The argument serves only to deduce T; its value is ignored.
    auto as = [&]<class T>(T) { return NumberText(*static_cast<const T*>(value)); };
    switch (type.Kind()) {
        case TypeKind::Double:
            return as(double());
        case TypeKind::Int64:
            return as(int64_t());
        case TypeKind::UInt32:
            return as(uint32_t());
        case TypeKind::Byte:
            return as(uint8_t());
        case TypeKind::String:
            // A string without a value reads "none", while an empty string stays empty.
            return Value::CopyOf(type, value).As<NullableString>().value_or("none");
        case TypeKind::Enum: {
            // The first row with an equal number wins if several names share it. A number without
            // a row, such as 3 when only 1 and 2 are named, is shown as digits.
            auto number = type.Access().enumRead(value);
            for (auto& row : type.Rows()) {
                if (row.value == number) return row.name;
            }
            return NumberText(number);
        }
        case TypeKind::Reference: {
            // A reference to a component shows the name of the object that owns it. Null, or a
            // target that is neither a component nor a scene object, gives "none".
            auto referred = type.Access().referred(value);
            auto component = dynamic_cast<Component*>(referred);
            auto object = component ? &component->Owner() : dynamic_cast<SceneObject*>(referred);
            return object ? object->Name() : "none";
        }
        case TypeKind::List:
            return Format("{0} of them", type.Access().listSize(value));
        default:
            auto numbers = RowOfNumbers(type, value);
            return numbers.empty() ? type.Name() : numbers;
    }
}

}  // namespace

void BasicInspectorFoldout::Describe(TypeBuilder<BasicInspectorFoldout>& type) {
    type.With(DefaultVisibilityAttribute{false});
}

void BasicInspectorFoldout::FillContent(IElementFactory& factory) {
    auto& scenes = World::Current().Scenes();
    for (auto& scene : scenes) {
        // A single scene needs no level of its own, so its roots go straight into this section.
        auto place =
            scenes.size() == 1 ? factory.shared_from_this() : Rows::AddSubFactory(factory, scene->Name());
        for (auto root : scene->Roots()) AddObject(*place, *root, "{0} ({1})");
    }
}

void BasicInspectorFoldout::AddObject(IElementFactory& factory, SceneObject& object,
                                      const std::string& format) {
    // The title is fixed here: an object "Door" with 3 children and the first format gives "Door
    // (3)", and later changes to the object don't alter it.
    AddLazily(factory, Format(format, object.Name(), object.Children().size()), object, FillObject);
}

/// Adds a foldout that is filled when it is first opened.
void BasicInspectorFoldout::AddLazily(IElementFactory& factory, const std::string& title, SceneObject& object,
                                      std::function<void(IElementFactory&, SceneObject&)> fill) {
    auto section = Rows::AddSubFactory(factory, title);
    // The handler takes a bare pointer to the section, so it doesn't keep the section alive, and a
    // weak reference to the object, which may be destroyed before the foldout is opened.
    section->Foldout()->Opened.Add([section = section.get(), living = WeakRef<SceneObject>(&object),
                                    fill = std::move(fill)](bool isOpen) {
        // Empty content marks a section as not yet filled, so opening it again neither duplicates
        // nor refreshes its rows.
        if (isOpen && living && section->Content()->Children().empty()) fill(*section, *living);
    });
}

/// More than 100 children are divided into foldouts of 100. A list of thousands would take long to create and
/// be hard to read.
void BasicInspectorFoldout::AddChildren(IElementFactory& factory, SceneObject& object) {
    constexpr size_t Most = 100;
    auto add = [](IElementFactory& section, SceneObject& parent, size_t from) {
        // The children are counted again when the section opens. If the list has shrunk from 250
        // to 150, the section starting at 200 gets end = 150 and its loop adds nothing.
        auto end = std::min(from + Most, parent.Children().size());
        for (auto i = from; i < end; ++i) AddObject(section, *parent.Children()[i], "- {0} ({1})");
    };
    auto count = object.Children().size();
    if (count <= Most) return add(factory, object, 0);
    // For 250 children, from is 0, 100 and 200, giving the titles "1 to 100", "101 to 200" and
    // "201 to 250". Titles count from 1, indexes from 0.
    for (size_t from = 0; from < count; from += Most) {
        AddLazily(factory, Format("{0} to {1}", from + 1, std::min(from + Most, count)), object,
                  [add, from](auto& section, auto& parent) { add(section, parent, from); });
    }
}

void BasicInspectorFoldout::FillObject(IElementFactory& factory, SceneObject& object) {
    Rows::AddToggle(factory, "Active:", object.IsActiveSelf(),
                    [living = WeakRef<SceneObject>(&object)](bool value) {
                        if (living) living->SetActive(value);
                    });
    auto components = object.Components();
    auto list =
        Rows::AddSubFactory(factory, Format("[Components on {0} ({1})]", object.Name(), components.size()));
    for (auto& component : components) {
        // Empty entries are skipped here but are still included in the number in the title above.
        if (!component) continue;
        auto section = Rows::AddSubFactory(*list, "[" + KindOf(*component).Name() + "] (Component)");
        FillComponent(*section, component);
    }
    if (object.Children().empty()) return;
    Rows::AddLabel(factory, "Children:");
    AddChildren(factory, object);
}

void BasicInspectorFoldout::FillComponent(IElementFactory& factory, const Ref<Component>& component) {
    auto& type = KindOf(*component);
    for (auto& field : type.Fields()) AddField(factory, component, field);
    std::set<std::string_view> names;  // to skip methods of a base class that a derived class describes again
    // Walks from the derived type to its bases, so the most derived description of a method claims
    // the name first.
    for (auto owner = &type; owner; owner = owner->Base()) {
        for (auto& method : owner->Methods()) {
            // The name is inserted last on purpose: a static method or one with parameters is
            // rejected before it can claim its name, so a base class's parameterless method with
            // that name still gets a button.
            if (!method.Parameters().empty() || method.IsStatic() || !names.insert(method.Name()).second)
                continue;
            Rows::AddButton(factory, method.Name(), [component, &type, &method] {
                // Invoke needs the address of the part that declares the method, so the pointer is
                // cast from the runtime type to that base. The captured type and method
                // descriptions must outlive the button.
                if (component) method.Invoke(type.Cast(DataOf(component), method.DeclaringType()), {});
            });
        }
    }
}

void BasicInspectorFoldout::AddField(IElementFactory& factory, const Ref<Component>& component,
                                     const Field& field) {
    auto& type = field.FieldType();
    // T must be exactly the field's type, because the address is cast without a check. The address
    // is worked out anew at each write, after testing that the component still exists.
    auto write = [component, &field]<class T>(T value) {
        if (component) *static_cast<T*>(field.In(DataOf(component))) = value;
    };
    auto value = field.In(DataOf(component));
    if (type.Kind() == TypeKind::Single || type.Kind() == TypeKind::Int32) {
        auto declared = field.Markers().Find<RangeAttribute>();
        auto range = declared ? *declared : RangeAttribute();
        auto slider = factory.GetSlider(field.Name(), range.lowest, range.highest, range.lowest);
        slider->ValueChanged.Add([write, isWhole = type.Kind() == TypeKind::Int32](float input) {
            // The slider delivers floats. Whole-number fields need the cast so that write is made
            // for int32_t; it cuts towards zero, so 2.9 becomes 2 and -2.9 becomes -2.
            isWhole ? write(static_cast<int32_t>(input)) : write(input);
        });
        factory.Add(slider);
    } else if (type.Kind() == TypeKind::Boolean) {
        Rows::AddToggle(factory, field.Name(), *static_cast<bool*>(value),
                        [write](bool input) { write(input); });
    } else {
        // Other kinds are read-only, and the text is a snapshot from when the section was filled.
        Rows::AddLabel(factory, Format("{0}: {1}", field.Name(), TextOf(type, value)));
    }
}

void RegisterBasicInspectorFoldout(TypeRegistry& types) {
    types.Add<BasicInspectorFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.BasicInspectorFoldout");
}

}  // namespace Veltrane::TesterGUI
