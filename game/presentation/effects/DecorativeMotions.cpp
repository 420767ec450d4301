// Small motions that give scenes life. Only content names these classes, so they have no header.
#include "engine/physics/Rigidbody.h"
#include "engine/render/SpriteRenderer.h"
#include "game/core/Core.h"

namespace gearlock {

/// Kicks the bodies below it upwards, again and again.
class Bouncer : public Component {
  ENGINE_CLASS(Bouncer, Component)

  void OnPhysicsStep() override {
    timer += Time::kPhysicsStep;
    if (timer < time - 1e-5f) return;  // steps don't add up exactly
    timer -= time;
    for (const Ref<Rigidbody>& body : GetObject().FindAllBelow<Rigidbody>())
      body->SetVelocity(body->Velocity() + Vector3::Up() * bounceSpeed);
  }

  float time = 0;  // seconds between kicks
  float bounceSpeed = 0;

  float timer = 0;
};
DESCRIBE(Bouncer) { FIELDS(time, bounceSpeed); }

/// Gives each child a size of its own.
class RandomScale : public Component {
  ENGINE_CLASS(RandomScale, Component)

  void OnStart() override {
    for (const Ref<SceneObject>& child : GetObject().Children())
      child->SetLocalScale(Vector3::One() * Random::Current().Range(1.0f, 1.2f));
  }
};
DESCRIBE(RandomScale) {}

class SpriteFadeAnimation : public Component {
  ENGINE_CLASS(SpriteFadeAnimation, Component)

  void OnStart() override { Find<SpriteRenderer>()->SetAlpha(minOpacity); }
  void OnUpdate() override {
    counter += Time::Delta() * frequency;
    Find<SpriteRenderer>()->SetAlpha(Lerp(minOpacity, maxOpacity, PingPong(counter, 1)));
  }

  float minOpacity = 0, maxOpacity = 0;
  float frequency = 0;  // at 1 it takes two seconds up and down

  float counter = 0;
};
DESCRIBE(SpriteFadeAnimation) {
  FIELDS(minOpacity, maxOpacity, frequency);
  REQUIRES(SpriteRenderer);
}

}  // namespace gearlock
