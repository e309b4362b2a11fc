// Saves values of many types, or reads them after a restart and prints what isn't as it was:
//
//     stored_values write|read FOLDER FORM typed|values
//
// RestartTest runs it. Only a new process shows whether stored types are found before the program has used
// them.

#include <iostream>

#include "platform/app/App.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "sdk/core/Core.h"
#include "sdk/data/IDataService.h"
#include "sdk/data/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::Data {
namespace {

using Veltrane::Serialization::Json;

enum class Season : int32_t { Spring = 1, Autumn = 300 };
void DescribeType(TypeBuilder<Season>& type) {
    type.Row("Spring", Season::Spring).Row("Autumn", Season::Autumn);
}

struct Fruit {
    virtual ~Fruit() = default;
    std::string name = "apple";
    std::optional<float> weight;
    std::vector<Season> seasons;
    bool operator==(const Fruit&) const = default;
    static void Describe(TypeBuilder<Fruit>& type) {
        type.Field<&Fruit::name>().Field<&Fruit::weight>().Field<&Fruit::seasons>().With(
            Veltrane::Serialization::EncodeInstanceTypeToJson());
    }
};
struct Berry : Fruit {
    int32_t seeds = 5;
    static void Describe(TypeBuilder<Berry>& type) { type.Field<&Berry::seeds>(); }
};

/// The SDK as one run of the program has it.
class ProgramRun {
public:
    ProgramRun(const std::filesystem::path& folder, std::string_view form, bool areTyped)
        : app(SetupIn(folder)), areTyped(areTyped), isJson(form != "Binary" && form != "DictionaryBinary") {
        Utility::ThreadUtility::SetMainThreadId();
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        RegisterDataTypes(types);
        types.InAssembly("Game");
        types.Add<Season>("Game.Season");
        types.Add<Fruit>("Game.Fruit");
        types.Add<Berry, Fruit>("Game.Berry");
        RegisterProperty<platform::Value>();
        if (areTyped) {
            ForEachValue([]<class T>(auto, const T&) {
                if constexpr (CanBeTyped<T>) RegisterProperty<T>();
            });
        }

        Configuration::DataConfigNode node;
        auto& history = node.dataContainers[0]->dataContainerDefinitionHistory;
        if (form == "JsonThenBinary") history.insert(history.begin(), history.front());
        if (form.starts_with("Dictionary"))
            history.front().formatterTypeName = "Veltrane.Data.DictionaryContainerFormatter";
        if (isJson) history.front().dataSerializerTypeName = "Veltrane.Data.Serialization.JsonDataSerializer";
        Resources::Current().Provide("Core/config", "{\"data\":" + Json::SerializeToString(node) + "}");
        Core::Initialize();
    }
    ~ProgramRun() {
        for (auto& error : log.Texts(LogLevel::Error)) std::cout << error << '\n';
        Core::Reset();
    }

    void Write() {
        Core::Data->GetProperty<int32_t>("neighbour")->SetValue(7);
        ForEachValue([this]<class T>(const char* name, const T& value) {
            if (!areTyped) {
                Core::Data->GetProperty<platform::Value>(name)->SetValue(value);
            } else if constexpr (CanBeTyped<T>) {
                Core::Data->GetProperty<T>(name)->SetValue(value);
            }
        });
        Core::Data->SaveAllImmediately([](bool succeeded) {
            if (!succeeded) std::cout << "The save has failed.\n";
        });
    }

    void Read() {
        if (!Core::Data->IsDataFormatCorrect("Local")) std::cout << "The container can't be read.\n";
        if (Core::Data->GetProperty<int32_t>("neighbour")->Value() != 7) std::cout << "neighbour is lost.\n";
        ForEachValue([this]<class T>(const char* name, const T& value) {
            if (areTyped && !CanBeTyped<T>) return;
            try {
                auto expected = Json::SerializeToString(value), found = ReadText<T>(name);
                if (found != expected && (!isJson || areTyped || Unquoted(found) != Unquoted(expected)))
                    std::cout << name << " is " << found << " instead of " << expected << '\n';
            } catch (const std::exception& error) {
                std::cout << name << ": " << error.what() << '\n';
            }
        });
    }

private:
    /// Saved texts are a NullableString.
    template <class T>
    static constexpr bool CanBeTyped = !std::is_same_v<T, std::string>;

