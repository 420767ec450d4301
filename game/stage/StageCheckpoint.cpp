#include "game/stage/StageCheckpoint.h"

#include "engine/object/Describe.h"
#include "engine/object/LayerMask.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"

namespace gearlock {

DESCRIBE(StageCheckpoint) {
  FIELDS(ID, spawnPoint1, spawnPoint2, _glowing, glowGradient, light);
  OPERATIONS(SpawnPlayers);
}

void StageCheckpoint::OnStart() {
  particle = FindBelow<ParticleSystem>(true);
  if (particle) particle->Stop();
}

void StageCheckpoint::OnUpdate() {
  _minGlowTimer = Repeat(_minGlowTimer + Time::Delta(), 2);
  _glow = std::max(_glow - Time::Delta(), 0.0f);
  const float glow = std::max(_glow, PingPong(_minGlowTimer, 1) * 0.3f);
  if (_glowing) _glowing->OwnValues().SetColor("_EmissionColor", glowGradient.Evaluate(glow));
  if (light) light->SetIntensity(glow * 3);
}

void StageCheckpoint::OnTriggerEntered(Collider& other) {
  if (LayerName(other.GetObject().Layer()) != "Player") return;
  _glow = 1;
  _sparkle.Stop();
  if (particle) _sparkle = StartRoutine(Sparkle());
}

Routine StageCheckpoint::Sparkle() {
  particle->Play();
  co_await Seconds(1.5f);
  particle->Stop();
}

void StageCheckpoint::SpawnPlayers() {
  const Vector3 first = spawnPoint1 ? spawnPoint1->Position() : Position() + Vector3::Right();
  const Vector3 second = spawnPoint2 ? spawnPoint2->Position() : Position() - Vector3::Right();
  const List<Ref<CharacterView>> crew = Crew();
  for (int i = 0; i < crew.Count(); ++i) {
    if (!crew[i]->IsOwnedHere()) continue;
    crew[i]->Warp(Lerp(first, second, static_cast<float>(i) / static_cast<float>(crew.Count())));
    crew[i]->SetDirection(Vector2(1, 0));
  }
}

}  // namespace gearlock
