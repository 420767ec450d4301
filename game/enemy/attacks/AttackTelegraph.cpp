#include "game/enemy/attacks/AttackTelegraph.h"

#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(AttackTelegraph) {
  FIELDS(sr, anticipation, overshoot);
  REQUIRED(sr);
}

void AttackTelegraph::ShowFrom(EnemyBehaviour& attacker, float duration, Ref<SceneObject> _target) {
  const Ref<AttackTelegraph> sign = Copy(Ref(this), {.position = attacker.Position()});
  sign->StartTelegraphing(duration, attacker.direction, _target);
  attacker.InState().AtEnd({sign.Get(), [sign] { Destroy(&sign->GetObject()); }});
}

void AttackTelegraph::StartTelegraphing(float duration, Vector2 direction, Ref<SceneObject> _target) {
  target = _target;
  AdjustTelegraphToDirection(direction);
  sr->SetColor({1, 1, 1, 0});
  Sequence::New()
      .Append(Tween::Color(sr, {1, 1, 1, 0.5f}, anticipation))
      .Append(Tween::Color(sr, {1, 0, 0, 1}, duration - anticipation).SetEase(Ease::InExpo))
      .Append(Tween::Color(sr, {1, 1, 1, 0}, overshoot))
      .SetTarget(this);
  Destroy(&GetObject(), duration + overshoot);
}

void AttackTelegraph::AdjustTelegraphToDirection(Vector2 direction) {
  Vector3 angles = GetObject().LocalEulerAngles();
  angles.y = 90 - std::atan2(direction.y, direction.x) * RadiansToDegrees;
  GetObject().SetLocalEulerAngles(angles);
}

void AttackTelegraph::OnUpdate() {
  if (target) AdjustTelegraphToDirection((target->Position() - Position()).XZ());
}

}  // namespace gearlock
