#pragma once
#include "game/data/definitions/NPCData.h"
#include "game/tools/debug/DebuggerData.h"

namespace engine {
class DropDown;
class Label;
}  // namespace engine

namespace gearlock {

class GameEventString;
class HeroList;
class MissionSingle;
class ModifierData;
class StageCandidateVariable;
class TankVariable;

/// A debug panel with a sorted list behind "None". It is filled when enabled; the scene calls Apply.
class DebuggerListView : public Component {
  ENGINE_CLASS(DebuggerListView, Component)

 public:
  static inline const std::string kNone = "None";

  virtual void Apply() {}

 protected:
  /// Keeps the chosen option if it is still there.
  void SetList(List<std::string> names);
  /// "None" for an empty text.
  void SetCurrentActive(const std::string& text);
  /// Empty for "None".
  std::string Chosen() const;

 private:
  Ref<Label> _currentActive;  // optional
  Ref<DropDown> _dropdown;
};

class DebuggerEnemyListView : public DebuggerListView {
  ENGINE_CLASS(DebuggerEnemyListView, DebuggerListView)

 public:
  void Apply() override;

 private:
  void OnEnabled() override;
  void OnDestroyed() override {
    if (_data) _data->ClearSelected();
  }

  Ref<DebuggerEnemyData> _data;
  List<Ref<TankVariable>> _listEnemy;
};

class DebuggerHeroListView : public DebuggerListView {
  ENGINE_CLASS(DebuggerHeroListView, DebuggerListView)

 public:
  void Apply() override;

 private:
  void OnEnabled() override;
  void OnDestroyed() override {
    if (_data) _data->ClearSelected();
  }
  void ShowChoice();

  Ref<DebuggerHeroData> _data;
  Ref<HeroList> _listHeroes;
};

/// Its choice becomes the current mission.
class DebuggerMissionListView : public DebuggerListView {
  ENGINE_CLASS(DebuggerMissionListView, DebuggerListView)

 public:
  void Apply() override;

  Chain<void(std::string)> OnValueChange;  // with "None" too

 private:
  void OnEnabled() override;
  void OnDestroyed() override {
    if (_data) _data->ClearSelected();
  }

  Ref<DebuggerStringData> _data;
  List<Ref<MissionSingle>> _allMissions;
};

class DebuggerStageListView : public DebuggerListView {
  ENGINE_CLASS(DebuggerStageListView, DebuggerListView)

 public:
  void Apply() override;

  Chain<void(std::string)> OnValueChange;  // with "None" too

 private:
  void OnEnabled() override;
  void OnDestroyed() override {
    if (_data) _data->ClearSelected();
  }

  Ref<DebuggerStringData> _data;
  Ref<StageCandidateVariable> _listStage;
};

/// Gives the players a relic or a machine, or takes it.
class DebuggerAddModifierView : public DebuggerListView {
  ENGINE_CLASS(DebuggerAddModifierView, DebuggerListView)

 public:
  // On the clients of a host too. Without a channel the game's own is raised.
  static void Grant(const std::string& id, Ref<GameEventString> channel = {});
  static void Revoke(const std::string& id, Ref<GameEventString> channel = {});

  void Add();
  void Remove();
  /// The id of the first offered modifier with this id or name, else empty.
  std::string findIndex(const std::string& text) const;

 private:
  void OnEnabled() override;

  Ref<GameEventString> _addModifierTrigger, _removeModifierTrigger;
  List<Ref<ModifierData>> _listCanUseModifier;
};

}  // namespace gearlock
