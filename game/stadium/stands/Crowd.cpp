/*
 * Fills the sections of a ground with spectators and lets them rise and sit down in waves. Enabled
 * drops the old meshes and, if the crowd is wanted, FillSections reads the seats, builds a mesh
 * for each section found in the file and shares up to six materials among them. Cheer,
 * ActiveCelebration and SetAllSit only set the state of a wave. Update turns time into ticks; a
 * tick writes clip data into the corners of the seats whose turn it is, and the clock into the
 * materials.
 */
#include "game/stadium/stands/Crowd.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <numeric>
#include <string>
#include <vector>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/poster/InkTable.h"
#include "game/foundation/data/FlatFile.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneSetting.h"
#include "game/protocol/crowd_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Renderer.h"

using rt::Vec3;

namespace {

rt::Static<rt::Ref<Crowd>> crowdInstance;
rt::Static<bool> allMine;

// First frame and number of frames, by `AnimName`.
constexpr uint8_t AnimStartIdx[] = {0, 6, 22, 0};
// Sit plays 10 frames from 0, Sit2Stand 34 from 6, Stand 10 from 22. Wait2Stand has no entry and
// must not be looked up: ActiveCrowdAnimation returns before it would.
constexpr uint8_t AnimLength[] = {10, 34, 10, 10};

constexpr uint32_t CardCorners = 6;
// That picture is two sheets of 32 columns side by side, hence 64.
constexpr float SheetColumn = 1.f / 64, SheetRow = 1.f / 16;   // of the generated picture

/// The seats of a ground, read in place.
class CrowdFile {
public:
    /// A missing or damaged file is logged and has no sections.
    explicit CrowdFile(const std::string& stadium) {
        const std::string path = rt::Format("Assets/GameData/CrowdData/{0}.bytes", stadium);
        try {
            file = Common::Util::ReadFlatFile<DynamicCrowd::CrowdData>(path);
        } catch (const std::exception& error) {
            rt::Log::Error("failed to load {0}: {1}", path, error.what());
            return;
        }
        // Cards reads these fields without asking, so a section that lacks one is left out here.
        // Of two sections with the same name the first is kept.
        if (const auto* all = file->Sections())
            for (const DynamicCrowd::CrowdSection* section : *all)
                if (section->Name() && section->PositionOffset() && section->PositionScale() &&
                    section->Rows())
                    sections.emplace(section->Name()->string_view(), section);
    }

