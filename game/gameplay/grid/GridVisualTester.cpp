#include "game/gameplay/grid/GridVisualTester.h"

#include "engine/object/Describe.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/character/aim/ThrowLimitGridView.h"
#include "game/character/aim/Throwing.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

DESCRIBE(GridVisualArrow) {
  FIELDS(arrowStraight, arrowTurn, arrowEnd, arrowStart, connectionColorCorrect, connectionColorFalse);
  REQUIRED(arrowStraight, arrowTurn);
  FIELDS(arrowColorCorrect, arrowColorFalse);
  FIELDS(north, east, south, west, previewHorizontal, previewVertical, previewTurnSouth, previewTurnNorth);
  OPERATIONS(RandomizeVisual);
}

void GridVisualArrow::SetVisual(Ref<ConnectibleDirection> dirFrom, Ref<ConnectibleDirection> dirTo,
                                bool isNextConnected, bool isPrevConnected) {
  GetObject().SetLocalEulerAngles({0, 0, SignedAngle(Vector2::Up(), dirTo->vectorDirection.XZ())});
  const bool isStraight = dirTo->compatibleDirections == dirFrom;
  arrowStraight->SetActive(isStraight);
  arrowTurn->SetActive(!isStraight);
  arrowTurn->GetObject().SetLocalScale({dirTo->clockwiseRotationResult == dirFrom ? -1.0f : 1.0f, 1, 1});
  auto colorFor = [&](bool isConnected) {
    return (isConnected ? connectionColorCorrect : connectionColorFalse)->Value();
  };
  for (const Ref<SpriteRenderer>& end : arrowEnd) end->SetColor(colorFor(isNextConnected));
  for (const Ref<SpriteRenderer>& start : arrowStart) start->SetColor(colorFor(isPrevConnected));
  ShowPreview({dirFrom, dirTo}, isStraight);
}

void GridVisualArrow::ShowPreview(const List<Ref<ConnectibleDirection>>& sides, bool isStraight) {
  previewVertical->SetActive(isStraight && sides.Contains(north));
  previewHorizontal->SetActive(isStraight && sides.Contains(east));
  previewTurnNorth->SetActive(!isStraight && sides.Contains(north));
  previewTurnSouth->SetActive(!isStraight && sides.Contains(south));
  for (const Ref<SceneObject>& turn : {previewTurnNorth, previewTurnSouth}) {
    Vector3 scale = turn->LocalScale();
    scale.x = std::copysign(scale.x, sides.Contains(east) ? -1.0f : 1.0f);
    turn->SetLocalScale(scale);
  }
}

void GridVisualArrow::RandomizeVisual() {
  const auto toss = [] { return Random::Current().Range(0, 2) == 0; };
  const Ref<ConnectibleDirection> from = std::array{north, east, south, west}[Random::Current().Range(0, 4)];
  const Ref<ConnectibleDirection> to = toss() ? from->clockwiseRotationResult : from->compatibleDirections;
  const bool isNextConnected = toss();
  SetVisual(from, to, isNextConnected, toss());
}

DESCRIBE(GridVisualTester) {
  FIELDS(characterController, gridVisual, gridVisualImages, gridVisualArrow, overrideIconSprite, line, selectionColor,
         warningColor, interactivityColor, throwLimitIndicatorTemplate, throwLimitIndicatorAlpha);
  REQUIRED(gridVisual, overrideIconSprite, line, warningColor, interactivityColor);
  FIELDS(conveyorPreview, conveyorPreviewMaterial);
}

using Grid = ItemGridPositionManager;

static int TilesFor(int distance) { return 2 * distance * (distance + 1) + 1; }

void GridVisualTester::OnWake() {
  // Behind the fade, and not in the frame of the first throw.
  if (throwLimitIndicatorTemplate) MakeThrowLimitIndicators(CharacterParameterData::instance()->defaultThrowDistance);
}

void GridVisualTester::OnStart() {
  line->SetActive(false);
  if (!conveyorPreviewMaterial) return;
  Color tint = interactivityColor->Value();
  tint.a = 0.15f;
  conveyorPreviewMaterial->SetColor("_TintColor", tint);
}

void GridVisualTester::OnUpdate() {
  // A relic has lengthened the throws: one cell a frame, hero after hero, before the next aim needs them all.
  static GameLocal<int> lastFrame;
  if (!throwLimitIndicatorTemplate || activeThrowLimitIndicators.Count() >= TilesFor(Throwing::GetRange())) return;
  if (std::exchange(*lastFrame, Time::FrameCount()) != Time::FrameCount()) AddThrowLimitIndicator();
}

