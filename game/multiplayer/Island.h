#pragma once

#include <string>

#include "game/base/Static.h"
#include "game/multiplayer/RunLocalHostManager.h"

namespace Game {

/// Starts the session of the island: it hosts the player's own island, or joins the island of a friend.
/// Friends can find an island when it has a name. This component must be on the same object as a
/// CustomNetworkManager. To change to another island, it loads the scene again:
///
///     own island ── Visit() ─→ a friend's island ── refused, or the host is gone ─→ own island
class Island : public RunLocalHostManager {
public:
    static void Describe(TypeBuilder<Island>& type);

    static void Name(const std::string& name);      ///< names the own island, unless the name is taken
    static void Visit(const std::string& address);  ///< joins this host, for example "127.0.0.1:7777"
    /// Opens the list of islands, or the window to sign in if the player isn't signed in.
    static void ShowFriends();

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

    /// Address of the host that the next scene joins. Empty: it hosts the player's own island.
    static inline Static<std::string> visited;
    /// Translation key of a message that the next scene shows, for example why a visit has ended.
    static inline Static<std::string> farewell;

    bool isOver = false;  ///< the scene is about to be loaded again
    /// A new name for the island, until the master server's answer shows whether it is free.
    std::string wanted;
};

}  // namespace Game
