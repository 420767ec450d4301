#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankVariable;
class WorldMapTankBehaviorRPC;

/// Keeps a panel open while a cursor is over its place.
class WorldMapInfoListener : public Component {
  ENGINE_CLASS(WorldMapInfoListener, Component)

 protected:
  /// Fills the panel, which has just been made.
  virtual void Fill(SceneObject& panel) = 0;
  /// Has the guests see the same.
  virtual void Tell(WorldMapTankBehaviorRPC& guests) const = 0;

 private:
  void OnUpdate() override;
  void OnDisabled() override;

  Ref<SceneObject> _panelTemplate;
  float _radius = 3;  // along the ground
  Ref<SceneObject> _panel;
};

class WorldMapTankInfoListener : public WorldMapInfoListener {
  ENGINE_CLASS(WorldMapTankInfoListener, WorldMapInfoListener)

 public:
  /// With the shots and relics to choose from after a win.
  void SetData(std::string tankName, int shots, int relics) {
    _tankName = std::move(tankName);
    _shots = shots;
    _relics = relics;
  }

 private:
  void Fill(SceneObject& panel) override;
  void Tell(WorldMapTankBehaviorRPC& guests) const override;
  Ref<TankVariable> Tank() const;

  bool _isAlly = false;  // tells of the players' own tank
  std::string _tankName;
  int _shots = 0, _relics = 0;
};

class WorldMapNPCInfoListener : public WorldMapInfoListener {
  ENGINE_CLASS(WorldMapNPCInfoListener, WorldMapInfoListener)

 public:
  void SetData(std::string npcId) { _npcId = std::move(npcId); }

 private:
  void Fill(SceneObject& panel) override;
  void Tell(WorldMapTankBehaviorRPC& guests) const override;

  std::string _npcId;
};

}  // namespace gearlock
