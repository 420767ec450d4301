#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

// For a player's objects that wired events put in place. Those that GameplayPlayerCharacterManager spawns need none of
// these: the player relay does it for them.

/// Goes below the players' manager, under the name that its template gives.
class CharObjNet : public NetworkBehaviour {
  ENGINE_CLASS(CharObjNet, NetworkBehaviour)

 public:
  virtual void SetParentAndName();

  Replicated<NetworkText<16>> ObjName;
};

class CharObjNetController : public CharObjNet {
  ENGINE_CLASS(CharObjNetController, CharObjNet)

 public:
  void SetParentAndName() override;

  Ref<SceneObject> parent;  // the manager
};

/// Goes onto the players' canvas, keeps its name, and shows one player.
class CharObjNetWidget : public NetworkBehaviour {
  ENGINE_CLASS(CharObjNetWidget, NetworkBehaviour)

 public:
  void SetParentAndName();

  Replicated<int> currentPlayerId;
  Ref<SceneObject> parent, parentobj;  // the manager and its canvas
};

class CharObjNetHealthController : public CharObjNetWidget {
  ENGINE_CLASS(CharObjNetHealthController, CharObjNetWidget)

 public:
  void InitPlayerCharacter();
};

class CharObjNetOnBoardingController : public CharObjNetWidget {
  ENGINE_CLASS(CharObjNetOnBoardingController, CharObjNetWidget)

 public:
  void InitPlayerCharacter();
};

}  // namespace gearlock
