#pragma once
#include "engine/math/Gradient.h"
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class LineRenderer;
class Material;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class CharacterController;
class ColorVariable;
class ConnectibleDirection;
class GrabableAbsorber;
class GrabableComponent;
class ThrowLimitGridView;

/// Shows which way a carried belt piece would run.
class GridVisualArrow : public Component {
  ENGINE_CLASS(GridVisualArrow, Component)

 public:
  void SetVisual(Ref<ConnectibleDirection> dirFrom, Ref<ConnectibleDirection> dirTo, bool isNextConnected,
                 bool isPrevConnected);
  /// Some example, for trying out the looks.
  void RandomizeVisual();

 private:
  void ShowPreview(const List<Ref<ConnectibleDirection>>& sides, bool isStraight);

  // Drawn in this object's own plane, leaving upwards; the turn comes in from the left.
  Ref<SpriteRenderer> arrowStraight, arrowTurn;
  List<Ref<SpriteRenderer>> arrowEnd, arrowStart;
  Ref<ColorVariable> connectionColorCorrect, connectionColorFalse;
  Ref<ColorVariable> arrowColorCorrect, arrowColorFalse;  // nothing is painted with them
  Ref<ConnectibleDirection> north, east, south, west;
  Ref<SceneObject> previewHorizontal, previewVertical, previewTurnSouth,
      previewTurnNorth;  // the turns open to the west
};

/// A character's floor cursor: the cell where the held item would go, the throw's arc and its range.
class GridVisualTester : public Component {
  ENGINE_CLASS(GridVisualTester, Component)

 public:
  void InitBaseColor(Color baseColor);
  void SetVisualActive(bool isActive);
  // `client_push` has no effect.
  void SetPosition(Vector3 position, bool client_push);
  void UpdateThrowHologram(Vector3 targetPosition, Ref<GrabableComponent> thrownItem);
  void EnableThrowIndicator(bool isEnabled, bool client_push);
  void SetThrowIndicator(Vector3 initialPosition, Vector3 targetPosition, bool client_push);
  void ShowThrowLimitIndicator(Vector3 centerPosition, int throwLimitDistance);
  void ShowDefaultLine();
  void TryHighlightingAbsorber(const Vector3& target, const Ref<GrabableComponent>& item);
  void UpdateColorBasedOnTargetPosition(const Vector3& target, const Ref<GrabableComponent>& item);
  void TryInitGradient(bool isForceUpdate);

  Ref<CharacterController> characterController;
  Ref<GridVisualArrow> gridVisualArrow;
  bool isAllowToShownInNetwork = false;  // in a session: the character is this peer's

  /// The character is this peer's, or there is no session.
  bool IsOwn() const;

  /// Stronger and more opaque, for the thin arc.
  static Color GetBoostedColor(Color color);

 private:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override { Highlight(nullptr); }
  Ref<CharacterController> Owner();
  Ref<GrabableComponent> HeldItem();
  void Highlight(Ref<GrabableAbsorber> absorber);
  void Paint(const Color& color, const Gradient& arc);
  void AddThrowLimitIndicator();
  void MakeThrowLimitIndicators(int distance);
  void ShowArrow(bool isShown);

  Ref<SceneObject> gridVisual;
  List<Ref<SpriteRenderer>> gridVisualImages;
  Ref<SpriteRenderer> overrideIconSprite;  // on a blocked cell
  Ref<SceneObject> conveyorPreview;        // the ghost of a carried belt
  Ref<Material> conveyorPreviewMaterial;
  Ref<LineRenderer> line;
  Color selectionColor = Color::White();
  Ref<ColorVariable> warningColor, interactivityColor;
  Ref<ThrowLimitGridView> throwLimitIndicatorTemplate;  // its parent holds all cells of the range
  float throwLimitIndicatorAlpha = 0.2f;

  List<Ref<ThrowLimitGridView>> activeThrowLimitIndicators;
  std::optional<Gradient> colorValid, colorInvalid, colorInteractivity;  // of the arc
  Ref<GrabableAbsorber> lastAbsorber;
  Tween moveTween;
  Vector3 moveTarget;
};

}  // namespace gearlock
