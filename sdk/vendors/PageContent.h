#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "platform/pictures/Picture.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// The content of an HTML page of our own advertising campaigns. The page also contains it as JSON, so that
/// SimulatedPages can show it without a web browser.
struct PageContent {
    struct Game {
        static void Describe(TypeBuilder<Game>& type);

        std::string platformId, name;
        /// Advertising text by language; languages without a text use "en".
        OrderedMap<std::string, std::string> line;
        std::string icon;  ///< the picture itself, as a data URL: "data:image/jpeg;base64,…"
        /// Tracking links, which the SDK requests after a click on the game or an impression of it. Only used
        /// on pages that are made for several games.
        std::vector<std::string> clicks, impressions;

        const std::string& LineIn(const std::string& language) const;
        std::shared_ptr<Picture> Icon() const;  ///< null if the picture can't be read
    };
    static void Describe(TypeBuilder<PageContent>& type);

    /// Reads the content of a page. `replacements` is a JSON object from the program, with the values of the
    /// page's placeholders, which begin with "$". Returns nothing if one of the texts can't be read.
    static std::optional<PageContent> Read(const std::string& html, const std::string& replacements);

    std::string video, picture;  ///< file paths; at most one is set
    float countdown = 0;         ///< seconds until the page can be closed
    std::string installed;       ///< ids of installed games, which aren't shown: "a, b"
    std::vector<Game> games;
};

}  // namespace Veltrane
