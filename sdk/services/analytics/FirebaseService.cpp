/*
 * Prepares user properties for the analytics plug-in and registers the service together with its
 * tester section. A property value is shortened here if needed and then goes to the connection
 * that the service holds. The tester button takes the other way in: it looks the service up by its
 * interface and sends an event through it.
 */
#include "sdk/services/analytics/FirebaseService.h"

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/core/TesterContract.h"
#include "sdk/log/Log.h"

namespace Veltrane::Firebase {
namespace {

/// Cuts off a value that is too long, but never within a surrogate pair.
std::string TruncateIfNecessary(const std::string& name, const std::string& value) {
    // The limit counts UTF-16 units, so the UTF-8 text is converted before it is measured.
    constexpr auto Most = FirebaseService::UserPropertyValueMaxLength;
    auto units = ToUtf16(value);
    if (units.size() <= Most) return value;
    auto isHigh = [](char16_t unit) { return unit >= 0xD800 && unit < 0xDC00; };
    // If the last unit to keep is the first half of a pair, it is dropped too. With 40 units and
    // such a half at index 35, 35 units remain; otherwise 36.
    auto cut = ToUtf8(std::u16string_view(units).substr(0, isHigh(units[Most - 1]) ? Most - 1 : Most));
    Log::InfoFormat(
        "Length of the value for '{0}' User Property exceeded {1} characters and will be truncated before "
        "sending to Firebase. Original value: '{2}', Truncated value: '{3}'.",
        name, Most, value, cut);
    return cut;
}

}  // namespace

void FirebaseService::SetUserPropertyString(const std::string& name, const NullableString& propertyString) {
    if (propertyString)
        return firebase->SetUserPropertyString(name, TruncateIfNecessary(name, *propertyString));
    // Null is passed on as null and not as an empty text, so the two stay distinct for the
    // plug-in.
    Log::WarningFormat("User-property '{0}' received a null value – passing null (clears property).", name);
    firebase->SetUserPropertyString(name, std::nullopt);
}

void FirebaseService::Describe(TypeBuilder<FirebaseService>& type) {
    type.With(RequiredServicesAttribute::Of<Privacy::IConsentService>());
}

/// Section of the tester overlay that sends a test event.
class FirebaseSDKFoldout : public TesterGUI::ITesterGUIFoldout {
public:
    std::string Name() const override { return "FirebaseSDK"; }
    void FillContent(TesterGUI::IElementFactory& factory) override {
        using Rows = TesterGUI::ElementFactoryExtensions;
        Rows::AddButton(factory, "Test Event", [tell = Rows::Teller(factory)] {
            tell("FirebaseSDKFoldout :: Test Event");
            // Looked up at each press, because the service may be missing when the button is used.
            auto service = Core::GetService<IFirebaseService>();
            if (service) service->LogEvent("testEvent", {{"keyA", 1.0f}, {"keyB", "val2"}, {"keyC", 15}});
        });
    }
};

void RegisterFirebaseService(TypeRegistry& types) {
    types.Add<FirebaseService, CoreService, IFirebaseService>("Veltrane.Firebase.FirebaseService");
    types.Add<FirebaseSDKFoldout, TesterGUI::ITesterGUIFoldout>("Veltrane.Firebase.FirebaseSDKFoldout");
}

}  // namespace Veltrane::Firebase
