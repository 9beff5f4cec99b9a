// Where the stars of a level stand.

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/engine/LoadLevelData.h"
#include "game/foundation/Const.h"
#include "game/foundation/Layers.h"
#include "game/foundation/data/Csv.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/daily/DailyChallengeSave.h"
#include "game/gamedata/match/StarRule.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/StarPlan.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/tools/OperatorTool.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Template.h"

using PZ::ABTest;

namespace {

/// What a star is a child of: the pitch, unless its tool or its man is there. Without a slot the man is the
/// hero.
rt::Object& CarrierOf(PZ::Match& match, StarPlace place, int anchor, bool anchorIsSlot) {
    // Stays null when the tool or the man is not there, and the star then becomes a child of the
    // match's own object.
    rt::Object* carrier = nullptr;
    if (place == StarPlace::Tool) {
        carrier = match.tools ? match.tools->GetTool(anchor) : nullptr;
    } else if (place == StarPlace::Player) {
        // Checked before the lookup: an anchor such as -1 leads to the pitch, not to a player.
        const bool isSlot = anchor >= 0 && anchor < PZ::Match::teamPlayerCount;
        const auto* man = !anchorIsSlot ? match.heroBoneHolder.Get()
                          : isSlot      ? match.GetPlayer(0, anchor)
                                        : nullptr;
        if (man) carrier = &man->Owner();
    }
    return carrier ? *carrier : match.Owner();
}

std::vector<StarPlan::Mate> MatesOf(const PZ::Match& match) {
    std::vector<StarPlan::Mate> mates;
    for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
        const auto* man = match.GetPlayer(0, slot);
        const PZ::PlayerInfo* info = match.GetPlayerInfo(0, slot);
        // Each mate carries his slot, because absent or inactive men leave gaps and his place in
        // the list may differ from it.
        if (man && info && man->Owner().IsActive())
            mates.push_back({slot, man->Place().Position(), info->IsHero});
    }
    return mates;
}

}   // namespace

/// Puts the planned stars of one level on the pitch.
class HeroStarManager::Placing {
public:
    Placing(HeroStarManager& stars, PZ::Match& match, const StarPlan& plan, int levelId)
        : stars(stars), match(match), plan(plan), levelId(levelId) {
        // Without a daily challenge `takenToday` stays empty, and Create then skips its check of
        // earlier attempts. With one, `at` throws if the save has no entry for the day.
        if (!isDaily) return;
        const auto day = static_cast<size_t>(PZ::GameDataEffective::Now().DailyChallengeProgress);
        takenToday = DailyResults::ReadDailyChallengeSave().at(day).HeroStarRecord;
    }

    void PlaceAll() {
        // Creation runs level star, extra star, buff's star. Keep this order: the indices and the
        // record of earlier attempts both depend on it.
        const auto entry = std::ranges::find(plan.levelStars, levelId, &StarPlan::LevelStar::levelId);
        const bool hasEntry = entry != plan.levelStars.end();
        if (hasEntry) Create(LevelStar, static_cast<StarPlace>(entry->type), entry->spot);
        // In a daily challenge each level with a star may have an extra one, found by the level's
        // position in the plan: the third entry uses spot 2. Otherwise the match has one extra
        // star, in spot 0, on the level the plan names. Under the Single rule that level needs no
        // star of its own.
        if (hasEntry && isDaily)
            PlaceExtraStar(static_cast<size_t>(entry - plan.levelStars.begin()));
        else if (plan.extra.levelId == levelId &&
                 (hasEntry || ABTest::SimpleStarRule() == ABTest::SimpleStar::Single))
            PlaceExtraStar(0);
        if (plan.buff.levelId == levelId) Create(BuffStar, StarPlace::Pitch, plan.buff.spots.at(0));
    }

private:
    void PlaceExtraStar(size_t place) {
        if (place >= plan.extra.spots.size()) return;
        const StarPlan::Spot& spot = plan.extra.spots[place];
        // An anchor of -1, or a position of -1 on all three axes, marks a spot that has no star.
        if (spot.anchor != -1 && spot.position != rt::Vec3{-1, -1, -1})
            Create(ExtraStar, static_cast<StarPlace>(plan.extra.type), spot);
    }

