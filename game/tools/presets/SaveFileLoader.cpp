/*
 * Fills a dropdown with preset folders and, on request, replaces the stored progress by the texts
 * of the chosen one. Clearing and loading both end in RewriteSaveData, which encrypts the text and
 * hands it to the storage. The new data is only stored here; LoadSaveFile raises the event that
 * acts on it.
 */
#include "game/tools/presets/SaveFileLoader.h"

#include "engine/online/Application.h"
#include "engine/ui/DropDown.h"
#include "game/data/save/PlatformStorage.h"
#include "game/data/save/SaveDataGlobal.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

DESCRIBE(SaveFileLoader) {
  FIELDS(saveFileOptionsDropDown, gameplayExitTrigger, rootFolderPath, saveFolderLocations, _storage, _modules,
         _keptFiles);
  REQUIRED(saveFileOptionsDropDown);
  OPERATIONS(UpdateDropdownOptions, OverwriteSaveData, ClearProgress, LoadSaveFile);
}

void SaveFileLoader::OnWake() {
  // Returns before Instance is set, so other builds never register this object.
  if (!Application::Current().isDebugBuild) return Destroy(Ref(&GetObject()));
  Instance = this;
  UpdateDropdownOptions();
}

std::string SaveFileLoader::Encrypt(std::string data) { return SaveDataGlobal::Encrypt(std::move(data)); }

void SaveFileLoader::UpdateDropdownOptions() { SetOptions(*saveFileOptionsDropDown, saveFolderLocations); }

void SaveFileLoader::OverwriteSaveData() {
  const int index = saveFileOptionsDropDown->Value();
  if (index < 0 || index >= saveFolderLocations.Count()) return LogError("Invalid selection.");
  const std::string folder = rootFolderPath + "/" + saveFolderLocations[index];
  const List<Ref<TextAsset>> documents = AssetStore::LoadFolder<TextAsset>(folder);
  if (documents.IsEmpty()) return LogError("No files found in Resources/" + folder + ".");
  // Comes after the checks, so a bad selection or an empty folder keeps the stored progress, and
  // before the loop, which would otherwise have its texts blanked again.
  ClearProgress();
  for (const Ref<TextAsset>& document : documents) RewriteSaveData(document->Name(), document->text);
}

void SaveFileLoader::ClearProgress() {
  if (!_modules) return;
  for (const Ref<SaveDataGlobal>& module : _modules->FindAllBelow<SaveDataGlobal>(true))
    if (!_keptFiles.Contains(module->FileName())) RewriteSaveData(module->FileName(), "");
}

void SaveFileLoader::RewriteSaveData(const std::string& fileName, const std::string& newData) {
  if (_storage) _storage->SaveData(fileName, Encrypt(newData), {});
}

void SaveFileLoader::LoadSaveFile() { RaiseIfSet(gameplayExitTrigger); }

}  // namespace gearlock
