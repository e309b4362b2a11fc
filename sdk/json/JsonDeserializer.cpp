#include "sdk/json/JsonDeserializer.h"

#include <algorithm>
#include <charconv>

#include "platform/core/Array.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/json/JsonScalar.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/json/JsonShape.h"
#include "sdk/json/PropertyTree.h"
#include "sdk/log/Log.h"

// On each level, scalars are read before objects and arrays, even in lists and dictionaries. A PropertyTree
// has the same order, so the result is the same whether the data comes from a text or from a tree.

namespace Veltrane::Serialization {
namespace {

using Form = JsonShape::Form;
using Node = JsonDocument::Node;

/// Tells log messages where a value belongs: to a field, or to an item of a list or dictionary. `isField`
/// also decides whether the text "null" in quotes means null, see IsNone().
struct Place {
    std::string_view name = {};
    std::optional<uint32_t> index = {};
    bool isField = false;

    std::string Name() const { return index ? Format("{0}[{1}]", name, *index) : std::string(name); }
};

/// Visits the children of a node: first the scalars, then objects and arrays. `visit` also gets the child's
/// index among all children, in the order of the text.
template <class Visit>
void ForEachInTreeOrder(const Node& node, Visit&& visit) {
    uint32_t visited = 0;
    for (auto scalars : {true, false}) {
        auto child = node.FirstChild();
        for (uint32_t i = 0; i < node.Count() && visited < node.Count(); ++i, child = child->Next()) {
            if (child->IsScalar() != scalars) continue;
            ++visited;
            visit(*child, i);
        }
    }
}

class ObjectReader {
public:
    explicit ObjectReader(StringNullTreatment nulls) : nulls(nulls) {}

    void Read(const JsonShape& shape, void* target, const Node& node, const Place& place) {
        if (node.IsScalar()) {
            ReadScalar(shape, target, node, place);
            return;
        }
        switch (shape.TypeForm()) {
            case Form::Object:
                ReadObject(shape, target, node);
                return;
            case Form::Custom:
                ReadCustom(shape, target, node);
                return;
            case Form::List:
                ReadList(shape, target, node, place);
                return;
            case Form::Array:
                ReadArray(shape, target, node);
                return;
            case Form::Dictionary:
                ReadDictionary(shape, target, node);
                return;
            case Form::Pointer:
            case Form::Nullable:
                shape.Type().Access().setTarget(target, Create(shape.Element(), node, place));
                return;
            case Form::Anything:
                *static_cast<Value*>(target) = CreateAnything(node, place);
                return;
            default:
                LogMisfit(shape, place);
        }
    }

    /// Creates an object of the declared type, or of a derived type if the data names one. The result is a
    /// pointer to the declared type; null if the object can't be created.
    std::shared_ptr<void> Create(const JsonShape& declared, const Node& node, const Place& place) {
        if (declared.TypeForm() == Form::Tree) return node.Tree();
        auto named = NamedType(node);
        auto& shape = named && named->IsAssignableTo(declared.Type()) ? JsonShape::Of(*named) : declared;
        if (!shape.Type().CanCreate()) {
            LogMisfit(declared, place);
            return nullptr;
        }
        auto object = shape.Type().Create();
        Read(shape, object.get(), node, place);
        if (&shape == &declared) return object;
        return std::shared_ptr<void>(object, shape.Type().Cast(object.get(), declared.Type()));
    }

    /// Returns false if the text isn't a value of the type. A number, date or enumeration is then set to
    /// zero.
    static bool Parse(const JsonShape& shape, std::string_view text, void* target, JsonObjectType kind) {
        if (shape.IsScalar()) return JsonScalar::Parse(shape, text, target);
        // The kind alone isn't enough: a leaf that was null keeps the kind Null when code gives it a text.
        if (kind == JsonObjectType::Null && text == "null") {
            Clear(shape, target);
            return true;
        }
        if (shape.TypeForm() == Form::Anything) {
            *static_cast<Value*>(target) = std::string(text);
            return true;
        }
        if (shape.TypeForm() != Form::Nullable || !shape.Element().IsScalar()) return false;
        auto value = shape.Element().Type().Create();
        auto isParsed = JsonScalar::Parse(shape.Element(), text, value.get());
        shape.Type().Access().setTarget(target, std::move(value));
        return isParsed;
    }

private:
    static void LogMisfit(const JsonShape& shape, const Place& place) {
        Log::ErrorFormat("Can't read an object or array as type '{0}' for field: {1}",
                         shape.Type().FullName(), place.Name());
    }

