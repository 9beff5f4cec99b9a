/*
 * Shows one match of the career as a point on the map and opens the way into it. RefreshScene
 * derives a state from the player's progress, and plate, stars, mark, number and flag all follow
 * from that state, so it has to run before the other calls mean anything. Flag and particle are
 * single objects lent to all points, and a point that needs one moves it onto itself. At a first
 * arrival they are held back until OnPointActivated or OnPointChest is called. A tap passes
 * through OnLevelButtonClick to a window, whose start signal ends in the map's StartMatch.
 */
#include "game/career/map/UI_TourPoint.h"

#include "game/career/WindowID.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/career/map/Win_BonusItemPrompt.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/StarRule.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Settings.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"

namespace {

constexpr rt::Color chalkOnGrass = rt::Color::Hex(0xDFF0DC), starNotWon = rt::Color::Hex(0x4A4680);

std::shared_ptr<rt::Sprite> PointSprite(std::string_view name) {
    return Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlasLevelTourCommon, name);
}

rt::Color GetCardBagLightColor(int bagType) {
    constexpr rt::Color CardBagLightColors[] = {rt::Color::Hex(0x78C149), rt::Color::Hex(0x3488D1),
                                                rt::Color::Hex(0x7944CF), rt::Color::Hex(0xE37F2C)};
    // Types 1 to 4 map to entries 0 to 3, so type 2 gets 0x3488D1. A type outside that range gets
    // rose instead of reading past the array.
    return bagType >= 1 && bagType <= 4 ? CardBagLightColors[bagType - 1] : inks::Rose.color;
}

// The first test that fits decides. Olympic matches share the icon of the champion cup, and null
// means that the point keeps its number.
const char* CupIconOf(const PZ::GameData::Scene& scene) {
    namespace GameData = PZ::GameData;
    if (GameData::IsClubChampionCupMatch(scene)) return "icon_championcup";
    if (GameData::IsLeagueCupMatch(scene)) return "icon_leaguecup";
    if (GameData::IsWorldMatch(scene, true)) return "icon_worldcup";
    if (GameData::IsContinentalMatch(scene, true)) return "icon_continentalcup";
    if (scene.MatchType == GameData::MatchType::training_star) return "icon_training";
    return GameData::IsOlympicMatch(scene, true) ? "icon_championcup" : nullptr;
}

/// None for the usual style, whose plates are shapes.
std::shared_ptr<rt::Sprite> DiscOfStyle(int style, bool isLocked, int difficulty) {
    constexpr int deprecatedPlans[] = {2, 6, 7};
    auto& resources = Common::ResourcesManager::Instance();
    // The atlas comes last in the chain, so it isn't asked for when the style has no need of it.
    // While the extra images aren't ready the point falls back to its shapes, as it does for
    // styles 2, 6 and 7.
    if (style <= 1 || std::ranges::count(deprecatedPlans, style) ||
        !PZ::UI_LevelTour::Shared().LevelTourExtraReady ||
        !resources.PreloadAtlas(PZ::Const::SpriteAtlasLevelTourCommonExtra))
        return nullptr;
    // Locked goes before difficulty. The style's number is appended, so an open point of
    // difficulty 1 in style 3 uses "tour_0star_hard3".
    const char* name = isLocked          ? "tour_locked"
                       : difficulty > 1  ? "tour_0star_superhard"
                       : difficulty == 1 ? "tour_0star_hard"
                                         : "tour_0star";
    return resources.GetSprite(PZ::Const::SpriteAtlasLevelTourCommonExtra, name + std::to_string(style));
}

void MoveOnto(rt::Object& shared, rt::Object& point) {
    shared.SetParent(point, false);
    // The parent has changed but the old offset would remain, so it is set to zero to put the
    // shared object on the new point.
    rt::UiBox::Of(shared).SetAnchoredPosition({});
}

}   // namespace

