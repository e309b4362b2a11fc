#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "game/money/PriceItem.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class Player;

/// Whom one can play, and what is special about each. Each character is a player object of its own; the
/// chosen one is active.
class CharactersController : public Component {
public:
    struct CharactersParameters {
        static void Describe(TypeBuilder<CharactersParameters>& type);
        int32_t id = 0;  ///< its place in the table
        std::string name;
        int32_t price = 0;  ///< not this one: see priceItem
        float powerBonus = 1, healthBonus = 1, earningsBonus = 1, speedBonus = 1;
        PriceItem priceItem;
        Ref<Player> playerInstance;
        Ref<SceneObject> faceImage;

        bool IsUnlocked() const;  ///< a free one is stored as unlocked, too
        void SetUnlocked(bool value) const;
        bool IsUsed() const { return ChoosedCharacter == id; }
    };
    static void Describe(TypeBuilder<CharactersController>& type);

    static inline Static<WeakRef<CharactersController>> Ins;
    static inline const StoredInt ChoosedCharacter{"ChoosedCharacter"};
    static inline StaticEvent<int32_t> OnCharacterSelected;

    // By character
    std::vector<Ref<Player>> players;
    std::vector<Ref<SceneObject>> facesImages;
    std::vector<CharactersParameters> charactersParameters;

    void UnlockCharacter(int32_t index);
    void SelectCharacter(int32_t index);
    const CharactersParameters* GetCharacterParameters(int32_t index) const;  ///< none when out of range
    const CharactersParameters* GetCharacterParameters(std::string_view name) const;
    void SetPlayerPosAndRot(const Vector3& position);  ///< the rotation stays

    void OnCreate() override { Ins = this; }
    void OnStart() override;

private:
    static Routine ApplyChoice(CharactersController& controller);
};

}  // namespace Game
