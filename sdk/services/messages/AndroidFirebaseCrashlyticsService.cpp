/*
 * Opens the Java class for crash reports and lets the user's decision on analytics switch their
 * collection on or off. The service declares that it needs IFirebaseService. A separate section of
 * the tester overlay offers a button that crashes the application, and the register function makes
 * both types known under fixed names.
 */
#include "sdk/services/messages/AndroidFirebaseCrashlyticsService.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/core/TesterContract.h"
#include "sdk/log/Log.h"
#include "sdk/services/IFirebaseService.h"

namespace Veltrane::Firebase {

void AndroidFirebaseCrashlyticsService::Initialize() {
    plugin.Open(Android::Current().Class(FirebaseCrashlyticsJavaClass));
    // Follow() can call this lambda before it returns, so the plug-in has to be open by now.
    consent.Follow([this](bool isGranted) { SetCrashlyticsCollectionEnabled(isGranted); });
}

void AndroidFirebaseCrashlyticsService::LogException(const std::exception& ex) {
    // Only leaves a line in the log; the overload that takes a text is the one that reaches the
    // plug-in.
    Log::InfoFormat("{0} {1} Exception '{2}' not sent. Method obsolete", "AndroidFirebaseCrashlyticsService",
                    "LogException", ex.what());
}

void AndroidFirebaseCrashlyticsService::Describe(TypeBuilder<AndroidFirebaseCrashlyticsService>& type) {
    type.With(RequiredServicesAttribute::Of<IFirebaseService>());
}

/// Section of the tester overlay that causes a crash, to test the crash reports.
class FirebaseCrashlyticsFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "FirebaseCrashlytics"; }
    void FillContent(TesterGUI::IElementFactory& factory) override {
        using Rows = TesterGUI::ElementFactoryExtensions;
        Rows::AddButton(factory, "Crash", [tell = Rows::Teller(factory)] {
            tell("FirebaseCrashlyticsFoldout :: CrashTest");
            Android::Current().Crash();
        });
    }
};

void RegisterFirebaseCrashlyticsService(TypeRegistry& types) {
    types.Add<AndroidFirebaseCrashlyticsService, CoreService, IFirebaseCrashlyticsService>(
        "Veltrane.Firebase.AndroidFirebaseCrashlyticsService");
    types.Add<FirebaseCrashlyticsFoldout, TesterGUI::ITesterGUIFoldout>(
        "Veltrane.Firebase.FirebaseCrashlyticsFoldout");
}

}  // namespace Veltrane::Firebase
