// What replicated objects cost a host, at rest and on the move.
#include <cmath>

#include "bench/Bar.h"
#include "engine/asset/Assets.h"
#include "engine/net/Describe.h"
#include "engine/net/MemoryTransport.h"
#include "engine/net/NetworkRunner.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/System.h"
#include "engine/scene/Time.h"

namespace engine {
namespace {

// BytesASecond counts on this: 30 ticks are a second.
constexpr float kTick = 1 / 30.0f;

class Mover : public NetworkBehaviour {
  ENGINE_CLASS(Mover, NetworkBehaviour)

 public:
  Replicated<Vector3> position;
  Replicated<Quaternion> rotation;
  Replicated<int> state;
};
DESCRIBE(Mover) { REPLICATED(position, rotation, state); }

/// A host with movers, and one client.
struct Pair {
  // The client joins before anything is spawned, so the movers reach it as news. The 60 steps are
  // two seconds in which that traffic can pass before a benchmark measures.
  explicit Pair(int count) {
    Ref<NetworkRunner> runner = Join(host, true);
    Join(client, false);
    host.Do([&] {
      for (int i = 0; i < count; ++i) movers.push_back(runner->Spawn(AssetStore::Load<Mover>("Mover"))->Find<Mover>());
    });
    for (int i = 0; i < 60; ++i) Step();
  }
  Ref<NetworkRunner> Join(Game& game, bool isHost) {
    Game::Scope scope(&game);
    // These functions refer to this pair's network, so a Pair must stay where it was made.
    NetworkServices::Current() = {[&] { return network.MakeTransport(); }, [&] { return network.MakeDiscovery(); },
                                  1e9};
    // Each game has its own assets, so both need the template.
    game.Assets().AddTemplate("Mover", R"({ "components": { "NetworkObject": {}, "Mover": {} } })");
    Ref<NetworkRunner> runner = NewObject("Runner")->Add<NetworkRunner>();
    // A start needs ticks to get done, and both games are stepped for it, also while the client
    // hasn't joined yet.
    for (SessionStart start = runner->Start({.isHost = isHost}); !start.IsDone();) Step();
    return runner;
  }
  void Step() {
    network.Step(kTick);
    host.Step(kTick);
    client.Step(kTick);
  }
  // Calls `act` within the host before each of 300 ticks. 30,000 bytes sent in them make 3,000 a
  // second.
  double BytesASecond(const std::function<void(int tick)>& act) {
    constexpr int kSeconds = 10;
    // Leaves out what joining and spawning have sent.
    network.bytesSent = 0;
    for (int tick = 0; tick < kSeconds * 30; ++tick) {
      host.Do([&] { act(tick); });
      Step();
    }
    return double(network.bytesSent) / kSeconds;
  }

  // Declared before the games, so it outlives them and the transports they hold.
  MemoryNetwork network;
  Game host, client;
  std::vector<Ref<Mover>> movers;
};

void TickAtRest(benchmark::State& state) {
  Pair pair(1000);
  state.counters["BytesAtRest"] = pair.BytesASecond([](int) {});
  pair.network.conditions.loss = 1;  // the client stands still from here on
  // Time::Current() below has to be the host's.
  Game::Scope scope(&pair.host);
  for (auto _ : state) {
    Time::Current().Advance(kTick);
    // Only these two phases of the host are timed, not a whole step, and every system receives
    // before the first one sends.
    for (const auto& system : pair.host.Systems()) system->Receive();
    for (const auto& system : pair.host.Systems()) system->Send();
  }
}

// The yardstick for TickAtRest: it reads all three values of as many objects.
void ReadReplicatedBytes(benchmark::State& state) {
  Pair pair(1000);
  for (auto _ : state) {
    float sum = 0;
    for (const Ref<Mover>& mover : pair.movers)
      sum += mover->position.Raw().x + mover->rotation.Raw().w + float(mover->state.Raw());
    // Without this the compiler could drop the loop, as nothing else uses the sum.
    benchmark::DoNotOptimize(sum);
  }
}

void TickOnTheMove(benchmark::State& state) {
  Pair pair(200);
  pair.network.conditions = {.delay = 0.07, .jitter = 0.02, .loss = 0.05};
  auto move = [&](int tick) {
    // Every fourth mover, up to index 196, circles at a radius of 9, each at an angle of its own.
    // The other 150 rest.
    for (size_t i = 0; i < 50; ++i) {
      const float angle = float(tick) * 0.05f + float(i);
      pair.movers[i * 4]->position = Vector3(std::cos(angle) * 9, 0, std::sin(angle) * 9);
    }
  };
  // One iteration is enough, as it already covers ten seconds of ticks.
  for (auto _ : state) state.counters["BytesOnTheMove"] = pair.BytesASecond(move);
}

BENCHMARK(TickAtRest);
BENCHMARK(ReadReplicatedBytes);
BENCHMARK(TickOnTheMove)->Iterations(1);
const Bar rest("Tick of a host with 1,000 objects at rest, against reading their values", "TickAtRest",
               "ReadReplicatedBytes", 5);
const Bar signsOfLife("Bytes a second at rest, both ways: signs of life alone", "BytesAtRest", "", 200);
const Bar moving("Bytes a second a client while 50 of 200 objects move", "BytesOnTheMove", "", 40'000);

}  // namespace
}  // namespace engine
