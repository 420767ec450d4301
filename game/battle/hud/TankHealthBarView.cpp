#include "engine/math/Gradient.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// One tank's health with its armour behind it. A sturdier tank has a longer bar.
class TankHealthBarView : public BaseView {
  ENGINE_CLASS(TankHealthBarView, BaseView)

 public:
  void UpdateHealthBar();

 private:
  void OnEnabled() override;
  void OnStart() override { UpdateHealthBar(); }  // by now the word is translated, and has its width
  void OnUpdate() override;
  void PlaceArmorWord();

  Ref<Image> fillHealth, fillArmor;
  Ref<Image> fillHealthFollow;  // trails behind, and so shows what was just lost
  Ref<Rectangle> _bite;         // where the health ends
  Ref<SceneObject> _heart;      // jumps by the size of a hit
  Ref<SceneObject> _shield;     // while there is armour
  Ref<Label> healthText, armorText;
  Ref<Label> _armorWord;  // on the armour, while there is room
  Ref<IntVariable> healthVar, maxHealthVar, armorVar;
  Gradient armorGradient;  // gone through once a second
  float _room = 376;       // the recipe cards would hide what is wider

  float t = 0;
  int _shownHealth = 0;
};

DESCRIBE(TankHealthBarView) {
  FIELDS(fillHealth, fillArmor, fillHealthFollow, healthText, armorText, _armorWord, healthVar, maxHealthVar, armorVar,
         armorGradient, _room, _bite, _heart, _shield);
  REQUIRED(fillHealth, fillArmor, fillHealthFollow, healthVar, maxHealthVar, armorVar);
  OPERATIONS(UpdateHealthBar);
}

void TankHealthBarView::OnEnabled() {
  for (const Ref<IntVariable>& number : {healthVar, maxHealthVar, armorVar})
    WhileEnabled(number->OnValueChange(), {this, &Self::UpdateHealthBar});
  UpdateHealthBar();
}

void TankHealthBarView::UpdateHealthBar() {
  const int health = std::max(healthVar->Value(), 0), armor = armorVar->Value();
  const float both = float(health) + float(armor), total = std::max(float(maxHealthVar->Value()), both);
  fillHealth->SetFillAmount(total > 0 ? float(health) / total : 0);
  fillArmor->SetFillAmount(total > 0 ? both / total : 0);
  const Ref<Rectangle> bar = Find<Rectangle>();
  bar->SetSizeDelta({std::min(total / 180 * 332 + 128, _room), bar->SizeDelta().y});
  if (_bite) {
    _bite->SetActive(health > 0 && health < maxHealthVar->Value());
    _bite->SetAnchors({fillHealth->FillAmount(), 0.5f}, {fillHealth->FillAmount(), 0.5f});
  }
  const int lost = std::exchange(_shownHealth, health) - health;
  if (_heart && lost > 0 && total > 0) {
    Tween::KillAllOf(_heart.Get());
    Tween::Scale(_heart, 1, 0.5f)
        .SetFrom(Vector3::One() * std::min(1.15f + 4 * float(lost) / total, 1.8f))
        .SetEase(Ease::OutBack);
  }
  if (healthText) healthText->SetNumber(health);
  if (_shield) _shield->SetActive(armor > 0);
  if (armorText) armorText->SetNumber(armor);
  if (_armorWord) PlaceArmorWord();
}

void TankHealthBarView::PlaceArmorWord() {
  constexpr float kShield = 48, kMargins = 4;
  const float start = fillHealth->FillAmount(), end = fillArmor->FillAmount(), middle = (start + end) / 2;
  const float room = Find<Rectangle>()->SizeDelta().x * (end - start) - kShield - kMargins;
  _armorWord->SetEnabled(_armorWord->PreferredWidth() <= room);
  _armorWord->GetRectangle().SetAnchors({middle, 0.5f}, {middle, 0.5f});
  _armorWord->GetRectangle().SetAnchoredPosition({-kShield / 2, 0});
}

void TankHealthBarView::OnUpdate() {
  t = Repeat(t + Time::Delta(), 1.0f);
  fillArmor->SetColor(armorGradient.Evaluate(t));
  const float shown = fillHealthFollow->FillAmount(), health = fillHealth->FillAmount();
  fillHealthFollow->SetFillAmount(
      MoveTowards(shown, health, std::max(0.1f, std::abs(health - shown) * 3) * Time::Delta()));
}

}  // namespace gearlock
