/*
 * Measures the scene runtime without the game: frames with many updates or routines, creating,
 * destroying, copying and moving objects, and raising callbacks. Benchmarks that need a world hold
 * a Game, which sets manual time at the start and ends the world when they return. Most counts
 * come to 10000, so their times can be set side by side, and EmptyFrame gives the base cost of a
 * frame to subtract. Setting up and clearing away happen before the loop or while the timing is
 * paused.
 */
#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

#include "runtime/core/Clock.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Routine.h"
#include "runtime/scene/Template.h"

using rt::Object;

namespace {

/// A small component with an update, in eight classes as a real scene has them.
template <int kind>
class Worker : public rt::Component {
public:
    static void Describe(rt::Fields<Worker>& saved) {
        saved("speed", &Worker::speed);
        saved("target", &Worker::target);
    }
    float speed = 1;
    rt::Ref<Object> target;
    float way = 0;

private:
    void Update() override { way += speed * rt::Clock::DeltaTime(); }
};

/// Has no callbacks at all.
class Plain : public rt::Component {
public:
    static void Describe(rt::Fields<Plain>& saved) { saved("value", &Plain::value); }
    int value = 1;
};

/// Each measurement begins with an empty world.
struct Game {
    // With manual time a frame lasts what Run is given, however slow the machine is.
    Game() { rt::ClockDriver::UseManualTime(0); }
    ~Game() { rt::Frame::End(); }
};

// A template argument must be known when compiling, so the switch turns a running number into one
// of the eight types. Number 13, for example, adds Worker<5>.
void AddWorker(Object& object, int kind) {
    switch (kind % 8) {
        case 0:
            object.Add<Worker<0>>();
            break;
        case 1:
            object.Add<Worker<1>>();
            break;
        case 2:
            object.Add<Worker<2>>();
            break;
        case 3:
            object.Add<Worker<3>>();
            break;
        case 4:
            object.Add<Worker<4>>();
            break;
        case 5:
            object.Add<Worker<5>>();
            break;
        case 6:
            object.Add<Worker<6>>();
            break;
        case 7:
            object.Add<Worker<7>>();
            break;
    }
}

void Frame10000Updates(benchmark::State& state) {
    const Game game;
    // Neighbours differ in type, and each of the eight classes gets 10000 / 8 = 1250 workers.
    for (int place = 0; place < 10000; ++place) AddWorker(Object::Create("worker"), place);
    for (auto _ : state) rt::Frame::Run(0.01);
}

void EmptyFrame(benchmark::State& state) {
    const Game game;
    for (auto _ : state) rt::Frame::Run(0.01);
}

void Create10000Objects(benchmark::State& state) {
    const Game game;
    for (auto _ : state) {
        for (int place = 0; place < 10000; ++place) Object::Create("thing").Add<Plain>();
        state.PauseTiming();
        // Clears the world untimed, so that every iteration creates its objects in an empty one.
        rt::Frame::End();
        state.ResumeTiming();
    }
}

void Destroy10000Objects(benchmark::State& state) {
    const Game game;
    for (auto _ : state) {
        state.PauseTiming();
        Object& parent = Object::Create("parent");
        for (int place = 0; place < 10000; ++place) Object::Create("thing", parent).Add<Plain>();
        state.ResumeTiming();
        for (Object* child : parent.Children()) child->Destroy();
        // The frame is timed together with the Destroy calls, so that work put off until the frame
        // is counted too.
        rt::Frame::Run(0.01);
    }
}

void CopyTemplate500Times(benchmark::State& state) {
    const Game game;
    // The text below names its components "Worker", so the type must be registered under that name
    // before the template is read.
    rt::Register<Worker<0>>("Worker");
    std::string text = R"({"name": "root", "children": [)";
    // Places 1 to 19 give 19 children, with a comma before each but the first. With the root that
    // makes 20 nodes, so 500 copies are 10000 objects with 9500 workers, each with a target to
    // resolve.
    for (int place = 1; place < 20; ++place)
        text += std::string(place > 1 ? "," : "") +
                R"({"name": "node", "components": [{"type": "Worker", "target": ".."}]})";
    const auto source = rt::Template::Read(text + "]}", "bench");
    for (auto _ : state) {
        for (int copy = 0; copy < 500; ++copy) source->Copy();
        state.PauseTiming();
        rt::Frame::End();
        state.ResumeTiming();
    }
}

void MoveRootAbove10000(benchmark::State& state) {
    const Game game;
    Object& root = Object::Create("root");
    std::vector<const Object*> leaves;
    // 1250 chains of 8 nodes are 10000 nodes below the root. Only the last of each chain is kept,
    // as its position depends on all those above it.
    for (int chain = 0; chain < 1250; ++chain) {
        Object* node = &root;
        for (int depth = 0; depth < 8; ++depth) {
            node = &Object::Create("node", node);
            node->Place().SetLocalPosition({1, 0, 0});
        }
        leaves.push_back(node);
    }
    float x = 0;
    for (auto _ : state) {
        // The root has to move in every pass, or positions worked out earlier could still hold.
        // Each leaf lies 8 further along: in the first pass x is 1, every leaf is at 9 and the sum
        // is 11250.
        root.Place().SetLocalPosition({x += 1, 0, 0});
        float sum = 0;
        for (const Object* leaf : leaves) sum += leaf->Place().Position().x;
        benchmark::DoNotOptimize(sum);
    }
}

struct Listener {
    int heard = 0;
    void Hear(int value) { heard += value; }
};

void RaiseToTenListeners(benchmark::State& state) {
    rt::Callbacks<int> callbacks;
    // Made at full size at once, since the callbacks are given the addresses of the elements and
    // growing the vector would move them.
    std::vector<Listener> listeners(10);
    for (Listener& listener : listeners) callbacks.Add(&listener, &Listener::Hear);
    for (auto _ : state) callbacks.Raise(1);
}

// At 0.01 s a frame this would take a hundred million frames to wake, so the sleepers stay asleep
// throughout the measurement.
rt::Routine Sleep() {
    co_await rt::Seconds(1e6f);
}
// Never returns by itself; each frame resumes it once and it waits again. The difference from the
// sleepers is the cost of resuming.
rt::Routine Wake() {
    for (;;) co_await rt::NextFrame();
}

void FrameWith10000Sleepers(benchmark::State& state) {
    const Game game;
    for (int count = 0; count < 10000; ++count) rt::StartRoutine(Sleep());
    for (auto _ : state) rt::Frame::Run(0.01);
}
void FrameWith10000Wakers(benchmark::State& state) {
    const Game game;
    for (int count = 0; count < 10000; ++count) rt::StartRoutine(Wake());
    for (auto _ : state) rt::Frame::Run(0.01);
}

}   // namespace

BENCHMARK(Frame10000Updates)->Unit(benchmark::kMillisecond);
BENCHMARK(EmptyFrame)->Unit(benchmark::kMicrosecond);
BENCHMARK(Create10000Objects)->Unit(benchmark::kMillisecond);
BENCHMARK(Destroy10000Objects)->Unit(benchmark::kMillisecond);
BENCHMARK(CopyTemplate500Times)->Unit(benchmark::kMillisecond);
BENCHMARK(MoveRootAbove10000)->Unit(benchmark::kMillisecond);
BENCHMARK(RaiseToTenListeners);
BENCHMARK(FrameWith10000Sleepers)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameWith10000Wakers)->Unit(benchmark::kMillisecond);
