#include "game/match/windows/rewind/GrassMarks.h"

#include <algorithm>
#include <functional>

#include "game/foundation/Extentions.h"
#include "game/foundation/Layers.h"
#include "game/level/Court.h"
#include "game/match/replay/Footage.h"
#include "runtime/draw/Renderer.h"

namespace {

constexpr rt::Vec3 corner = Court::CornerPos;

void Print(rt::Object& marks, rt::Vec3 from, rt::Vec3 to, rt::Color ink) {
    rt::Object& mark = rt::Object::Create("Mark", marks);
    mark.SetLayer(Common::Layers::Number(Common::Layers::GameWidget));
    rt::MeshData area{.positions = {from, {from.x, 0, to.z}, to, {to.x, 0, from.z}},
                      .indexes = {0, 1, 2, 0, 2, 3}};
    auto& look = mark.Add<rt::MeshRenderer>();
    look.mesh = std::make_shared<rt::Mesh>(std::move(area));
    look.materials = {std::make_shared<rt::Material>(rt::Shader::Find("Cutscene/Red Grass"))};
    look.block.SetColor("_Color", ink);
}

/// Where offside begins, as the match engine judges it.
float OffsideLine(const Footage& kick) {
    const Footage::Moment& moment = kick.moments[0];
    std::vector<float> defenders;
    for (int man = kick.defenders[0]; man < kick.defenders[1]; ++man)
        defenders.push_back(moment.men[man].hips.x);
    std::ranges::sort(defenders, std::greater());
    return std::max({0.f, moment.ball.x, defenders.size() > 1 ? defenders[1] : 0});
}

}   // namespace

void GrassMarks::AddOffside(rt::Object& marks, const EngineFrame& kick, int man) {
    constexpr float edge = 0.3f, inside = 0.6f;   // m: its own width; so far in he stands at least
    const Footage footage = Footage::Read({&kick, 1}, false);
    const float line = std::min(OffsideLine(footage), footage.At(0, man).hips.x - inside);
    Print(marks, {line, 0, -corner.z}, corner, rt::Color::Hex(0x7A1730));
    Print(marks, {line, 0, -corner.z}, {line + edge, 0, corner.z}, rt::Color::Hex(0xEE3F24));
}

void GrassMarks::AddLine(rt::Object& marks, rt::Vec3 out, const rt::View& view) {
    constexpr float least = 0.004f, half = 0.12f;   // share of the picture's height; m
    const bool isGoalLine = std::abs(out.z) < corner.z;
    rt::Vec3 from = -corner, to = corner;
    isGoalLine ? from.x = to.x = std::copysign(corner.x, out.x)
               : from.z = to.z = std::copysign(corner.z, out.z);
    const rt::Vec3 across = isGoalLine ? rt::Vec3{1, 0, 0} : rt::Vec3{0, 0, 1},
                   place = Common::Extentions::ToXZVector(out), seen = view.ToPixels(place),
                   beside = view.ToPixels(place + across * half);
    const float pixels = std::hypot(beside.x - seen.x, beside.y - seen.y);
    const rt::Vec3 room = across * (half * std::max(1.f, least * view.size.y / std::max(pixels, 0.3f)));
    Print(marks, from - room, to + room, rt::Color::Hex(0xEE3F24));
}
