// Portraits and the locker room, for a window of 547 x 972. "CPU" counts all threads of the driver.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/protocol/message.pb.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tools/look/scenes/Stage.h"

/// A list asks for 40 different heads at once. What counts is the longest frame until all have come.
static void FortyPortraits(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    const auto cuts = AvatarManager::Instance().All<HairInfo>();
    const auto people = AvatarManager::Instance().All<HeroSkinInfo>();
    std::vector<double> frames;
    int asked = 0, arrived = 0;
    const auto fetch = [&](int count) {
        for (const int last = asked + count; asked < last; ++asked) {
            ProfilePicInfo info;
            info.HairId = cuts[asked % cuts.size()]->Id;
            info.HeadId = people[asked % people.size()]->HeadInfo->Id;
            info.FaceId = people[asked % people.size()]->FaceInfo->Id;
            info.ClubChoice = 1001 + asked % 40;
            info.Level = 1 + asked;
            ProfilePicGenerater::Instance().GetProfilePic(
                info, [&](const auto&) { ++arrived; }, false);
        }
        while (arrived < asked) {
            const std::clock_t start = std::clock();
            static_cast<rt::Component&>(ProfilePicGenerater::Instance()).Update();
            gpu->Present();
            frames.push_back(1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
        }
    };
    fetch(1);   // builds the shaders, as the map's portrait has done before any list
    frames.clear();
    for (auto _ : state) fetch(40);
    std::ranges::sort(frames);
    state.counters["median_frame_ms"] = frames[frames.size() / 2];
    state.counters["longest_frame_ms"] = frames.back();
}
BENCHMARK(FortyPortraits)->Iterations(1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

/// The hero on the card that comes up when he has scored, each time in another pose. The frame on the clock.
static void GoalCard(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    int pose = 8;
    const auto take = [&] {
        ProfilePicInfo info = ProfilePicGenerater::DescribeHero(false);
        info.PoseId = pose++;
        ProfilePicGenerater::Instance().GetProfilePic(
            info, [](const auto&) {}, true);
        static_cast<rt::Component&>(ProfilePicGenerater::Instance()).Update();
        gpu->Present();
    };
    take();   // builds the shaders, as the match has done
    for (auto _ : state) take();
}
BENCHMARK(GoalCard)->Iterations(3)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

/// What a tap on boots that he has not worn yet adds to its frame.
static void ChangeBoots(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    rt::Object& room = rt::Object::Create("Room");
    auto& hero = room.Add<HeroAvatarConfig>();
    hero.replaceCoatAvatarId = 1001;
    hero.Init(MenuFigure::Create(room), false, true, false);
    const auto& boots = AvatarManager::Instance().GetAllInfoByType(Srv::shoe);
    size_t next = 0;
    for (auto _ : state) {
        hero.OnChangeItem(*boots[++next], false);
        gpu->Present();
    }
}
BENCHMARK(ChangeBoots)->Iterations(10)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
