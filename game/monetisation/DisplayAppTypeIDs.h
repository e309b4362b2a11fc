#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/TypeOf.h"

namespace Game {

/// The number of one of our games: 0 for the first type id after "NONE" in DisplayAppTypeIDs.
enum class DisplayAppEnumType : int32_t { NONE = -1 };

/// The type ids of our games: texts that name them in settings files, scenes and remote values.
class DisplayAppTypeIDs {
public:
    static constexpr const char* NONE = "NONE";
    static void Describe(TypeBuilder<DisplayAppTypeIDs>& type);

    static const DisplayAppTypeIDs& Instance();

    std::vector<std::string> appTypeIDs{NONE};  ///< begins with "NONE"

    std::string NameOf(DisplayAppEnumType type) const;  ///< empty for an unknown number
    std::optional<DisplayAppEnumType> Find(std::string_view typeId, bool ignoreCase = false) const;

    static bool IsNoneAppID(std::string_view id) { return id == NONE; }
    static bool EqualsAppID(std::string_view a, std::string_view b, bool preventAppWhenNONE) {
        if (preventAppWhenNONE && (IsNoneAppID(a) || IsNoneAppID(b))) return false;
        return !a.empty() && a == b;
    }

private:
    static inline Static<std::shared_ptr<const DisplayAppTypeIDs>> instance;
};

/// Lets a function accept a game by its number or by its type id.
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
