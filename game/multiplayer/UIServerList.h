#pragma once

#include "game/multiplayer/UICategory.h"

namespace Veltrane::UI {
class InputField;
}

namespace Game {

/// The list of islands that the player can visit.
class UIServerList : public Component {
public:
    static void Describe(TypeBuilder<UIServerList>& type);

    Ref<SceneObject> _content;
    Ref<TextBox> _headerText;
    Ref<Button> _refreshButton, _createServerButton, _quickJoinButton, _connectButton;
    Ref<UICategory> _uICategory;
    Ref<TextBox> _serverNameText;
    Ref<SceneObject> nobody;  ///< shown while there is no island

    void Connect(const std::string& address);
    void OnCreate() override;

private:
    void ShowInstances();
    void TakeConnection();
    void JoinAny();
};

/// Asks the player to name his own island, so that friends can find it.
class UICreateServer : public Component {
public:
    static void Describe(TypeBuilder<UICreateServer>& type);

    Ref<Veltrane::UI::InputField> _serverNameIF;

    void Create();
};

}  // namespace Game
