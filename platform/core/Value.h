#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/core/Type.h"

namespace platform {

template <class T>
const Type& TypeOf();
template <class T>
struct TypeStorage;
template <class T>
class Ref;

/// A value of any type: null, a copy of a plain value, or a shared object. Type() tells its type at run time.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) {}
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string_view text) : Value(std::string(text)) {}

    template <class T>
        requires(!std::is_same_v<std::remove_cvref_t<T>, Value> && !std::is_pointer_v<std::decay_t<T>>)
    Value(T&& value) {
        using Plain = std::decay_t<T>;
        if constexpr (IsOptional<Plain>::value) {
            if (value) *this = Value(*std::forward<T>(value));
        } else if (!IsEmptyReference(value)) {
            type = &TypeOf<Plain>();
            if constexpr (IsSmall<Plain>) {
                new (small) Plain(std::forward<T>(value));
            } else {
                shared = std::make_shared<Plain>(std::forward<T>(value));
            }
        }
    }
    /// Shares the object. Type() returns the object's actual class, which may be derived from T.
    template <class T>
    Value(std::shared_ptr<T> object) {
        if (object) *this = OfObject(TypeOf<T>(), std::move(object));
    }

    /// Shares an object that is of the given type or derived from it. A null pointer gives a null Value.
    static Value OfObject(const Type& type, std::shared_ptr<void> object);
    /// Copies the value of the given type at this address. An object behind a std::shared_ptr is shared
    /// instead. A null string, pointer or optional gives a null Value.
    static Value CopyOf(const Type& type, const void* value);

    bool IsNull() const { return type == nullptr; }
    const platform::Type* Type() const { return type; }
    const void* Data() const { return shared ? shared.get() : small; }
    void* Data() { return shared ? shared.get() : small; }

    /// Returns the value as a T, or throws InvalidCast if it isn't one. Plain values must be exactly of type
    /// T. A std::shared_ptr or Ref can also be read as one to a base class or an interface. A null Value
    /// gives a null pointer or an empty optional. Lists, arrays and maps are converted if both types are
    /// stored alike, see Type::IsStoredLike().
    template <class T>
    T As() const {
        if constexpr (IsSharedPointer<T>::value) {
            return std::static_pointer_cast<typename T::element_type>(
                AsObject(TypeOf<typename T::element_type>()));
        } else if constexpr (IsOptional<T>::value) {
            if (IsNull()) return std::nullopt;
            return As<typename T::value_type>();
        } else if constexpr (IsReference<T>::value) {
            T reference;
            ReadReference(TypeOf<T>(), &reference);
            return reference;
        } else {
            if constexpr (TypeStorage<T>::IsContainer && std::is_default_constructible_v<T>) {
                if (type && type != &TypeOf<T>()) {
                    T converted{};
                    ConvertTo(TypeOf<T>(), &converted);
                    return converted;
                }
            }
            return *static_cast<const T*>(Exactly(TypeOf<T>()));
        }
    }
    template <class T>
    bool Is() const {
        return type == &TypeOf<T>();
    }
    /// Returns a pointer to an object of the wanted type; null for a null Value. Throws InvalidCast if the
    /// value isn't assignable to that type.
    std::shared_ptr<void> AsObject(const platform::Type& wanted) const;

    /// Compares types and contents. Objects without an operator== are equal only if they are the same object.
    bool operator==(const Value& other) const;

    /// Whether a T is stored inside the Value instead of on the heap.
    template <class T>
    static constexpr bool IsSmall = std::is_trivially_copyable_v<T> && sizeof(T) <= 8;

private:
    template <class T>
    struct IsSharedPointer : std::false_type {};
    template <class T>
    struct IsSharedPointer<std::shared_ptr<T>> : std::true_type {};
    template <class T>
    struct IsOptional : std::false_type {};
    template <class T>
    struct IsOptional<std::optional<T>> : std::true_type {};

    template <class T>
    struct IsReference : std::false_type {};
    template <class T>
    struct IsReference<Ref<T>> : std::true_type {};

    template <class T>
    static bool IsEmptyReference(const T& value) {
        if constexpr (IsReference<T>::value) return !value;
        return false;
    }

    const void* Exactly(const platform::Type& wanted) const;
    void ConvertTo(const platform::Type& wanted, void* target) const;
    void ReadReference(const platform::Type& wanted, void* reference) const;
    [[noreturn]] void ThrowInvalidCast(const platform::Type& wanted) const;

    const platform::Type* type = nullptr;
    alignas(8) std::byte small[8] = {};
    std::shared_ptr<void> shared;
};

}  // namespace platform
