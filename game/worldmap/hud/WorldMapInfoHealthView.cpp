#include "game/worldmap/hud/WorldMapInfoHealthView.h"

#include "engine/object/Describe.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/core/tweens/LumapaneText.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

DESCRIBE(WorldMapInfoHealthView) {
  FIELDS(isEnemy, _canvasGroup, _currentHealthText, _maxHealthText, _armorText, _healthBarFill, _armorBarFill,
         _lowHealthFill, _shieldImage, _healthReductionEffectTemplate);
  FIELDS(_colorFill, _colorDamaged, _colorArmor, _healthWidthEmpty, _healthWidthFull, _healthWidthMinimum,
         _maxHealthDisplayed, _healthChangeDuration);
  REQUIRED(_canvasGroup, _currentHealthText, _maxHealthText, _armorText, _healthBarFill, _armorBarFill, _lowHealthFill,
           _shieldImage, _healthReductionEffectTemplate);
  OPERATIONS(SetVisibility, OnGameStartCheck);
}

void WorldMapInfoHealthView::OnEnabled() {
  _rollingHealth = _health = TankData::GetTankHealth(isEnemy)->Value();
  _armor = TankData::GetTankArmor(isEnemy)->Value();
  _length = std::max(_health + _armor, TankData::GetTankMaxHealth(isEnemy)->Value());
  _currentHealthText->SetImmediateValue(_health);
  _healthBarFill->SetColor(_colorFill);
  _armorBarFill->SetColor(_colorArmor);
  ShowArmor();
  OnHealthChanged();
  for (const auto& variable :
       {TankData::GetTankHealth(isEnemy), TankData::GetTankMaxHealth(isEnemy), TankData::GetTankArmor(isEnemy)})
    WhileEnabled(variable->OnValueChange(), {this, &Self::OnHealthChanged});
}

void WorldMapInfoHealthView::OnDisabled() {
  _roll.Kill();
  for (const Ref<SceneObject>& piece : std::exchange(_lostPieces, {})) Destroy(piece);
}

void WorldMapInfoHealthView::OnHealthChanged() {
  const int health = TankData::GetTankHealth(isEnemy)->Value(), armor = TankData::GetTankArmor(isEnemy)->Value();
  const int maximum = TankData::GetTankMaxHealth(isEnemy)->Value();
  if (health != _health) ChangeHealth(health);
  if (armor != _armor) ChangeArmor(armor);
  if (const int length = std::max(maximum, health + armor); length != _length) ChangeLength(length);
  _maxHealthText->SetNumber(maximum);
  UpdateHealthBarMaxHealth();
  UpdateHealthBarFill();
  CheckLowHealth();
}

void WorldMapInfoHealthView::ChangeHealth(int health) {
  if (health < _health) SpawnDamagedEffect(_health, health, _colorDamaged);
  Flash(_healthBarFill, health < _health, _colorFill);
  _health = health;
  _currentHealthText->SetValue(health);
  _roll.Kill();
  _roll = Tween::To(this, &Self::_rollingHealth, health, _healthChangeDuration)
              .SetEase(Ease::OutExpo)
              .OnStep({this, &Self::UpdateHealthBarFill});
}

void WorldMapInfoHealthView::ChangeArmor(int armor) {
  _roll.Complete();
  if (armor < _armor) SpawnDamagedEffect(_health + _armor, _health + armor, _colorArmor);
  Flash(_armorBarFill, armor < _armor, _colorArmor);
  _armor = armor;
  ShowArmor();
  Tween::KillAllOf(&_shieldImage->GetObject());
  Tween::Scale(_shieldImage, 1, _healthChangeDuration).SetFrom(Vector3(1.2f, 1.2f, 1)).SetEase(Ease::OutSine);
}

void WorldMapInfoHealthView::ChangeLength(int length) {
  Tween::KillAllOf(&GetObject());
  GetObject().SetLocalScale(Vector3::One());
  Tween::ScaleX(this, length > _length ? 1.01f : 0.99f, 0.1f).SetEase(Ease::OutSine).SetLoops(2, Loop::BackAndForth);
  Flash(_healthBarFill, length < _length, _colorFill);
  _length = length;
}

void WorldMapInfoHealthView::ShowArmor() {
  _armorText->SetText("+" + std::to_string(_armor));
  _armorText->SetActive(_armor > 0);
  _shieldImage->SetAlpha(_armor > 0 ? 1 : 0);
}

void WorldMapInfoHealthView::UpdateHealthBarMaxHealth() {
  _canvasGroup->SetAlpha(_length > 0 ? 1 : 0);
  const float share = static_cast<float>(_length) / static_cast<float>(std::max(1, _maxHealthDisplayed));
  Find<Rectangle>()->SetWidth(std::max(_healthWidthMinimum, LerpUnclamped(_healthWidthEmpty, _healthWidthFull, share)));
}

void WorldMapInfoHealthView::UpdateHealthBarFill() {
  _healthBarFill->SetFillAmount(InverseLerp(0, _length, _rollingHealth));
  _armorBarFill->SetFillAmount(_armor > 0 ? InverseLerp(0, _length, _rollingHealth + _armor) : 0);
}

void WorldMapInfoHealthView::Flash(const Ref<Image>& fill, bool isLoss, Color normal) const {
  Tween::KillAllOf(fill);
  Tween::Color(fill, normal, _healthChangeDuration)
      .SetFrom(isLoss ? _colorDamaged : Color::White())
      .SetEase(Ease::OutSine);
}

void WorldMapInfoHealthView::SpawnDamagedEffect(int from, int to, Color color) {
  const float widthOfOne = _healthBarFill->GetRectangle().Width() / static_cast<float>(std::max(1, _length));
  const Ref<Image> piece = Copy(_healthReductionEffectTemplate,
                                {.parent = _healthReductionEffectTemplate->GetObject().Parent(), .active = true});
  Rectangle& place = piece->GetRectangle();
  place.SetWidth(widthOfOne * (from - to));
  place.SetAnchoredPosition({widthOfOne * (from + to) / 2, place.AnchoredPosition().y});
  piece->SetColor(color);
  Tween::ShakeAnchoredPosition(&place, 1, {20, 20}, 40);
  Tween::Alpha(piece, 0, 1);
  Destroy(_lostPieces.Add(&piece->GetObject()), 1);
}

void WorldMapInfoHealthView::CheckLowHealth() {
  const bool isLow =
      _health < TankData::GetTankMaxHealth(isEnemy)->Value() * GlobalConstant::instance()->tankLowHealthPercentage;
  if (std::exchange(_isCurrentlyOnLow, isLow) == isLow) return;
  Tween::KillAllOf(_lowHealthFill);
  _lowHealthFill->SetColor({0, 0, 0});
  if (isLow) Tween::Color(_lowHealthFill, _colorDamaged, 0.5f).SetLoops(Tween::Endless, Loop::BackAndForth);
}

}  // namespace gearlock
