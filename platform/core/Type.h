#pragma once

#include <any>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace platform {

class Object;
class Type;
class Value;

enum class TypeKind : uint8_t {
    Void,
    Boolean,
    Char,  ///< one UTF-16 unit, char16_t
    SByte,
    Byte,
    Int16,
    UInt16,
    Int32,
    UInt32,
    Int64,
    UInt64,
    Single,
    Double,
    String,  ///< std::string, or std::optional<std::string> when IsNullable()
    Enum,
    Record,  ///< a class or structure with described fields
    Interface,
    List,        ///< std::vector<Element>
    Array,       ///< Array<Element, rank>: fixed lengths
    Dictionary,  ///< OrderedMap<Key, Element>
    Pointer,     ///< std::shared_ptr<Element>: may be null or point to a derived class
    Reference,   ///< Ref<Element>: a scene object or component, owned by its scene
    Nullable,    ///< std::optional<Element>
    Callback,    ///< an Action, Signal or std::function: never stored
};

/// The markers of a type, a field or a method: attributes that the program can read at run time. Each is an
/// object of any C++ class, for example RangeAttribute. Find<T>() returns the marker of class T, or null.
class Markers {
public:
    template <class Marker>
    const Marker* Find() const {
        for (auto& marker : markers) {
            if (auto found = std::any_cast<Marker>(&marker)) return found;
        }
        return nullptr;
    }
    template <class Marker>
    bool Has() const {
        return Find<Marker>() != nullptr;
    }
    template <class Marker>
    void Add(Marker marker) {
        markers.emplace_back(std::move(marker));
    }

private:
    std::vector<std::any> markers;
};

/// A marker for a field whose key in JSON differs from its name.
struct Alias {
    std::string name;
};
/// A marker for a renamed field: stored data that contains the former name can still be loaded.
struct FormerName {
    std::string name;
};

class Field {
public:
    const std::string& Name() const { return name; }
    const std::string& Alias() const { return alias; }  ///< key in JSON; empty if the key is Name()
    std::span<const std::string> FormerNames() const { return formerNames; }
    const Type& FieldType() const { return *type; }
    const Type& DeclaringType() const { return *declaringType; }
    const platform::Markers& Markers() const { return markers; }

    /// The field's address in an object. The object must be of the type whose Fields() contain this Field.
    void* In(void* object) const { return static_cast<std::byte*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const std::byte*>(object) + offset; }

private:
    friend class Type;
    template <class T>
    friend class TypeBuilder;

    std::string name;
    std::string alias;
    std::vector<std::string> formerNames;
    const Type* type = nullptr;
    const Type* declaringType = nullptr;
    ptrdiff_t offset = 0;
    platform::Markers markers;
};

class Method {
public:
    const std::string& Name() const { return name; }
    const Type& DeclaringType() const { return *declaringType; }
    std::span<const Type* const> Parameters() const { return parameters; }
    bool IsStatic() const { return isStatic; }
    const platform::Markers& Markers() const { return markers; }

    /// Calls the method. `object` points to an object of DeclaringType(); static methods ignore it. Throws
    /// InvalidCast if the arguments don't fit the parameters, see Value::As().
    Value Invoke(void* object, std::span<const Value> arguments) const;

private:
    template <class T>
    friend class TypeBuilder;

    std::string name;
    const Type* declaringType = nullptr;
    std::vector<const Type*> parameters;
    bool isStatic = false;
    platform::Markers markers;
    std::function<Value(void*, std::span<const Value>)> invoke;
};

/// A value of an enumeration with its name in stored data.
struct EnumRow {
    std::string name;
    int64_t value;
};

/// Functions that access a value of a certain type by a void pointer. Functions that don't apply to this kind
/// of type are null.
struct TypeAccess {
    void (*construct)(void* at) = nullptr;  ///< null if there is no default constructor
    void (*destroy)(void* at) = nullptr;
    void (*assign)(void* to, const void* from) = nullptr;   ///< null if it can't be copied
    bool (*equal)(const void* a, const void* b) = nullptr;  ///< null if there is no operator==
    std::shared_ptr<void> (*create)() = nullptr;            ///< null for scene objects and components
    void* (*createUnowned)() = nullptr;                     ///< null except for scene objects and components

