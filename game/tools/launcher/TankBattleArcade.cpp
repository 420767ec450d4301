/*
 * Fills a battle set-up screen and writes the choices straight into shared variables, so
 * StartBattle has little left to gather. Data runs in a loop: a widget's handler changes the
 * projectile bank, the modifiers or the biome, and the events that OnEnabled listens to then
 * redraw the buttons, so changes made elsewhere show up too. Picking the player's tank resets the
 * loadout and the modifiers, while picking the enemy's rebuilds the difficulty presets.
 * StartBattle fills up the health, gives a hero to players without one and changes the scene.
 */
#include "game/tools/launcher/TankBattleArcade.h"

#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/BiomeVariable.h"
#include "game/data/definitions/DifficultyDistributionSettingVariable.h"
#include "game/data/definitions/DifficultyScaleSettingVariable.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/scenes/SceneTransitionController.h"
#include "game/stage/StageDataVariable.h"
#include "game/tools/ToolWidgets.h"
#include "game/tools/debug/DebuggerListView.h"

namespace gearlock {

DESCRIBE(TankBattleArcade) {
  FIELDS(playerTankDropdown, enemyTankDropdown, tankDatabase, startBattleButton, sceneTransition,
         battleDifficultySlider, battleDifficultyText, _difficultyDistributionSetting, difficultyScaleSetting,
         isDifficultyScalledToggle, difficultyTemplateButtons, modifierTemplateButton);
  FIELDS(projectileSelectionButtons, projectileDropdownButtons, modifierDropdownButton, biomeDropdown,
         _projectileFolder, biomeColor, allBiomeIDs, stageListView, activePlayers, _heroes, playerSelectionStart,
         playerSelectionFinish, playerJoinButton, tutorialPlaying);
  // sceneTransition is left out because StartBattle has a fallback for it. The hero and biome
  // lists are left out too, and the code that reads them checks for empty ones.
  REQUIRED(playerTankDropdown, enemyTankDropdown, tankDatabase, startBattleButton, battleDifficultySlider,
           battleDifficultyText, difficultyScaleSetting, isDifficultyScalledToggle, difficultyTemplateButtons,
           modifierTemplateButton);
  REQUIRED(projectileDropdownButtons, modifierDropdownButton, biomeDropdown, biomeColor, stageListView, activePlayers,
           playerSelectionStart, playerSelectionFinish, playerJoinButton, tutorialPlaying);
  OPERATIONS(OnJoiningClosed);
}

namespace {

ItemResDataBankVar& Bank() { return *VariableGetter::GetCurrentCurrentProjectileBank(); }
VariableModifiers& Modifiers() { return *VariableGetter::GetAllyActiveModifier(); }

/// A drop-down tells only of changes, so one that adds things rests on a prompt.
void SetOffers(DropDown& dropDown, const std::string& prompt, List<std::string> offers) {
  // The prompt takes index 0 and moves each offer up by one, so handlers must subtract 1 from the
  // index they get.
  offers.Insert(0, prompt);
  SetOptions(dropDown, offers);
}

}  // namespace

void TankBattleArcade::OnEnabled() {
  WhileEnabled(Bank().OnAdd, {this, &Self::OnPlayerProjectileChange});
  WhileEnabled(Bank().OnRemove, {this, &Self::OnPlayerProjectileChange});
  WhileEnabled(Modifiers().OnValueChange, {this, &Self::OnModifierChange});
  WhileEnabled(VariableGetter::GetCurrentBiomeID()->OnValueChange(), {this, &Self::OnBiomeChange});
}

// InitializeTanks does more than fill its drop-downs: it applies both picks, so a loadout and
// modifiers left from before are replaced as soon as the screen starts.
void TankBattleArcade::OnStart() {
  InitializeLoadout();
  InitializeModifiers();
  InitializePlace();
  InitializeTanks();
  InitializeDifficulty();
  playerJoinButton->onClick += {this, &Self::TogglePlayerJoinButton};
  startBattleButton->onClick += {this, &Self::StartBattle};
  tutorialPlaying->SetValue("");
  // The lobby offers the unlocked ones, and no saved game has been read.
  for (const std::string& hero : _heroes) CharacterExtension::GetUnlockedCharacter()->Unlock(hero, true);
}

// Tanks

void TankBattleArcade::InitializeTanks() {
  tankList = tankDatabase->GetIDList();
  SetOptions(*playerTankDropdown, tankList);
  SetOptions(*enemyTankDropdown, tankList);
  // IndexOf gives -1 for a tank that is not in the list, and max turns that into the first entry.
  // The value is set without notice and before the handlers are attached, so each pick is applied
  // just once, by the two calls at the end.
  playerTankDropdown->SetValueWithoutNotice(std::max(0, tankList.IndexOf(TankData::GetAllyTank()->GetTankID())));
  enemyTankDropdown->SetValueWithoutNotice(std::max(0, tankList.IndexOf(TankData::GetEnemyTank()->GetTankID())));
  playerTankDropdown->onValueChanged += {this, &Self::SetAllyTank};
  enemyTankDropdown->onValueChanged += {this, &Self::SetEnemyTank};
  SetAllyTank(playerTankDropdown->Value());
  SetEnemyTank(enemyTankDropdown->Value());
}

// Starts the player's side afresh: effects, modifiers and projectiles of the previous tank go
// first, then those of the new one come in. Were the clearing done later, it would take away what
// the new tank brings. Projectiles and modifiers picked by hand are lost as well.
void TankBattleArcade::SetAllyTank(int tankIdx) {
  // The controllers undo the effects; emptying the list alone would leave them in force.
  VariableGetter::GetEventTrigger("Trigger_GameplayEvent_ClearModifier")->Raise();
  Modifiers().Clear();
  Bank().Clear();
  TankData::GetAllyTank()->SetTank(tankList[tankIdx]);
  TankData::GetCurrentlySelectedTankNameVariable()->SetValue(tankList[tankIdx]);
  // The lookup follows SetTank so that it finds the new tank. If there is none, the bank and the
  // modifiers stay empty and the maximum health keeps its earlier value.
  const Ref<TankVariable> tank = TankData::GetAllyTank()->TankVariable();
  if (!tank) return;
  TankData::GetTankMaxHealth(false)->SetValue(tank->StartingPlayerHealth());
  for (const Ref<ItemResourceData>& projectile : tank->PlayerStartingProjectiles) Bank().AddNewProjectile(projectile);
  for (const std::string& id : tank->TankMODs()) VariableGetter::GetAddModifierTrigger()->Raise(id);
}

// The presets are built from the enemy's own AI entries, so they have to be rebuilt after SetTank.
void TankBattleArcade::SetEnemyTank(int tankIdx) {
  TankData::GetEnemyTank()->SetTank(tankList[tankIdx]);
  InitializeDifficultyTemplateButton();
}

// Difficulty

void TankBattleArcade::InitializeDifficulty() {
  VariableGetter::GetDifficultyData()->SetDistributionSetting(_difficultyDistributionSetting);
  // The slider shows the stored difficulty without notice, so opening the screen does not force a
  // difficulty that nobody chose.
  battleDifficultySlider->SetValueWithoutNotice(VariableGetter::GetDifficultyData()->CurrentBattleDifficulty);
  battleDifficultySlider->onValueChanged += {this, &Self::SetBattleDifficulty};
  ShowDifficulty();
  isDifficultyScalledToggle->SetOnWithoutNotice(VariableGetter::GetIsDifficultyScaleEnemyAI()->Value());
  isDifficultyScalledToggle->onValueChanged +=
      [](bool isScale) { VariableGetter::GetIsDifficultyScaleEnemyAI()->SetValue(isScale); };
}

void TankBattleArcade::InitializeDifficultyTemplateButton() {
  DestroyObjects(enemyDifficultyButtons);
  const auto addPreset = [this](int section, const char* kind, bool isHardEnemy, bool isBoss) {
    // Captures by value, because the section and the two flags are gone by the time the button is
    // clicked. The player count is read at the click instead, so players who join later are
    // counted.
    const auto apply = [=, this] {
      SetBattleDifficulty(difficultyScaleSetting->GetDifficultyPrediction(section, activePlayers->ActivePlayerCount(),
                                                                          isHardEnemy, isBoss));
      // The stored ID is one above the section on the button: the preset for section 2 stores 3.
      VariableGetter::GetCurrentSectionID()->SetValue(section + 1);
    };
    enemyDifficultyButtons.Add(
        AddButton(difficultyTemplateButtons, FormatPattern("{0} {1}", section, kind), {this, apply}));
  };

  // The old buttons are already destroyed here, so an enemy without data leaves no presets rather
  // than those of the tank before it.
  const Ref<TankVariable> enemy = TankData::GetEnemyTank()->TankVariable();
  if (!enemy) return;
  List<int> sections;
  for (const TankAI& ai : enemy->AI) {
    // Several AI entries may share a section, but each section gets one set of three buttons.
    // Entries for sections 1, 1 and 2 give six buttons.
    if (sections.Contains(ai.Section())) continue;
    sections.Add(ai.Section());
    addPreset(ai.Section(), "normal", false, false);
    addPreset(ai.Section(), "tempered", true, false);
    addPreset(ai.Section(), "boss", false, true);
  }
}

// Serves both the slider and the presets. A preset changes the stored value and the text but does
// not move the slider.
void TankBattleArcade::SetBattleDifficulty(float difficulty) {
  VariableGetter::GetDifficultyData()->ForceBattleDifficulty(difficulty);
  ShowDifficulty();
}

void TankBattleArcade::ShowDifficulty() {
  const float difficulty = VariableGetter::GetDifficultyData()->CurrentBattleDifficulty;
  // Rounds to one decimal: 3.14 becomes 31.4, then 31, then 3.1. A tie goes to the even digit.
  battleDifficultyText->SetText(GeneralText(RoundHalfEven(difficulty * 10) / 10));
}

// The loadout

void TankBattleArcade::InitializeLoadout() {
  // Each handler keeps its own copy of i, which is the slot in the projectile bank that the button
  // stands for.
  for (int i = 0; i < projectileSelectionButtons.Count(); ++i)
    projectileSelectionButtons[i]->onClick += {this, [this, i] { DisplayProjectileSelectDropdown(i); }};
  _allProjectile = AssetStore::LoadFolder<ItemResourceData>(_projectileFolder);
  SetOffers(*projectileDropdownButtons, "Put in this slot…", NamesOf(_allProjectile));
  projectileDropdownButtons->onValueChanged += {this, &Self::OnProjectileDropdownPressed};
  projectileDropdownButtons->SetActive(false);
}

// Redraws all slots from the bank, whichever projectile came or went; the argument is ignored, so
// DisplayProjectileSelectDropdown can call it without one.
void TankBattleArcade::OnPlayerProjectileChange(Ref<ItemResourceData>) {
  const List<Ref<ItemResourceData>>& owned = Bank().Value();
  for (int i = 0; i < projectileSelectionButtons.Count(); ++i) {
    // With <= one empty slot follows the filled ones, to add a projectile in. With two owned and
    // four buttons, the first two show pictures, the third is empty and the fourth is hidden.
    projectileSelectionButtons[i]->SetActive(i <= owned.Count());
    const Ref<AtlasUIPicker> picture = projectileSelectionButtons[i]->FindBelow<AtlasUIPicker>(true);
    picture->ChangeSprite(i < owned.Count() ? owned[i]->MidAirSpriteName : "");
    picture->GetImage()->SetEnabled(i < owned.Count());
    picture->GetObject().SetLocalScale(Vector3::One() * (i == currenctSelectedProjecitleIdx ? 1.2f : 1));
  }
}

void TankBattleArcade::DisplayProjectileSelectDropdown(int projectileIndex) {
  // The slot is stored before the redraw, which enlarges the selected picture to 1.2 and sets the
  // others back to 1.
  currenctSelectedProjecitleIdx = projectileIndex;
  OnPlayerProjectileChange();
  projectileDropdownButtons->SetActive(true);
}

void TankBattleArcade::OnProjectileDropdownPressed(int selectedOptionIdx) {
  // Going back to the prompt makes the next pick a change even if it is the same projectile.
  // Without notice, this reset does not call the handler again with index 0, which would read
  // entry -1 below.
  projectileDropdownButtons->SetValueWithoutNotice(0);
  const int slot = currenctSelectedProjecitleIdx;
  // A filled slot is emptied first, so the pick replaces its projectile. The empty slot at the end
  // has an index equal to the count, fails the test and just gains one.
  if (slot >= 0 && slot < Bank().Value().Count()) Bank().RemoveProjectile(Bank().Value()[slot]);
  // Takes off the prompt: option 3 is _allProjectile[2].
  Bank().AddNewProjectile(_allProjectile[selectedOptionIdx - 1]);
}

// Modifiers

void TankBattleArcade::InitializeModifiers() {
  List<std::string> offers;
  // The offers keep the order of Values, because OnModifierDropdownClick finds the modifier by its
  // index there. Leaving one out here would shift all that follow.
  for (const std::string& id : VariableGetter::GetAllRelics()->Values)
    offers.Add(id + GameTextManager::GetTextValue(id + "-name"));
  SetOffers(*modifierDropdownButton, "Add a modifier…", offers);
  modifierDropdownButton->onValueChanged += {this, &Self::OnModifierDropdownClick};
}

// Keeps a pool of buttons that grows but never shrinks. If five modifiers drop to three, the last
// two buttons are hidden and used again later.
void TankBattleArcade::OnModifierChange(Ref<ModifierData>) {
  const List<Ref<ModifierData>>& active = Modifiers().Modifiers();
  // A button is bound to a position and not to a modifier, so its handler stays right when the
  // list changes and the button is reused.
  for (int i = modifierButtons.Count(); i < active.Count(); ++i)
    modifierButtons.Add(CopyBeside(modifierTemplateButton))->onClick += {this, [this, i] { RemoveModifierIdx(i); }};
  for (int i = 0; i < modifierButtons.Count(); ++i) {
    modifierButtons[i]->SetActive(i < active.Count());
    if (i < active.Count()) modifierButtons[i]->FindBelow<AtlasUIPicker>(true)->ChangeSprite(active[i]->iconName);
  }
}

void TankBattleArcade::OnModifierDropdownClick(int selected) {
  modifierDropdownButton->SetValueWithoutNotice(0);
  DebuggerAddModifierView::Grant(VariableGetter::GetAllRelics()->Values[selected - 1]);
}

void TankBattleArcade::RemoveModifierIdx(int idx) {
  // The index is looked up at the click. Buttons beyond the active modifiers are hidden, which
  // keeps it in range.
  DebuggerAddModifierView::Revoke(Modifiers().Modifiers()[idx]->ID());
}

// Biome and stage

void TankBattleArcade::InitializePlace() {
  const auto choose = [this](int index) { VariableGetter::GetCurrentBiomeID()->SetValue(allBiomeIDs[index]); };
  SetOptions(*biomeDropdown, allBiomeIDs);
  biomeDropdown->SetValueWithoutNotice(std::max(0, allBiomeIDs.IndexOf(VariableGetter::GetCurrentBiomeID()->Value())));
  biomeDropdown->onValueChanged += {this, choose};
  // Applies the shown entry, so that the biome variable agrees with the drop-down even when its
  // old value was not in the list and index 0 stood in for it. An empty list leaves the variable
  // alone.
  if (!allBiomeIDs.IsEmpty()) choose(biomeDropdown->Value());
  stageListView->OnValueChange += {this, &Self::OnStageChange};
}

void TankBattleArcade::OnBiomeChange() {
  // An ID without a biome leaves the previous colour.
  if (const Ref<BiomeVariable> biome = BiomeVariable::GetBiome(VariableGetter::GetCurrentBiomeID()->Value()))
    biomeColor->SetColor(biome->BiomeColor);
}

void TankBattleArcade::OnStageChange(std::string stageSelected) {
  // The entry for none keeps the current stage and only lifts the lock; another entry changes the
  // stage and locks the arena to it.
  const bool isForced = stageSelected != DebuggerListView::kNone;
  if (isForced) StageDataVariable::Get()->ChangeGameStage(stageSelected);
  StageDataVariable::Get()->LockArena = isForced;
}

// Setting out

void TankBattleArcade::TogglePlayerJoinButton() {
  // Flips first, so the flag tells what the press has just asked for: the first press makes it
  // true and raises playerSelectionStart.
  isPlayerCanJoin = !isPlayerCanJoin;
  EventSystem::ClearFocus();  // or the press that joins would click the button again
  (isPlayerCanJoin ? playerSelectionStart : playerSelectionFinish)->Raise();
}

void TankBattleArcade::StartBattle() {
  // The current health is filled from the maximum that SetAllyTank stored for the chosen tank.
  TankData::GetTankHealth(false)->SetValue(TankData::GetTankMaxHealth(false)->Value());
  // Players who already have a character keep it, but still use up a turn. With heroes A and B and
  // three players, of whom the second has chosen, the first and the third both get A.
  for (int i = 0; i < activePlayers->items.Count() && !_heroes.IsEmpty(); ++i)
    if (activePlayers->items[i]->usedCharacter().empty())
      activePlayers->items[i]->SetUsedCharacter(_heroes[i % _heroes.Count()]);
  SetActive(false);
  (sceneTransition ? sceneTransition : *SceneTransitionController::Instance)->VersusTransitionByName("GameplayScene");
}

}  // namespace gearlock
