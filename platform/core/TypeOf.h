#pragma once

// TypeOf<T>() returns the Type of a C++ type, which describes it at run time: its name, fields and methods. A
// class declares its stored fields, and the methods that can be called by name, in a static function
// Describe():
//
//     void SoundConfig::Describe(TypeBuilder<SoundConfig>& type) {
//         type.Field<&SoundConfig::key>()
//             .Field<&SoundConfig::volume>(Alias{"vol"})
//             .FormerlyKnownAs("Veltrane.Audio.SoundRecord");
//     }
//
// For an enumeration E, write a function `DescribeType(TypeBuilder<E>&)` in the namespace of E instead. It
// calls Row() for each value.
//
// Registering a type, see TypeRegistry, sets the rest: its name in stored data, its assembly (the name of its
// module) and its parents (base class and interfaces). Types that aren't registered have no parents, with one
// exception: if a base class B declares `using KnownAs = B`, all classes derived from B are assignable to B.

#include <bit>
#include <optional>
#include <type_traits>
#include <vector>

#include "platform/core/Array.h"
#include "platform/core/Errors.h"
#include "platform/core/KnownTypes.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/Ref.h"
#include "platform/core/Signal.h"
#include "platform/core/Type.h"
#include "platform/core/Value.h"

namespace platform {

/// Extracts a member's name from the __PRETTY_FUNCTION__ of TypeBuilder::Spelled().
std::string MemberName(std::string_view function);

/// Passed to T's Describe(), which uses it to declare T's fields, methods, constructors and markers. Markers
/// are attributes that the program can read at run time, see Markers.
template <class T>
class TypeBuilder {
public:
    explicit TypeBuilder(Type& type) : type(type), description(type.description) {}

    /// Adds a field under its name in C++. An Alias gives it another key in stored data:
    ///
    ///     type.Field<&SoundConfig::volume>(Alias{"vol"})
    ///
    /// `markers` can also contain a FormerName for each earlier name in stored data, and values of any other
    /// type, which Field::Markers() returns.
    template <auto member, class... Markers>
    TypeBuilder& Field(Markers... markers) {
        return Field(MemberName(Spelled<member>()), member, std::move(markers)...);
    }
    /// Adds a field under another name than in C++.
    template <class Owner, class Member, class... Markers>
        requires std::is_base_of_v<Owner, T>
    TypeBuilder& Field(std::string name, Member Owner::* member, Markers... markers) {
        static_assert(!std::is_same_v<Member, std::vector<bool>>, "its elements have no address");
        static_cast<void>(&isKnownToHaveFields);
        platform::Field field;
        field.name = std::move(name);
        field.type = &TypeOf<Member>();
        field.declaringType = &type;
        field.offset = std::bit_cast<ptrdiff_t>(static_cast<Member T::*>(member));
        (Mark(field, std::move(markers)), ...);
        description.fields.push_back(std::move(field));
        return *this;
    }

    template <class Owner, class Result, class... Args, class... Markers>
        requires std::is_base_of_v<Owner, T>
    TypeBuilder& Method(std::string name, Result (Owner::*method)(Args...), Markers... markers) {
        return AddMethod(Parameters<Args...>(), std::move(name), false, std::move(markers)...,
                         [method](void* object, Args... args) -> Result {
                             return (static_cast<T*>(object)->*method)(std::forward<Args>(args)...);
                         });
    }
    template <class Owner, class Result, class... Args, class... Markers>
        requires std::is_base_of_v<Owner, T>
    TypeBuilder& Method(std::string name, Result (Owner::*method)(Args...) const, Markers... markers) {
        return AddMethod(Parameters<Args...>(), std::move(name), false, std::move(markers)...,
                         [method](void* object, Args... args) -> Result {
                             return (static_cast<const T*>(object)->*method)(std::forward<Args>(args)...);
                         });
    }
    template <class Result, class... Args, class... Markers>
    TypeBuilder& Method(std::string name, Result (*function)(Args...), Markers... markers) {
        return AddMethod(
            Parameters<Args...>(), std::move(name), true, std::move(markers)...,
            [function](void*, Args... args) -> Result { return function(std::forward<Args>(args)...); });
    }

    /// Adds a method that is implemented by a lambda, for example because the C++ method has more parameters:
    ///
    ///     type.Method("Hide", [](Window& window) { window.Hide(); })
    template <class Call, class... Markers>
        requires requires { &Call::operator(); }
    TypeBuilder& Method(std::string name, Call call, Markers... markers) {
        return AddCall(std::move(name), call, &Call::operator(), std::move(markers)...);
    }

