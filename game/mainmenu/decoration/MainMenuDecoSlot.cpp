/*
 * Picks an ornament when enabled, leaving out the names that other slots show at that moment. Once
 * it has one, enabling it again changes nothing; if none was found, the next enabling tries again.
 */
#include "engine/object/Describe.h"
#include "game/core/Core.h"
#include "game/mainmenu/decoration/MainMenuDecorationDatabase.h"

namespace gearlock {

/// Shows one earned ornament of its class that no other slot shows, and keeps it.
class MainMenuDecoSlot : public Component {
  ENGINE_CLASS(MainMenuDecoSlot, Component)

  void OnEnabled() override {
    if (_activeObject) return;
    List<std::string> shown;
    for (const Ref<MainMenuDecoSlot>& slot : SceneManager::FindAll<MainMenuDecoSlot>())
      if (slot->_activeObject) shown.Add(slot->_activeObject->Name());

    const std::string name = MainMenuDecorationDatabase::Get()->GetRandomValidPerClass(className, shown);
    const Ref<SceneObject> ornament = MainMenuDecorationDatabase::GetObjectPrefab(className, name);
    if (!ornament) return;
    _activeObject = Copy(ornament, {.parent = &GetObject()});
    // The other slots compare this name with the database's paths, so it must be exactly the
    // picked one.
    _activeObject->SetName(name);
  }

  std::string className;
  Ref<SceneObject> _activeObject;
};
DESCRIBE(MainMenuDecoSlot) { FIELDS(className); }

}  // namespace gearlock
