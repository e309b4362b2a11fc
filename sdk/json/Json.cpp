#include "sdk/json/Json.h"

#include "sdk/json/JsonParser.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/json/JsonUtility.h"

namespace Veltrane::Serialization {

std::string Json::SerializeToString(const Type& type, const void* value, bool prettyPrint) {
    auto json = JsonSerializer::Serialize(type, value);
    return prettyPrint ? JsonUtility::PrettyPrintJson(json) : json;
}

std::shared_ptr<PropertyTree> Json::GetPropertyTreeFromJson(std::string_view input) {
    return JsonParser::ParseJsonToPropertyTree(input);
}

std::string Json::GetJsonFromPropertyTree(const PropertyTree& tree, bool prettyPrint) {
    auto json = JsonParser::GetJsonFromPropertyTree(tree);
    return prettyPrint ? JsonUtility::PrettyPrintJson(json) : json;
}

std::string Json::Escape(std::string_view text) {
    std::string escaped;
    JsonUtility::AppendEscaped(escaped, text);
    return escaped;
}

std::string Json::Enquote(std::string_view text) { return '"' + std::string(text) + '"'; }

}  // namespace Veltrane::Serialization
