/*
 * Small debug panels that work independently: they restore health, damage enemies, spawn monsters,
 * fire shots, tie a toggle to a variable and show the difficulty. Those with buttons connect them
 * in OnStart, while the toggle and the difficulty panel read their data in OnEnabled, so each
 * opening shows fresh values. Their effects go through shared variables, an event or calls on the
 * enemies and their manager.
 */
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/Toggle.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

// The debug panels that have no list behind "None".

class DebuggerHealthView : public Component {
  ENGINE_CLASS(DebuggerHealthView, Component)

  void OnStart() override { _restoreButton->onClick += {this, &Self::RestoreHealth}; }
  // Sets rather than adds, so a value above the maximum comes down to it.
  void RestoreHealth() { _currentHealth->SetValue(_maxHealth->Value()); }

  Ref<IntVariable> _currentHealth, _maxHealth;
  Ref<Button> _restoreButton;
};

DESCRIBE(DebuggerHealthView) {
  FIELDS(_currentHealth, _maxHealth, _restoreButton);
  // RestoreHealth and OnStart use these three without a null check, so they must be set in the
  // scene.
  REQUIRED(_currentHealth, _maxHealth, _restoreButton);
}

class DebuggerKillAllMonsterView : public Component {
  ENGINE_CLASS(DebuggerKillAllMonsterView, Component)

  void OnStart() override { _restoreButton->onClick += {this, &Self::KillAllMonster}; }

  // Deals one huge hit instead of destroying the objects, so what happens next is up to
  // TryGetDamaged. Enemies that appear after the click are not touched.
  void KillAllMonster() {
    for (const Ref<EnemyBehaviour>& enemy : SceneManager::FindAll<EnemyBehaviour>())
      if (enemy) enemy->TryGetDamaged(1'000'000);
  }

  Ref<Button> _restoreButton;
};

DESCRIBE(DebuggerKillAllMonsterView) {
  FIELDS(_restoreButton);
  REQUIRED(_restoreButton);
}

class DebuggerMonsterSpawnView : public Component {
  ENGINE_CLASS(DebuggerMonsterSpawnView, Component)

  void OnStart() override {
    // The option's text is later passed on as the name to spawn, so it must stay the name of the
    // asset.
    SetOptions(*_listMonsterDropdown, NamesOf(AssetStore::LoadFolder<SceneObject>("Enemy")));
    _spawnButton->onClick += {this, [this] { Spawn(false); }};
    _spawnBossButton->onClick += {this, [this] { Spawn(true); }};
  }

  // Both buttons use the same starting point and differ only in the boss flag. An empty option
  // text, as with an empty folder, spawns nothing.
  void Spawn(bool isAsBoss) {
    constexpr Vector3 kTrailStart{48, -3, 31};
    if (const std::string name = _listMonsterDropdown->ValueText(); !name.empty())
      EnemyBehaviourManager::SpawnEnemyWithRandomPosition(name, kTrailStart, isAsBoss);
  }

  Ref<DropDown> _listMonsterDropdown;
  Ref<Button> _spawnButton, _spawnBossButton;
};

DESCRIBE(DebuggerMonsterSpawnView) {
  FIELDS(_listMonsterDropdown, _spawnButton, _spawnBossButton);
  REQUIRED(_listMonsterDropdown, _spawnButton, _spawnBossButton);
}

/// Fires as a cannon would.
class DebuggerShotView : public Component {
  ENGINE_CLASS(DebuggerShotView, Component)

  static constexpr int kUp = 0, kDown = 1;

  void OnStart() override {
    List<std::string> names = NamesOf(AssetStore::LoadFolder<ItemResourceData>(_projectileFolder));
    // Sorting is possible because GetSelectedItem goes by the option's text and not by its index.
    names.Sort();
    SetOptions(*_listProjectile, names);
    _shotUpButton->onClick += {this, [this] { Shoot(GetSelectedItem(), kUp); }};
    _shotDownButton->onClick += {this, [this] { Shoot(GetSelectedItem(), kDown); }};
    if (_shotAutoWin) _shotAutoWin->onClick += {this, [this] { Shoot(_autoWinProjectile, kUp); }};
  }