    // For TypeKind::Enum
    int64_t (*enumRead)(const void*) = nullptr;
    void (*enumWrite)(void*, int64_t) = nullptr;

    // For TypeKind::List and TypeKind::Array
    size_t (*listSize)(const void*) = nullptr;
    void* (*listAt)(void*, size_t) = nullptr;
    void (*listResize)(void*, size_t) = nullptr;  ///< null for arrays

    // For TypeKind::Array. Its elements are accessed by listSize and listAt, in the order of memory.
    std::span<const size_t> (*arrayLengths)(const void*) = nullptr;
    /// Replaces the array by one with these lengths and default elements.
    void (*arrayReset)(void*, std::span<const size_t> lengths) = nullptr;

    // For TypeKind::Dictionary
    size_t (*mapSize)(const void*) = nullptr;
    void (*mapForEach)(void*, const std::function<void(const void* key, void* value)>&) = nullptr;
    void* (*mapFind)(void*, const void* key) = nullptr;
    /// Adds a default value and returns its address, or null if the key exists already.
    void* (*mapInsert)(void*, const void* key) = nullptr;

    // For TypeKind::Pointer, Reference and Nullable. The target is the object that they point to or contain.

    /// Returns the target's address, as a pointer to Element(); null if there is no target.
    void* (*target)(const void*) = nullptr;
    /// Pointer and Nullable: sets the target, which must be of the type Element(). A Pointer shares the given
    /// object, a Nullable copies it. Null removes the target.
    void (*setTarget)(void*, std::shared_ptr<void>) = nullptr;
    /// Pointer: returns a shared pointer to the target, so that the caller owns it, too.
    std::shared_ptr<void> (*share)(const void*) = nullptr;
    bool (*isShared)(const void*) = nullptr;  ///< Pointer: whether other shared pointers own the target, too

    /// Reference: returns the target as an Object, even if Element() is an interface.
    Object* (*referred)(const void*) = nullptr;
    /// Reference: sets the target. Returns false and changes nothing if the object isn't of type Element().
    bool (*refer)(void*, Object*) = nullptr;

    /// Takes the address of an object of this type or a derived one. Returns the object's actual class, and
    /// the address at which the whole object begins. Null for types without virtual functions.
    std::pair<const std::type_info*, void*> (*mostDerived)(void*) = nullptr;
};

/// Describes a C++ type at run time: its fields and methods, its parents, and its name in stored data. Get it
/// by TypeOf<T>(). There is only one Type object for each C++ type, so compare types by address.
class Type {
public:
    Type(const Type&) = delete;
    Type& operator=(const Type&) = delete;

    TypeKind Kind() const { return kind; }
    bool IsAbstract() const { return isAbstract; }
    bool IsInterface() const { return kind == TypeKind::Interface; }
    /// Whether the type has a Describe() of its own. That of a base class doesn't count.
    bool IsDescribed() const { return describe != nullptr; }
    bool IsNullable() const { return isNullable; }
    bool IsSmall() const { return isSmall; }  ///< a Value stores it without allocating memory
    /// Whether it is a number, a boolean or a character.
    bool IsPrimitive() const { return kind >= TypeKind::Boolean && kind <= TypeKind::Double; }
    size_t Size() const { return size; }
    const std::type_info& CppType() const { return *cppType; }

    std::string FullName() const;       ///< "Veltrane.Audio.SoundConfig", the name in stored data
    std::string QualifiedName() const;  ///< "Veltrane.Audio.SoundConfig, Core.Audio"
    std::string Name() const;           ///< "SoundConfig"
    /// The module's name, which is part of the type's qualified name in stored data: "Core.Audio".
    const std::string& AssemblyName() const { return assembly; }
    bool IsRegistered() const { return !name.empty(); }
    /// Whether the program can find the type by its name in stored data. This is true for registered and
    /// built-in types, and for containers and templates of such types.
    bool HasStoredName() const;
    /// Whether both types have the same name in stored data. Their C++ types may differ: std::string and
    /// std::optional<std::string>, a class and a std::shared_ptr to it, and lists, arrays and maps of these.
    bool IsStoredLike(const Type& other) const;

