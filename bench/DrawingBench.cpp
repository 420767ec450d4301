// What the busiest pictures ask of a graphics card, and what the sounds take of memory. Run from the project's root.
#include <chrono>

#include "bench/Bar.h"
#include "engine/audio/SampleKeeper.h"
#include "engine/render/Light.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "engine/scene/Game.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviourManager.h"

namespace gearlock {
namespace {

constexpr double kMebibyte = 1024 * 1024;

/// With all that the graphics card does, which without one is done by the processor.
double SecondsForAPicture() {
  const auto start = std::chrono::steady_clock::now();
  RenderSystem::Current().TakePicture();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// The share by which round shadows make the picture slower; the best of many, since other programs disturb.
double CostOfShadows() {
  const List<Ref<Projector>> shadows = SceneManager::FindAll<Projector>();
  double best[2] = {1e9, 1e9};
  for (int i = 0; i < 40; ++i) {
    for (const Ref<Projector>& shadow : shadows) shadow->SetEnabled(i % 2 == 1);
    best[i % 2] = std::min(best[i % 2], SecondsForAPicture());
  }
  return best[1] / best[0] - 1;
}

/// Four heroes, a floor full of scrap and twenty boarders, at 1080p.
void DrawBattle(benchmark::State& state) {
  const std::unique_ptr<Window> window = Window::Open({.width = 1920, .height = 1080, .isHidden = true});
  Game game({.contentFolder = "content", .randomSeed = 1});
  const Game::Scope scope(&game);
  RenderSystem& picture = RenderSystem::Current();
  picture.SetWindow(window.get());
  picture.DrawEachFrame(false);
  for (int id = 1; id <= 4; ++id) VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(id));
  SceneManager::Load("GameplayScene");
  for (int frame = 0; frame < 30 * 60; ++frame) game.Step(1 / 60.0f);
  for (const char* kind : {"Mite", "Boar", "Spider", "Slinger", "Hopper"})
    for (int i = 0; i < 4; ++i)
      EnemyBehaviourManager::SpawnEnemyWithRandomPosition(kind, EnemyBehaviourManager::kBoardingPoint);

  int draws = 0, triangles = 0;
  for (auto _ : state) {
    for (int frame = 0; frame < 10; ++frame) game.Step(1 / 60.0f);
    picture.TakePicture();
    draws = std::max(draws, picture.DrawCount());
    triangles = std::max(triangles, picture.TriangleCount());
  }
  state.counters["draw calls"] = draws;
  state.counters["triangles"] = triangles;
  state.counters["texture MiB"] = picture.TextureBytes() / kMebibyte;
  state.counters["cost of shadows"] = CostOfShadows();
  picture.SetWindow(nullptr);
}

/// All effects, and as much of the longest music as is kept at a time.
void KeepSounds(benchmark::State& state) {
  const auto catalogue = AudioCatalogue::Open("content/sounds");
  double seconds = 0;
  for (auto _ : state) {
    std::vector<double> music;
    for (const auto& item : catalogue->Items())
      for (const auto& clip : item->clips) (item->IsMusic() ? music.emplace_back() : seconds) += clip->Seconds();
    std::ranges::sort(music, std::greater());
    for (size_t i = 0; i < SampleKeeper::kMusicKept; ++i) seconds += music.at(i);
  }
  state.counters["sound MiB"] = seconds * SoundBuffer::kRate * 2 * sizeof(int16_t) / kMebibyte;
}

BENCHMARK(DrawBattle)->Iterations(60)->Unit(benchmark::kMillisecond);
const Bar draws("Draw calls of the busiest battle", "draw calls", "", 150);
const Bar triangles("Its triangles", "triangles", "", 200'000);
const Bar textures("Its textures in MiB", "texture MiB", "", 128);
const Bar shadows("Share that round shadows add to its time", "cost of shadows", "", 0.1);

BENCHMARK(KeepSounds)->Iterations(1);
const Bar sounds("Sound samples in MiB", "sound MiB", "", 48);

}  // namespace
}  // namespace gearlock
