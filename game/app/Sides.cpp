/*
 * Colours the crowd picture beside the game's column and hands it to the graphics. A callback in
 * the layout step compares the player's club and the current window with what it last showed, and
 * sets the sides again only when one of them has changed. The ink comes from the club, and a
 * dialog's ground is blended over it.
 */
#include "game/app/Sides.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/match/windows/UI_ClubSide.h"
#include "runtime/assets/Files.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/UiImage.h"

namespace {

/// The shade of the player's club.
rt::Color InkOfFans(const PZ::GameData::Club* club) {
    return club ? UI_ClubSide::InkOf(*club).shade : inks::Night.color;
}

constexpr rt::Color clear{0, 0, 0, 0};

/// The ink that fills its box.
rt::Color GroundOf(const rt::Object& part) {
    // Only an image without a sprite is a plain area of colour; anything else counts as clear.
    const auto* image = part.Get<rt::UiImage>();
    return image && !image->Sprite() ? image->Color() : clear;
}

/// What a dialog lays over the screen it also lays over the crowd beside it. A page doesn't.
rt::Color CoatOfWindow() {
    const Common::WindowBase* window = Common::ViewManager::Instance().GetCurrentWindow();
    if (!window) return clear;
    const rt::Object& whole = window->Owner();
    const auto isPage = [&](const rt::Object* part) {
        return part->IsActive() && GroundOf(*part).a == 1 &&
               rt::UiBox::Of(*part).Size() == rt::UiBox::Of(whole).Size();
    };
    // A page may be opaque itself or through one active direct child of the same size. Either way
    // the crowd keeps its ink.
    return isPage(&whole) || std::ranges::any_of(whole.Children(), isPage) ? clear : GroundOf(whole);
}

}   // namespace

void ShowSidesOnceWide() {
    struct Crowd {
        std::shared_ptr<rt::Texture> picture;
        const PZ::GameData::Club* club = nullptr;
        rt::Color coat = clear;
    };
    rt::Frame::On(rt::Step::Layout, [crowd = std::optional<Crowd>()]() mutable {
        const rt::Screen& screen = rt::Screen::Current();
        rt::Gpu* gpu = rt::Gpu::Current();
        if (!gpu || screen.column.width >= screen.windowWidth) return;
        const PZ::GameData::Club* club = PZ::GameData::MySeasonClub();
        const rt::Color coat = CoatOfWindow();
        // If the picture could not be loaded, the first pass was the last: it is not tried again
        // in each frame.
        if (crowd && (!crowd->picture || (crowd->club == club && crowd->coat == coat))) return;
        if (!crowd) {
            crowd.emplace();
            if (auto picture = rt::LoadImage(rt::Folders::Data() + "/data/sides.png"))
                crowd->picture = std::make_shared<rt::Texture>(std::move(*picture));
        }
        crowd->club = club;
        crowd->coat = coat;
        const rt::Color ink = InkOfFans(club);
        // The coat's alpha is the weight and the ink keeps its own alpha. A black coat at 0.5
        // halves red, green and blue; a clear one changes nothing.
        gpu->SetSides(crowd->picture, rt::Lerp(ink, {coat.r, coat.g, coat.b, ink.a}, coat.a));
    });
}
