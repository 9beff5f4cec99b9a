// What the player sees while he aims: sector, marks, buffs and the hint.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/level/Court.h"
#include "game/level/CurrentStadium.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/Effects.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/GroundLine.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/input/marks/SectorRadiusMaskController.h"
#include "game/match/input/marks/SlideArea.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"

namespace PZ {

namespace {

// A sector without a distance limit is drawn this long, and a longer limit is cut to it.
constexpr float longestSector = 40, dottedLineLength = 25;   // m
constexpr float lineGap = 0.56f;                             // between the ball and a line

// The heights differ so that the lines at 0.02 lie above the slide area at 0.01.
rt::Vec3 OnGrass(rt::Vec3 place, float height = 0.02f) {
    return {place.x, height, place.z};
}

// Each edge needs a child named "line" that carries a GroundLine.
GroundLine& LineOf(const rt::Ref<rt::Object>& edge) {
    return *edge->Find("line")->Get<GroundLine>();
}

struct SectorColors {
    rt::Color lines, arc;
};

SectorColors ColorsOnGround() {
    using enum PZ::GameData::Stadium::Ink;
    constexpr rt::Color red = inks::Flare.color, black = inks::Night.color;
    switch (CurrentStadium().marks) {
        case Red:
            return {red, red};
        case Black:
            return {black, black};
        default:
            return {inks::Chalk.color, inks::Sun.color};
    }
}

// Repeated setups come here many times a day; the stored date lets one of them count and turns the
// others away.
void CountDayOfChallenge() {
    const int today = PlayerSetting::GetCurrentDate();
    if (EasySave::GetInt(saveKey::lastDailyChallengeAddDate, 0) == today) return;
    EasySave::SetInt(saveKey::dailyChallengeActuallyProgress,
                     EasySave::GetInt(saveKey::dailyChallengeActuallyProgress, 0) + 1);
    EasySave::SetInt(saveKey::lastDailyChallengeAddDate, today);
}

}   // namespace

// Runs again within a decision when UseItem, ChargeBall or ExpandAngle changes something, so each
// step must bear repeating. The order matters: ShowCharge settles BuffType, AimWithBoosts reads it
// to set slideAngle and InputAngle, ApplyAngleExpansion may raise slideAngle to its maximum, and
// PlaceSector draws the result.
void BallDestInput::SetupHeroTime(rt::Vec3 ball, bool buff) {
    heroStartTime = rt::Clock::GameTime();
    isHeroTime = !GameDataEffective::Now().SavePenalty;
    NoteInputPlace(ball);
    const rt::Vec3 toGoal = Court::GoalCenter - ball;
    // Measured from the x axis; a goal on the side of positive z has the angle negated.
    BallGoalAngle = Yaw::Between(rt::Vec3{1, 0, 0}, toGoal) * (toGoal.z > 0 ? -1 : 1);

    ShowCharge();
    AimWithBoosts(ball);
    ApplyAngleExpansion(ball);
    ApplyCapabilityUp(buff);
    PlaceSector(ball);
    if (auto* look = _match->BallLook()) look->ShowOverMen(isHeroTime);
    // In this style PlaceSector keeps the sector hidden, so the mark at the ball is what shows the
    // direction.
    if (ABTest::SlideRangeOnTouch() > 0 && CurrentInput)
        _match->ShowBallMark(CurrentInput->playerid(), Yaw::Turn(InputAngle));
    // Cleared first, because ScheduleArrow sets it again if an arrow is due.
    _delayTutorialRuning = false;
    if ((InputSequenceId() == 0 || hintsWhatEngineSuggests) && isHeroTime)
        ScheduleArrow();   // a keeper's waits until he is ready
    ShowMarks();
    _match->GetCantSeeButInAnglePlayers(TargetCount);
    if (GameDataEffective::Now().DailyChallenge) CountDayOfChallenge();

    if (_match->tools->CurrentScore < _match->tools->TargetScore)
        Common::VurireMatchAI::ChangeConfigs({{"goal_shootable", "false"}});
    LastHitBallPos = {};
    // What PayForItem noted belongs to the kick before.
    spentItem.reset();
}

// --- Buffs

void BallDestInput::ExpandAngle() {
    // Attaching is what makes the expansion active: ApplyAngleExpansion tests the two handles. The
    // setup at the end brings it into the running decision.
    const auto attach = [this](EffectID effect) {
        return Effects::Instance().AttachEffect(effect, _match->Owner(), false, 1, false, false);
    };
    AngleExpansion = attach(EffectID::fx_buff_slideRange);
    AngleExpansionBuff = attach(EffectID::fx_buff_slideRange_state);
    if (AngleExpansionBuff) AngleExpansionBuff->Place().SetLocalScale({0.5f, 0.5f, 0.5f});
    SetupHeroTime(_match->GetBallPos(), true);
}

// The index must lie from 0 to 3. A mark holds the decision in which the buff was noted; the two
// Apply methods compare marks 0, 1 and 3 with the present decision to report a buff at work.
void BallDestInput::NoteVideoBuff(int index) {
    int* const marks[] = {&ActivatedBuff0InputSequenceId, &ActivatedBuff1InputSequenceId,
                          &ActivatedBuff2InputSequenceId, &ActivatedBuff3InputSequenceId};
    *marks[index] = InputSequenceId();
}

void BallDestInput::ApplyAngleExpansion(rt::Vec3 ball) {
    const int decision = InputSequenceId();
    // True on the first pass of a decision. If AngleExpansion is there, the number is noted below
    // and repeats count as old, as does an earlier decision after a rewind.
    const bool isNew = decision > AngleExpansionInputSequenceId;
    const rt::Quat turn = Yaw::Turn(InputAngle - 90);
    if (isNew && AngleExpansion) {
        AngleExpansion->Place().SetPositionAndRotation(OnGrass(ball), turn);
        KickEffects::Play(*AngleExpansion);
        AngleExpansionInputSequenceId = decision;
        SoundEffect::Instance().Play(SoundID::sfx_buff_radar);
    }
    if (AngleExpansionBuff) {
        // Moved to the kicker on a new decision, 0.3 below the chosen part of his body. On a
        // repeat, or without a kicker, it plays where it last stood.
        if (const auto* kicker = isNew ? Kicker() : nullptr)
            AngleExpansionBuff->Place().SetPositionAndRotation(
                kicker->body[1]->Place().Position() - rt::Vec3{0, 0.3f, 0}, turn);
        KickEffects::Play(*AngleExpansionBuff);
        if (!isNew && decision == ActivatedBuff3InputSequenceId) OnVideoBuffAtWork.Invoke(3);
    }
    // The full angle also makes PlaceSector drop both edge lines, which it shows just below
    // MaxSlideAngle.
    if (isNew ? AngleExpansion : AngleExpansionBuff) slideAngle = MaxSlideAngle;
}

void BallDestInput::ApplyCapabilityUp(bool buff) {
    const int decision = InputSequenceId();
    // buff is true when UseItem, AutoShoot, ChargeBall or ExpandAngle sets up again, so the team's
    // effect isn't replayed after each boost.
    if (decision == 0 && !buff) {
        for (int slot = 0; slot < Match::teamPlayerCount; ++slot)
            KickEffects::PlayChild(_match->GetPlayer(0, slot)->Owner(), "fx_buff_capability");
        if (EnableCapabilityUp()) SoundEffect::Instance().Play(SoundID::sfx_buff_upgrade);
    }
    KickEffects::Stop(EffectID::fx_buff_capability_trail);
    // If both were noted in the same decision, buff 0 alone is reported.
    if (decision == ActivatedBuff0InputSequenceId)
        OnVideoBuffAtWork.Invoke(0);
    else if (decision == ActivatedBuff1InputSequenceId)
        OnVideoBuffAtWork.Invoke(1);
}

// --- The sector

rt::Vec3 BallDestInput::GetSlideRangePos() const {
    // Both edges start at the ball, so either one gives the tip of the sector.
    return _slideRange[0]->Place().Position();
}

void BallDestInput::PlaceSector(rt::Vec3 ball) {
    InkSector();
    const bool isShown =
        ABTest::SlideRangeOnTouch() == 0 && ABTest::BallDestLimit() && !GameDataEffective::Now().SavePenalty;
    // A limit of 25 gives 25 m and one of 60 gives 40; 0 means no limit and gives 40 too.
    const float reach = distanceLimit > 0 ? std::min(distanceLimit, longestSector) : longestSector;
    for (const int side : {0, 1}) {
        const rt::Ref<rt::Object>& edge = _slideRange[side];
        // Aiming at 90 with 30 to each side puts edge 0 at 60 and edge 1 at 120.
        edge->Place().SetPositionAndRotation(OnGrass(ball),
                                             Yaw::Turn(InputAngle + (side ? slideAngle : -slideAngle)));
        LineOf(edge).SetPoints({{lineGap, 0, 0}, {dotStyle ? dottedLineLength : reach, 0, 0}});
        edge->SetActive(isShown && slideAngle < MaxSlideAngle);
    }
    _sector->Place().SetPosition(OnGrass(ball));
    _sector->SetCenterTransform(&_sector->Owner());
    _sector->SetForwardYaw(InputAngle);
    _sector->SetHalfAngle(slideAngle);
    _sector->SetOutsideRadius(reach);
    _sector->Owner().SetActive(isShown);
    _slideArea->Place().SetPositionAndRotation(OnGrass(ball, 0.01f), Yaw::Turn(InputAngle));
    _slideArea->UpdateMesh(slideAngle);
    // Has to follow the edges, because it may set their points anew.
    ShowCurveRange(ball, InputAngle - slideAngle, InputAngle + slideAngle, distanceLimit);
}

void BallDestInput::ShowCurveRange(rt::Vec3 ball, float startAngle, float endAngle, float radius) {
    // No arc is drawn without a limit, nor when the limit reaches PassRangeIndicatorThreshold().
    if (ABTest::SlideRangeOnTouch() != 0 || !ABTest::BallDestLimit() || radius <= 0 ||
        distanceLimit >= ABTest::PassRangeIndicatorThreshold())
        return;
    // About one point a degree: 60 degrees give 60 points, 60 / 59 of a degree apart. There are at
    // least two, or a narrow sector would divide by count - 1 = 0.
    const int count = std::max(static_cast<int>(std::nearbyint(endAngle - startAngle)), 2);
    std::vector<rt::Vec3> points;
    for (int point = 0; point < count; ++point) {
        const float angle =
            rt::Lerp(startAngle, endAngle, static_cast<float>(point) / static_cast<float>(count - 1));
        points.push_back(Yaw::Forward(Yaw::Turn(angle)) * radius);
    }
    _slideCurveRange->Place().SetPosition(OnGrass(ball));
    _slideCurveRange->SetPoints(points);
    _slideCurveRange->Owner().SetActive(true);
    // Replaces the lengths from PlaceSector, so that the edges end on the arc in the dotted style
    // as well.
    for (const auto& edge : _slideRange) LineOf(edge).SetPoints({{lineGap, 0, 0}, {radius, 0, 0}});
}

void BallDestInput::HideSlideRange() {
    for (const auto& edge : _slideRange) edge->SetActive(false);
    _sector->Owner().SetActive(false);
}

/// For the style in which the sector shows only while the finger is outside it.
void BallDestInput::ShowGuides(bool shown) {
    for (const auto& edge : _slideRange) edge->SetActive(shown);
    _slideArea->Owner().SetActive(shown);
}

/// Who has kicked it doesn't hide it either, until it comes out from behind him.
void BallDestInput::ShowKickedBall() const {
    constexpr float gone = 1, tall = Court::manHeight, beside = 0.3f;   // m
    auto* look = _match->BallLook();
    const auto* kicker = Kicker();
    // Works while the ball is still drawn over men, as SetupHeroTime left it. Once that is
    // switched off below, IsOverMen() ends the method here, and the ball doesn't jump in front of
    // him again.
    if (isHeroTime || !look || !look->IsOverMen() || !kicker) return;
    const rt::Vec3 ball = _match->GetBallPos();
    // For the first metre the ball stays in front, wherever it appears on the screen.
    if (Length(ball - ballPos) < gone) return;
    const rt::Vec3 feet = Common::Extentions::ToXZVector(kicker->Place().Position());
    const rt::Vec2 low = ToScreen(feet), high = ToScreen(feet + rt::Vec3{0, tall, 0}), seen = ToScreen(ball);
    // Screen units per metre at the kicker, taken from his height in the picture. If 2 m measure
    // 200, the ball counts as behind him while it is less than 30 to either side of his feet and
    // lower than the top of his head.
    const float metre = (high.y - low.y) / tall;
    look->ShowOverMen(seen.y < high.y && std::abs(seen.x - low.x) < beside * metre);
}

void BallDestInput::HideSector() {
    // The blink goes first, or it would go on animating the area that is hidden here.
    blink.Kill();
    HideSlideRange();
    _slideArea->Owner().SetActive(false);
    _slideCurveRange->Owner().SetActive(false);
}

void BallDestInput::InkSector() {
    const BuffManager& buffs = BuffManager::Instance();
    // Two causes give the same green: an item that widens, and a sight angle that a buff has moved
    // from its default.
    const bool isWidened = Item().widens > 0 || buffs.SightAngle() != buffs.DefaultSightAngle;
    constexpr rt::Color green = inks::Mint.color;
    const auto [lines, arc] = isWidened ? SectorColors{green, green} : ColorsOnGround();
    for (const auto& edge : _slideRange) {
        LineOf(edge).SetColor(lines);
        LineOf(edge).SetBoldness(isWidened ? 1.5f : 1);
    }
    _slideCurveRange->SetColor(arc);
}

void BallDestInput::StartBlink() {
    // A blink still running would fight with the new one over the same opacity.
    blink.Kill();
    _slideArea->Owner().SetActive(true);
    rt::Sequence steps;
    // Two flashes up to half opacity, the second fading slowly: 0.15 + 0.15 + 0.15 + 1.55 = 2 s in
    // all.
    for (const auto& [opacity, seconds] : {std::pair{0.5f, 0.15f}, {0.f, 0.15f}, {0.5f, 0.15f}, {0.f, 1.55f}})
        steps.Append(
            rt::Animate(*_slideArea, &SlideArea::GetOpacity, &SlideArea::SetOpacity, opacity, seconds));
    blink = steps.SetTarget(*this).OnComplete([this] {
        if (ABTest::SlideRangeOnTouch() > 0) HideSlideRange();
        _slideArea->Owner().SetActive(false);
    });
}

// --- Marks

void BallDestInput::ShowMarks() {
    const GameDataEffective& context = GameDataEffective::Now();
    const auto& hero = _match->heroBoneHolder;
    if (hero && hero->heroMark && ABTest::MarkMainCharacterBottom())
        hero->heroMark->SetActive(!IsHeroKicking() && !GameData::IsTraining(context.MatchSceneId));
    if (PlayerSetting::HeroNameInputted() && ABTest::MarkMainCharacterNamePlan() == 1) _match->ShowHeroName();
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        const bool isOffside = _match->CheckPlayerOffside(slot);
        ShowOffside(slot, isOffside && ABTest::MarkOffside());
        // Gathers over the slots and over repeated setups and isn't reset here. It is set even
        // when MarkOffside() keeps the marks themselves hidden.
        offsideMark |= isOffside;
    }
}

