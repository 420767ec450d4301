/*
 * Connects four buttons to switches for trying out heroes and enemies; each click flips a flag and
 * rewrites the button's caption. The attack-loop flag is kept here and written into the weapons,
 * while the other three are flipped directly in the shared CharacterParameterData and
 * GlobalConstant. The canvases start hidden, and the scene can show them through SetCanvasOn.
 */
#include "game/tools/TestCanvasDebuger.h"

#include "engine/ui/Button.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

DESCRIBE(TestCanvasDebuger) {
  FIELDS(isAttackLooping, attackLoopToggle, skidAnimationToggle, enemyStaggerToggle, skillPrepRegenMana, playerWeapons,
         canvases);
  REQUIRED(attackLoopToggle, skidAnimationToggle, enemyStaggerToggle, skillPrepRegenMana);
  OPERATIONS(SetCanvasOn);
}

// Returns the new value, so a caller can flip and pick the caption in one step.
static bool Flip(bool& flag) { return flag = !flag; }

void TestCanvasDebuger::OnStart() {
  attackLoopToggle->onClick += {this, &Self::OnAttackLoop};
  skidAnimationToggle->onClick += {this, &Self::OnSkid};
  enemyStaggerToggle->onClick += {this, &Self::OnStagger};
  skillPrepRegenMana->onClick += {this, &Self::OnSkillPrepMana};
  SetCanvasOn(false);
}

void TestCanvasDebuger::SetCanvasOn(bool isOn) {
  for (const Ref<SceneObject>& canvas : canvases) canvas->SetActive(isOn);
}

void TestCanvasDebuger::OnAttackLoop() {
  SetCaption(*attackLoopToggle, Flip(isAttackLooping) ? "3HitCombo" : "AttkLoop");
  List<Ref<Weapon>> weapons = playerWeapons;
  // With no weapons set, the scene is searched at each click. A weapon that appears later keeps
  // its own flag until the next click.
  if (playerWeapons.IsEmpty())
    for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>())
      weapons.AddRange(hero->GetObject().FindAllBelow<Weapon>(true));
  for (const Ref<Weapon>& weapon : weapons) weapon->isAttackLooping = isAttackLooping;
}

void TestCanvasDebuger::OnSkid() {
  const bool isOn = Flip(CharacterParameterData::instance()->isSkiddingShown);
  SetCaption(*skidAnimationToggle, isOn ? "DisableSkid" : "EnableSkid");
}

void TestCanvasDebuger::OnStagger() {
  const bool isOn = Flip(GlobalConstant::instance()->isEnemyStaggerable);
  SetCaption(*enemyStaggerToggle, isOn ? "StaggerEnemyOff" : "StaggerEnemyOn");
}

void TestCanvasDebuger::OnSkillPrepMana() {
  const bool isOn = Flip(CharacterParameterData::instance()->isSkillPreppingFillMana);
  // This caption names the state now in force, whereas those for skid and stagger name what the
  // next click will do.
  SetCaption(*skillPrepRegenMana, isOn ? "SP Regen Mana" : "SP No Regen");
}

}  // namespace gearlock
