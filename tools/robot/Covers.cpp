/*
 * Tests in each picture of the play whether a visible part of the HUD lies over a point that the
 * player has to see, and counts the pictures for each pair of hidden and hiding thing. The counts
 * belong to a stretch, which ends when the player is asked for a decision, when that ends, or when
 * the level changes. `Watch` gathers them, `NoteStretch` appends them to a text file, and `Tell`
 * later adds up the stretches in that file.
 */
#include "tools/robot/Covers.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <set>
#include <vector>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/replay/Footage.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiText.h"
#include "tools/robot/Picture.h"

namespace robot {
namespace {

constexpr const char* ofCovers = ".covers";

struct Plate {
    std::string name;
    std::vector<const rt::UiGraphic*> graphics;
    rt::Rect area;   // in pixels, when it has no graphics

    // The pixel is taken into the space of each graphic, so moved or scaled ones are tested where
    // they are drawn.
    bool Hides(rt::Vec2 pixel) const {
        return area.Contains(pixel) || std::ranges::any_of(graphics, [&](const rt::UiGraphic* graphic) {
                   return graphic->IsHit(graphic->Box().PixelToLocal(pixel));
               });
    }
};

// Gathers the graphics of a whole subtree that are opaque enough to hide something. The alpha of
// nested groups multiplies: a graphic of 0.5 in a group of 0.5 has 0.25, which is below the limit.
// An inactive object, or one scaled flat, ends the walk with all its children.
void Collect(const rt::Object& object, float alpha, Plate& plate) {
    constexpr float hides = 0.3f;
    if (!object.IsActive() || object.Place().LocalScale().y == 0) return;
    if (const auto* group = object.Get<rt::UiGroup>()) alpha *= group->alpha;
    for (rt::Component* component : object.Components())
        if (const auto* graphic = dynamic_cast<const rt::UiGraphic*>(component);   // letters stand on plates
            graphic && !dynamic_cast<const rt::UiText*>(graphic) && graphic->Alpha() * alpha > hides)
            plate.graphics.push_back(graphic);
    for (const rt::Object* child : object.Children()) Collect(*child, alpha, plate);
}

std::vector<Plate> PlatesOver(const PZ::Match& match) {
    // These are split into their children, so that a cover is reported under the name of the part
    // and not of the layer.
    const std::set<std::string_view> layers = {"Marks", "Comments", "Menu"};   // each holds several
    std::vector<Plate> plates;
    const auto add = [&](const rt::Object& part) {
        Collect(part, 1, plates.emplace_back(part.Name()));
        // A part without a visible graphic can hide nothing, and leaves no plate.
        if (plates.back().graphics.empty()) plates.pop_back();
    };
    for (const rt::Object* part : match.gameView->Owner().Children()) {
        if (!layers.contains(part->Name()))
            add(*part);
        else if (part->IsActive())
            for (const rt::Object* one : part->Children()) add(*one);
    }
    const rt::Object* name =
        match.IsHeroNameShown() ? match.heroBoneHolder->heroName->Find("plate") : nullptr;
    if (!name || name->Parent()->Place().LocalScale().x == 0) return plates;
    // The name hangs in the world and not in the HUD, so two opposite corners of its unit square
    // are projected to get its area in pixels.
    const rt::Vec3 low = Eye().WorldToPixels(name->Place().TransformPoint({-0.5f, -0.5f, 0})),
                   high = Eye().WorldToPixels(name->Place().TransformPoint({0.5f, 0.5f, 0}));
    if (low.z > 0) plates.push_back({"heroName", {}, {low.x, low.y, high.x - low.x, high.y - low.y}});
    return plates;
}

struct Needed {
    std::string name;
    rt::Vec3 place;
};

std::vector<Needed> WhatOneNeeds(const PZ::Match& match, bool isAsked) {
    std::vector<Needed> all{{"ball", match.GetBallPos()}};
    // Three points across the goal at half its height share one name, so hiding a single one
    // counts as hiding the goal.
    for (const float side : {-0.8f, 0.f, 0.8f})
        all.push_back({"goal", {Court::pitchHalfW, Court::goalHeight / 2, side * Court::goalHalfWidth}});
    if (!isAsked) return all;
    for (int team = 0; team < PZ::Match::teamCount; ++team)
        for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot)
            if (match.GetPlayerInfo(team, slot))
                all.push_back(
                    {team == 0 ? "mate" : "opponent", Figure::Of(*match.GetPlayer(team, slot)).skull});
    return all;
}

}   // namespace

