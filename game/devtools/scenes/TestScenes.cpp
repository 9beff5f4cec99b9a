/*
 * Holds the behaviour of three small test scenes that share no state. One loads a stadium beside
 * itself, and one switches the banner and the frame rate. The third bakes a dressed player into a
 * single mesh whose triangles have corners of their own; Start builds it through Combine, and
 * Explode moves those corners for two seconds and then puts them back.
 */
#include "game/devtools/scenes/TestScenes.h"

#include <algorithm>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/AdsWatchedManager.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Scene.h"

using Assets::Scripts::Ads::AdsWatchedManager;

void LoadStadiumTest::Start() {
    CastPlaneShadow::SetStadiumName(ScenePath::s2);
    StadiumStatus::SetTargetStatus(StadiumStatus::Day);
    rt::Scenes::Load(ScenePath::s2, rt::Scenes::Mode::Additive)
        ->WhenDone({this, [](rt::Scene* ground) {
                        // Null when no scene came of the load; the test then stays as it is.
                        if (!ground) return;
                        rt::Scenes::SetActive(*ground);
                        // The ground's own camera is switched off, leaving the view to the test
                        // scene. Only roots are looked at, so a camera deeper down would stay on.
                        for (rt::Object* root : ground->Roots())
                            if (root->Name() == "Main Camera") root->SetActive(false);
                        if (StadiumStatus* status = StadiumStatus::Instance()) status->Switch();
                    }});
}

void BannerTest::Describe(rt::Fields<BannerTest>& saved) {
    saved("banner", &BannerTest::banner);
    saved("highFrame", &BannerTest::highFrame);
}

void BannerTest::Start() {
    AdsWatchedManager::Instance().Init(false);
    // Called directly, so the test begins at 60 frames before either toggle is touched.
    SwitchHighFrame(true);
    banner->Changed.Add(this, &BannerTest::SwitchBanner);
    highFrame->Changed.Add(this, &BannerTest::SwitchHighFrame);
}

void BannerTest::SwitchBanner(bool on) {
    constexpr int bottom = static_cast<int>(AdsManager::BannerPosition::Bottom);
    on ? AdsWatchedManager::Instance().ShowBanner(bottom, {})
       : AdsWatchedManager::Instance().HideBanner(bottom);
}

void BannerTest::SwitchHighFrame(bool on) {
    rt::AppLife::SetTargetFrameRate(on ? 60 : 30);
}

void TestExplode::Describe(rt::Fields<TestExplode>& saved) {
    saved("minSpeed", &TestExplode::minSpeed);
    saved("maxSpeed", &TestExplode::maxSpeed);
    saved("minRotationSpeed", &TestExplode::minRotationSpeed);
    saved("maxRotationSpeed", &TestExplode::maxRotationSpeed);
    saved("useGravity", &TestExplode::useGravity);
}

// Bakes each skinned mesh in its present pose, moves it into the world and gives every triangle
// corner a vertex of its own. Corners are gathered by material first and joined at the end, so
// meshes with the same material share a part. Only a renderer's first material counts.
rt::MeshData TestExplode::Combine(const rt::Object& model,
                                  std::vector<std::shared_ptr<rt::Material>>& materials) {
    rt::MeshData whole;
    std::vector<std::vector<uint32_t>> parts;
    for (const auto* renderer : model.AllBelow<rt::SkinnedMeshRenderer>()) {
        if (!renderer->IsEnabled() || !renderer->mesh || renderer->materials.empty()) continue;
        // A material seen before keeps its number; a new one gets the next, which is the list's
        // size before it is added. For shirt, skin, shirt the parts are 0, 1, 0.
        const auto part =
            static_cast<size_t>(std::ranges::find(materials, renderer->materials[0]) - materials.begin());
        if (part == materials.size()) materials.push_back(renderer->materials[0]);
        parts.resize(materials.size());
        rt::MeshData posed;
        posed.Append(renderer->Bake(), renderer->Place().LocalToWorld());
        for (const uint32_t corner : posed.indexes) {
            // Must come before the copies: the size of positions is the index the new corner is
            // about to get.
            parts[part].push_back(static_cast<uint32_t>(whole.positions.size()));
            const auto copy = [corner](const auto& from, auto& to) {
                // A mesh may lack tangents or colours, for instance. A zero value fills the gap,
                // so every array stays as long as positions.
                to.push_back(corner < from.size() ? from[corner] : std::remove_cvref_t<decltype(from[0])>{});
            };
            copy(posed.positions, whole.positions);
            copy(posed.normals, whole.normals);
            copy(posed.tangents, whole.tangents);
            copy(posed.uv, whole.uv);
            copy(posed.colors, whole.colors);
        }
    }
    for (const auto& corners : parts) {
        // The start is taken before the indexes are added. Parts of 6 and 9 corners become {0, 6}
        // and {6, 9}.
        whole.parts.push_back(
            {static_cast<uint32_t>(whole.indexes.size()), static_cast<uint32_t>(corners.size())});
        whole.indexes.insert(whole.indexes.end(), corners.begin(), corners.end());
    }
    return whole;
}

