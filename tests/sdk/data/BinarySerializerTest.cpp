#include <cstring>
#include <gmock/gmock.h>

#include "sdk/data/Base64.h"
#include "sdk/data/BinarySerializer.h"
#include "sdk/data/PropertyData.h"
#include "tests/sdk/data/DataTest.h"
#include "tests/sdk/data/Everything.h"

namespace Veltrane::Serialization {
namespace {

using namespace std::chrono_literals;
using Data::PropertyData;
using Group = OrderedMap<std::string, std::shared_ptr<PropertyData>>;

template <class T>
std::shared_ptr<PropertyData> Property(T value, uint32_t version = 0) {
    auto record = std::make_shared<PropertyData>();
    record->Property = std::make_shared<SmartProperty<T>>(std::move(value));
    record->Version = version;
    return record;
}

class BinarySerializerTest : public ::testing::Test {
protected:
    BinarySerializerTest() {
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        Data::RegisterDataTypes(types);
        RegisterEverything(types);
    }

    TestApp app;
    LogCapture log;
};

TEST_F(BinarySerializerTest, AnOldSaveReadsAndWritesTheSame) {
    std::string stream;
    auto put = [&](std::initializer_list<int> bytes) {
        for (auto byte : bytes) stream += static_cast<char>(byte);
    };
    auto putEntry = [&](std::string_view text) {
        put({1, static_cast<int>(text.size())});
        stream += text;
    };
    put({1, 5});
    putEntry("Root");
    put({0});
    for (auto name : {"property", "storedValue", "version"}) putEntry(name);
    put({1, 5});
    putEntry(
        "System.Collections.Generic.Dictionary`2[[System.String, mscorlib],[Veltrane.Data.PropertyData, "
        "Data]], mscorlib");
    putEntry("System.String, mscorlib");
    putEntry("Veltrane.Data.PropertyData, Data");
    put({0});
    putEntry("Veltrane.SmartProperty`1[[System.String, mscorlib]], Core");
    put({3, 0, 0, 1, 1, 1, 2, 0, 1, 1, 6, 1, 1, 1, 3, 1, 10});
    stream += "localeLang";
    put({2, 1, 1, 1, 3, 1, 2, 2, 1, 2, 1, 4, 1, 1, 6, 1, 3, 1, 3, 1, 7});
    stream += "english";
    put({6, 1, 4, 1, 3, 1, 0, 0, 0, 0});
    ASSERT_EQ(stream.size(), 340u);

    auto bytes = std::as_bytes(std::span(stream));
    auto group = BinarySerializer::Deserialize<Group>(bytes);
    ASSERT_EQ(group.size(), 1u);
    auto& property = *group["localeLang"]->Property;
    EXPECT_EQ(property.UntypedValue(), Value("english"));

    // In older programs, other assemblies contained these types.
    auto older = stream;
    for (auto& [now, then] :
         {std::pair<std::string_view, std::string_view>{"PropertyData, Data", "PropertyData, Game"},
          {"mscorlib]], Core", "mscorlib]], Main"}}) {
        for (auto at = older.find(now); at != std::string::npos; at = older.find(now)) {
            older.replace(at, now.size(), then);
        }
    }
    EXPECT_NE(older, stream);
    EXPECT_EQ(BinarySerializer::Deserialize<Group>(std::as_bytes(std::span(older))).size(), 1u);

    auto again = BinarySerializer::Serialize(Group{{"localeLang", Property<NullableString>("english")}});
    EXPECT_TRUE(std::ranges::equal(again, bytes));
}

/// Old streams name a nullable without the type of its value.
TEST_F(BinarySerializerTest, OldNullablesAreFound) {
    using Speeds = std::vector<std::optional<float>>;
    TypeRegistry::Instance().AddGeneric<SmartProperty<Speeds>, ISmartProperty>("Veltrane.SmartProperty",
                                                                               {&TypeOf<Speeds>()});
    constexpr std::string_view binary =
        "AQUBBFJvb3QAAQhwcm9wZXJ0eQELc3RvcmVkVmFsdWUBB3ZlcnNpb24BBwFvU3lzdGVtLkNvbGxlY3Rpb25zLkdlbmVyaWMu"
        "RGljdGlvbmFyeWAyW1tTeXN0ZW0uU3RyaW5nLCBtc2NvcmxpYl0sW1ZlbHRyYW5lLkRhdGEuUHJvcGVydHlEYXRhLCBEYXRh"
        "XV0sIG1zY29ybGliARdTeXN0ZW0uU3RyaW5nLCBtc2NvcmxpYgEgVmVsdHJhbmUuRGF0YS5Qcm9wZXJ0eURhdGEsIERhdGEA"
        "AWpWZWx0cmFuZS5TbWFydFByb3BlcnR5YDFbW1N5c3RlbS5Db2xsZWN0aW9ucy5HZW5lcmljLkxpc3RgMVtbU3lzdGVtLk51"
        "bGxhYmxlLCBtc2NvcmxpYl1dLCBtc2NvcmxpYl1dLCBDb3JlARlTeXN0ZW0uTnVsbGFibGUsIG1zY29ybGliARdTeXN0ZW0u"
        "U2luZ2xlLCBtc2NvcmxpYgMAAAEBAQIAAQEGAQEBAwEGc3BlZWRzAgEBAQMBAgIBAgEEAQEBAQMBAwEFAAECBgEBAQYBAAAA"
        "PwUBAQEDBgEEAQMBAAAAAA==";
    constexpr std::string_view json =
        R"({"speeds":{"property":{"core_InstanceType":"Veltrane.SmartProperty`1[[System.Collections.Generic.)"
        R"(List`1[[System.Nullable, mscorlib]], mscorlib]], Core","storedValue":[0.5,null]},"version":0}})";
    for (auto group :
         {BinarySerializer::Deserialize<Group>(binary), Json::DeserializeFromString<Group>(json)}) {
        auto property = std::dynamic_pointer_cast<SmartProperty<Speeds>>(group["speeds"]->Property);
        ASSERT_TRUE(property);
        EXPECT_EQ(property->Value(), (Speeds{0.5f, std::nullopt}));
    }
}

