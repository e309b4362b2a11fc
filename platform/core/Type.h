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
    Array,       ///< Array<Element, rank>: keeps its size
    Dictionary,  ///< a map from Key to Element that keeps its order
    Pointer,     ///< std::shared_ptr<Element>: an object or none, of Element's type or one derived from it
    Reference,   ///< Ref<Element>: a scene object or component, owned by its scene
    Nullable,    ///< std::optional<Element>
    Callback,    ///< an Action or Signal: never stored
};

/// Settings attached to a type, a field or a method: any value, found again by its C++ type.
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

/// Markers of a field that the registry itself understands.
struct Alias {
    std::string name;  ///< the key under which the field is stored instead of its name
};
struct FormerName {
    std::string name;  ///< stored data that uses it still loads
};

class Field {
public:
    const std::string& Name() const { return name; }
    const std::string& Alias() const { return alias; }  ///< empty without one
    std::span<const std::string> FormerNames() const { return formerNames; }
    const Type& FieldType() const { return *type; }
    const Type& DeclaringType() const { return *declaringType; }
    const platform::Markers& Markers() const { return markers; }

    /// Where the field lies in an object of the type whose Fields() this one came from.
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

    /// The object is one of the declaring type; a static method ignores it. Throws InvalidCast when an
    /// argument is not exactly of the parameter's type.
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

struct EnumRow {
    std::string name;
    int64_t value;
};

/// How a value of some kind is reached behind a plain pointer. Only the part for the kind is set.
struct TypeAccess {
    void (*construct)(void* at) = nullptr;  ///< none without a parameterless constructor
    void (*destroy)(void* at) = nullptr;
    void (*assign)(void* to, const void* from) = nullptr;   ///< none when it cannot be copied
    bool (*equal)(const void* a, const void* b) = nullptr;  ///< none without an equality of its own
    std::shared_ptr<void> (*create)() = nullptr;            ///< a new object to share
    void* (*createUnowned)() = nullptr;                     ///< for scene objects' components, owned by Ref

    // Enum
    int64_t (*enumRead)(const void*) = nullptr;
    void (*enumWrite)(void*, int64_t) = nullptr;

    // List and Array
    size_t (*listSize)(const void*) = nullptr;
    void* (*listAt)(void*, size_t) = nullptr;
    void (*listResize)(void*, size_t) = nullptr;

    // Array: its elements in storage order through listSize and listAt
    std::span<const size_t> (*arrayLengths)(const void*) = nullptr;
    void (*arrayReset)(void*, std::span<const size_t> lengths) = nullptr;  ///< new, default elements

    // Dictionary
    size_t (*mapSize)(const void*) = nullptr;
    void (*mapForEach)(void*, const std::function<void(const void* key, void* value)>&) = nullptr;
    void* (*mapFind)(void*, const void* key) = nullptr;
    void* (*mapInsert)(void*, const void* key) = nullptr;  ///< the new value, or none when the key exists

    // Pointer, Reference, Nullable: the target as one of the declared Element type, or none
    void* (*target)(const void*) = nullptr;
    /// Pointer and Nullable: makes it lead to the object, which is of the Element type; none clears it.
    void (*setTarget)(void*, std::shared_ptr<void>) = nullptr;
    std::shared_ptr<void> (*share)(const void*) =
        nullptr;                              ///< Pointer: holds the target, as one of the Element type
    bool (*isShared)(const void*) = nullptr;  ///< Pointer: whether others hold the same object

    // Reference: what it leads to as the object that it is, whatever interface the field asks for
    Object* (*referred)(const void*) = nullptr;
    bool (*refer)(void*, Object*) = nullptr;  ///< false, and nothing changed, for one that is no Element

    /// The most derived type of an object behind a pointer to this type, and where it begins.
    std::pair<const std::type_info*, void*> (*mostDerived)(void*) = nullptr;
};

/// What the program knows at run time about one of its types. One object per C++ type: compare addresses.
class Type {
public:
    Type(const Type&) = delete;
    Type& operator=(const Type&) = delete;

