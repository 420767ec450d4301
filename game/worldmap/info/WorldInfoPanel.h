#pragma once
#include "engine/ui/Rectangle.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class NPCData;
class ProjectileIconRow;
class TankVariable;
class WorldTankInfoPartView;

/// A small panel up and to the right of a place on the map, pushed inside the screen.
class WorldInfoPanel : public BaseView {
  ENGINE_CLASS(WorldInfoPanel, BaseView)

 protected:
  void PopUpAt(Ref<SceneObject> place);

 private:
  void OnLateUpdate() override;

  Ref<Rectangle> _panel;
  Margins _screenPadding;
  float appearAnimationTime = 0.2f;
  Ref<SceneObject> _place;
};

/// What the players have found out about a tank.
class WorldTankInfoView : public WorldInfoPanel {
  ENGINE_CLASS(WorldTankInfoView, WorldInfoPanel)

 public:
  void Open(const TankVariable& tank, Ref<SceneObject> place, bool isOurs);

 private:
  Ref<Label> _tankName;
  Ref<WorldTankInfoPartView> _partView;
  Ref<ProjectileIconRow> _weakContainer, _immunitiesContainer, _ammoContainer;
  Ref<SceneObject> _ownedBorder;
};

/// Who a character is, and what they offer.
class WorldNPCInfoView : public WorldInfoPanel {
  ENGINE_CLASS(WorldNPCInfoView, WorldInfoPanel)

 public:
  void Open(const NPCData& npc, Ref<SceneObject> place);

 private:
  Ref<Label> _npcName;
  Ref<AtlasUIPicker> _npcAtlas;
  Ref<SceneObject> _buyTransform, _upgradeTransform, _relicTransform, _discardTransform, _removeCurseTransform,
      _payedHealTransform, _freeHealTransform, _freeUpgradeTransform;
};

}  // namespace gearlock