    void Create(Slot slot, StarPlace place, const StarPlan::Spot& spot) {
        // For the level's own star a place above a man means the hero, so the anchor is not read
        // as a slot. For the others it is one.
        rt::Object& carrier = CarrierOf(match, place, spot.anchor, slot != LevelStar);
        HeroStar* made = stars.instantiateStar(match, place, carrier);
        // Stored even when null, so the slot never refers to anything but this level's star.
        stars.star[slot] = made;
        if (!made) return;
        if (slot == BuffStar) {
            made->Init(place, -1, spot.position, nullptr);
            // Keeps Update from taking it by distance; TryCollect with -1 finds it by this flag.
            made->StickToBall = true;
            made->Owner().SetActive(false);   // until the first kick takes it
        } else {
            // If the man is missing, the carrier is the match itself. The star then sticks to
            // nobody, and the ball can take it like a free one.
            const bool isCarried = place == StarPlace::Player && &carrier != &match.Owner();
            const bool hasSign = isCarried && carrier.GetBelow<OperatorTool>();
            // The index runs on through the levels of a match, until ClearCollection sets it back
            // to 1. A height of 2.5 over a man with a sign becomes 2.5 + 0.85 = 3.35.
            made->Init(place, stars.generateIndex++,
                       spot.position + (hasSign ? rt::Vec3{0, ABOVE_SIGN, 0} : rt::Vec3{}),
                       isCarried ? carrier.GetBelow<PZ::PlayerInfo>(true) : nullptr);
            if (place == StarPlace::Player)
                made->Place().SetLocalScale(made->Place().LocalScale() * PLAYER_STAR_SCALE);
        }
        // `GeneratedCountInScene` walks through the record as coins are created, across levels.
        // With a record of {true, false} the first coin is hidden and marked as taken, and the
        // second is shown. Coins beyond the end of the record stay as they were made.
        if (isDaily && !ABTest::DailyChallengePK() && stars.GeneratedCountInScene < std::ssize(takenToday)) {
            made->DefaultCollected = takenToday[stars.GeneratedCountInScene++];
            made->Owner().SetActive(slot != BuffStar && !made->DefaultCollected);
        }
    }

    HeroStarManager& stars;
    PZ::Match& match;
    const StarPlan& plan;
    const int levelId;
    const bool isDaily = PZ::CurrentMode().DailyChallenge;
    std::vector<bool> takenToday;   // coins of earlier attempts
};

void HeroStarManager::GenerateForLevel(PZ::Match& match) {
    // Comes before the early returns, so a level without stars also loses those of the one before.
    Clear();
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    if (context.Minigame) return GenerateForLevelMinigame(match);
    const int levelId = PZ::MatchLevels::CurrentLevelId();
    if (!Available() || !context.Scene || !StarPlan::MayHaveStars(levelId)) return;
    if (!PZ::GameData::HasStarsOnPitch(context.MatchSceneId)) return;

    const bool hasBuff = BuffManager::Instance().HasBuff(BuffID::ExtraHeroStar);
    const std::vector<LevelView> levels = PZ::MatchLevels::LevelDataList();
    StarPlan plan = StarPlan::Load();
    // A saved plan is reused only for the same scene and a list of levels that it fits; this is
    // what lets a retry find its stars again. A daily challenge draws afresh at each level start.
    if (context.DailyChallenge || plan.sceneId != context.Scene->Id || !plan.Fits(levels)) {
        plan = StarPlan::Draw(levels, {.isDaily = context.DailyChallenge,
                                       .withBuff = hasBuff,
                                       .onlyOne = ABTest::SimpleStarRule() == ABTest::SimpleStar::Single});
        if (!context.DailyChallenge) plan.sceneId = context.Scene->Id;
    }
    // A saved plan may still hold the star of a buff that has since gone.
    if (!hasBuff) plan.buff = {};
    // Needs the ball and the men in their places for this level. It runs before Save, so that the
    // spots it settles are kept with the plan.
    plan.PlaceDrawn(levelId, match.GetBallPos(), MatesOf(match));
    plan.Save();
    // Placing holds references to the local plan and is used up within this statement. It must not
    // be kept.
    Placing(*this, match, plan, levelId).PlaceAll();
    PlaceTableStars(match, levelId);
}

HeroStar* HeroStarManager::instantiateStar(PZ::Match& match, GenerateMode mode, rt::Object& parent,
                                           bool withShadow) {
    const rt::Template* origin = TemplateFor(mode);
    if (!origin) return nullptr;
    // Copied under the match first and moved to its carrier at the end, so that a scaled man or
    // tool does not change the star's size. The caller must still call Init, which sets the local
    // position in the final parent.
    rt::Object& object = origin->Copy(match.Owner());
    object.SetLayerBelow(Common::Layers::Number(Common::Layers::GameWidget));
    HeroStar& made = object.Add<HeroStar>();
    // A star above a man casts no shadow on the grass, and a look without "ani/star" gets none
    // either.
    if (rt::Object* shape = object.Find("ani/star"); shape && withShadow && mode != GenerateMode::Player)
        shape->Add<CastPlaneShadow>();
    made.BallTransform = match.GetBall();
    object.SetParent(parent);   // keeps its size
    return &made;
}

HeroStar* HeroStarManager::GenerateBonusStar(PZ::Match& match, GenerateMode mode, rt::Vec3 position) {
    BonusStarGenerated = true;
    HeroStar* made = instantiateStar(match, mode, match.Owner(), false);
    if (!made) return nullptr;
    made->Init(mode, 0, position, nullptr);
    // Kept apart from the `star` slots, so TryCollect, LeftCount and ApplyCollection do not see
    // it. Clear takes it away.
    bonusStar = made->Owner();
    return made;
}