    /// Adds a constructor with parameters. A default constructor needn't be added.
    template <class... Args>
    TypeBuilder& Constructor() {
        description.constructors.push_back(
            {{&TypeOf<Stored<Args>>()...}, [](std::span<const Value> arguments) {
                 return CallWith<Args...>(arguments, std::index_sequence_for<Args...>(), [](auto&&... given) {
                     return std::shared_ptr<void>(
                         std::make_shared<T>(std::forward<decltype(given)>(given)...));
                 });
             }});
        return *this;
    }

    TypeBuilder& Row(std::string name, T value)
        requires std::is_enum_v<T>
    {
        description.rows.push_back({std::move(name), static_cast<int64_t>(value)});
        return *this;
    }

    TypeBuilder& FormerlyKnownAs(std::string_view fullName) {
        description.formerNames.emplace_back(fullName);
        return *this;
    }
    template <class Marker>
    TypeBuilder& With(Marker marker) {
        description.markers.Add(std::move(marker));
        return *this;
    }

private:
    /// Returns a text that ends with the template's argument: "… member = &SoundConfig::volume]".
    template <auto member>
    static const char* Spelled() {
        return __PRETTY_FUNCTION__;
    }

    template <class... Args>
    struct Parameters {};

    /// The type as which a Value holds an argument: without const and reference, and std::string instead of
    /// std::string_view.
    template <class Arg>
    using Stored = std::conditional_t<std::is_same_v<std::remove_cvref_t<Arg>, std::string_view>, std::string,
                                      std::remove_cvref_t<Arg>>;

    static void Mark(platform::Field& field, Alias alias) { field.alias = std::move(alias.name); }
    static void Mark(platform::Field& field, FormerName former) {
        field.formerNames.push_back(std::move(former.name));
    }
    template <class Marker>
    static void Mark(platform::Field& field, Marker marker) {
        field.markers.Add(std::move(marker));
    }

    template <class... Args, size_t... Index, class Call>
    static auto CallWith([[maybe_unused]] std::span<const Value> arguments, std::index_sequence<Index...>,
                         Call&& call) {
        return call(arguments[Index].template As<Stored<Args>>()...);
    }

    template <class Call, class Result, class Owner, class... Args, class... Markers>
        requires std::is_base_of_v<Owner, T>
    TypeBuilder& AddCall(std::string name, Call call, Result (Call::*)(Owner&, Args...) const,
                         Markers... markers) {
        return AddMethod(Parameters<Args...>(), std::move(name), false, std::move(markers)...,
                         [call](void* object, Args... args) -> Result {
                             return call(*static_cast<T*>(object), std::forward<Args>(args)...);
                         });
    }

    /// `rest` contains the markers and, at its end, the function to call.
    template <class... Args, class... Rest>
    TypeBuilder& AddMethod(Parameters<Args...>, std::string name, bool isStatic, Rest... rest) {
        platform::Method method;
        method.name = std::move(name);
        method.declaringType = &type;
        method.isStatic = isStatic;
        method.parameters = {&TypeOf<Stored<Args>>()...};
        auto each = [&]<class Item>(Item item) {
            if constexpr (std::is_invocable_v<Item, void*, Args...>) {
                method.invoke = [item](void* object, std::span<const Value> arguments) -> Value {
                    return CallWith<Args...>(
                        arguments, std::index_sequence_for<Args...>(), [&](auto&&... given) -> Value {
                            using Result = decltype(item(object, std::forward<decltype(given)>(given)...));
                            if constexpr (std::is_void_v<Result>) {
                                item(object, std::forward<decltype(given)>(given)...);
                                return {};
                            } else {
                                return Value(item(object, std::forward<decltype(given)>(given)...));
                            }
                        });
                };
            } else {
                method.markers.Add(std::move(item));
            }
        };
        (each(std::move(rest)), ...);
        description.methods.push_back(std::move(method));
        return *this;
    }

    /// Its initialisation calls RememberFieldsOf() before main(). Field() takes the variable's address,
    /// because the compiler leaves out unused variables. So this happens only for types that have fields.
    static inline const bool isKnownToHaveFields = (RememberFieldsOf(typeid(T)), true);

