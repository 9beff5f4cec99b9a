/*
 * Shows and hides the marks on the pitch: the hero's name and mark, the icons over mates' heads,
 * and the mark for aiming at the ball. Marks are copies of templates, made hidden the first time
 * they are needed and kept on the man afterwards. The methods for mates decide by a rule who gets
 * which icon, and SetMark carries that out for one slot. Templates and parts of them may be
 * missing, so each step goes on without what it cannot find.
 */
#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/foundation/DeviceUtil.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/match/scene/FollowOnUI.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/scene/Registry.h"
#include "runtime/scene/Template.h"
#include "runtime/text/TextMesh.h"

using Common::PlayerBoneHolder;

namespace PZ {

namespace {

/// A hidden copy; none when the template is missing.
rt::Object* AddMark(rt::Object& parent, std::string_view name) {
    const auto mark =
        Common::ResourcesManager::Instance().LoadPrefab(rt::Format("Assets/GameData/Player/{0}", name));
    if (!mark) return nullptr;
    rt::Object& made = mark->Copy(parent);
    made.SetName(name);
    made.SetLayerBelow(Common::Layers::Number(Common::Layers::GameWidget));   // cutscenes do not show it
    made.SetActive(false);
    return &made;
}

void HideMark(const rt::Ref<rt::Object>& mark) {
    if (mark) mark->SetActive(false);
}

rt::TextMesh* LabelIn(rt::Object& parent, std::string_view name) {
    rt::Object* label = parent.Find(name);
    return label ? label->Get<rt::TextMesh>() : nullptr;
}

}   // namespace

void Match::ResetMarks(PlayerBoneHolder& man) {
    HideMark(man.heroMark);
    HideMark(man.heroName);
    // Made once for each figure and then reused; if the template was missing, the next reset tries
    // again.
    if (!man.offsideMark) man.offsideMark = AddMark(man.Owner(), "offsideMark");
    HideMark(man.offsideMark);
    StadiumSetup::ChooseShadow(man);
}

// Needs the hero to be chosen. The mark comes before the early return, because the name is filled
// in only when it is first made; later calls leave its texts alone.
void Match::AddHeroLabels() {
    PlayerBoneHolder& hero = *heroBoneHolder;
    if (!hero.heroMark) hero.heroMark = AddMark(hero.Owner(), "heroMark");
    if (hero.heroName) return;
    hero.heroName = AddMark(hero.Owner(), ABTest::MainCharacterPlanStyle() == 1 ? "heroNameNew" : "heroName");
    if (!hero.heroName) return;
    // A template without children has no text meshes of its own and follows the head by a
    // component instead. The others carry "name", "number" and "plate" as children.
    if (hero.heroName->ChildCount() == 0)
        hero.heroName->GetOrAdd<FollowOnUI>().headTarget = hero;   // a label on the screen
    if (rt::TextMesh* name = LabelIn(*hero.heroName, "name")) {
        name->SetText(HeroAvatarConfig::PlayingHeroName());
        // The text is limited before it is measured, so the plate fits what is really shown. A
        // name 1.2 wide gets a plate of 1.5, and one of 0.2 gets 0.8, because at least 0.5 is
        // counted.
        Common::Util::LimitTextMesh(*name, 1.5f, 0.1f);
        if (const rt::Object* plate = hero.heroName->Find("plate"))
            plate->Place().SetLocalScale(
                {std::max(name->Size().x, 0.5f) + 0.3f, plate->Place().LocalScale().y, 1});
    }
    if (rt::TextMesh* number = LabelIn(*hero.heroName, "number"))
        number->SetText(std::to_string(GameDataEffective::Now().GetMyCoatNumber()));
}

void Match::HideHeroName() {
    if (heroBoneHolder) HideMark(heroBoneHolder->heroName);
}

void Match::ShowHeroNameInReplay() {
    if (ABTest::MarkMainCharacterNamePlan() == 1 && PlayerSetting::HeroNameInputted()) ShowHeroName();
}

bool Match::IsHeroNameShown() const {
    return heroBoneHolder && heroBoneHolder->heroName && heroBoneHolder->heroName->IsActive();
}

// Can also hide the name: outside formal matches and in score mode a call switches it off.
void Match::ShowHeroName() {
    if (!heroBoneHolder || !heroBoneHolder->heroName) return;
    const GameDataEffective& context = GameDataEffective::Now();
    heroBoneHolder->heroName->SetActive(GameData::IsFormalMatch(context.MatchSceneId) && !context.ScoreMode);
}

/// `markOf` tells each man's mark, or none.
template <class Rule>
void Match::MarkMates(Rule markOf) {
    for (int slot = 0; slot < teamPlayerCount; ++slot) {
        // The rule is asked only about men who are there. Empty slots and the whole other side are
        // cleared, so no mark is left from an earlier choice.
        const PlayerInfo* mate = GetPlayerInfo(0, slot);
        SetMark(0, slot, mate ? markOf(*mate) : std::nullopt);
        SetMark(1, slot, std::nullopt);
    }
}

// Without a mark the parent is switched off and the icons vanish with it. A figure that has no
// such parent is passed over.
void Match::SetMark(int team, int slot, std::optional<Mark> mark) {
    const PlayerBoneHolder* man = GetPlayer(team, slot);
    if (!man || !man->selectedMark) return;
    man->selectedMark->SetActive(mark.has_value());
    if (!mark) return;

    rt::Object* icons = man->selectedMark->Find("headMark");
    if (!icons && !(icons = AddMark(*man->selectedMark, "headMark"))) return;
    // A fresh copy is hidden, so it has to be switched on here.
    icons->SetActive(true);
    // Measured from the man himself, 2.1 above his own origin, so an offset of the parent does not
    // matter.
    icons->Place().SetPosition(man->Place().TransformPoint({0, 2.1f, 0}));
    // The children are told apart by name. A mark shows only if its entry in markSprites, which
    // follows the order of Mark, is the name of a child.
    for (rt::Object* icon : icons->Children())
        icon->SetActive(icon->Name() == markSprites[static_cast<int>(*mark)]);
}

void Match::ShowSelectingMark(int exceptId) {
    MarkMates([&](const PlayerInfo& mate) {
        return mate.PlayerId != exceptId ? std::optional(Mark::Selecting) : std::nullopt;
    });
}

void Match::ShowSelectedMark(int playerId) {
    MarkMates([&](const PlayerInfo& mate) {
        return mate.PlayerId == playerId ? std::optional(Mark::Selected) : std::nullopt;
    });
}

/// The hero keeps what he has, and a star or a mask over a man's head is mark enough.
void Match::ShowHintMarkExcept(int playerId) {
    for (int slot = 0; slot < teamPlayerCount; ++slot) {
        const PlayerInfo* mate = GetPlayerInfo(0, slot);
        SetMark(1, slot, std::nullopt);
        // Skipped before his slot is set, since even an empty mark would take away what he has.
        if (mate && mate->IsHero) continue;
        const bool isHinted = mate && mate->PlayerId != playerId &&
                              !HeroStarManager::Instance().IsStarStickToPlayer(mate) &&
                              !RatingStarManager::Instance().IsStarStickToPlayer(mate) &&
                              !CarnivalManager::Instance().IsMaskStickToPlayer(mate);
        SetMark(0, slot, isHinted ? std::optional(Mark::Hinted) : std::nullopt);
    }
}

// Clears the hero's mark too, unlike the hints, which pass him over.
void Match::ClearAllMark() {
    MarkMates([](const PlayerInfo&) { return std::optional<Mark>(); });
}

/// It has one child for each way to show the sector.
void Match::ShowBallMark(int playerId, rt::Quat rotation) {
    if (!_ballMark) return;
    const int style = ABTest::SlideRangeOnTouch();
    rt::Transform& place = _ballMark->Place();
    // Style 1 lies under the ball, turned as asked, and keeps its own height even when the ball is
    // in the air. The other styles stand where the man is and ignore the rotation. If nobody has
    // the id, the mark is shown where it last was.
    if (style == 1)
        place.SetPositionAndRotation({GetBallPos().x, place.Position().y, GetBallPos().z}, rotation);
    else if (const PlayerBoneHolder* man = GetPlayerById(playerId))
        place.SetPosition(man->Place().Position());
    // The style is also the number of the child to show; a style without a child leaves them all
    // hidden.
    for (int child = 0; child < _ballMark->ChildCount(); ++child)
        _ballMark->Child(child).SetActive(child == style);
    _ballMark->SetActive(true);
}

void Match::HideBallMark() {
    HideMark(_ballMark);
}

}   // namespace PZ
