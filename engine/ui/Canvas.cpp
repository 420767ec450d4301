#include "engine/ui/Canvas.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(Canvas) {
  FIELDS(place, camera, order, sortingLayer, planeDistance);
  OPERATIONS(SetCamera, SetOrder);
  description.Names("sorting layer", "sortingLayer", sortingLayer);
  REQUIRES(Rectangle, CanvasScaler, RayCaster);
}
DESCRIBE(CanvasScaler) {
  FIELDS(referenceSize, match);
  OPERATIONS(SetReferenceSize, SetMatch);
}
DESCRIBE(CanvasGroup) {
  FIELDS(alpha, interactable, blocksPointer, ignoresParentGroups);
  OPERATIONS(SetAlpha, SetInteractable, SetBlocksPointer);
}
DESCRIBE(RayCaster) {}
DESCRIBE(Mask) { REQUIRES(Rectangle); }

/// Draws a canvas among the things of the world.
class CanvasInWorld : public Renderer {
  ENGINE_CLASS(CanvasInWorld, Renderer)

 public:
  void Paint(Painter& painter, const View&) override {
    if (const Ref<Canvas> canvas = Find<Canvas>(); canvas && canvas->IsActiveAndEnabled())
      canvas->PaintInWorld(painter);
  }
};
DESCRIBE(CanvasInWorld) {}

void CanvasScaler::SetReferenceSize(const Vector2& value) { referenceSize = value; }
void CanvasScaler::SetMatch(float value) { match = value; }
float CanvasScaler::FactorFor(const Vector2& screenSize) const {
  if (referenceSize.x <= 0 || referenceSize.y <= 0) return 1;
  const float across = std::log2(std::max(1.0f, screenSize.x) / referenceSize.x);
  const float up = std::log2(std::max(1.0f, screenSize.y) / referenceSize.y);
  return std::exp2(match < 0 ? std::min(across, up) : Lerp(across, up, match));
}

bool Canvas::IsRoot() const {
  const SceneObject* parent = GetObject().Parent().Get();
  return !parent || !parent->FindAbove<Canvas>(true);
}
Ref<Canvas> Canvas::Root() const {
  Ref<Canvas> root = const_cast<Canvas*>(this);
  for (const SceneObject* at = GetObject().Parent().Get(); at; at = at->Parent().Get())
    if (const Ref<Canvas> above = at->Find<Canvas>()) root = above;
  return root;
}

/// A canvas inside another one is painted along with it, unless it has an order of its own.
bool Canvas::IsLayer() const { return IsRoot() || order != 0; }

static bool IsInsideADisabledCanvas(const SceneObject& object) {
  for (const SceneObject* owner = &object; owner; owner = owner->Parent().Get())
    if (const Ref<Canvas> canvas = owner->Find<Canvas>(); canvas && !canvas->IsEnabled()) return true;
  return false;
}

void Canvas::OnWake() {
  if (IsRoot()) Fit();
}
void Canvas::OnEnabled() {
  UiSystem::Current().Add(*this);
  RenderSystem::Current().Add(*this);
  const Ref<Canvas> root = Root();
  if (root->place != CanvasPlace::World || !IsLayer()) return;
  Ref<CanvasInWorld> renderer = Find<CanvasInWorld>();
  if (!renderer) renderer = GetObject().Add<CanvasInWorld>();
  renderer->sortingLayer = root->sortingLayer;
  renderer->sortingOrder = LayerOrder();
}
void Canvas::OnDisabled() {
  UiSystem::Current().Remove(*this);
  RenderSystem::Current().Remove(*this);
}

/// Makes a canvas on the screen cover it.
void Canvas::Fit() {
  if (place == CanvasPlace::World) return;
  const Camera* seen = LayerCamera();
  const Rect pixels = seen ? seen->PixelRect() : Rect({}, RenderSystem::Current().ScreenSize());
  const Ref<CanvasScaler> scaler = Find<CanvasScaler>();
  _scaleFactor = scaler && scaler->IsEnabled() ? scaler->FactorFor(pixels.Size()) : 1;
  Rectangle& rectangle = *Rectangle::Of(GetObject());
  const Vector2 size = pixels.Size() / _scaleFactor;
  SceneObject& object = GetObject();
  if (seen) {
    const Vector3 low = seen->ScreenToWorldPoint({pixels.x, pixels.y, planeDistance});
    const Vector3 high = seen->ScreenToWorldPoint({pixels.x, pixels.y + pixels.height, planeDistance});
    object.SetPose(seen->ScreenToWorldPoint(Vector3(pixels.Center(), planeDistance)), seen->GetObject().Rotation());
    object.SetLocalScale(Vector3::One() * (Distance(low, high) / std::max(1.0f, size.y)));
  } else if (const Vector2 center = pixels.Center();
             object.Position() != Vector3(center) || object.LocalScale().x != _scaleFactor) {
    object.SetPose(center, {});
    object.SetLocalScale(Vector3::One() * _scaleFactor);
  }
  if (rectangle.Size() == size && rectangle.Pivot() == Vector2(0.5f, 0.5f)) return;
  rectangle.anchors = {};
  rectangle.pivot = Vector2(0.5f, 0.5f);
  rectangle.size = size;
  rectangle.PlaceBelow();
}

