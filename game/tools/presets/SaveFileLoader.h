#pragma once
#include "game/core/Core.h"

namespace engine {
class DropDown;
}  // namespace engine

namespace gearlock {

class GameEvent;
class PlatformStorage;

/// Replaces the stored progress by a preset: a folder of texts, each named after the save module whose document it is.
/// Only development builds have it.
class SaveFileLoader : public Component {
  ENGINE_CLASS(SaveFileLoader, Component)

 public:
  static inline GameLocal<Ref<SaveFileLoader>> Instance;

  static std::string Encrypt(std::string data);

  void SetPlatformStorage(Ref<PlatformStorage> storage) { _storage = storage; }
  void UpdateDropdownOptions();
  /// What the chosen preset has no text for starts afresh.
  void OverwriteSaveData();
  void ClearProgress();
  void RewriteSaveData(const std::string& fileName, const std::string& newData);
  void LoadSaveFile();

 private:
  void OnWake() override;

  Ref<DropDown> saveFileOptionsDropDown;
  Ref<GameEvent> gameplayExitTrigger;
  std::string rootFolderPath;
  List<std::string> saveFolderLocations;
  Ref<PlatformStorage> _storage;
  Ref<SceneObject> _modules;     // a template with all save modules
  List<std::string> _keptFiles;  // those of them that are no progress
};

}  // namespace gearlock
