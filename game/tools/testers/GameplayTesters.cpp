/*
 * Small components that put one gameplay mechanic at a time to work in a scene: tossing, warping,
 * belt power, explosions, triggers, spinning and spawning. Some poll input or count time in
 * OnUpdate, some react to an engine callback, and others wait for an operation listed in their
 * DESCRIBE block. They share no state; what they act on comes from their described fields, from
 * the game's variables and events, or from components beside them. The timed ones keep an
 * accumulator that loses one period at each firing, so the remainder counts towards the next.
 */
#include "engine/input/Input.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/presentation/effects/ShockwaveSpawner.h"
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

// Components that try one thing on a tank's floor by itself.

/// Its object flies to where the ground is clicked.
class airborneTester : public Component {
  ENGINE_CLASS(airborneTester, Component)

  void OnUpdate() override {
    // Acts only in the frame in which the button goes down. Without a main camera there is no ray
    // to cast.
    if (!Input::Current().GetMouseButtonDown(0) || !Camera::Main()) return;
    const Vector2 pointer = Input::Current().MousePosition();
    const Ray ray = Camera::Main()->ScreenPointToRay({pointer.x, pointer.y, 0});
    // Only the Ground layer can stop the ray, so a click on something that stands on the floor
    // still finds the floor behind it. A click that misses the ground does nothing.
    if (const CastHit hit = Physics::RayCast(ray.origin, ray.direction, Physics::kAnyLength, LayerMask::Of({"Ground"})))
      AirborneComponent::ApplyTargetedToss(&GetObject(), hit.point, true);
  }
};

DESCRIBE(airborneTester) {}

class TestPlayerTosser : public Component {
  ENGINE_CLASS(TestPlayerTosser, Component)

  void Toss() {
    // Either field may be empty, and a variable may hold no character at the moment. Both cases
    // are skipped, so one player can be tossed alone.
    for (const Ref<GameCharacterVariable>& player : {player1, player2})
      if (player && player->Value) player->Value->Warp(player->Value->Position() + Vector3::Up() * 10);
  }

  Ref<GameCharacterVariable> player1, player2;
};

DESCRIBE(TestPlayerTosser) {
  FIELDS(player1, player2);
  OPERATIONS(Toss);
}

/// Explodes when the belt part beside it gets power.
class TestPowerConsumer : public Component {
  ENGINE_CLASS(TestPowerConsumer, Component)

  void OnWake() override {
    // The belt part has to be on this object when it wakes; without one nothing is subscribed and
    // it never explodes.
    if (const Ref<ConnectibleObject> connection = Find<ConnectibleObject>())
      connection->SetOnPoweredOn({this, [this] { SpecialEffects::Explode(Position(), 3); }});
  }
};

DESCRIBE(TestPowerConsumer) {}

class InternalInteruptionUnitTest : public Component {
  ENGINE_CLASS(InternalInteruptionUnitTest, Component)

  void FireTest() { GameplayExtension::GetInteruptionStartEvent()->Raise(_interuptionValue); }

  float _interuptionValue = 0;
};

DESCRIBE(InternalInteruptionUnitTest) {
  FIELDS(_interuptionValue);
  OPERATIONS(FireTest);
}

class TestExplodingObstacle : public Component {
  ENGINE_CLASS(TestExplodingObstacle, Component)

  void OnStart() override {
    // The offset lets obstacles with the same period explode out of step. It is first brought down
    // to one period at most: with a period of 2 and an offset of 5 the timer goes 5, 3, 1, and the
    // first explosion comes about a second later. The check for a positive period matters, as
    // subtracting 0 would never end the loop.
    timer = timeOffset;
    while (spawnPeriod > 0 && timer > spawnPeriod) timer -= spawnPeriod;
  }

  void OnUpdate() override {
    timer += Time::Delta();
    if (timer <= spawnPeriod) return;
    // Subtracting keeps the overshoot, where setting 0 would make the rhythm drift: a timer of 2.1
    // with a period of 2 leaves 0.1. A frame fires once at most, so a longer backlog is worked off
    // over the next frames.
    timer -= spawnPeriod;
    Explode();
  }

