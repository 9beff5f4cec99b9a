/*
 * Fills a window as it opens: the season's number and title, then a backdrop rendered from the end
 * of the current cutscene. The backdrop is tried before the hero because its texture decides
 * between them. With a picture the backdrop shows and the hero is not called; without one the
 * backdrop is hidden and the hero appears, provided the player has a season club.
 */
#include "game/career/transfer/Win_NewSeasonPrompt.h"

#include <algorithm>

#include "game/gamedata/career/SeasonClub.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/net/save/GameProgress.h"
#include "game/ui/controls/Optional.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/scene/Scene.h"

/// None without a cutscene.
static std::shared_ptr<rt::Texture> PictureOfCutsceneEnd(rt::Vec2 size) {
    rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector();
    const rt::Object* rig = director && director->IsActiveAndEnabled()
                                ? director->Owner().InScene().FindRoot(LevelTimelineLoader::k_camerasNodeName)
                                : nullptr;
    if (!rig) return nullptr;
    // Puts the scene in its final pose. This has to come before the search for an enabled camera,
    // as a cutscene may switch cameras on its way.
    director->SetTime(director->Duration());
    director->Evaluate();
    const auto cameras = rig->AllBelow<rt::Camera>();
    const auto filming = std::ranges::find_if(cameras, &rt::Camera::IsEnabled);
    if (filming == cameras.end()) return nullptr;

    rt::Camera& camera = **filming;
    // The picture is taken within this call, so the brain has to move the camera now and not at
    // some later frame.
    if (auto* brain = camera.Get<rt::CameraBrain>()) brain->UpdateNow();
    const auto target =
        std::make_shared<rt::RenderTarget>(static_cast<int>(size.x), static_cast<int>(size.y));
    // The former target is kept and put back after the one render; otherwise the camera would go
    // on drawing into the picture.
    const auto screen = std::exchange(camera.target, target);
    camera.Render();
    camera.target = screen;
    return target->Picture();
}

void Win_NewSeasonPrompt::Describe(rt::Fields<Win_NewSeasonPrompt>& saved) {
    saved("seasonBg", &Win_NewSeasonPrompt::seasonBg);
    saved("hero", &Win_NewSeasonPrompt::hero);
    saved("seasonText", &Win_NewSeasonPrompt::seasonText);
    saved("seasonTitle", &Win_NewSeasonPrompt::seasonTitle);
    saved("closeBtn", &Win_NewSeasonPrompt::closeBtn);
}

void Win_NewSeasonPrompt::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    seasonText->SetParam({GameProgress::SeasonID()});
    if (const PZ::GameData::Season* season = PZ::GameData::GetSeasonById(GameProgress::SeasonID()))
        ui::SetWritten(seasonTitle, PZ::GameData::GetString(season->SeasonTitleStr));

    seasonBg->SetTexture(PictureOfCutsceneEnd(seasonBg->Box().Size()));
    seasonBg->uv = {0.1f, 0.1f, 0.8f, 0.8f};
    const bool isFilmed = seasonBg->ShownTexture() != nullptr;
    ui::Show(seasonBg, isFilmed);
    if (const PZ::GameData::Club* club = PZ::GameData::MySeasonClub(); club && !isFilmed)
        hero->ShowHero(*club);
}
