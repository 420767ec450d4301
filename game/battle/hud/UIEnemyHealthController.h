#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
class Image;
}  // namespace engine

namespace gearlock {

class EnemyBehaviour;

/// The bar above one enemy. It is the wider the more health the enemy can have.
class UIEnemyHealthView : public Component {
  ENGINE_CLASS(UIEnemyHealthView, Component)

 public:
  void SetFill(float value);
  void SetTotalHealth(int totalHealth);
  void SetPosition(const Vector3& enemyPosition, const Ref<Camera>& gameCam);
  Ref<Image> Fill_() const { return fill; }

 private:
  Ref<Image> fill;
  int UIWidthPerHealth = 15, UIMinWidth = 10;
};

/// Owns the bars of all enemies, and shows each from its enemy's first damage on.
class UIEnemyHealthController : public Component {
  ENGINE_CLASS(UIEnemyHealthController, Component)

 public:
  /// The first that woke.
  static inline GameLocal<Ref<UIEnemyHealthController>> instance;

  /// The enemy's bar, hidden; none without a controller.
  static Ref<UIEnemyHealthView> AddHealthUI(Ref<EnemyBehaviour> enemy);
  static void ResetHealthUI(Ref<EnemyBehaviour> enemy);
  void ClearHealthUI();
  void GameStart();

 private:
  void OnWake() override;
  void OnLateUpdate() override;

  float healthBarYOffset = 2;

  Map<Ref<EnemyBehaviour>, Ref<UIEnemyHealthView>> healthBars;
  Ref<Camera> _gameCam;
};

}  // namespace gearlock
