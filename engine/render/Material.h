#pragma once
#include "engine/asset/Asset.h"
#include "engine/object/Enum.h"
#include "engine/object/List.h"
#include "engine/object/Map.h"
#include "engine/render/Sprite.h"

namespace engine {

/// Values that a surface is drawn with, by name. Any name can be written and read back; the engine itself draws
/// "_Color", "_TintColor" (multiplied) and "_EmissionColor" (added); of flat things "_OutlineColor", "_ShineColor",
/// "_ColorR", "_ColorG", "_ColorB" (see Recolor) and "_Magnitude" (how much of it shows); of bodies "_Cutoff" (how much
/// is gone) and the texture "_MainTex" with its offset and scale.
class MaterialValues {
 public:
  void SetFloat(const std::string& name, float value) { floats.Set(name, value); }
  float GetFloat(const std::string& name) const { return floats.Get(name); }
  void SetColor(const std::string& name, const Color& value) { colors.Set(name, value); }
  /// Clear when it was never written.
  Color GetColor(const std::string& name) const { return colors.Get(name, Color::Clear()); }
  void SetVector(const std::string& name, const Vector4& value) { vectors.Set(name, value); }
  Vector4 GetVector(const std::string& name) const { return vectors.Get(name); }
  void SetTexture(const std::string& name, const Ref<Sprite>& value) { textures.Set(name, value); }
  Ref<Sprite> GetTexture(const std::string& name) const { return textures.Get(name); }
  void SetTextureOffset(const std::string& name, const Vector2& value) { textureOffsets.Set(name, value); }
  Vector2 GetTextureOffset(const std::string& name) const { return textureOffsets.Get(name); }
  void SetTextureScale(const std::string& name, const Vector2& value) { textureScales.Set(name, value); }
  Vector2 GetTextureScale(const std::string& name) const { return textureScales.Get(name, Vector2(1, 1)); }

  const Color* FindColor(const std::string& name) const { return colors.Find(name); }
  const float* FindFloat(const std::string& name) const { return floats.Find(name); }
  bool IsEmpty() const;
  void Clear() { *this = {}; }

 protected:
  Map<std::string, float> floats;
  Map<std::string, Color> colors;
  Map<std::string, Vector4> vectors;
  Map<std::string, Ref<Sprite>> textures;
  Map<std::string, Vector2> textureOffsets, textureScales;
};

ENGINE_ENUM(SurfaceKind, Lit, Unlit, SeeThrough, Glow);

/// How surfaces look. Renderers share it, or take a copy of their own.
class Material : public DataAsset, public MaterialValues {
  ENGINE_CLASS(Material, DataAsset)

 public:
  SurfaceKind kind = SurfaceKind::Lit;

  void EnableKeyword(const std::string& keyword);
  void DisableKeyword(const std::string& keyword) { keywords.Remove(keyword); }
  bool IsKeywordEnabled(const std::string& keyword) const { return keywords.Contains(keyword); }

  Color GetMainColor() const;  // "_Color", white when it was never written
  void SetMainColor(const Color& color) { SetColor("_Color", color); }

  // Values that all materials of the running game share.
  static void SetGlobalFloat(const std::string& name, float value);
  static float GetGlobalFloat(const std::string& name);

 private:
  List<std::string> keywords;
};

}  // namespace engine
