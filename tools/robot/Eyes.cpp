/*
 * Reads the screen as a player would meet it: which controls a tap can reach, and which window and
 * scenes are showing. Pressables does the filtering and CanPress searches its result by name, so
 * both obey the set of names that LeaveAlone stores. The lists are built anew at each call and
 * describe only that moment; positions from an earlier frame may no longer fit.
 */
#include "tools/robot/Eyes.h"

#include <algorithm>

#include "game/foundation/windows/ViewManager.h"
#include "game/ui/Inks.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"

namespace robot {

static bool IsSun(const rt::UiGraphic* graphic) {
    const rt::Color color = graphic->Color(), sun = inks::Sun.color;
    // The differences of the three channels are added up, so tiny rounding passes; alpha plays no
    // part.
    return std::abs(color.r - sun.r) + std::abs(color.g - sun.g) + std::abs(color.b - sun.b) < 0.03f;
}

static std::set<std::string> leftAlone;

void LeaveAlone(std::set<std::string> names) {
    // Replaces the earlier set and does not add to it.
    leftAlone = std::move(names);
}

std::vector<Pressable> Pressables(const rt::Object* within) {
    std::vector<Pressable> found;
    for (const rt::Canvas* canvas : rt::Canvas::All()) {
        if (canvas->mode != rt::Canvas::Mode::Screen) continue;
        for (const rt::Control* control : canvas->Owner().AllBelow<rt::Control>()) {
            const rt::Object& object = control->Owner();
            if (leftAlone.contains(object.Name())) continue;
            if (!control->IsEnabled() || !control->IsInteractable() || (within && !object.IsBelow(*within)))
                continue;
            const auto corners = rt::UiBox::Of(object).WorldCorners();
            const rt::Vec2 middle{(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
            const auto hits = rt::PointerEvents::HitsAt(middle);
            // The topmost hit must lead up to this very control. A label on a button still counts
            // for the button, while a control under a dialog is dropped.
            if (hits.empty() || hits.front()->Owner().GetAbove<rt::Control>() != control) continue;
            const bool holdsOthers = object.AllBelow<rt::Control>().size() > 1;   // the coat around a dialog
            found.push_back({object.Name(), middle,
                             !holdsOthers && std::ranges::any_of(object.AllBelow<rt::UiGraphic>(), IsSun)});
        }
    }
    return found;
}

bool CanPress(std::string_view name) {
    return std::ranges::count(Pressables(), name, &Pressable::name) > 0;
}

std::string WindowName() {
    const Common::WindowBase* window = Common::ViewManager::Instance().GetCurrentWindow();
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole id is kept.
    return window && window->Owner().IsActive() ? window->WindowId.substr(window->WindowId.rfind('/') + 1)
                                                : "";
}

std::string SceneNames() {
    std::string names;
    for (int place = 0; place < rt::Scenes::Count(); ++place) {
        const rt::Scene& scene = *rt::Scenes::At(place);
        const auto shows = [](const rt::Object* root) {
            return root->IsActive() && root->Name().find("fireworks") == std::string::npos;
        };
        if (std::ranges::any_of(scene.Roots(), shows)) names += (names.empty() ? "" : "+") + scene.Name();
    }
    return names;
}

}   // namespace robot
