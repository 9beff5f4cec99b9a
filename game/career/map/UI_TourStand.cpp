/*
 * Shows a trophy or a shirt beside the route and lets it fall into place. Show sets which layers
 * are seen for a state, ShowTrophy and ShowShirt choose sprites and colours for the shared icon,
 * and Drop runs the fall as a coroutine. The fall hides the shadow and moves the anchor, and
 * Disabled restores both, so a fall that is cut short still leaves the stand in its place.
 */
#include "game/career/map/UI_TourStand.h"

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/scene/Fields.h"

static std::shared_ptr<rt::Sprite> StandSprite(const std::string& name) {
    return Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlasLevelTour, name);
}

void UI_TourStand::Describe(rt::Fields<UI_TourStand>& saved) {
    saved("shape", &UI_TourStand::shape);
    saved("button", &UI_TourStand::button);
    saved("cast", &UI_TourStand::shadow);
    saved("icon", &UI_TourStand::icon);
    saved("outline", &UI_TourStand::outline);
    saved("dropAnchor", &UI_TourStand::dropAnchor);
    saved("dirt", &UI_TourStand::dirt);
    saved("ribbons", &UI_TourStand::ribbons);
    saved("pattern", &UI_TourStand::pattern);
    saved("numberText", &UI_TourStand::numberText);
    saved("captain", &UI_TourStand::captain);
}

void UI_TourStand::Show(State shown) {
    state = shown;
    ui::Show(shadow, state == State::Won);
    ui::Show(icon, state == State::Won);
    ui::Show(outline, state == State::NotYet);
}

void UI_TourStand::ShowTrophy(const std::string& name) {
    // The "_lt" sprite decides for all three layers, so a trophy never mixes its own icon with the
    // shadow or outline of the fallback. "trophy_league" is looked up as "trophy_league_lt".
    const auto own = StandSprite(name + "_lt");
    const std::string& drawn = own ? name : shape;
    icon->SetSprite(StandSprite(drawn + "_lt"));
    shadow->SetSprite(StandSprite(drawn + "_shadow"));
    outline->SetSprite(StandSprite(drawn + "_open"));
    if (!icon->Sprite()) rt::Log::Error("Missing sprite：{0}", drawn);
}

void UI_TourStand::TieRibbons(std::string_view competitionId) {
    using Slot = PZ::GameData::eCompetitionColor;
    for (const auto& [ribbon, slot] :
         {std::pair{ribbons[0], Slot::TransferSecond}, {ribbons[1], Slot::TransferMain}}) {
        ribbon->SetColor(PZ::GameData::GetCompetitionColorById(competitionId, slot, false));
        ui::Show(ribbon, true);
    }
}

bool UI_TourStand::ShowShirt(int teamAvatarId, int number, bool isCaptain) {
    // Comparing and storing happen in one step; the sprite lookups below are skipped when kit and
    // number are as before.
    if (std::exchange(worn, {teamAvatarId, number}) == std::pair(teamAvatarId, number)) return false;
    const Cloth coat = TeamAvatarHelper::GetTeamKitPathInfo(teamAvatarId).Coat;
    const rt::Color first = coat.MainColor.value_or(inks::Stone.color);
    // The pattern's sprite is named like the cloth's file, without folder and extension:
    // "kits/stripes.png" gives "stripes". A path without a slash also works, because npos + 1
    // wraps to 0.
    const std::string file = coat.ClothPath.substr(coat.ClothPath.rfind('/') + 1);
    icon->SetColor(first);
    pattern->SetSprite(StandSprite(file.substr(0, file.rfind('.'))));
    // Without a second colour the pattern takes the shirt's first one.
    pattern->SetColor(coat.AuxilColor.value_or(first));
    ui::Show(pattern, pattern->Sprite() != nullptr);

    const bool isLight = inks::Luminance(first) > 0.3f;
    numberText->SetText(number > 0 ? std::to_string(number) : "");
    numberText->SetColor(isLight ? inks::Night.color : inks::Chalk.color);
    numberText->outlineColor = first;
    ui::Show(captain, isCaptain);
    return true;
}

void UI_TourStand::Drop() {
    // An earlier fall is stopped first, or two routines would move the same anchor.
    dropping.Stop();
    if (IsActiveAndEnabled()) dropping = StartCoroutine(DelayShowRotateAnim());
}

// The resting state: the card on its anchor and the shadow visible. It serves both the end of a
// fall and a stand that is switched off during one.
void UI_TourStand::Disabled() {
    rt::UiBox::Of(*dropAnchor).SetAnchoredPosition({});
    shadow->SetEnabled(true);
}

rt::Routine UI_TourStand::DelayShowRotateAnim() {
    constexpr float fallTime = 0.25f, height = 420;
    shadow->SetEnabled(false);
    SoundEffect::Instance().Play(SoundID::MapFall);
    for (float time = 0; time < fallTime; time += rt::Clock::DeltaTime()) {
        // The height shrinks with the square of the time, so the card speeds up: 420 at the start,
        // 315 after half the time, 0 at the end.
        rt::UiBox::Of(*dropAnchor)
            .SetAnchoredPosition({0, height * (1 - time * time / (fallTime * fallTime))});
        co_await rt::NextFrame();
    }
    // The loop ends without drawing the exact end of the fall, so this sets the anchor to zero and
    // brings back the shadow before the dirt flies.
    Disabled();
    dirt->Play();
    SoundEffect::Instance().MiddleVibrate();
    // Keeps the routine alive a little after the landing, so IsDropping stays true for that time.
    co_await rt::Seconds(0.15f);
}
