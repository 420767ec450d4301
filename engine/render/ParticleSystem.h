#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Random.h"
#include "engine/object/Struct.h"
#include "engine/render/Colored.h"
#include "engine/render/Renderer.h"

namespace engine {

struct Particle {
  Vector3 position, velocity;  // in the world, or in the system's own space
  float remainingLife = 1;     // seconds
  float startLife = 1;
  float size = 1;                // at the start
  float rotation = 0, spin = 0;  // degrees, and degrees a second
  Color color = Color::White();  // at the start
};

/// Hears from the particle systems beside it.
class IParticleListener {
 public:
  virtual ~IParticleListener() = default;
  /// The last particle is gone and no more will come.
  virtual void OnParticlesStopped() = 0;
};

ENGINE_ENUM(ParticleSource, Point, Sphere, Circle, Cone, Box);

/// Many small pictures that fly, fade and go. It runs without a window too.
class ParticleSystem : public Renderer, public IColored {
  ENGINE_CLASS(ParticleSystem, Renderer)

 public:
  struct Burst {
    float time = 0;
    int count = 10;
    ENGINE_STRUCT(Burst, time, count)
  };

  // With children: all systems below are told too.
  void Play() { Play(true); }
  void Play(bool withChildren);
  /// Lets living particles finish.
  void Stop() { Stop(true); }
  void Stop(bool withChildren);
  void Clear() { Clear(true); }
  void Clear(bool withChildren);
  void Emit(int count);
  /// Until its last particle is gone.
  bool IsPlaying() const { return _isPlaying; }
  bool IsEmitting() const { return _isPlaying && _isEmitting; }

  int ParticleCount() const { return int(_particles.size()); }
  const std::vector<Particle>& GetParticles() const { return _particles; }
  void SetParticles(std::vector<Particle> particles);

  void SetEmissionEnabled(bool enabled) { emits = enabled; }
  bool IsEmissionEnabled() const { return emits; }
  void SetEmissionRate(float perSecond) { rate = perSecond; }
  float GetEmissionRate() const { return rate; }

  Color GetColor() const override { return startColor; }
  void SetColor(const Color& color) override;
  /// Each particle starts with the colour of its moment within the duration.
  void SetStartGradient(const Gradient& gradient) { startGradient = gradient; }
  /// Over each particle's life.
  void SetLifeGradient(const Gradient& gradient) { colorOverLife = gradient; }
  void SetStartRotation(float degrees) { startRotation = {degrees, degrees}; }
  void SetStartLifetime(float seconds) { startLifetime = {seconds, seconds}; }

  float duration = 1;  // seconds of emitting
  bool isLooping = false;
  bool playsWhenEnabled = true;
  float startDelay = 0;
  Vector2 startLifetime{1, 1}, startSpeed{1, 1}, startSize{0.3f, 0.3f};  // least and most
  Vector2 startRotation, spin;                                           // degrees; a second
  int maxParticles = 200;
  bool isLocal = false;  // moves with the object
  bool usesUnscaledTime = false;
  Vector3 force;   // in the world, a second
  float drag = 0;  // share of speed lost a second
  ParticleSource source = ParticleSource::Cone;
  Vector3 sourceSize{0.2f, 0.2f, 0.2f};
  float coneAngle = 25;
  Curve sizeOverLife;  // factors; none: 1
  Ref<Sprite> sprite;  // none: a soft disc
  float stretch = 0;   // seconds of flight that a particle is drawn long
  float glow = 0;
  bool liesFlat = false;  // on the floor, else it faces the viewer
  float nearer = 0;       // drawn so far towards the viewer, so that the floor doesn't cut it

  /// Each frame, by the render system. True when the stopped notice is due.
  bool Advance(float seconds);
  void SendStopped();

  Bounds GetBounds() const override;
  void Paint(Painter& painter, const View& view) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Particle Make();
  float Between(const Vector2& range) { return _random.Range(range.x, range.y); }

  bool emits = true;
  float rate = 10;  // a second
  List<Burst> bursts;
  Color startColor = Color::White();
  Gradient startGradient, colorOverLife;

  std::vector<Particle> _particles;
  Random _random{1};  // of its own: what is seen must not change what is played
  bool _isPlaying = false, _isEmitting = false;
  float _time = 0, _owed = 0;
};

}  // namespace engine