    template <class T>
    static void RegisterProperty() {
        TypeRegistry::Instance().AddGeneric<SmartProperty<T>, ISmartProperty>("Veltrane.SmartProperty",
                                                                              {&TypeOf<T>()});
    }

    /// The value as JSON, which contains every part of it.
    template <class T>
    std::string ReadText(const char* name) const {
        if constexpr (CanBeTyped<T>) {
            if (areTyped) return Json::SerializeToString(Core::Data->GetProperty<T>(name)->Value());
        }
        auto& value = Core::Data->GetProperty<platform::Value>(name)->Value();
        return isJson ? Json::SerializeToString(value) : Json::SerializeToString(value.As<T>());
    }

    /// JSON doesn't tell what a value of any type was: its numbers are read as texts.
    static std::string Unquoted(std::string json) {
        std::erase(json, '"');
        return json;
    }

    template <class Visit>
    static void ForEachValue(Visit visit) {
        Fruit fruit;
        fruit.weight = 0.25f;
        fruit.seasons = {Season::Spring, Season::Autumn};
        using Texts = std::vector<NullableString>;

        visit("text", std::string("naïve"));
        visit("enumeration", Season::Autumn);
        visit("record", fruit);
        visit("numbers", std::vector<int32_t>{1, 70'000});
        visit("texts", std::vector<std::string>{"a", ""});
        visit("nullable texts", Texts{"a", std::nullopt, ""});
        visit("nullable numbers", std::vector<std::optional<int32_t>>{1, std::nullopt});
        visit("nullable fractions", std::vector<std::optional<float>>{0.5f, std::nullopt});
        visit("enumerations", std::vector<Season>{Season::Autumn});
        visit("records", std::vector<Fruit>{fruit, {}});
        visit("objects", std::vector<std::shared_ptr<Fruit>>{nullptr, std::make_shared<Berry>()});
        visit("lists in a list", std::vector<std::vector<int64_t>>{{1}, {}, {2, 3}});
        visit("array", Array<double>{0.5, -1e300});
        visit("bytes", Array<uint8_t>{1, 2, 255});
        visit("array of texts", Array<NullableString>{"a", std::nullopt});
        visit("arrays in an array", Array<Array<int16_t>>{{1, 2}, {3}});
        visit("table", Array<float, 2>({2, 3}));
        visit("tables in an array", Array<Array<uint32_t, 2>>{Array<uint32_t, 2>({2, 3})});
        visit("array in a table", Array<Array<uint32_t>, 2>({1, 2}));
        visit("lists in an array", Array<std::vector<uint16_t>>{{1, 2}, {}});
        visit("map", OrderedMap<std::string, uint64_t>{{"b", 2}, {"a", 1}});
        visit("map by enumeration", OrderedMap<Season, std::optional<bool>>{{Season::Spring, true}});
        visit("map of maps", OrderedMap<int32_t, OrderedMap<std::string, Texts>>{{5, {{"x", {"y"}}}}});
    }

    static AppSetup SetupIn(const std::filesystem::path& folder) {
        AppSetup setup({});
        setup.time = std::make_unique<ManualTime>();
        setup.device = {};
        setup.roots = {folder / "data", folder / "persistent", folder / "cache", folder / "streaming"};
        setup.storageFile = folder / "storage";
        return setup;
    }

    App app;
    LogCapture log;
    const bool areTyped, isJson;
};

}  // namespace
}  // namespace Veltrane::Data

int main(int count, char** arguments) {
    if (count != 5) return 2;
    std::string_view action = arguments[1], form = arguments[3], kind = arguments[4];
    Veltrane::Data::ProgramRun run(arguments[2], form, kind == "typed");
    action == "write" ? run.Write() : run.Read();
}
