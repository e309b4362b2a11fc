#pragma once

#include <string>
#include <vector>

#include "game/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Whom one can play, and what is special about each.
class CharactersController : public Component {
public:
    struct CharactersParameters {
        static void Describe(TypeBuilder<CharactersParameters>& type);
        int32_t id = 0;
        std::string name;
        float powerBonus = 1, healthBonus = 1, earningsBonus = 1, speedBonus = 1;
    };
    static void Describe(TypeBuilder<CharactersController>& type);

    static inline Static<Ref<CharactersController>> Ins;

    std::vector<CharactersParameters> charactersParameters;

    const CharactersParameters* GetCharacterParameters(int32_t index) const;  ///< none when out of range

    void OnCreate() override { Ins = Ref<CharactersController>(this); }
};

}  // namespace Game
