#include "game/app/Sides.h"

#include <memory>
#include <optional>

#include "game/gamedata/career/SeasonClub.h"
#include "game/match/windows/ClubFans.h"
#include "runtime/assets/Files.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"

void ShowSidesOnceWide() {
    struct Crowd {
        std::shared_ptr<rt::Texture> picture;
        const PZ::GameData::Club* club = nullptr;
    };
    rt::Frame::On(rt::Step::Layout, [crowd = std::optional<Crowd>()]() mutable {
        const rt::Screen& screen = rt::Screen::Current();
        rt::Gpu* gpu = rt::Gpu::Current();
        if (!gpu || screen.shownWidth >= screen.windowWidth) return;
        const PZ::GameData::Club* club = PZ::GameData::MySeasonClub();
        if (crowd && (!crowd->picture || crowd->club == club)) return;
        if (!crowd) {
            crowd.emplace();
            if (auto picture = rt::LoadImage(rt::Folders::Data() + "/data/sides.png"))
                crowd->picture = std::make_shared<rt::Texture>(std::move(*picture));
        }
        crowd->club = club;
        gpu->SetSides(crowd->picture, ClubFans::Ink());
    });
}
