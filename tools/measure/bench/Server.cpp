// A real host on the loopback, in a folder of its own.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "game/net/link/Client.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Statics.h"
#include "server/host/Host.h"
#include "tools/common/Timing.h"

namespace {

using namespace std::chrono_literals;

/// 1: a first start, which makes the database and the certificate.
void ServerStart(benchmark::State& state) {
    const rt::TemporaryFolder folder;
    // An optional, so that the loop can end one host and construct the next in the same place.
    std::optional<server::Host> host(std::in_place, server::Host::Options{folder.path});
    for (auto _ : state) {
        state.PauseTiming();
        // The old host has to be gone before its folder is removed and before another opens the
        // same files. Its shutdown stays off the clock.
        host.reset();
        if (state.range(0)) std::filesystem::remove_all(folder.path);
        state.ResumeTiming();
        host.emplace(server::Host::Options{folder.path});
    }
}
BENCHMARK(ServerStart)->Arg(0)->Arg(1)->Iterations(10)->Unit(benchmark::kMillisecond);

void ServerIdle(benchmark::State& state) {
    const rt::TemporaryFolder folder;
    const server::Host host({folder.path});
    const double before = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    for (auto _ : state) std::this_thread::sleep_for(1s);
    // Milliseconds of processor time per second slept, over 10, are percent: 30 ms in 3 rounds
    // give 30 / 10 / 3 = 1. The start of the host isn't in it, as the first reading comes after.
    state.counters["percent_of_a_core"] =
        (Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - before) / 10 / double(state.iterations());
}
BENCHMARK(ServerIdle)->Iterations(3)->Unit(benchmark::kMillisecond);

/// 200 links ask at the same moment; the time is until the last of them has its answer.
void ServerAnswersAll(benchmark::State& state) {
    const rt::TemporaryFolder folder;
    const server::Host host({folder.path});
    std::vector<Common::Client> clients(200);
    size_t answers = 0;
    const auto awaitAll = [&] {
        // Any message on any link counts, whatever its op, so this relies on one answer to each
        // question. A further message would end a later wait too early.
        for (answers = 0; answers < clients.size(); std::this_thread::sleep_for(200us))
            for (Common::Client& client : clients) {
                client.DispatchMessage();
                if (!client.Connected()) throw rt::Error("a link is lost");
            }
    };
    for (Common::Client& client : clients) {
        client.OnReceiveMessage.Add({nullptr, [&](const Common::GameMessage&) { ++answers; }});
        client.Connect("127.0.0.1", host.Reach().port);
        Srv::LoginInfo login;
        // Random bytes give each link a device of its own.
        login.set_device_id(rt::ToHex(rt::SecretBytes(16)) + host.Reach().word);
        client.WriteMessage(Srv::LOGIN, login);
    }
    // The logins must be answered before the loop, or their answers would count for the first
    // round.
    awaitAll();
    for (auto _ : state) {
        for (Common::Client& client : clients) client.WriteMessage(Srv::BACKUP_DOWNLOAD);
        awaitAll();
    }
    // The links go while the counter that their handlers refer to still exists, and before the
    // statics are destroyed.
    clients.clear();
    rt::Statics::DestroyAll();
}
BENCHMARK(ServerAnswersAll)->Iterations(100)->Unit(benchmark::kMillisecond)->UseRealTime();

}   // namespace
