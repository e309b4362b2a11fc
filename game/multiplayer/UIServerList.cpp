#include "game/multiplayer/UIServerList.h"

#include <algorithm>

#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/master/Tools.h"
#include "game/multiplayer/CustomNetAuthenticator.h"
#include "game/multiplayer/Instance.h"
#include "game/multiplayer/Island.h"
#include "game/multiplayer/MSClient.h"
#include "game/multiplayer/UIPopup.h"
#include "platform/core/TypeSource.h"
#include "platform/network/Session.h"
#include "platform/scene/World.h"
#include "sdk/controls/InputField.h"
#include "sdk/core/Core.h"
#include "sdk/localization/RichText.h"
#include "sdk/ui/IUIService.h"

namespace Game {

using MasterServer::MSClient;
using Veltrane::Localization::RichText;

namespace {

void AskForWay() {
    auto& name = *CustomNetAuthenticator::local_instanceName;
    if (!*MSClient::isAuthenticated) return Island::ShowFriends();
    auto session = World::Current().FindAny<Session>();
    if (session && session->IsOpen() && name == *CustomNetAuthenticator::hosted_instanceName) {
        if (Core::UI) Core::UI->HideWindow("Server list");  // the player has chosen his own island
        return;
    }
    MSClient::SendPacket(MasterServer::GetConnectionInfoPacket{name});
}

void Open(const char* window) {
    if (Core::UI) Core::UI->ShowWindow(window);
}

}  // namespace

void UIServerList::Describe(TypeBuilder<UIServerList>& type) {
    type.Field<&UIServerList::_content>()
        .Field<&UIServerList::_headerText>()
        .Field<&UIServerList::_refreshButton>()
        .Field<&UIServerList::_createServerButton>()
        .Field<&UIServerList::_quickJoinButton>()
        .Field<&UIServerList::_connectButton>()
        .Field<&UIServerList::_uICategory>()
        .Field<&UIServerList::_serverNameText>()
        .Field<&UIServerList::nobody>()
        .Method("Connect", &UIServerList::Connect);
}

void UIServerList::OnCreate() {
    MSClient::OnInstancesAction.Add(this, &UIServerList::ShowInstances);
    MSClient::OnConnectionInfoAction.Add(this, &UIServerList::TakeConnection);
    if (_uICategory) {
        _uICategory->onOptionSelect.Add([this](const std::string& name) {
            CustomNetAuthenticator::local_instanceName = name;
            std::string names[] = {RichText::WithoutTags(name)};
            ShowText(_serverNameText, LocalizeString::GetStringFormat(
                                          "friends/chosen_server", "<color=#aaa>Server:</color> {0}", names));
        });
    }
    auto when = [](const Ref<Button>& button, auto call) {
        if (button) button->Clicked.Add(call);
    };
    when(_refreshButton, Island::ShowFriends);
    when(_createServerButton, [] { Open("Create server"); });
    when(_quickJoinButton, [this] { JoinAny(); });
    when(_connectButton,
         [this] { CustomNetAuthenticator::local_instanceName->empty() ? JoinAny() : AskForWay(); });
    ShowInstances();  // the list may have arrived before this window was first opened
}

void UIServerList::ShowInstances() {
    auto& all = *MSClient::last_instances;
    ShowText(_headerText, "Global Server List <color=#aaa>(Debug UI)</color>" + UICategory::EmptySpace(32) +
                              "<color=#aaa>Server Count:</color> " + std::to_string(all.size()));
    SetActive(nobody, all.empty());
    if (!_uICategory) return;
    _uICategory->ClearOptions();
    for (auto& instance : all) _uICategory->AddOption(instance);
}

void UIServerList::JoinAny() {
    auto& all = *MSClient::last_instances;
    auto hasRoom = [](auto& instance) {
        return instance.numberOfPlayers < Instance::MaxNumOfPlayersPerInstance &&
               instance.uniqueName != *CustomNetAuthenticator::hosted_instanceName;
    };
    auto found = std::ranges::find_if(all, hasRoom);
    if (found == all.end()) return UIPopup::Tell("friends/no_servers");
    CustomNetAuthenticator::local_instanceName = found->uniqueName;
    AskForWay();
}

void UIServerList::TakeConnection() {
    auto address = MSClient::lastConnectionInfoPacket->Address;
    if (address.empty() || address == "full") return UIPopup::Tell("friends/no_servers");
    // If the host runs on the same machine as the master server, its address is reported as 127.0.0.1. Other
    // machines reach it at the master server's address.
    auto master = MSClient::Instance->Get();
    auto port = address.find(':');
    if (master && address.starts_with("127.") && port != address.npos)
        address = master->_address + address.substr(port);
    Connect(address);
}

/// Joins a host. The island scene is loaded again for this. In other scenes, the session joins directly.
void UIServerList::Connect(const std::string& address) {
    if (World().FindAny<Island>()) return Island::Visit(address);
    auto session = World().FindAny<Session>();
    if (!session) return;
    session->address = address;
    if (!session->Join()) UIPopup::Tell("friends/unreachable");
}

void UICreateServer::Describe(TypeBuilder<UICreateServer>& type) {
    type.Field<&UICreateServer::_serverNameIF>().Method("Create", &UICreateServer::Create);
}

void UICreateServer::Create() {
    auto name = _serverNameIF ? MasterServer::Tools::TrimMultipleSpaces(_serverNameIF->Text()) : "";
    if (!name.empty()) Island::Name(name);
}

void RegisterUIServerList(TypeRegistry& types) {
    AddComponent<UIServerList>(types, "Game.UIServerList");
    AddComponent<UICreateServer>(types, "Game.UICreateServer");
}

}  // namespace Game
