#pragma once

#include <memory>
#include <string>

#include "platform/scene/Component.h"
#include "sdk/services/IFirebaseInAppMessagingService.h"
#include "sdk/services/PluginClass.h"
#include "sdk/services/consent/VendorConsent.h"

namespace Veltrane::Firebase {

/// Uses an Android plug-in, which shows the messages and sends their custom data to
/// AndroidFirebaseInAppMessagingComponent.
class AndroidFirebaseInAppMessagingService
    : public CoreService,
      public IFirebaseInAppMessagingService,
      public std::enable_shared_from_this<AndroidFirebaseInAppMessagingService> {
public:
    static constexpr const char* JavaClassName =
        "com.quillfen.sdk.firebaseinappmessaging.NativeFirebaseInAppMessaging";
    static constexpr const char* ReceiverNameField = "receiverObjectName";

    const Data& LastMessageData() const { return lastMessageData; }
    void TriggerEvent(const std::string& triggerEventName) override;
    void SuppressMessages(bool value) override;
    void CollectDataAutomatically(bool value) override;

    // Called with data from the plug-in
    void OnMessageReceived(const std::string& messageJson) { Read(messageJson, MessageReceived); }
    void OnMessageReceivedAfterClicked(const std::string& messageJson) {
        Read(messageJson, MessageAfterClickReceived);
    }

    static void Describe(TypeBuilder<AndroidFirebaseInAppMessagingService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    void Read(const std::string& messageJson, Signal<const Data*, const NullableString&>& received);

    PluginClass plugin;
    std::string receiverObjectName = "FirebaseInAppMessaging";
    Data lastMessageData;
    Privacy::CollectionConsent consent;
};

/// Receives the plug-in's calls. It is a component because the plug-in can only call methods of a scene
/// object, which it finds by name.
class AndroidFirebaseInAppMessagingComponent : public Component {
public:
    void OnMessageReceived(const std::string& messageJson);
    void OnMessageReceivedAfterClicked(const std::string& messageJson);

    static void Describe(TypeBuilder<AndroidFirebaseInAppMessagingComponent>& type);

    std::weak_ptr<AndroidFirebaseInAppMessagingService> Service;
};

}  // namespace Veltrane::Firebase