void TestExplode::Start() {
    rt::Object& player = MenuFigure::Create(Owner());
    const auto [kit, look] =
        TeamAvatarHelper::ParsePlayerInfo(TeamAvatarHelper::ReadTeamRows(1001).at(1), {}, false, -1, 1);
    MenuFigure::Dress(player, kit, look);
    MenuFigure::Strike(player, "hips");
    auto& renderer = Owner().Add<rt::MeshRenderer>();
    // Combine fills the renderer's materials in the order of the mesh parts. Renderer and
    // combinePlayer hold the same mesh, so Explode changes what is drawn.
    renderer.mesh = combinePlayer = std::make_shared<rt::Mesh>(Combine(player, renderer.materials));
    // Hidden only after baking; from here the combined mesh stands in for him.
    player.SetActive(false);
}

void TestExplode::Update() {
    // The flag is set along with the key press, so a second press during a burst starts nothing.
    // Explode clears it at its end.
    if (rt::Input::WentDown(rt::Key::Space) && !std::exchange(isBurst, true)) StartCoroutine(Explode());
}

rt::Routine TestExplode::Explode() {
    struct Fragment {
        rt::Vec3 middle, velocity, turning;
    };
    // A copy, because the mesh's own positions are overwritten each frame, and these are needed
    // both as the base of the motion and to restore him.
    const std::vector<rt::Vec3> whole = combinePlayer->Data().positions;
    // The fixed seed makes every burst fly the same way.
    rt::Random chance(1);
    const auto anyWay = [&] {
        // Leans upwards, since y starts at -0.3 and not -1. Normalised, so the speed alone decides
        // how fast a fragment flies or turns.
        return Normalized(rt::Vec3{chance.Float(-1, 1), chance.Float(-0.3f, 1), chance.Float(-1, 1)});
    };
    std::vector<Fragment> fragments;
    for (size_t first = 0; first + 2 < whole.size(); first += 3)
        fragments.push_back({(whole[first] + whole[first + 1] + whole[first + 2]) / 3,
                             anyWay() * chance.Float(minSpeed, maxSpeed),
                             anyWay() * chance.Float(minRotationSpeed, maxRotationSpeed)});

    std::vector<rt::Vec3> corners = whole;
    for (float time = 0; time < 2; time += rt::Clock::DeltaTime()) {
        // Half of g times the time squared: 4.9 m after one second.
        const rt::Vec3 fallen{0, useGravity ? -4.9f * time * time : 0, 0};
        for (size_t corner = 0; corner < fragments.size() * 3; ++corner) {
            // Three corners in a row belong to one triangle, so corner 7 moves with fragment 2.
            // Each place is worked out from the start, not from the last frame, and the turn is
            // about the triangle's middle, so it keeps its shape.
            const auto& [middle, velocity, turning] = fragments[corner / 3];
            corners[corner] = middle + velocity * time + fallen +
                              rt::Quat::Euler(turning * time) * (whole[corner] - middle);
        }
        combinePlayer->SetPositions(corners, false);
        co_await rt::NextFrame();
    }
    // He is whole again before the flag falls, so the next burst copies the unbroken positions.
    combinePlayer->SetPositions(whole, false);
    isBurst = false;
}
