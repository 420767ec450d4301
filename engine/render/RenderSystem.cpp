#include "engine/render/RenderSystem.h"

#include <ranges>

#include "engine/object/Scratch.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshFronts.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Painter.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/ScreenEffects.h"
#include "engine/render/VirtualCamera.h"
#include "engine/render/Window.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"

namespace engine {

ENGINE_SYSTEM_NODE(RenderSystem, 100)

/// A part of a mesh that is drawn by itself.
struct RenderSystem::Body {
  const Mesh* mesh;
  int part;
  const Matrix4* place;
  Surface surface;
  bool castsShadow;
};

/// A body that keeps the sunlight out.
struct RenderSystem::Caster {
  Ref<Mesh> mesh;
  uint64_t version;
  Matrix4 place;

  /// Whether its shadow there can stand for this one: nobody sees it lag by a few pixels, or misses a machine's squash.
  bool IsLike(const Caster& other) const {
    constexpr float mostShift = 0.25f, mostStretch = 0.8f;
    if (mesh != other.mesh || version != other.version) return false;
    if (std::ranges::equal(place.m, other.place.m)) return true;
    const Bounds bounds = mesh->GetBounds();
    if (Distance(place.TransformPoint(bounds.center), other.place.TransformPoint(bounds.center)) > mostShift)
      return false;
    float stretch = 0;
    for (const Vector3& half :
         {Vector3(bounds.extents.x, 0, 0), Vector3(0, bounds.extents.y, 0), Vector3(0, 0, bounds.extents.z)})
      stretch += Distance(place.TransformVector(half), other.place.TransformVector(half));
    return stretch < mostStretch;
  }
};

struct RenderSystem::ShadowMap {
  const Camera* camera = nullptr;
  Vector3 middle, sunlight;
  float reach = 0;
  std::vector<Caster> casters;
  int frame = 0;  // in which it was drawn
};

/// A body that round shadows fall on.
struct RenderSystem::Receiver {
  const MeshRenderer* body;
  Vector3 least, most;
};

namespace {

/// Null for another kind. Much quicker than a dynamic_cast that fails.
template <class Kind>
Kind* As(Renderer& renderer) {
  return renderer.GetClass().IsA(Kind::StaticClass()) ? static_cast<Kind*>(&renderer) : nullptr;
}

/// Whether a thing, or the shadow that it may cast, can be in the picture. What doesn't know its size always can.
bool Sees(const View& view, const Bounds& bounds) {
  constexpr float shadowReach = 4;
  return bounds.extents == Vector3() || view.MaySee(bounds.center, bounds.extents.Length() + shadowReach);
}

/// The height of the body's highest triangle straight below the point; `lowest` if there is none above that.
float HeightBelow(const MeshRenderer& body, const Vector3& point, float lowest) {
  const MeshData& mesh = body.GetMesh()->Data();
  const SceneObject& object = body.GetObject();
  const Vector3 from = object.InverseTransformPoint(point);
  const Vector3 down = object.InverseTransformPoint(point - Vector3::Up()) - from;
  for (const std::vector<int>& corners : mesh.parts)
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      const Vector3& a = mesh.vertices.at(size_t(corners[i]));
      const Vector3 ab = mesh.vertices.at(size_t(corners[i + 1])) - a,
                    ac = mesh.vertices.at(size_t(corners[i + 2])) - a;
      const Vector3 p = Cross(down, ac), q = Cross(from - a, ab);
      const float area = Dot(ab, p);
      if (area == 0) continue;
      const float u = Dot(from - a, p) / area, v = Dot(down, q) / area, drop = Dot(ac, q) / area;
      if (u >= 0 && v >= 0 && u + v <= 1 && drop >= 0) lowest = std::max(lowest, point.y - drop);
    }
  return lowest;
}

}  // namespace

RenderSystem::RenderSystem() = default;
RenderSystem::~RenderSystem() = default;
RenderSystem& RenderSystem::Current() { return Game::Current().Get<RenderSystem>(); }

