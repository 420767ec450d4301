#include "engine/tween/Tween.h"
#include "game/core/Core.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

/// Lets a tank feel its hits: it jolts by their size, and keeps a mark for each part of its health that is gone.
class TankBruises : public Component {
  ENGINE_CLASS(TankBruises, Component)

 public:
  void TakeHit(int damage) {
    const float share = static_cast<float>(damage) / static_cast<float>(std::max(1, _maxHealth->Value()));
    const float way = std::min(0.08f + share * 1.6f, 0.45f);
    Tween::KillAllOf(_body.Get());
    _body->SetLocalPosition({});
    Tween::ShakePosition(_body, 0.25f + way, {way, way / 2, 0}, 14);
    _onJolt(std::min(share * 4, 0.9f));
  }

 private:
  void OnEnabled() override {
    for (const Ref<IntVariable>& number : {_health, _maxHealth})
      WhileEnabled(number->OnValueChange(), {this, &Self::ShowMarks});
    ShowMarks();
  }

  void ShowMarks() {
    const float lost = 1 - static_cast<float>(_health->Value()) / static_cast<float>(std::max(1, _maxHealth->Value()));
    for (int i = 0; i < _marks.Count(); ++i)
      _marks[i]->SetActive(lost * static_cast<float>(_marks.Count() + 1) >= static_cast<float>(i + 1));
  }

  Ref<SceneObject> _body;
  Ref<IntVariable> _health, _maxHealth;
  List<Ref<SceneObject>> _marks;
  WiredEvent<float> _onJolt;  // with its strength, up to 1
};

DESCRIBE(TankBruises) {
  FIELDS(_body, _health, _maxHealth, _marks, _onJolt);
  REQUIRED(_body, _health, _maxHealth);
  OPERATIONS(TakeHit);
}

}  // namespace gearlock
