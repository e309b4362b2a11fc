/*
 * Brings push messages and the push token to the game. Initialize() creates the receiver
 * component, opens the plug-in, asks for the token and then looks for a notification in the
 * current activity's intent. Messages from the plug-in and from the intent both end in
 * lastMessageData and MessageReceived, but only those from the intent are checked against the ids
 * already handled. Answers about the token also pass through the component, which refers to the
 * service weakly and drops calls after its end.
 */
#include "sdk/services/messages/AndroidFirebaseMessagingService.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Lasting.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/log/Log.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/services/messages/MessageData.h"
#include "sdk/util/NativeProxyUtility.h"

namespace Veltrane::Firebase {

using Native::NativeProxyUtility;

namespace {

constexpr std::string_view ServiceName = "AndroidFirebaseMessagingService";
constexpr std::string_view ComponentName = "AndroidFirebaseMessagingComponent";
constexpr std::string_view ListenerError = "Error after a push message: ";

/// Ids of notifications for which MessageReceived was raised, so that it isn't raised again: Android's intent
/// keeps the notification that opened the game, and each call of FetchMessages() finds it.
Lasting<std::set<std::string>> processedNotifications;

/// Returns the keys of an Android bundle. They are a Java set, which can only be read with its iterator.
std::vector<JavaValue> KeysOf(JavaObject& bundle) {
    std::vector<JavaValue> keys;
    // The loop must keep using this one iterator: a new one would start at the first key again,
    // and `hasNext` would stay true for any bundle that isn't empty.
    auto iterator = bundle.Get<JavaRef>("keySet")->Get<JavaRef>("iterator");
    while (iterator->Get<bool>("hasNext")) keys.push_back(iterator->Call("next"));
    return keys;
}

}  // namespace

void AndroidFirebaseMessagingService::Initialize() {
    auto opened = Android::Current().Class(JavaClassName);
    receiverObjectName = TextOf(opened->Field(ReceiverNameField));
    // Created before `fetchToken` is called, because the plug-in sends its answer to the object
    // with this name.
    NativeProxyUtility::GetOrAddNativeProxy<AndroidFirebaseMessagingComponent>(receiverObjectName)->Service =
        weak_from_this();
    plugin.Open(opened);
    plugin.CallLogged("fetchToken");
    // Has to follow Open(), since FetchMessages() does nothing while the plug-in is closed.
    FetchMessages();
}

void AndroidFirebaseMessagingService::Deinitialize() {
    NativeProxyUtility::RemoveNativeProxy<AndroidFirebaseMessagingComponent>(receiverObjectName);
    plugin.Close();
}

void AndroidFirebaseMessagingService::ClearMessages() {
    Log::InfoFormat("{0}::ClearNotifications", ServiceName);
    plugin.CallLogged("clearNotifications");
}

void AndroidFirebaseMessagingService::ManualRegisterNotification() {
    Log::InfoFormat("{0}::ManualRegisterNotification", ServiceName);
    plugin.CallLogged("manualRegisterNotification");
}

/// Errors are only logged, because any application can open the game with intent extras that can't be read.
void AndroidFirebaseMessagingService::FetchMessages() {
    if (plugin.IsOpen()) RunLogged([this] { ProcessIntentExtras(); }, "Unreadable intent extras: ");
}

void AndroidFirebaseMessagingService::OnMessageReceived(const std::string& messageJson) {
    try {
        auto message = Serialization::Json::GetPropertyTreeFromJson(messageJson);
        // Cleared only after parsing. If parsing throws, the previous message stays; if the
        // message has no `data`, lastMessageData is left empty. In both cases the listeners get a
        // null pointer.
        lastMessageData.clear();
        auto data = message->PropertyTrees().Find("data");
        if (!data) throw std::runtime_error("The message has no data.");
        // TextsOf() finishes before the first step of the loop, so a null member throws before
        // anything is stored.
        for (auto [key, value] : TextsOf(**data)) {
            Log::InfoFormat("Notification data {0} = {1}", key, value);
            // The prefix stays part of the key. From {"quillfen.id":"7","from":"x"} both members
            // are logged, but only "quillfen.id" = "7" is kept.
            if (key.starts_with(KeyPrefix)) lastMessageData[key] = value;
        }
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0} Error while loading json\n{1}", ServiceName, error.what());
        MessageReceived.RaiseLogged(ListenerError, nullptr);
        return;
    }
    MessageReceived.RaiseLogged(ListenerError, &lastMessageData);
}

