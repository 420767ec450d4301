/*
 * Builds pivots that turn without end and places objects around them as children, so the pivot's
 * rotation carries them along.
 */
#include "game/enemy/attacks/OrbiterManager.h"

#include "game/character/CharacterView.h"

namespace gearlock {

Ref<SceneObject> OrbiterManager::GetOrbiter(const Ref<CharacterView>& player) {
  // The pivot is found by its name, so renaming it here alone would give the hero a new one at
  // each call.
  if (const Ref<SceneObject> known = player->GetObject().FindChild("Orbiter")) return known;
  const Ref<SceneObject> orbiter = NewObject("Orbiter", &player->GetObject());
  Spin(orbiter, 2);
  return orbiter;
}

void OrbiterManager::JoinOrbit(const Ref<SceneObject>& satellite, const Ref<CharacterView>& player) {
  constexpr Vector3 kPlaces[] = {Vector3::Right(), Vector3::Left(), Vector3::Forward(), Vector3::Back()};
  const Ref<SceneObject> orbiter = GetOrbiter(player);
  // Counted before the satellite is attached: the first goes right, and a fifth, 4 % 4 = 0, goes
  // right again.
  const Vector3 place = kPlaces[orbiter->ChildCount() % std::size(kPlaces)];
  satellite->SetParent(orbiter);
  // An older tween would pull against the move to the new place.
  Tween::KillAllOf(satellite);
  Tween::LocalPosition(satellite, place, 1);
}

List<Ref<SceneObject>> OrbiterManager::BuildRing(const Ref<SceneObject>& pivot, const Ref<SceneObject>& original,
                                                 float count, float radius, float height) {
  List<Ref<SceneObject>> ring;
  for (float i = 0; i < count; ++i) {
    const float angle = i * 360 / count * DegreesToRadians;
    const Vector3 place(std::cos(angle) * radius, height, -std::sin(angle) * radius);
    ring.Add(Copy(original, {.parent = pivot, .position = pivot->TransformPoint(place)}));
  }
  return ring;
}

Tween OrbiterManager::Spin(const Ref<SceneObject>& pivot, float turnsPerSecond) {
  // Guards the division below, where 2 turns a second make a loop of 0.5 seconds.
  if (turnsPerSecond <= 0) return {};
  pivot->SetLocalRotation({});
  return Tween::LocalRotation(pivot, {0, 360, 0}, 1 / turnsPerSecond, Turn::Full)
      .SetEase(Ease::Linear)
      .SetLoops(Tween::Endless);
}

}  // namespace gearlock
