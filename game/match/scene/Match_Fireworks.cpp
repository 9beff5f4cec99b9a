/*
 * Chooses, prepares and plays the fireworks that a ground shoots off. ChooseFireworks switches on
 * one set of launchers at most and has InitFireworks paint it and hang a copy of the effect on
 * each launcher. PlayFireworks and StopFireworks then work on those copies, held in fireworksVfx,
 * and on the confetti routine. The set of launchers belongs to the ground and outlives the match,
 * so DestroyFireworks removes the copies and the painted picture and switches the set off.
 */
#include <algorithm>

#include "game/avatar/dressing/GraphicsUtils.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/level/effects/Effects.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/AutoRecycleRenderTexturePool.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Renderer.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/scene/Template.h"

namespace PZ {

namespace {

using rt::Color;

/// With the flag's plans the matches take turns.
enum class Display { Rockets, Flames, Fog, Confetti };

// The remainder picks the display in the order of the enum: scene 4 has rockets, 5 flames, 6 fog
// and 7 confetti. The order of the enum must therefore stay as it is.
Display DisplayOfMatch() {
    return ABTest::GoalFireworksMode() == 0 ? Display::Rockets
                                            : static_cast<Display>(CurrentMode().MatchSceneId % 4);
}

// The name is the end of an effect's file name, as in "fx_flame_red", so it has to match an asset.
struct NamedColor {
    Color color;
    const char* name;
};
constexpr Color fireworkColors[] = {Color::Hex(0xFF4500), Color::Hex(0xFFD700), Color::Hex(0xA020F0),
                                    Color::Hex(0x1E90FF)};
constexpr NamedColor flameColors[] = {{Color::Hex(0xFF661D), "red"},
                                      {Color::Hex(0xFFFF58), "yellow"},
                                      {Color::Hex(0x2583F4), "blue"},
                                      {Color::Hex(0xFF5BFF), "purple"}};
constexpr NamedColor fogColors[] = {
    {Color::Hex(0xFFB3EC), "mix"}, {Color::Hex(0xE88A1D), "orange"}, {Color::Hex(0xF9737C), "pink"}};

/// The shirt of the player's side, as its kit file writes it.
std::string OwnCoat() {
    // The second row is used where there is one, otherwise the first.
    const auto rows = TeamAvatarHelper::ReadTeamRows(GameDataEffective::Now().MyTeamAvatarId);
    return rows[std::min<size_t>(1, rows.size() - 1)].at(1);
}

std::string NearestToOwnCoat(std::span<const NamedColor> choices) {
    std::vector<Color> colors;
    for (const NamedColor& choice : choices) colors.push_back(choice.color);
    // The helper hands back a colour, not a place in the list, so the name is found by comparing
    // colours. If none is equal, the first choice stands in.
    const auto nearest = std::ranges::find(
        choices, TeamAvatarHelper::GetApproximateCoatColor(OwnCoat(), colors), &NamedColor::color);
    return (nearest == choices.end() ? choices.front() : *nearest).name;
}

std::string EffectOf(Display display) {
    switch (display) {
        case Display::Flames:
            return "fx_flame_" + NearestToOwnCoat(flameColors);
        case Display::Fog:
            return "fx_fog_" + NearestToOwnCoat(fogColors);
        case Display::Confetti:
            // Confetti scenes leave remainder 3, so taking off 3 and dividing by 4 numbers them in
            // a row, and the six variants take turns: scene 3 gives 1, scene 7 gives 2, scene 23
            // gives 6, and scene 27 starts again at 1.
            return rt::Format("fx_confetti_{0}", (CurrentMode().MatchSceneId - 3) / 4 % 6 + 1);
        default:
            return "fx_yanhua";
    }
}

/// The picture is lent to a new material, and goes back when that is replaced or gone.
void PaintLaunchers(rt::Renderer& launchers, Color first, Color second) {
    const auto mask = TexturePool::Loader("Assets/Models/stadium2/yanhua.tga", false);
    const auto base = TexturePool::Loader("Assets/Models/stadium2/yanhua_base.tga", false);
    const auto paint = GraphicsUtils::NewMaterial("Pz/ApplyColor1Color2");
    // Nothing has been changed up to here, so a missing asset leaves the launchers as they were.
    if (!mask || !base || !paint) return;
    paint->values.SetColor("_Color1", first);
    paint->values.SetColor("_Color2", second);
    paint->values.SetTexture("_AlphaTex", mask);
    // A copy is painted, so other users of the same material keep their look.
    const auto painted = std::make_shared<rt::Material>(*launchers.materials.at(0));
    const auto target = Common::CommonAutoRecycleRenderTexturePool::Instance().GetRenderTexture(
        base->Width(), base->Height(), *painted);
    // The target comes from a pool and may still hold an earlier picture, which would show through
    // where the new one is transparent.
    target->Clear({0, 0, 0, 0});
    const GraphicsUtils::Into into(*target);
    GraphicsUtils::DrawTexture({0, 0, static_cast<float>(base->Width()), static_cast<float>(base->Height())},
                               base, paint.get());
    painted->values.SetTexture("_MainTex", target->Picture());
    launchers.materials[0] = painted;
}

void PlayEffect(rt::Object& effect) {
    if (auto* particles = effect.GetBelow<rt::ParticleSystem>()) particles->Play();
}

}   // namespace

/// A ground has three sets of launchers. They are for the home side, and for both in a final.
void Match::ChooseFireworks() {
    const GameDataEffective& context = GameDataEffective::Now();
    if (!context.Scene) return;
    std::vector<Color> finalColors;
    // Only a neutral ground asks for the colours of the competition. If it has some, they allow
    // fireworks even when the player's side is not at home.
    if (context.Scene->IsNeutral == 1)
        if (const GameData::Competition* competition = GameData::GetCompetitionByScene(*context.Scene))
            finalColors = GameData::GetCompetitionStadiumColor(competition->Id, false);
    const bool isAllowed = context.Scene->IsHome || !finalColors.empty();

    const int mode = ABTest::GoalFireworksMode();
    std::string_view wanted;
    if (mode == 0 && isAllowed) wanted = "fireworks";
    // Mode 1 keeps to the same permission as mode 0, while mode 2 shoots at every ground. If no
    // case applies, the name stays empty and the loop below switches all the sets off.
    if (mode == 2 || (mode == 1 && isAllowed))
        wanted = DisplayOfMatch() == Display::Confetti ? "fireworks_confetti" : "fireworks_flame";

    for (rt::Object* root : StadiumSetup::Roots()) {
        const std::string& name = root->Name();
        if (name != "fireworks" && name != "fireworks_flame" && name != "fireworks_confetti") continue;
        root->SetActive(name == wanted);
        if (name == wanted) fireworks = root;
    }
    if (fireworks) InitFireworks(finalColors);
}

void Match::InitFireworks(const std::vector<Color>& stadiumColors) {
    const bool isPlain = ABTest::GoalFireworksMode() == 0;
    const rt::Object* launchers = fireworks->Find("yanhua");
    auto* renderer = launchers ? launchers->Get<rt::Renderer>() : nullptr;
    if (isPlain && renderer && !CurrentStadium().isWorldCups) {
        // Of three or more stadium colours the second and third are used. A shorter list is
        // ignored in favour of the team's own coat.
        const auto [first, second] =
            stadiumColors.size() >= 3
                ? std::pair(stadiumColors[1], stadiumColors[2])
                : TeamAvatarHelper::GetTeamCoatColor(GameDataEffective::Now().MyTeamAvatarId);
        PaintLaunchers(*renderer, first, second);
    }

    const Display display = DisplayOfMatch();
    const auto effect =
        Common::ResourcesManager::Instance().LoadPrefab(Effects::k_effect_dir + EffectOf(display));
    // Without the effect the list of copies stays empty, and playing or stopping does nothing to
    // the launchers.
    if (!effect) return;
    const float muzzle = isPlain                        ? 2.87f
                         : display == Display::Confetti ? 2.3f
                                                        : 1.3f;   // a launcher points along z
    for (rt::Object* launcher : fireworks->Children()) {
        rt::Object& made = effect->Copy(*launcher);
        made.Place().SetLocalPosition({0, 0, muzzle});
        made.Place().SetLocalRotation({});
        fireworksVfx.emplace_back(made);
    }
    // The other displays get their colour through the choice of the asset. Rockets are tinted
    // here, after the copies are made, so the search below the launchers finds them too.
    if (display == Display::Rockets) {
        const Color color = TeamAvatarHelper::GetApproximateCoatColor(OwnCoat(), fireworkColors);
        for (rt::ParticleSystem* particles : fireworks->AllBelow<rt::ParticleSystem>())
            particles->startColor = color;
    }
}

void Match::PlayFireworks() {
    for (const auto& effect : fireworksVfx)
        if (effect) PlayEffect(*effect);
    // An earlier goal's routine may still be running, and two at once would double the bursts.
    confetti.Stop();
    if (DisplayOfMatch() == Display::Confetti) confetti = StartCoroutine(RepeatConfetti());
}

// Adds four bursts to the one PlayFireworks has just shot, at 0.5, 1, 1.5 and 2 seconds. Each
// burst checks the effects again, because one may have gone during the wait.
rt::Routine Match::RepeatConfetti() {
    for (int burst = 0; burst < 4; ++burst) {
        co_await rt::Seconds(0.5f);
        for (const auto& effect : fireworksVfx)
            if (effect) PlayEffect(*effect);
    }
}

void Match::StopFireworks() {
    confetti.Stop();
    for (const auto& effect : fireworksVfx) {
        auto* particles = effect ? effect->GetBelow<rt::ParticleSystem>() : nullptr;
        if (!particles) continue;
        particles->Stop();
        // Stopping only ends the supply; clearing also takes away what is still in the air.
        particles->Clear();
    }
}

/// The ground stays for the next match, which may be somebody else's.
void Match::DestroyFireworks() {
    confetti.Stop();
    // The list is emptied before the effects are destroyed, so nothing can play them afterwards.
    for (const auto& effect : std::exchange(fireworksVfx, {}))
        if (effect) effect->Destroy();
    if (!fireworks) return;
    const rt::Object* launchers = fireworks->Find("yanhua");
    if (auto* renderer = launchers ? launchers->Get<rt::Renderer>() : nullptr)
        renderer->OwnMaterial().values.Remove("_MainTex");
    fireworks->SetActive(false);
}

}   // namespace PZ