  // Loads the asset afresh at each click. With the default folder, an option "Shell" gives the
  // path "TankBattle/ItemResourceData/Shell", so the option's text must match the asset's name.
  Ref<ItemResourceData> GetSelectedItem() const {
    return AssetStore::Load<ItemResourceData>(_projectileFolder + "/" + _listProjectile->ValueText());
  }

  void Shoot(Ref<ItemResourceData> projectile, int direction) {
    // Covers both a selection that could not be loaded and an auto-win projectile that was never
    // set.
    if (!projectile) return;
    // Each shot gets an instance of its own. Its direction is set before the event is raised, so
    // that listeners find it complete.
    const auto shot = Make<ItemResourceInstanceData>(projectile);
    shot->SetInitialAirShotDirection(direction);
    _tankShotEvent->Raise(shot);
  }

  std::string _projectileFolder = "TankBattle/ItemResourceData";
  Ref<DropDown> _listProjectile;
  Ref<ItemResourceData> _autoWinProjectile;
  Ref<GameEventTankShoot> _tankShotEvent;
  Ref<Button> _shotUpButton, _shotDownButton, _shotAutoWin;
};

DESCRIBE(DebuggerShotView) {
  FIELDS(_projectileFolder, _listProjectile, _autoWinProjectile, _tankShotEvent, _shotUpButton, _shotDownButton,
         _shotAutoWin);
  // The auto-win button and its projectile may be missing: OnStart checks for the one and Shoot
  // for the other.
  REQUIRED(_listProjectile, _tankShotEvent, _shotUpButton, _shotDownButton);
}

/// Ties the toggle beside it to a variable.
class DebuggerToggle : public Component {
  ENGINE_CLASS(DebuggerToggle, Component)

  void OnEnabled() override {
    // Write does not check the variable, so without one it is not connected and the toggle changes
    // nothing here.
    if (!_variable) return;
    // Set without notice, so that showing the value does not write it back.
    Find<Toggle>()->SetOnWithoutNotice(_variable->Value());
    // OnEnabled runs at each opening; a plain add would connect Write again every time.
    Find<Toggle>()->onValueChanged.AddOnce({this, &Self::Write});
  }

  void Write(bool isOn) { _variable->SetValue(isOn); }

  Ref<BoolVariable> _variable;
};

DESCRIBE(DebuggerToggle) {
  FIELDS(_variable);
  // OnEnabled relies on this when it uses Find<Toggle>() without a null check.
  REQUIRES(Toggle);
}

/// The run's difficulty, as it was when the panel opened.
class DebuggerWorldView : public Component {
  ENGINE_CLASS(DebuggerWorldView, Component)

  void OnEnabled() override {
    // Copied into the labels once per opening; a change made while the panel is open shows only
    // after it is enabled again.
    const Vector2 range = _difficultyData->SectionDifficultyRange;
    _currentDifficulty->SetText(FormatPattern("Current Difficulty : {0}", _difficultyData->CurrentBattleDifficulty));
    _currentSectionDifficulty->SetText(FormatPattern("Section Difficulty : {0} - {1}", range.x, range.y));
    _bossMinDifficuly->SetText(FormatPattern("Boss Difficulty : {0}", _difficultyData->SectionBossMinDifficulty));
  }

  Ref<DifficultyVariable> _difficultyData;
  Ref<Label> _currentDifficulty, _currentSectionDifficulty, _bossMinDifficuly;
};

DESCRIBE(DebuggerWorldView) {
  FIELDS(_difficultyData, _currentDifficulty, _currentSectionDifficulty, _bossMinDifficuly);
  REQUIRED(_difficultyData, _currentDifficulty, _currentSectionDifficulty, _bossMinDifficuly);
}

/// Erases nothing: the scene SavePresets does that, and asks first.
class DebuggerDeleteSave : public Component {
  ENGINE_CLASS(DebuggerDeleteSave, Component)

  void Complete() {}
};

// The scene can still call Complete, but the call has no effect.
DESCRIBE(DebuggerDeleteSave) { OPERATIONS(Complete); }

}  // namespace gearlock
