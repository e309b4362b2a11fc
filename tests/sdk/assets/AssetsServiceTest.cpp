#include "platform/core/Text.h"
#include "sdk/assets/AssetsService.h"
#include "tests/sdk/assets/AssetsTest.h"

namespace Veltrane::Assets {
namespace {

constexpr auto Poster =
    R"({ "identifier": "poster", "defaultVariant": { "serverRelativePath": "/art/poster" } })";
constexpr auto PosterVersion2 = R"({ "identifier": "poster", "defaultVariant":
    { "serverRelativePath": "art/poster", "requiredVersion": 2 } })";
constexpr auto City = R"({ "identifier": "city", "variants": [
    { "identifier": "low", "serverRelativePath": "low" }, { "identifier": "hd", "serverRelativePath": "hd" }] })";

class AssetsServiceTest : public AssetsTest {};

TEST_F(AssetsServiceTest, FetchesAConfiguredPictureOnce) {
    reply = PngReply(3);
    Start(Poster);
    std::vector<float> progress;
    int ends = 0;
    auto request = service->LoadTexture(
        "poster", [&](ITextureRequest&) { ++ends; },
        [&](ITextureRequest& now) { progress.push_back(now.Progress()); });
    EXPECT_EQ(request->State(), AssetRequestState::Downloading);
    EXPECT_TRUE(service->IsDownloadingResource("poster"));
    EXPECT_EQ(service->GetCurrentDownloadRequest("poster"), request);
    Settle();
    EXPECT_TRUE(request->IsSuccessful()) << request->Error();
    EXPECT_EQ(WidthOf(request), 3);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(progress.back(), 1);
    EXPECT_FALSE(service->IsDownloadingResource("poster"));
    EXPECT_EQ(server.Calls().back().target, "/art/poster");
    EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("poster.meta", "poster.png"));
    EXPECT_EQ(Files::ReadText(PathTo("AssetBundles/poster.meta")),
              R"({"fileVersion":1,"mimeType":"image/png","fileExtension":".png"})");

    Start(Poster);  // the next run loads the picture from the cache
    EXPECT_TRUE(service->IsResourceUpToDate("poster"));
    EXPECT_EQ(service->GetCachedResourcePath("poster"), PathTo("AssetBundles/poster.png"));
    EXPECT_EQ(WidthOf(service->LoadTexture("poster")), 3);
    EXPECT_EQ(server.Calls().size(), 1u);

    service->DeleteCachedResource("poster");
    EXPECT_FALSE(service->IsResourceUpToDate("poster"));
    EXPECT_FALSE(std::filesystem::exists(PathTo("AssetBundles")));
}

TEST_F(AssetsServiceTest, EndsThoughAListenerFails) {
    reply = PngReply(3);
    Start(Poster);
    int ends = 0;
    auto request = service->LoadTexture(
        "poster", [&](ITextureRequest&) { ++ends; },
        [](ITextureRequest&) { throw std::runtime_error("no"); });
    Settle();
    EXPECT_TRUE(request->IsDone());
    EXPECT_EQ(ends, 1);
}

TEST_F(AssetsServiceTest, CanBeCancelledByItsOwnProgress) {
    reply = PngReply(3);
    Start(Poster);
    std::vector<int32_t> ends;
    auto request = service->LoadTexture(
        "poster", [&](ITextureRequest& now) { ends.push_back(now.StatusCode()); },
        [](ITextureRequest& now) { now.CancelDownload(); });
    Settle();
    EXPECT_THAT(ends, ElementsAre(Status::ClientClosedRequest, Status::WebRequestCanceled));
    EXPECT_FALSE(service->IsResourceUpToDate("poster"));
}

TEST_F(AssetsServiceTest, ReplacesAnOldPicture) {
    reply = PngReply(1);
    Start(Poster);
    service->LoadTexture("poster");
    Settle();

    Start(PosterVersion2);
    reply = {.status = 503};
    auto request = service->LoadTexture("poster");
    Settle();
    EXPECT_EQ(request->StatusCode(), Status::ServerError);
    // The earlier file is kept.
    EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("poster.meta", "poster.png"));

    reply = {.body = Png(2), .headers = {{"Content-Type", "image/jpeg"}}};
    request = service->LoadTexture("poster");
    Settle();
    EXPECT_EQ(WidthOf(request), 2);
    EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("poster.jpg", "poster.meta"));
    EXPECT_TRUE(service->IsResourceUpToDate("poster"));
    Start(Poster);
    EXPECT_TRUE(service->IsResourceUpToDate("poster")) << "a newer one will do";
}

