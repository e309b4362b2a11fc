#include "game/multiplayer/spare/ChatSystem.h"

#include "game/multiplayer/TPCameraController.h"
#include "platform/animation/Animator.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"

void TolvarinStudio::Settings::TemplateSettings::Describe(platform::TypeBuilder<TemplateSettings>& type) {
    type.Field<&TemplateSettings::useMobileInput>();
}

namespace Game {

using TolvarinStudio::NetworkUtils::SONAlloc;
using TolvarinStudio::Settings::TemplateSettings;

void ChatSystem::Describe(TypeBuilder<ChatSystem>& type) {
    type.Field<&ChatSystem::chatMessage>()
        .Field<&ChatSystem::chatHistory>()
        .Field<&ChatSystem::scrollbar>()
        .Method("OnSend", &ChatSystem::OnSend)
        .Method("AppendMessage", &ChatSystem::AppendMessage);
}

void ChatSystem::OnFrame() {
    if (!templateSettings) templateSettings = SONAlloc::Load<TemplateSettings>("TemplateSettings");
    if (!templateSettings) templateSettings = std::make_shared<TemplateSettings>();
    auto& input = Input::Current();
    auto isWriting = chatMessage && chatMessage->IsFocused();  // then T is a letter of the message
    if (input.WentDown(Key::T) && !isWriting) Toggle();
    if (input.WentDown(Key::Enter) && !isChatOpen && chatMessage && !chatMessage->Text().empty()) OnSend();
}

void ChatSystem::Toggle() {
    isChatOpen = !isChatOpen;
    if (auto animator = Find<Animator>()) animator->Play(isChatOpen ? "ChatIn" : "ChatOut");
    if (!templateSettings->useMobileInput) TPCameraController::LockCursor(false);
    if (!chatMessage) return;
    if (isChatOpen) {
        chatMessage->ActivateInputField();
    } else {
        chatMessage->DeactivateInputField();
    }
}

void ChatSystem::OnSend() {
    if (chatMessage && !Trim(chatMessage->Text()).empty()) chatMessage->SetText("");
}

void ChatSystem::AppendMessage(const std::string& message) {
    if (!chatHistory) return;
    chatHistory->SetText(chatHistory->Text() + message + "\n");
    StartRoutine(ShowNewest(*this));
}

/// Scrolls to the newest message. The text gets its new height only after two frames.
Routine ChatSystem::ShowNewest(ChatSystem& chat) {
    co_yield NextFrame();
    co_yield NextFrame();
    if (chat.scrollbar) chat.scrollbar->SetPosition({0, 1});
}

void RegisterChatSystem(TypeRegistry& types) {
    types.Add<TolvarinStudio::Settings::TemplateSettings>("TolvarinStudio.Settings.TemplateSettings");
    AddComponent<ChatSystem>(types, "Game.ChatSystem");
}

}  // namespace Game