TEST_F(BinarySerializerTest, EverythingComesBack) {
    Everything written;
    for (size_t i = 0; i < written.table.size(); ++i) written.table[i] = static_cast<int16_t>(i * 1000);
    written.part.number = 5;
    std::static_pointer_cast<Wheel>(written.first)->size = 1.25f;
    auto text = BinarySerializer::SerializeToString(written);
    auto read = BinarySerializer::Deserialize<Everything>(text);

    for (auto& field : TypeOf<Everything>().Fields()) {
        auto& type = field.FieldType();
        if (auto equal = type.Access().equal) {
            EXPECT_TRUE(equal(field.In(&written), field.In(&read))) << field.Name();
        }
    }
    EXPECT_EQ(read.decimal.ToString(), "-12345678901234567890.1230");
    EXPECT_EQ(read.maybe, written.maybe);
    EXPECT_EQ(read.anything, written.anything);
    EXPECT_EQ(read.bytes, written.bytes);
    EXPECT_EQ(read.list, written.list);
    EXPECT_EQ(read.table, written.table);
    EXPECT_EQ(read.row, written.row);
    EXPECT_EQ(read.map, written.map);
    EXPECT_EQ(read.way, written.way);
    EXPECT_EQ(read.part.number, 5);
    EXPECT_EQ(dynamic_cast<Wheel&>(*read.first).size, 1.25f);
    EXPECT_EQ(read.same, read.first);
    EXPECT_EQ(read.other, nullptr);
    EXPECT_EQ(BinarySerializer::SerializeToString(read), text);
}

struct Undescribed {
    int32_t number = 5;
};
struct Holder {
    Undescribed inner;
    static void Describe(TypeBuilder<Holder>& type) { type.Field<&Holder::inner>(); }
};

TEST_F(BinarySerializerTest, TellsOnceWhatItCannotStore) {
    TypeRegistry::Instance().Add<Holder>("Tests.Holder");
    for (int time = 0; time < 2; ++time) {
        auto read = BinarySerializer::Deserialize<Holder>(BinarySerializer::Serialize(Holder{{7}}));
        EXPECT_EQ(read.inner.number, 5);
    }
    EXPECT_THAT(log.Texts(LogLevel::Warning),
                testing::Contains(testing::HasSubstr("describes no fields")).Times(1));
}