    const DynamicCrowd::CrowdSection* Section(std::string_view name) const {
        const auto found = sections.find(name);
        return found == sections.end() ? nullptr : found->second;
    }

private:
    // Has to live as long as the map: the names and section pointers in there lead into its bytes.
    std::shared_ptr<const DynamicCrowd::CrowdData> file;
    std::map<std::string_view, const DynamicCrowd::CrowdSection*> sections;
};

template <class Stored>
Vec3 StoredVector(const Stored& stored) {
    return {static_cast<float>(stored.X()), static_cast<float>(stored.Y()), static_cast<float>(stored.Z())};
}

/// Where a seat's picture begins: one of 15 people in the side's ink or in their own clothes, or nobody.
float PickSpectator(float density) {
    // Column 31, the last of the left sheet, is the empty seat; a density of 0.8 leaves about one
    // seat in five empty. Otherwise person 3 begins at 3/64 in the side's ink, or at 35/64 in
    // their own clothes, with even chances.
    rt::Random& random = rt::Random::ForLooks();
    if (random.Float() > density) return 31 * SheetColumn;
    const float person = static_cast<float>(random.Int(0, 15)) * SheetColumn;
    return random.Float() > 0.5f ? person + 0.5f : person;
}

/// A card for every seat, folded back along its middle so that it is seen from the side too. Tangents lead
/// from each corner to that middle, on the card and in the picture: the shader crops along them.
rt::MeshData Cards(const DynamicCrowd::CrowdSection& section, float height, float density) {
    const Vec3 offset = StoredVector(*section.PositionOffset()),
               scale = StoredVector(*section.PositionScale());
    rt::MeshData mesh;
    for (const DynamicCrowd::CrowdRow* row : *section.Rows()) {
        if (!row->Normal() || !row->Up() || !row->Seats()) continue;
        const Vec3 facing = Normalized(StoredVector(*row->Normal())),
                   up = Normalized(StoredVector(*row->Up()));
        // A card 2.2 high is 1.1 wide, and its outer edges lie 0.25 behind the middle one. Other
        // heights keep these proportions.
        const Vec3 aside = Normalized(Cross(up, facing)) * (0.25f * height),
                   back = facing * (-height * 0.25f / 2.2f);
        const Vec3 edges[] = {back - aside, {}, back + aside};
        for (const DynamicCrowd::CrowdSeat* seat : *row->Seats()) {
            if (!seat->Position()) continue;
            const Vec3 foot = offset + scale * StoredVector(*seat->Position());
            const bool isMirrored = rt::Random::ForLooks().Int(0, 2) == 1;
            const float middle = PickSpectator(density) + SheetColumn / 2;
            const auto s = static_cast<uint32_t>(mesh.positions.size());
            for (int edge = 0; edge < 3; ++edge) {
                // Person 3 spans 6/128 to 8/128 with the middle at 7/128; mirroring swaps the
                // outer edges. The middle edge has u equal to `middle`, and so a tangent of zero.
                const float u =
                    middle + static_cast<float>(isMirrored ? edge - 1 : 1 - edge) * SheetColumn / 2;
                for (const float top : {0.f, 1.f}) {
                    mesh.positions.push_back(foot + edges[edge] + up * (height * top));
                    mesh.uv.push_back({u, SheetRow * top});
                    mesh.tangents.push_back({-edges[edge].x, -edges[edge].y, -edges[edge].z, middle - u});
                }
            }
            // Only red keeps the brightness. Green and blue are overwritten with the clip's first
            // frame and length by the Sit wave that starts after the filling.
            const uint8_t brightness = seat->Brightness();
            mesh.colors.insert(mesh.colors.end(), CardCorners, {brightness, brightness, brightness});
            // x is the delay of the seat's clip, which the waves set. y is the direction the seat
            // faces: 0 along +x, a quarter turn along +z.
            mesh.uv2.insert(mesh.uv2.end(), CardCorners, {0, std::atan2(facing.z, facing.x)});
            // Corners come in pairs, bottom then top, edge by edge. The four triangles make two
            // quads that share corners s + 2 and s + 3.
            mesh.indexes.insert(mesh.indexes.end(), {s, s + 2, s + 1, s + 1, s + 2, s + 3, s + 2, s + 4,
                                                     s + 3, s + 3, s + 4, s + 5});
        }
    }
    return mesh;
}

/// Where the shirt is Night, Chalk or grey, another ink of the kit: such fans would take that of the hosts'
/// stand.
rt::Color FanColor(int kit) {
    const auto isColorful = [](rt::Color ink) {   // as in Stadium.glsl
        return std::max({ink.r, ink.g, ink.b}) - std::min({ink.r, ink.g, ink.b}) > 0.15f;
    };
    const auto [coat, shorts] = TeamAvatarHelper::GetTeamCoatShortColor(kit);
    for (const rt::Color ink : {coat, TeamAvatarHelper::GetTeamCoatColor(kit).second, shorts})
        if (isColorful(ink)) return ink;
    return coat;
}

/// Of the home side's fans and of the guests'.
std::pair<rt::Color, rt::Color> FanColors() {
    const auto [myKit, oppoKit] = MatchDay::Kits();
    const int worn = *allMine ? PZ::GameDataEffective::Now().MyTeamAvatarId : myKit;
    const rt::Color mine = FanColor(worn), theirs = FanColor(oppoKit);
    if (MatchDay::IsHome()) return {mine, theirs};
    // The hosts' colour comes first, and away the player is the guest. With AllMine, though, every
    // section is filled as Home, so his colour has to stand in the first place as well.
    return {*allMine ? mine : theirs, mine};
}

/// Rows of another ink flicker through between the fans: they cover them.
bool CoversRows(rt::Color fans) {
    const rt::Color rows = SceneSetting::CustomChairColor1();
    return std::abs(fans.r - rows.r) + std::abs(fans.g - rows.g) + std::abs(fans.b - rows.b) > 0.4f;
}

void SetSectionValues(rt::Object& section, float density, rt::Color color) {
    auto* renderer = section.Get<rt::Renderer>();
    if (!renderer) return;
    renderer->block.SetNumber("_Density", density);
    renderer->block.SetColor("_MainColor", color);
}

/// How far one goes until one stands below the box, which may be where one is. Infinite where one never does.
float WayTo(const rt::Bounds& box, Vec3 from, Vec3 way) {
    // Works on the ground plan; heights don't count. For a box from 10 to 20 in x and a way along
    // +x, starting at 0 gives 10, starting at 15 gives 0, and from 30 `leaves` is -10, so the
    // answer is infinite. The zero z of that way yields infinities: of opposite signs between the
    // two faces, of the same sign outside them. The result counts lengths of `way`, so it is in
    // metres only if that has length one.
    const float x1 = (box.least.x - from.x) / way.x, x2 = (box.most.x - from.x) / way.x;
    const float z1 = (box.least.z - from.z) / way.z, z2 = (box.most.z - from.z) / way.z;
    const float enters = std::max({0.f, std::min(x1, x2), std::min(z1, z2)});
    const float leaves = std::min(std::max(x1, x2), std::max(z1, z2));
    return enters < leaves ? enters : std::numeric_limits<float>::infinity();
}

}   // namespace