Ref<CharacterController> GridVisualTester::Owner() {
  if (!characterController) characterController = FindAbove<CharacterController>();
  return characterController;
}

Ref<GrabableComponent> GridVisualTester::HeldItem() {
  const Ref<CharacterView> hero = Owner() ? characterController->characterView() : nullptr;
  return hero ? hero->itemGrabber()->HeldItem() : nullptr;
}

// The cell.

void GridVisualTester::SetVisualActive(bool isActive) {
  if (gridVisual->IsActiveSelf() == isActive) return;
  gridVisual->SetActive(isActive);
  if (!isActive) return Highlight(nullptr);
  gridVisual->SetEulerAngles({0, GlobalConstant::instance()->isDiagonalGrid ? 45.0f : 0.0f, 0});
  gridVisual->SetLocalScale({1.1f, 1, 1.1f});
  Tween::Scale(gridVisual, 1, 0.2f).SetEase(Ease::OutBack);
  ShowArrow(false);
}

void GridVisualTester::SetPosition(Vector3 position, bool) {
  // The hands name the cell every frame, and a glide that begins anew each time never gets going.
  const bool isNew = std::exchange(moveTarget, position) != position;
  if (isNew || !gridVisual->IsActiveSelf()) moveTween.Kill();
  if (!gridVisual->IsActiveSelf()) return gridVisual->SetPosition(position);
  if (moveTween.IsDone() && gridVisual->Position() != position)
    moveTween = Tween::Position(gridVisual, position, 0.15f).SetEase(Ease::OutExpo);
  UpdateThrowHologram(position, HeldItem());
}

void GridVisualTester::UpdateThrowHologram(Vector3 targetPosition, Ref<GrabableComponent> thrownItem) {
  TryHighlightingAbsorber(targetPosition, thrownItem);
  UpdateColorBasedOnTargetPosition(targetPosition, thrownItem);
}

void GridVisualTester::TryHighlightingAbsorber(const Vector3& target, const Ref<GrabableComponent>& item) {
  const Ref<GrabableAbsorber> absorber = GrabableAbsorber::GetAbsorberOnPosition(target);
  Highlight(absorber && item && absorber->isAccepting(item->GetGrabableType()) ? absorber : nullptr);
}

void GridVisualTester::Highlight(Ref<GrabableAbsorber> absorber) {
  if (absorber == lastAbsorber) return;
  if (lastAbsorber) lastAbsorber->HighlightExit(this);
  lastAbsorber = absorber;
  if (absorber) absorber->HighlightEnter(this);
}

void GridVisualTester::UpdateColorBasedOnTargetPosition(const Vector3& target, const Ref<GrabableComponent>& item) {
  using enum GridItemOverlapResult;
  const GridItemOverlapResult verdict = Grid::GetPuttinItemOnPositionInfo(target, item);
  const bool isBlocked = verdict == reflected || verdict == outOfBound;
  const Ref<IDamageSource> source = isBlocked ? item->Find<IDamageSource>() : nullptr;
  TryInitGradient(false);
  if (verdict == absorbed || (source && item->IsDamagingOnLanding(target, source)))
    Paint(interactivityColor->Value(), *colorInteractivity);
  else if (isBlocked)
    Paint(warningColor->Value(), *colorInvalid);
  else
    Paint(selectionColor, *colorValid);
  overrideIconSprite->SetActive(isBlocked);
  ShowArrow(!isBlocked && verdict != absorbed && item && item->Find<ConnectibleObject>());
}

void GridVisualTester::ShowArrow(bool isShown) {
  if (gridVisualArrow) gridVisualArrow->SetActive(isShown);
  if (conveyorPreview) conveyorPreview->SetActive(isShown);
}

// Colours.

void GridVisualTester::InitBaseColor(Color baseColor) {
  selectionColor = baseColor;
  TryInitGradient(true);
  Paint(selectionColor, *colorValid);
}

void GridVisualTester::ShowDefaultLine() { InitBaseColor(selectionColor); }

void GridVisualTester::TryInitGradient(bool isForceUpdate) {
  if (colorValid && !isForceUpdate) return;
  const auto plain = [](const Color& color) {
    const Color boosted = GetBoostedColor(color);
    return Gradient{{{0, boosted}, {1, boosted}}, {{0, 1}, {1, 1}}};
  };
  colorValid = plain(selectionColor);
  colorInvalid = plain(warningColor->Value());
  colorInteractivity = plain(interactivityColor->Value());
}

