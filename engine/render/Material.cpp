#include "engine/render/Material.h"

#include "engine/object/Describe.h"
#include "engine/object/GameLocal.h"

namespace engine {

DESCRIBE(Material) { FIELDS(kind, floats, colors, vectors, textures, textureOffsets, textureScales, keywords); }

namespace {
GameLocal<Map<std::string, float>> globalFloats;
}

bool MaterialValues::IsEmpty() const {
  return floats.IsEmpty() && colors.IsEmpty() && vectors.IsEmpty() && textures.IsEmpty() && textureOffsets.IsEmpty() &&
         textureScales.IsEmpty();
}

void Material::EnableKeyword(const std::string& keyword) {
  if (!keywords.Contains(keyword)) keywords.Add(keyword);
}

Color Material::GetMainColor() const {
  const Color* color = FindColor("_Color");
  return color ? *color : Color::White();
}

void Material::SetGlobalFloat(const std::string& name, float value) { globalFloats->Set(name, value); }
float Material::GetGlobalFloat(const std::string& name) { return globalFloats->Get(name); }

}  // namespace engine
