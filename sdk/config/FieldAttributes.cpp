#include "sdk/config/FieldAttributes.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace Veltrane {
namespace {

int ToByte(float share) { return std::clamp(static_cast<int>(std::nearbyint(share * 255)), 0, 255); }

std::optional<uint32_t> ParseHex(std::string_view digits) {
    uint32_t value = 0;
    for (char digit : ToLower(digits)) {
        auto place = std::string_view("0123456789abcdef").find(digit);
        if (place == std::string_view::npos) return std::nullopt;
        value = value * 16 + static_cast<uint32_t>(place);
    }
    return value;
}

/// "Some.Names.List`1[[…]]" becomes "List<>".
std::string Shorten(std::string name) {
    constexpr std::string_view oneParameter = "`1";
    name = name.substr(0, name.find('['));
    name.erase(0, name.rfind('.') + 1);
    if (name.ends_with(oneParameter))
        name.replace(name.size() - oneParameter.size(), oneParameter.size(), "<>");
    return name;
}

}  // namespace

const std::vector<std::string>& TypeSelectorAttribute::Items() const {
    if (!items.empty()) return items;
    for (auto type : TypeRegistry::Instance().All()) {
        auto isExcluded =
            std::ranges::any_of(ExcludeDerivingFrom, [&](auto base) { return type->IsAssignableTo(*base); });
        auto isWanted = type->IsAssignableTo(*BaseType) && (type != BaseType || IncludeBaseType);
        if (isExcluded || !isWanted || type->IsAbstract()) continue;
        items.push_back(ShortenTypeNames ? Shorten(type->FullName()) : type->FullName());
    }
    return items;
}

std::string ColoredHeaderAttribute::HexColor() const {
    return Format("{0:X2}{1:X2}{2:X2}", ToByte(Color.red), ToByte(Color.green), ToByte(Color.blue));
}

void ColoredHeaderAttribute::SetHexColor(std::string_view value) {
    if (value.starts_with('#')) value.remove_prefix(1);
    Color = {0, 0, 0, 1};
    std::string full(value);
    if (value.size() == 3 || value.size() == 4) {  // short form: "F80" means "FF8800"
        full.clear();
        for (char digit : value) full.append(2, digit);
    }
    auto digits = ParseHex(full);
    if (!digits || (full.size() != 6 && full.size() != 8)) return;
    auto all = full.size() == 8 ? *digits : (*digits << 8) | 0xFF;
    auto channel = [all](int shift) { return static_cast<float>((all >> shift) & 0xFF) / 255; };
    Color = {channel(24), channel(16), channel(8), channel(0)};
}

}  // namespace Veltrane
