/*
 * Stores the ornaments by class and picks a random one whose requirements are met and whose name
 * isn't in use. The picked name, together with its class, then leads to the template in the asset
 * folders.
 */
#include "game/mainmenu/decoration/MainMenuDecorationDatabase.h"

#include "engine/object/Describe.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/util/RandomItem.h"

namespace gearlock {

DESCRIBE(MainMenuDecorationDatabase) {
  FIELDS(itemListPerClass);
  OPERATIONS(AutoPopulateDatabase);
}

bool MainMenuDecoData::IsUnlockable() const { return GameplayEvent::IsMatch(ListRequirements); }

// Class "lamp" and name "blue" load "MainMenuDeco/lamp/blue".
Ref<SceneObject> MainMenuDecorationDatabase::GetObjectPrefab(const std::string& className,
                                                             const std::string& objectName) {
  return AssetStore::Load<SceneObject>(ROOT_PATH + className + "/" + objectName);
}

// An unknown class gives an empty name too, just like a class with nothing left to show.
std::string MainMenuDecorationDatabase::GetRandomValidPerClass(const std::string& className,
                                                               const List<std::string>& usedNames) const {
  const int index = itemListPerClass.FindIndex([&](const auto& entry) { return entry.className == className; });
  if (index < 0) return "";
  List<std::string> names;
  for (const MainMenuDecoData& item : itemListPerClass[index].itemList)
    if (item.IsUnlockable() && !usedNames.Contains(item.path)) names.Add(item.path);
  return names.IsEmpty() ? "" : RandomItem(names);
}

// Only adds. Entries already listed keep their requirements, and a second run adds no duplicates.
// New entries start with no requirements.
void MainMenuDecorationDatabase::AutoPopulateDatabase() {
  for (MainMenuDecoDatabaseClass& entry : itemListPerClass)
    for (const Ref<SceneObject>& found : AssetStore::LoadFolder<SceneObject>(ROOT_PATH + entry.className))
      if (!entry.itemList.Any([&](const MainMenuDecoData& item) { return item.path == found->Name(); }))
        entry.itemList.Add({found->Name()});
}

}  // namespace gearlock
