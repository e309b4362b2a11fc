#include "game/multiplayer/UIAuth.h"

#include "game/base/Show.h"
#include "game/master/Tools.h"
#include "game/multiplayer/MSClient.h"
#include "game/multiplayer/UIPopup.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"

namespace Game {

using MasterServer::AuthCode;
using MasterServer::AuthRequestType;
using MasterServer::MSClient;

namespace {

/// Shows a message for the master server's answer. Codes that aren't in the table, such as success, show
/// none.
void Tell(uint8_t code) {
    static constexpr std::pair<AuthCode, const char*> Words[] = {
        {AuthCode::OutdatedVersion, "friends/outdated"},
        {AuthCode::WrongCredentials, "friends/wrong_password"},
        {AuthCode::InUse, "friends/in_use"},
        {AuthCode::NameTaken, "friends/taken"},
        {AuthCode::BadEmail, "friends/bad_email"},
        {AuthCode::BadPassword, "friends/bad_password"},
        {AuthCode::BadUsername, "friends/bad_name"}};
    for (auto& [known, key] : Words) {
        if (static_cast<uint8_t>(known) == code) UIPopup::Tell(key);
    }
}

void Connect() {
    if (auto client = MSClient::Instance->Get()) client->Connect();
}

}  // namespace

void UIAuth::Describe(TypeBuilder<UIAuth>& type) {
    type.Field<&UIAuth::_registrationContent>()
        .Field<&UIAuth::_loginContent>()
        .Field<&UIAuth::_loadingContent>()
        .Field<&UIAuth::_lastContent>()
        .Field<&UIAuth::_rUsernameIF>()
        .Field<&UIAuth::_rEmailIF>()
        .Field<&UIAuth::_rPasswordIF>()
        .Field<&UIAuth::_rContinueButton>()
        .Field<&UIAuth::_toLTextButton>()
        .Field<&UIAuth::_lEmailIF>()
        .Field<&UIAuth::_lPasswordIF>()
        .Field<&UIAuth::_lContinueButton>()
        .Field<&UIAuth::_toRTextButton>()
        .Method("ChangeContent",
                [](UIAuth& screen, const Ref<SceneObject>& panel) { screen.ChangeContent(panel); });
}

void UIAuth::OnCreate() {
    ChangeContent(_loginContent.Get());
    MSClient::OnStateChanged.Add(this, &UIAuth::FollowState);
    MSClient::OnAuthResponse.Add(this, [](uint8_t code, const std::string&) { Tell(code); });
    MSClient::OnConnectionFailed.Add(this, [] { UIPopup::Tell("friends/no_master"); });
    auto when = [](const Ref<Button>& button, auto call) {
        if (button) button->Clicked.Add(call);
    };
    when(_lContinueButton, [this] { SignIn(); });
    when(_rContinueButton, [this] { SignUp(); });
    when(_toRTextButton, [this] { ChangeContent(_registrationContent.Get()); });
    when(_toLTextButton, [this] { ChangeContent(_loginContent.Get()); });
}

void UIAuth::ChangeContent(SceneObject* panel) {
    for (auto& each : {_registrationContent, _loginContent, _loadingContent})
        SetActive(each, each.Get() == panel);
}

void UIAuth::FollowState() {
    switch (MSClient::State()) {
        case MSClient::NetworkState::Lobby:
            return ChangeContent(nullptr);
        case MSClient::NetworkState::Pending:
            return ChangeContent(_loadingContent.Get());
        case MSClient::NetworkState::Idle:
            return ChangeContent(_lastContent ? _lastContent.Get() : _loginContent.Get());
        case MSClient::NetworkState::InGame:
            return;
    }
}

void UIAuth::SignIn() {
    if (!_lEmailIF || !_lPasswordIF) return;
    MSClient::localAuthRequestType = AuthRequestType::Authorization;
    MSClient::localEmail = ToLower(_lEmailIF->Text());
    MSClient::localPassword = _lPasswordIF->Text();
    _lastContent = _loginContent;
    Connect();
}

/// Creates an account. The password is checked here, because the server only gets its hash.
void UIAuth::SignUp() {
    if (!_rUsernameIF || !_rEmailIF || !_rPasswordIF) return;
    if (!MasterServer::Tools::IsValidPassword(_rPasswordIF->Text()))
        return Tell(static_cast<uint8_t>(AuthCode::BadPassword));
    MSClient::localAuthRequestType = AuthRequestType::AccountCreation;
    MSClient::localUsername = _rUsernameIF->Text();
    MSClient::localEmail = ToLower(_rEmailIF->Text());
    MSClient::localPassword = _rPasswordIF->Text();
    _lastContent = _registrationContent;
    Connect();
}

void RegisterUIAuth(TypeRegistry& types) { AddComponent<UIAuth>(types, "Game.UIAuth"); }

}  // namespace Game
