#pragma once

#include <initializer_list>
#include <memory>

#include "game/Static.h"
#include "platform/core/TypeOf.h"

namespace Game {

/// Which of the game's variants this is: a number from 0 to 42.
enum MultiProjectTypeEnum : int32_t { Variant38 = 38, Variant41 = 41, Variant42 = 42, Unknown = 999 };

/// Read from the application's resources.
class MultiProjectTypeConfig {
public:
    static constexpr const char* configName = "MultiProjectTypeConfig";
    static void Describe(TypeBuilder<MultiProjectTypeConfig>& type);

    static inline Static<std::shared_ptr<MultiProjectTypeConfig>> instance;
    static MultiProjectTypeConfig* Instance();  ///< none without such a resource
    static int32_t MultiProjectType();
    static bool ItsProjectType(std::initializer_list<int32_t> types);

    int32_t projectType = Unknown;
};

}  // namespace Game