void RenderSystem::SetWindow(Window* window) {
  _painter.reset();
  _shadowMap = std::make_unique<ShadowMap>();
  _fronts = std::make_unique<MeshFronts>();
  _window = window;
  if (window) _painter = std::make_unique<Painter>(*window);
}

Vector2Int RenderSystem::ScreenSize() const { return _window ? _window->Size() : _sizeWithoutWindow; }
float RenderSystem::DotsPerInch() const { return _window ? _window->DotsPerInch() : 96; }
bool RenderSystem::IsFullScreen() const { return _window ? _window->IsFullScreen() : _isFullScreenWithoutWindow; }

void RenderSystem::SetResolution(int width, int height, bool isFullScreen) {
  if (_window) return _window->Resize(width, height, isFullScreen);
  _sizeWithoutWindow = {std::max(1, width), std::max(1, height)};
  _isFullScreenWithoutWindow = isFullScreen;
}

void RenderSystem::Add(Renderer& renderer) {
  _renderers.push_back(&renderer);
  if (auto* particles = As<ParticleSystem>(renderer)) _particles.push_back(particles);
  if (auto* trail = As<TrailRenderer>(renderer)) _trails.push_back(trail);
}

void RenderSystem::Remove(Renderer& renderer) {
  std::erase(_renderers, &renderer);
  if (auto* particles = As<ParticleSystem>(renderer)) std::erase(_particles, particles);
  if (auto* trail = As<TrailRenderer>(renderer)) std::erase(_trails, trail);
}

void RenderSystem::Animate() {
  Scratch<Ref<ParticleSystem>> stopped;
  for (ParticleSystem* particles : _particles)
    if (particles->IsAlive() && particles->Advance(particles->usesUnscaledTime ? Time::UnscaledDelta() : Time::Delta()))
      stopped.emplace_back(particles);
  for (TrailRenderer* trail : _trails)
    if (trail->IsAlive()) trail->Advance();
  for (const Ref<ParticleSystem>& particles : stopped)
    if (particles && !particles->IsPlaying()) particles->SendStopped();
}

void RenderSystem::Layout() {
  const float seconds = Time::Delta();
  for (TargetGroup* group : Scratch<TargetGroup*>(_groups))
    if (group->IsAlive()) group->Advance();
  for (VirtualCamera* camera : Scratch<VirtualCamera*>(_virtualCameras))
    if (camera->IsAlive())
      if (const Ref<CameraFollow> body = camera->Find<CameraFollow>(); body && body->IsEnabled())
        body->Advance(*camera, seconds);
  for (CameraBrain* brain : Scratch<CameraBrain*>(_brains))
    if (brain->IsAlive()) brain->Advance(seconds);
}

void RenderSystem::Draw() {
  if (!_painter) return;
  if (!_drawsEachFrame || _window->IsMinimized()) return _painter->SkipFrame();
  _painter->SetHurried(true);
  _fronts->BeginFrame(true);
  Paint();
  _window->Present();
}

Picture RenderSystem::TakePicture() {
  if (!_painter) return {};
  _painter->SetHurried(false);
  _fronts->BeginFrame(false);
  Paint();
  return _window->Capture();
}

size_t RenderSystem::TextureBytes() const { return _painter ? _painter->TextureBytes() : 0; }

/// Bands at the top that later cameras paint over need not be drawn; the highest come last.
static Rect WithoutCovered(Rect area, std::span<Camera* const> later) {
  for (const Camera* camera : later | std::views::reverse) {
    const Rect cover = camera->PixelRect();
    if (camera->clearsPicture && cover.x <= area.x && cover.Max().x >= area.Max().x &&
        cover.Max().y > area.Max().y - 0.5f)
      area.height = Clamp(cover.y - area.y, 0.0f, area.height);
  }
  return area;
}

