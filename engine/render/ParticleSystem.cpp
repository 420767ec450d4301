#include "engine/render/ParticleSystem.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"

namespace engine {

DESCRIBE(ParticleSystem) {
  FIELDS(duration, isLooping, playsWhenEnabled, startDelay, startLifetime, startSpeed, startSize, startRotation, spin,
         maxParticles, isLocal, usesUnscaledTime, force, drag, source, sourceSize, coneAngle, sizeOverLife, sprite,
         stretch, glow, liesFlat, nearer, emits, rate, bursts, startColor, startGradient, colorOverLife);
  OVERLOAD(Play, void());
  OVERLOAD(Play, void(bool));
  OVERLOAD(Stop, void());
  OVERLOAD(Stop, void(bool));
  OVERLOAD(Clear, void());
  OVERLOAD(Clear, void(bool));
  OPERATIONS(Emit, SetEmissionEnabled, SetEmissionRate, SetColor);
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  _random.Seed(GetObject().Name().size() + uint64_t(GetObject().SiblingIndex()) * 77 + 1);
  if (playsWhenEnabled) Play(false);
}

void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  _particles.clear();
  _isPlaying = _isEmitting = false;
}

void ParticleSystem::Play(bool withChildren) {
  if (withChildren)
    for (const Ref<ParticleSystem>& system : GetObject().FindAllBelow<ParticleSystem>())
      if (system != this) system->Play(false);
  if (!IsActiveAndEnabled() || IsEmitting()) return;
  _isPlaying = _isEmitting = true;
  _time = -startDelay;
  _owed = 0;
}

void ParticleSystem::Stop(bool withChildren) {
  if (withChildren)
    for (const Ref<ParticleSystem>& system : GetObject().FindAllBelow<ParticleSystem>())
      if (system != this) system->Stop(false);
  _isEmitting = false;
}

void ParticleSystem::Clear(bool withChildren) {
  if (withChildren)
    for (const Ref<ParticleSystem>& system : GetObject().FindAllBelow<ParticleSystem>())
      if (system != this) system->Clear(false);
  _particles.clear();
}

void ParticleSystem::SetColor(const Color& color) {
  startColor = color;
  startGradient = {};
}

void ParticleSystem::SetParticles(std::vector<Particle> particles) { _particles = std::move(particles); }

Particle ParticleSystem::Make() {
  Particle particle;
  Vector3 from, way = Vector3::Forward();
  switch (source) {
    case ParticleSource::Point:
      way = _random.OnUnitSphere();
      break;
    case ParticleSource::Sphere:
      way = _random.OnUnitSphere();
      from = Scale(way, sourceSize);
      break;
    case ParticleSource::Circle: {  // around the forward axis, outwards
      const float angle = _random.Range(0.0f, 2 * Pi);
      way = {std::cos(angle), std::sin(angle), 0};
      from = Scale(way, sourceSize);
      break;
    }
    case ParticleSource::Cone: {
      const Vector2 place = _random.InUnitDisc();
      from = {place.x * sourceSize.x, place.y * sourceSize.y, 0};
      way = (Vector3(place * std::tan(coneAngle * DegreesToRadians), 1)).Normalized();
      break;
    }
    case ParticleSource::Box:
      from = Scale(Vector3(_random.Unit() - 0.5f, _random.Unit() - 0.5f, _random.Unit() - 0.5f), sourceSize);
      break;
  }
  particle.position = isLocal ? from : GetObject().TransformPoint(from);
  particle.velocity = (isLocal ? way : GetObject().TransformDirection(way)) * Between(startSpeed);
  particle.startLife = particle.remainingLife = std::max(0.01f, Between(startLifetime));
  particle.size = Between(startSize);
  particle.rotation = Between(startRotation);
  particle.spin = Between(spin);
  const bool hasGradient = !startGradient.colorKeys.empty() || !startGradient.alphaKeys.empty();
  particle.color = hasGradient ? startGradient.Evaluate(duration > 0 ? Clamp01(_time / duration) : 0) : startColor;
  return particle;
}

