/*
 * Hands out saved data, and rids a list of empty ids when it is first asked for.
 */
#include "game/data/registry/SaveGameExtension.h"

#include "game/data/registry/SetQueries.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {

Ref<SaveGameProgression> SaveGameExtension::GetProgressionSave() { return SaveGameProgression::Get(); }

Ref<SaveGameStringsVariable> SaveGameExtension::WithoutEmptyIds(const AssetPath<SaveGameStringsVariable>& path) {
  Ref<SaveGameStringsVariable> list = path();
  // True just the first time a list comes by; a null list is passed on untouched.
  if (members::AddOnce(*_cleanedLists, list)) list->ClearEmptyData();
  return list;
}

}  // namespace gearlock
