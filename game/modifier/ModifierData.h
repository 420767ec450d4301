#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

struct ModifierTierData;

ENGINE_ENUM(ModifierType, Machine, Mod, Level, AIMod);

/// Something that changes the rules for a side until the run ends: a relic, a curse, a machine, a faction's power.
/// Its texts are "<id>-name" and "<id>-desc".
class ModifierData : public DataAsset {
  ENGINE_CLASS(ModifierData, DataAsset)

 public:
  using Controller = ModifierEffect::Controller;
  using Effects = ModifierEffect::Effects;
  using Shot = ModifierEffect::Shot;

  void CheckContent(ContentFaults& faults) const override;
  /// The first tier when none has that id.
  static const ModifierTierData& GetTierData(int id);
  /// None for an unknown id.
  static Ref<ModifierData> LoadModifierByID(const std::string& id);
  /// By the weights of their tiers. One comes again only after all have come.
  static List<Ref<ModifierData>> GetRandomWithRarity(const List<Ref<ModifierData>>& sourceList, int getCount);
  static List<std::string> GetRandomWithRarity(const List<std::string>& sourceList, int getCount);

  /// The asset's name; a copy has the id of its original.
  std::string ID() const;
  std::string RawName() const { return ID() + "-name"; }
  std::string RawDescription() const { return ID() + "-desc"; }
  std::string ModifierName() const;
  std::string ModifierEnglishName() const;
  std::string ModifierDescription() const;
  void CopyValue(Ref<ModifierData> source) { iconName = source->iconName; }

  int Tier() const { return _tier; }
  ModifierType Type() const { return _type; }
  int MODStrengthValue() const { return _MODStrengthValue; }
  bool IsHidden() const { return _isHidden; }
  bool IsPermanent() const { return _isPermanent; }
  bool BuyableOnMissionStart() const { return _buyableOnMissionStart; }

  int Price() const;
  int ResearchPrice() const;
  /// May be negative.
  int StartingMissionPrice() const;
  float GetDropChance(int section) const;
  float GetMerchantDisplayedChance(int section) const;
  int GetResearchDisplayedDuration() const;
  /// What it gives at once when it is added.
  int GetMaxHealthAddition() const;

  /// Those of all lists, nested ones included.
  Effects GetAllModifierEffects() const;
  List<Ref<GameEvent>> GetAllEventRequiredByMOD() const;
  // The first effect that reports such a thing, if any.
  Ref<IModifierEffectBoolConditionHandler> TryGetBoolConditionHandler() const;
  Ref<IModifierEffectConditionRangeHandler> TryGetRangeConditionHandler() const;
  Ref<IModifierEffectCounterHandler> TryGetCounterHandler() const;
  Ref<IModifierEffectStackHandler> TryGetStackHandler() const;

  // The controller's triggers. "Ally" is the controller's own side.
  void OnAdded(Controller controller);
  void OnTankInitialized(Controller controller);
  void OnEnterStage(Ref<GameStage> stage, Controller controller);
  void OnTank(Ref<ModifierOnTankController> tankModifier, Controller controller);
  void OnBattleStart(Controller controller);
  void OnAllyShot(Shot itemData, Controller controller);
  void OnEnemyShot(Shot itemData, Controller controller);
  void OnAllyCreateProjectile(Shot itemData, Controller controller);
  void OnEnemyCreateProjectile(Shot itemData, Controller controller);
  void OnAllyGetShot(Shot itemData, Controller controller);
  void OnEnemyGetShot(Shot itemData, Controller controller);
  void OnMonsterSpawned(Ref<EnemyBehaviour> spawnedMonster, Controller controller);
  void OnMonsterKilled(Ref<EnemyBehaviour> monsterKilled, Controller controller);
  void OnBattleEnd(Controller controller);
  void OnRemoved(Controller controller);

  void ClearValue(Controller controller);
  /// Has every effect report. From registering on, each also does whenever one of its events is raised.
  void UpdateModStats(Controller controller, bool isRegistering, bool isUnregistering);

  std::string iconName;         // in Atlas_Modifier
  bool isGood = false;          // picks the background of its card
  bool IsChangeLayout = false;  // of the stages
  bool IsCurse = false;
  bool IsDraftable = false;        // listed by the developers' picker
  bool HasExtraStackInfo = false;  // its icon shows ExtraStackInfo when a battle starts
  int ExtraStackInfo = 0;
  bool OneTimeUse = false;  // acts when it is added, and is not kept

 private:
  struct ReportOnEvent {
    Controller controller;
    Ref<ModifierEffect> effect;
    Ref<GameEvent> event;
    Callback<void()> report;
  };

  template <class EntryPoint, class... Subject>
  void Run(const Effects& effects, EntryPoint entryPoint, Controller controller, const Subject&... subject);
  template <class Handler>
  Ref<Handler> FindHandler(bool (Handler::*isUsed)() const) const;
  void StartReporting(Ref<ModifierEffect> effect, Ref<GameEvent> event, Controller controller);
  void StopReporting(Ref<ModifierEffect> effect, Ref<GameEvent> event, Controller controller);

  int _tier = 0;
  ModifierType _type = ModifierType::Machine;
  int _additionalPrice = 0, _additionalResearchPrice = 0, _additionalStartingMissionPrice = 0;  // on top of the tier's
  int _MODStrengthValue = 0;
  bool _isPermanent = false;  // stays when its type is removed
  bool _isHidden = false;     // from the battle's icons and the lists of relics
  bool _buyableOnMissionStart = false;

  // Those about shots and boarders run on the host alone, the others on every peer.
  Effects FirstTimeEffects;  // when it is added
  Effects EffectFunctions;   // never run from here, but reset, asked and removed: for those inside listeners
  Effects EnterStageEffects, TankInitializedEffects;
  Effects AllyShotEffects, EnemyShotEffects;
  Effects AllyCreateProjectile, EnemyCreateProjectile;  // also what a split or a spawn makes in flight
  Effects AllyGetShotEffects, EnemyGetShotEffects;
  Effects BattleStartEffects, BattleEndEffect;
  Effects MonsterSpawnedEffects, MonsterKilledEffects;
  Effects OnTankEffect;     // when the tank's picture is made
  Effects OnRemovedEffect;  // like EffectFunctions
  bool _needClearOnBattleStart = false;

  List<ReportOnEvent> _reports;
};

}  // namespace gearlock