// The scene's id, the state, the flag and the particle aren't listed, since RefreshScene sets
// them.
void UI_TourPoint::Describe(rt::Fields<UI_TourPoint>& saved) {
    saved("btn", &UI_TourPoint::btn);
    saved("plate", &UI_TourPoint::plate);
    saved("rim", &UI_TourPoint::rim);
    saved("image", &UI_TourPoint::image);
    saved("text", &UI_TourPoint::text);
    saved("icon", &UI_TourPoint::icon);
    saved("stars", &UI_TourPoint::stars);
    saved("mark", &UI_TourPoint::mark);
    saved("chestIcon", &UI_TourPoint::chestIcon);
    saved("chestIconHero", &UI_TourPoint::chestIconHero);
    saved("cardBg", &UI_TourPoint::cardBg);
    saved("cardIcon", &UI_TourPoint::cardIcon);
    saved("starPopup", &UI_TourPoint::starPopup);
}

void UI_TourPoint::Created() {
    btn->Clicked.Add(this, &UI_TourPoint::OnLevelButtonClick);
}

void UI_TourPoint::RefreshScene(int id, UI_TourPointFlag& sharedFlag, rt::Object& sharedParticle,
                                int buttonPlan) {
    const PZ::GameData::Scene* scene = PZ::GameData::GetSceneById(id, {});
    // An unknown id leaves the point entirely as it was, with its former scene and state.
    if (!scene) return;
    sceneId = id;
    flag = sharedFlag;
    particle = sharedParticle;
    Owner().SetName("Point" + std::to_string(id));

    const bool isCheated = PZ::UI_LevelTour::IsDeveloper();
    const int progress = GameProgress::Progress(), next = GameProgress::RawProgress();
    const int reach = isCheated ? PZ::ABTest::MaxSceneId() + 1 : next;
    // The order of the tests matters, as OpenAhead would otherwise be taken for Locked. With
    // Progress and RawProgress both 21, point 20 is Cleared, 21 Current and 22 Locked. For a
    // developer whose reach lies beyond 21, point 22 is OpenAhead instead.
    state = progress < reach && progress < id ? State::OpenAhead
            : next < id                       ? State::Locked
            : next == id                      ? State::Current
                                              : State::Cleared;
    ShowPlate(*scene, buttonPlan < 1 ? PZ::ABTest::LevelButtonPlan() : buttonPlan);
    ShowStars();
    const bool hasMark = ShowMark(isCheated);
    text->SetText(std::to_string(id));
    // A mark takes the number's place, except on a point that is open ahead, where ShowMark lifts
    // it above the plate and both fit.
    ui::Show(text, !hasMark || state == State::OpenAhead);
    ui::Show(icon, false);
    if (state == State::Locked && !hasMark) ShowCupIcon(*scene);
    if (state == State::OpenAhead && hasMark) ShowParticle();
    // Comes after the number is set, because TakeFlag copies it to the flag, and after it is
    // shown, because the raised flag hides it again.
    if (state == State::Current) TakeFlag(hasMark);
    btn->SetInteractable(id <= reach);
}

void UI_TourPoint::ShowPlate(const PZ::GameData::Scene& scene, int buttonPlan) {
    // With the tag switched off, all points count as difficulty 0; negative tags do so too.
    const int difficulty = PZ::ABTest::LevelDifficultyTag() ? std::max(scene.DifficultyTag, 0) : 0;
    const Ink& ink = state == State::Current     ? inks::Sun
                     : state == State::OpenAhead ? inks::Night
                     : difficulty > 1            ? inks::Claret
                     : difficulty == 1           ? inks::Flare
                                                 : inks::Chalk;
    const bool isLocked = state == State::Locked;
    rt::UiBox::Of(Owner()).SetSizeDelta(state == State::Current ? rt::Vec2{220, 172} : rt::Vec2{148, 116});
    plate->SetColor(isLocked ? inks::Pitch.shade : ink.color);
    plate->drop = isLocked ? 0 : state == State::Current ? 16 : 12;
    plate->shadow = state == State::OpenAhead ? inks::Night.shade : inks::Night.color;
    const rt::Color letters = isLocked ? chalkOnGrass : inks::LettersOn(ink).color;
    for (rt::UiGraphic* sign :
         std::initializer_list<rt::UiGraphic*>{&*text, &*icon, &*chestIcon, &*chestIconHero})
        sign->SetColor(letters);

    // Disc and plate exclude each other: a sprite hides both the plate and its rim, and a null one
    // brings the shapes back. The rim belongs to locked points.
    image->SetSprite(DiscOfStyle(buttonPlan, isLocked, difficulty));
    ui::Show(image, image->Sprite() != nullptr);
    ui::Show(plate, !image->Sprite());
    ui::Show(rim, isLocked && !image->Sprite());
}

