#pragma once
#include "game/core/AssetPath.h"
#include "game/modifier/ModifierControllerSignalListener.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

class GameEvent;
class GameEventItemResInstanceData;
class GameEventModifierData;
class GameEventTankShoot;
class IntVariable;
class TankData;
class UIModIconOnBattleManager;
class VariableModifiers;

/// Runs the modifiers of one side, its own and then the factions', on every trigger of a battle. An effect may raise a
/// trigger itself; each pass runs the modifiers that were in force when it began.
/// Without a parent it outlasts scenes.
class ModifierController : public Component {
  ENGINE_CLASS(ModifierController, Component)

 public:
  using Shot = ModifierEffect::Shot;
  using Signal = Shared<ModifierControllerSignalListener>;

  ASSET(StringVariable, FailedItemIDVariable, "Variable/Tank Battle/Variable_Battle_Trash_Default");
  ASSET(StringVariable, FailedItemIDOverrideVariable, "Variable/Tank Battle/Variable_Battle_Trash_Override");

  /// The enabled one of that side, if any.
  static Ref<ModifierController> TryGetActiveController(bool isEnemyController);

  // Adding. By id alone it does nothing when the list has the modifier already.
  void AddModifier(const std::string& modifierID);
  void AddFactionModifier(const std::string& modifierID);
  void AddModifier(Ref<VariableModifiers> targetModifiers, const std::string& modifierID);
  void AddModifier(Ref<VariableModifiers> targetModifiers, Ref<ModifierData> addedModifier);
  /// The tank's machine and relics, the relic researched last, and the mission's modifier.
  void AddModifierFromAllyTank();
  void AddModifierFromBasket();
  /// Empties the basket.
  void PayModifierFromBasket();
  void ReapplyAllModifierEffect();

  // Removing. Only removal by id is announced.
  void DisableModifier(const std::string& modifierName) { DisableModifier(ActiveModifier(), modifierName); }
  void DisableFactionModifier(const std::string& modifierName) { DisableModifier(FactionModifier(), modifierName); }
  void DisableModifier(Ref<VariableModifiers> targetModifiers, const std::string& removedModifierID);
  void DisableModifier(Ref<VariableModifiers> targetModifiers, Ref<ModifierData> removedModifier);
  void RemoveAllFactionModifier();
  /// Permanent ones stay.
  void RemoveAllModifierCategory(ModifierType modifierType);
  void RemoveAllLevelModifier() { RemoveAllModifierCategory(ModifierType::Level); }
  void RemoveAllMachine() { RemoveAllModifierCategory(ModifierType::Machine); }
  /// On the players' side the factions' go too.
  void ClearModifier();

  // Triggers. Content wires the stage and the battle's end.
  void OnTankChanged();
  void OnTankInitialized();
  void OnEnterStage(Ref<GameStage> stage);
  void OnEnterCurrentStage();
  void OnTankModifierActivated(Ref<ModifierOnTankController> tankModifier);
  void OnBattleStart();
  void OnAllyShot(Shot itemData);
  void OnEnemyShot(Shot itemData);
  void OnAllyCreateProjectile(Shot itemData);
  void OnEnemyCreateProjectile(Shot itemData);
  void OnAllyGetShot(Shot itemData);
  void OnEnemyGetShot(Shot itemData);
  void OnMonsterSpawned(Ref<EnemyBehaviour> enemy);
  void OnMonsterKilled(Ref<EnemyBehaviour> enemy);
  void OnBattleEnd();

  // The battle as this side sees it.
  bool IsPlayer() const { return _isControllerForAlly; }
  /// Whether the own side, or else the opposing one, is the players'.
  bool IsPlayersSide(bool own) const { return own == _isControllerForAlly; }
  std::string OwnerID() const { return _isControllerForAlly ? "Player" : "Enemy"; }
  Ref<VariableModifiers> ActiveModifier() const;
  Ref<VariableModifiers> FactionModifier() const;
  List<Ref<ModifierData>> GetAllActiveModifier() const;
  Ref<TankData> OwnTankData() const;
  Ref<IntVariable> TankArmor(bool own) const;
  Ref<IntVariable> TankHealth(bool own) const;
  Ref<IntVariable> TankMaxHealth(bool own) const;
  Ref<GameEventTankShoot> EventOwnTankShoot() const { return ShootEvent(true); }
  /// What this side fires as trash.
  std::string OwnFallbackProjectileID() const;

