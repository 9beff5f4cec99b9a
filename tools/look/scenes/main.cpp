// Draws small scenes of the game without a display: `scenes NAME [MORE] FILE.png`.

#include <cstdio>
#include <exception>
#include <string>

#include "runtime/core/Text.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tools/look/scenes/Cutscenes.h"
#include "tools/look/scenes/Grounds.h"
#include "tools/look/scenes/Map.h"
#include "tools/look/scenes/Rooms.h"
#include "tools/look/scenes/Scenes.h"
#include "tools/look/scenes/Windows.h"
#include "tools/look/scenes/proof/Proof.h"

// Gives an empty picture for an unknown name, which `main` answers with the usage. Map, window and
// room return before the device is made here, as `DrawWindow` makes one in the size its words ask
// for.
static rt::Image Draw(const std::string& name, std::vector<std::string> more) {
    if (name == "map") return DrawMap(more);
    if (name == "window") return DrawWindow(more);
    if (name == "room") return DrawRoom(more);
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return {};
    if (name == "grounds") return DrawGrounds(more);
    if (name == "weather") return DrawAllWeather();
    if (name == "cutscene") return DrawCutscenes(more);
    if (name == "gestures") return DrawGestures();
    if (name == "effects") return DrawEffects();
    // Declared after the device, so the game ends while the device still exists.
    const StagedGame game;
    // The words are taken out as they are read, so the shelf and climate below see only what is
    // left. This must come before the first match is staged; with both words given, the later call
    // sets the mode.
    if (std::erase(more, "astc")) StagedGame::CompressTextures(1);
    if (std::erase(more, "etc2")) StagedGame::CompressTextures(2);
    if (name == "braids") return DrawBraids();
    if (name == "portraits") return DrawPortraits(more.empty() ? "people" : more[0]);
    if (name == "kits") return DrawKits();
    if (name == "wardrobe") return DrawWardrobe(more.empty() ? "outfits" : more[0]);
    if (name != "aim" && name != "play" && name != "close") return {};
    const bool isSoft = std::erase(more, "soft") > 0;
    // "small" counts only as the first word left, and the climate only as the last: "soft small 3"
    // gives a small, soft picture at night. Numbers below 1 become 1.
    const bool isSmall = !more.empty() && more[0] == "small";
    Moment moment(name, isSmall ? rt::Vec2{547, 972} : rt::Vec2{720, 1280},
                  {.climate = more.empty() ? 1 : std::max(rt::ToInt(more.back()), 1)});
    // The quality is set first, because it decides whether the depth of field is allowed.
    if (isSoft) StagedGame::SetQuality(3), moment.FocusOnHero();
    return *moment.stage.Take(moment.view)->Read();
}

int main(int count, char** arguments) {
    rt::Image picture;
    try {
        if (count >= 3 && std::string(arguments[1]) == "proof")
            return DrawProof({arguments + 2, arguments + count - 1}, arguments[count - 1]) ? 0 : 1;
        // The words between the name and the file: `scenes aim small 3 a.png` passes "small" and
        // "3". With three arguments the range is empty.
        if (count >= 3) picture = Draw(arguments[1], {arguments + 2, arguments + count - 1});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    // Ends with 0 when the picture is saved, 1 when saving or drawing fails, and 2 when nothing
    // was drawn.
    if (picture.width > 0) return rt::SavePng(picture, arguments[count - 1]) ? 0 : 1;
    std::puts(
        "scenes aim|play|close [small] [soft] [astc|etc2] [CLIMATE] FILE.png\n"
        "scenes wardrobe [outfits|hair|faces|items|joints] FILE.png\n"
        "scenes portraits [people|items|poses] FILE.png\n"
        "scenes kits [astc|etc2] FILE.png\n"
        "scenes braids FILE.png\n"
        "scenes map [road|entries|end|season|bag [WxH] [LANGUAGE]] FILE.png\n"
        "scenes window NAME [[WxH] WxH] [LANGUAGE] FILE.png\n"
        "scenes room locker|journey [MATCH] [full] [[WxH] WxH] [LANGUAGE] FILE.png\n"
        "scenes proof [EARLIER PROOF] [VISIT|WxH|LANGUAGE|all]... FOLDER\n"
        "scenes grounds [wide|NAME [CLIMATE]] FILE.png\n"
        "scenes cutscene NAME|FOLDER|all [packed|film|flip|night|away|wide|women|GROUND] FILE.png\n"
        "scenes weather|gestures|effects FILE.png");
    return 2;
}
