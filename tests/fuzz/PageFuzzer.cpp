// Reads any text as a page of our campaigns, with the icons on it.

#include "sdk/log/Log.h"
#include "sdk/vendors/PageContent.h"

namespace Veltrane {
void Log::Write(Severity, std::string_view, uint32_t, platform::Object*, LogSite) {}
void Log::Write(Severity, MessageBuilder builder, uint32_t, platform::Object*, LogSite) { builder(); }
}  // namespace Veltrane

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string html(reinterpret_cast<const char*>(data), size);
    auto page =
        Veltrane::PageContent::Read(html, R"({"$asset_path_0$":"file:///a%20b","$whitelist_0$":"a, b"})");
    if (!page) return 0;
    for (auto& game : page->games) {
        game.LineIn("de");
        game.Icon();
    }
    return 0;
}