void Crowd::Describe(rt::Fields<Crowd>& saved) {
    saved("_CrowdMaterial", &Crowd::_CrowdMaterial);
    saved("_CrowdTex", &Crowd::_CrowdTex);
    saved("_ColorMask", &Crowd::_ColorMask);
    saved("_ChairTex", &Crowd::_ChairTex);
}

Crowd* Crowd::Instance() {
    return crowdInstance->Get();
}

bool& Crowd::AllMine() {
    return *allMine;
}

Vec3 Crowd::MiddleOf(CrowdSide side) const {
    std::vector<Vec3> sections;
    for (const rt::Object* child : Owner().Children())
        if (const auto* info = child->Get<CrowdInfo>(); info && info->Side == side)
            sections.push_back(child->Get<rt::MeshRenderer>()->WorldBounds().Center() * Vec3{1, 0, 1});
    if (sections.empty()) return {};
    // The mean itself may lie on the pitch, so the section nearest to it is taken: centres at x =
    // -50, 50 and 52 have their mean at 17.3, and 50 wins.
    const Vec3 middle = std::accumulate(sections.begin(), sections.end(), Vec3{}) / float(sections.size());
    return *std::ranges::min_element(sections, {}, [&](Vec3 one) { return Length(one - middle); });
}

Crowd::CrowdSide Crowd::SideBehind(Vec3 eye, Vec3 way) const {
    float nearest = 45;   // m; what is further lies across the pitch
    int side = Neutral;
    for (const rt::Object* child : Owner().Children()) {
        const auto* info = child->Get<CrowdInfo>();
        if (!info) continue;
        const float away = WayTo(child->Get<rt::MeshRenderer>()->WorldBounds(), eye, way);
        if (away >= nearest) continue;
        nearest = away;
        side = info->Side;
    }
    return static_cast<CrowdSide>(side);
}

const PZLevel::Crowd* Crowd::GetCrowdData(const PZLevel::Stadium* stadium, std::string_view name) {
    return stadium ? MatchDay::Entry(stadium->Crowds(), name) : nullptr;
}

void Crowd::Enabled() {
    *crowdInstance = this;
    for (auto* filled : Owner().AllBelow<CrowdInfo>(true))
        filled->Get<rt::MeshRenderer>()->mesh = nullptr;   // the fans of the last match
    if (PZ::ABTest::CrowdEffect() && !MatchDay::HasLostDressing()) return FillSections();
    for (rt::Object* section : Owner().Children()) SetSectionValues(*section, 1, {});
}

void Crowd::Disabled() {
    materials = {};
    // The statics belong to that ground by now: clearing them would lose its instance and the
    // AllMine that was set for it.
    if (Instance() != this) return;   // the next ground is up already
    *crowdInstance = nullptr;
    AllMine() = false;
}

void Crowd::FillSections() {
    const auto [homeColor, awayColor] = FanColors();
    const CrowdFile file(SceneSetting::currentStadiumName());
    const PZLevel::Stadium* stadium = MatchDay::Dressing(SceneSetting::currentStadiumName());
    for (rt::Object* child : Owner().Children()) {
        const PZLevel::Crowd* entry = GetCrowdData(stadium, child->Name());
        const float density = entry ? entry->Density() : 0.8f;
        const int side = entry ? entry->Side() : Neutral;
        if (const DynamicCrowd::CrowdSection* section = file.Section(child->Name())) {
            InitializeCrowdSection(*child, AllMine() ? Home : side, *section, density, homeColor, awayColor);
            // Fresh cards need this to get their clip data. Calling it again for the next section
            // only sets the same count anew.
            StartWave(AnimName::Sit);
        }
        constexpr rt::Color grey{0.9f, 0.9f, 0.9f, 0.9f};
        const rt::Color fans = side == Away ? awayColor : side == Home ? homeColor : grey;
        SetSectionValues(*child, density, fans);
        if (auto* renderer = child->Get<rt::Renderer>())
            renderer->block.SetNumber("_CoversRows", side == Away || (side == Home && CoversRows(fans)));
    }
}