void RenderSystem::Paint() {
  Painter& painter = *_painter;
  if (const std::string scene = SceneManager::ActiveName(); std::exchange(_paintedScene, scene) != scene) {
    painter.Forget();
    _fronts->Forget();
  }
  painter.Begin();
  Scratch<Camera*> cameras;
  for (Camera* camera : _cameras)
    if (camera->IsAlive() && !camera->target) cameras.push_back(camera);
  std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
    return std::tie(a->screenOrder, a->depth) < std::tie(b->screenOrder, b->depth);
  });
  int nextOrder = std::numeric_limits<int>::min();
  for (size_t i = 0; i < cameras.size(); ++i) {
    const Camera* camera = cameras[i];
    if (camera->screenOrder) {
      PaintLayers(nullptr, nextOrder, *camera->screenOrder);
      nextOrder = *camera->screenOrder;
    }
    const Ref<PostProcessing> effects = camera->GetObject().Find<PostProcessing>();
    if (effects && effects->IsEnabled() && effects->GetProfile()) _mood = effects->GetProfile()->tint;
    PaintWorld(*camera, WithoutCovered(camera->PixelRect(), std::span(cameras).subspan(i + 1)));
    _mood = Color::Clear();
    for (const Ref<ScreenEffect>& effect : camera->GetObject().FindAll<ScreenEffect>())
      if (effect->IsEnabled())
        ComponentHooks::Guard(*effect, "Paint", [&] { effect->Paint(painter, camera->PixelRect()); });
    painter.Clip(std::nullopt);
    PaintLayers(camera);
  }
  PaintLayers(nullptr, nextOrder);
  painter.End();
  _drawCount = painter.GetCounts().draws;
  _triangleCount = painter.GetCounts().triangles;
}

/// The first light without a place is the sun, which casts shadows. Of the others the nearest count most.
Lighting RenderSystem::LightingFor(const View& view) const {
  Lighting lighting;
  const Color ambient = Light::GetAmbient();
  lighting.sky = ambient * 1.12f;
  lighting.ground = ambient * 0.72f;
  for (const Light* light : _lights) {
    if (!light->IsAlive()) continue;
    const Color color = light->GetColor() * light->intensity;
    if (light->kind == LightKind::Point) {
      lighting.points.push_back({light->Position(), light->range, color});
    } else if (!lighting.hasShadows) {
      lighting.hasShadows = true;
      lighting.sun = color;
      lighting.sunDirection = light->GetObject().Forward();
    }
  }
  std::stable_sort(lighting.points.begin(), lighting.points.end(), [&](const PointLight& a, const PointLight& b) {
    return Distance(a.position, view.position) < Distance(b.position, view.position);
  });
  return lighting;
}

