/*
 * Fills one card of the season list. The list hands a card a season's id, and Refresh sets
 * colours, texts and lock, then asks the image helper for the picture. The picture may arrive
 * later, when the card already shows another season, so the card remembers its season and drops
 * what no longer fits.
 */
#include "game/rewards/journey/GloryJourneyItem.h"

#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/journey/GloryJourneyImageHelper.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"

// The paths must match the names in the card's template letter by letter, odd spellings included.
// bottomPart has to be found before the two texts inside it.
void GloryJourneyItem::InitComponents() {
    sesaonNumText = self->Find("outerBg/seasonNum")->Get<StringID>();
    sesaonText = self->Find("sesaonTextBg/seasonTex")->Get<rt::UiText>();
    seasonTexBg = self->Find("sesaonTextBg")->Get<rt::UiGraphic>();
    outBg = self->Find("outerBg")->Get<rt::UiGraphic>();
    bg = self->Find("outerBg/frame/fillBg")->Get<rt::UiRawImage>();
    bottomPart = self->Find("outerBg/bottom");
    levelRange = bottomPart->Find("levelRange")->Get<rt::UiText>();
    starCount = bottomPart->Find("starCount")->Get<rt::UiText>();
    lockImage = self->Find("lock");
}

void GloryJourneyItem::Refresh(int season) {
    constexpr Ink unLockTitileColor = inks::Sun, lockTitleColor = inks::Chalk,
                  legendaryMatchColor = inks::Violet;
    const bool isLegendary = season > GloryJourneyImageHelper::MaxSeasonId();
    // In legendary mode the helper no longer locks the card above the last season. It still stays
    // locked here until progress has passed the last scene: with last scene 100, progress 100 is
    // locked and 101 is open.
    const bool isLocked = GloryJourneyImageHelper::IsLocked(season) ||
                          (isLegendary && GameProgress::RawProgress() <= PZ::ABTest::MaxSceneId());
    ui::Show(sesaonNumText, !isLegendary);
    ui::Show(bottomPart, !isLegendary);
    ui::Show(lockImage, isLocked);
    // The legendary colour goes before the locked one, so that card keeps its violet even when
    // locked.
    const Ink title = isLegendary ? legendaryMatchColor : isLocked ? lockTitleColor : unLockTitileColor;
    seasonTexBg->SetColor(title.color);
    sesaonText->SetColor(inks::LettersOn(title).color);
    outBg->SetColor(isLocked ? inks::Stone.shade : inks::Night.color);
    if (isLegendary)
        sesaonText->SetText(StringLoader::Instance().GetString("journey_legendary"));
    else
        ShowFigures(season);

    // Set before the request, since the callback compares against it and may be called at once if
    // the picture is ready.
    shownSeason = season;
    // Takes away the picture of the season shown before, which would otherwise stand under the new
    // title while the new one loads.
    bg->SetTexture(nullptr);
    bg->SetEnabled(false);
    GloryJourneyImageHelper::Instance().GetTextureBySeason(
        season, [card = rt::Ref<GloryJourneyItem>(this), season](const SeasonPictures::Picture& picture) {
            // The card is held by a reference that can turn empty, not by this, because it may be
            // destroyed before the picture comes. A null picture leaves the background hidden.
            if (!card || !card->bg || card->shownSeason != season) return;
            card->bg->SetTexture(picture);
            card->bg->SetEnabled(picture != nullptr);
        });
}

void GloryJourneyItem::ShowFigures(int season) {
    sesaonNumText->SetString("season_n", {season});
    const PZ::GameData::Season* record = PZ::GameData::GetSeasonById(season);
    ui::SetWritten(sesaonText, record ? PZ::GameData::GetString(record->SeasonTitleStr) : "");
    const auto scenes = PZ::GameData::GetScenesBySeason(season);
    // Scenes 11 to 20 read "11-20"; a season without scenes gets an empty text, as front and back
    // need at least one.
    levelRange->SetText(scenes.empty() ? "" : rt::Format("{0}-{1}", scenes.front()->Id, scenes.back()->Id));
    starCount->SetText(rt::ToText(PZ::Utils::GetSeasonStarRecordCount(season)));
}
