/*
 * Describes the remote config service, its configuration node and the editor mode to the type
 * system, and adds a section to the tester overlay. The section reaches the service only through
 * its interface, looked up in the core, so it depends on the registrations at the end.
 */
#include "sdk/services/remote/FirebaseRemoteConfigService.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/core/TesterContract.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/services/remote/FirebaseRemoteConfigConfigNode.h"

namespace Veltrane::Firebase {

// The service is declared to need both of these services; it has no handling of its own for their
// absence.
void FirebaseRemoteConfigService::Describe(TypeBuilder<FirebaseRemoteConfigService>& type) {
    type.With(RequiredServicesAttribute::Of<IFirebaseService, Host::IBehaviourHostService>());
}

namespace Configuration {

void DescribeType(TypeBuilder<RemoteConfigEditorMode>& type) {
    type.Row("Disabled", RemoteConfigEditorMode::Disabled)
        .Row("UseAndroidConfiguration", RemoteConfigEditorMode::UseAndroidConfiguration)
        .Row("UseWebglConfiguration", RemoteConfigEditorMode::UseWebglConfiguration)
        .Row("UseIosConfiguration", RemoteConfigEditorMode::UseIosConfiguration);
}

void FirebaseRemoteConfigConfigNode::Describe(TypeBuilder<FirebaseRemoteConfigConfigNode>& type) {
    using Node = FirebaseRemoteConfigConfigNode;
    // Lists the node's six settings by member pointer. ConfigKey isn't among them, because it is a
    // constant of the class and not a setting.
    type.Field<&Node::delayFetchUntilConsent>()
        .Field<&Node::remoteConfigEditorMode>()
        .Field<&Node::appId>()
        .Field<&Node::apiKey>()
        .Field<&Node::projectId>()
        .Field<&Node::coreDiffKey>();
}

}  // namespace Configuration

/// Section of the tester overlay that fetches and shows the remote values.
class FirebaseRemoteConfigFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "FirebaseRemoteConfig"; }
    void FillContent(TesterGUI::IElementFactory& factory) override {
        using Rows = TesterGUI::ElementFactoryExtensions;
        // `tell` is copied into the button's callback, because that runs after FillContent() has
        // returned.
        Rows::AddButton(factory, "Fetch Remote Config", [tell = Rows::Teller(factory)] { Fetch(tell); });
    }

private:
    static void Fetch(const TesterGUI::IElementFactory::OnText& tell) {
        tell("FirebaseRemoteConfigFoldout :: Fetch Remote Config");
        // Looked up at each press, since the service may have been started or stopped after the
        // section was built.
        auto service = Core::GetService<IFirebaseRemoteConfigService>();
        if (!service) return tell("FirebaseRemoteConfigFoldout :: No FirebaseRemoteConfig");
        // At most one of the two callbacks runs. A fetch that is cancelled while it runs calls
        // neither, so the overlay then shows no outcome.
        service->FetchRemoteConfig(
            [tell](const RemoteValues& values) {
                std::string text = "FirebaseRemoteConfigFoldout :: Config Received :\n";
                // Adds one line for each value: the key "level" with the value "3" gives
                // "FirebaseRemoteConfigFoldout :: level=3".
                for (auto [key, value] : values)
                    text += "FirebaseRemoteConfigFoldout :: " + key + "=" + value + "\n";
                tell(text);
            },
            [tell] { tell("FirebaseRemoteConfigFoldout :: Fetch failed"); });
    }
};

void RegisterFirebaseRemoteConfigService(TypeRegistry& types) {
    types.Add<Configuration::RemoteConfigEditorMode>(
        "Veltrane.Firebase.Configuration.RemoteConfigEditorMode");
    types.Add<Configuration::FirebaseRemoteConfigConfigNode>(
        "Veltrane.Firebase.Configuration.FirebaseRemoteConfigConfigNode");
    // Registered under both interfaces: the section above asks the core for
    // IFirebaseRemoteConfigService.
    types.Add<FirebaseRemoteConfigService, CoreService, IFirebaseRemoteConfigService>(
        "Veltrane.Firebase.FirebaseRemoteConfigService");
    types.Add<FirebaseRemoteConfigFoldout, TesterGUI::ITesterGUIFoldout>(
        "Veltrane.Firebase.FirebaseRemoteConfigFoldout");
}

}  // namespace Veltrane::Firebase
