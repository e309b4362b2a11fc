#pragma once

#include "game/Static.h"
#include "game/shell/values/Stored.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// Sells weapons and decides which ones the player carries: one for the fist and one gun.
class GunStoreWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(TypeBuilder<GunStoreWindow>&) {}

    static inline Static<Ref<GunStoreWindow>> Instance;  ///< guns are allowed only while there is one
    static inline const StoredText EquipedMeleeWeaponName{"EquipedMeleeWeaponName", "fists"};
    static inline const StoredText EquipedGunName{"EquipedGunName"};

protected:
    void Initialize() override;
};

}  // namespace Game
