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

}  // namespace Game
