#include "app/Options.h"

#include <algorithm>
#include <arpa/inet.h>
#include <string_view>
#include <utility>

#include "platform/core/Text.h"
#include "platform/device/Screen.h"
#include "platform/input/Input.h"

using namespace platform;

const char* const Options::Help = R"(Usage: ./play [options]; where the game is installed, veltrane [options]

  --scene NAME        opens another scene than "Town", the game
  --size WIDTHxHEIGHT of the window, at first 1280x720
  --safe-area LEFT,TOP,RIGHT,BOTTOM  of the window, in pixels: as if a notch took the rest
  --quality NAME      of the picture: low, medium, high; at first what fits the machine
  --partner NAME      how advertisers and other vendors behave: usual, slow, failing, silent, forgetful
  --development       behaves as a development build: prints all log messages, not only warnings and errors,
                      and the notification that invites the player back comes after a minute, not a day
  --offline           as if there were no network
  --server ADDRESS    where the master server runs, for the island: 192.168.0.10; at first this machine
  --trust FILE        a certificate for https to "localhost" (PEM); ./play finds that of ./serve --campaigns
  --frames N          ends after so many frames
  --screenshot FILE   writes the last frame as a PNG picture
  --headless          runs without a display, 1/60 s per frame, each time the same; nothing is kept.
                      Ends after 60 frames when --frames does not say otherwise.

A player's deeds, each in a frame of its own choice, as often as needed. Places are counted in pixels from
the upper left corner, as in a screenshot:

  --move X,Y@FRAME    moves the mouse there
  --press X,Y@FRAME   presses its button there
  --release X,Y@FRAME releases it there
  --tap X,Y@FRAME     presses and releases it there
  --key NAME@FRAME    strikes a key: back, enter, tab, space, backspace, left, right, up, down
                      or a letter
  --hold NAME@FRAME   presses a key and keeps it down
  --drop NAME@FRAME   lets go of it
  --type TEXT@FRAME   types a text
)";