void RenderSystem::PaintWorld(const Camera& camera, const Rect& shown) {
  Painter& painter = *_painter;
  const View view = camera.GetView();
  Lighting lighting = LightingFor(view);
  struct Flat {
    Renderer* renderer;
    int layer, order;
    float distance;
  };
  Scratch<Flat> flats;
  Scratch<Receiver> receivers;
  bool hasBodies = false;
  Scratch<Body> bodies;
  Scratch<Caster> casters;
  for (Renderer* renderer : _renderers) {
    if (!renderer->IsAlive() || !camera.layers.Contains(renderer->GetObject().Layer())) continue;
    const Bounds bounds = renderer->GetBounds();
    if (!Sees(view, bounds)) continue;
    auto* body = As<MeshRenderer>(*renderer);
    if (!body || !body->IsSolid()) {
      flats.push_back({renderer, renderer->SortingLayerPlace(), renderer->sortingOrder,
                       Dot(renderer->SortingPoint() - view.position, view.forward)});
      continue;
    }
    const Ref<Mesh> mesh = body->GetMesh();
    if (!mesh || bounds.extents == Vector3()) continue;  // shrunk to nothing
    hasBodies = true;
    if (body->receivesDiscs) receivers.push_back({body, bounds.Min(), bounds.Max()});
    const Matrix4& place = body->GetObject().LocalToWorld();
    if (body->IsShadowCasting()) casters.push_back({mesh, mesh->Version(), place});
    for (int i = 0; i < body->CoatCount(); ++i) {
      auto [part, surface] = body->Coat(i);
      surface.emission = surface.emission * (1 - _mood.a) + _mood * _mood.a;
      surface.color = (surface.color * (1 - _mood.a)).WithAlpha(surface.color.a);
      bodies.push_back({mesh.Get(), part, &place, surface, body->IsShadowCasting()});
    }
  }

  lighting.hasShadows = lighting.hasShadows && hasBodies && camera.seesShadows;
  if (lighting.hasShadows) PaintShadows(camera, view, lighting.sunDirection, casters, bodies);
  painter.Clip(shown);  // also for the effects that come after the world
  painter.Look(view);
  painter.Light(lighting);
  PaintBodies(view, bodies);

  std::stable_sort(flats.begin(), flats.end(), [](const Flat& a, const Flat& b) {
    if (a.layer != b.layer) return a.layer < b.layer;
    if (a.order != b.order) return a.order < b.order;
    return a.distance > b.distance;
  });
  painter.TestDepth(true);
  PaintBlobs(camera, receivers);
  for (const Flat& flat : flats)
    ComponentHooks::Guard(*flat.renderer, "Paint", [&] { flat.renderer->Paint(painter, view); });
  painter.TestDepth(false);
}

/// Small ones are gathered into one call.
void RenderSystem::PaintBodies(const View& view, const std::vector<Body>& bodies) {
  Scratch<std::pair<const Body*, MeshFronts::Front>> singles;
  for (const Body& body : bodies) {
    const bool hidesItsBack = view.isOrthographic && !body.surface.isSeeThrough && body.surface.color.a >= 1;
    const MeshFronts::Front front =
        hidesItsBack ? _fronts->Find(*body.mesh, body.place->Inverse().TransformVector(view.forward * -1))
                     : MeshFronts::Whole(*body.mesh);
    if (!_painter->Gather(*front.data, body.part, *body.place, body.surface)) singles.emplace_back(&body, front);
  }
  _painter->DrawGathered();
  for (const auto& [body, front] : singles)
    _painter->DrawMesh(*front.data, front.id, front.version, body->part, *body->place, body->surface);
}

/// Each lies flat on the highest body under its projector's middle.
void RenderSystem::PaintBlobs(const Camera& camera, const std::vector<Receiver>& receivers) {
  constexpr float lift = 0.02f;
  for (Projector* projector : _projectors) {
    if (!projector->IsAlive() || !camera.layers.Contains(projector->GetObject().Layer())) continue;
    const Vector3 at = projector->Position();
    const float lowest = at.y - projector->length, radius = projector->Radius();
    const auto isBelow = [&](const Receiver& one) {
      return one.least.x <= at.x && at.x <= one.most.x && one.least.z <= at.z && at.z <= one.most.z &&
             one.least.y <= at.y;
    };
    float height = lowest;
    for (const Receiver& receiver : receivers)
      if (receiver.most.y <= at.y && isBelow(receiver)) height = std::max(height, receiver.most.y);
    if (height == lowest)  // hills and hulls rise above what stands on them
      for (const Receiver& receiver : receivers)
        if (receiver.most.y > at.y && isBelow(receiver)) height = HeightBelow(*receiver.body, at, height);
    if (height == lowest || radius <= 0) continue;

    const Ref<Material> material = projector->SharedMaterial();
    const Color color = material && material->FindColor("_Color") ? material->GetMainColor() : Color(0, 0, 0, 0.35f);
    _painter->Transform({{1, 0, 0, 0, 0, 0, 1, 0, 0, -1, 0, 0, at.x, height + lift, at.z, 1}});
    _painter->DrawBlob({-radius, -radius, 2 * radius, 2 * radius}, color);
  }
}

