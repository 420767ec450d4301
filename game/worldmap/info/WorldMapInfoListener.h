#pragma once
#include "game/core/Core.h"

namespace gearlock {


/// Keeps a panel open while a cursor is over its place.
class WorldMapInfoListener : public Component {
  ENGINE_CLASS(WorldMapInfoListener, Component)

 protected:
  /// Fills the panel, which has just been made.
  virtual void Fill(SceneObject& panel) = 0;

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
  void SetData(std::string tankName) { _tankName = std::move(tankName); }

 private:
  void Fill(SceneObject& panel) override;

  bool _isAlly = false;  // tells of the players' own tank
  std::string _tankName;
};

class WorldMapNPCInfoListener : public WorldMapInfoListener {
  ENGINE_CLASS(WorldMapNPCInfoListener, WorldMapInfoListener)

 public:
  void SetData(std::string npcId) { _npcId = std::move(npcId); }

 private:
  void Fill(SceneObject& panel) override;

  std::string _npcId;
};

}  // namespace gearlock
