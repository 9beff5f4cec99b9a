/*
 * Answers what lies over a pixel of the match picture. The constructor takes the painted graphics
 * and the rectangle of the hero's name at one moment, so an Overlay holds for that frame and a
 * later one needs a new object. A lookup tries the graphics first, then the name.
 */
#include "tools/robot/measures/Overlay.h"

#include <algorithm>
#include <set>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/windows/WindowBase.h"
#include "game/match/controller/GameView.h"
#include "game/match/scene/Match.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

/// Of the window, or of the part of the HUD.
std::string NameOf(const rt::UiGraphic& graphic) {
    const std::set<std::string_view> layers = {"Marks", "Comments", "Menu", "Sides"};   // each holds several
    // An id without a slash stays whole: `rfind` gives npos, and npos + 1 wraps to 0.
    if (const auto* window = graphic.Owner().GetAbove<Common::WindowBase>())
        return window->WindowId.substr(window->WindowId.rfind('/') + 1);
    const rt::Object* part = &graphic.Owner();
    // Stops just below the GameView or a layer, so a nested graphic gets the name of its whole
    // part.
    while (part->Parent() && !part->Parent()->Get<PZ::GameView>() && !layers.contains(part->Parent()->Name()))
        part = part->Parent();
    return part->Name();
}

rt::Rect HeroName(const PZ::Match& match) {
    const rt::Object* name =
        match.IsHeroNameShown() ? match.heroBoneHolder->heroName->Find("plate") : nullptr;
    if (!name || name->Parent()->Place().LocalScale().x == 0) return {};
    const rt::Vec3 low = ShownEye().WorldToPixels(name->Place().TransformPoint({-0.5f, -0.5f, 0})),
                   high = ShownEye().WorldToPixels(name->Place().TransformPoint({0.5f, 0.5f, 0}));
    // A plate behind the eye would still project to pixels, hence the test of depth.
    return low.z > 0 ? rt::Rect{low.x, low.y, high.x - low.x, high.y - low.y} : rt::Rect{};
}

}   // namespace

Overlay::Overlay(const PZ::Match& match) : painted(Painted::OnScreen(0.3f)), heroName(HeroName(match)) {}

std::string Overlay::Over(rt::Vec2 pixel) const {
    const auto hides =
        std::find_if(painted.rbegin(), painted.rend(), [&](const Painted& one) { return one.Hides(pixel); });
    if (hides != painted.rend()) return NameOf(*hides->graphic);
    return heroName.Contains(pixel) ? "heroName" : "";
}

}   // namespace robot
