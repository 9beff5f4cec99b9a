#include "game/app/Sides.h"

#include <memory>
#include <optional>

#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/match/windows/ClubFans.h"
#include "runtime/assets/Files.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/UiImage.h"

namespace {

/// What a dialog lays over the screen it also lays over the crowd beside it.
rt::Color CoatOfWindow() {
    const Common::WindowBase* window = Common::ViewManager::Instance().GetCurrentWindow();
    const auto* ground = window ? window->Owner().Get<rt::UiImage>() : nullptr;
    return ground && !ground->Sprite() && ground->Alpha() < 1 ? ground->Color() : rt::Color{0, 0, 0, 0};
}

}   // namespace

void ShowSidesOnceWide() {
    struct Crowd {
        std::shared_ptr<rt::Texture> picture;
        const PZ::GameData::Club* club = nullptr;
        rt::Color coat{0, 0, 0, 0};
    };
    rt::Frame::On(rt::Step::Layout, [crowd = std::optional<Crowd>()]() mutable {
        const rt::Screen& screen = rt::Screen::Current();
        rt::Gpu* gpu = rt::Gpu::Current();
        if (!gpu || screen.shownWidth >= screen.windowWidth) return;
        const PZ::GameData::Club* club = PZ::GameData::MySeasonClub();
        const rt::Color coat = CoatOfWindow();
        if (crowd && (!crowd->picture || (crowd->club == club && crowd->coat == coat))) return;
        if (!crowd) {
            crowd.emplace();
            if (auto picture = rt::LoadImage(rt::Folders::Data() + "/data/sides.png"))
                crowd->picture = std::make_shared<rt::Texture>(std::move(*picture));
        }
        crowd->club = club;
        crowd->coat = coat;
        const rt::Color ink = ClubFans::Ink();
        gpu->SetSides(crowd->picture, rt::Lerp(ink, {coat.r, coat.g, coat.b, ink.a}, coat.a));
    });
}
