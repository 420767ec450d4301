#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

struct VNCharPart {
  List<Ref<Sprite>> sprites;  // its variants
  ENGINE_STRUCT(VNCharPart, sprites)
};

struct VNExpression {
  std::string name;           // by which cutscenes ask for it
  List<int> expressionParts;  // a variant for each part; the first for parts beyond the list
  ENGINE_STRUCT(VNExpression, name, expressionParts)
};

struct VNExpressionPartData {
  std::string partName;
  int partVariation = 0;  // the highest variant
};

/// A portrait made of parts, each drawn by one of the sprite renderers below it, in their order.
class VNCharacter : public Component {
  ENGINE_CLASS(VNCharacter, Component)

 public:
  /// None for no object too.
  static Ref<VNCharacter> Of(const Ref<SceneObject>& object) { return object ? object->Find<VNCharacter>() : nullptr; }

  void InitializeSrs();
  /// An unknown expression changes nothing.
  void SetExpression(int expressionIdx);
  /// A variant for each part; parts beyond the list stay as they are.
  void SetExpression(const List<int>& expressionIdxs);
  /// -1 for an unknown name.
  int FindExpression(const std::string& name) const;
  int GetExpressionsCount() const { return expressions.Count(); }
  int GetPartsCount() const { return parts.Count(); }
  const VNExpression* GetExpression(int idx) const;
  List<VNExpressionPartData> GetPartsData();

  void SetColor(Color color);
  /// Ends the fade before it. Goes on while the game is paused.
  Tween FadeColor(Color color, float duration, Callback<void()> onComplete = {});

  std::string characterName;  // a text id, or else shown as it stands

 private:
  void OnWake() override { InitializeSrs(); }
  void OnUpdate() override;

  List<VNCharPart> parts;
  List<VNExpression> expressions;
  bool animate = false;  // the parts flicker between their variants

  List<Ref<SpriteRenderer>> srs;
  float t = 0;  // seconds since the last flicker
  Tween _fade;
};

/// Names a speaker that is not drawn from parts.
class VNCharacterInfo : public Component {
  ENGINE_CLASS(VNCharacterInfo, Component)

 public:
  Ref<SceneObject> headTransform;
  std::string characterName;  // a text id
};

}  // namespace gearlock
