#pragma once
#include "game/core/Core.h"

namespace gearlock {

class SaveDataGlobal;
class SaveView;

/// Saves and reloads the modules on and below its object. It ignores requests until start-up has prepared it.
/// Changes are also saved when its scene or the game ends, and when the game goes into the background.
class SaveController : public Component {
  ENGINE_CLASS(SaveController, Component)

 public:
  /// Collects the active modules, in the order of the hierarchy.
  void GetAllSaveData();
  const List<Ref<SaveDataGlobal>>& SaveData() const { return _saveData; }
  /// To be called when all modules are initialised.
  void Initialize();
  bool Initilized() const { return _initilized; }

  void SaveAll();
  // One module, without the indicator.
  void Save(Ref<SaveDataGlobal> saveData);
  void Save(std::string fileName);
  void ExecuteEventLoad();
  void ShowSaveView();

  /// Leaves its scene and takes the place of the one that did so before. It then saves what scenes without a
  /// controller change.
  void KeepAcrossScenes();
  /// Only modules that have changed, and without the indicator.
  void SaveChanges();

 private:
  void OnApplicationPause(bool isPaused) override;
  void OnDisabled() override;

  void SaveChangesQuietly();
  void SaveChangedModules();

  List<Ref<SaveDataGlobal>> _saveData;
  bool _initilized = false;
  Ref<SaveView> _view;
};

class SaveSynchronizer : public Component {
  ENGINE_CLASS(SaveSynchronizer, Component)
};

}  // namespace gearlock
