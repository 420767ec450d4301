/*
 * Fills the menu with up to two figures drawn at random from the unlocked characters. It clears
 * the earlier figures first, so it can be called again.
 */
#include "engine/object/Describe.h"
#include "game/core/Core.h"
#include "game/core/util/SmartRandom.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/definitions/CharacterData.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {

/// Lets two of the players' characters stand about, each in a place of their own.
class MainMenuCharacterController : public Component {
  ENGINE_CLASS(MainMenuCharacterController, Component)

 public:
  void SpawnCharacters();

 private:
  static constexpr int MAX_CHAR_MAIN_MENU = 2;
};
DESCRIBE(MainMenuCharacterController) { OPERATIONS(SpawnCharacters); }

void MainMenuCharacterController::SpawnCharacters() {
  DestroyChildren(&GetObject());
  const List<std::string>& ids = CharacterExtension::GetUnlockedCharacter()->UnlockedData;
  SmartRandom<std::string> draw(ids);
  List<int> takenPlaces;
  // There are as many draws as unlocked characters, and a rejected draw uses one up, so the loop
  // ends even if all share a place. Draws with places 1, 1 and 2 give the first and the third.
  for (int tries = 0; tries < ids.Count() && takenPlaces.Count() < MAX_CHAR_MAIN_MENU; ++tries) {
    const Ref<CharacterData> character = CharacterExtension::GetCharacter(draw.RandomPick());
    if (!character || takenPlaces.Contains(character->MainMenuPosition)) continue;
    // The place counts as taken before the figure is loaded.
    takenPlaces.Add(character->MainMenuPosition);
    const auto figure =
        AssetStore::Load<SceneObject>("CharPortrait/Main Menu Prefab/ui-main_menu-" + character->CharacterID());
    if (figure) Copy(figure, {.parent = &GetObject()});
  }
}

}  // namespace gearlock