    Type& type;
    Type::Description& description;
};

/// Whether T is an instance of the class template, for example IsInstance<T, std::vector>.
template <class T, template <class...> class Template>
constexpr bool IsInstance = false;
template <template <class...> class Template, class... Args>
constexpr bool IsInstance<Template<Args...>, Template> = true;
template <class T>
constexpr bool IsArray = false;
template <class T, size_t Rank>
constexpr bool IsArray<Array<T, Rank>> = true;

/// Holds the only Type object of a C++ type, which is created on first use.
template <class T>
struct TypeStorage {
    static Type& Get() {
        static Type type;
        static const bool made = (Make(type), true);
        (void)made;
        return type;
    }

    /// Whether T is a list, an array, a map or a std::optional (except of a string). Stored data can name
    /// such types although they aren't registered.
    static constexpr bool IsContainer =
        IsInstance<T, std::vector> || IsArray<T> || IsInstance<T, OrderedMap> ||
        (IsInstance<T, std::optional> && !std::is_same_v<T, std::optional<std::string>>);
    /// Creates the Type before main() if any code takes this variable's address, as TypeOf() does for
    /// containers: stored data may name a container that this run of the program hasn't used yet.
    static inline const bool isMadeBeforeMain = (Get(), true);

private:
    static void Make(Type& type);
    static void AddDescription(Type& type);
    static void MakeEnum(Type& type);
    static void MakeList(Type& type);
    static void MakeArray(Type& type);
    static void MakeMap(Type& type);
    static void MakePointer(Type& type);
    static void MakeReference(Type& type);
    static void MakeNullable(Type& type);
    static void MakeRecord(Type& type);
    static constexpr TypeKind IntegerKind();
    /// Whether T is one of the integer types that are allowed. Others, such as long long, would share a
    /// TypeKind with one of these.
    static constexpr bool IsFixedWidth = std::is_same_v<T, int8_t> || std::is_same_v<T, uint8_t> ||
                                         std::is_same_v<T, int16_t> || std::is_same_v<T, uint16_t> ||
                                         std::is_same_v<T, int32_t> || std::is_same_v<T, uint32_t> ||
                                         std::is_same_v<T, int64_t> || std::is_same_v<T, uint64_t>;
};

template <class T>
const Type& TypeOf() {
    using Storage = TypeStorage<std::remove_cv_t<T>>;
    if constexpr (Storage::IsContainer) static_cast<void>(&Storage::isMadeBeforeMain);
    return Storage::Get();
}

/// The Type of an object's actual class, or TypeOf<T>() if that class has no Type.
template <class T>
const Type& RuntimeTypeOf(const T& object) {
    if constexpr (std::is_polymorphic_v<T>) {
        return TypeByCppType(typeid(object), TypeOf<T>());
    } else {
        return TypeOf<T>();
    }
}

template <class T>
constexpr TypeKind TypeStorage<T>::IntegerKind() {
    constexpr bool isSigned = std::is_signed_v<T>;
    switch (sizeof(T)) {
        case 1:
            return isSigned ? TypeKind::SByte : TypeKind::Byte;
        case 2:
            return isSigned ? TypeKind::Int16 : TypeKind::UInt16;
        case 4:
            return isSigned ? TypeKind::Int32 : TypeKind::UInt32;
        default:
            return isSigned ? TypeKind::Int64 : TypeKind::UInt64;
    }
}

template <class T>
void TypeStorage<T>::Make(Type& type) {
    type.cppType = &typeid(T);
    if constexpr (std::is_void_v<T>) {
        type.kind = TypeKind::Void;
    } else {
        type.size = sizeof(T);
        type.isSmall = Value::IsSmall<T>;
        auto& access = type.access;
        if constexpr (std::is_default_constructible_v<T>) {
            access.construct = [](void* at) { new (at) T(); };
            access.create = [] { return std::shared_ptr<void>(std::make_shared<T>()); };
        }
        if constexpr (std::is_destructible_v<T>) {
            access.destroy = [](void* at) { static_cast<T*>(at)->~T(); };
        }
        if constexpr (std::is_copy_assignable_v<T> && !IsInstance<T, std::vector>) {
            access.assign = [](void* to, const void* from) {
                *static_cast<T*>(to) = *static_cast<const T*>(from);
            };
        }
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> ||
                      std::is_same_v<T, std::optional<std::string>>) {
            access.equal = [](const void* a, const void* b) {
                return *static_cast<const T*>(a) == *static_cast<const T*>(b);
            };
        }

        if constexpr (std::is_same_v<T, bool>) {
            type.kind = TypeKind::Boolean;
        } else if constexpr (std::is_same_v<T, char16_t>) {
            type.kind = TypeKind::Char;
        } else if constexpr (std::is_integral_v<T>) {
            static_assert(IsFixedWidth, "stored numbers are int8_t to int64_t and uint8_t to uint64_t");
            type.kind = IntegerKind();
        } else if constexpr (std::is_floating_point_v<T>) {
            type.kind = sizeof(T) == 4 ? TypeKind::Single : TypeKind::Double;
        } else if constexpr (std::is_same_v<T, std::string> ||
                             std::is_same_v<T, std::optional<std::string>>) {
            type.kind = TypeKind::String;
            type.isNullable = !std::is_same_v<T, std::string>;
        } else if constexpr (std::is_enum_v<T>) {
            MakeEnum(type);
        } else if constexpr (IsInstance<T, std::vector>) {
            MakeList(type);
        } else if constexpr (IsArray<T>) {
            MakeArray(type);
        } else if constexpr (IsInstance<T, OrderedMap>) {
            MakeMap(type);
        } else if constexpr (IsInstance<T, std::shared_ptr>) {
            MakePointer(type);
        } else if constexpr (IsInstance<T, Ref>) {
            MakeReference(type);
        } else if constexpr (IsInstance<T, std::optional>) {
            MakeNullable(type);
        } else if constexpr (IsInstance<T, Action> || IsInstance<T, Signal> || IsInstance<T, std::function>) {
            type.kind = TypeKind::Callback;
            type.isNullable = true;
        } else {
            MakeRecord(type);
        }
    }
}