TEST_F(BinarySerializerTest, IdentifiersAndTypesHaveTheirOldForm) {
    auto text = [](auto&& value) {
        auto bytes = BinarySerializer::Serialize(value);
        return std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    };
    auto guid = *Guid::Parse("00112233-4455-6677-8899-AABBccddeeff");
    EXPECT_TRUE(text(guid).ends_with(
        std::string("\x01\x33\x22\x11\x00\x55\x44\x77\x66\x88\x99\xAA\xBB\xCC\xDD\xEE\xFF", 17)));
    EXPECT_NE(text(guid).find("System.Guid, mscorlib"), std::string::npos);
    EXPECT_EQ(guid.ToString(), "00112233-4455-6677-8899-aabbccddeeff");
    EXPECT_TRUE(text(TypeObject{&TypeOf<Part>()}).ends_with("\x01\x0APart, Test"));
    for (auto wrong : {"", "00112233-4455-6677-8899-aabbccddeef", "00112233-4455-6677-8899-aabbccddee-f",
                       "0011223344556677-8899-aabbccddeeff----", "g0112233-4455-6677-8899-aabbccddeeff"}) {
        EXPECT_FALSE(Guid::Parse(wrong)) << wrong;
    }
}

/// They also have what objects give access to, without its type.
TEST_F(BinarySerializerTest, TheEarliestStreamsNeedTheLegacyMode) {
    BinarySerializer::SetLegacyDataCompatibleMode(true);
    auto legacy = BinarySerializer::Serialize(Group{{"level", Property<int32_t>(7, 2)}});
    auto read = BinarySerializer::Deserialize<Group>(legacy)["level"];
    BinarySerializer::SetLegacyDataCompatibleMode(false);
    EXPECT_EQ(read->Property->UntypedValue(), Value(7));
    EXPECT_EQ(read->Version, 2u);
    EXPECT_THROW(BinarySerializer::Deserialize<Group>(legacy), FormatError);
}

TEST_F(BinarySerializerTest, DamagedStreamsAreRefused) {
    Everything written;
    auto stream = BinarySerializer::Serialize(written);
    for (size_t length = 1; length < stream.size(); ++length) {
        EXPECT_ANY_THROW(BinarySerializer::Deserialize<Everything>(std::span(stream).first(length)))
            << length;
    }
    EXPECT_THROW(BinarySerializer::Deserialize<Group>(stream), InvalidCast);
    EXPECT_THROW(BinarySerializer::Deserialize<Group>("no Base64!"), FormatError);
}

TEST_F(BinarySerializerTest, RemovedMembersAreSkippedOrNamed) {
    auto stream = BinarySerializer::Serialize(Part());
    auto rename = [&](std::string_view from, std::string_view to) {
        auto at = std::ranges::search(stream, std::as_bytes(std::span(from)));
        std::memcpy(at.data(), to.data(), to.size());
    };
    rename("number", "gone__");
    try {
        BinarySerializer::Deserialize<Part>(stream);
        FAIL();
    } catch (const FormatError& error) {
        EXPECT_STREQ(
            error.what(),
            "Unable to resolve type of member 'gone__'. It is possible that it was removed. Removing "
            "members will break backwards compatibility with old data.");
    }
}

TEST_F(BinarySerializerTest, AThreadFinishesWhatTheObjectWas) {
    auto record = Property<int32_t>(1);
    auto text = BinarySerializer::SerializeToStringAsync(Group{{"level", record}});
    auto stream = BinarySerializer::SerializeAsync(Group{{"level", record}});
    record->Property->SetUntypedValue(2);
    MainThread::Current().WaitForBackground();
    EXPECT_FALSE(text.IsDone());
    app.Advance(0s);
    ASSERT_TRUE(text.IsDone());
    auto group = BinarySerializer::Deserialize<Group>(text.Result());
    EXPECT_EQ(group["level"]->Property->UntypedValue(), Value(1));
    EXPECT_EQ(ToBase64(stream.Result()), text.Result());
}

TEST(Base64Test, HasTheStandardForm) {
    for (auto [plain, text] : {std::pair<std::string_view, std::string_view>{"", ""},
                               {"f", "Zg=="},
                               {"fo", "Zm8="},
                               {"foo", "Zm9v"},
                               {"\xFF\xFE\xFD?", "//79Pw=="}}) {
        auto bytes = std::as_bytes(std::span(plain));
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_TRUE(std::ranges::equal(FromBase64(text), bytes));
    }
    for (auto wrong : {"Zg", "Zg=a", "Z===", "Zm9v\n", "Zm 9"})
        EXPECT_THROW(FromBase64(wrong), FormatError) << wrong;
}

}  // namespace
}  // namespace Veltrane::Serialization