Matrix4 Canvas::ToScreen(const SceneObject& object) const {
  Matrix4 matrix = object.LocalToWorld();
  const Ref<Canvas> root = Root();
  if (const Camera* seen = root->LayerCamera()) {
    const float factor = root->_scaleFactor;
    matrix = Matrix4::TRS(seen->PixelRect().Center(), {}, {factor, factor, factor}) * root->GetObject().WorldToLocal() *
             matrix;
  }
  // Screens are flat: what turns out of the plane is foreshortened and never cut off.
  for (int column = 0; column < 4; ++column) matrix.At(2, column) = 0;
  return matrix;
}

Vector2 Canvas::LocalToScreen(const SceneObject& object, const Vector2& local) const {
  Vector3 point;
  if (Root()->place == CanvasPlace::World) {
    point = object.TransformPoint(local);
    if (const Ref<Camera> seen = camera ? camera : Camera::Main()) point = seen->WorldToScreenPoint(point);
  } else {
    point = ToScreen(object).TransformPoint(local);
  }
  return {point.x, point.y};
}

Vector2 Canvas::ScreenToLocal(const SceneObject& object, const Vector2& point) const {
  const Ref<Canvas> root = Root();
  if (root->place == CanvasPlace::World) {
    const Ref<Camera> seen = camera ? camera : Camera::Main();
    if (!seen) return {};
    const Ray ray = seen->ScreenPointToRay(point);
    const Matrix4 toLocal = object.WorldToLocal();
    const Vector3 from = toLocal.TransformPoint(ray.origin), way = toLocal.TransformVector(ray.direction);
    const Vector3 hit = way.z == 0 ? from : from - way * (from.z / way.z);
    return {hit.x, hit.y};
  }
  const Matrix4 matrix = ToScreen(object);
  const float a = matrix.At(0, 0), b = matrix.At(0, 1), c = matrix.At(1, 0), d = matrix.At(1, 1);
  const float determinant = a * d - b * c;
  if (determinant == 0) return {std::numeric_limits<float>::infinity(), std::numeric_limits<float>::infinity()};
  const float x = point.x - matrix.At(0, 3), y = point.y - matrix.At(1, 3);
  return {(d * x - b * y) / determinant, (a * y - c * x) / determinant};
}

/// The upright box of pixels around a rectangle.
Rect Canvas::PixelsOf(const SceneObject& object) const {
  const Rectangle* rectangle = Rectangle::Of(object);
  if (!rectangle) return {};
  const Rect rect = rectangle->LocalRect();
  Vector2 low = LocalToScreen(object, rect.Min()), high = low;
  for (const Vector2& corner :
       {rect.Max(), Vector2(rect.x, rect.y + rect.height), Vector2(rect.x + rect.width, rect.y)}) {
    const Vector2 point = LocalToScreen(object, corner);
    low = Min(low, point);
    high = Max(high, point);
  }
  return Rect::MinMax(low, high);
}

/// Calls `visit(graphic, walk)` for all that shows, from back to front.
template <class Visitor>
void Canvas::Visit(const SceneObject& object, Walk walk, Visitor&& visit) const {
  if (!object.IsActiveInHierarchy()) return;
  for (Component* component : object.Components()) {
    const Class& kind = component->GetClass();
    if (!component->IsEnabled()) {
      if (component != this && kind.IsA(Canvas::StaticClass())) return;
      if (&kind == &RayCaster::StaticClass()) walk.takesPointer = false;
    } else if (kind.IsA(CanvasGroup::StaticClass())) {
      const auto& group = static_cast<const CanvasGroup&>(*component);
      walk.alpha = group.ignoresParentGroups ? group.alpha : walk.alpha * group.alpha;
      walk.takesPointer = group.blocksPointer && (group.ignoresParentGroups || walk.takesPointer);
    } else if (component != this && kind.IsA(Canvas::StaticClass())) {
      if (static_cast<const Canvas&>(*component).IsLayer()) return;
    } else if (&kind == &Mask::StaticClass() && Root()->place != CanvasPlace::World) {
      const Rect own = PixelsOf(object);
      walk.clip = walk.clip ? Rect::MinMax(Max(own.Min(), walk.clip->Min()),
                                           Max(Max(own.Min(), walk.clip->Min()), Min(own.Max(), walk.clip->Max())))
                            : own;
    }
  }
  for (size_t i = 0; i < object.Components().size(); ++i)
    if (Component& component = *object.Components()[i];
        component.IsEnabled() && component.GetClass().IsA(Graphic::StaticClass()))
      visit(static_cast<Graphic&>(component), walk);
  for (size_t i = 0; i < object.ChildObjects().size(); ++i) Visit(*object.ChildObjects()[i], walk, visit);
}

