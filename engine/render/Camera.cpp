#include "engine/render/Camera.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"
#include "engine/render/RenderSystem.h"

namespace engine {

DESCRIBE(Camera) {
  FIELDS(isMain, isOrthographic, orthographicSize, fieldOfView, near, far, depth, layers, background, clearsPicture,
         seesShadows, viewport, pictureScale, screenOrder);
  OPERATIONS(SetOrthographicSize);
}
DESCRIBE(Letterbox) { FIELDS(ratio, widest, cameras); }

Ref<Camera> Camera::Main() {
  for (Camera* camera : RenderSystem::Current().Cameras())
    if (camera->isMain && camera->IsAlive()) return camera;
  return {};
}

void Camera::OnEnabled() { RenderSystem::Current().Add(*this); }
void Camera::OnDisabled() { RenderSystem::Current().Remove(*this); }

Rect Camera::PixelRect() const {
  const Vector2 screen = RenderSystem::Current().ScreenSize();
  return {viewport.x * screen.x, viewport.y * screen.y, viewport.width * screen.x, viewport.height * screen.y};
}

float Camera::Aspect() const {
  const Rect pixels = PixelRect();
  return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

View Camera::GetView() const {
  const SceneObject& object = GetObject();
  const Quaternion rotation = object.Rotation();
  View view;
  view.position = object.Position();
  view.right = rotation * Vector3::Right();
  view.up = rotation * Vector3::Up();
  view.forward = rotation * Vector3::Forward();
  view.isOrthographic = isOrthographic;
  view.pixels = PixelRect();
  if (clearsPicture) view.background = background;

  const float aspect = Aspect(), depthOfView = far - near;
  Matrix4 lens;
  if (isOrthographic) {
    const float half = std::max(1e-4f, orthographicSize);
    lens.At(0, 0) = pictureScale / (half * aspect);
    lens.At(1, 1) = pictureScale / half;
    lens.At(2, 2) = 2 / depthOfView;
    lens.At(2, 3) = -(far + near) / depthOfView;
  } else {
    const float slope = std::tan(fieldOfView * DegreesToRadians / 2);
    lens.At(0, 0) = pictureScale / (slope * aspect);
    lens.At(1, 1) = pictureScale / slope;
    lens.At(2, 2) = (far + near) / depthOfView;
    lens.At(2, 3) = -2 * far * near / depthOfView;
    lens.At(3, 2) = 1;
    lens.At(3, 3) = 0;
  }
  view.worldToClip = lens * Matrix4::TRS(view.position, rotation, Vector3::One()).Inverse();
  return view;
}

Vector3 Camera::WorldToViewportPoint(const Vector3& world) const {
  const View view = GetView();
  const Vector4 clip = view.worldToClip * Vector4(world, 1);
  const float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
  return {(clip.x / w + 1) / 2, (clip.y / w + 1) / 2, Dot(world - view.position, view.forward)};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& point) const {
  const View view = GetView();
  const float half = isOrthographic ? orthographicSize : std::tan(fieldOfView * DegreesToRadians / 2) * point.z;
  const float scale = half / pictureScale;
  return view.position + view.right * ((point.x * 2 - 1) * scale * Aspect()) + view.up * ((point.y * 2 - 1) * scale) +
         view.forward * point.z;
}

Vector3 Camera::ScreenToViewportPoint(const Vector3& screen) const {
  const Rect pixels = PixelRect();
  return {(screen.x - pixels.x) / std::max(1.0f, pixels.width), (screen.y - pixels.y) / std::max(1.0f, pixels.height),
          screen.z};
}

Vector3 Camera::WorldToScreenPoint(const Vector3& world) const {
  const Vector3 point = WorldToViewportPoint(world);
  const Rect pixels = PixelRect();
  return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::ScreenToWorldPoint(const Vector3& screen) const {
  return ViewportToWorldPoint(ScreenToViewportPoint(screen));
}

Ray Camera::ViewportPointToRay(const Vector3& point) const {
  const Vector3 start = ViewportToWorldPoint({point.x, point.y, near});
  return {start, isOrthographic ? GetObject().Forward() : (start - Position()).Normalized()};
}

Ray Camera::ScreenPointToRay(const Vector3& screen) const { return ViewportPointToRay(ScreenToViewportPoint(screen)); }

void Letterbox::Register(const Ref<Camera>& camera, const Vector2& anchor) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.camera == camera; });
  _entries.push_back({camera, anchor});
  Recalculate();
}

void Letterbox::Recalculate() {
  for (const Ref<Camera>& camera : cameras) _entries.push_back({camera, {0.5f, 0.5f}});
  cameras.Clear();
  std::erase_if(_entries, [](const Entry& entry) { return !entry.camera; });
  _fittedSize = RenderSystem::Current().ScreenSize();
  const float shape = _fittedSize.x / std::max(1.0f, _fittedSize.y);
  const float share = shape / std::clamp(shape, ratio, std::max(ratio, widest));
  const Vector2 part = share > 1 ? Vector2(1 / share, 1) : Vector2(1, share);
  for (const Entry& entry : _entries)
    entry.camera->viewport = {(1 - part.x) * entry.anchor.x, (1 - part.y) * entry.anchor.y, part.x, part.y};
}

void Letterbox::OnLateUpdate() {
  if (_fittedSize != Vector2(RenderSystem::Current().ScreenSize()) || !cameras.IsEmpty()) Recalculate();
}

}  // namespace engine