    TypeKind Kind() const { return kind; }
    bool IsAbstract() const { return isAbstract; }
    bool IsInterface() const { return kind == TypeKind::Interface; }
    bool IsDescribed() const { return describe != nullptr; }  ///< by itself, whatever its parents are
    bool IsNullable() const { return isNullable; }            ///< can hold none
    bool IsSmall() const { return isSmall; }                  ///< a Value keeps it in place
    /// One of the numbers, a boolean or a character.
    bool IsPrimitive() const { return kind >= TypeKind::Boolean && kind <= TypeKind::Double; }
    size_t Size() const { return size; }
    const std::type_info& CppType() const { return *cppType; }

    std::string FullName() const;       ///< "Veltrane.Audio.SoundConfig", as it stands in stored data
    std::string QualifiedName() const;  ///< the full name, a comma, a blank and the assembly's name
    std::string Name() const;           ///< "SoundConfig"
    const std::string& AssemblyName() const { return assembly; }
    bool IsRegistered() const { return !name.empty(); }
    /// Whether the next start of the program finds the type by its name: it is registered or built in, and
    /// so are its elements, its key and its arguments.
    bool HasStoredName() const;
    /// Whether both have the same name in stored data although their C++ types may differ: texts that can be
    /// null and texts that can't, objects and pointers to such objects, and lists, arrays and maps of them.
    bool IsStoredLike(const Type& other) const;

    const Type* Base() const { return base; }
    std::span<const Type* const> Interfaces() const { return interfaces; }
    bool IsAssignableTo(const Type& other) const;
    /// The same object as another type that this one is assignable to; none when it is not.
    void* Cast(void* object, const Type& to) const;

    const Type* Element() const { return element; }  ///< of a list, array, dictionary, pointer …
    const Type* Key() const { return key; }          ///< of a dictionary
    size_t ArrayRank() const { return arrayRank; }   ///< how many dimensions an array has, else 0
    std::span<const Type* const> Arguments() const { return arguments; }  ///< of a generic type
    const std::string& GenericName() const { return name; }               ///< without its arguments

    std::span<const Field> Fields() const;  ///< own ones first, then the base's
    /// A record that is no more than its fields, which are all plain values: it may be copied as a whole.
    bool IsPlainRecord() const;
    std::span<const Method> Methods() const;  ///< own ones
    std::span<const EnumRow> Rows() const;
    const platform::Markers& Markers() const;  ///< on exactly this type
    template <class Marker>
    const Marker* FindInherited() const {  ///< on this type or the nearest base class
        for (auto type = this; type; type = type->base) {
            if (auto found = type->Markers().template Find<Marker>()) return found;
        }
        return nullptr;
    }
    std::span<const std::string> FormerNames() const;

    const Field* FindField(std::string_view name) const;  ///< by its name, else alias, else a former name
    /// With exactly these parameters, as stored data names them: a nullable text is a text, an object is one
    /// whether by pointer or by value.
    const Method* FindMethod(std::string_view name, std::span<const Type* const> parameters) const;
    /// For a call by name: one that takes these arguments, else one that takes none.
    const Method* FindMethodFor(std::string_view name, std::span<const Value> arguments) const;

    const TypeAccess& Access() const { return access; }
    bool CanCreate() const { return !isAbstract && access.create; }
    std::shared_ptr<void> Create() const;  ///< throws NotSupportedError without a parameterless constructor
    /// With the constructor for exactly these arguments; throws NotSupportedError when there is none.
    std::shared_ptr<void> Create(std::span<const Value> arguments) const;

private:
    friend class TypeRegistry;
    template <class T>
    friend class TypeBuilder;
    template <class T>
    friend struct TypeStorage;

    struct Parent {
        const Type* type;
        void* (*cast)(void*);
        ptrdiff_t offset;  ///< where its fields begin; only for a base class
    };
    struct Constructor {
        std::vector<const Type*> parameters;
        std::function<std::shared_ptr<void>(std::span<const Value>)> create;
    };
    struct Description {
        std::vector<Field> fields;     ///< own ones
        std::vector<Field> allFields;  ///< with the bases'
        bool isPlain = false;
        std::vector<Method> methods;
        std::vector<Constructor> constructors;
        std::vector<EnumRow> rows;
        std::vector<std::string> formerNames;
        platform::Markers markers;
    };

    Type() = default;
    /// Runs the class's own description on first use, so that types may refer to each other.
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
