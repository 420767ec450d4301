/*
 * Declares a component that displays progress as filled slots and, through IObjectProgressionView,
 * lets a reveal fly a new piece into one of them.
 */
#pragma once
#include "game/rewards/gains/IObjectProgressionView.h"

namespace gearlock {

class AtlasUIPicker;

/// A row of slots for the pieces of a map or an engine.
class UIPieceProgressView : public Component, public IObjectProgressionView {
  ENGINE_CLASS(UIPieceProgressView, Component)

 public:
  void SetMaxFill(int total);
  void SetFill(int filled);

  void GetPartAnimation(int partId, float duration) override;
  void CompletePartAnimation(float duration) override;
  void SetPartAsGained(int partId, bool isGained) override;
  Ref<Rectangle> GetPartAbsorbtionRect(int partId) override;
  Ref<SceneObject> GetViewGameObject() override { return &GetObject(); }

 private:
  const List<Ref<AtlasUIPicker>>& Pieces();
  Ref<AtlasUIPicker> FindPiece(int partId);

  Ref<SceneObject> _containerPieceFills;
  List<Ref<Image>> _frameImages;

  // Filled by Pieces on first use; read it through that method, as it is empty before.
  List<Ref<AtlasUIPicker>> _pieceFills;
};

}  // namespace gearlock
