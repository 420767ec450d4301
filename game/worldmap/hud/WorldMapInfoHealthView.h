#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class CanvasGroup;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class LumapaneTextInt;

/// A tank's health and armour as a bar that grows with the maximum, and shakes off what is lost.
class WorldMapInfoHealthView : public Component {
  ENGINE_CLASS(WorldMapInfoHealthView, Component)

 public:
  void SetVisibility(bool isVisible) { SetActive(isVisible); }
  void OnGameStartCheck() { CheckLowHealth(); }

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnHealthChanged();
  void ChangeHealth(int health);
  void ChangeArmor(int armor);
  void ChangeLength(int length);
  void UpdateHealthBarMaxHealth();
  void UpdateHealthBarFill();
  void ShowArmor();
  void Flash(const Ref<Image>& fill, bool isLoss, Color normal) const;
  void SpawnDamagedEffect(int from, int to, Color color);
  void CheckLowHealth();

  bool isEnemy = false;
  Ref<CanvasGroup> _canvasGroup;
  Ref<LumapaneTextInt> _currentHealthText;
  Ref<Label> _maxHealthText, _armorText;
  Ref<Image> _healthBarFill, _armorBarFill, _lowHealthFill, _shieldImage;
  Ref<Image> _healthReductionEffectTemplate;  // anchored at the left end of the fill
  Color _colorFill, _colorDamaged, _colorArmor;
  float _healthWidthEmpty = 0, _healthWidthFull = 0, _healthWidthMinimum = 240;
  int _maxHealthDisplayed = 100;  // the maximum that gives the full width
  float _healthChangeDuration = 1;

  int _health = 0, _armor = 0, _length = 0;
  float _rollingHealth = 0;
  bool _isCurrentlyOnLow = false;
  Tween _roll;
  List<Ref<SceneObject>> _lostPieces;
};

}  // namespace gearlock
