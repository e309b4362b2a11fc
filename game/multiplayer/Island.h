#pragma once

#include <string>

#include "game/base/Static.h"
#include "game/multiplayer/RunLocalHostManager.h"

namespace Game {

/// The session of the island: one's own, which friends find once it has a name, or that of a friend. It
/// stands beside a CustomNetworkManager. The scene begins anew with each change:
///
///     own island ── Visit() ─→ a friend's, as a guest ── refused, or the host is gone ─→ own island
class Island : public RunLocalHostManager {
public:
    static void Describe(TypeBuilder<Island>& type);

    static void Name(const std::string& name);      ///< unless another one is called so
    static void Visit(const std::string& address);  ///< "127.0.0.1:7777"
    static void ShowFriends();                      ///< to sign in, then the islands that there are

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Begin();
    void FollowState();
    void Claim(std::string name);
    void TakeName();
    void Report(const Client* leaving = nullptr) const;
    void GoHome(LinkEnd reason);
    void BeginAnew();
    static Routine OpenWindows(std::string told);

    static inline Static<std::string> visited;  ///< host of the scene that is about to be loaded; empty: this
    static inline Static<std::string> farewell;  ///< why a visit is over, for the next scene to tell

    bool isOver = false;  ///< the next scene is on its way
    std::string wanted;   ///< its name, until the master server has told those of others
};

}  // namespace Game
