#include "engine/render/Renderer.h"

#include "engine/asset/Assets.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/render/MaterialCopies.h"
#include "engine/render/Painter.h"
#include "engine/render/RenderSystem.h"
#include "engine/scene/Time.h"

namespace engine {

DESCRIBE(Renderer) {
  FIELDS(sortingLayer, sortingOrder, materials);
  description.Names("sorting layer", "sortingLayer", sortingLayer);
}

static const NameKind sortingLayers("sorting layer", [](std::string_view name) {
  return std::ranges::count(AssetStore::Current().Index().SortingLayers(), name) > 0;
});

void Renderer::OnEnabled() { RenderSystem::Current().Add(*this); }
void Renderer::OnDisabled() { RenderSystem::Current().Remove(*this); }

void Renderer::SetSharedMaterial(const Ref<Material>& material) {
  if (materials.IsEmpty()) materials.Add(material);
  materials[0] = material;
  _hasOwnMaterials = false;
}

void Renderer::SetSharedMaterials(const List<Ref<Material>>& value) {
  materials = value;
  _hasOwnMaterials = false;
}

Ref<Material> Renderer::OwnMaterial() { return OwnMaterials()[0]; }

List<Ref<Material>> Renderer::OwnMaterials() {
  if (!_hasOwnMaterials) {
    _hasOwnMaterials = true;
    if (materials.IsEmpty()) materials.Add({});
    for (Ref<Material>& material : materials) material = MaterialCopies::Make(material, *this);
  }
  return materials;
}

Bounds Renderer::GetBounds() const { return {Position(), {}}; }

int Renderer::SortingLayerPlace() const {
  if (_placedLayer == sortingLayer) return _layerPlace;
  const std::vector<std::string>& layers = AssetStore::Current().Index().SortingLayers();
  _placedLayer = sortingLayer;
  auto found = std::ranges::find(layers, sortingLayer);
  if (found == layers.end()) {
    LogError("There is no sorting layer " + sortingLayer);
    found = std::ranges::find(layers, "Default");
  }
  return _layerPlace = static_cast<int>(found - layers.begin());
}

Tint Renderer::GetTint(const Color& color) const {
  Tint tint = MakeTint(color, SharedMaterial(), &_values);
  const Color& mood = RenderSystem::Current().Mood();
  if (mood.a <= 0) return tint;
  const auto lay = [&](const Color& c, const Color& over) { return (c * (1 - mood.a) + over * mood.a).WithAlpha(c.a); };
  tint.color = lay(tint.color, Color::Clear());
  tint.added = lay(tint.added, tint.glow > 0 ? Color::Clear() : mood);
  tint.outline = lay(tint.outline, mood);
  return tint;
}

Tint MakeTint(const Color& color, const Ref<Material>& material, const MaterialValues* values) {
  Tint tint{color};
  if (!material && (!values || values->IsEmpty())) return tint;
  const auto find = [&](const char* name) {
    const Color* own = values ? values->FindColor(name) : nullptr;
    return own || !material ? own : material->FindColor(name);
  };
  if (const Color* c = find("_Color")) {
    const float* darkest = material ? material->FindFloat("_Darkest") : nullptr;
    const float lift = darkest ? *darkest * Clamp01(1 - std::max({c->r, c->g, c->b})) : 0;
    tint.color = tint.color * (*c + Color(lift, lift, lift, 0));
  }
  if (const Color* c = find("_TintColor")) tint.color = tint.color * *c;
  if (const Color* c = find("_EmissionColor")) tint.added = *c;
  if (const Color* c = find("_OutlineColor")) tint.outline = *c;
  if (const Color* c = find("_ShineColor"); c && c->a > 0) {
    // A sheen that comes and goes; quicker for a higher speed.
    const float* speed = values ? values->FindFloat("_ShineSpeed") : nullptr;
    const float beat = 0.5f + 0.5f * std::sin(Time::UnscaledNow() * 3 * std::max(0.2f, speed ? *speed : 1));
    tint.added = tint.added + *c * (c->a * beat * beat * 0.5f);
  }
  if (const Color* c = find("_ColorR")) tint.recolor.red = *c;
  if (const Color* c = find("_ColorG")) tint.recolor.green = *c;
  if (const Color* c = find("_ColorB")) tint.recolor.blue = *c;
  const float* magnitude = values ? values->FindFloat("_Magnitude") : nullptr;
  if (!magnitude && material) magnitude = material->FindFloat("_Magnitude");
  if (magnitude) tint.color.a *= Clamp01(*magnitude);
  if (material && material->kind == SurfaceKind::Glow) tint.glow = 1;
  return tint;
}

Surface Renderer::GetSurface(int index) const {
  Surface surface;
  const Ref<Material> material = index < materials.Count() ? materials[index] : SharedMaterial();
  const auto find = [&](const char* name) {
    const Color* own = _values.FindColor(name);
    return own || !material ? own : material->FindColor(name);
  };
  if (const Color* c = find("_Color")) surface.color = *c;
  if (const Color* c = find("_TintColor")) surface.color = surface.color * *c;
  if (const Color* c = find("_EmissionColor")) surface.emission = *c;
  if (!material) return surface;
  if (const float* cutoff = material->FindFloat("_Cutoff")) surface.color.a *= 1 - Clamp01(*cutoff);
  if (const Ref<Sprite> texture = material->GetTexture("_MainTex")) {
    surface.texture = &texture->GetDrawing();
    surface.textureOffset = material->GetTextureOffset("_MainTex");
    surface.textureScale = material->GetTextureScale("_MainTex");
  }
  surface.isLit = material->kind == SurfaceKind::Lit || material->kind == SurfaceKind::SeeThrough;
  surface.isSeeThrough = material->kind == SurfaceKind::SeeThrough || material->kind == SurfaceKind::Glow;
  surface.glow = material->kind == SurfaceKind::Glow ? 1 : 0;
  return surface;
}

}  // namespace engine
