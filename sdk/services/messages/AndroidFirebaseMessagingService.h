#pragma once

#include <memory>
#include <set>
#include <string>

#include "platform/scene/Component.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/config/QfsdkConfigurationImport.h"
#include "sdk/services/IFirebaseMessagingService.h"
#include "sdk/services/PluginClass.h"

namespace Veltrane::Firebase {

/// Push messages arrive in two ways: while the game runs, the plug-in sends them to
/// AndroidFirebaseMessagingComponent; if a notification has opened the game, FetchMessages() reads it from
/// Android's intent. Only data whose key begins with KeyPrefix is kept.
class AndroidFirebaseMessagingService : public CoreService,
                                        public IFirebaseMessagingService,
                                        public std::enable_shared_from_this<AndroidFirebaseMessagingService> {
public:
    static constexpr const char* JavaClassName =
        "com.quillfen.plugins.firebase.messaging.QFFirebaseMessagingService";
    static constexpr const char* ReceiverNameField = "receiverObjectName";
    static constexpr const char* IntentExtrasMessageID = "google.message_id";
    static constexpr const char* KeyPrefix = "quillfen.";

    // Raised when the push token has arrived or couldn't be fetched, but only while the service isn't
    // initialized yet.
    Signal<> InitializationSucceeded, InitializationFailed;

    const Data& LastMessageData() const override { return lastMessageData; }
    void ClearMessages() override;
    NullableString PushToken() const override { return pushToken; }
    void FetchMessages() override;
    void ManualRegisterNotification() override;

    // Called with data from the plug-in
    void OnMessageReceived(const std::string& messageJson);
    void OnTokenFetchSucceeded(const std::string& token);
    void OnTokenFetchFailed();

    static void Describe(TypeBuilder<AndroidFirebaseMessagingService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    void ProcessIntentExtras();

    PluginClass plugin;
    std::string receiverObjectName;
    Data lastMessageData;
    NullableString pushToken;
};

/// Receives the plug-in's calls. It is a component because the plug-in can only call methods of a scene
/// object, which it finds by name.
class AndroidFirebaseMessagingComponent : public Component {
public:
    void OnMessageReceived(const std::string& messageJson);
    void OnTokenFetchSucceeded(const std::string& token);
    void OnTokenFetchFailed(const std::string& message);

    static void Describe(TypeBuilder<AndroidFirebaseMessagingComponent>& type);

    std::weak_ptr<AndroidFirebaseMessagingService> Service;
};

namespace Configuration {

/// Settings that the plug-in reads.
class FirebaseCloudMessagingConfigNode : public ConfigNode, public IQfsdkConfigurationImportingConfigNode {
public:
    static constexpr std::string_view ConfigKey = "firebase";
    std::string_view Key() const override { return ConfigKey; }

    bool ImportConfigurationFromQfsdk(const IQfsdkConfigurationImporter& importer) override {
        return ImportSetting(importer, "FirebaseCloudMessagingConfigNode", "push_manual", pushManual);
    }

    bool pushManual = false;
    bool developmentForApsEnvironment = false;
    bool requestPermissionOnStart = true;

    static void Describe(TypeBuilder<FirebaseCloudMessagingConfigNode>& type);
};

}  // namespace Configuration

}  // namespace Veltrane::Firebase