TEST_F(AssetsServiceTest, ChoosesAVariant) {
    reply = {.body = "a file"};
    Start(City);
    EXPECT_THROW(service->LoadTexture("town"), ArgumentError);
    EXPECT_THROW(service->LoadTexture({"city", "4k"}), ArgumentError);
    EXPECT_THROW(service->LoadTexture("city"), ArgumentError);
    service->AddDefaultVariant("hd");
    float progress = 0;
    int ends = 0;
    service->DownloadResource("city", [&](float share) { progress = share; }, [&](auto&) { ++ends; });
    service->DownloadResource({"city", "low"});
    EXPECT_TRUE(service->IsDownloadingResource({"city", "hd"}));
    Settle();
    EXPECT_EQ(progress, 1);
    EXPECT_EQ(ends, 1);
    EXPECT_THAT(FilesBelow("AssetBundles"),
                ElementsAre("city", "city/hd", "city/hd.meta", "city/low", "city/low.meta"));
}

TEST_F(AssetsServiceTest, DownloadsAVariantOnceAtATime) {
    reply = PngReply(1);
    Start(Poster);
    auto first = service->LoadTexture("poster");
    auto second = service->LoadTexture("poster");
    EXPECT_TRUE(second->IsDone());
    EXPECT_EQ(second->StatusCode(), Status::AlreadyDownloading);
    int32_t status = 0;
    service->DownloadResource("poster", {}, {}, [&](auto& file) { status = file.StatusCode(); });
    EXPECT_EQ(status, Status::AlreadyDownloading);
    Settle();
    EXPECT_TRUE(first->IsSuccessful());
    std::string path;
    service->DownloadResource("poster", {}, [&](auto& file) { path = file.DestinationPath(); });
    EXPECT_EQ(path, PathTo("AssetBundles/poster.png"));
}

TEST_F(AssetsServiceTest, TellsACancelledDownloadTwice) {
    reply = {.body = Png(1), .sending = HttpReply::Sending::Stalled};
    Start(Poster);
    std::vector<int32_t> ends;
    service->CancelDownload("poster");
    EXPECT_TRUE(Logged("There is no asset download request being active for the resource: poster."));
    auto request =
        service->LoadTexture("poster", [&](ITextureRequest& ended) { ends.push_back(ended.StatusCode()); });
    service->CancelDownload("poster");
    EXPECT_EQ(request->Error(), "Client closed the request.");
    Settle();
    EXPECT_THAT(ends, ElementsAre(Status::ClientClosedRequest, Status::WebRequestCanceled));
    EXPECT_FALSE(service->IsDownloadingResource("poster"));
    EXPECT_THAT(FilesBelow(""), IsEmpty());
}

TEST_F(AssetsServiceTest, FillsRequestsOfTheCallersOwnAndCancelsAllAtOnce) {
    reply = {.body = Png(1), .sending = HttpReply::Sending::Stalled};
    Start(std::string(Poster) + "," + City);
    auto& assets = dynamic_cast<AssetsService&>(*service);
    auto poster = std::make_shared<TextureRequest>();
    auto city = std::make_shared<BundleRequest>();
    assets.LoadTexture(poster, "poster");
    assets.LoadBundle(city, {"city", "hd"});
    EXPECT_EQ(service->GetCurrentDownloadRequest("poster"), poster);
    assets.CancelAllDownloads();
    EXPECT_EQ(poster->StatusCode(), Status::ClientClosedRequest);
    EXPECT_EQ(city->StatusCode(), Status::ClientClosedRequest);
    Settle();
    EXPECT_FALSE(service->IsDownloadingResource("poster"));

    Config::AssetsResourceVariant variant;
    EXPECT_EQ(assets.GetServerConfig(variant)->url, server.Url() + "/");
    variant.customServerConfig = std::make_shared<Config::AssetsServerConfig>("http://own");
    EXPECT_EQ(assets.GetServerConfig(variant)->url, "http://own");
}

