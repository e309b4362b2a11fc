#include "platform/device/Device.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <string_view>
#include <sys/utsname.h>

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"

namespace platform {
namespace {

std::string_view Environment(const char* name) {
    auto value = std::getenv(name);
    return value ? value : "";
}

bool IsCode(std::string_view text, size_t shortest, size_t longest) {
    return text.size() >= shortest && text.size() <= longest &&
           std::all_of(text.begin(), text.end(),
                       [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); });
}

/// Reads language and region from the locale, for example "de_AT.UTF-8@euro". The locales "C" and "POSIX"
/// contain neither, so the defaults stay.
void ReadLanguage(DeviceFacts& facts) {
    auto locale = Environment("LC_ALL");
    if (locale.empty()) locale = Environment("LC_MESSAGES");
    if (locale.empty()) locale = Environment("LANG");
    locale = locale.substr(0, locale.find_first_of(".@"));
    auto separator = std::min(locale.find('_'), locale.size());
    auto language = locale.substr(0, separator);
    if (!IsCode(language, 2, 3)) return;
    facts.language = ToLower(language);
    auto region = locale.substr(std::min(separator + 1, locale.size()));
    if (IsCode(region, 2, 2)) facts.region = region;
}

std::string FirstLine(const char* file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return std::string(Trim(line));
}

/// An id that is always the same for this machine and program. It is a hash, so that it doesn't reveal the
/// machine's own id.
std::string MadeUpId(const std::string& packageId) {
    uint64_t hash = 0xCBF29CE484222325;  // FNV-1a
    for (unsigned char c : FirstLine("/etc/machine-id") + packageId) hash = (hash ^ c) * 0x100000001B3;
    return Format("{0:x8}{1:x8}", static_cast<uint32_t>(hash >> 32), static_cast<uint32_t>(hash));
}

}  // namespace

DeviceFacts Device::ReadFacts(const std::string& packageId) {
    DeviceFacts facts;
    ReadLanguage(facts);
    utsname system{};
    uname(&system);
    facts.system = std::string(system.sysname) + " " + system.release;
    facts.model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    if (facts.model.empty()) facts.model = system.machine;
    facts.deviceId = MadeUpId(packageId);
    facts.reachability = ReadReachability();
    return facts;
}

Reachability Device::ReadReachability() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return Reachability::None;
    auto best = Reachability::None;
    for (auto one = all; one; one = one->ifa_next) {
        auto isUp = (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
        auto hasAddress =
            one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        if (!isUp || !hasAddress) continue;
        std::string_view name = one->ifa_name;
        auto isMobile = name.starts_with("ww") || name.starts_with("rmnet") || name.starts_with("ppp");
        best = std::max(best, isMobile ? Reachability::MobileNetwork : Reachability::LocalNetwork);
    }
    freeifaddrs(all);
    return best;
}

bool Device::OpenWebAddress(const std::string& address) {
    auto start = ToLower(address.substr(0, 8));
    auto isWebAddress = start.starts_with("http://") || start == "https://";
    if (isWebAddress) {
        OpeningWebAddress.Raise(address);
    } else {
        EngineLog::Warning("Only web pages are opened, not '" + address + "'.");
    }
    return isWebAddress;
}

}  // namespace platform