void Crowd::InitializeCrowdSection(rt::Object& object, int side, const DynamicCrowd::CrowdSection& section,
                                   float density, rt::Color homeColor, rt::Color awayColor) {
    auto* renderer = object.Get<rt::MeshRenderer>();
    if (!_CrowdTex || !_CrowdMaterial || !renderer) return;
    // 2.2 units of the world in the section's own measure, because the mesh is scaled along with
    // its object: at scale 2 this gives 1.1.
    const float height = Length(TransformDirection(object.Place().WorldToLocal(), {0, 2.2f, 0}));
    renderer->mesh = std::make_shared<rt::Mesh>(Cards(section, height, density));

    const bool secondChairs = object.Name().ends_with("_r"), isNeutral = side != Home && side != Away;
    // Away is -1, so subtracting it makes the index start at 0: a home section ending in "_r" gets
    // 3 + 1 + 1 = 5. Unknown sides count as neutral, which keeps the index in range. Sections with
    // the same slot share one material, so its picture is made once a showing.
    auto& material = materials[(secondChairs ? 3 : 0) + (isNeutral ? Neutral : side) - Away];
    if (!material) {
        material = std::make_shared<rt::Material>(*_CrowdMaterial);
        const rt::Color team = isNeutral ? rt::Color{} : side == Home ? homeColor : awayColor;
        material->values.SetTexture("_MainTex", GenCrowdTexture(isNeutral, team, secondChairs));
    }
    renderer->materials = {material};
    object.GetOrAdd<CrowdInfo>().Side = side;
}

/// The sheet twice: on the left in the side's ink, on the right in that of the chairs.
std::shared_ptr<rt::Texture> Crowd::GenCrowdTexture(bool isNeutral, rt::Color teamColor,
                                                    bool secondChairs) const {
    // Lifts the dark and dulls the bright: 0 becomes 0.1584 and 1 becomes 0.8784.
    const auto brightened = [](float part) { return part * 0.72f + 0.1584f; };
    const rt::Color team{brightened(teamColor.r), brightened(teamColor.g), brightened(teamColor.b),
                         teamColor.a};
    constexpr rt::Color clear{0, 0, 0, 0};

    rt::Material tint(rt::Shader::Find("Pz/MakeDynamicCrowdTexture"));
    tint.values.SetTexture("inkTable", InkTable::Picture());   // no camera may have drawn yet
    tint.values.SetTexture("_MainTex", _CrowdTex);
    tint.values.SetTexture("_ColorMask", _ColorMask);
    tint.values.SetTexture("_ChairTex", _ChairTex);
    tint.values.SetColor("_ChairColor",
                         secondChairs ? SceneSetting::CustomChairColor1() : SceneSetting::CustomChairColor());
    rt::RenderTarget sheet(2 * _CrowdTex->Width(), _CrowdTex->Height(), {.depth = false});
    const auto width = static_cast<float>(_CrowdTex->Width()),
               height = static_cast<float>(_CrowdTex->Height());
    for (const float left : {0.f, width}) {
        tint.values.SetColor("_TeamColor", isNeutral || left > 0 ? clear : team);
        tint.values.SetNumber("_OwnClothes", left > 0 ? 1 : 0);
        rt::PixelDrawing(sheet).Add(tint, {left, 0, width, height});
    }
    return sheet.Picture();
}

void Crowd::Cheer(CrowdSide side) {
    // Has to come first: it sets `cheering` to the player's side, which the next line replaces.
    ActiveCelebration(true, false);
    cheering = side;
}

void Crowd::ActiveCelebration(bool standup, bool immediately) {
    cheering = MatchDay::IsHome() ? Home : Away;
    StartWave(standup ? AnimName::Sit2Stand : immediately ? AnimName::SitImmediately : AnimName::Sit);
    // UpdateAnimTick adds one before it writes: (107 + 1) % 96 + 96 = 108.
    if (standup) _updateTick = 107;   // the shader begins that clip at 108
}