TEST_F(AssetsServiceTest, StaysCancelledWhenTheFileWasThereAlready) {
    reply = PngReply(1);
    Start(Poster);
    auto request = service->LoadTexture("poster");
    MainThread::Current().WaitForBackground();
    request->CancelDownload();
    Settle();
    EXPECT_FALSE(request->IsSuccessful());
    EXPECT_FALSE(request->LoadedTexture());
    EXPECT_THAT(FilesBelow(""), IsEmpty());
}

TEST_F(AssetsServiceTest, TellsWhyADownloadFailed) {
    using Sending = HttpReply::Sending;
    struct Case {
        HttpReply reply;
        int32_t status;
    };
    for (auto& [answer, status] :
         {Case{{.status = 404}, Status::BadWebRequest}, Case{{.status = 500}, Status::ServerError},
          Case{{.body = Png(1), .sending = Sending::Stalled}, Status::UnknownError},
          Case{{.body = Png(1), .sending = Sending::Broken}, Status::UnknownError},
          Case{{.body = "text"}, Status::ResourceLoadFailed}}) {
        Start(Poster);
        reply = answer;
        auto request = service->LoadTexture("poster");
        Settle();
        EXPECT_TRUE(request->IsDone());
        EXPECT_FALSE(request->IsSuccessful());
        EXPECT_EQ(request->StatusCode(), status) << request->Error();
    }
}

TEST_F(AssetsServiceTest, TakesAShippedCopyThatIsNewEnough) {
    auto resourceWith = [](int version) {
        return Format(R"({{ "identifier": "poster", "defaultVariant": {{ "requiredVersion": 2,
            "streamingAssetsPath": "poster.png", "versionInStreamingAssets": {0}, "serverRelativePath": "p" }} }})",
                      version);
    };
    Files::Write(folder / "streaming" / "poster.png", Png(5));
    reply = PngReply(6);
    Start(resourceWith(3));
    EXPECT_EQ(WidthOf(service->LoadTexture("poster")), 5);
    EXPECT_TRUE(Logged("version in streaming assets is higher than required."));
    Files::Write(folder / "streaming" / "poster.png", "no picture");
    EXPECT_FALSE(service->LoadTexture("poster")->IsSuccessful());
    EXPECT_TRUE(Files::Exists(folder / "streaming" / "poster.png")) << "only cached files are deleted";
    Start(resourceWith(1));
    auto request = service->LoadTexture("poster");
    Settle();
    EXPECT_EQ(WidthOf(request), 6);
}

TEST_F(AssetsServiceTest, LoadsBundlesFromDiskAndMemory) {
    constexpr auto Sounds = R"({ "identifier": "sounds", "defaultVariant":
        { "resourceName": "cityBundle", "serverRelativePath": "s" } })";
    WriteBundle(folder / "made", "cityBundle", {{"assets/horn.ogg", "tut"}});
    reply = {.body = Files::ReadText(folder / "made")};
    Start(Sounds);
    auto request = service->LoadBundle("sounds");
    Settle();
    ASSERT_TRUE(request->IsSuccessful()) << request->Error();
    EXPECT_THAT(request->Bundle()->AssetNames(), ElementsAre("assets/horn.ogg"));

    auto again = service->LoadBundle("sounds");
    EXPECT_EQ(again->Bundle(), request->Bundle());
    auto twice = service->LoadTemporaryBundle(server.Url("/s"), 1);
    Settle();
    EXPECT_EQ(twice->StatusCode(), Status::ResourceLoadFailed);
    EXPECT_FALSE(twice->Bundle());
}

TEST_F(AssetsServiceTest, TellsHowFarABundleIsWhileItLoadsFromDisk) {
    WriteBundle(folder / "made", "b", {{"a", "1"}, {"b", "2"}});
    reply = {.body = Files::ReadText(folder / "made")};
    Start();
    service->DownloadTemporaryResource(server.Url("/b"), 1, {}, {}, {});
    Settle();
    std::vector<float> whileLoading;
    auto request = service->LoadTemporaryBundle(server.Url("/b"), 1, {}, [&](IBundleRequest& now) {
        if (now.State() == AssetRequestState::Loading && !now.Bundle())
            whileLoading.push_back(now.Progress());
    });
    ASSERT_FALSE(whileLoading.empty());
    EXPECT_LT(whileLoading.front(), 1);
    Settle();
    EXPECT_TRUE(request->Bundle());
    auto told = whileLoading.size();
    Settle();
    EXPECT_EQ(whileLoading.size(), told);
}

