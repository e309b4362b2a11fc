/*
 * Connects a Java plug-in for in-app messages with the game. Initialize() creates a component
 * under the name that the plug-in calls, starts the plug-in and ties its data collection to the
 * user's consent. JSON from the plug-in passes through the component to the service, where Read()
 * turns it into texts, keeps them as the last message and raises a signal. The component refers to
 * the service weakly, so a call that comes after the service's end does nothing.
 */
#include "sdk/services/messages/AndroidFirebaseInAppMessagingService.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/log/Log.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/services/messages/MessageData.h"
#include "sdk/util/NativeProxyUtility.h"

namespace Veltrane::Firebase {

using Native::NativeProxyUtility;

namespace {
constexpr std::string_view ServiceName = "AndroidFirebaseInAppMessagingService";
}

void AndroidFirebaseInAppMessagingService::Initialize() {
    auto opened = Android::Current().Class(JavaClassName);
    auto name = TextOf(opened->Field(ReceiverNameField));
    // The Java class may prescribe the receiver's name; if its field gives no text, the default
    // from the header stays.
    if (!name.empty()) receiverObjectName = name;
    using Receiver = AndroidFirebaseInAppMessagingComponent;
    // The receiver has to exist before `initialize`, because the plug-in finds it by name and may
    // send messages from then on.
    NativeProxyUtility::GetOrAddNativeProxy<Receiver>(receiverObjectName)->Service = weak_from_this();
    opened->Call("initialize");
    plugin.Open(opened);
    consent.Follow([this](bool isGranted) { CollectDataAutomatically(isGranted); });
}

void AndroidFirebaseInAppMessagingService::Deinitialize() {
    // receiverObjectName still holds the name settled in Initialize(), so this removes the proxy
    // that was created there.
    NativeProxyUtility::RemoveNativeProxy<AndroidFirebaseInAppMessagingComponent>(receiverObjectName);
    plugin.Close();
}

void AndroidFirebaseInAppMessagingService::TriggerEvent(const std::string& triggerEventName) {
    Log::InfoFormat("{0} {1} '{2}'.", ServiceName, "TriggerEvent", triggerEventName);
    plugin.CallLogged("triggerEvent", {triggerEventName});
}

void AndroidFirebaseInAppMessagingService::SuppressMessages(bool value) {
    Log::InfoFormat("{0} {1} '{2}'.", ServiceName, "SuppressMessages", value);
    plugin.CallLogged("setMessagesSuppressed", {value});
}

void AndroidFirebaseInAppMessagingService::CollectDataAutomatically(bool value) {
    Log::InfoFormat("{0} {1} '{2}'.", ServiceName, "CollectDataAutomatically", value);
    plugin.CallLogged("setAutomaticDataCollectionEnabled", {value});
}

// Serves both kinds of message; the caller chooses the signal. Listeners get either the data with
// a null error, or a null pointer with the error's text.
void AndroidFirebaseInAppMessagingService::Read(const std::string& messageJson,
                                                Signal<const Data*, const NullableString&>& received) {
    constexpr std::string_view ListenerError = "Error after a message in the game: ";
    try {
        auto data = TextsOf(*Serialization::Json::GetPropertyTreeFromJson(messageJson));
        for (auto [key, value] : data) Log::InfoFormat("{0} Custom data {1} = {2}", ServiceName, key, value);
        // Stored only when the whole message was readable. For {"a":"1","b":null}, TextsOf()
        // throws at b, so lastMessageData keeps the previous message.
        lastMessageData = std::move(data);
    } catch (const std::exception& error) {
        Log::WarningFormat("Error while parsing Firebase InApp Messaging custom data. {0}", error.what());
        received.RaiseLogged(ListenerError, nullptr, NullableString(error.what()));
        return;
    }
    // Stands outside the try block, so that only reading errors are reported as such. Listeners
    // get a pointer to the member itself, whose content the next readable message replaces.
    received.RaiseLogged(ListenerError, &lastMessageData, NullableString());
}

void AndroidFirebaseInAppMessagingComponent::OnMessageReceived(const std::string& messageJson) {
    Log::InfoFormat("{0} {1}.", "AndroidFirebaseInAppMessagingComponent", "OnMessageReceived");
    Log::InfoFormat("Message JSON:\n{0}", messageJson);
    if (auto service = Service.lock()) service->OnMessageReceived(messageJson);
}

void AndroidFirebaseInAppMessagingComponent::OnMessageReceivedAfterClicked(const std::string& messageJson) {
    if (auto service = Service.lock()) service->OnMessageReceivedAfterClicked(messageJson);
}

void AndroidFirebaseInAppMessagingComponent::Describe(
    TypeBuilder<AndroidFirebaseInAppMessagingComponent>& type) {
    using Self = AndroidFirebaseInAppMessagingComponent;
    type.Method("OnMessageReceived", &Self::OnMessageReceived)
        .Method("OnMessageReceivedAfterClicked", &Self::OnMessageReceivedAfterClicked);
}

void AndroidFirebaseInAppMessagingService::Describe(TypeBuilder<AndroidFirebaseInAppMessagingService>& type) {
    type.With(RequiredServicesAttribute::Of<IFirebaseService>());
}

void RegisterFirebaseInAppMessagingService(TypeRegistry& types) {
    AddComponent<AndroidFirebaseInAppMessagingComponent>(
        types, "Veltrane.Firebase.AndroidFirebaseInAppMessagingComponent");
    types.Add<AndroidFirebaseInAppMessagingService, CoreService, IFirebaseInAppMessagingService>(
        "Veltrane.Firebase.AndroidFirebaseInAppMessagingService");
}

}  // namespace Veltrane::Firebase
