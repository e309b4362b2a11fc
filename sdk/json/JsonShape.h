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

/// How the values of a type stand in JSON. Worked out on first use and kept, so that writing and reading
/// never look at markers or search for names. Any thread may ask.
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
        Anything,  ///< a platform::Value
        List,
        Array,
        Dictionary,
        Pointer,
        Nullable,
        Tree,  ///< a PropertyTree itself
        Object,
        Custom,   ///< an object that writes and reads itself
        Nothing,  ///< cannot stand in JSON
    };

    /// Another type's shape, looked up when it is first needed: types refer to each other in rings.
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
        std::string_view key;   ///< its alias or name
        std::string openedKey;  ///< the same as it is written, with quotes and colon
        bool isText;            ///< marked SerializeToJsonAsString
        bool isGeneric;         ///< marked GenericObject
        bool namesType;         ///< an object in it is written with its type
    };

    static const JsonShape& Of(const platform::Type& type);

    const platform::Type& Type() const { return type; }
    Form TypeForm() const { return form; }
    bool IsScalar() const { return form <= Form::TimeSpan; }
    const JsonShape& Element() const { return *element; }
    const JsonShape& Key() const { return *key; }

    const std::vector<Member>& Members() const { return members; }
    /// By name, else by alias, else by a former name. The guess is where the member probably stands: texts
    /// mostly have the order of the fields.
    const Member* FindMember(std::string_view key, size_t guess) const {
        if (guess < members.size() && members[guess].key == key) return &members[guess];
        auto found = memberByKey.Find(key);
        return found ? &members[*found] : nullptr;
    }

    /// An object and how it stands; none where there was none.
    struct Actual {
        const JsonShape* shape;
        const void* object;
    };
    /// An object of this type as what it really is.
    Actual MostDerived(const void* object) const;

    bool NamesType() const { return namesType; }                  ///< marked EncodeInstanceTypeToJson
    bool IsText() const { return isText; }                        ///< an enumeration written by names
    bool IsTold() const { return isTold; }                        ///< implements IDeserializationCallback
    const std::string& StoredName() const { return storedName; }  ///< what "core_InstanceType" says

    /// Warns, once, of objects that are stored but describe nothing to store.
    void TellIfNothingIsStored() const {
        if (members.empty() && !type.IsDescribed() && TellsLoss()) TellThatNothingIsStored();
    }
    /// True once, for whoever writes it and finds that it can't be read back.
    bool TellsLoss() const { return !isLossTold.exchange(true); }

private:
    explicit JsonShape(const platform::Type& type);
    static Form FormOf(const platform::Type& type);
    void AddMembers();
    void TellThatNothingIsStored() const;

    const platform::Type& type;
    Form form;
    Link element, key;
    std::vector<Member> members;
    OrderedMap<std::string, uint32_t> memberByKey;
    bool namesType = false, isText = false, isTold = false;
    std::string storedName;
    mutable std::atomic<bool> isLossTold{false};
};

}  // namespace Veltrane::Serialization