void GridVisualTester::Paint(const Color& color, const Gradient& arc) {
  for (const Ref<SpriteRenderer>& image : gridVisualImages) image->SetColor(color);
  overrideIconSprite->SetColor(color);
  line->SetGradient(arc);
}

Color GridVisualTester::GetBoostedColor(Color color) {
  const float most = std::max({0.0f, color.r, color.g, color.b}), least = std::min({1.0f, color.r, color.g, color.b});
  for (float* channel : {&color.r, &color.g, &color.b})
    *channel = Lerp(*channel, most == least ? RoundHalfEven(most) : InverseLerp(least, most, *channel), 0.8f);
  color.a = Lerp(color.a, 1, 0.8f);
  return color;
}

// The throw.

bool GridVisualTester::IsOwn() const { return isAllowToShownInNetwork || !Role::IsConnected(); }

/// The arc alone: the range, which not every aim has, comes with ShowThrowLimitIndicator.
void GridVisualTester::EnableThrowIndicator(bool isEnabled, bool) {
  const bool isShown = isEnabled && IsOwn();
  line->SetActive(isShown);
  if (throwLimitIndicatorTemplate) throwLimitIndicatorTemplate->GetObject().Parent()->SetActive(false);
}

void GridVisualTester::SetThrowIndicator(Vector3 initialPosition, Vector3 targetPosition, bool) {
  constexpr int kPoints = 16;
  constexpr Vector3 kLift{0, 2, 0};
  const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
  const Vector3 start = initialPosition + kLift, end = HeldItem() ? targetPosition + kLift : targetPosition;
  const float airTime = std::abs(end.y - start.y) / tuning->jumpVSpeed + tuning->jumpTotalDuration;
  const float runTime = (end - start).XZ().Length() / GlobalConstant::instance()->parabolicTossMaxHSpeed;
  const float extraTime = std::max(airTime, runTime) - tuning->jumpTotalDuration;
  const Vector3 apex = Vector3::Up() * (tuning->jumpVSpeed * extraTime / 2 + tuning->maxJumpHeight);
  const auto pointAt = [&](float share) {
    const float height = 1 - std::abs(2 * share - 1);
    return Lerp((share < 0.5f ? start : end) + apex * height, Lerp(start, end, share) + apex, height);
  };
  line->SetPointCount(kPoints);
  for (int i = 0; i < kPoints; ++i) line->SetPoint(i, pointAt(i / (kPoints - 1.0f)));
}

void GridVisualTester::AddThrowLimitIndicator() {
  const Ref<SceneObject> parent = throwLimitIndicatorTemplate->GetObject().Parent();
  activeThrowLimitIndicators.Add(Copy(throwLimitIndicatorTemplate, {.parent = parent}));
}

void GridVisualTester::MakeThrowLimitIndicators(int distance) {
  throwLimitIndicatorTemplate->SetActive(false);
  while (activeThrowLimitIndicators.Count() < TilesFor(distance)) AddThrowLimitIndicator();
}

void GridVisualTester::ShowThrowLimitIndicator(Vector3 centerPosition, int throwLimitDistance) {
  if (!IsOwn() || !throwLimitIndicatorTemplate) return;
  const Vector2Int center = Grid::GetIntGridPositionAt(centerPosition);
  Grid::Cells cells;
  for (int y = throwLimitDistance; y >= -throwLimitDistance; --y)
    for (int x = std::abs(y) - throwLimitDistance; x <= throwLimitDistance - std::abs(y); ++x)
      cells.Add(center + Vector2Int(x, y));
  Grid::Cells valid = cells;
  valid.RemoveWhere([](const Vector2Int& cell) { return !Grid::IsPuttingConveyorInsideGrid(cell); });

  throwLimitIndicatorTemplate->GetObject().Parent()->SetActive(true);
  MakeThrowLimitIndicators(throwLimitDistance);
  for (int i = 0; i < activeThrowLimitIndicators.Count(); ++i) {
    const Ref<ThrowLimitGridView> tile = activeThrowLimitIndicators[i];
    tile->SetActive(i < cells.Count());
    if (i >= cells.Count()) continue;
    const Vector3 offset = Grid::GetWorldPositionByGrid(cells[i]) - Grid::GetWorldPositionByGrid(center);
    tile->SetPosition(centerPosition + offset + Vector3::Up() * 0.05f);
    tile->SetColor(selectionColor.WithAlpha(throwLimitIndicatorAlpha));
    tile->SetIndicator(cells[i], valid);
  }
}

}  // namespace gearlock
