/*
 * Declares the battle set-up screen, whose widgets and assets are described fields and whose
 * working state is the last few members. Much of that state is tied together by index: a drop-down
 * reports a number, and the handlers turn it into a tank, projectile, modifier or biome through a
 * list in the same order. Such a list must not be reordered once its drop-down is filled.
 */
#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class DropDown;
class Image;
class Label;
class Slider;
class Toggle;
}  // namespace engine

namespace gearlock {

class DebuggerStageListView;
class DifficultyDistributionSettingVariable;
class DifficultyScaleSettingVariable;
class GameEvent;
class ItemResourceData;
class ModifierData;
class PlayerDataSet;
class SceneTransitionController;
class StringVariable;
class TankVariableDatabase;

/// Sets up a battle without a run. Every choice goes at once into the assets that the battle reads.
class TankBattleArcade : public Component {
  ENGINE_CLASS(TankBattleArcade, Component)

 public:
  void SetBattleDifficulty(float difficulty);
  void TogglePlayerJoinButton();
  /// For a lobby that has closed by itself.
  void OnJoiningClosed() { isPlayerCanJoin = false; }
  void StartBattle();

 private:
  void OnEnabled() override;
  void OnStart() override;

  void InitializeTanks();
  // The index counts in tankList, as it does for SetEnemyTank.
  void SetAllyTank(int tankIdx);
  void SetEnemyTank(int tankIdx);

  void InitializeDifficulty();
  // Called for each new enemy tank, the first time before InitializeDifficulty.
  void InitializeDifficultyTemplateButton();
  void ShowDifficulty();

  void InitializeLoadout();
  void OnPlayerProjectileChange(Ref<ItemResourceData> = {});
  void DisplayProjectileSelectDropdown(int projectileIndex);
  void OnProjectileDropdownPressed(int selectedOptionIdx);

  void InitializeModifiers();
  void OnModifierChange(Ref<ModifierData> = {});
  void OnModifierDropdownClick(int selected);
  void RemoveModifierIdx(int idx);

  void InitializePlace();
  void OnBiomeChange();
  void OnStageChange(std::string stageSelected);

  Ref<DropDown> playerTankDropdown, enemyTankDropdown;
  Ref<TankVariableDatabase> tankDatabase;
  Ref<Button> startBattleButton;
  Ref<SceneTransitionController> sceneTransition;  // else the game's
  Ref<Slider> battleDifficultySlider;
  Ref<Label> battleDifficultyText;
  Ref<DifficultyDistributionSettingVariable> _difficultyDistributionSetting;
  Ref<DifficultyScaleSettingVariable> difficultyScaleSetting;
  Ref<Toggle> isDifficultyScalledToggle;
  Ref<Button> difficultyTemplateButtons, modifierTemplateButton;
  // The position of a button is its slot in the projectile bank. More projectiles than buttons are
  // not shown.
  List<Ref<Button>> projectileSelectionButtons;
  Ref<DropDown> projectileDropdownButtons, modifierDropdownButton, biomeDropdown;  // the first two begin with a prompt
  std::string _projectileFolder = "TankBattle/ItemResourceData";
  Ref<Image> biomeColor;
  List<std::string> allBiomeIDs;
  Ref<DebuggerStageListView> stageListView;
  Ref<PlayerDataSet> activePlayers;
  List<std::string> _heroes{"Brenic"};  // dealt out to the players in turn
  Ref<GameEvent> playerSelectionStart, playerSelectionFinish;
  Ref<Button> playerJoinButton;
  Ref<StringVariable> tutorialPlaying;

  // Whether joining is open. Both the button and a lobby that closes by itself must keep it up to
  // date, or the next press would raise the wrong event.
  bool isPlayerCanJoin = false;
  List<std::string> tankList;
  // Drop-down option n stands for entry n - 1, because of the prompt.
  List<Ref<ItemResourceData>> _allProjectile;
  // Stays -1 until a slot is clicked, and may equal the number of owned projectiles when the empty
  // slot is chosen.
  int currenctSelectedProjecitleIdx = -1;
  List<Ref<Button>> modifierButtons, enemyDifficultyButtons;
};

}  // namespace gearlock
