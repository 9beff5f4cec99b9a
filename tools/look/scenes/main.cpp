// Draws small scenes of the game without a display: `scenes NAME FILE.png`.

#include <cstdio>
#include <map>
#include <string>

#include "runtime/core/Log.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "tools/look/scenes/Cutscenes.h"
#include "tools/look/scenes/Grounds.h"
#include "tools/look/scenes/Scenes.h"

int main(int count, char** arguments) {
    if (count >= 3 && (arguments[1] == std::string("grounds") || arguments[1] == std::string("weather"))) {
        const auto gpu = rt::Gpu::Offscreen(720, 1280);
        if (!gpu) return 1;
        const rt::Image sheet =
            arguments[1][0] == 'w' ? DrawAllWeather() : DrawGrounds({arguments + 2, arguments + count - 1});
        return rt::SavePng(sheet, arguments[count - 1]) ? 0 : 1;
    }
    if (const std::string kind = count >= 3 ? arguments[1] : "";
        kind == "cutscene" || kind == "gestures" || kind == "effects") {
        const auto gpu = rt::Gpu::Offscreen(720, 1280);
        if (!gpu) return 1;
        const rt::Image sheet = kind == "gestures"  ? DrawGestures()
                                : kind == "effects" ? DrawEffects()
                                                    : DrawCutscenes({arguments + 2, arguments + count - 1});
        return rt::SavePng(sheet, arguments[count - 1]) ? 0 : 1;
    }
    const std::map<std::string, void (*)()> scenes{
        {"close", DrawCloseUp}, {"men", DrawMen},       {"pitch", DrawPitchScene}, {"aim", DrawAim},
        {"play", DrawPlay},     {"engine", DrawEngine}, {"weather", DrawWeather}};
    const auto scene = scenes.find(count > 1 ? arguments[1] : "");
    if (count != 3 || scene == scenes.end()) {
        std::puts("scenes NAME FILE.png, with one of these names:");
        for (const auto& [name, draw] : scenes) std::printf("  %s\n", name.c_str());
        return 2;
    }
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return 1;
    scene->second();
    return rt::SavePng(*gpu->Screen().Read(), arguments[2]) ? 0 : 1;
}