TEST_F(AssetsServiceTest, EndsABundlesLoadWithTheSdk) {
    WriteBundle(folder / "made", "b", {{"a", "1"}});
    reply = {.body = Files::ReadText(folder / "made")};
    Start();
    service->DownloadTemporaryResource(server.Url("/b"), 1, {}, {}, {});
    Settle();
    int ends = 0;
    auto request = service->LoadTemporaryBundle(server.Url("/b"), 1, [&](IBundleRequest&) { ++ends; });
    EXPECT_EQ(request->State(), AssetRequestState::Loading);
    Core::Deinitialize();
    Settle();
    EXPECT_TRUE(request->IsDone());
    EXPECT_FALSE(request->IsSuccessful());
    EXPECT_FALSE(request->Bundle());
    EXPECT_EQ(ends, 1);
}

TEST_F(AssetsServiceTest, AsksAgainForWhatCameDamaged) {
    WriteBundle(folder / "made", "b", {{"a", "1"}});
    Start(Poster);
    reply = {.body = "<html>Please log in</html>", .headers = {{"Content-Type", "text/html"}}};
    service->LoadTexture("poster");
    service->LoadTemporaryBundle(server.Url("/b"), 1);
    Settle();
    reply = PngReply(4);
    auto texture = service->LoadTexture("poster");
    Settle();
    reply = {.body = Files::ReadText(folder / "made")};
    auto bundle = service->LoadTemporaryBundle(server.Url("/b"), 1);
    Settle();
    EXPECT_EQ(WidthOf(texture), 4);
    EXPECT_TRUE(bundle->Bundle());
}

// Temporary resources

TEST_F(AssetsServiceTest, KeepsAPictureOfAUrl) {
    auto url = server.Url("/ads/logo.v2.png?size=1.5");
    reply = PngReply(1);
    Start();
    auto request = service->LoadTemporaryTexture(url, 1);
    Settle();
    EXPECT_EQ(WidthOf(request), 1);
    auto path = service->GetCachedTemporaryResourcePath(url);
    ASSERT_TRUE(path);
    EXPECT_TRUE(path->ends_with(".png"));

    reply = PngReply(2);
    EXPECT_EQ(WidthOf(service->LoadTemporaryTexture(url, 1)), 1);
    request = service->LoadTemporaryTexture(url, 2);
    Settle();
    EXPECT_EQ(WidthOf(request), 2);
    EXPECT_EQ(service->GetCachedTemporaryResourcePath(url), path);
    EXPECT_EQ(FilesBelow("Temp").size(), 2u);
    EXPECT_TRUE(service->IsTemporaryResourceUpToDate(url, 1));
    EXPECT_FALSE(service->IsTemporaryResourceUpToDate(url, 3));

    service->DeleteTemporaryResource(url);
    EXPECT_FALSE(service->GetCachedTemporaryResourcePath(url));
    EXPECT_THAT(FilesBelow(""), IsEmpty());
}

TEST_F(AssetsServiceTest, LetsDownloadsOfOneUrlOverlap) {
    auto url = server.Url("/page?" + std::string(400, 'q'));  // longer than a file name can be
    reply = {.body = "page", .headers = {{"Content-Type", "text/html"}}};
    Start();
    std::vector<std::string> paths;
    std::vector<std::string> errors;
    for (int i = 0; i < 5; ++i) {
        service->DownloadTemporaryResource(
            url, 1, {}, [&](auto& file) { paths.push_back(file.DestinationPath()); },
            [&](auto& file) { errors.push_back(file.Error()); });
    }
    Settle();
    EXPECT_THAT(errors, IsEmpty());
    ASSERT_EQ(paths.size(), 5u);
    for (auto& path : paths) EXPECT_EQ(path, paths[0]);
    EXPECT_EQ(Files::ReadText(paths[0]), "page");
    EXPECT_EQ(FilesBelow("Temp").size(), 2u);
}

