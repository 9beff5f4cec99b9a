/*
 * Draws one sprite for each club that has no mother club and packs them into a single atlas. The
 * parts of a crest become a mark, which `ExpandMarks` resolves with the shapes before the result
 * is drawn.
 */
#include "tools/contentc/pictures/Draw.h"
#include "tools/contentc/pictures/Marks.h"
#include "tools/contentc/pictures/Pictures.h"
#include "tools/contentc/tables/Tables.h"

namespace content {

void DrawCrests(Job& job) {
    const World world(job);
    const auto shapes = ReadShapes(job);
    std::vector<SpriteDrawing> sprites;
    for (const Team& team : world.teams) {
        if (team.IsNation() || team.mother) continue;
        const Crest& crest = team.crest;
        const std::string mark =
            rt::Format(R"(<crest outline="{0}" division="{1}" charge="{2}" field="{3}" second="{4}"/>)",
                       crest.outline, crest.division, crest.charge, crest.field, crest.second);
        // A crest fills a box of 200 x 240 and its rim stands out.
        const std::string svg = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-20 -12 240 264">)" +
                                ExpandMarks(mark, shapes) + "</svg>";
        constexpr float scale = 0.5f;
        sprites.push_back({team.CrestName(), DrawSvg(svg, scale), {}, {0.5f, 0.5f}, scale});
    }
    WriteAtlas(job, "AdLogo", sprites);
}

}   // namespace content
