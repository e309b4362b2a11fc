#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/TypeOf.h"

namespace Game {

/// One of the makers' games. Their names, the type ids, are data; a game's number is its place among them.
enum class DisplayAppEnumType : int32_t { NONE = -1 };

class DisplayAppTypeIDs {
public:
    static constexpr const char* NONE = "NONE";
    static void Describe(TypeBuilder<DisplayAppTypeIDs>& type);

    static const DisplayAppTypeIDs& Instance();

    std::vector<std::string> appTypeIDs{NONE};  ///< the first one is NONE

    std::string NameOf(DisplayAppEnumType type) const;  ///< empty for an unknown one
    std::optional<DisplayAppEnumType> Find(std::string_view typeId, bool ignoreCase = false) const;

    static bool IsNoneAppID(std::string_view id) { return id == NONE; }
    static bool EqualsAppID(std::string_view a, std::string_view b, bool preventAppWhenNONE) {
        if (preventAppWhenNONE && (IsNoneAppID(a) || IsNoneAppID(b))) return false;
        return !a.empty() && a == b;
    }

private:
    static inline Static<std::shared_ptr<const DisplayAppTypeIDs>> instance;
};

/// A game as others name it: by its number or by its type id.
class DisplayAppType {
public:
    DisplayAppType(DisplayAppEnumType type) : id(DisplayAppTypeIDs::Instance().NameOf(type)) {}
    DisplayAppType(std::string typeId) : id(std::move(typeId)) {}
    DisplayAppType(const char* typeId) : id(typeId) {}
    operator std::string_view() const { return id; }

private:
    std::string id;
};

}  // namespace Game