Camera* Canvas::LayerCamera() const {
  const Ref<Canvas> root = Root();
  Camera* seen = root->camera.Get();
  return seen && root->place == CanvasPlace::Screen && seen->IsActiveAndEnabled() ? seen : nullptr;
}
int Canvas::LayerOrder() const {
  const SceneObject* parent = GetObject().Parent().Get();
  const Ref<Canvas> above = parent ? parent->FindAbove<Canvas>(true) : Ref<Canvas>();
  return order + (above ? above->LayerOrder() : 0);
}

void Canvas::PaintLayer(Painter& painter) {
  if (!IsAlive() || !IsLayer() || Root()->place == CanvasPlace::World || IsInsideADisabledCanvas(GetObject())) return;
  const SceneObject* parent = GetObject().Parent().Get();
  Visit(GetObject(), {.alpha = parent ? CanvasGroup::AlphaOf(*parent) : 1}, [&](Graphic& graphic, const Walk& walk) {
    if (walk.alpha <= 0 || (walk.clip && !walk.clip->Overlaps(PixelsOf(graphic.GetObject())))) return;
    painter.Clip(walk.clip);
    painter.Transform(ToScreen(graphic.GetObject()));
    painter.Fade(walk.alpha);
    ComponentHooks::Guard(graphic, "Paint", [&] { graphic.Paint(painter); });
  });
}

void Canvas::PaintInWorld(Painter& painter) const {
  if (IsInsideADisabledCanvas(GetObject())) return;
  const SceneObject* parent = GetObject().Parent().Get();
  Visit(GetObject(), {.alpha = parent ? CanvasGroup::AlphaOf(*parent) : 1}, [&](Graphic& graphic, const Walk& walk) {
    painter.Transform(graphic.GetObject().LocalToWorld());
    painter.Fade(walk.alpha);
    ComponentHooks::Guard(graphic, "Paint", [&] { graphic.Paint(painter); });
  });
  painter.Fade(1);
}

Graphic* Canvas::FindAt(const Vector2& point) const {
  const Ref<RayCaster> caster = Find<RayCaster>();
  if (!IsLayer() || !caster || !caster->IsEnabled() || IsInsideADisabledCanvas(GetObject())) return nullptr;
  Graphic* found = nullptr;
  const SceneObject* parent = GetObject().Parent().Get();
  Visit(GetObject(), {.takesPointer = !parent || CanvasGroup::AllowsPointer(*parent)},
        [&](Graphic& graphic, const Walk& walk) {
          if (graphic.receivesPointer && walk.takesPointer && (!walk.clip || walk.clip->Contains(point)) &&
              graphic.GetRectangle().LocalRect().Contains(ScreenToLocal(graphic.GetObject(), point)))
            found = &graphic;
        });
  return found;
}

void CanvasGroup::SetInteractable(bool value) { interactable = value; }

/// Visits the enabled groups from an object upwards until one stands alone.
template <class Visitor>
static void VisitGroups(const SceneObject& object, Visitor&& visit) {
  for (const SceneObject* at = &object; at; at = at->Parent().Get())
    for (Component* component : at->Components())
      if (&component->GetClass() == &CanvasGroup::StaticClass() && component->IsEnabled()) {
        const auto& group = static_cast<const CanvasGroup&>(*component);
        visit(group);
        if (group.ignoresParentGroups) return;
      }
}
float CanvasGroup::AlphaOf(const SceneObject& object) {
  float alpha = 1;
  VisitGroups(object, [&](const CanvasGroup& group) { alpha *= group.alpha; });
  return alpha;
}
bool CanvasGroup::AllowsInput(const SceneObject& object) {
  bool allows = true;
  VisitGroups(object, [&](const CanvasGroup& group) { allows = allows && group.interactable; });
  return allows;
}
bool CanvasGroup::AllowsPointer(const SceneObject& object) {
  bool allows = true;
  VisitGroups(object, [&](const CanvasGroup& group) { allows = allows && group.blocksPointer; });
  return allows;
}

}  // namespace engine
