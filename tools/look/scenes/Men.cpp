#include "game/avatar/Figures.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "tools/look/scenes/Posing.h"
#include "tools/look/scenes/Scenes.h"

void DrawMen() {
    rt::RenderTarget& screen = rt::Gpu::Current()->Screen();
    screen.Clear(rt::Color::Hex(0x35A862));
    Figures men;
    FigureLook look{.kit = {.pattern = KitPattern::Slash}, .number = 9, .name = "Tarrow", .boot = inks::Sun};
    const rt::View view{.position = {0, 1.6f, -7.6f},
                        .rotation = rt::Quat::Euler(6, 0, 0),
                        .fieldOfView = 38,
                        .size = {720, 1280}};
    const struct {
        const Posture& posture;
        float x, y, z, facing;
    } places[] = {
        {postures::Stand, -0.8f, 0.62f, 0, 0},
        {postures::Run, 0.75f, 0.62f, 0, 0},
        {postures::WindUp, -0.8f, -1.45f, 0, 180},
        {postures::Cheer, 0.75f, -1.45f, 0, 20},
    };
    for (const auto& [posture, x, y, z, facing] : places) {
        const int man = men.Add(look);
        FigurePose pose = PoseOf(posture, {x, 0, z}, facing);
        pose.position.y += y;
        men.SetPose(man, pose);
        look.face.hair =
            static_cast<HairForm>((static_cast<int>(look.face.hair) + 1) % static_cast<int>(HairForm::Count));
    }
    const rt::RenderTarget::Use use(screen);
    men.Pose(view, rt::Normalized(rt::Vec3{-0.64f, 0.64f, -0.43f}));
    men.Draw(view);
}
