/*
 * Fills the cards with a short account of a career and turns a confirmed copy into the save. Each
 * source is first reduced to a CareerSummary, and Fill writes that to whichever card it is given.
 * A derived window calls Confirm first and AdoptConfirmed later; if the game quits in between with
 * the window still open, Quitting takes the same path. A copy that is adopted ends the running
 * game.
 */
#include "game/platform/cloud/RecordsWindow.h"

#include <utility>

#include "game/foundation/DeviceUtil.h"
#include "game/foundation/GameTime.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/ReplacedCareer.h"
#include "game/net/save/SaveCopies.h"
#include "game/net/save/SaveKeys.h"
#include "game/platform/cloud/CloudAlert.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/texts/DateText.h"
#include "runtime/device/AppLife.h"

namespace {

struct CareerSummary {
    std::optional<ProfilePicInfo> portrait;   // none: the hero as he is
    std::string nation, name;
    int level, stars, date;
};

/// A restored copy that nobody has gone on with yet is as old as it was: the start counts today as played.
int LastDayOfSave() {
    // OLData is read only after LoadFromOL has succeeded. Otherwise the day comes from the save,
    // or is the current date where none is stored.
    if (ReplacedCareer::IsWaiting() && SaveOnServer::LoadFromOL()) return OLData::LastLoginDate();
    return EasySave::GetInt(saveKey::lastLoginDate, PlayerSetting::GetCurrentDate());
}

CareerSummary SummaryOfSave() {
    // Mended before the summary reads it, so the card gets the corrected nation. A nation counts
    // as unusable when no sprite is found for it.
    if (!FlagHelper::GetNationSprite(PlayerSetting::Nationality()))
        PlayerSetting::SetNationality(PZ::GameData::NationByPlace());
    return {std::nullopt,
            PlayerSetting::Nationality(),
            PZ::GameData::HeroName(),
            GameProgress::Progress(),
            PZ::Utils::GetAllLevelStarRecordCount(),
            LastDayOfSave()};
}

template <class Copy>
CareerSummary SummaryOf() {
    // A copy borrows the missing nation from the save, whereas the save gets its own by place.
    if (!FlagHelper::GetNationSprite(Copy::Nationality())) Copy::SetNationality(PlayerSetting::Nationality());
    // Checked separately, because one of the two nations can lack a flag while the other has one.
    if (!FlagHelper::GetNationSprite(Copy::InstanceNationality()))
        Copy::SetInstanceNationality(PlayerSetting::InstanceNationality());
    const std::string name = Copy::HeroName().empty() ? PZ::GameData::DefaultName : Copy::HeroName();
    return {Copy::ProfilePicInfo(), Copy::Nationality(),    name,
            Copy::Progress(),       Copy::LevelStarCount(), Copy::LastLoginDate()};
}

}   // namespace

struct RecordsWindow::Card {
    rt::Ref<ProfilePic> pic;
    rt::Ref<rt::UiImage> nation;
    rt::Ref<rt::UiText> name, level, star, date;
};

void RecordsWindow::Describe(rt::Fields<RecordsWindow>& saved) {
    saved("closeBtn", &RecordsWindow::closeBtn);
    saved("confirmBtn", &RecordsWindow::confirmBtn);
    saved("desc", &RecordsWindow::desc);
    saved("currentTitle", &RecordsWindow::currentTitle);
    saved("backupTitle", &RecordsWindow::backupTitle);
    saved("currentPic", &RecordsWindow::currentPic);
    saved("currentNation", &RecordsWindow::currentNation);
    saved("currentName", &RecordsWindow::currentName);
    saved("currentLevel", &RecordsWindow::currentLevel);
    saved("currentStar", &RecordsWindow::currentStar);
    saved("currentDate", &RecordsWindow::currentDate);
    saved("backupPic", &RecordsWindow::backupPic);
    saved("backupNation", &RecordsWindow::backupNation);
    saved("backupName", &RecordsWindow::backupName);
    saved("backupLevel", &RecordsWindow::backupLevel);
    saved("backupStar", &RecordsWindow::backupStar);
    saved("backupDate", &RecordsWindow::backupDate);
}

void RecordsWindow::FillCurrent(Source source) {
    // The order must be that of Card: picture, nation, name, level, star, date. The last four have
    // the same type, so a swap among them would still compile.
    Fill({currentPic, currentNation, currentName, currentLevel, currentStar, currentDate}, source);
}

void RecordsWindow::FillBackup(Source source) {
    Fill({backupPic, backupNation, backupName, backupLevel, backupStar, backupDate}, source);
}

void RecordsWindow::Fill(const Card& card, Source source) {
    const CareerSummary career = source == Source::Save        ? SummaryOfSave()
                                 : source == Source::CloudCopy ? SummaryOf<OLData>()
                                                               : SummaryOf<ExternalData>();
    card.pic->Refresh(nullptr, false, career.portrait ? &*career.portrait : nullptr);
    const auto flag = FlagHelper::GetNationSprite(career.nation);
    card.nation->SetSprite(flag);
    // With no flag found the image is switched off, so it is not drawn without a sprite.
    card.nation->SetEnabled(flag != nullptr);
    ui::SetWritten(card.name, career.name);
    card.level->SetText(std::to_string(career.level));
    card.star->SetText(std::to_string(career.stars));
    card.date->SetText(DateText(PZ::Utils::FromDateNumber(career.date)));
}

void RecordsWindow::HideFlagsWithoutTheirPack() {
    if (Common::Util::IsAssetsReady("leveltour")) return;
    // The parent is hidden rather than the image, so what stands around the flag goes with it.
    for (const auto& flag : {currentNation, backupNation}) ui::Show(ui::ParentOf(flag), false);
}

void RecordsWindow::AdoptConfirmed() {
    // Emptied before anything else. Close and Quit below can lead to Quitting, and a second pass
    // then finds nothing to adopt.
    const std::optional<Source> copy = std::exchange(confirmed, std::nullopt);
    if (!copy) return;
    const bool isFromCloud = copy == Source::CloudCopy;
    isFromCloud ? PZ::ABTest::SyncABTestOL() : PZ::ABTest::SyncABTestExternal();
    if (!(isFromCloud ? SaveOnServer::SaveOLToFile() : SaveOnServer::SaveExternalToFile())) {
        Close();
        return ShowCloudAlert("restore_failed");
    }
    // Reached only when the copy has been written to the file, so a failed write does not cost the
    // present career its settings. Quitting makes the next start read the new save.
    PlayerSetting::ForgetCareerSettings();
    rt::AppLife::Quit();
}
