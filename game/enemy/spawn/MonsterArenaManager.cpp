/*
 * Runs arena waves one after another and announces the cleared ones. StartWave activates a
 * container and lets its spawners spawn; their entries' onKilled events feed CheckWaveCompletion,
 * which starts WaveClearCorout at the needed count. That routine raises _clearedWaves, waits, and
 * starts the next wave through the callback it gives the cutscene player. OnUpdate carries the
 * cleared number over the network and shows the banner on both sides.
 */
#include "game/enemy/spawn/MonsterArenaManager.h"

#include "engine/data/Text.h"
#include "engine/net/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/enemy/spawn/EnemySpawner.h"
#include "game/gameplay/GameplayManager.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(MonsterArenaManager) {
  FIELDS(announcerText, announcerImage, announcerCanvas, tutorials, _onOver);
  REQUIRED(announcerText, announcerImage, announcerCanvas);
  REPLICATED(ClearedWaves);
}

void MonsterArenaManager::OnStart() {
  if (!GameplayManager::Instance() || Role::IsClient()) return;
  currentWave = GlobalConstant::instance()->startingArenaWave;
  wavesContainers = GetObject().Children();
  StartWave(currentWave);
}

void MonsterArenaManager::StartWave(int id) {
  _clearedSpawner = 0;
  if (id >= wavesContainers.Count()) return _onOver();
  wavesContainers[id]->SetActive(true);
  const List<Ref<EnemySpawner>> spawners = wavesContainers[id]->FindAllBelow<EnemySpawner>();
  _spawnerCount = spawners.Count();
  for (const Ref<EnemySpawner>& spawner : spawners) {
    spawner->Spawn(true);
    for (EnemySpawnerData& entry : spawner->getSpawnData()) entry.onKilled += {this, &Self::CheckWaveCompletion};
  }
  StartRoutine(StartWaveCorout());
}

Routine MonsterArenaManager::StartWaveCorout() {
  co_await NextFrame();
  EnemyBehaviourManager::NoticeAllEnemy();
}

void MonsterArenaManager::CheckWaveCompletion() {
  // Equality starts the routine once: with three spawners the third kill does it, and a fourth in
  // the same wave doesn't.
  if (GetObject().IsActiveInHierarchy() && ++_clearedSpawner == _spawnerCount) StartRoutine(WaveClearCorout());
}

Routine MonsterArenaManager::WaveClearCorout() {
  // Raised before the wait, so the banner shows during the three seconds.
  _clearedWaves = currentWave + 1;
  co_await Seconds(3);
  ++currentWave;
  CutscenePlayer::Play(currentWave < tutorials.Count() ? tutorials[currentWave] : nullptr,
                       {this, [this] { StartWave(currentWave); }});
}

void MonsterArenaManager::OnUpdate() {
  // Without authority the replicated number is copied in, which leaves nothing for the next line
  // to write. With it the local number goes out when it has changed, and with no network object
  // the local number stands alone.
  if (IsSpawned() && !HasStateAuthority()) _clearedWaves = ClearedWaves;
  if (IsSpawned() && _clearedWaves != *ClearedWaves) ClearedWaves = _clearedWaves;
  // Stores the new number and compares the old one: going from 1 to 2 shows the banner for 2, and
  // in the next frame both are 2.
  if (std::exchange(_announcedWaves, _clearedWaves) != _clearedWaves) ShowBanner(_clearedWaves);
}

void MonsterArenaManager::ShowBanner(int clearedWave) {
  constexpr float kOffScreen = 800;
  announcerCanvas->SetActive(true);
  announcerText->SetText(FormatPattern(GameTextManager::GetText("raid-wave-cleared"), clearedWave));
  const Ref<Rectangle> text = &announcerText->GetRectangle();
  text->SetAnchoredPosition({-kOffScreen, 0});
  Tween::AnchoredPosition(text, {}, 1).SetEase(Ease::OutExpo).OnEnd([text] {
    Tween::AnchoredPosition(text, {kOffScreen, 0}, 1).SetEase(Ease::InExpo);
  });

  announcerImage->GetObject().SetLocalScale({1, 0, 1});
  Tween::ScaleY(announcerImage, 1, 0.3f).SetEase(Ease::OutBack);
  // Closing begins at 1.7 and takes 0.3 seconds, so the canvas goes off at 2, when the text has
  // spent 1 second coming in and 1 going out.
  Tween::ScaleY(announcerImage, 0, 0.3f).SetDelay(1.7f).SetEase(Ease::InBack).OnEnd({this, [this] {
                                                                                       announcerCanvas->SetActive(
                                                                                           false);
                                                                                     }});
}

}  // namespace gearlock
