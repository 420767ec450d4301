/*
 * Draws a portrait by giving a sprite to each of its parts. The renderers in srs and the entries
 * of parts belong together by index, and both the named expressions and the random flicker end in
 * the SetExpression that takes a list. Colours go to all renderers alike, at once or as a fade.
 */
#include "game/story/cutscene/vn/VNCharacter.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"

namespace gearlock {

DESCRIBE(VNCharacter) {
  FIELDS(parts, animate, characterName, expressions);
  OVERLOAD(SetExpression, void(int));
  OPERATIONS(SetColor);
}

void VNCharacter::InitializeSrs() {
  srs = GetObject().FindAllBelow<SpriteRenderer>();
  // Renderers beyond the parts are dropped, so an index into srs is also valid in parts.
  srs.Resize(std::min(srs.Count(), parts.Count()));
}

void VNCharacter::OnUpdate() {
  constexpr float kFlickerTime = 0.3f;
  if (!animate) return;
  t += Time::Delta();
  if (t <= kFlickerTime) return;
  t = 0;
  List<int> variants;
  for (const VNCharPart& part : parts) variants.Add(Random::Current().Range(0, part.sprites.Count()));
  SetExpression(variants);
  // Keeps the sign of x, so a mirrored portrait stays mirrored through the small squash and the
  // way back to full size.
  const float side = std::copysign(1.0f, GetObject().LocalScale().x);
  GetObject().SetLocalScale({1.01f * side, 0.99f, 1});
  Tween::Scale(this, {side, 1, 1}, 0.15f).SetEase(Ease::OutExpo);
}

void VNCharacter::SetExpression(int expressionIdx) {
  const VNExpression* expression = GetExpression(expressionIdx);
  if (!expression) return;
  List<int> variants = expression->expressionParts;
  // Fills up with the first variant, so parts the expression doesn't mention are reset: {2} for
  // three parts becomes {2, 0, 0}.
  variants.Resize(parts.Count());
  SetExpression(variants);
}

void VNCharacter::SetExpression(const List<int>& expressionIdxs) {
  for (int part = 0; part < std::min(expressionIdxs.Count(), srs.Count()); ++part) {
    const List<Ref<Sprite>>& variants = parts[part].sprites;
    const int wanted = expressionIdxs[part];
    // A variant out of range falls back to the first one, and a part without sprites keeps what it
    // shows.
    if (!variants.IsEmpty()) srs[part]->SetSprite(variants[wanted >= 0 && wanted < variants.Count() ? wanted : 0]);
  }
}

int VNCharacter::FindExpression(const std::string& name) const {
  return expressions.FindIndex([&](const VNExpression& expression) { return expression.name == name; });
}

const VNExpression* VNCharacter::GetExpression(int idx) const {
  return idx >= 0 && idx < expressions.Count() ? &expressions[idx] : nullptr;
}

List<VNExpressionPartData> VNCharacter::GetPartsData() {
  // For callers that come before OnWake has found the renderers.
  if (srs.IsEmpty()) InitializeSrs();
  List<VNExpressionPartData> data;
  // Counted from 0, so four sprites give 3, and a part without sprites gives -1.
  for (int part = 0; part < srs.Count(); ++part) data.Add({srs[part]->Name(), parts[part].sprites.Count() - 1});
  return data;
}

void VNCharacter::SetColor(Color color) {
  for (const Ref<SpriteRenderer>& part : srs) part->SetColor(color);
}

Tween VNCharacter::FadeColor(Color color, float duration, Callback<void()> onComplete) {
  // Two fades at once would both write the colour.
  _fade.Kill();
  // SetColor gives all parts the same colour, so the first one can stand for the rest.
  const auto present = [this] { return srs.IsEmpty() ? Color::White() : srs.First()->GetColor(); };
  return _fade = Tween::To(this, present, &Self::SetColor, color, duration).SetUnscaled().OnEnd(onComplete);
}

DESCRIBE(VNCharacterInfo) {
  FIELDS(headTransform, characterName);
  TEXT_IDS(characterName);
}

}  // namespace gearlock
