// Objects and references.
#include <memory>
#include <vector>

#include "bench/Bar.h"
#include "engine/object/Describe.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"

namespace engine {
namespace {

// The same for the bare loop, the components and the routines, so that their times can be divided
// by each other.
constexpr int Things = 100'000;

class Counter : public Component {
  ENGINE_CLASS(Counter, Component)

 public:
  void OnUpdate() override { ++count; }
  int count = 0;
};
DESCRIBE(Counter) { FIELDS(count); }

// Has no OnUpdate, so a frame of WaitInRoutines pays for the routines and not for updates.
class Sleeper : public Component {
  ENGINE_CLASS(Sleeper, Component)
};
DESCRIBE(Sleeper) {}

// If a Counter had 96 bytes, `rest` would take 84 beside the 8 of the virtual table's pointer and
// the 4 of `count`, which makes 96 again.
struct Bare {
  virtual ~Bare() = default;
  virtual void Update() { ++count; }
  char rest[sizeof(Counter) - sizeof(void*) - sizeof(int)];  // both touch as much memory
  int count = 0;
};

void UpdateBareObjects(benchmark::State& state) {
  std::vector<std::unique_ptr<Bare>> things;
  for (int i = 0; i < Things; ++i) things.push_back(std::make_unique<Bare>());
  for (auto _ : state)
    for (const auto& thing : things) thing->Update();
}

void UpdateComponents(benchmark::State& state) {
  Game game;
  game.Do([] {
    for (int i = 0; i < Things; ++i) NewObject("Thing")->Add<Counter>();
  });
  // What new objects need in their first frame happens here, outside the timing.
  game.Step(0);
  for (auto _ : state) game.Step(1.0f / 60);
}

// Suspends once. With 1e9 seconds, over 31 years, and steps of a sixtieth, it doesn't wake while
// it is measured.
Routine Sleep(float seconds) { co_await Seconds(seconds); }

void WaitInRoutines(benchmark::State& state) {
  Game game;
  game.Do([] {
    for (int i = 0; i < Things; ++i) NewObject("Thing")->Add<Sleeper>()->StartRoutine(Sleep(1e9f));
  });
  game.Step(0);
  for (auto _ : state) game.Step(1.0f / 60);
}

// One loop for both kinds of reference, so the two times differ only by what it takes to follow
// them.
template <class Reference>
void Follow(benchmark::State& state) {
  Game game;
  game.Do([&] {
    std::vector<Reference> references;
    for (int i = 0; i < 1000; ++i) references.push_back(NewObject("Thing")->Add<Counter>().Get());
    for (auto _ : state) {
      int sum = 0;
      for (const Reference& reference : references) sum += reference->count;
      benchmark::DoNotOptimize(sum);
    }
  });
}

BENCHMARK(UpdateBareObjects);
BENCHMARK(UpdateComponents);
BENCHMARK(WaitInRoutines);
// The bars look results up by name, and this one spares them the template's brackets.
BENCHMARK(Follow<Counter*>)->Name("FollowPointers");
BENCHMARK(Follow<Ref<Counter>>)->Name("FollowReferences");

const Bar updates("Frame update of 100,000 components, against a bare loop of virtual calls", "UpdateComponents",
                  "UpdateBareObjects", 3);
// Divided by the time of the bare loop: 4 means four times as long.
const Bar routines("Frame of 100,000 waiting routines, against that loop", "WaitInRoutines", "UpdateBareObjects", 4);
const Bar references("Following a Ref, against a raw pointer", "FollowReferences", "FollowPointers", 3);

}  // namespace
}  // namespace engine
