#include <gmock/gmock.h>

#include "platform/app/App.h"
#include "platform/scene/World.h"
#include "platform/videos/VideoPlayer.h"

namespace platform {
using namespace std::string_literals;
using namespace std::string_view_literals;
namespace {

constexpr auto Sample = "assets/Promo/tumblecab/square.webm";  // 9.6 s of 400 x 400
constexpr auto Colours = "tests/platform/videos/colours.mp4";  // a second each of red, green and blue

TEST(VideoTest, ShowsWhatIsDue) {
    auto video = Video::Open(Files::ReadBytes(Sample));
    ASSERT_TRUE(video);
    EXPECT_EQ(video->Width(), 400);
    EXPECT_EQ(video->Height(), 400);
    EXPECT_NEAR(video->Length(), 9.6, 0.2);

    Picture shown(64, 64);
    auto copyAt = [&](double seconds) {
        EXPECT_TRUE(video->Show(seconds, shown));
        return std::vector(shown.Pixels().begin(), shown.Pixels().end());
    };
    auto first = copyAt(0), later = copyAt(5);
    EXPECT_NE(first, later);
    auto version = shown.Version();
    copyAt(5.01);
    EXPECT_EQ(shown.Version(), version) << "the same picture is drawn once";
    EXPECT_EQ(copyAt(0), first);
}

/// The file stores its pictures in another order than they are shown, and has a sound track before them.
TEST(VideoTest, PlaysMp4InTheRightOrder) {
    auto video = Video::Open(Files::ReadBytes(Colours));
    ASSERT_TRUE(video);
    EXPECT_EQ(video->Width(), 64);
    EXPECT_EQ(video->Height(), 48);
    EXPECT_NEAR(video->Length(), 3, 0.01);
    Picture shown(2, 2);
    for (int tenth : {1, 3, 5, 7, 9, 11, 13, 15, 17, 19, 21, 23, 25, 27, 29, 5}) {
        ASSERT_TRUE(video->Show(tenth / 10.0, shown));
        for (int colour = 0; colour < 3; ++colour)
            EXPECT_EQ(shown.Pixels()[static_cast<size_t>(colour)] > 200, colour == tenth / 10) << tenth;
    }
}

std::string BigEndian(uint32_t value, int size = 4) {
    std::string bytes;
    while (size-- > 0) bytes += static_cast<char>(value >> (8 * size));
    return bytes;
}
std::string Box(const std::string& name, const std::string& content) {
    return BigEndian(static_cast<uint32_t>(content.size()) + 8) + name + content;
}

/// An MP4 that repeats one picture, 2064 x 16 pixels. Its header may state another size.
std::vector<std::byte> MakeMp4(uint32_t pictures, uint32_t picturesPerSecond, uint32_t width = 64,
                               uint32_t height = 16) {
    constexpr std::string_view Sets[] = {"\x67\x42\xc0\x1f\x8c\x8d\x40\x10\x3d\0\xf0\x88\x46\xa0"sv,
                                         "\x68\xce\x3c\x80"sv};
    auto picture = "\x65\xb8\0\x04\0\0\x17"s + std::string(129, '\x93') + '\xc0';
    auto sample = BigEndian(static_cast<uint32_t>(picture.size())) + picture;
    std::string samples;
    for (uint32_t i = 0; i < pictures; ++i) samples += sample;

    const std::string flags(4, '\0');
    auto setup = flags + '\x03';  // lengths take four bytes
    for (auto set : Sets)
        setup += '\x01' + BigEndian(static_cast<uint32_t>(set.size()), 2) + std::string(set);
    auto kind = std::string(24, '\0') + BigEndian(width, 2) + BigEndian(height, 2) + std::string(50, '\0');
    auto table = Box("stsd", flags + BigEndian(1) + Box("avc1", kind + Box("avcC", setup))) +
                 Box("stsz", flags + BigEndian(static_cast<uint32_t>(sample.size())) + BigEndian(pictures)) +
                 Box("stco", flags + BigEndian(1) + BigEndian(8)) +  // behind the header of "mdat"
                 Box("stsc", flags + BigEndian(1) + BigEndian(1) + BigEndian(pictures) + BigEndian(1)) +
                 Box("stts", flags + BigEndian(1) + BigEndian(pictures) + BigEndian(1));
    auto media = Box("mdhd", std::string(12, '\0') + BigEndian(picturesPerSecond) + BigEndian(pictures)) +
                 Box("hdlr", flags + flags + "vide") + Box("minf", Box("stbl", table));
    auto file = Box("mdat", samples) + Box("moov", Box("trak", Box("mdia", media)));
    auto bytes = std::as_bytes(std::span(file));
    return {bytes.begin(), bytes.end()};
}

TEST(VideoTest, RefusesTooManyPicturesAtOnce) {
    EXPECT_TRUE(Video::Open(MakeMp4(1000, 300)));
    EXPECT_FALSE(Video::Open(MakeMp4(1000, 301)));
    EXPECT_TRUE(Video::Open(MakeMp4(1000, 60, 1920, 1080)));
    EXPECT_TRUE(Video::Open(MakeMp4(1000, 66, 1920, 1080))) << "some telephones record irregularly";
    EXPECT_FALSE(Video::Open(MakeMp4(1000, 67, 1920, 1080)));
    EXPECT_FALSE(Video::Open(MakeMp4(300, 1'000'000, 2048, 2048))) << "all at one moment";
}

TEST(VideoTest, RefusesPicturesThatAreLargerThanTheHeaderSays) {
    auto video = Video::Open(MakeMp4(1, 1));
    ASSERT_TRUE(video);
    EXPECT_EQ(video->Width(), 64);
    Picture shown(8, 8);
    EXPECT_FALSE(video->Show(0, shown));
}

/// A file that is cut off or changed anywhere may fail to play, but must not crash.
TEST(VideoTest, BearsDamagedFiles) {
    for (auto path : {"assets/Promo/tumblecab/end.webm", Colours}) {
        auto file = Files::ReadBytes(path);
        Picture shown(8, 8);
        for (size_t at = 0; at < file.size(); at += 1 + file.size() / 150) {
            auto damaged = file;
            damaged[at] ^= std::byte{0xFF};
            if (auto video = Video::Open(damaged)) video->Show(1, shown);
            if (auto video = Video::Open(std::span(file).first(at))) video->Show(1, shown);
        }
    }
    EXPECT_FALSE(Video::Open({}));
}

TEST(VideoPlayerTest, TellsItsEndAndMayBeginAnew) {
    AppSetup setup({});
    setup.time = std::make_unique<ManualTime>();
    auto& time = static_cast<ManualTime&>(*setup.time);
    App app(std::move(setup));
    auto player = World::Current().Create("Player")->Add<VideoPlayer>();
    player->target = std::make_shared<Picture>(16, 16);
    int ends = 0;
    player->Ended.Add([&] { ++ends; });
    auto pass = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            time.Advance(std::chrono::milliseconds(200));
            app.BeginFrame();
            app.EndFrame();
        }
    };

    EXPECT_FALSE(player->Play("assets/Core/config.json"));
    ASSERT_TRUE(player->Play("assets/Promo/tumblecab/video_portrait.webm"));
    pass(10);
    EXPECT_EQ(ends, 0) << "it takes 2.4 s";
    pass(10);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(player->IsPlaying());

    player->isLooping = true;
    player->Play("assets/Promo/tumblecab/video_portrait.webm");
    pass(30);
    EXPECT_EQ(ends, 3);
    EXPECT_TRUE(player->IsPlaying());
}

}  // namespace
}  // namespace platform
