#pragma once

#include <atomic>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Type.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {

/// Describes how values of a type are written in JSON. The shape of a type is created on first use and kept,
/// so that writing and reading don't have to search its markers each time. Thread-safe.
class JsonShape {
public:
    enum class Form : uint8_t {
        Boolean,
        Char,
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
        Decimal,
        Text,
        NullableText,
        Enum,
        DateTime,
        TimeSpan,
        Anything,  ///< a platform::Value, which holds a value of any type
        List,
        Array,
        Dictionary,
        Pointer,
        Nullable,
        Tree,  ///< a PropertyTree
        Object,
        Custom,   ///< implements ICustomJsonSerialization
        Nothing,  ///< can't be written in JSON
    };

    /// A reference to the shape of another type. It is looked up on first use, because types may refer to
    /// each other in a cycle.
    class Link {
    public:
        explicit Link(const platform::Type* type) : type(type) {}
        Link(const Link& other) : type(other.type) {}
        const JsonShape& operator*() const {
            auto found = shape.load(std::memory_order_acquire);
            if (!found) shape.store(found = &Of(*type), std::memory_order_release);
            return *found;
        }
        const JsonShape* operator->() const { return &**this; }

    private:
        const platform::Type* type;
        mutable std::atomic<const JsonShape*> shape{nullptr};
    };

    struct Member {
        const platform::Field* field;
        Link shape;
        std::string_view key;   ///< the field's alias, else its name
        std::string openedKey;  ///< the key as written in JSON, with quotes and colon
        bool isText;            ///< marked SerializeToJsonAsString: written in quotes, enumerations by name
        /// Marked GenericObject: the value's class may be known only at run time. It is stored in the tree of
        /// an IGenericDataProvider.
        bool isGeneric;
        bool namesType;  ///< objects in this field are written with their type name
    };

    static const JsonShape& Of(const platform::Type& type);

    const platform::Type& Type() const { return type; }
    Form TypeForm() const { return form; }
    bool IsScalar() const { return form <= Form::TimeSpan; }
    const JsonShape& Element() const { return *element; }
    const JsonShape& Key() const { return *key; }

    const std::vector<Member>& Members() const { return members; }
    /// Finds a member by name, else by alias, else by a former name; null if there is none. `guess` is the
    /// member's probable index, which is tried first.
    const Member* FindMember(std::string_view key, size_t guess) const {
        if (guess < members.size() && members[guess].key == key) return &members[guess];
        auto found = memberByKey.Find(key);
        return found ? &members[*found] : nullptr;
    }

    /// An object with the shape of its actual type. The object may be null.
    struct Actual {
        const JsonShape* shape;
        const void* object;
    };
    /// Finds the actual type of an object, which may be derived from this type.
    Actual MostDerived(const void* object) const;

    bool NamesType() const { return namesType; }  ///< objects are written with their type name
    bool IsText() const { return isText; }        ///< true for an enumeration that is written by name
    /// Whether the type implements IDeserializationCallback.
    bool HasDeserializationCallback() const { return hasDeserializationCallback; }
    const std::string& StoredName() const { return storedName; }  ///< type name in JSON, see EncodedTypeKey

    /// Logs a warning, once for each type, if nothing of an object is stored because its type has no
    /// Describe() function.
    void WarnIfNothingIsStored() const {
        if (members.empty() && !type.IsDescribed() && IsFirstLoss()) WarnThatNothingIsStored();
    }
    /// Returns true only at the first call, so that a loss of data is logged once for each type.
    bool IsFirstLoss() const { return !isLossReported.exchange(true); }

private:
    explicit JsonShape(const platform::Type& type);
    static Form FormOf(const platform::Type& type);
    void AddMembers();
    void WarnThatNothingIsStored() const;

    const platform::Type& type;
    Form form;
    Link element, key;
    std::vector<Member> members;
    OrderedMap<std::string, uint32_t> memberByKey;
    bool namesType = false, isText = false, hasDeserializationCallback = false;
    std::string storedName;
    mutable std::atomic<bool> isLossReported{false};
};

}  // namespace Veltrane::Serialization