template <class T>
void TypeStorage<T>::MakeEnum(Type& type) {
    type.kind = TypeKind::Enum;
    auto& access = type.access;
    access.enumRead = [](const void* at) { return static_cast<int64_t>(*static_cast<const T*>(at)); };
    access.enumWrite = [](void* at, int64_t value) { *static_cast<T*>(at) = static_cast<T>(value); };
    AddDescription(type);
}

template <class T>
void TypeStorage<T>::MakeList(Type& type) {
    using Item = typename T::value_type;
    type.kind = TypeKind::List;
    type.element = &TypeOf<Item>();
    type.arguments = {type.element};
    auto& access = type.access;
    access.listSize = [](const void* list) { return static_cast<const T*>(list)->size(); };
    access.listAt = [](void* list, size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
    if constexpr (std::is_default_constructible_v<Item>) {
        access.listResize = [](void* list, size_t size) { static_cast<T*>(list)->resize(size); };
    }
    if constexpr (std::is_copy_constructible_v<Item>) {
        access.assign = [](void* to, const void* from) {
            *static_cast<T*>(to) = *static_cast<const T*>(from);
        };
    }
    RememberContainer(type);
}

template <class T>
void TypeStorage<T>::MakeArray(Type& type) {
    type.kind = TypeKind::Array;
    type.element = &TypeOf<typename T::value_type>();
    type.arrayRank = T::Dimensions;
    auto& access = type.access;
    access.listSize = [](const void* array) { return static_cast<const T*>(array)->size(); };
    access.listAt = [](void* array, size_t index) -> void* { return &(*static_cast<T*>(array))[index]; };
    access.arrayLengths = [](const void* array) -> std::span<const size_t> {
        return static_cast<const T*>(array)->Lengths();
    };
    access.arrayReset = [](void* array, std::span<const size_t> lengths) {
        std::array<size_t, T::Dimensions> given{};
        std::copy_n(lengths.begin(), std::min(lengths.size(), given.size()), given.begin());
        *static_cast<T*>(array) = T(given);
    };
    RememberContainer(type);
}

template <class T>
void TypeStorage<T>::MakeMap(Type& type) {
    using Mapped = typename T::mapped_type;
    type.kind = TypeKind::Dictionary;
    type.key = &TypeOf<typename T::key_type>();
    type.element = &TypeOf<Mapped>();
    type.arguments = {type.key, type.element};
    auto& access = type.access;
    access.mapSize = [](const void* map) { return static_cast<const T*>(map)->size(); };
    access.mapForEach = [](void* map, const std::function<void(const void*, void*)>& visit) {
        for (auto [key, mapped] : *static_cast<T*>(map)) visit(&key, &mapped);
    };
    access.mapFind = [](void* map, const void* key) -> void* {
        return static_cast<T*>(map)->Find(*static_cast<const typename T::key_type*>(key));
    };
    access.mapInsert = [](void* map, const void* key) -> void* {
        return static_cast<T*>(map)->TryAdd(*static_cast<const typename T::key_type*>(key), Mapped());
    };
    RememberContainer(type);
}

template <class T>
void TypeStorage<T>::MakePointer(Type& type) {
    using Target = typename T::element_type;
    type.kind = TypeKind::Pointer;
    type.isNullable = true;
    type.element = &TypeOf<Target>();
    auto& access = type.access;
    access.target = [](const void* at) -> void* {
        return const_cast<std::remove_const_t<Target>*>(static_cast<const T*>(at)->get());
    };
    access.setTarget = [](void* at, std::shared_ptr<void> target) {
        *static_cast<T*>(at) = std::static_pointer_cast<Target>(std::move(target));
    };
    access.share = [](const void* at) -> std::shared_ptr<void> {
        return std::const_pointer_cast<std::remove_const_t<Target>>(*static_cast<const T*>(at));
    };
    access.isShared = [](const void* at) { return static_cast<const T*>(at)->use_count() > 1; };
}

template <class T>
void TypeStorage<T>::MakeReference(Type& type) {
    type.kind = TypeKind::Reference;
    type.isNullable = true;
    type.element = &TypeOf<std::remove_pointer_t<decltype(std::declval<T>().Held())>>();
    auto& access = type.access;
    access.target = [](const void* at) -> void* { return static_cast<const T*>(at)->Get(); };
    access.referred = [](const void* at) { return static_cast<const T*>(at)->GetObject(); };
    access.refer = [](void* at, Object* to) {
        using Target = std::remove_pointer_t<decltype(std::declval<T>().Held())>;
        auto target = dynamic_cast<Target*>(to);
        if (to && !target) return false;
        *static_cast<T*>(at) = T(target);
        return true;
    };
}

template <class T>
void TypeStorage<T>::MakeNullable(Type& type) {
    using Target = typename T::value_type;
    type.kind = TypeKind::Nullable;
    type.isNullable = true;
    type.element = &TypeOf<Target>();
    type.arguments = {type.element};
    auto& access = type.access;
    access.target = [](const void* at) -> void* {
        auto& optional = *static_cast<const T*>(at);
        return optional ? const_cast<Target*>(&*optional) : nullptr;
    };
    access.setTarget = [](void* at, std::shared_ptr<void> target) {
        auto& optional = *static_cast<T*>(at);
        if (target) {
            optional = *static_cast<Target*>(target.get());
        } else {
            optional.reset();
        }
    };
    RememberContainer(type);
}

template <class T>
void TypeStorage<T>::MakeRecord(Type& type) {
    type.kind = TypeKind::Record;
    type.isAbstract = std::is_abstract_v<T>;
    auto& access = type.access;
    if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>) {
        // Scene objects and components are owned by their scene, not by shared pointers.
        access.create = nullptr;
        access.createUnowned = []() -> void* { return new T(); };
    }
    if constexpr (std::equality_comparable<T>) {
        access.equal = [](const void* a, const void* b) {
            return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        };
    }
    if constexpr (std::is_polymorphic_v<T>) {
        access.mostDerived = [](void* object) -> std::pair<const std::type_info*, void*> {
            auto typed = static_cast<T*>(object);
            return {&typeid(*typed), dynamic_cast<void*>(typed)};
        };
    }
    AddDescription(type);
}

/// Sets the type's Describe() function, and its base class if that declares `using KnownAs`.
template <class T>
void TypeStorage<T>::AddDescription(Type& type) {
    if constexpr (requires { typename T::KnownAs; }) {
        using Known = typename T::KnownAs;
        if constexpr (!std::is_same_v<T, Known>) {
            type.parents.push_back(
                {&TypeOf<Known>(),
                 [](void* object) -> void* { return static_cast<Known*>(static_cast<T*>(object)); }, 0});
        }
    }
    if constexpr (requires(TypeBuilder<T>& builder) { T::Describe(builder); }) {
        type.describe = [](Type& described) {
            TypeBuilder<T> builder(described);
            T::Describe(builder);
        };
    } else if constexpr (requires(TypeBuilder<T>& builder) { DescribeType(builder); }) {
        type.describe = [](Type& described) {
            TypeBuilder<T> builder(described);
            DescribeType(builder);
        };
    }
    RememberCppType(type);
}

}  // namespace platform
