/*
 * Reads the JSON that an HTML page carries in a script element and prepares it for display. Read
 * cuts out the block, deserializes it with the fields listed in the Describe methods, fills in
 * placeholders, turns file addresses into paths and drops installed games. LineIn and Icon then
 * give the text and picture of a single game.
 */
#include "sdk/vendors/PageContent.h"

#include "sdk/data/Base64.h"
#include "sdk/json/Json.h"

namespace Veltrane {

using Serialization::Json;

namespace {

/// The path in an address such as "file:///a%20b". Returns an empty text for other addresses.
std::string PathOf(std::string_view address) {
    constexpr std::string_view Scheme = "file://";
    if (!address.starts_with(Scheme)) return "";
    address.remove_prefix(Scheme.size());
    std::string path;
    for (size_t i = 0; i < address.size(); ++i) {
        // The '%' counts only if two hex digits follow within the text. In "a%20b" the digits 20
        // give character 32, a space, and the loop skips them; a lone '%' is copied as it is.
        auto isEscaped = address[i] == '%' && i + 2 < address.size() && std::isxdigit(address[i + 1]) &&
                         std::isxdigit(address[i + 2]);
        path += isEscaped ? static_cast<char>(std::stoi(std::string(address.substr(i + 1, 2)), nullptr, 16))
                          : address[i];
        if (isEscaped) i += 2;
    }
    return path;
}

bool IsListed(std::string_view list, std::string_view word) {
    constexpr std::string_view Comma = ", ";
    while (!list.empty()) {
        // Compares whole entries, so "ab" doesn't match "abc". In "a, b" the first end is 1, and
        // removing 3 characters leaves "b". Both minimums keep the last entry, which has no comma
        // after it, within the list.
        auto end = std::min(list.find(Comma), list.size());
        if (list.substr(0, end) == word) return true;
        list.remove_prefix(std::min(end + Comma.size(), list.size()));
    }
    return false;
}

}  // namespace

void PageContent::Game::Describe(TypeBuilder<Game>& type) {
    type.Field<&Game::platformId>()
        .Field<&Game::name>()
        .Field<&Game::line>()
        .Field<&Game::icon>()
        .Field<&Game::clicks>()
        .Field<&Game::impressions>();
}

void PageContent::Describe(TypeBuilder<PageContent>& type) {
    type.Field<&PageContent::video>()
        .Field<&PageContent::picture>()
        .Field<&PageContent::countdown>()
        .Field<&PageContent::installed>()
        .Field<&PageContent::games>();
}

std::optional<PageContent> PageContent::Read(const std::string& html, const std::string& replacements) {
    constexpr std::string_view Start = "<script id=\"page\" type=\"application/json\">", End = "</script>";
    // The tag must match character by character, including the order of its attributes.
    auto begin = html.find(Start);
    if (begin == html.npos) return std::nullopt;
    begin += Start.size();
    auto end = html.find(End, begin);
    if (end == html.npos) return std::nullopt;
    try {
        auto page =
            Json::DeserializeFromString<PageContent>(std::string_view(html).substr(begin, end - begin));
        auto given = Json::DeserializeFromString<OrderedMap<std::string, std::string>>(replacements);
        for (auto text : {&page.video, &page.picture, &page.installed}) {
            // The key includes the "$", and a placeholder without a value becomes empty. This
            // comes before the next steps, because a value may itself be a file address or the
            // list of installed games.
            if (text->starts_with('$')) *text = given.Contains(*text) ? *given.Find(*text) : "";
        }
        page.video = PathOf(page.video);
        page.picture = PathOf(page.picture);
        std::erase_if(page.games, [&](auto& game) { return IsListed(page.installed, game.platformId); });
        return page;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

const std::string& PageContent::Game::LineIn(const std::string& language) const {
    // Static, because the method returns a reference that must outlive the call.
    static const std::string none;
    auto found = line.Find(language);
    if (!found) found = line.Find("en");
    return found ? *found : none;
}

std::shared_ptr<Picture> PageContent::Game::Icon() const {
    constexpr std::string_view Mark = ";base64,";
    auto at = icon.find(Mark);
    // Only the part after the mark is decoded; the type named before it isn't looked at.
    if (at == icon.npos) return nullptr;
    try {
        return Picture::Decode(Serialization::FromBase64(std::string_view(icon).substr(at + Mark.size())));
    } catch (const FormatError&) {
        return nullptr;
    }
}

}  // namespace Veltrane