namespace {

int ReadCount(std::string_view text, std::string_view option) {
    constexpr int64_t Most = 1'000'000'000;
    auto number = ParseInteger(text);
    if (!number || *number < 0 || *number > Most) {
        throw OptionError(Format("{0} takes a number, not \"{1}\".", option, text));
    }
    return static_cast<int>(*number);
}

std::pair<std::string_view, std::string_view> Split(std::string_view text, char at, std::string_view option) {
    auto place = text.rfind(at);
    if (place == text.npos)
        throw OptionError(Format("{0} lacks a \"{1}\" in \"{2}\".", option, std::string(1, at), text));
    return {text.substr(0, place), text.substr(place + 1)};
}

Options::Insets ReadInsets(std::string_view text, std::string_view option) {
    auto [rest, bottom] = Split(text, ',', option);
    auto [start, right] = Split(rest, ',', option);
    auto [left, top] = Split(start, ',', option);
    return {ReadCount(left, option), ReadCount(top, option), ReadCount(right, option),
            ReadCount(bottom, option)};
}

/// Reads an IP address. Names aren't accepted: to look them up, the game would have to wait.
std::string AddressIn(std::string_view text, std::string_view option) {
    in_addr address;
    std::string numbers(text);
    if (inet_pton(AF_INET, numbers.c_str(), &address) == 1) return numbers;
    throw OptionError(
        Format("{0} takes an address in numbers, like 192.168.0.10, not \"{1}\".", option, text));
}

Key KeyNamed(std::string_view name) {
    static constexpr std::pair<std::string_view, Key> Names[] = {{"back", Key::Back},
                                                                 {"enter", Key::Enter},
                                                                 {"tab", Key::Tab},
                                                                 {"space", Key::Space},
                                                                 {"backspace", Key::Backspace},
                                                                 {"left", Key::Left},
                                                                 {"right", Key::Right},
                                                                 {"up", Key::Up},
                                                                 {"down", Key::Down}};
    for (auto& [known, key] : Names) {
        if (known == name) return key;
    }
    if (name.size() == 1 && name[0] >= 'a' && name[0] <= 'z')
        return static_cast<Key>(static_cast<int>(Key::A) + name[0] - 'a');
    throw OptionError(Format("There is no key \"{0}\".", name));
}

PictureQuality QualityNamed(std::string_view name) {
    if (name == "low") return PictureQuality::Low;
    if (name == "medium") return PictureQuality::Medium;
    if (name == "high") return PictureQuality::High;
    throw OptionError(Format("There is no quality \"{0}\".", name));
}

Veltrane::VendorBehaviour PartnerNamed(std::string_view name) {
    if (name == "usual") return Veltrane::VendorBehaviour::Usual;
    if (name == "slow") return Veltrane::VendorBehaviour::Slow;
    if (name == "failing") return Veltrane::VendorBehaviour::Failing;
    if (name == "silent") return Veltrane::VendorBehaviour::Silent;
    if (name == "forgetful") return Veltrane::VendorBehaviour::Forgetful;
    throw OptionError(Format("There is no partner \"{0}\".", name));
}

std::function<void()> ReadPointerDeed(std::string_view option, std::string_view place) {
    auto [left, top] = Split(place, ',', option);
    // Add 0.5 to point at the middle of the pixel instead of its corner.
    auto x = static_cast<float>(ReadCount(left, option)) + 0.5f;
    auto fromTop = static_cast<float>(ReadCount(top, option)) + 0.5f;
    return [x, fromTop, option = std::string(option)] {
        auto& input = Input::Current();
        Vector2 position{x, Screen::Current().Size().y - fromTop};
        if (option == "--move") input.PointerMove(position);
        if (option == "--press" || option == "--tap") input.PointerDown(position);
        if (option == "--release" || option == "--tap") input.PointerUp(position);
    };
}

Options::Deed ReadDeed(std::string_view option, std::string_view value) {
    auto [what, frame] = Split(value, '@', option);
    Options::Deed deed{ReadCount(frame, option), {}};
    if (option == "--key") {
        deed.act = [key = KeyNamed(what)] { Input::Current().Tap(key); };
    } else if (option == "--hold") {
        deed.act = [key = KeyNamed(what)] { Input::Current().Press(key); };
    } else if (option == "--drop") {
        deed.act = [key = KeyNamed(what)] { Input::Current().Release(key); };
    } else if (option == "--type") {
        deed.act = [text = std::string(what)] { Input::Current().Type(text); };
    } else {
        deed.act = ReadPointerDeed(option, what);
    }
    return deed;
}

bool IsDeed(std::string_view option) {
    constexpr std::string_view Deeds[] = {"--move", "--press", "--release", "--tap",
                                          "--key",  "--hold",  "--drop",    "--type"};
    return std::ranges::find(Deeds, option) != std::end(Deeds);
}

void TakeValue(Options& options, std::string_view option, std::string_view value) {
    if (option == "--scene") {
        options.scene = value;
    } else if (option == "--size") {
        auto [width, height] = Split(value, 'x', option);
        options.width = std::max(ReadCount(width, option), 1);
        options.height = std::max(ReadCount(height, option), 1);
    } else if (option == "--safe-area") {
        options.safeArea = ReadInsets(value, option);
    } else if (option == "--quality") {
        options.quality = QualityNamed(value);
    } else if (option == "--partner") {
        options.partner = PartnerNamed(value);
    } else if (option == "--server") {
        options.server = AddressIn(value, option);
    } else if (option == "--trust") {
        options.certificate = value;
    } else if (option == "--frames") {
        options.frames = ReadCount(value, option);
    } else if (option == "--screenshot") {
        options.screenshot = value;
    } else if (IsDeed(option)) {
        options.deeds.push_back(ReadDeed(option, value));
    } else {
        throw OptionError(Format("There is no option {0}.", option));
    }
}

}  // namespace

Options Options::Read(std::span<char*> arguments) {
    constexpr int HeadlessFrames = 60;
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        std::string_view option = arguments[i];
        if (option == "--help" || option == "-h") {
            options.wantsHelp = true;
        } else if (option == "--headless") {
            options.isHeadless = true;
        } else if (option == "--development") {
            options.isDevelopmentBuild = true;
        } else if (option == "--offline") {
            options.isOffline = true;
        } else if (i + 1 < arguments.size()) {
            TakeValue(options, option, arguments[++i]);
        } else {
            throw OptionError(Format("{0} is no option, or lacks its value.", option));
        }
    }
    if (options.isHeadless && !options.frames) options.frames = HeadlessFrames;
    std::ranges::stable_sort(options.deeds, {}, &Deed::frame);
    return options;
}