void Crowd::SetAllSit(rt::Object*) {
    StartWave(AnimName::Sit);
}

void Crowd::StartWave(AnimName anim) {
    _targetAnim = anim;
    _lastTick = 0;
    _transmissionTick = MAX_ANIM_OFFSET;
}

void Crowd::Update() {
    // After the loop this is below zero by the part of a tick still missing. From 0, a frame of
    // 0.125 s adds 2.5: ticks run at 2.5, 1.5 and 0.5, and -0.5 is left. A long frame makes up for
    // all its ticks.
    for (_lastTick += rt::Clock::DeltaTime() * ANIMATION_TICK_PER_SECOND; _lastTick >= 0; --_lastTick)
        UpdateAnimTick();
}

void Crowd::UpdateAnimTick() {
    if (_transmissionTick > 0) {
        // Counted down first, so a wave sees 7 to 0, and AdvanceWave hands out delays of 1 to 8.
        // Without a dressing the count just runs out.
        --_transmissionTick;
        if (MatchDay::HasDressing()) AdvanceWave();
    }
    _updateTick = (_updateTick + 1) % 96 + 96;
    SetTick(_updateTick);
}

void Crowd::AdvanceWave() {
    int shift = 0;   // neighbours do not rise in step
    for (rt::Object* child : Owner().Children()) {
        const auto* info = child->Get<CrowdInfo>();
        if (_targetAnim == AnimName::Sit || (info && info->Side == cheering))
            ActiveCrowdAnimation(*child, _targetAnim, (_transmissionTick + shift) % MAX_ANIM_OFFSET,
                                 MAX_ANIM_OFFSET - _transmissionTick);
        // Moves on for skipped sections too. In a wave's first tick the children get groups 7, 6,
        // 5 and so on; over its eight ticks a section's group takes each value from 0 to 7 once.
        shift += 7;
    }
    // A rise has three stages: 8 ticks of Sit2Stand, group by group; 8 ticks of Wait2Stand, which
    // change no card; then 1 tick that puts the whole side into Stand. That makes 17 ticks, or
    // 0.85 s. SitImmediately reaches all its seats in the first tick, so the rest of its wave is
    // dropped.
    if (_targetAnim == AnimName::SitImmediately) {
        _transmissionTick = 0;
    } else if (_transmissionTick == 0 && _targetAnim == AnimName::Wait2Stand) {
        _targetAnim = AnimName::Stand;
        _transmissionTick = 1;
    } else if (_transmissionTick == 0 && _targetAnim == AnimName::Sit2Stand) {
        _targetAnim = AnimName::Wait2Stand;
        _transmissionTick = WAIT_TICK;
    }
}

void Crowd::ActiveCrowdAnimation(rt::Object& object, AnimName anim, int group, int delay) {
    const auto* renderer = object.Get<rt::MeshRenderer>();
    if (anim == AnimName::Wait2Stand || !renderer || !renderer->mesh || renderer->materials.empty() ||
        renderer->materials.front()->GetShader()->Name() != "Pz/DynamicCrowd")
        return;
    const bool everybody = anim == AnimName::Stand || anim == AnimName::SitImmediately;
    rt::MeshData cards;
    // Takes the data out of the mesh, which stays empty until the second Swap puts it back, so
    // nothing may return in between.
    renderer->mesh->Swap(cards);
    // Group 3 means seats 3, 11, 19 and so on, and seat 3 owns corners 18 to 23. Stand and
    // SitImmediately go through the seats one by one and ignore the group.
    for (size_t seat = everybody ? 0 : group; seat < cards.uv2.size() / CardCorners;
         seat += everybody ? 1 : MAX_ANIM_OFFSET)
        for (size_t corner = seat * CardCorners; corner < (seat + 1) * CardCorners; ++corner) {
            cards.uv2[corner].x = static_cast<float>(delay);
            cards.colors[corner].g = AnimStartIdx[static_cast<int>(anim)];
            cards.colors[corner].b = AnimLength[static_cast<int>(anim)];
        }
    renderer->mesh->Swap(cards);
}

void Crowd::SetTick(int tick) {
    // A slot stays empty if no section had that side and those chairs.
    for (const auto& material : materials)
        if (material) material->values.SetNumber("_UpdateTick", static_cast<float>(tick));
}