void ParticleSystem::Emit(int count) {
  if (!IsActiveAndEnabled()) return;
  _isPlaying = _isPlaying || count > 0;
  for (int i = 0; i < count && ParticleCount() < maxParticles; ++i) _particles.push_back(Make());
}

bool ParticleSystem::Advance(float seconds) {
  if (!_isPlaying) return false;
  const float loss = std::max(0.0f, 1 - drag * seconds);
  const Vector3 push = isLocal ? GetObject().InverseTransformDirection(force) : force;
  for (Particle& particle : _particles) {
    particle.remainingLife -= seconds;
    particle.velocity = (particle.velocity + push * seconds) * loss;
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.remainingLife <= 0; });

  if (_isEmitting) {
    const float before = _time;
    _time += seconds;
    const auto emitBursts = [&](float from) {
      for (const Burst& burst : bursts)
        if (emits && from <= burst.time && burst.time < _time) Emit(burst.count);
    };
    emitBursts(before);
    if (emits && _time > 0) {
      _owed += rate * (_time - std::max(0.0f, before));
      const int due = int(std::min(_owed, float(maxParticles)));
      _owed -= float(due);
      Emit(due);
    }
    if (_time >= duration && isLooping) {
      _time = duration > 0 ? std::fmod(_time, duration) : 0;
      emitBursts(0);
    } else if (_time >= duration) {
      _isEmitting = false;
    }
  }
  if (_isEmitting || !_particles.empty()) return false;
  _isPlaying = false;
  return true;
}

void ParticleSystem::SendStopped() {
  for (const Ref<IParticleListener>& listener : GetObject().FindAll<IParticleListener>()) {
    const Ref<Component> component = listener.As<Component>();
    if (component) ComponentHooks::Guard(*component, "OnParticlesStopped", [&] { listener->OnParticlesStopped(); });
  }
}

Bounds ParticleSystem::GetBounds() const {
  Bounds bounds(Position(), {});
  for (const Particle& particle : _particles)
    bounds.Encapsulate(isLocal ? GetObject().TransformPoint(particle.position) : particle.position);
  return bounds;
}

void ParticleSystem::Paint(Painter& painter, const View& view) {
  if (_particles.empty()) return;
  Tint tint = GetTint(Color::White());
  tint.glow = std::max(tint.glow, glow);
  const Color common = tint.color;
  const Vector3 scale = isLocal ? GetObject().WorldScale() : Vector3::One();
  const Vector3 right = view.right, up = liesFlat ? Vector3::Forward() : view.up;
  for (const Particle& particle : _particles) {
    const float share = 1 - particle.remainingLife / particle.startLife;
    const Color over = colorOverLife.Evaluate(share);
    tint.color = particle.color * over * common;
    const float size =
        particle.size * std::abs(scale.x) * (sizeOverLife.Keys().empty() ? 1 : sizeOverLife.Evaluate(share));
    if (size <= 0 || tint.color.a <= 0) continue;
    const Vector3 place =
        (isLocal ? GetObject().TransformPoint(particle.position) : particle.position) - view.forward * nearer;
    Vector3 x = right, y = up;
    float length = size;
    const Vector3 flight = isLocal ? GetObject().TransformDirection(particle.velocity) : particle.velocity;
    const Vector3 seen = right * Dot(flight, right) + up * Dot(flight, up);
    if (stretch > 0 && seen.LengthSquared() > 1e-6f) {
      y = seen.Normalized();
      x = Cross(y, view.forward).Normalized();
      length += seen.Length() * stretch;
    } else if (particle.rotation != 0) {
      const float angle = particle.rotation * DegreesToRadians, c = std::cos(angle), s = std::sin(angle);
      x = right * c + up * s;
      y = up * c - right * s;
    }
    const Vector3 z = view.forward;
    painter.Transform({{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, place.x, place.y, place.z, 1}});
    const Rect at(-size / 2, -length / 2, size, length);
    if (sprite)
      painter.DrawPicture(sprite->GetDrawing(), at, tint);
    else
      painter.DrawDisc(at, tint);
  }
}

}  // namespace engine
