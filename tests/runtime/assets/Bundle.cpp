/*
 * Writes a real zip file with libzip, opens it as a bundle and reads its asset back through
 * rt::Content. The bundle object's life decides what Content can find, so the handle must be kept
 * while reading. Two kinds of damage are told apart: a file that cannot be opened at all, and one
 * that opens but fails when its asset is read. The last test checks that paths cannot climb out of
 * the data folder.
 */
#include "runtime/assets/Bundle.h"

#include <gtest/gtest.h>
#include <zip.h>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "tests/TestGame.h"

namespace {

/// A bundle with one asset of 100,000 letters that do not compress.
std::string WriteBundle(const std::string& file) {
    std::string content;
    // The multiplication wraps at 32 bits, and the top byte of each value becomes one letter.
    for (uint32_t letter = 1; content.size() < 100000; letter = letter * 1664525 + 1013904223)
        content += static_cast<char>(letter >> 24);
    zip* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    // libzip does not copy the buffer and reads it in zip_close, so content must outlive that
    // call.
    zip_file_add(archive, "Assets/a.bytes", zip_source_buffer(archive, content.data(), content.size(), 0), 0);
    EXPECT_EQ(zip_close(archive), 0);
    return content;
}

}   // namespace

TEST(Bundle, AnswersByPathWhileSomebodyHoldsIt) {
    TestGame game;
    const std::string file = game.Folder() + "/a.bundle", content = WriteBundle(file);

    EXPECT_FALSE(rt::Content::Has("Assets/a.bytes"));
    auto bundle = rt::Bundle::Open(file);
    ASSERT_TRUE(bundle);
    EXPECT_EQ(rt::Content::Read("Assets/a.bytes"), content);

    bundle.reset();
    EXPECT_THROW(rt::Content::Read("Assets/a.bytes"), rt::DataError);
}

TEST(Bundle, DamageIsAnErrorAndNeverHalfAnAsset) {
    TestGame game;
    game.ExpectError("a.bundle: ");
    const std::string file = game.Folder() + "/a.bundle";
    WriteBundle(file);
    std::string bytes = *rt::Files::Read(file);

    // A zip keeps its directory at the end, so half a file has none and cannot be opened.
    ASSERT_TRUE(rt::Files::Write(file, bytes.substr(0, bytes.size() / 2)));
    EXPECT_FALSE(rt::Bundle::Open(file));
    EXPECT_EQ(game.Log().Count(file), 1);

    // This byte lies in the asset's data and the directory stays whole. Opening therefore
    // succeeds, and the damage shows on reading.
    bytes[50000] ^= 1;
    ASSERT_TRUE(rt::Files::Write(file, bytes));
    const auto spoiled = rt::Bundle::Open(file);
    ASSERT_TRUE(spoiled);
    EXPECT_THROW(rt::Content::Read("Assets/a.bytes"), rt::DataError);
}

TEST(Content, NoPathLeadsOutOfWhatShips) {
    TestGame game;
    rt::Folders::SetData(game.Folder() + "/content");
    ASSERT_TRUE(rt::Files::Write(game.Folder() + "/content/Scenes/Boot.json", "{}"));
    ASSERT_TRUE(rt::Files::Write(game.Folder() + "/secret", "s"));

    EXPECT_EQ(rt::Content::Read("Scenes/Boot"), "{}");   // code leaves the ending out
    for (const std::string path : {"../secret", "Scenes/../../secret"})
        EXPECT_FALSE(rt::Content::Has(path)) << path;
    EXPECT_FALSE(rt::Content::Has(game.Folder() + "/secret"));
}
