// Compares our save data with a simple writer for a fixed structure. The aim is to read and write a game's
// thousand properties in a fraction of a frame, although each may have any type.

#include <benchmark/benchmark.h>
#include <cstring>
#include <string>
#include <vector>

#include "platform/app/App.h"
#include "platform/resources/Resources.h"
#include "sdk/core/Core.h"
#include "sdk/data/BinarySerializer.h"
#include "sdk/data/IDataService.h"
#include "sdk/data/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"

namespace {

using namespace Veltrane;
using Records = OrderedMap<std::string, Data::PropertyRecord>;

constexpr int Count = 1000;
std::string KeyOf(int number) { return "progress.level" + std::to_string(number); }

// The simple writer for comparison. It only supports numbers and texts.

struct Plain {
    std::string key;
    int32_t number;
    std::string text;  ///< the value, if it is a text; if empty, `number` is the value
};

std::vector<Plain> MakePlain() {
    std::vector<Plain> all;
    for (int i = 0; i < Count; ++i) all.push_back({KeyOf(i), i, i % 4 ? "" : "the door on the left"});
    return all;
}

void WriteText(std::string& to, const std::string& text) {
    auto size = static_cast<uint32_t>(text.size());
    to.append(reinterpret_cast<const char*>(&size), sizeof size).append(text);
}
std::string ReadText(const char*& from) {
    uint32_t size;
    std::memcpy(&size, from, sizeof size);
    std::string text(from + sizeof size, size);
    from += sizeof size + size;
    return text;
}

std::string WritePlain(const std::vector<Plain>& all) {
    std::string bytes;
    for (auto& [key, number, text] : all) {
        WriteText(bytes, key);
        WriteText(bytes, text);
        bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    return bytes;
}

Records MakeRecords() {
    TypeRegistry::Instance();
    RegisterCoreTypes(TypeRegistry::Instance());
    Data::RegisterDataTypes(TypeRegistry::Instance());
    Records records;
    for (auto& [key, number, text] : MakePlain()) {
        auto record = std::make_shared<Data::PropertyData>();
        if (text.empty()) {
            record->Property = std::make_shared<SmartProperty<int32_t>>(number);
        } else {
            record->Property = std::make_shared<TextProperty>(text);
        }
        records.Add(key, record);
    }
    return records;
}

void Encode(benchmark::State& state) {
    auto records = MakeRecords();
    for (auto _ : state) benchmark::DoNotOptimize(Serialization::BinarySerializer::Serialize(records));
}
void EncodePlain(benchmark::State& state) {
    auto all = MakePlain();
    for (auto _ : state) benchmark::DoNotOptimize(WritePlain(all));
}

void Decode(benchmark::State& state) {
    auto bytes = Serialization::BinarySerializer::Serialize(MakeRecords());
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            Serialization::BinarySerializer::Deserialize<Records>(std::span<const std::byte>(bytes)));
    }
}
void DecodePlain(benchmark::State& state) {
    auto bytes = WritePlain(MakePlain());
    for (auto _ : state) {
        std::vector<Plain> all;
        for (const char* at = bytes.data(); at < bytes.data() + bytes.size(); at += sizeof(int32_t)) {
            auto key = ReadText(at), text = ReadText(at);
            int32_t number;
            std::memcpy(&number, at, sizeof number);
            all.push_back({std::move(key), number, std::move(text)});
        }
        benchmark::DoNotOptimize(all);
    }
}

/// Starts the SDK with a storage file on the disk that contains a thousand properties.
struct Sdk {
    Sdk() : folder(std::filesystem::temp_directory_path() / "veltrane-bench-saves"), app(Setup()) {
        EngineLog::SetOutput([](auto&) {});  // no log: writing it would take longer than what is measured
        Core::Reset();
        RegisterCoreTypes(TypeRegistry::Instance());
        Data::RegisterDataTypes(TypeRegistry::Instance());
        Resources::Current().Provide("Core/config", "{}");
        Core::Initialize();
        for (auto& [key, number, text] : MakePlain()) Core::Data->GetProperty<int32_t>(key, number);
        Core::Data->SaveAllImmediately();
    }
    ~Sdk() {
        Core::Reset();
        std::filesystem::remove_all(folder);
    }
    AppSetup Setup() const {
        AppSetup setup({});
        setup.storageFile = folder / "storage";
        return setup;
    }
    std::filesystem::path folder;
    App app;
};

void SaveOneChange(benchmark::State& state) {
    Sdk sdk;
    auto property = Core::Data->GetProperty<int32_t>(KeyOf(500));
    for (auto _ : state) {
        property->SetValue(property->Value() + 1);
        Core::Data->SavePropertyImmediately(KeyOf(500));
    }
}
void SaveOneChangePlain(benchmark::State& state) {
    Sdk sdk;
    auto all = MakePlain();
    for (auto _ : state) {
        ++all[500].number;
        Storage::Current().SetString("all", WritePlain(all));
        Storage::Current().Save();
    }
}

BENCHMARK(Encode)->Name("Encode 1,000 properties/ours");
BENCHMARK(EncodePlain)->Name("Encode 1,000 properties/plain writer");
BENCHMARK(Decode)->Name("Decode 1,000 properties/ours");
BENCHMARK(DecodePlain)->Name("Decode 1,000 properties/plain reader");
BENCHMARK(SaveOneChange)->Name("Save 1 change in 1,000 properties/ours");
BENCHMARK(SaveOneChangePlain)->Name("Save 1 change in 1,000 properties/plain writer");

}  // namespace
