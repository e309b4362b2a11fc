#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "game/multiplayer/spare/SONAlloc.h"
#include "platform/canvas/ScrollArea.h"
#include "platform/canvas/TextBox.h"
#include "sdk/controls/InputField.h"

namespace TolvarinStudio::Settings {

struct TemplateSettings : NetworkUtils::SONAlloc {
    static void Describe(platform::TypeBuilder<TemplateSettings>& type);
    bool useMobileInput = false;
};

}  // namespace TolvarinStudio::Settings

namespace Game {

/// A window for messages to the other players, opened and closed with the key T. It doesn't send them yet.
class ChatSystem : public Component {
public:
    static void Describe(TypeBuilder<ChatSystem>& type);

    Ref<Veltrane::UI::InputField> chatMessage;
    Ref<TextBox> chatHistory;
    Ref<ScrollArea> scrollbar;
    bool isChatOpen = false;
    /// Read from the settings file "TemplateSettings". Without the file, these are the default values.
    std::shared_ptr<TolvarinStudio::Settings::TemplateSettings> templateSettings;

    void OnSend();
    void OnPlayerMessage(const std::string& /*player*/, const std::string& /*message*/) {}
    void AppendMessage(const std::string& message);
    void OnFrame() override;

private:
    void Toggle();
    static Routine ShowNewest(ChatSystem& chat);
};

}  // namespace Game