TEST_F(AssetsServiceTest, RefusesAnEmptyUrl) {
    Start();
    std::string error;
    service->DownloadTemporaryResource("", 1, {}, {}, [&](auto& file) { error = file.Error(); });
    EXPECT_EQ(error, "Request failed during processing.");
    EXPECT_TRUE(log.Has(LogLevel::Error, "Invalid url ``."));
}

// The cache at start-up

TEST_F(AssetsServiceTest, TellsItsEndWhateverTheDiskSays) {
    // Longer than a file name can be.
    Start(R"({ "identifier": ")" + std::string(300, 'x') + R"(", "defaultVariant": {} })");
    Files::Write(PathTo("Temp"), "a file where the folder should be");
    int ends = 0;
    auto configured = service->LoadTexture(std::string(300, 'x'), [&](auto&) { ++ends; });
    auto temporary = service->LoadTemporaryTexture(server.Url(), 1, [&](auto&) { ++ends; });
    Settle();
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(configured->StatusCode(), Status::ResourceSaveFailed);
    EXPECT_EQ(temporary->StatusCode(), Status::ResourceSaveFailed);
    EXPECT_FALSE(service->IsDownloadingResource(std::string(300, 'x')));
}

TEST_F(AssetsServiceTest, ForgetsTemporaryFilesThatNobodyUses) {
    auto ofSixDays = server.Url("/six"), ofEightDays = server.Url("/eight"), used = server.Url("/used");
    Start();
    for (auto& url : {ofSixDays, ofEightDays, used}) service->DownloadTemporaryResource(url, 1, {}, {}, {});
    Settle();
    auto age = [&](const std::string& url, int days) {
        auto time = Clock::Current().UtcNow().ticks - std::chrono::hours(24 * days);
        Files::SetLastUse(*service->GetCachedTemporaryResourcePath(url), {time});
    };
    age(ofSixDays, 6);
    age(ofEightDays, 8);
    age(used, 8);
    service->DownloadTemporaryResource(used, 1, {}, {}, {});  // a resource that is requested counts as used
    Start();
    EXPECT_TRUE(service->GetCachedTemporaryResourcePath(ofSixDays));
    EXPECT_FALSE(service->GetCachedTemporaryResourcePath(ofEightDays));
    EXPECT_TRUE(service->GetCachedTemporaryResourcePath(used));
}

TEST_F(AssetsServiceTest, ForgetsWhatIsNoLongerConfigured) {
    Start(std::string(Poster) + "," + City);
    service->DownloadResource("poster");
    service->DownloadResource({"city", "low"});
    Settle();
    Start(Poster);
    EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("poster", "poster.meta"));
}

TEST_F(AssetsServiceTest, StartsWithADamagedCache) {
    constexpr auto Good = R"({"fileVersion":1,"mimeType":"","fileExtension":""})";
    for (std::string damage :
         {"", "{", "[[[[", "none", "{}", "\"\"", R"({"fileVersion":{},"fileExtension":[]})",
          R"({"fileVersion":1,"fileExtension":"/../../outside"})",
          R"({"fileVersion":1,"fileExtension":".gif"})"}) {
        Files::Write(PathTo("outside"), "mine");
        Files::Write(PathTo("AssetBundles/poster.meta"), damage);
        Files::Write(PathTo("AssetBundles/poster.png"), Png(1));
        Files::Write(PathTo("Temp/a.meta_1.meta"), Good);
        Files::Write(PathTo("Temp/a.meta_1"), "fine");
        Files::Write(PathTo("Temp/b_1.meta"), std::string(50, '\0'));
        Files::Write(PathTo("Temp/b_1"), "b");
        Start(Poster);
        EXPECT_FALSE(service->IsResourceUpToDate("poster")) << damage;
        EXPECT_THAT(FilesBelow(""), ElementsAre("Temp", "Temp/a.meta_1", "Temp/a.meta_1.meta", "outside"))
            << damage;
    }
}