void UI_TourPoint::ShowStars() {
    ui::Show(ui::ParentOf(stars[0]), state == State::Cleared);
    if (state != State::Cleared) return;
    const int won = PZ::Utils::GetLevelStarRecordCount(sceneId);
    // A match without stars on the pitch and with fewer than two on record shows a single star,
    // the one at index 1, lit if won is 1. With 2 on record the whole row appears and indices 0
    // and 1 are lit.
    const bool hasOnlyOne = won < 2 && !PZ::GameData::HasStarsOnPitch(sceneId);
    for (int star = 0; star < std::ssize(stars); ++star) {
        const bool isWon = hasOnlyOne ? won > 0 : star < won;
        ui::Show(stars[star], !hasOnlyOne || star == 1);
        stars[star]->SetColor(isWon ? inks::Sun.color : starNotWon);
    }
}

/// A chest or a card bag. Of the locked points only the next one that has any shows it.
bool UI_TourPoint::ShowMark(bool isCheated) {
    using ChestType = CareerRewards::ChestType;
    const CareerRewards& rewards = CareerRewards::Now();
    std::optional<CareerRewards::Bag> bag;
    ChestType chest = ChestType::None;
    // Card bags replace chests altogether: while they are enabled the chests aren't asked, even if
    // this point has no bag. A cleared point gets neither.
    if (state != State::Cleared && rewards.cards.isEnabled()) {
        if (state != State::Locked || rewards.cards.nextBagScene(GameProgress::RawProgress()) == sceneId)
            bag = rewards.cards.UnclaimedAt(sceneId);
    } else if (state != State::Cleared) {
        if (state != State::Locked || isCheated || rewards.chests.isNext(sceneId))
            chest = rewards.chests.at(sceneId);
    }
    ui::Show(chestIcon, chest == ChestType::Avatar);
    ui::Show(chestIconHero, chest == ChestType::Player);
    ui::Show(cardBg, bag.has_value());
    if (bag) {
        cardBg->SetColor(GetCardBagLightColor(bag->type));
        // If there is no sprite for this type, the icon keeps the one it had.
        if (const auto own = PointSprite("tour_cardbag" + std::to_string(bag->type)))
            cardIcon->SetSprite(own);
    }
    rt::UiBox::Of(*mark).SetAnchoredPosition(state == State::OpenAhead ? rt::Vec2{0, 104} : rt::Vec2{});
    mark->Place().SetLocalScale(rt::Vec3{1, 1, 1} * (state == State::Current ? 1.6f : 1));
    return bag || chest != ChestType::None;
}

void UI_TourPoint::ShowCupIcon(const PZ::GameData::Scene& scene) {
    const char* name = PZ::ABTest::LevelTourCupMatchIcon() ? CupIconOf(scene) : nullptr;
    if (!name) return;
    icon->SetSprite(PointSprite(name));
    ui::Show(icon, true);
    ui::Show(text, false);
}

