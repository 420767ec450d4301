#include "engine/math/Gradient.h"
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
  void OnUpdate() override;

  Ref<Image> fillHealth, fillArmor;
  Ref<Image> fillHealthFollow;  // trails behind, and so shows what was just lost
  Ref<Label> healthText;
  Ref<IntVariable> healthVar, maxHealthVar, armorVar;
  Gradient armorGradient;  // gone through once a second

  float t = 0;
};

DESCRIBE(TankHealthBarView) {
  FIELDS(fillHealth, fillArmor, fillHealthFollow, healthText, healthVar, maxHealthVar, armorVar, armorGradient);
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
  constexpr float kRoom = 376;  // the recipe cards would hide what is wider
  const Ref<Rectangle> bar = Find<Rectangle>();
  bar->SetSizeDelta({std::min(total / 180 * 332 + 128, kRoom), bar->SizeDelta().y});
  if (healthText) healthText->SetNumber(health);
}

void TankHealthBarView::OnUpdate() {
  t = Repeat(t + Time::Delta(), 1.0f);
  fillArmor->SetColor(armorGradient.Evaluate(t));
  const float shown = fillHealthFollow->FillAmount(), health = fillHealth->FillAmount();
  fillHealthFollow->SetFillAmount(
      MoveTowards(shown, health, std::max(0.1f, std::abs(health - shown) * 3) * Time::Delta()));
}

}  // namespace gearlock
