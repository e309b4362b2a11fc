#pragma once

#include <initializer_list>
#include <memory>
#include <string>

#include "game/base/Static.h"
#include "platform/core/TypeOf.h"

namespace Game {

/// The variants of the game. They mostly differ in their scenes, and only a few of them in the code.
enum MultiProjectTypeEnum : int32_t {
    // clang-format off
    Variant00, Variant01, Variant02, Variant03, Variant04, Variant05, Variant06, Variant07, Variant08, Variant09,
    Variant10, Variant11, Variant12, Variant13, Variant14, Variant15, Variant16, Variant17, Variant18, Variant19,
    Variant20, Variant21, Variant22, Variant23, Variant24, Variant25, Variant26, Variant27, Variant28, Variant29,
    Variant30, Variant31, Variant32, Variant33, Variant34, Variant35, Variant36, Variant37, Variant38, Variant39,
    Variant40, Variant41, Variant42,
    // clang-format on
    Unknown = 999,
};
void DescribeType(TypeBuilder<MultiProjectTypeEnum>& type);

/// Tells which variant of the game this build is. Read from the application's resources.
class MultiProjectTypeConfig {
public:
    static constexpr const char* configName = "MultiProjectTypeConfig";
    static constexpr bool ItsChineseBuild = false;
    static void Describe(TypeBuilder<MultiProjectTypeConfig>& type);

    static MultiProjectTypeConfig* Instance();  ///< null if the resource is missing
    static MultiProjectTypeEnum MultiProjectType();
    static bool ItsProjectType(std::initializer_list<MultiProjectTypeEnum> types);

    MultiProjectTypeEnum projectType = Unknown;

    void UpdateProjectType(int32_t /*projectType*/) {}  ///< does nothing: the variant of a build is fixed
    std::string ProjectName() const;                    ///< for logs: "<b>Variant07</b>"

private:
    static inline Static<std::shared_ptr<MultiProjectTypeConfig>> instance;
};

}  // namespace Game
