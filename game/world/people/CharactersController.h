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

/// The characters that the player can choose, with their prices and bonuses. Each character has its own
/// player object in the scene, of which only the chosen one is active.
class CharactersController : public Component {
public:
    struct CharactersParameters {
        static void Describe(TypeBuilder<CharactersParameters>& type);
        int32_t id = 0;  ///< index in charactersParameters
        std::string name;
        int32_t price = 0;  ///< not used: see priceItem
        float powerBonus = 1, healthBonus = 1, earningsBonus = 1, speedBonus = 1;
        PriceItem priceItem;
        Ref<Player> playerInstance;
        Ref<SceneObject> faceImage;

        bool IsUnlocked() const;  ///< also unlocks a free character, and stores that
        void SetUnlocked(bool value) const;
        bool IsUsed() const { return ChoosedCharacter == id; }
    };
    static void Describe(TypeBuilder<CharactersController>& type);

    static inline Static<WeakRef<CharactersController>> Ins;
    static inline const StoredInt ChoosedCharacter{"ChoosedCharacter"};
    static inline StaticEvent<int32_t> OnCharacterSelected;

    // One element for each character
    std::vector<Ref<Player>> players;
    std::vector<Ref<SceneObject>> facesImages;
    std::vector<CharactersParameters> charactersParameters;

    void UnlockCharacter(int32_t index);
    void SelectCharacter(int32_t index);
    const CharactersParameters* GetCharacterParameters(int32_t index) const;  ///< null when out of range
    const CharactersParameters* GetCharacterParameters(std::string_view name) const;
    void SetPlayerPosAndRot(const Vector3& position);  ///< moves all characters; their rotation stays

    void OnCreate() override { Ins = this; }
    void OnStart() override;

private:
    static Routine ApplyChoice(CharactersController& controller);
};

}  // namespace Game
