#pragma once
#include "game/tank/devices/Device.h"

namespace engine {
class Animator;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class GameEvent;
class GrabableAbsorber;
class GrabableComponent;
class IntVariable;

/// Turns scrap of the colour that it shows into armour, and chokes on any other.
class ArmorGenerator : public Device {
  ENGINE_CLASS(ArmorGenerator, Device)

 public:
  void SetCurrentAcceptedScrap();
  int CurrentAcceptedScrap() const { return currentAcceptedScrap; }
  void AbsorbScrap(Ref<GrabableComponent> absorbed);

 private:
  void OnEnabled() override;
  void OnLateUpdate() override;
  void ShowWantedScrap();
  void Rpc_Digest(bool wasWanted);
  Routine CoolDown();

  Ref<GameEvent> _armorGeneratedEvent, _armorGeneratedFaildEvent;
  Ref<IntVariable> _tankAllyArmor;
  int _armorAdditionPerScrap = 0;
  float _cooldown = 0;  // seconds after a wrong piece
  Ref<SpriteRenderer> _scrapVisual;
  Ref<Animator> animator;           // trigger action, flag cooldown
  List<Ref<Sprite>> _scrapSprites;  // by type
  Ref<GrabableAbsorber> _absorber;

  int currentAcceptedScrap = -1;
  Replicated<int> _hostAcceptedScrap{-1};
};

}  // namespace gearlock