    // Reading scalars

    void ReadScalar(const JsonShape& shape, void* target, const Node& node, const Place& place) {
        auto text = node.Text();
        if (text == "null" && IsNone(shape, node, place)) {
            Clear(shape, target);
        } else if (!Parse(shape, text, target, node.Kind())) {
            Log::ErrorFormat("Can't parse and match type for field: {0} with value '{1}'", place.Name(),
                             text);
        }
    }

    /// Whether a value with the text "null" must be cleared. A field is cleared even if the text is in
    /// quotes, a string in a list or dictionary only if it isn't. For all other items, Parse() handles null.
    bool IsNone(const JsonShape& shape, const Node& node, const Place& place) const {
        if (nulls != StringNullTreatment::Default) return false;
        return place.isField ||
               (node.Kind() == JsonObjectType::Null && shape.Type().Kind() == TypeKind::String);
    }

    static void Clear(const JsonShape& shape, void* target) {
        auto& access = shape.Type().Access();
        access.setTarget ? access.setTarget(target, nullptr) : Renew(shape, target);
    }

    /// Replaces the value by one from the default constructor, if there is such a constructor.
    static void Renew(const JsonShape& shape, void* target) {
        auto& access = shape.Type().Access();
        if (!access.construct || !access.destroy) return;
        access.destroy(target);
        access.construct(target);
    }

    // Reading objects

    /// The type that the data names. Null if it names none, or if the type is unknown or can't be created.
    static const Type* NamedType(const Node& node) {
        auto child = node.FirstChild();
        for (uint32_t i = 0; i < node.Count(); ++i, child = child->Next()) {
            if (!child->IsScalar() || child->Key() != EncodedTypeKey) continue;
            auto type = TypeRegistry::Instance().FindIncludingFormerNames(child->Text());
            return type && type->CanCreate() ? type : nullptr;
        }
        return nullptr;
    }

    void ReadObject(const JsonShape& shape, void* target, const Node& node) {
        shape.WarnIfNothingIsStored();
        // The keys mostly have the same order as the fields. So FindMember() first tries the field that
        // follows the last one found. `shift` is the difference between a field's index and its key's
        // position.
        ptrdiff_t shift = 0;
        ForEachInTreeOrder(node, [&](const Node& child, uint32_t i) {
            auto member = shape.FindMember(child.Key(), static_cast<size_t>(i + shift));
            if (!member) return;
            shift = member - shape.Members().data() - i;
            auto field = member->field->In(target);
            auto form = member->shape->TypeForm();
            if (!child.IsScalar() && (form == Form::Object || form == Form::Custom))
                Renew(*member->shape, field);
            Read(*member->shape, field, child, {member->field->Name(), {}, true});
        });
        if (!shape.HasDeserializationCallback()) return;
        auto told = shape.Type().Cast(target, TypeOf<IDeserializationCallback>());
        static_cast<IDeserializationCallback*>(told)->OnDeserialization();
    }

    static void ReadCustom(const JsonShape& shape, void* target, const Node& node) {
        auto self = shape.Type().Cast(target, TypeOf<ICustomJsonSerialization>());
        static_cast<ICustomJsonSerialization*>(self)->Deserialize(node.Tree());
    }

    /// Creates the value of a field that can hold any type. Unless the data names a type, an object becomes
    /// an OrderedMap, an array becomes an Array, and scalars in them become strings.
    Value CreateAnything(const Node& node, const Place& place) {
        if (auto named = NamedType(node))
            return Value::OfObject(*named, Create(JsonShape::Of(*named), node, place));
        auto read = [&]<class Collection>(Collection collection) {
            Read(JsonShape::Of(TypeOf<Collection>()), &collection, node, place);
            return Value(std::move(collection));
        };
        if (node.Kind() == JsonObjectType::Array) return read(Array<Value>());
        return read(OrderedMap<std::string, Value>());
    }

    // Reading lists, arrays and dictionaries. The items of lists and arrays are contiguous in memory, so the
    // address of an item is computed from that of the first one.

