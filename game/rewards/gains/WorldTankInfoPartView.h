#pragma once
#include "game/core/ui/BaseView.h"
#include "game/rewards/gains/IObjectProgressionView.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;

class TankVariable;
struct TankPart;

/// Gives the three tints of a part's drawing the tank's colours.
void PaintLike(const TankVariable& tank, Image& part);

/// A strip with a slot for each part of a tank. The slots bear the names of the parts' types.
class WorldTankInfoPartView : public BaseView, public IObjectProgressionView {
  ENGINE_CLASS(WorldTankInfoPartView, BaseView)

 public:
  /// Hidden while no part has been found.
  void UpdateView(const List<std::string>& discoveredIds, const List<TankPart>& parts);
  /// The parts that have been found bear the tank's colours.
  void Paint(const TankVariable& tank);
  /// -1 when no slot is named after its type.
  int GetPartId(const TankPart& part) const;
  Ref<AtlasUIPicker> GetTankPartImage(const TankPart& part) const { return FindSlot(GetPartId(part)); }

  void GetPartAnimation(int partId, float duration) override;
  void CompletePartAnimation(float duration) override;
  void SetPartAsGained(int partId, bool isGained) override;
  Ref<Rectangle> GetPartAbsorbtionRect(int partId) override;
  Ref<SceneObject> GetViewGameObject() override { return &GetObject(); }

 private:
  Ref<AtlasUIPicker> FindSlot(int partId) const;

  Ref<Label> _partsCount, _partTitle;
  List<Ref<AtlasUIPicker>> _tankPartImages;
  float _heightDefault = 0, _heightOwned = 0;  // of the background
  Color _colorOwned = Color::White();
  Ref<Image> _bg;
};

}  // namespace gearlock