TEST_F(AssetsServiceTest, SurvivesARefreshThatWasKilled) {
    for (auto extension : {".png", ".jpg"}) {  // the new file was there, its sidecar not yet
        reply = PngReply(1);
        Start(Poster);
        service->DeleteCachedResource("poster");
        service->LoadTexture("poster");
        Settle();
        Files::Write(PathTo(std::string("AssetBundles/poster") + extension), Png(2));

        Start(Poster);
        EXPECT_NE(WidthOf(service->LoadTexture("poster")), 0);
        Start(PosterVersion2);
        reply = PngReply(3);
        auto request = service->LoadTexture("poster");
        Settle();
        EXPECT_EQ(WidthOf(request), 3);
        EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("poster.meta", "poster.png"));
    }
}

TEST_F(AssetsServiceTest, ClearsUpAfterKilledDownloads) {
    for (auto path : {"Temp/.new-0", "Temp/logo_1.7.partial", "Temp/logo_1.png", "AssetBundles/city/hd.jpg",
                      "AssetBundles/city/.new-3"}) {
        Files::Write(PathTo(path), "half");
    }
    Start();
    EXPECT_THAT(FilesBelow("Temp"), IsEmpty());
    EXPECT_THAT(FilesBelow("AssetBundles"), IsEmpty());
}

TEST_F(AssetsServiceTest, MovesFilesOfTheOlderLayout) {
    auto writeOlder = [&](int version) {
        Files::Write(PathTo("AssetBundles/art/poster"), Png(version));
        Files::Write(PathTo("AssetBundles/art/poster.meta"), Format(R"({{"fileVersion":{0}}})", version));
    };
    reply = PngReply(1);
    Start(Poster);
    service->LoadTexture("poster");
    Settle();
    writeOlder(2);
    Start(PosterVersion2);
    EXPECT_EQ(WidthOf(service->LoadTexture("poster")), 2);  // the moved file replaces the outdated one
    EXPECT_EQ(server.Calls().size(), 1u);
    EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("poster", "poster.meta"));
}

TEST_F(AssetsServiceTest, MovesFilesWhereTheirOldNameIsInTheWay) {
    auto writeOlder = [&](const std::string& path) {
        Files::Write(PathTo("AssetBundles/" + path), Png(1));
        Files::Write(PathTo("AssetBundles/" + path + ".meta"), R"({"fileVersion":1})");
    };
    reply = PngReply(2);
    writeOlder("city/phone");  // its folder has the name that the new file needs
    Start(R"({ "identifier": "city", "defaultVariant": { "serverRelativePath": "city/phone" } })");
    EXPECT_EQ(WidthOf(service->LoadTexture("city")), 1);
    EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("city", "city.meta"));

    // Now the file has the name that the new folder needs.
    Start(R"({ "identifier": "city", "variants": [{ "identifier": "hd", "serverRelativePath": "city" }] })");
    EXPECT_EQ(WidthOf(service->LoadTexture({"city", "hd"})), 1);
    EXPECT_THAT(FilesBelow("AssetBundles"), ElementsAre("city", "city/hd", "city/hd.meta"));

    // An outdated file only has to be deleted.
    Start(R"({ "identifier": "city", "defaultVariant": { "serverRelativePath": "city/hd",
        "requiredVersion": 2 } })");
    service->LoadTexture("city");
    Settle();
    EXPECT_EQ(WidthOf(service->LoadTexture("city")), 2);
}

// Paths

TEST_F(AssetsServiceTest, NamesFilesAsTheyAlwaysWere) {
    EXPECT_EQ(AssetsUtility::GetTemporaryCachePathForUrl(""), "Temp/_371857150");
    EXPECT_EQ(AssetsUtility::GetTemporaryCachePathForUrl("http://x/a.b.png"), "Temp/a.b_2017101129");
    EXPECT_EQ(AssetsUtility::GetFilePathInCache("/a/b"), "AssetBundles/a/b");
    EXPECT_EQ(AssetsUtility::GetFilePathInCache("../../a"), "AssetBundles/a");
    EXPECT_EQ(AssetsUtility::CombineUri("http://x//", "//a"), "http://x/a");
    EXPECT_THROW(AssetsUtility::CombineUri("", "a"), ArgumentError);
}

}  // namespace
}  // namespace Veltrane::Assets