/// At a first arrival the flag and its large number wait for the map's flow.
void UI_TourPoint::TakeFlag(bool hasMark) {
    MoveOnto(flag->Owner(), Owner());
    flag->textCurrent->SetText(text->Text());
    // Without a mark the flag stands at once if this match's window has been popped before or the
    // flag comes back from the locker; otherwise it waits for OnPointActivated. With a mark, the
    // first visit is noted and the mark punched, while the particle waits for OnPointChest; later
    // visits show it directly.
    if (!hasMark) {
        if (rt::Settings::GetInt("popped_match_info") >= sceneId ||
            rt::Settings::Has("flag_back_from_locker"))
            OnPointActivated(false);
    } else if (rt::Settings::GetInt("last_chest_level") < sceneId) {
        rt::Settings::SetInt("last_chest_level", sceneId);
        rt::PunchScale(*mark, {0.5f, 0.5f, 0}, 0.6f, 4);
    } else {
        ShowParticle();
    }
}

void UI_TourPoint::ShowParticle() {
    MoveOnto(*particle, Owner());
    particle->SetActive(true);
}

// Takes the flag down and gives the number back, so that OnPointActivated can raise it afresh. It
// does nothing if the flag was never lent or isn't shown.
void UI_TourPoint::SetPreActivate() {
    if (!flag || !ui::IsShown(flag->flag)) return;
    flag->Hide();
    ui::Show(text, true);
}

void UI_TourPoint::OnPointActivated(bool animate) {
    if (state != State::Current) return;
    flag->ShowSideOf(sceneId);
    ui::Show(flag->flag, true);
    ui::Show(flag->textCurrent, true);
    ui::Show(text, false);
    if (!animate) return;
    flag->Raise();
    SoundEffect::Instance().Play(SoundID::NextLevel);
}

void UI_TourPoint::OnPointChest(bool popup) {
    if (particle && IsActiveAndEnabled()) StartCoroutine(ChestAnim(popup));
}

rt::Routine UI_TourPoint::ChestAnim(bool popup) {
    if (popup) starPopup->Play();
    // The wait also applies when popup is false: a popup that is already playing finishes before
    // the particle appears.
    co_await rt::Until([this] { return !starPopup->IsPlaying(); });
    ShowParticle();
}

void UI_TourPoint::OnLevelButtonClick() {
    // The button's range may reach further than this limit: with Progress 300 and RawProgress 301,
    // point 301 takes the tap and it ends here. The checks also serve the season statistics, whose
    // play action calls this method without the button.
    const int limit = PZ::UI_LevelTour::IsDeveloper() ? PZ::ABTest::MaxSceneId() : GameProgress::Progress();
    if (sceneId < 1 || sceneId > limit || SceneHelper::IsLoading()) return;
    Common::ViewManager& windows = Common::ViewManager::Instance();
    if (windows.GetWindow(PZ::UI_LevelTour::Win_MatchInfo)) return;   // a second finger
    PZ::GameData::ReloadLevels();
    // Has to succeed before a window opens; on failure the tap ends without sound or window.
    if (!PZ::GameDataEffective::SetupForSeason(sceneId)) return;
    SoundEffect::Instance().Play(SoundID::LevelStartPopup);
    if (PZ::ABTest::SimpleBonusItem()) {
        if (auto* prompt = windows.OpenWindow<Win_BonusItemPrompt>(Common::WindowID::Win_BonusItemPrompt))
            prompt->OnStartMatch.Add(this, &UI_TourPoint::OnLevelStart);
    } else if (auto* poster = windows.OpenWindow<Win_MatchInfo>(PZ::UI_LevelTour::Win_MatchInfo)) {
        poster->OnStartMatch.Add(this, &UI_TourPoint::OnLevelStart);
    }
}

/// Its button doesn't take the tap.
void UI_TourPoint::PointerClick(rt::PointerEvent&) {
    if (state != State::Locked) return;
    // Finishing a shake that still runs brings the point back to rest, so that quick taps don't
    // start from a tilted angle and leave it askew.
    rt::Tweens::CompleteOf(Owner());
    rt::PunchRotation(Owner(), {0, 0, 8}, 0.4f, 6);
}

void UI_TourPoint::OnLevelStart() {
    // The match is started by the map above this point; without one the signal has no effect.
    if (auto* map = Owner().GetAbove<PZ::UI_LevelTour>()) map->StartMatch();
}
