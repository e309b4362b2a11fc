#include "platform/core/Text.h"
#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane {
namespace {

class OldSettings : public IQfsdkConfigurationImporter {
public:
    using Values = OrderedMap<std::string, std::string>;
    Values android, ios;

    NullableString GetValueAndroid(const std::string& key) const override { return In(android, key); }
    NullableString GetValueSamsung(const std::string&) const override { return {}; }
    NullableString GetValueIos(const std::string& key) const override { return In(ios, key); }
    bool ContainsKeyAndroid(const std::string& key) const override { return In(android, key).has_value(); }
    bool ContainsKeySamsung(const std::string&) const override { return false; }
    bool ContainsKeyIos(const std::string& key) const override { return In(ios, key).has_value(); }

private:
    static NullableString In(const Values& values, const std::string& key) {
        auto found = values.Find(key);
        return found ? NullableString(*found) : std::nullopt;
    }
};

TEST(SettingsImportTest, TakesWhatTheSystemsAgreeOn) {
    struct Case {
        const char *android, *ios;
        bool isTaken, value;
    };
    TestApp app;
    LogCapture log;
    for (auto& [android, ios, isTaken, value] :
         {Case{"", "", true, true}, Case{"False", "False", true, false}, Case{"", "false", true, false},
          Case{"false", "", true, false}, Case{"false", "true", false, true}}) {
        Firebase::Configuration::FirebaseCloudMessagingConfigNode node;
        node.pushManual = true;
        OldSettings settings;
        settings.android["push_manual"] = android;
        settings.ios["push_manual"] = ios;
        EXPECT_EQ(node.ImportConfigurationFromQfsdk(settings), isTaken) << android << "|" << ios;
        EXPECT_EQ(node.pushManual, value) << android << "|" << ios;
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    OldSettings wrong;
    wrong.ios["push_manual"] = "perhaps";
    Firebase::Configuration::FirebaseCloudMessagingConfigNode node;
    EXPECT_THROW(node.ImportConfigurationFromQfsdk(wrong), FormatError);
}

TEST(SettingsImportTest, AContradictionEndsTheImport) {
    TestApp app;
    LogCapture log;
    OldSettings settings;
    settings.android = {{"Facebook_displayName", "Veltrane"}, {"Facebook_appId", "1"}};
    Facebook::Configuration::FacebookConfigNode node;
    EXPECT_TRUE(node.ImportConfigurationFromQfsdk(settings));
    EXPECT_EQ(node.displayName + node.appId, "Veltrane1");
    settings.ios = {{"Facebook_displayName", "Other"}};
    settings.android["Facebook_appId"] = "2";
    EXPECT_FALSE(node.ImportConfigurationFromQfsdk(settings));
    EXPECT_EQ(node.displayName + node.appId, "Veltrane1");
}

}  // namespace
}  // namespace Veltrane
