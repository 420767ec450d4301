#pragma once
#include <deque>

#include "engine/navigation/NavMeshAgent.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/TestGame.h"

namespace gearlock {

/// Lets nobody board but who is called.
inline void CloseTheBudget() { EnemyBehaviourManager::ReduceBuffer(1e6f); }

inline Ref<EnemyBehaviour> CallBoarder(const std::string& kind, bool isBoss = false) {
  return EnemyBehaviourManager::SpawnEnemyWithRandomPosition(kind, EnemyBehaviourManager::kBoardingPoint, isBoss);
}

inline const List<Ref<EnemyBehaviour>>& Aboard() { return GlobalConstant::instance()->activeEnemySet->items; }

/// The real gameplay scene with one scripted player, who stands still until told otherwise.
struct Deck : testing::Test {
  Deck() {
    GameEventRelayer::OnRelay() += [this](const std::string& channel) { ++raised[channel]; };
    player.isResting = true;
    SceneManager::Load("GameplayScene");
    PlayUntil([&] { return Raised("Start") > 0; }, 10);
    CloseTheBudget();
    hero = SceneManager::FindFirst<CharacterView>();
  }

  template <class Condition>
  bool PlayUntil(Condition isMet, float seconds) {
    for (int frame = 0; frame < seconds * 60 && !isMet(); ++frame) {
      player.Play();
      game.Step();
    }
    return isMet();
  }
  void Play(float seconds) {
    PlayUntil([] { return false; }, seconds);
  }
  int Raised(const std::string& channel) { return raised["Trigger_Gameplay_" + channel]; }

  /// Flown in, then put down a few steps from the hero.
  Ref<EnemyBehaviour> Board(const std::string& kind, bool isBoss = false) {
    const Ref<EnemyBehaviour> enemy = CallBoarder(kind, isBoss);
    EXPECT_TRUE(PlayUntil([&] { return enemy->IsActiveAndEnabled(); }, 2));
    enemy->movement->SetWalkmapAgentPos(hero->Position() + Vector3(-2.5f, 0, -4));
    return enemy;
  }

  std::map<std::string, int> raised;
  TestGame game{WithContent()};
  ScriptedPlayer player{game};
  Ref<CharacterView> hero;
};

}  // namespace gearlock
