#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

/// On a tank: its armour, on a shield that empties with it.
class ArmorSign : public Component {
  ENGINE_CLASS(ArmorSign, Component)

 private:
  void OnEnabled() override { Follow(_armor->OnValueChange(), {this, &Self::Show}); }

  void Show() {
    constexpr int kHit = 3;  // what wears off by itself goes one by one
    const int armor = std::max(_armor->Value(), 0), lost = std::exchange(_shown, armor) - armor;
    _most = armor > 0 ? std::max(_most, armor) : 0;
    _look->SetActive(armor > 0);
    if (armor == 0) return;
    _fill->SetFillAmount(static_cast<float>(armor) / static_cast<float>(_most));
    _number->SetNumber(armor);
    if (lost < kHit && lost >= 0) return;
    Tween::KillAllOf(_look.Get());
    Tween::Scale(_look, 1, 0.5f).SetFrom(Vector3::One() * 1.5f).SetEase(Ease::OutBack);
  }

  Ref<IntVariable> _armor;
  Ref<SceneObject> _look;
  Ref<Image> _fill;
  Ref<Label> _number;

  int _shown = 0, _most = 0;
};

DESCRIBE(ArmorSign) {
  FIELDS(_armor, _look, _fill, _number);
  REQUIRED(_armor, _look, _fill, _number);
}

}  // namespace gearlock