  void Explode() {
    // The prefab is optional. Its scale is twice `size` because `size` is a radius, so a prefab
    // one unit wide spans the sphere that hurts.
    if (particlePrefab)
      Copy(particlePrefab, {.position = Position(), .rotation = Quaternion()})
          ->SetLocalScale(Vector3::One() * (2 * size));
    ShockwaveSpawner::Explode(Position(), explosionInitialScale, explosionFinalScale, explosionDuration);
    // The damage is the same 5 at any distance within the radius, and it doesn't depend on the
    // scales of the shockwave, which are for show.
    for (const Ref<Collider>& collider : Physics::OverlapSphere(Position(), size)) {
      const Ref<IDamageable> victim = collider ? collider->Find<IDamageable>() : nullptr;
      if (!victim) continue;
      victim->TryGetDamaged(5);
      Logger::Log("kena damage");
    }
  }

  Ref<SceneObject> particlePrefab;
  float spawnPeriod = 0, timeOffset = 0, explosionDuration = 0;  // seconds
  float size = 0;                                                // the radius that it hurts in
  Vector3 explosionInitialScale, explosionFinalScale;

  float timer = 0;
};

DESCRIBE(TestExplodingObstacle) {
  FIELDS(particlePrefab, spawnPeriod, size, timeOffset, explosionDuration, explosionInitialScale, explosionFinalScale);
}

/// Sends heroes who enter it elsewhere, and blows up everything else.
class TestRepositioner : public Component {
  ENGINE_CLASS(TestRepositioner, Component)

  void OnTriggerEntered(Collider& other) override {
    // A hero's detectors and fists are colliders below it.
    const Ref<CharacterView> below = other.FindBelow<CharacterView>();
    // A hero found below the collider means that the hero came in; one found only above means that
    // a part of it did. Both return, so that no part of a hero gets destroyed, but only the first
    // warps: a fist that reaches in must not carry off its owner.
    if (const Ref<CharacterView> hero = below ? below : other.FindAbove<CharacterView>()) {
      if (below) hero->Find<NavMeshAgent>()->Warp(respawnPosition);
      return;
    }
    SpecialEffects::Explode(other.Position(), 1);
    // Removes the whole object, not just the collider that touched.
    Destroy(Ref(&other.GetObject()));
  }

  Vector3 respawnPosition;
};

DESCRIBE(TestRepositioner) { FIELDS(respawnPosition); }

class TestAttackSpin : public Component {
  ENGINE_CLASS(TestAttackSpin, Component)

  void OnUpdate() override {
    rotation += spinSpeed * Time::Delta();
    // All three angles are set anew from `rotation`, so any other turn given to this object is
    // overwritten each frame. A speed of 90 adds 45 degrees in half a second.
    GetObject().SetLocalEulerAngles({90, rotation, 0});
  }

  float rotation = 0;
  float spinSpeed = 0;  // degrees a second
};

DESCRIBE(TestAttackSpin) { FIELDS(rotation, spinSpeed); }

class ObjectSpawnerForTest : public Component {
  ENGINE_CLASS(ObjectSpawnerForTest, Component)

  void OnUpdate() override {
    if (!isInfinitelySpawning) return;
    // Time counts only while spawning is on. Switching it off keeps what has gathered, so the next
    // copy may come sooner than a full delay after it is switched on again.
    counter += Time::Delta();
    if (counter <= delayBetweenSpawn) return;
    counter -= delayBetweenSpawn;
    Spawn();
  }

  // Also an operation, so single copies can be made while the timed spawning is off.
  void Spawn() {
    if (template_) Copy(template_, {.position = Position() + offsetTargetPos});
  }

  Ref<SceneObject> template_;
  Vector3 offsetTargetPos;
  bool isInfinitelySpawning = false;
  float delayBetweenSpawn = 1;

  float counter = 0;
};

DESCRIBE(ObjectSpawnerForTest) {
  // `template` is a C++ keyword, so the member has an underscore and the field's name is given by
  // hand.
  description.Field("template", template_);
  FIELDS(offsetTargetPos, isInfinitelySpawning, delayBetweenSpawn);
  OPERATIONS(Spawn);
}

// These keep an author's settings, and do nothing.

class AudioTester : public Component {
  ENGINE_CLASS(AudioTester, Component)

  std::string SoundName;
  Ref<GameEventSound> SoundEvent;
};

DESCRIBE(AudioTester) { FIELDS(SoundName, SoundEvent); }

class AITester : public Component {
  ENGINE_CLASS(AITester, Component)

  Ref<DifficultyVariable> _difficultyVariable;
  Vector2 _overrideDifficulty;
};

DESCRIBE(AITester) { FIELDS(_difficultyVariable, _overrideDifficulty); }

class MissingSciprtFinder : public Component {
  ENGINE_CLASS(MissingSciprtFinder, Component)
};

DESCRIBE(MissingSciprtFinder) {}

}  // namespace gearlock
