#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/base/Namespaces.h"
#include "sdk/json/Json.h"

namespace Game {

/// Converts a list to JSON and back. In JSON, it is the member "Items" of an object: { "Items": [ … ] }.
class JSON {
public:
    template <class T>
    struct Wrapper {
        static void Describe(TypeBuilder<Wrapper>& type) { type.Field("Items", &Wrapper::Items); }
        std::vector<T> Items;
    };

    /// Throws if the text isn't valid JSON.
    template <class T>
    static std::vector<T> FromJson(std::string_view json) {
        return Veltrane::Serialization::Json::DeserializeFromString<Wrapper<T>>(json).Items;
    }
    template <class T>
    static std::string ToJson(const std::vector<T>& array, bool prettyPrint = false) {
        return Veltrane::Serialization::Json::SerializeToString(Wrapper<T>{array}, prettyPrint);
    }
};

}  // namespace Game
