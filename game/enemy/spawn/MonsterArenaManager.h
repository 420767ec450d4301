#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace engine {
class Canvas;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class CutsceneData;

/// Runs waves of enemies, one for each of its children, which hold spawners and begin inactive.
/// The host counts; with a NetworkObject beside it, clients show the banners too.
class MonsterArenaManager : public NetworkBehaviour {
  ENGINE_CLASS(MonsterArenaManager, NetworkBehaviour)

 public:
  void StartWave(int id);
  /// A wave is cleared after as many kills as it has spawners.
  void CheckWaveCompletion();

 private:
  void OnStart() override;
  void OnUpdate() override;
  Routine StartWaveCorout();
  Routine WaveClearCorout();
  void ShowBanner(int clearedWave);

  Ref<Label> announcerText;
  Ref<Image> announcerImage;
  Ref<Canvas> announcerCanvas;
  List<Ref<CutsceneData>> tutorials;  // each plays before the wave of its index
  WiredEvent<> _onOver;               // on the host, when there is no further wave

  int currentWave = 0;
  List<Ref<SceneObject>> wavesContainers;
  int _clearedSpawner = 0, _spawnerCount = 0;
  Replicated<int> ClearedWaves;
  int _clearedWaves = 0, _announcedWaves = 0;
};

}  // namespace gearlock
