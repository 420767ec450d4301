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
#include "game/data/registry/PlayerDataVariable.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"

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
  FIELDS(conveyorPreview, conveyorPreviewMaterial, _swapIcon, _drop, _landing, _rangeNumber, _playerNumbers);
}

using Grid = ItemGridPositionManager;

static int CellsWithin(int distance) { return 2 * distance * (distance + 1) + 1; }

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
  // A relic has lengthened the throws: one cell a frame, before the next aim needs them all.
  if (throwLimitIndicatorTemplate && activeThrowLimitIndicators.Count() < CellsWithin(Throwing::GetRange()))
    AddThrowLimitIndicator();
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
  const bool isBelt = !isBlocked && verdict != absorbed && item && item->Find<ConnectibleObject>();
  ShowArrow(isBelt);
  if (_swapIcon)
    _swapIcon->SetActive(isBelt && verdict == overriding &&
                         !ConnectibleSet::ActiveSet()->GetConnectiblesOnPos(target).IsEmpty());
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
  const auto arcOf = [](const Color& color) {
    const Color boosted = GetBoostedColor(color);
    return Gradient{{{0, boosted}, {1, boosted}}, {{0, 1}, {1, 1}}};
  };
  colorValid = arcOf(selectionColor);
  colorInvalid = arcOf(warningColor->Value());
  colorInteractivity = arcOf(interactivityColor->Value());
}

void GridVisualTester::Paint(const Color& color, const Gradient& arc) {
  for (const Ref<SpriteRenderer>& image : gridVisualImages) image->SetColor(color);
  overrideIconSprite->SetColor(color);
  line->SetGradient(arc);
  if (_drop) _drop->SetGradient(arc);
  if (_landing) _landing->SetColor(color);
}

Color GridVisualTester::GetBoostedColor(Color color) {
  const float most = std::max({0.0f, color.r, color.g, color.b}), least = std::min({1.0f, color.r, color.g, color.b});
  for (float* channel : {&color.r, &color.g, &color.b})
    *channel = Lerp(*channel, most == least ? RoundHalfEven(most) : InverseLerp(least, most, *channel), 0.8f);
  color.a = Lerp(color.a, 1, 0.8f);
  return color;
}

// The throw.

bool GridVisualTester::MayShowThrow() const { return isAllowToShownInNetwork || !Role::IsConnected(); }

/// The arc alone: the range, which not every aim has, comes with ShowThrowLimitIndicator.
void GridVisualTester::EnableThrowIndicator(bool isEnabled, bool) {
  const bool isShown = isEnabled && MayShowThrow();
  line->SetActive(isShown);
  if (_drop) _drop->SetActive(isShown);
  if (_landing) _landing->SetActive(isShown);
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
  if (_drop) {
    _drop->SetPointCount(2);
    _drop->SetPoint(0, end);
    _drop->SetPoint(1, targetPosition);
  }
  line->SetPointCount(kPoints);
  for (int i = 0; i < kPoints; ++i) {
    const float share = i / (kPoints - 1.0f), height = 1 - std::abs(2 * share - 1);
    line->SetPoint(i, Lerp((share < 0.5f ? start : end) + apex * height, Lerp(start, end, share) + apex, height));
  }
}

void GridVisualTester::AddThrowLimitIndicator() {
  const Ref<SceneObject> parent = throwLimitIndicatorTemplate->GetObject().Parent();
  activeThrowLimitIndicators.Add(Copy(throwLimitIndicatorTemplate, {.parent = parent}));
}

void GridVisualTester::MakeThrowLimitIndicators(int distance) {
  throwLimitIndicatorTemplate->SetActive(false);
  while (activeThrowLimitIndicators.Count() < CellsWithin(distance)) AddThrowLimitIndicator();
}

void GridVisualTester::ShowThrowLimitIndicator(Vector3 centerPosition, int throwLimitDistance) {
  if (!MayShowThrow() || !throwLimitIndicatorTemplate) return;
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
  NumberTheRange(center, throwLimitDistance);
}

void GridVisualTester::NumberTheRange(Vector2Int center, int distance) {
  constexpr float kToCorner = 0.33f;                    // of a cell, from its centre
  constexpr Vector3 kAboveTheBelts = {0, 1.2f, -0.9f};  // towards the camera
  if (!_rangeNumber) return;
  _rangeNumber->SetActive(false);
  // In a session each sees only their own.
  const bool isOneOfMany = !Role::IsConnected() && CrewSize() > 1 && Owner();
  const int player = isOneOfMany ? characterController->playerData()->id() : 0;
  if (player < 1 || player > _playerNumbers.Count()) return;
  for (const Vector2Int slope : {Vector2Int(1, 1), {-1, 1}, {-1, -1}, {1, -1}}) {
    Grid::Cells steps;  // where the outline runs across the floor and not along its edge
    for (int x = 1; x < distance; ++x) {
      const Vector2Int cell = center + Vector2Int(slope.x * x, slope.y * (distance - x));
      const auto isOnFloor = [&](int right, int up) {
        return Grid::IsPuttingConveyorInsideGrid(cell + Vector2Int(slope.x * right, slope.y * up));
      };
      if (isOnFloor(0, 0) && (isOnFloor(1, 0) || isOnFloor(0, 1))) steps.Add(cell);
    }
    if (steps.IsEmpty()) continue;
    const Vector3 corner = Vector3(slope.x, 0, slope.y) * (kToCorner * Grid::CellSize());
    _rangeNumber->SetActive(true);
    _rangeNumber->SetPosition(Grid::GetWorldPositionByGrid(steps[steps.Count() / 2]) + corner + kAboveTheBelts);
    _rangeNumber->SetSprite(_playerNumbers[player - 1]);
    return _rangeNumber->SetColor(selectionColor);
  }
}

}  // namespace gearlock
