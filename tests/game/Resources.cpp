/*
 * Checks how assets are found and loaded from bundles, packs on request, loose files and WebP
 * pictures. The fixture writes small zip archives and their index into a content folder below the
 * test game's own, before the manager is asked for anything. Tests that need the bundles call
 * `Start`, or go through its first part by hand. What a pack download does is told by a script and
 * moves on as the game is stepped. The manager is a singleton that the fixture only refers to.
 */
#include <gtest/gtest.h>
#include <zip.h>

#include "game/foundation/DeviceUtil.h"
#include "game/foundation/loading/AssetBundleLoader.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/loading/WebPLoader.h"
#include "game/net/save/EasySave.h"
#include "runtime/assets/Bundle.h"
#include "runtime/assets/Files.h"
#include "runtime/draw/Texture.h"
#include "runtime/scene/Template.h"
#include "runtime/services/Script.h"
#include "runtime/ui/Sprite.h"
#include "tests/TestGame.h"

using Common::ResourcesManager;
using State = RemoteAssetLoadTask::State;

namespace {

/// A game with shipped files of its own.
class Resources : public testing::Test {
protected:
    Resources() {
        // The data folder has to be set before a test calls `Initialize`, as the manager is to
        // read these archives and not the shipped ones.
        rt::Folders::SetData(folder);
        // "Main" and "Shared" need each other; "hair" is a pack; "Gone" has no file
        Pack("bundles/bundles", {{"AssetBundleManifest", R"({"Main.package": ["shared.package"],
             "main.package": ["shared.package"], "shared.package": ["main.package"]})"}});
        // The numbers in "rest2Bundle" are positions in "bundles", counted from 0: Lamp has 1 and
        // so lies in "shared", Hair has 2 and lies in "hair". The key "2" under "remote" is such a
        // position too, which makes "hair" the pack.
        Pack("bundles/bundleinfo.package", {{"Assets/Manifest.asset", R"({
             "bundles": ["Main", "shared", "hair", "gone"], "external": [], "remote": {"2": 2},
             "rest2Bundle": {"Assets/Bar.json": 0, "Assets/Lamp.json": 1, "Assets/Hair.json": 2,
                             "Assets/Gone.json": 3, "Assets/Bar.json.meta": 0}})"}});
        Pack("bundles/main.package", {{"Assets/Bar.json", R"({"name": "Bar"})"}});
        Pack("bundles/shared.package", {{"Assets/Lamp.json", R"({"name": "Lamp"})"}});
        Pack("packs/hair.package", {{"Assets/Hair.json", R"({"name": "Hair"})"}});
    }

    // Writes a zip with the given paths and texts. libzip doesn't copy the buffers, and reads them
    // only in `zip_close`; `assets` must therefore live until then, which it does as the caller's
    // argument. ZIP_TRUNCATE drops the content of the empty file written first.
    void Pack(const std::string& file, const std::vector<std::pair<std::string, std::string>>& assets) {
        EXPECT_TRUE(rt::Files::Write(folder + "/" + file, ""));
        zip* archive = zip_open((folder + "/" + file).c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const auto& [path, text] : assets)
            zip_file_add(archive, path.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
        EXPECT_EQ(zip_close(archive), 0);
    }

    /// As the loading screen does.
    void Start() {
        manager.Initialize();
        // `Initialize` only begins the work and the index answers after a frame, so these steps
        // must come before the loader for packs is set.
        game.Step(2);
        manager.SetRemoteAssetBundleLoader(&PlayAssetDeliverLoader::Instance());
    }

    // Must stay above `folder`: members are initialised in the order of declaration, and `folder`
    // is built from this one.
    TestGame game;
    std::string folder = game.Folder() + "/content";
    ResourcesManager& manager = ResourcesManager::Instance();
};

}   // namespace

TEST_F(Resources, BundlesAnswerAFrameAfterTheStartAndTellItOnce) {
    std::string told;
    manager.OnInitialized.AddListener(
        {nullptr, [&](bool success) { told += success && manager.Initialized() ? "ready " : "bad "; }});
    // Called twice here and once more after the start: the repeated calls must not tell the
    // listener again, so `told` holds a single "ready ".
    manager.Initialize();
    manager.Initialize();
    EXPECT_FALSE(manager.IsFileExist("Assets/Bar.json"));
    game.Step(2);
    manager.Initialize();
    // A listener that comes after the event isn't called for it, so "late " must not show up in
    // `told`.
    manager.OnInitialized.AddListener({nullptr, [&](bool) { told += "late "; }});
    game.Step(3);
    EXPECT_EQ(told, "ready ");
    EXPECT_TRUE(manager.IsFileExist("Assets/Bar.json"));
    EXPECT_EQ(manager.LoadPrefab("Assets/Bar")->Tree().Name(),
              "Bar");   // upper case in the list, lower on disk
    EXPECT_EQ(manager.SearchAllFilesInPath("Bar"), std::vector<std::string>{"Assets/Bar.json"});
}

TEST_F(Resources, WhatIsMissingIsNoneAndOneLine) {
    game.ExpectError("ResourcesManager not initialied");
    game.ExpectError("failed to load");
    game.ExpectError("refused path");
    struct Case {
        const char* path;
        bool isStarted;
        const char* line;
    };
    // The order matters: the first two cases need a manager that hasn't started, and `Start` isn't
    // undone between cases. The same missing path gives a different line before and after the
    // start.
    const Case cases[] = {
        {"Assets/Nothing.json", false,
         "ResourcesManager not initialied then can only load file in Resources so failed on "
         "Assets/Nothing.json"},
        {"UI/Nothing.json", false, "failed to load UI/Nothing.json"},
        {"Assets/Nothing.json", true, "failed to load Assets/Nothing.json"},
        {"Assets/Gone.json", true, "failed to load Assets/Gone.json"},
        {"Assets/../../settings.json", true, "failed to load Assets/../../settings.json"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.path);
        if (each.isStarted) Start();
        // Drops what `Start` and the earlier cases have logged, so that the count of 1 belongs to
        // this one load.
        game.Log().Clear();
        EXPECT_FALSE(manager.Load<rt::Template>(each.path));
        EXPECT_EQ(game.Log().Count(each.line), 1);
    }
}

// The atlas and its picture are loose files, which load without `Start`.
TEST_F(Resources, AnAtlasIsLoadedAgainOnceNobodyHoldsIt) {
    const std::string path = "Assets/GameData/SpriteAtlas/ShopEN.spriteatlas";
    const auto picture = rt::EncodePng(rt::Image(4, 2));
    ASSERT_TRUE(rt::Files::Write(folder + "/Assets/GameData/SpriteAtlas/ShopEN.png",
                                 {reinterpret_cast<const char*>(picture.data()), picture.size()}));
    ASSERT_TRUE(rt::Files::Write(folder + "/" + path,
                                 R"({"picture": "Assets/GameData/SpriteAtlas/ShopEN.png", "sprites": {
        "coin": {"area": [2, 0, 2, 1]}}})"));

    EXPECT_FALSE(manager.GetSprite("ShopEN", " "));
    // "Shop" with true leads to the same atlas as "ShopEN"; the next check compares the pointers,
    // so it also shows that a second request shares the loaded object.
    auto atlas = manager.GetSpriteAtlas("Shop", true);
    ASSERT_TRUE(atlas);
    EXPECT_EQ(manager.LoadSpriteAtlas("ShopEN"), atlas);
    EXPECT_FALSE(manager.GetSprite("ShopEN", "missing"));
    // The area is turned into shares of the 4 by 2 picture: x 2/4 = 0.5, y 0, width 2/4 = 0.5,
    // height 1/2 = 0.5.
    EXPECT_EQ(manager.GetSpriteTexture("ShopEN", "coin").second, (rt::Rect{0.5f, 0, 0.5f, 0.5f}));
    EXPECT_EQ(manager.GetSpriteTexture(nullptr).second, rt::Rect{});

    // `old` watches the atlas without owning it and turns false once the atlas is gone. `atlas` is
    // the only owner in this test, so its reset must be enough.
    const rt::Ref<rt::SpriteAtlas> old = atlas.get();
    atlas.reset();
    EXPECT_FALSE(old);   // the caches keep nothing alive
    EXPECT_TRUE(manager.LoadSpriteAtlas("ShopEN"));
}

TEST_F(Resources, APackArrivesOnRequestAndReturnsInTheNextRun) {
    game.ExpectError("accessing MaxSceneId");
    game.ExpectError("failed to load template Assets/Hair");
    Start();
    auto& packs = PlayAssetDeliverLoader::Instance();
    // Never asked for: its assets are missing, and asking for them starts nothing
    EXPECT_FALSE(manager.CheckAssetIsReady("Assets/Hair.json"));
    // `IsExistTask` hands out a pointer through its second argument; the tests read the task only
    // after it has returned true.
    RemoteAssetLoadTask* task = nullptr;
    EXPECT_FALSE(packs.IsExistTask("hair", task));

    game.Script("packs.fetch: progress share=0.5 after 0.5; done after 1");
    // Asked for with the ending ".package" but found as "hair": both names mean the same task.
    packs.Load("hair.package", Common::RemotePackType::on_demand);
    ASSERT_TRUE(packs.IsExistTask("hair", task));
    EXPECT_TRUE(task->IsRunning());
    // While the pack is still on its way the prefab is none and one error is logged, which the
    // second expected error allows for.
    EXPECT_FALSE(manager.LoadPrefab("Assets/Hair"));
    // 15 steps of 0.1 make 1.5, past the 1 at which the script reports the pack as done.
    game.Step(15, 0.1);
    EXPECT_EQ(task->state, State::loaded);
    EXPECT_TRUE(manager.LoadPrefab("Assets/Hair"));
    EXPECT_TRUE(Common::Util::IsAssetsReady("hair"));
    EXPECT_TRUE(RemoteAssetLoaderCommon::IsAssetsLoaded("hair"));
    EXPECT_EQ(rt::ServiceScript::Count("packs.fetch"), 1);
}

TEST_F(Resources, AMarkFromAnEarlierRunLoadsThePackAtTheFirstQuestion) {
    game.ExpectError("accessing MaxSceneId");
    Start();
    // The saved number under the pack's name is the mark that an earlier run had it.
    EasySave::SetInt("hair", 1);
    EXPECT_TRUE(Common::Util::IsAssetsReady("hair"));   // only reads
    EXPECT_EQ(rt::ServiceScript::Count("packs.fetch"), 0);
    // This question answers false but sets the loading off; a few frames later the same question
    // is answered with true, with or without the ending.
    EXPECT_FALSE(RemoteAssetLoaderCommon::IsAssetsLoaded("hair"));
    game.Step(8);
    EXPECT_TRUE(RemoteAssetLoaderCommon::IsAssetsLoaded("hair.package"));
}

TEST_F(Resources, APackHasThreeAttempts) {
    game.ExpectError("Localdata is null");
    game.ExpectError("accessing MaxSceneId");
    game.ExpectError("stadiums");
    struct Case {
        const char* what;
        const char* script;
    };
    const Case cases[] = {
        {"the service fails", "packs.fetch: failed code=-6"},
        {"no Wi-Fi for half a minute", "packs.fetch: waiting\npacks.confirm: allowed after 2"},
        {"the pack is broken", "packs.fetch: done"},
    };
    Start();
    // For the last case: the service reports success, but the file that it delivers can't be
    // opened as an archive.
    ASSERT_TRUE(rt::Files::Write(folder + "/packs/stadiums.package", "no zip"));
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        game.Script(each.script);
        // A loader of its own for each case, so that the failures counted in the case before don't
        // carry over.
        PlayAssetDeliverLoader packs;
        RemoteAssetLoadTask* task = nullptr;
        for (int attempt = 1; attempt <= 5; ++attempt) {
            packs.Load("stadiums", Common::RemotePackType::on_demand);
            // 40 steps of 1 second outlast the half minute without Wi-Fi, so each attempt is over
            // before its state is read.
            game.Step(40, 1);
            ASSERT_TRUE(packs.IsExistTask("stadiums", task));
            EXPECT_EQ(task->state, State::failed);
            EXPECT_FALSE(task->IsRunning());
            // Five requests give the counts 1, 2, 3, 3, 3: after the third failure further
            // requests leave the task failed and count no more.
            EXPECT_EQ(task->failedCount, std::min(attempt, 3));
        }
    }
}

TEST_F(Resources, AFailedSplashPictureIsNoneAndNotTheLastOne) {
    game.ExpectError("no picture missing.webp");
    game.ExpectError("refused picture");
    rt::Image image(2, 2, rt::PixelFormat::Rgb);
    const auto picture = rt::EncodeWebP(image);
    const std::string bytes(reinterpret_cast<const char*>(picture.data()), picture.size());
    ASSERT_TRUE(rt::Files::Write(folder + "/data/splash.webp", bytes));
    // Half of the bytes: the file is there but can't be decoded to the end.
    ASSERT_TRUE(rt::Files::Write(folder + "/data/cut.webp", bytes.substr(0, bytes.size() / 2)));
    Common::WebPLoader::SetAssetsPath(folder + "/data/");

    const auto splash = Common::WebPLoader::LoadWebP("splash.webp");
    ASSERT_TRUE(splash);
    EXPECT_EQ(splash->Width(), 2);
    // The good picture was loaded just before, so a loader that gave back its last result would be
    // noticed. The third name leads to that very file, but is refused because it steps out of the
    // folder.
    for (const char* bad : {"cut.webp", "missing.webp", "../data/splash.webp"})
        EXPECT_FALSE(Common::WebPLoader::LoadWebP(bad)) << bad;
}