/// Most of what casts shadows stands still, so the map is kept for as long as it looks right.
void RenderSystem::PaintShadows(const Camera& camera, const View& view, const Vector3& sunlight,
                                const std::vector<Caster>& casters, const std::vector<Body>& bodies) {
  // The part of the floor that the camera sees, in steps of the map's dots, so that edges stand still while it moves.
  const float steepness = std::max(0.35f, std::abs(view.forward.y));
  const float reach =
      camera.isOrthographic ? camera.orthographicSize * std::max(camera.Aspect(), 1 / steepness) * 1.15f : 20;
  const float toFloor = view.forward.y < -0.1f ? Clamp(view.position.y / -view.forward.y, 0.0f, 200.0f) : 10;
  const Quaternion turn = Quaternion::LookRotation(sunlight);
  Vector3 middle = turn.Inverse() * (view.position + view.forward * toFloor);
  const float dot = 2 * reach / Painter::ShadowSize;
  middle = {std::round(middle.x / dot) * dot, std::round(middle.y / dot) * dot, middle.z};
  ShadowMap& kept = *_shadowMap;
  const float spare = reach * 0.05f;                         // a camera that shakes still sees what the map holds
  const bool isFresh = Time::FrameCount() - kept.frame < 3;  // a shadow may lag behind by two frames
  const auto isGood = [&](const Caster& a, const Caster& b) { return a.IsLike(b) || (isFresh && a.mesh == b.mesh); };
  if (kept.camera == &camera && kept.reach == reach && kept.sunlight == sunlight &&
      Distance(kept.middle, middle) < spare && std::ranges::equal(kept.casters, casters, isGood))
    return;
  kept.frame = Time::FrameCount();
  kept.camera = &camera;
  kept.reach = reach;
  kept.sunlight = sunlight;
  kept.middle = middle;
  kept.casters.assign(casters.begin(), casters.end());

  constexpr float depth = 60;
  Matrix4 lens;
  lens.At(0, 0) = lens.At(1, 1) = 1 / reach;
  lens.At(2, 2) = 1 / depth;
  View sun;
  sun.worldToClip = lens * Matrix4::TRS(turn * middle, turn, Vector3::One()).Inverse();
  Scratch<const Body*> singles;
  for (const Body& body : bodies)
    if (body.castsShadow && !_painter->Gather(body.mesh->Data(), body.part, *body.place, body.surface))
      singles.push_back(&body);
  _painter->BeginShadows(sun);
  _painter->DrawGathered();
  for (const Body* body : singles)
    _painter->DrawShadow(body->mesh->ShadowData(), body->mesh->ShadowId(), body->mesh->Version(), body->part,
                         *body->place);
  _painter->EndShadows();
}

void RenderSystem::PaintLayers(const Camera* camera, int firstOrder, int endOrder) {
  Scratch<IScreenLayer*> layers;
  for (IScreenLayer* layer : _layers) {
    const auto* owner = dynamic_cast<const Tracked*>(layer);  // a destroyed one leaves at the frame's end
    if ((!owner || owner->IsAlive()) && layer->LayerCamera() == camera && layer->LayerOrder() >= firstOrder &&
        layer->LayerOrder() < endOrder)
      layers.push_back(layer);
  }
  if (layers.empty()) return;
  std::stable_sort(layers.begin(), layers.end(),
                   [](const IScreenLayer* a, const IScreenLayer* b) { return a->LayerOrder() < b->LayerOrder(); });
  View view = View::Screen(_painter->ScreenSize());
  _painter->Look(view);
  for (IScreenLayer* layer : layers) {
    _painter->Transform({});
    _painter->Fade(1);
    layer->PaintLayer(*_painter);
    _painter->Clip(std::nullopt);
  }
  _painter->Fade(1);
}

}  // namespace engine