std::string Covers::Watch() {
    constexpr int noticed = 6;   // pictures
    const PZ::Match* match = views.empty() ? nullptr : PZ::Match::GetMatch();
    if (!match || !ShowsPlay(*match) || match->LastScorePlayerId >= 0) return {};
    const PZ::BallDestInput& input = *match->ballDestInput;
    const bool asks = input.Waitinput && input.InputStep() != PZ::BallDestInput::INPUT_STATE::INPUT_NONE;
    // The old stretch must be written before the two fields below change, since its lines carry
    // their values. Frames that return above end no stretch.
    if (asks != isAsked || level != PZ::MatchLevels::CurrentLevelId()) NoteStretch();
    isAsked = asks;
    level = PZ::MatchLevels::CurrentLevelId();
    ++pictures;
    // A set, so that a pair counts once a picture however many points or men are hidden.
    std::set<Cover> covers;
    const std::vector<Plate> plates = PlatesOver(*match);
    for (const Needed& one : WhatOneNeeds(*match, isAsked)) {
        if (!IsInPicture(one.place, 0)) continue;
        const rt::Vec3 pixel = Eye().WorldToPixels(one.place);
        for (const Plate& plate : plates)
            if (plate.Hides({pixel.x, pixel.y})) covers.insert({one.name, plate.name});
    }
    std::string picture;
    // Equality names the picture once a stretch, at the sixth hidden one; the six need not follow
    // each other. If several pairs get there in the same frame, the last one gives the name.
    for (const Cover& cover : covers)
        if (++found[cover] == noticed)
            picture = rt::Format("{0}_over_{1}_{2}_{3}", cover.second, cover.first, GameProgress::Progress(),
                                 level);
    return picture;
}

void Covers::NoteStretch() {
    std::ofstream lines(views + ofCovers, std::ios::app);
    const auto note = [&](const Cover& cover, int count) {
        // The flag is written as 0 or 1, which is what `Tell` reads back into a bool. The names
        // are read up to the next blank, so they must not contain one.
        lines << rt::Format("{0} {1} {2} {3} {4} {5}\n", int{isAsked}, GameProgress::Progress(), level,
                            cover.first, cover.second, count);
    };
    // The total of the stretch, by which `Tell` divides. It precedes the covers and is left out
    // for a stretch without pictures, as before the first one.
    if (pictures > 0) note({"all", "all"}, pictures);
    for (const auto& [cover, count] : found) note(cover, count);
    pictures = 0;
    found.clear();
}

void Covers::Tell(const std::string& views) {
    struct Sum {
        int times = 0, pictures = 0;
    };
    std::map<std::pair<bool, Cover>, Sum> sums;
    std::ifstream text(views + ofCovers);
    bool asked = false;
    int scene = 0, shownLevel = 0, count = 0;
    for (Cover cover; text >> asked >> scene >> shownLevel >> cover.first >> cover.second >> count;) {
        Sum& sum = sums[{asked, cover}];
        // One line is one stretch, so this counts decisions or spells of play. With stretches of
        // 60 and 40 pictures and a cover in 10 of the first, `Tell` prints 1 of 2 times and 10.00
        // %.
        ++sum.times;
        sum.pictures += count;
    }
    for (const auto& [what, sum] : sums) {
        const auto& [isAsked, cover] = what;
        const Sum& all = sums[{isAsked, {"all", "all"}}];
        if (cover.first != "all")
            std::printf("covers: %s, %s over %s: %d of %d times, %.2f %% of the pictures\n",
                        isAsked ? "asked" : "play", cover.second.c_str(), cover.first.c_str(), sum.times,
                        all.times, 100. * sum.pictures / all.pictures);
    }
}

}   // namespace robot