    void ReadList(const JsonShape& shape, void* target, const Node& node, const Place& place) {
        auto& access = shape.Type().Access();
        if (!access.listResize) {
            LogMisfit(shape, place);
            return;
        }
        access.listResize(target, 0);
        if (node.Count() == 0) return;
        access.listResize(target, node.Count());
        auto& element = shape.Element();
        auto item = static_cast<std::byte*>(access.listAt(target, 0));
        uint32_t index = 0;
        ForEachInTreeOrder(node, [&](const Node& child, uint32_t) {
            Read(element, item, child, {"array", index++});
            item += element.Type().Size();
        });
    }

    void ReadArray(const JsonShape& shape, void* target, const Node& node) {
        auto& access = shape.Type().Access();
        auto lengths = Measure(node, shape.Type().ArrayRank());
        size_t size = 1;
        for (auto length : lengths) {
            size *= length;
            if (size / MostPadding <= static_cast<size_t>(node.Next() - &node)) continue;
            Log::ErrorFormat("An array of {0} elements is mostly holes. It stays empty.", size);
            std::ranges::fill(lengths, 0);
            size = 0;
            break;
        }
        access.arrayReset(target, lengths);
        if (size > 0)
            ReadRows(shape.Element(), lengths, static_cast<std::byte*>(access.listAt(target, 0)), size, node);
    }

    /// Returns the length of each dimension of a multi-dimensional array, taken from the dimension's first
    /// row.
    static std::vector<size_t> Measure(const Node& array, size_t rank) {
        std::vector<size_t> lengths(rank);
        auto row = &array;
        for (auto& length : lengths) {
            length = row->Count();
            auto child = row->FirstChild(), end = row->Next();
            while (child < end && child->IsScalar()) child = child->Next();
            if (child >= end || child->Kind() != JsonObjectType::Array) break;
            row = child;
        }
        return lengths;
    }

    /// Reads an array into `items`. `lengths` are the lengths of its dimensions, `size` is the number of
    /// elements in all rows together. Elements that the data doesn't contain keep their default value.
    void ReadRows(const JsonShape& element, std::span<const size_t> lengths, std::byte* items, size_t size,
                  const Node& node) {
        auto child = node.FirstChild();
        for (uint32_t i = 0; i < node.Count(); ++i, child = child->Next()) {
            auto index = child->HasKey() ? ParseInteger(child->Key()).value_or(-1) : i;
            if (index < 0 || static_cast<size_t>(index) >= lengths[0]) continue;
            auto rowSize = size / lengths[0];
            auto row = items + index * rowSize * element.Type().Size();
            if (lengths.size() == 1) {
                Read(element, row, *child, {});
            } else if (!child->IsScalar()) {
                ReadRows(element, lengths.subspan(1), row, rowSize, *child);
            }
        }
    }

    void ReadDictionary(const JsonShape& shape, void* target, const Node& node) {
        Renew(shape, target);
        auto& access = shape.Type().Access();
        auto key = shape.Key().Type().Create();
        ForEachInTreeOrder(node, [&](const Node& child, uint32_t i) {
            auto text = child.HasKey() ? std::string(child.Key()) : std::to_string(i);
            if (!Parse(shape.Key(), text, key.get(), JsonObjectType::String)) {
                Log::ErrorFormat("Can't parse and match type for field: key with value '{0}'", text);
                return;
            }
            auto value = access.mapInsert(target, key.get());
            if (!value) throw ArgumentError("An item with the same key has already been added.");
            Read(shape.Element(), value, child, {"value"});
        });
    }

    /// A multi-dimensional array may have at most this many elements for each value in the data. Short rows
    /// are filled up with default values, so without this limit a small text could cause a huge allocation.
    static constexpr size_t MostPadding = 64;

    const StringNullTreatment nulls;
};

}  // namespace

std::shared_ptr<void> JsonDeserializer::Create(const Type& type, const JsonDocument& data,
                                               StringNullTreatment nulls) {
    return ObjectReader(nulls).Create(JsonShape::Of(type), data.Root(), {"root"});
}

void JsonDeserializer::ReadInto(const Type& type, void* target, const JsonDocument& data,
                                StringNullTreatment nulls) {
    ObjectReader(nulls).Read(JsonShape::Of(type), target, data.Root(), {"root"});
}

bool JsonDeserializer::TryParseValueType(const Type& type, std::string_view text, void* target,
                                         JsonObjectType kind) {
    return ObjectReader::Parse(JsonShape::Of(type), text, target, kind);
}

}  // namespace Veltrane::Serialization
