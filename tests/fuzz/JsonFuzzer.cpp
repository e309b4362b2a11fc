// Any text read as JSON, into a tree and into typed objects. Beside what the sanitizers find, two things must
// hold: what was written is read back as the same, and an object is the same whether it is read from the text
// at once or by way of a tree.

#include <cstdio>
#include <cstdlib>
#include <functional>

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/log/Log.h"

// Replaces the logger, which would need half the engine. Messages are built but not written.
namespace Veltrane {
void Log::Write(Severity, std::string_view, uint32_t, Object*, LogSite) {}
void Log::Write(Severity, MessageBuilder builder, uint32_t, Object*, LogSite) { builder(); }
}  // namespace Veltrane

namespace {

using namespace Veltrane;
using namespace Veltrane::Serialization;

enum class Side : int32_t { None, Left, Right };
void DescribeType(TypeBuilder<Side>& type) {
    type.Row("None", Side::None).Row("Left", Side::Left).Row("Right", Side::Right);
}

struct Everything {
    virtual ~Everything() = default;

    bool boolean = false;
    char16_t character = 0;
    int8_t tiny = 0;
    int32_t integer = 0;
    uint64_t large = 0;
    float single = 0;
    double real = 0;
    Decimal decimal;
    std::string text;
    NullableString nullable;
    Side side = Side::None;
    DateTime time;
    TimeSpan length;
    Value anything;
    std::optional<int32_t> maybe;
    std::vector<int32_t> list;
    std::vector<NullableString> texts;
    Array<int16_t, 2> table;
    Array<Array<float>> rows;
    OrderedMap<int32_t, std::string> map;
    std::shared_ptr<PropertyTree> tree;
    std::shared_ptr<Everything> child;
    std::vector<std::shared_ptr<Everything>> children;

    static void Describe(TypeBuilder<Everything>& type) {
        type.Field<&Everything::boolean>()
            .Field<&Everything::character>()
            .Field<&Everything::tiny>()
            .Field<&Everything::integer>(Alias{"i"})
            .Field<&Everything::large>()
            .Field<&Everything::single>()
            .Field<&Everything::real>()
            .Field<&Everything::decimal>()
            .Field<&Everything::text>()
            .Field<&Everything::nullable>()
            .Field<&Everything::side>(SerializeToJsonAsString())
            .Field<&Everything::time>()
            .Field<&Everything::length>()
            .Field<&Everything::anything>()
            .Field<&Everything::maybe>()
            .Field<&Everything::list>()
            .Field<&Everything::texts>()
            .Field<&Everything::table>()
            .Field<&Everything::rows>()
            .Field<&Everything::map>()
            .Field<&Everything::tree>()
            .Field<&Everything::child>(EncodeInstanceTypeToJson())
            .Field<&Everything::children>();
    }
};
struct More : Everything {
    std::string more;
    static void Describe(TypeBuilder<More>& type) { type.Field<&More::more>(); }
};

/// The result or, for a text that is refused, the reason.
std::string Attempt(const std::function<std::string()>& action) {
    try {
        return action();
    } catch (const InvalidJsonFormatException& error) {
        return error.what();
    } catch (const ArgumentError& error) {  // a dictionary got the same key twice
        return error.what();
    }
}

void MustEqual(const std::string& a, const std::string& b) {
    if (a == b) return;
    std::fprintf(stderr, "These should be the same:\n%s\n%s\n", a.c_str(), b.c_str());
    std::abort();
}

std::string Rewrite(std::string_view json) {
    return Json::GetJsonFromPropertyTree(*Json::GetPropertyTreeFromJson(json));
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    auto& types = TypeRegistry::Instance();
    types.Add<Everything>("Everything");
    types.Add<More, Everything>("More");
    Exceptions::Initialize(nullptr);
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string_view json(reinterpret_cast<const char*>(data), size);
    std::string written;
    try {
        written = Rewrite(json);
    } catch (const InvalidJsonFormatException&) {
        return 0;
    }
    MustEqual(written, Rewrite(written));
    MustEqual(Attempt([&] { return Json::SerializeToString(Json::DeserializeFromString<Everything>(json)); }),
              Attempt([&] {
                  Everything object;
                  Json::DeserializeInto(TypeOf<Everything>(), &object, *Json::GetPropertyTreeFromJson(json));
                  return Json::SerializeToString(object);
              }));
    return 0;
}
