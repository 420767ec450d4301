#include "tests/support/WayFinder.h"

#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScreenLock.h"
#include "game/character/CharacterView.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/support/Texts.h"

namespace gearlock {

static bool Reads(const Ref<SceneObject>& control, const char* textId) {
  const Ref<Label> label = control ? control->FindBelow<Label>() : nullptr;
  return label && label->GetText() == GameTextManager::GetText(textId);
}

void WayFinder::Play(bool isFighting) {
  WatchHeroes(isFighting);
  if (--_wait > 0) return;
  if (std::exchange(_isHolding, false)) {
    _desk.LetGo();
    _wait = 3;
    return;
  }
  _pressesInVain = _seenTexts.insert(ShownTexts()).second && !isFighting ? 0 : _pressesInVain + 1;
  Press(Choose(isFighting));
}

WayFinder::Deed WayFinder::Choose(bool isFighting) {
  _wait = 2;
  if (PauseExtension::GetIsControllerDisconnectedVariable()->Value()) return _random.Range(0, 2) == 0 ? Confirm : Back;
  const Ref<SceneObject> selected = EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
  if (ShownTexts().find(GameTextManager::GetText("pause-guest")) != std::string::npos) return Back;
  if (const Ref<SceneObject> question = SceneManager::FindByName("Give up");
      question && question->IsActiveInHierarchy())
    return Back;
  if (selected && selected->IsActiveInHierarchy() && !ScreenLock::IsLockedOut(*selected)) {
    for (const char* name : {"Buttons/Play", "Menu/Resume"})
      if (const Ref<SceneObject> top = SceneManager::FindByName(name); top && selected->Parent() == top->Parent())
        return selected == top ? Confirm : Up;
    if (Reads(selected, "confirmation-no") && _random.Range(0, 8) > 0) return _random.Range(0, 2) == 0 ? Left : Right;
    if (Reads(selected, "confirmation-yes")) return Confirm;
  }
  if (*zuEventMonitor::IsUISetting && _random.Range(0, 4) > 0) return Back;
  const Ref<WorldMapController> map = WorldMapController::Instance;
  if ((isFighting || (map && map->IsWaitingForDirection())) && _random.Range(0, 3) > 0) {
    _wait = 14;
    return SomeDirection();
  }
  const int luck = _pressesInVain < 8 ? 0 : _random.Range(0, 8);
  return luck < 4 ? Confirm : luck < 5 ? Back : SomeDirection();
}

void WayFinder::Press(Deed deed) {
  constexpr const char* kKeys[] = {"Return", "Escape", "Up", "Down", "Left", "Right"};
  constexpr const char* kButtons[] = {"a", "b", "dpup", "dpdown", "dpleft", "dpright"};
  const int pad = _presses++ / 5 % (_desk.PadCount() + 1);
  if (pad == _desk.PadCount())
    _desk.SetKey(kKeys[deed], true);
  else
    _desk.Pad(pad)->SetButton(kButtons[deed], true);
  _isHolding = true;
}

void WayFinder::WatchHeroes(bool isFighting) {
  if (!isFighting) _walked = 0;
  const auto before = std::exchange(_heroPlaces, {});
  if (!isFighting || !_isHolding) return;
  for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>()) {
    if (hero->network_char) continue;
    _heroPlaces.Set(hero, hero->Position());
    _walked += Distance(hero->Position(), before.Get(hero, hero->Position()));
  }
}

}  // namespace gearlock