void BallDestInput::ShowOffside(int slot, bool shown) {
    if (const auto& mark = _match->GetPlayer(0, slot)->offsideMark) mark->SetActive(shown);
}

/// The carnival's lies where this decision lets the player take it, not before the keeper, and beside the
/// stars.
void BallDestInput::PlaceMask() const {
    using Common::Extentions::ToXZVector;
    if (!CarnivalManager::Instance().mask || GameDataEffective::Now().SavePenalty) return;
    constexpr float nearest = 4;   // m
    constexpr float size = 1.5f;   // m, from its middle to a man whom it leaves free
    const float farthest = distanceLimit > 0 ? distanceLimit : 100;
    const rt::Vec3 eye = PlayCamera().ControlCamera->Place().Position();
    const rt::Vec3 toKeeper = _match->GetPlayer(1, 0)->Place().Position() + rt::Vec3{0, 1, 0} - eye;
    const auto hidesKeeper = [&](rt::Vec3 place) {
        // How far along the line from the eye to the keeper the place lies, 0 at the eye and 1 at
        // the keeper; behind him it can't hide him. In between, 1 m off the line is too near and 2
        // m is free.
        const float share = Dot(place - eye, toKeeper) / Dot(toKeeper, toKeeper);
        return share > 0 && share < 1 && Length(place - eye - toKeeper * share) < size;
    };
    const std::vector<rt::Vec3> stars = HeroStarManager::Instance().FreeStars();
    const auto meetsStar = [&](rt::Vec3 place) {   // in the picture
        return std::ranges::any_of(stars, [&](rt::Vec3 star) {
            // The gap between the two directions, scaled to the nearer of the two. With the place
            // 20 m away, the star 30 m and the directions 0.05 apart it is 1 m, so they meet; at
            // 0.1 it is 2 m and they don't.
            const float near = std::min(Length(place - eye), Length(star - eye));
            return Length(Normalized(place - eye) - Normalized(star - eye)) * near < size;
        });
    };
    AimRange range{.ball = ToXZVector(ballPos)};
    // Tests against usualSector, not slideAngle, so boosts don't change where the mask may lie.
    // The camera must have framed a view by now. The lambda refers to locals of this method, so
    // range is good during the call to PlaceFor and not beyond.
    range.holds = [&](rt::Vec3 place) {
        const rt::Vec3 way = ToXZVector(place - ballPos);
        return Length(way) > nearest && Length(way) < farthest &&
               std::abs(rt::DeltaAngle(usualSector.middle, Yaw::Of(way))) < usualSector.half &&
               LetsAimAt(place, *PlayCamera().Framed(), PlayCamera().Shape()) && !hidesKeeper(place) &&
               !meetsStar(place);
    };
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        PlayerInfo* mate = _match->GetPlayerInfo(0, slot);
        if (!mate || mate->PlayerId == static_cast<int>(CurrentInput->playerid()) ||
            _match->CheckPlayerOffside(slot) || HeroStarManager::Instance().IsStarStickToPlayer(mate))
            continue;
        const rt::Vec3 place = mate->Place().Position();
        // The spot above his head has to pass the test, while the place handed over is his own.
        if (range.holds(place + AimRange::aboveHead)) range.mates.push_back({*mate, place});
    }
    CarnivalManager::Instance().PlaceFor(range);
}

