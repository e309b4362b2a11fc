// Compares reading and writing JSON with two common libraries. The aim is to be faster than nlohmann/json,
// and to take at most twice as long as RapidJSON, although our JSON trees can be observed and our objects are
// read and written by their Describe() functions.

#include "sdk/json/Json.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <nlohmann/json.hpp>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>
#include <string>
#include <vector>

namespace {

using Veltrane::Serialization::Json;

/// Keeps freed memory in the program. Otherwise each round would mostly measure how long the kernel takes to
/// provide memory again.
[[maybe_unused]] const bool keepsMemory =
    mallopt(M_TRIM_THRESHOLD, 1 << 28) && mallopt(M_MMAP_THRESHOLD, 1 << 28);

// One megabyte of configuration, as in a real game: nodes with settings, lists and texts.

std::string MakeConfiguration() {
    std::string json = "{";
    for (int node = 0; json.size() < 1'000'000; ++node) {
        auto number = std::to_string(node);
        if (node > 0) json += ',';
        json +=
            "\"module" + number + "\":{\"enabled\":true,\"key\":\"veltrane.module." + number +
            "\",\"timeout\":12.5,\"retries\":3,\"fallback\":null,\"levels\":[1,2,3,5,8,13,21],\"texts\":{";
        for (int text = 0; text < 20; ++text) {
            if (text > 0) json += ',';
            json += "\"window_title_" + std::to_string(text) + "\":\"A title for the window \\\"" + number +
                    "\\\", not too short\"";
        }
        json += "},\"offers\":[";
        for (int offer = 0; offer < 10; ++offer) {
            if (offer > 0) json += ',';
            json += "{\"id\":\"offer" + std::to_string(offer) +
                    "\",\"price\":" + std::to_string(offer * 0.99) +
                    ",\"amount\":" + std::to_string(offer * 100) + ",\"visible\":false}";
        }
        json += "]}";
    }
    return json + "}";
}

const std::string& Configuration() {
    static const auto json = MakeConfiguration();
    return json;
}

void ReadTree(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Json::GetPropertyTreeFromJson(Configuration()));
}
void ReadTreeWithNlohmann(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(Configuration()));
}
void ReadTreeWithRapidJson(benchmark::State& state) {
    for (auto _ : state) {
        rapidjson::Document document;
        document.Parse(Configuration().data(), Configuration().size());
        benchmark::DoNotOptimize(document);
    }
}

void WriteTree(benchmark::State& state) {
    auto tree = Json::GetPropertyTreeFromJson(Configuration());
    for (auto _ : state) benchmark::DoNotOptimize(Json::GetJsonFromPropertyTree(*tree));
}
void WriteTreeWithNlohmann(benchmark::State& state) {
    auto tree = nlohmann::json::parse(Configuration());
    for (auto _ : state) benchmark::DoNotOptimize(tree.dump());
}
void WriteTreeWithRapidJson(benchmark::State& state) {
    rapidjson::Document document;
    document.Parse(Configuration().data(), Configuration().size());
    for (auto _ : state) {
        rapidjson::StringBuffer buffer;
        rapidjson::Writer writer(buffer);
        document.Accept(writer);
        benchmark::DoNotOptimize(buffer.GetString());
    }
}

// Ten thousand typed records. They have no floats: the other libraries would write these as doubles, with
// more digits.

struct Record {
    int32_t id = 0;
    std::string name;
    std::string description;
    double price = 0;
    double weight = 0;
    bool isUnlocked = false;
    std::vector<int32_t> levels;

    static void Describe(platform::TypeBuilder<Record>& type) {
        type.Field<&Record::id>()
            .Field<&Record::name>()
            .Field<&Record::description>()
            .Field<&Record::price>()
            .Field<&Record::weight>()
            .Field<&Record::isUnlocked>()
            .Field<&Record::levels>();
    }
    NLOHMANN_DEFINE_TYPE_INTRUSIVE(Record, id, name, description, price, weight, isUnlocked, levels)
};

