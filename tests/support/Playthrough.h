#pragma once
#include <deque>
#include <functional>
#include <set>

#include "engine/ui/Label.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "tests/support/Quartermaster.h"
#include "tests/support/Raider.h"
#include "tests/support/TestSession.h"

namespace gearlock {

/// Gives the current game the saved game of a folder in content/texts/Presets, before it starts.
void PlantPreset(const std::string& name);

/// Scripted players who play the campaign from the loading screen on, with gamepads alone.
class Playthrough {
 public:
  struct Settings {
    int players = 1;
    bool isOnline = false;  // a device each, on the bad line
    int seed = 1;
    int missions = 0;               // won ones, after which it stops; 0: up to the credits
    int runs = 40;                  // won or lost, after which it gives up
    bool playsTutorials = false;    // as at a first start: the opening, its lessons and all that follow
    bool cutsBattlesShort = false;  // each is won after a few seconds
    int missionsCutShort = 0;       // likewise, until so many are won
    bool playsRaidsOut = false;     // even then
    bool tellsOfFights = false;     // every ten seconds
    bool mayLeave = false;          // guests who miss a battle are no fault
    bool mayLag = false;            // likewise those who miss its start
    std::string tank;               // the one to take, once the crew owns it; none: any
    bool areNewcomers = false;      // who see the game for the first time
    bool areExperts = false;        // who never pause to think
    bool onlyFeed = false;          // the recycler, and do nothing else
    bool fightsByTouch = false;     // the first player of each device; menus still take a gamepad
    std::function<void()> prepare;  // in each game, before it starts
    /// In each game, a moment after something new has come on the screen of any.
    std::function<void(int device, const std::string& name)> onPicture;
    std::function<void()> onFrame;  // in the first game
    std::function<void(const std::string& line)> say = [](const std::string&) {};
    /// Before each frame, outside the games. False ends the play there.
    std::function<bool(Playthrough&)> goesOn = [](Playthrough&) { return true; };
  };

  explicit Playthrough(Settings settings);
  ~Playthrough() { _isOver = true; }
  /// What went wrong: an error in a log, peers that disagree, or a minute in which nothing happened. Empty when all
  /// went well.
  std::string Play();

  std::string FirstError();
  TestSession& Session() { return _session; }
  std::deque<ScriptedPlayer>& Players(int device) { return _devices[device].players; }
  /// From now on this device opens the rooms, and the others look for them.
  void LetHost(int device);

 private:
  /// One running game and the players in front of it.
  struct Device {
    std::deque<ScriptedPlayer> players;
    std::deque<Raider> raiders;  // the same, on foot
    bool isFighting = false;
    bool isDecided = false;      // the battle has just ended
    int frames = 0;              // since its fight began
    const char* held = nullptr;  // by the player whose turn it is
    int holder = 0, wait = 0;
    int coins = 0;            // before the battle: what it earns, guests learn only with its result
    List<std::string> notes;  // how each battle began and ended here
    std::string scene;
    std::set<std::string> seenTexts;  // in this scene
    std::string page;                 // of a tutorial
  };

  /// What the first device has seen of one.
  struct Battle {
    int health = 0, enemyHealth = 0;  // at its start
    int lastHealth = 0, damage = 0;   // what the crew mends gives health back
    int shots = 0, hits = 0, trash = 0, enemyShots = 0, boarders = 0;
    List<Ref<TankProjectileMidAirView>> broken;               // of the crew's shots, in the air
    int brokenLate = 0;                                       // in the last quarter of their way
    int firstTrouble = 0, lastTrouble = 0, longestQuiet = 0;  // frames; the quiet is that between two troubles
    int nearlyBeatenAt = 0, lateQuiet = 0;                    // with a third of the enemy's health left
    int aboard = 0, boarded = 0, boarderFrames = 0;           // each frame of each boarder
    int staggered = 0, blows = 0;                             // of the heroes, by whatever hit them
    List<std::pair<HeldItemData, int>> made;                  // shots, and when the recycler had made them
    int lastShotTook = 0;                                     // from the recycler to the enemy
    std::vector<float> frameTimes;                            // milliseconds
    std::string news;                                         // what the crew had never met before
  };

  void Hear(int device, const std::string& channel);
  void Act(int device);
  void Fight(int device);
  void UseMenus(int device);
  void Press(Device& device, int player, const char* button, int frames = 3);
  bool HeadFor(Device& device, std::string_view label);
  bool GatherCrew(int device);
  void WatchScreens();
  void TakePictures(const std::string& name);
  void NoteNews();
  void NoteTrouble();
  void NoteBoarders();
  void NoteBrokenShots();
  /// When each came out of the recycler.
  void NoteNewShots();
  void TellOfBattle(bool isWon);
  std::string ChooseDifficulty();
  std::string TellOfStandstill();
  std::string FirstDisagreement();
  bool IsDone() const;

  Settings _settings;
  bool _isOver = false;  // the games still raise channels while they close, after the devices have gone
  TestSession _session;
  std::deque<Device> _devices;
  Random _random;
  Quartermaster _quartermaster;

  List<Ref<Label>> _labels;  // on the screen of the device whose menus are being used
  int _host = 0;
  int _frame = 0, _lastNews = 0, _pictures = 0;
  int _runs = 0, _defeats = 0;
  int _missionsWon = 0, _defeatsBefore = 0;  // those before the mission that is being tried
  std::set<std::string> _met;                // stages, tanks, biomes, powers and boarders
  Battle _battle;
  std::string _sign;  // the faction's power that the map has announced for the battle
};

}  // namespace gearlock