  // For effects that have something to undo.
  void TrackAppliedEffect(Ref<ModifierData> data, Ref<ModifierEffect> appliedEffect);
  /// Undoes one that was tracked.
  void RemoveModifierEffect(Ref<ModifierData> data, Ref<ModifierEffect> removedEffect);
  /// Undoes it, tracked or not, unless this controller has never tracked any.
  void RemoveAllModifierEffect(Ref<ModifierData> data, Ref<ModifierEffect> removedEffect);

  // For effects that can trigger themselves. The counts last one frame.
  void NotifyEffectActivated(Ref<ModifierData> modifierData, Ref<ModifierEffect> modifierEffect);
  bool IsEffectTooOften(Ref<ModifierData> modifierData, Ref<ModifierEffect> modifierEffect, int limit) const;

  // For effects that wait for a signal.
  const Signal ListenerOnOwnTankShoot = NewSignal(), ListenerOnOwnTankGetShot = NewSignal();
  const Signal ListenerOnOpposingTankShoot = NewSignal(), ListenerOnOpposingTankGetShoot = NewSignal();
  const Signal ListenerOnMonsterSpawned = NewSignal(), ListenerOnMonsterKilled = NewSignal();
  const Signal ListenerOnScrapSpawned = NewSignal();
  /// The signal that this event fires; made on first use and kept.
  Signal ListenerGeneric(Ref<GameEvent> gameEvent);
  List<Signal> GetAllSignalListener() const;
  int GetEventListenerStackCountFromMod(Ref<ModifierData> data, Ref<ModifierEffectListener> effect) const;

  // What the icons show.
  Chain<void(Ref<ModifierData>, int current, int maximum)> OnModUpdateCounter;
  Chain<void(Ref<ModifierData>, float current, float maximum)> OnModUpdateFill;
  Chain<void(Ref<ModifierData>, int)> OnModUpdateStack;
  Chain<void(Ref<ModifierData>, bool)> OnModUpdateInEffect;
  Chain<void(Ref<ModifierData>)> OnModEffectActivated;
  void UpdateModsStatus();

 private:
  struct Activations {
    Ref<ModifierData> modifier;
    Ref<ModifierEffect> effect;
    int count = 0;
  };

  void OnEnabled() override;
  void OnStart() override;
  void OnLateUpdate() override { _activatedEffectThisFrame.Clear(); }
  void OnDisabled() override;
  void OnDestroyed() override { ClearModifier(); }

  Signal NewSignal() { return Make<ModifierControllerSignalListener>(Ref<ModifierController>(this)); }
  void HearTriggers(bool isHearing);
  Ref<GameEventTankShoot> ShootEvent(bool own) const;
  Ref<GameEventTankShoot> GetShotEvent(bool own) const;
  Ref<GameEventItemResInstanceData> SpawnProjectileEvent(bool own) const;
  template <class Trigger, class... Subject>
  void Dispatch(Trigger trigger, const Subject&... subject);
  void TryPairModifierOnTankController(Ref<ModifierOnTankController> onTankController);
  void RegisterUIModOnBattle(Ref<UIModIconOnBattleManager> uiModManager);
  void AddResearchedRelic();
  /// For what the host alone knows of.
  static void TellClients(const std::string& modifierID);
  void DisableAll(Ref<VariableModifiers> list);
  int IndexOfActivations(Ref<ModifierData> modifierData, Ref<ModifierEffect> modifierEffect) const;

  static inline GameLocal<List<Ref<ModifierController>>> _activeControllers;

  bool _isControllerForAlly = true;
  Ref<GameEventModifierData> _eventModifierActivated, _eventModifierDeactivated;
  WiredEvent<> _onModifierReset;  // after ClearModifier

  List<Ref<ModifierEffect>> _appliedEffects;
  bool _hasTracked = false;
  Map<Ref<GameEvent>, Signal> _effectOnGenericEvents;
  List<Activations> _activatedEffectThisFrame;
};

}  // namespace gearlock
