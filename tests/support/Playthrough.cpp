#include "tests/support/Playthrough.h"

#include <fmt/ranges.h>

#include <ctime>
#include <numeric>

#include "engine/asset/PreferenceStore.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultySettingData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveDataGlobal.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"
#include "game/story/tutorial/GameplayTutorialModel.h"
#include "game/story/tutorial/TutorialController.h"
#include "tests/support/Texts.h"

namespace gearlock {

namespace {

constexpr int kSecond = 60;  // frames
constexpr int kPatience = 60 * kSecond, kLongestBattle = 20 * 60 * kSecond;

bool Shows(const List<Ref<Label>>& labels, std::string_view text) {
  return labels.Any([&](const Ref<Label>& label) { return label->GetText() == text; });
}

Vector2 MiddleOf(const SceneObject& control) {
  const Ref<Rectangle> area = control.Find<Rectangle>();
  return area ? area->LocalToScreen(area->LocalRect().Center()) : Vector2();
}

bool IsInALesson() { return TutorialExtension::GetPlayingTutorial().starts_with("Tutorial_Opening_"); }

bool IsAskedTo(std::string_view task) { return IsInALesson() && ShownTexts().find(task) != std::string::npos; }

/// A frame on the floor. A lesson asks for two things that nobody does by themselves.
void PlayOnTheFloor(ScriptedPlayer& player) {
  if (IsAskedTo("Run about")) return player.RunAbout();
  player.mindsTheAim = !IsInALesson() && !player.onlyFeeds;
  player.practice += !IsInALesson();
  player.aimsUp.reset();
  if (IsAskedTo("lever with")) player.aimsUp = !TankData::GetTankIsAimUp(false)->Value();
  player.Play();
}

/// Empty when no tutorial is open.
std::string OpenPage() {
  const Ref<GameplayTutorialController> tutorial = SceneManager::FindFirst<GameplayTutorialController>();
  const Shared<GameplayTutorialModel> model = tutorial ? tutorial->Model() : nullptr;
  return model && model->OpenPage() ? model->OpenPage()->Text : "";
}

bool IsRaiding() { return RoomName().starts_with("Hulk_"); }

std::string StateOfTheRaid() {
  if (!IsRaiding()) return {};
  std::string state = RoomName();
  for (const Ref<EnemyBehaviour>& foe : Glance().All<EnemyBehaviour>())
    state += fmt::format(" {}", foe->health->GetHealth());
  return state;
}

/// What every peer has to agree on, shortly after a fight has begun.
std::string StateOfTheRun(int coins) {
  List<std::string> modifiers;
  for (const Ref<ModifierData>& modifier : VariableGetter::GetAllyActiveModifier()->Modifiers())
    modifiers.Add(modifier->ID());
  std::ranges::sort(modifiers);
  return fmt::format("{} with {} of {} health, {} coins and [{}] against {} with {} in {}",
                     TankData::GetAllyTank()->GetTankID(), TankData::GetTankHealth(false)->Value(),
                     TankData::GetTankMaxHealth(false)->Value(), coins, fmt::join(modifiers, ", "),
                     TankData::GetEnemyTank()->GetTankID(), TankData::GetTankMaxHealth(true)->Value(), RoomName());
}

/// Where the time of a fight goes.
std::string StateOfTheFight() {
  return fmt::format("health {} and {} armour, enemy {} and {}, {} pieces of scrap, {} holes and fires",
                     TankData::GetTankHealth(false)->Value(), TankData::GetTankArmor(false)->Value(),
                     TankData::GetTankHealth(true)->Value(), TankData::GetTankArmor(true)->Value(),
                     ProjectileScrapSet::Variable()->ScrapCount(), Glance().All<ChannelableComponent>().Count());
}

/// What keeps a crew awake, besides boarders.
bool IsTrouble(const std::string& channel) {
  static const std::set<std::string> kTroubles = {"Tank Enemy Shoot Event", "TankAllyGetShot",
                                                  "Trigger_Gameplay_Floor_Damaged", "Trigger_Break_Conveyor"};
  return kTroubles.contains(channel);
}

int WonMissions() { return SaveGameExtension::GetCompletedMission()->UnlockedData.Count(); }

}  // namespace

void PlantPreset(const std::string& name) {
  for (const Ref<TextAsset>& document : AssetStore::LoadFolder<TextAsset>("Presets/" + name))
    Game::Current().Preferences().Set(document->Name(), SaveDataGlobal::Encrypt(document->text));
}

Playthrough::Playthrough(Settings settings)
    : _settings(std::move(settings)),
      _session(kBadLine, _settings.seed),
      _random(_settings.seed),
      _quartermaster(_settings.seed, _settings.tank) {
  _session.AddGames(_settings.isOnline ? _settings.players : 1, _settings.prepare, WithContent(_settings.seed * 10));
  for (int index = 0; index < _session.Count(); ++index)
    _session.On(index, [&] {
      Device& device = _devices.emplace_back();
      for (int id = 1; id <= (_settings.isOnline ? 1 : _settings.players); ++id)
        device.players.emplace_back(id, _settings.seed + index);
      for (ScriptedPlayer& player : device.players) {
        player.onlyFeeds = _settings.onlyFeed;
        player.mindsTheAim = player.worksMachines = !_settings.onlyFeed;
        player.mindsTheElements = !_settings.areNewcomers;
        player.thinkingFrames = _settings.areExperts ? 0 : kSecond;
        if (_settings.areNewcomers) player.newcomer.emplace();
        device.raiders.emplace_back(player);
      }
      GameEventRelayer::OnRelay() += [this, index](const std::string& channel) { Hear(index, channel); };
      if (index == 0)
        FactionExtension::GetAddModifierTrigger()->RegisterOnRaise([this](const std::string& id) { _sign = id; });
      if (index == 0)
        VariableGetter::GetEventTankEnemyGetShot()->RegisterOnRaise(
            [this](const Shared<ItemResourceInstanceData>& shot) {
              for (const auto& [made, frame] : _battle.made)
                if (made == shot->initialData) _battle.lastShotTook = _devices[_host].frames - frame;
            });
      // Guests have played before.
      TutorialExtension::IsEnableTutorialVariable()->SetValue(_settings.playsTutorials && index == 0);
      SceneManager::Load("LoadingScene");
    });
}

std::string Playthrough::Play() {
  for (; !_session.On(_host, [&] { return IsDone(); }) && _settings.goesOn(*this); ++_frame) {
    for (int device = 0; device < _session.Count(); ++device) _session.On(device, [&] { Act(device); });
    const std::clock_t start = std::clock();
    _session.Step();
    if (_devices[_host].isFighting)
      _battle.frameTimes.push_back(1000.0f * (std::clock() - start) / CLOCKS_PER_SEC / _session.Count());
    if (_settings.onFrame) _session.On(_host, _settings.onFrame);
    if (_frame % kSecond != 0) continue;

    WatchScreens();
    if (std::string error = FirstError(); !error.empty()) return error;
    if (std::string quarrel = FirstDisagreement(); !quarrel.empty()) return quarrel;
    if (_runs > _settings.runs) return fmt::format("{} runs were not enough", _settings.runs);
    if (_frame - _lastNews > kPatience || (_devices[_host].isFighting && _devices[_host].frames > kLongestBattle))
      return TellOfStandstill();
  }
  _settings.say(fmt::format("{} runs, {} defeats, {} minutes", _runs, _defeats, _frame / kSecond / 60));
  return FirstError();
}

void Playthrough::LetHost(int device) {
  _host = device;
  for (Device& each : _devices) each.notes.Clear();  // of battles with the one before
}

std::string Playthrough::TellOfStandstill() {
  TakePictures("stuck");
  std::string text = "nothing happens";
  for (int device = 0; device < _session.Count(); ++device)
    _session.On(device, [&] {
      text += fmt::format("\n{} shows: {}", SceneManager::ActiveName(), ShownTexts());
      if (!_devices[device].isFighting) return;
      for (const ScriptedPlayer& player : _devices[device].players) text += "\n" + player.Tell();
    });
  return text;
}

bool Playthrough::IsDone() const {
  const std::string& scene = _devices[_host].scene;
  if (scene == "CreditScene") return true;
  return _settings.missions > 0 && scene == "MainMenuScene" && WonMissions() >= _settings.missions;
}

std::string Playthrough::FirstError() {
  for (int device = 0; device < _session.Count(); ++device) {
    const Log& log = _session.Game(device)->Log();
    if (log.ErrorCount() == 0) continue;
    for (const LogEntry& entry : log.Entries())
      if (entry.level == LogLevel::Error) return fmt::format("device {}: {}", device + 1, entry.text);
  }
  return {};
}

/// Guests may lag behind the host by one note.
std::string Playthrough::FirstDisagreement() {
  const List<std::string>& hosts = _devices[_host].notes;
  for (int index = 0; index < _session.Count(); ++index) {
    if (index == _host || _session.IsDead(index)) continue;
    List<std::string>& guests = _devices[index].notes;
    if (_settings.mayLag || (_settings.mayLeave && !_session.On(index, Role::IsConnected))) guests = hosts;
    if (guests.Count() + 1 < hosts.Count()) return fmt::format("device {} has missed a battle", index + 1);
    if (const int last = std::min(guests.Count(), hosts.Count()) - 1; last >= 0 && guests[last] != hosts[last])
      return fmt::format("the host saw: {}\ndevice {} saw: {}", hosts[last], index + 1, guests[last]);
  }
  return {};
}

// Watching.

void Playthrough::Hear(int index, const std::string& channel) {
  if (_isOver) return;
  Device& device = _devices[index];
  if (channel == "Trigger_Gameplay_Start") {
    device.isFighting = true;
    device.frames = 0;
    device.players[0].thumbs.reset();
  }
  if (channel == "Trigger_Gameplay_GameOver_Start") {
    device.isFighting = false;
    device.isDecided = true;
  }
  if (channel.starts_with("Trigger_Gameplay_BattleEnd_") && Role::IsConnected()) device.notes.Add(channel);
  if (index != _host) return;
  if (channel == "Trigger_Gameplay_Start") {
    const int health = TankData::GetTankHealth(false)->Value();
    _battle = {.health = health, .enemyHealth = TankData::GetTankHealth(true)->Value(), .lastHealth = health};
    if (!_sign.empty() && !ModifierExtension::GetActiveFactionModifiers()->IsModifierActive(_sign)) _sign += " (no)";
  }
  _battle.shots += channel == "Tank Ally Shoot Event";
  _battle.hits += channel == "TankEnemyGetShot";
  _battle.enemyShots += channel == "Tank Enemy Shoot Event";
  _battle.trash += channel == "Trigger_Gameplay_Blueprint_Fail";
  if (IsTrouble(channel)) NoteTrouble();
  if (const int health = TankData::GetTankHealth(false)->Value(); health != _battle.lastHealth)
    _battle.damage += std::max(0, std::exchange(_battle.lastHealth, health) - health);
  if (_battle.nearlyBeatenAt == 0 && TankData::GetTankHealth(true)->Value() * 3 <= _battle.enemyHealth)
    _battle.nearlyBeatenAt = device.frames;
  if (channel == "Trigger_Gameplay_BattleEnd_True") TellOfBattle(true);
  if (channel == "Trigger_Gameplay_BattleEnd_False") TellOfBattle(false);
  if (channel == "Trigger_MainMenu_NewGame") {
    const std::string difficulty = ChooseDifficulty();
    _settings.say(fmt::format("run {}, minute {}: {} in {}{}, {} coins at home", ++_runs, _frame / kSecond / 60,
                              VariableGetter::GetCurrentMission()->Mission->MissionID(),
                              TankData::GetCurrentlySelectedTankNameVariable()->Value(),
                              difficulty == "Normal" ? "" : " on " + difficulty, MoneyRegulator().GetStockedMoney()));
  }
}

/// Who has lost a mission twice takes the advice that follows each defeat, until it is won.
std::string Playthrough::ChooseDifficulty() {
  if (const int won = WonMissions(); std::exchange(_missionsWon, won) != won) _defeatsBefore = _defeats;
  const std::string difficulty = _defeats - _defeatsBefore >= 2 ? "Easy" : "Normal";
  SaveGameSettingVariable::Get()->SetDifficulty(
      AssetStore::Load<DifficultySettingData>("DifficultySettingData/" + difficulty)->DifficultyValue);
  return difficulty;
}

void Playthrough::NoteNews() {
  const auto meet = [&](const std::string& name) {
    if (!name.empty() && _met.insert(name).second) _battle.news += (_battle.news.empty() ? "" : ", ") + name;
  };
  if (const Ref<GameStageData> stage = StageDataVariable::Get()->CurrentGameStageData()) meet(stage->Name());
  meet(TankData::GetEnemyTank()->GetTankID());
  meet(VariableGetter::GetCurrentBiomeID()->Value());
  for (const Ref<ModifierData>& power : ModifierExtension::GetActiveFactionModifiers()->Modifiers())
    if (power) meet(power->ID());
  const auto& boarders = GlobalConstant::instance()->activeEnemySet->items;
  for (const Ref<EnemyBehaviour>& boarder : boarders) meet(boarder->Name());
  if (boarders.Count() > std::exchange(_battle.boarders, boarders.Count())) NoteTrouble();
}

void Playthrough::NoteBoarders() {
  const int aboard = GlobalConstant::instance()->activeEnemySet->items.Count();
  _battle.boarderFrames += aboard;
  _battle.boarded += std::max(0, aboard - std::exchange(_battle.aboard, aboard));
  const auto staggered = static_cast<int>(
      std::ranges::count_if(Crew(), [](const Ref<CharacterView>& hero) { return hero->IsInState("Staggered"); }));
  _battle.blows += std::max(0, staggered - std::exchange(_battle.staggered, staggered));
}

void Playthrough::NoteNewShots() {
  for (const Ref<ItemResourceView>& shot : GlobalConstant::instance()->itemResActiveSet->items)
    if (shot && shot->GetData() &&
        !_battle.made.Any([&](const auto& known) { return known.first == shot->GetData()->currentData; }))
      _battle.made.Add({shot->GetData()->currentData, _devices[_host].frames});
}

void Playthrough::NoteBrokenShots() {
  for (const Ref<TankProjectileMidAirView>& shot : GlobalConstant::instance()->tpMidAirAllySet->projectiles) {
    if (!shot || !shot->IsDead() || _battle.broken.Contains(shot)) continue;
    _battle.broken.Add(shot);
    _battle.brokenLate += shot->Progress() > 0.75f;
  }
}

void Playthrough::NoteTrouble() {
  const int now = _devices[_host].frames;
  if (_battle.firstTrouble == 0) _battle.firstTrouble = _battle.lastTrouble = now;
  const int since = std::exchange(_battle.lastTrouble, now);
  _battle.longestQuiet = std::max(_battle.longestQuiet, now - since);
  if (_battle.nearlyBeatenAt > 0)
    _battle.lateQuiet = std::max(_battle.lateQuiet, now - std::max(since, _battle.nearlyBeatenAt));
}

void Playthrough::TellOfBattle(bool isWon) {
  std::vector<float> times = std::exchange(_battle.frameTimes, {});
  if (times.empty()) return;
  _defeats += !isWon;
  const int quietAtTheEnd = _devices[_host].frames - _battle.lastTrouble;
  NoteTrouble();  // its end
  std::ranges::sort(times);
  const Ref<GameStageData> stage = StageDataVariable::Get()->CurrentGameStageData();
  _settings.say(fmt::format(
      "  {:4} {:12} {:11} section {} {:3} s  health {:2} > {:2} (hit for {:2}), enemy {:3} > {:3}  shots "
      "{:2} ({:2} hits, {:2} trash, {:2} broken, {:2} of them near the enemy) to {:2}  boarders {:2} for {:4.1f} s, "
      "{:2} blows  "
      "trouble from {:2} s, quiet up to {:2} s, {:2} s near the end and {:2} s at the end  coins {:3}  "
      "last shot took {:.1f} s  "
      "frames {:.2f} ms, 99 of 100 under {:.2f}, longest {:.1f}  {}new: {}",
      isWon ? "won" : "lost", TankData::GetEnemyTank()->GetTankID(), stage ? stage->Name() : "",
      VariableGetter::GetCurrentSectionID()->Value(), _devices[_host].frames / kSecond, _battle.health,
      TankData::GetTankHealth(false)->Value(), _battle.damage, _battle.enemyHealth,
      TankData::GetTankHealth(true)->Value(), _battle.shots, _battle.hits, _battle.trash, _battle.broken.Count(),
      _battle.brokenLate, _battle.enemyShots, _battle.boarded,
      static_cast<float>(_battle.boarderFrames) / kSecond / std::max(_battle.boarded, 1), _battle.blows,
      _battle.firstTrouble / kSecond, _battle.longestQuiet / kSecond, _battle.lateQuiet / kSecond,
      quietAtTheEnd / kSecond, MoneyRegulator().Current(), static_cast<float>(_battle.lastShotTook) / kSecond,
      std::reduce(times.begin(), times.end()) / times.size(), times[times.size() * 99 / 100], times.back(),
      _sign.empty() ? "" : "power: " + std::exchange(_sign, {}) + "  ", std::exchange(_battle.news, {})));
}

/// Something has happened when the scene or its texts are new, or in a raid the room or the health of those in it.
void Playthrough::WatchScreens() {
  bool isWorthAPicture = false;
  for (int index = 0; index < _session.Count(); ++index)
    _session.On(index, [&] {
      Device& device = _devices[index];
      if (const std::string scene = SceneManager::ActiveName(); std::exchange(device.scene, scene) != scene)
        device.seenTexts.clear();
      if (!device.seenTexts.insert(ShownTexts() + StateOfTheRaid()).second) return;
      if (index == _host) _lastNews = _frame;
      isWorthAPicture |= !device.isFighting || device.seenTexts.size() % 20 == 0;
      if (const std::string page = OpenPage(); std::exchange(device.page, page) != page) isWorthAPicture = true;
    });
  if (isWorthAPicture) TakePictures(fmt::format("{:04}", ++_pictures));
}

void Playthrough::TakePictures(const std::string& name) {
  if (!_settings.onPicture) return;
  for (int index = 0; index < _session.Count(); ++index)
    _session.On(index, [&] { _settings.onPicture(index, name + "-" + SceneManager::ActiveName()); });
}

// Playing.

void Playthrough::Act(int index) {
  Device& device = _devices[index];
  if (!SceneManager::IsLoaded("GameplayScene")) {
    device.isFighting = false;
    device.coins = MoneyRegulator().Current();
  } else if (!SceneManager::FindFirst<CharacterView>()) {  // before anybody can lift one
    const List<BeltHome> belts = BeltHome::OfAllBelts();
    for (ScriptedPlayer& player : device.players) player.beltsToKeep = belts;
  }
  if (_settings.fightsByTouch && device.isFighting && !device.players[0].thumbs) {
    Thumbs::Send("lift", {}, 0);  // each battle has a stick of its own
    device.players[0].thumbs.emplace();
  }
  if (std::exchange(device.isDecided, false)) {
    // Both tanks fill the screen now: whoever fidgets is heard, and not seen.
    for (Raider& raider : device.raiders) raider.Rest();
    device.wait = 7 * kSecond;
  }
  if (device.wait > 0 && --device.wait > 0) return;
  if (const char* button = std::exchange(device.held, nullptr)) {
    device.players[device.holder].Pad().SetButton(button, false);
    device.wait = 20;
  } else if (device.isFighting) {
    Fight(index);
  } else {
    device.players[0].thumbs.reset();
    for (Raider& raider : device.raiders) raider.Rest();
    device.wait = 20;
    UseMenus(index);
  }
}

void Playthrough::Fight(int index) {
  Device& device = _devices[index];
  const bool isRaiding = IsRaiding();
  if (index == _host) {
    NoteBoarders();
    NoteBrokenShots();
    NoteNewShots();
    if (device.frames % kSecond == 0) NoteNews();
    if (_settings.tellsOfFights && device.frames % (10 * kSecond) == 0)
      _settings.say(
          fmt::format("    {:3} s: {}; {}", device.frames / kSecond, StateOfTheFight(), device.players[0].Tell()));
  }
  if (isRaiding) {
    for (Raider& raider : device.raiders) raider.Play();
  } else if (!RoomName().empty()) {
    for (ScriptedPlayer& player : device.players) PlayOnTheFloor(player);
  }
  if (device.frames == kSecond / 3 && Role::IsConnected()) device.notes.Add(StateOfTheRun(device.coins));

  ++device.frames;
  const bool isCutShort = _settings.cutsBattlesShort || WonMissions() < _settings.missionsCutShort;
  const bool isPlayedOut = IsInALesson() || (isRaiding && _settings.playsRaidsOut);
  if (index == _host && device.frames == 4 * kSecond && isCutShort && !isPlayedOut)
    SceneManager::FindFirst<GameplayManager>()->InstantWin();
}

void Playthrough::Press(Device& device, int player, const char* button, int frames) {
  device.holder = player;
  device.held = button;
  device.wait = frames;
  device.players[player].Pad().SetButton(button, true);
}

void Playthrough::UseMenus(int index) {
  Device& device = _devices[index];
  const Glance glance = Glance::AtPlayedScene();
  _labels = glance.All<Label>();
  if (Shows(_labels, "Gather your crew") && GatherCrew(index)) return;
  if (index != _host) {
    if (!Role::IsConnected() && _session.On(_host, Role::IsConnected) &&
        (HeadFor(device, "Quick join") || HeadFor(device, "Join a room")))
      return;
    // One whom the host has left in the middle of something reads it to its end.
    if (Role::IsConnected() || SceneManager::ActiveName() != "MainMenuScene") Press(device, 0, "a");
    return;
  }
  if (HeadFor(device, "Yes")) return;
  if (const auto [button, frames] = _quartermaster.Decide(glance); button) return Press(device, 0, button, frames);
  for (const char* label : {"Public room", _settings.isOnline ? "Host a room" : "Play on this device"})
    if (!CutsceneExtension::IsCutscenePlaying() && HeadFor(device, label)) return;
  const bool isOnASideMission = Shows(_labels, "Take this mission") && !Shows(_labels, "Story mission");
  if (isOnASideMission && _frame - _lastNews < 5 * kSecond) return Press(device, 0, "dpright");

  // Mostly the selected control is the way on. Where it has not been for a while, they look around, and in the end
  // leave.
  const bool looksAround = _frame - _lastNews > 8 * kSecond;
  Press(device, 0, looksAround ? List<const char*>{"a", "a", "a", "b", "dpright", "dpdown"}[_random.Range(0, 6)] : "a");
}

/// One press towards the button with this label, or on it. False when there is none.
bool Playthrough::HeadFor(Device& device, std::string_view text) {
  Ref<Button> button;
  for (const Ref<Label>& label : _labels)
    if (label->GetText() == text && !button) button = label->FindAbove<Button>();
  const Ref<SceneObject> selected = EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
  if (!button || !selected || selected->FindAbove<Canvas>() != button->FindAbove<Canvas>()) return false;
  const Vector2 way = MiddleOf(button->GetObject()) - MiddleOf(*selected);
  if (selected == &button->GetObject())
    Press(device, 0, "a");
  else if (std::abs(way.x) > std::abs(way.y))
    Press(device, 0, way.x > 0 ? "dpright" : "dpleft");
  else
    Press(device, 0, way.y > 0 ? "dpup" : "dpdown");
  return true;
}

/// Nobody gets ready before all are there.
bool Playthrough::GatherCrew(int index) {
  Device& device = _devices[index];
  if (_settings.isOnline && SceneManager::IsLoaded("OpeningScene")) return false;  // the host learns alone
  if (_settings.isOnline) {
    int awaited = 0;
    for (int other = 0; other < _session.Count(); ++other) awaited += !_session.IsDead(other);
    return !Role::IsConnected() || Matchmaker::Instance->Runner()->ActivePlayers().Count() < awaited;
  }
  const int seated = VariableGetter::GetActivePlayerDataSet()->ActivePlayerCount();
  const auto isReady = [](const Ref<Label>& label) { return label->GetText() == "Ready!"; };
  const int ready = static_cast<int>(std::ranges::count_if(_labels, isReady));
  if (seated < _settings.players)
    Press(device, seated, "a");
  else if (ready < seated)
    Press(device, ready, Shows(_labels, "Already taken") && _random.Range(0, 2) == 0 ? "dpright" : "a");
  return true;
}

}  // namespace gearlock
