#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Requests a song while its object is active. Only the song with the highest rank plays. If several have
/// the same rank, the latest request wins. Songs fade into each other, and an interrupted song later goes on
/// where it was.
class Music : public Component {
public:
    static void Describe(TypeBuilder<Music>& type);

    static constexpr int32_t Town = 0;  ///< lowest rank: background music of the town
    /// Rank of the radio in a vehicle. It is silent while a menu is open, see GameState::IsPlayerAway.
    static constexpr int32_t Radio = 1;
    static constexpr int32_t Exciting = 2;  ///< rank of fights and races

    std::string key;  ///< the song's key in the audio service
    int32_t rank = Town;
    float rest = 0;  ///< seconds of silence after each pass of a song that doesn't loop

    /// Ends all current requests of the rank Exciting, even if their objects stay active. Later requests
    /// aren't affected.
    static void CalmDown();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Game
