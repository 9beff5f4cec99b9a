/*
 * Reads copies of the save from a file or a server, and answers questions about the two copies
 * that can be offered to the player. ReadSaveCopy checks the digest, decodes the payload and
 * demands a career before it hands anything over. The two views are made by one macro and work on
 * the records that PlayerSetting holds beside the live save, so their setters never touch the
 * career being played.
 */
#include "game/net/save/SaveCopies.h"

#include <algorithm>

#include "game/gamedata/GameData.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/OldSaves.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Text.h"

namespace {

int ProgressOf(const Srv::AllSettings& copy) {
    // A copy may come from a build with more matches. With a highest scene of 50, a progress of 60
    // shows as 50.
    return std::min(PZ::ABTest::MaxSceneId(), copy.syncdata().progress());
}

int CountStars(const Srv::AllSettings& copy) {
    const auto& stars = copy.localdata().level_star_records();
    int place = 0, count = 0;
    for (const auto& scene : PZ::GameData::GetScenes()) {
        // A skipped scene takes no place in the star list. With scenes 1, 9 and 2, a highest scene
        // of 5 and the stars 3 and 2, scene 9 is passed over, scene 2 takes the second entry, and
        // the sum is 5.
        if (scene.Id > PZ::ABTest::MaxSceneId()) continue;
        // The list may be shorter than the scenes; those beyond its end add nothing.
        if (place < stars.size()) count += stars[place];
        ++place;
    }
    return count;
}

}   // namespace

/// A record without a career is no copy, however sound its digest: restoring it would make a new player.
bool ReadSaveCopy(std::string_view image, Srv::AllSettings& copy) {
    const auto payload = SaveFile::Payload(image);
    // Decoded into a record of its own, so that a failure at any step leaves the caller's copy as
    // it was. The swap hands the content over only at the end.
    Srv::AllSettings read;
    if (!payload || !OldSaves::Read(*payload, read) || !read.has_syncdata()) return false;
    copy.Swap(&read);
    return true;
}

bool LoadSaveCopy(const std::string& path, Srv::AllSettings& copy) {
    // A file that cannot be read becomes an empty image, which is too short for a digest and fails
    // like a damaged one.
    return ReadSaveCopy(rt::Files::Read(path).value_or(""), copy);
}

// One set of members for each copy
#define SAVE_COPY(View, copy, Easy)                                                   \
    int View::Progress() {                                                            \
        return ProgressOf(copy());                                                    \
    }                                                                                 \
    std::string View::HeroName() {                                                    \
        return copy().syncdata().hero_name();                                         \
    }                                                                                 \
    std::string View::Nationality() {                                                 \
        return copy().syncdata().nationality();                                       \
    }                                                                                 \
    void View::SetNationality(std::string_view nation) {                              \
        copy().mutable_syncdata()->set_nationality(rt::ValidUtf8(nation));            \
    }                                                                                 \
    std::string View::InstanceNationality() {                                         \
        return copy().syncdata().instancenationality();                               \
    }                                                                                 \
    void View::SetInstanceNationality(std::string_view nation) {                      \
        copy().mutable_syncdata()->set_instancenationality(rt::ValidUtf8(nation));    \
    }                                                                                 \
    int View::LevelStarCount() {                                                      \
        return CountStars(copy());                                                    \
    }                                                                                 \
    int View::LastLoginDate() {                                                       \
        return Easy::GetInt(saveKey::lastLoginDate, PlayerSetting::GetCurrentDate()); \
    }

// The macro takes the names of functions, not records, so each call looks at the copy as it is
// then. The last argument must belong to the same copy as the second, or the login date would come
// from another one.
SAVE_COPY(OLData, PlayerSetting::settingOL, EasySaveOL)
SAVE_COPY(ExternalData, PlayerSetting::settingExternal, EasySaveExternal)
