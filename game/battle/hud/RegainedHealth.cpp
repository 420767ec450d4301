/*
 * Brings together two events that come in either order: a place from ShowFrom and a rise of the
 * health value. Once both are there, OnUpdate starts a flight from the oldest place with all the
 * health gathered so far. Each event renews a wait of half a second, after which whatever found no
 * partner is dropped.
 */
#include "game/battle/hud/RegainedHealth.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(RegainedHealth) {
  FIELDS(_health, _number, _heart);
  REQUIRED(_health, _number, _heart);
}

void RegainedHealth::ShowFrom(Vector3 place) {
  if (!*_instance) return;
  (*_instance)->_places.Add(place);
  (*_instance)->_waitsUntil = Time::Now() + 0.5f;
}

void RegainedHealth::OnEnabled() {
  _instance = this;
  // Health that is there already must not count as a gain.
  _knownHealth = _health->Value();
  WhileEnabled(_health->OnValueChange(), {this, &Self::OnHealthChanged});
}

void RegainedHealth::OnHealthChanged() {
  // Losses move the known value too: from 10 to 7 and then 9 shows +2.
  const int gain = _health->Value() - std::exchange(_knownHealth, _health->Value());
  if (gain <= 0) return;
  _regained += gain;
  _waitsUntil = Time::Now() + 0.5f;
}

void RegainedHealth::OnUpdate() {
  if (!_places.IsEmpty() && _regained > 0) {
    // Emptying `_regained` here makes the next place wait for health of its own.
    StartRoutine(Fly(_places.First(), std::exchange(_regained, 0)));
    _places.RemoveAt(0);
  } else if (Time::Now() > _waitsUntil) {
    _places.Clear();
    _regained = 0;
  }
}

Routine RegainedHealth::Fly(Vector3 place, int health) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) co_return;
  const Ref<SceneObject> number = Copy(_number, {.parent = &GetObject(), .active = true});
  // Lasts just as long as the two moves of 0.45 seconds below; change them together.
  Destroy(number, 0.9f);
  number->FindBelow<Label>()->SetText(fmt::format("+{}", health));
  const Ref<Rectangle> spot = number->Find<Rectangle>();
  const Vector2 start = Find<Rectangle>()->ScreenToLocal(camera->WorldToScreenPoint(place).XY());
  spot->SetAnchoredPosition(start);
  Tween::Scale(number, 1, 0.3f).SetFrom(Vector3()).SetEase(Ease::OutBack);
  co_await Tween::AnchoredPosition(spot, start + Vector2(0, 70), 0.45f).SetEase(Ease::OutQuad);

  const Vector2 heart = Find<Rectangle>()->ScreenToLocal(Rectangle::Of(*_heart)->LocalToScreen({}));
  co_await Tween::AnchoredPosition(spot, heart, 0.45f).SetEase(Ease::InQuad);
  // Stops the pulse of an earlier flight, which would pull at the same scale.
  Tween::KillAllOf(_heart.Get());
  Tween::Scale(_heart, 1, 0.5f).SetFrom(Vector3::One() * 1.6f).SetEase(Ease::OutBack);
}

}  // namespace gearlock
