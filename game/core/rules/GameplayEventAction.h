#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEventString;

/// Something that a chosen gameplay event does.
class GameplayEventAction : public DataAsset {
  ENGINE_CLASS(GameplayEventAction, DataAsset)

 public:
  void Execute(const std::string& eventName);

  bool Log = false;

 private:
  virtual void Act() {}
};

class GameplayEventActionStartCutscene : public GameplayEventAction {
  ENGINE_CLASS(GameplayEventActionStartCutscene, GameplayEventAction)

 public:
  static Ref<GameplayEventActionStartCutscene> InstantiateCutscenePlayerAction(const std::string& newCutsceneName);

 private:
  void Act() override;

  Ref<GameEventString> _cutsceneCommandTrigger;  // the play-cutscene channel when unset
  std::string _cutsceneName;
};

/// Plays each of its cutscenes once, in random order, before it repeats any.
class GameplayEventActionRandomCutscene : public GameplayEventAction {
  ENGINE_CLASS(GameplayEventActionRandomCutscene, GameplayEventAction)

  void Act() override;

  static inline GameLocal<List<std::string>> playedCutscenes;  // by any action of this kind

  Ref<GameEventString> cutsceneCommandTrigger;
  List<std::string> cutsceneName;
};

class GameplayEventActionSetModifier : public GameplayEventAction {
  ENGINE_CLASS(GameplayEventActionSetModifier, GameplayEventAction)

  void Act() override;

  std::string _modifierName;
  bool _active = false;
  Ref<GameEventString> _activateModifierEvent, _disableModifierEvent;  // those of the players' side when unset
};

/// Opens a merchant's shop. The map event is over when it closes.
class GameplayEventActionMerchant : public GameplayEventAction {
  ENGINE_CLASS(GameplayEventActionMerchant, GameplayEventAction)

 public:
  std::string NPC_ID;

 private:
  void Act() override;
};

}  // namespace gearlock
