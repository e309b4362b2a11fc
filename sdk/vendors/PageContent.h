#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "platform/pictures/Picture.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// What a page of our own campaigns shows. It stands in the page as JSON, so that who can't draw HTML can
/// draw it all the same.
struct PageContent {
    struct Game {
        static void Describe(TypeBuilder<Game>& type);

        std::string platformId, name;
        OrderedMap<std::string, std::string> line;     ///< by language, "en" at least
        std::string icon;                              ///< "data:image/jpeg;base64,…"
        std::vector<std::string> clicks, impressions;  ///< links, on a page for several

        const std::string& LineIn(const std::string& language) const;
        std::shared_ptr<Picture> Icon() const;  ///< or none
    };
    static void Describe(TypeBuilder<PageContent>& type);

    /// The replacements are what the program gave along: texts of the page and what they become. None when
    /// either can't be read.
    static std::optional<PageContent> Read(const std::string& html, const std::string& replacements);

    std::string video, picture;  ///< paths of files, one of them at most
    float countdown = 0;         ///< seconds until it may be closed
    std::string installed;       ///< games to leave out: "a, b"
    std::vector<Game> games;
};

}  // namespace Veltrane