    const Type* Base() const { return base; }
    std::span<const Type* const> Interfaces() const { return interfaces; }
    bool IsAssignableTo(const Type& other) const;
    /// Converts a pointer to an object of this type into a pointer to one of its base classes or interfaces.
    /// Returns null if this type isn't assignable to the other.
    void* Cast(void* object, const Type& to) const;

    /// The type of the values in a list, array, dictionary or nullable, or of the target of a pointer or
    /// reference; null for all other types.
    const Type* Element() const { return element; }
    const Type* Key() const { return key; }         ///< the type of a dictionary's keys; else null
    size_t ArrayRank() const { return arrayRank; }  ///< number of dimensions of an array; else 0
    std::span<const Type* const> Arguments() const { return arguments; }  ///< type arguments of a template
    const std::string& GenericName() const { return name; }               ///< the name without type arguments

    std::span<const Field> Fields() const;  ///< its own fields, then those of its base class
    /// Whether this is a record that consists only of described fields with plain values, such as numbers and
    /// strings. Such a record can be copied by a single assignment.
    bool IsPlainRecord() const;
    std::span<const Method> Methods() const;   ///< without those of its base class
    std::span<const EnumRow> Rows() const;     ///< the values of an enumeration
    const platform::Markers& Markers() const;  ///< without those of its base class
    /// Finds a marker on this type or else on the nearest base class that has it; null if there is none.
    template <class Marker>
    const Marker* FindInherited() const {
        for (auto type = this; type; type = type->base) {
            if (auto found = type->Markers().template Find<Marker>()) return found;
        }
        return nullptr;
    }
    std::span<const std::string> FormerNames() const;

    /// Finds a field by its name, else by its alias, else by a former name; null if there is none.
    const Field* FindField(std::string_view name) const;
    /// Finds a method of this type or a base class with these parameters; null if there is none. Parameter
    /// types match if they are stored alike, see IsStoredLike().
    const Method* FindMethod(std::string_view name, std::span<const Type* const> parameters) const;
    /// Finds the method of this type or a base class that accepts these arguments, else one without
    /// parameters; null if there is neither.
    const Method* FindMethodFor(std::string_view name, std::span<const Value> arguments) const;

    const TypeAccess& Access() const { return access; }
    bool CanCreate() const { return !isAbstract && access.create; }
    std::shared_ptr<void> Create() const;  ///< throws NotSupportedError if !CanCreate()
    /// Calls the constructor for these arguments. Throws NotSupportedError if none accepts them.
    std::shared_ptr<void> Create(std::span<const Value> arguments) const;

private:
    friend class TypeRegistry;
    template <class T>
    friend class TypeBuilder;
    template <class T>
    friend struct TypeStorage;

    /// A base class or an interface.
    struct Parent {
        const Type* type;
        void* (*cast)(void*);
        ptrdiff_t offset;  ///< bytes from the object's start to its base class
    };
    struct Constructor {
        std::vector<const Type*> parameters;
        std::function<std::shared_ptr<void>(std::span<const Value>)> create;
    };
    struct Description {
        std::vector<Field> fields;     ///< without those of the base class
        std::vector<Field> allFields;  ///< with those of all base classes
        bool isPlain = false;          ///< see IsPlainRecord()
        std::vector<Method> methods;
        std::vector<Constructor> constructors;
        std::vector<EnumRow> rows;
        std::vector<std::string> formerNames;
        platform::Markers markers;
    };

    Type() = default;
    /// Calls the class's Describe() on first use. The constructor can't do it, because types may refer to
    /// each other.
    const Description& Described() const;

    TypeKind kind = TypeKind::Record;
    bool isAbstract = false;
    bool isNullable = false;
    bool isSmall = false;
    size_t size = 0;
    const std::type_info* cppType = nullptr;
    std::string name;
    std::string assembly;
    const Type* base = nullptr;
    std::vector<const Type*> interfaces;
    std::vector<Parent> parents;
    const Type* element = nullptr;
    const Type* key = nullptr;
    size_t arrayRank = 0;
    std::vector<const Type*> arguments;
    TypeAccess access;

    void (*describe)(Type&) = nullptr;
    mutable std::once_flag describeOnce;
    mutable std::once_flag flattenOnce;
    mutable Description description;
};

}  // namespace platform
