/*
 * Keeps save documents as entries of the game's preference store, with the file name as key.
 * Saving and loading call back before they return, so a caller must be ready for its callback at
 * once.
 */
#include "game/data/save/PlatformStorage.h"

#include "engine/asset/PreferenceStore.h"
#include "engine/scene/Game.h"

namespace gearlock {

DESCRIBE(PlatformStorage) {}
DESCRIBE(PS4Storage) {}
DESCRIBE(SwitchStorage) { FIELDS(mountName, saveDataSize); }
DESCRIBE(XboxStorage) {}

void PS4Storage::SaveData(const std::string& fileName, const std::string& saveText, Callback<void()> OnFinished) {
  Game::Current().Preferences().Set(fileName, saveText);
  OnFinished();
}

void PS4Storage::LoadData(const std::string& fileName, TextCallback onFinished) {
  LogInfo("Load" + fileName);
  if (!onFinished) return;
  const std::optional<std::string> text = Game::Current().Preferences().Get(fileName);
  LogInfo("[VANTOR] Load Save data: " + text.value_or(""));
  onFinished(text);
}

void PS4Storage::KeepAside(const std::string& fileName) {
  PreferenceStore& store = Game::Current().Preferences();
  const std::optional<std::string> text = store.Get(fileName);
  if (!text) return;
  std::string key = fileName + ".damaged";
  // Takes the first free key, so earlier copies survive: if "a.damaged" exists, the next copy
  // becomes "a.damaged2".
  for (int copy = 2; store.Has(key); ++copy) key = fmt::format("{}.damaged{}", fileName, copy);
  store.Set(key, *text);
  // The original goes only after its copy is set.
  store.Delete(fileName);
}

}  // namespace gearlock