const std::vector<Record>& Records() {
    static const auto records = [] {
        std::vector<Record> made;
        for (int32_t i = 0; i < 10'000; ++i) {
            auto number = std::to_string(i);
            made.push_back({i,
                            "item" + number,
                            "Found in the " + number + "th house on the left",
                            i * 0.37,
                            i * 1.234567,
                            i % 3 == 0,
                            {i, i + 1, i + 2}});
        }
        return made;
    }();
    return records;
}
const std::string& RecordsText() {
    static const auto json = Json::SerializeToString(Records());
    return json;
}

void ReadRecords(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::DeserializeFromString<std::vector<Record>>(RecordsText()));
}
void ReadRecordsWithNlohmann(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::DoNotOptimize(nlohmann::json::parse(RecordsText()).get<std::vector<Record>>());
    }
}
void ReadRecordsWithRapidJson(benchmark::State& state) {
    for (auto _ : state) {
        rapidjson::Document document;
        document.Parse(RecordsText().data(), RecordsText().size());
        std::vector<Record> records;
        for (auto& item : document.GetArray()) {
            auto& record = records.emplace_back();
            record.id = item["id"].GetInt();
            record.name = {item["name"].GetString(), item["name"].GetStringLength()};
            record.description = {item["description"].GetString(), item["description"].GetStringLength()};
            record.price = item["price"].GetDouble();
            record.weight = item["weight"].GetDouble();
            record.isUnlocked = item["isUnlocked"].GetBool();
            for (auto& level : item["levels"].GetArray()) record.levels.push_back(level.GetInt());
        }
        benchmark::DoNotOptimize(records);
    }
}

void WriteRecords(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Json::SerializeToString(Records()));
}
void WriteRecordsWithNlohmann(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json(Records()).dump());
}
void WriteRecordsWithRapidJson(benchmark::State& state) {
    for (auto _ : state) {
        rapidjson::StringBuffer buffer;
        rapidjson::Writer writer(buffer);
        writer.StartArray();
        for (auto& record : Records()) {
            writer.StartObject();
            writer.Key("id");
            writer.Int(record.id);
            writer.Key("name");
            writer.String(record.name.data(), record.name.size());
            writer.Key("description");
            writer.String(record.description.data(), record.description.size());
            writer.Key("price");
            writer.Double(record.price);
            writer.Key("weight");
            writer.Double(record.weight);
            writer.Key("isUnlocked");
            writer.Bool(record.isUnlocked);
            writer.Key("levels");
            writer.StartArray();
            for (auto level : record.levels) writer.Int(level);
            writer.EndArray();
            writer.EndObject();
        }
        writer.EndArray();
        benchmark::DoNotOptimize(buffer.GetString());
    }
}

BENCHMARK(ReadTree)->Name("Read 1 MB of configuration/ours");
BENCHMARK(ReadTreeWithNlohmann)->Name("Read 1 MB of configuration/nlohmann-json");
BENCHMARK(ReadTreeWithRapidJson)->Name("Read 1 MB of configuration/RapidJSON");
BENCHMARK(WriteTree)->Name("Write 1 MB of configuration/ours");
BENCHMARK(WriteTreeWithNlohmann)->Name("Write 1 MB of configuration/nlohmann-json");
BENCHMARK(WriteTreeWithRapidJson)->Name("Write 1 MB of configuration/RapidJSON");
BENCHMARK(ReadRecords)->Name("Read 10,000 records/ours");
BENCHMARK(ReadRecordsWithNlohmann)->Name("Read 10,000 records/nlohmann-json");
BENCHMARK(ReadRecordsWithRapidJson)->Name("Read 10,000 records/RapidJSON");
BENCHMARK(WriteRecords)->Name("Write 10,000 records/ours");
BENCHMARK(WriteRecordsWithNlohmann)->Name("Write 10,000 records/nlohmann-json");
BENCHMARK(WriteRecordsWithRapidJson)->Name("Write 10,000 records/RapidJSON");

}  // namespace