void HeroStarManager::PlaceTableStars(PZ::Match& match, int levelId) {
    using Common::FloatUS, Common::IntUS;
    const std::string file = rt::Format("levelExtraStar/Level{0}.csv", levelId);
    if (!Common::Util::IsCsvExist(file)) return;
    for (const Common::Util::CsvRow& row : Common::Util::ReadCsv(file, true)) {
        int unused = 0;
        rt::Vec3 position;
        // A row needs five cells: two whole numbers, which must parse but are not used, then x, y
        // and z. Others are skipped without ending the loop.
        if (row.size() != 5 || !IntUS::TryParse(row[0], unused) || !IntUS::TryParse(row[1], unused) ||
            !FloatUS::TryParse(row[2], position.x) || !FloatUS::TryParse(row[3], position.y) ||
            !FloatUS::TryParse(row[4], position.z))
            continue;
        HeroStar* made = instantiateStar(match, GenerateMode::Pitch, match.Owner());
        // The later rows use the same template and would fail in the same way.
        if (!made) return;
        // With no carrier these are free stars for the ball. They share the index -1, so listeners
        // of OnTakenByBall cannot tell them apart by it.
        made->Init(GenerateMode::Pitch, -1, position, nullptr);
        _extraStars.emplace_back(made);
    }
}

void HeroStarManager::GenerateForLevelMinigame(PZ::Match& match) {
    // A minigame has no drawn plan, so none is left in the save for a later match.
    ClearGeneration();
    if (match.ballDestInput)
        firstKick = {match.ballDestInput->OnInputBallKick, this, &HeroStarManager::OnMinigameFirstKick};
    const PZLevel::LevelData* level = PZ::MatchLevels::PlayableLevel();
    if (!level) return;
    const auto mark = [&](int type, int id, const PZLevel::Vector3* at, bool isStar1) {
        // A negative type or a missing position means that the level has no such marker.
        if (type >= 0 && at)
            SpawnMinigameMarker(match, static_cast<GenerateMode>(type), id, {at->X(), at->Y(), at->Z()},
                                isStar1);
    };
    // The last argument tells CarrierOf how to read the id: above a man, the first marker goes to
    // the hero and the second to the player in that slot.
    mark(level->Star0Type(), level->Star0Id(), level->Star0Position(), false);
    mark(level->Star1Type(), level->Star1Player(), level->Star1Position(), true);
    // Started after the markers exist, because the routine ends at once when it finds none.
    if (!spinning) spinning = rt::StartRoutine(RotateMinigameMarkers());
}

void HeroStarManager::SpawnMinigameMarker(PZ::Match& match, GenerateMode mode, int id, rt::Vec3 position,
                                          bool isStar1) {
    const auto origin =
        Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/GameItem/MinigameTargetMarker");
    if (!origin) return;
    rt::Object& marker = origin->Copy(CarrierOf(match, mode, id, isStar1));
    marker.SetName("MinigameTargetMarker");
    marker.SetLayerBelow(Common::Layers::Number(Common::Layers::GameWidget));
    // Relative to the carrier, so the marker moves along with a man or a tool.
    marker.Place().SetLocalPosition(position);
    minigameMarkers.emplace_back(marker);
}

rt::Routine HeroStarManager::RotateMinigameMarkers() {
    const auto lives = [](const rt::Ref<rt::Object>& marker) { return static_cast<bool>(marker); };
    // Hidden markers still count as living, so the routine goes on after the kick until they are
    // destroyed or Clear stops it.
    for (float spin = 0; std::ranges::any_of(minigameMarkers, lives);) {
        // One turn a second: at 60 frames a second each frame adds 6 degrees, and 357 + 6 wraps
        // round to 3.
        spin = std::fmod(spin + rt::Clock::DeltaTime() * 360, 360.f);
        const PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
        for (const rt::Ref<rt::Object>& marker : minigameMarkers) {
            // At the camera's own position there would be no direction to look in.
            if (!camera || !marker || Length(camera->Place().Position() - marker->Place().Position()) < 0.01f)
                continue;
            marker->Place().LookAt(camera->Place().Position(), camera->Place().Up());
            // LookAt has just replaced the rotation, so the whole angle is applied here and not
            // only this frame's step.
            marker->Place().Rotate({0, spin, 0});
        }
        co_await rt::NextFrame();
    }
}

void HeroStarManager::OnMinigameFirstKick(bool, float, float) {
    // Later kicks in the level have nothing left to hide.
    firstKick.Stop();
    HideMinigameMarkers();
}

void HeroStarManager::HideMinigameMarkers() {
    // Only hidden here; the objects stay in the list until Clear destroys them.
    for (const rt::Ref<rt::Object>& marker : minigameMarkers)
        if (marker) marker->SetActive(false);
}