// --- The hint

bool BallDestInput::HintsShot() const {
    // The drawn hint decides at the first decision, unless the engine's suggestions are shown: a
    // target at or beyond pitchHalfW in x is a shot. Otherwise the engine's request is asked, and
    // without one the answer is no.
    const bool isDrawn = InputSequenceId() == 0 && HasHint() && hintType == TutorialHint::Normal;
    if (isDrawn && !hintsWhatEngineSuggests) return _tutorialHint->Target.x >= Court::pitchHalfW;
    return CurrentInput && CurrentInput->func() == EngineMessages::SHOT;
}

void BallDestInput::ScheduleArrow() {
    using enum TutorialHint::HintType;
    const auto type = _tutorialHint->Type;
    if (!HasHint() || type == Item || type == SlideCamera) return;   // those come with their words
    _delayTutorialRuning = true;
    // A repeated setup may find the last delay still running, and then two coroutines would show
    // the arrow.
    arrowDelay.Stop();
    arrowDelay = StartCoroutine(ShowArrowWithDelay());
}

void BallDestInput::ShowArrowOfBall() {
    if (!HasHint()) return;
    if (hintsWhatEngineSuggests) return ShowSuggestion();
    if (!GameDataEffective::Now().SavePenalty)
        return ShowArrow(OnGrass(_match->GetBallPos()), _tutorialHint->Target, true);
    // For the keeper the match halts, and the arrow runs from the hint's target to the drop point
    // of the shot. A drop point of (1.5, 2) gives a height of 1.25 + 2 / 2 = 2.25 and a z of -1.5.
    _match->Pause();
    const rt::Vec3 feet = _tutorialHint->Target;
    const rt::Vec2 shot = GameData::LastPenaltyLevelDropPoint();   // from the middle; up in half metres
    ShowArrow(feet, {feet.x, 1.25f + shot.y / 2, -shot.x}, true);
    _inputStep = INPUT_STATE::SAVE_PENALTY;
}