void AndroidFirebaseMessagingService::ProcessIntentExtras() {
    Log::InfoFormat("{0}::ProcessIntentExtras", ServiceName);
    // Cleared first, so that LastMessageData() is empty after a call that finds no extras or no
    // message id, even if an earlier message had filled it.
    lastMessageData.clear();
    auto answer = Android::Current().CurrentActivity()->Call("getIntentExtras");
    auto found = std::get_if<JavaRef>(&answer);
    // The answer may hold something other than a reference, or a reference that is null; both
    // count as no extras.
    if (!found || !*found) return Log::Info("Intent extras null");
    auto& extras = **found;
    auto keys = KeysOf(extras);
    Log::InfoFormat("Intent extras size: {0}", keys.size());

    // Collected apart from lastMessageData, because only after the last key is it certain whether
    // the extras belong to a message: the set may yield the message id at any position.
    Data data;
    std::optional<std::string> messageId;
    for (auto& item : keys) {
        auto key = TextOf(item);
        auto value = TextOf(extras.Call("get", {key}));
        if (key == IntentExtrasMessageID) messageId = value;
        if (key.starts_with(KeyPrefix)) data[key] = value;
        Log::InfoFormat("Intent extras {0} = {1}", key, value);
    }
    if (!messageId) return;
    Log::Info("Intent extras contain message, storing data");
    lastMessageData = std::move(data);
    // insert() tells whether the id is new. With id "m1", the first call raises the signal; the
    // second finds "m1" in the set, so it fills lastMessageData again but returns here. The id is
    // recorded before the listeners run, so an error in one of them doesn't cause a repetition.
    if (!processedNotifications->insert(*messageId).second) return;
    Log::Info("Intent extras contain new message, sending event");
    MessageReceived.RaiseLogged(ListenerError, &lastMessageData);
}

void AndroidFirebaseMessagingService::OnTokenFetchSucceeded(const std::string& token) {
    if (!IsInitialized()) InitializationSucceeded.RaiseLogged(ListenerError);
    pushToken = token;
    // Raised last, so that listeners already find the new token in PushToken(). A token that
    // arrives after the initialization raises only this signal.
    TokenReceived.RaiseLogged(ListenerError, token);
}

void AndroidFirebaseMessagingService::OnTokenFetchFailed() {
    // A failure after the initialization raises nothing, and a token received earlier stays in
    // pushToken.
    if (!IsInitialized()) InitializationFailed.RaiseLogged(ListenerError);
}

// AndroidFirebaseMessagingComponent

void AndroidFirebaseMessagingComponent::OnMessageReceived(const std::string& messageJson) {
    Log::InfoFormat("{0} {1}.", ComponentName, "OnMessageReceived");
    // Logged before the service is looked up, so that the log shows the message even if nobody can
    // take it any more.
    Log::InfoFormat("Message JSON:\n{0}", messageJson);
    if (auto service = Service.lock()) service->OnMessageReceived(messageJson);
}

void AndroidFirebaseMessagingComponent::OnTokenFetchSucceeded(const std::string& token) {
    // The token isn't logged, because it allows anybody to send messages to this device.
    Log::InfoFormat("{0} {1}.", ComponentName, "OnTokenFetchSucceeded");
    if (auto service = Service.lock()) service->OnTokenFetchSucceeded(token);
}

void AndroidFirebaseMessagingComponent::OnTokenFetchFailed(const std::string& message) {
    Log::InfoFormat("{0} {1} '{2}'.", ComponentName, "OnTokenFetchFailed", message);
    if (auto service = Service.lock()) service->OnTokenFetchFailed();
}

// Registration of the types

void AndroidFirebaseMessagingComponent::Describe(TypeBuilder<AndroidFirebaseMessagingComponent>& type) {
    using Self = AndroidFirebaseMessagingComponent;
    type.Method("OnMessageReceived", &Self::OnMessageReceived)
        .Method("OnTokenFetchSucceeded", &Self::OnTokenFetchSucceeded)
        .Method("OnTokenFetchFailed", &Self::OnTokenFetchFailed);
}

void AndroidFirebaseMessagingService::Describe(TypeBuilder<AndroidFirebaseMessagingService>& type) {
    type.With(RequiredServicesAttribute::Of<IFirebaseService>());
}

void Configuration::FirebaseCloudMessagingConfigNode::Describe(
    TypeBuilder<FirebaseCloudMessagingConfigNode>& type) {
    using Node = FirebaseCloudMessagingConfigNode;
    // The type's description holds just the fields listed here, so a new setting needs an entry
    // here besides its member in the class.
    type.Field<&Node::pushManual>()
        .Field<&Node::developmentForApsEnvironment>()
        .Field<&Node::requestPermissionOnStart>();
}

void RegisterFirebaseMessagingService(TypeRegistry& types) {
    types.Add<Configuration::FirebaseCloudMessagingConfigNode>(
        "Veltrane.Firebase.Configuration.FirebaseCloudMessagingConfigNode");
    AddComponent<AndroidFirebaseMessagingComponent>(types,
                                                    "Veltrane.Firebase.AndroidFirebaseMessagingComponent");
    types.Add<AndroidFirebaseMessagingService, CoreService, IFirebaseMessagingService>(
        "Veltrane.Firebase.AndroidFirebaseMessagingService");
}

}  // namespace Veltrane::Firebase