/// What the engine would do.
void BallDestInput::ShowSuggestion() {
    // Numbers 3 to 5, read below as an offset from the ball, need at least six in the request;
    // with fewer the arrow stays as it was.
    if (!CurrentInput || CurrentInput->vec_size() < 6) return;
    const auto& numbers = CurrentInput->vec();
    const rt::Vec3 ball = _match->GetBallPos();
    HideTutorial();
    _tutorialHint->Type = TutorialHint::Normal;
    ShowArrow(OnGrass(ball),
              ReadAsMeant(ball + Common::Extentions::ToSceneVector({numbers[3], numbers[4], numbers[5]})));
}

bool BallDestInput::TeachTurning() {
    // False tells the caller that no lesson was shown, because the hint is of another kind or it
    // isn't hero time.
    if (hintType != TutorialHint::SlideCamera || !isHeroTime) return false;
    ShowArrowOfBall();
    OnAdvice.Invoke("Lesson_Turn");
    return true;
}

void BallDestInput::ShowArrow(rt::Vec3 start, rt::Vec3 end, bool isBent) {
    _tutorialHint->isBent = isBent;
    _tutorialHint->showsRing = !GameDataEffective::Now().SavePenalty;
    rt::Transform& arrow = _tutorialArrow->Place();
    // The arrow lies along its own x axis. LookRotation points z at the end, the extra -90 degrees
    // bring x there, and the scale stretches it: 12 m make an x scale of 12. The two points must
    // differ, or there is no direction.
    arrow.SetPositionAndRotation(start, rt::Quat::LookRotation(end - start) * Yaw::Turn(-90));
    arrow.SetLocalScale({Length(end - start), 1, 1});
    _tutorialArrow->SetActive(true);
}

void BallDestInput::ShowItemArrow() {
    if (_tutorialHint->Type == TutorialHint::Item) ShowArrowOfBall();
}

// UseItem calls this whenever an item is switched off, whatever is drawn at the time, so an arrow
// of another type has to be left alone.
void BallDestInput::HideItemArrow() {
    if (_tutorialHint->Type == TutorialHint::Item) _tutorialArrow->SetActive(false);
}

void BallDestInput::HideTutorial() {
    _tutorialArrow->SetActive(false);
    _delayTutorialRuning = false;
}

}   // namespace PZ
