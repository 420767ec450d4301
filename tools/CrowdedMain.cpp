// The program behind tools/crowded.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/online/Application.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/hud/BeltGap.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/stage/StageDataVariable.h"
#include "game/stage/hazards/HazardFreeze.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {
namespace {

constexpr char kHelp[] = R"(Usage: tools/crowded FOLDER [OPTION]... [MOMENT]...
Lets scripted players fight on every stage among boarders, fire, ice, rust and ink, and saves a picture of the most
crowded moment of each battle. The same battles look the same each time, so that a change can be judged by picture.
A text beside each picture tells what is to be seen there, and where: show somebody the picture, ask for the heroes,
the dangers, the gaps in the belts and the recipe that is half done, and compare.

  --players N    1 to 4 (default 4)
  --keys         the first player has the keyboard
  --touch        the first player has the touch screen
  --size WxH     of the pictures (default 1280x720)
  --seed N       other battles (default 1)
  --language L   English, Germany or France

Without a MOMENT it takes all ten:
)";

struct Moment {
  const char *name, *stage, *enemy;
  List<std::string> debuffs, boarders, relics;
};

const Moment kMoments[] = {
    {"workshop", "Workshop", "Rust Bucket", {"Burn"}, {"Mite", "Mite", "Boar"}, {"BeltSpeed", "Grease"}},
    {"greenhouse", "Greenhouse", "Dune Skipper", {"Ink", "Burn"}, {"Spider", "Mite", "Mite"}, {"Plating", "Magnet"}},
    {"foundry",
     "Foundry",
     "Dune Skipper",
     {"Burn", "Corrosive"},
     {"Boar", "Slinger", "Mite"},
     {"Kindling", "PowerBuff"}},
    {"icehouse", "Icehouse", "Avalanche", {"Freeze", "Ink"}, {"Hopper", "Spider", "Mite"}, {"Venom", "Rivets"}},
    {"portals", "Portal", "Avalanche", {"Burn", "Freeze"}, {"Mite", "Hopper", "Boar"}, {"Convoy"}},
    {"weights", "WeightLimit", "Rust Bucket", {"Corrosive", "Freeze"}, {"Slinger", "Mite", "Mite"}, {"Bounty"}},
    {"holograms", "Hologram", "Avalanche", {"Ink", "Corrosive"}, {"Spider", "Boar", "Mite"}, {"Opener", "Jam"}},
    {"trampolines", "Trampoline", "Dune Skipper", {"Burn", "Freeze"}, {"Hopper", "Hopper", "Mite"}, {"Tinder"}},
    {"recyclers", "Recycler", "Avalanche", {"Freeze", "Corrosive"}, {"Mite", "Boar", "Slinger"}, {"Compost"}},
    {"everything",
     "Workshop",
     "Avalanche",
     {"Burn", "Freeze", "Corrosive", "Ink"},
     {"Mite", "Boar", "Spider", "Slinger", "Hopper"},
     {"BeltSpeed", "Dodge", "Grease", "Plating", "Metronome", "Grudge", "Kindling", "Venom", "Rivets", "Magnet",
      "Compost", "Tinder", "Scrapyard", "Flywheel", "Convoy", "Bounty", "Opener", "Jam"}}};

struct Wishes {
  std::string folder;
  int players = 4, seed = 1, width = 1280, height = 720;
  bool hasKeys = false, hasTouch = false;
  std::string language = "English";
  List<std::string> moments;
};

/// How much there is to see at once.
int Crowd() {
  int crowd = EnemyBehaviourManager::ManagedEnemies().Count();
  crowd += std::min(6, SceneManager::FindAll<ChannelableComponent>().Count() / 2);
  for (const Ref<CharacterView>& hero : Crew()) {
    const std::string state = hero->stateMachine()->ActiveStateName();
    crowd += hero->IsHoldingItem() + 2 * (state == "Throwing") - 3 * hero->IsDead();
  }
  const Ref<SceneObject> gap = SceneManager::FindByName("Gap hints", true);
  if (gap && gap->IsActiveInHierarchy()) crowd += 4;
  const auto recipe = AssetStore::Load<ScrapColorQueue>("Game/Variable/Tank Battle/ProjectileScrapSet_OnQueue");
  return crowd + 4 * (recipe->scraps().Count() == 1);
}

/// Heroes, dangers, gaps and recipes, with their places in the picture.
std::string Truth(const Wishes& wishes) {
  std::string text;
  const auto tell = [&](const std::string& name, const Vector3& place) {
    const Vector3 share = Camera::Main()->WorldToViewportPoint(place);
    text += fmt::format("  {} at {:.0f}, {:.0f}\n", name, share.x * wishes.width, (1 - share.y) * wishes.height);
  };
  text += "heroes\n";
  for (const Ref<CharacterView>& hero : Crew())
    tell(fmt::format("{} {}{}", hero->PlayerNumber(), hero->GetID(), hero->IsDead() ? " (down)" : ""),
         hero->Position());
  text += "dangers\n";
  for (const Ref<EnemyBehaviour>& boarder : EnemyBehaviourManager::ManagedEnemies())
    if (boarder->IsActiveAndEnabled()) tell(boarder->GetEnemyName(), boarder->Position());
  for (const Ref<ChannelableComponent>& trouble : SceneManager::FindAll<ChannelableComponent>()) {
    const Ref<HazardFreeze> ice = trouble->Find<HazardFreeze>();
    const std::string name = trouble->GetObject().Name();
    if (!ice || ice->IsStanding()) tell(name.substr(0, name.find('(')), trouble->Position());
  }
  if (SceneManager::FindByName("Ink")->Find<ParticleSystem>()->ParticleCount() > 0) text += "  ink\n";
  const Ref<SceneObject> warning = SceneManager::FindByName("Gap hints", true);
  text += warning && warning->IsActiveInHierarchy() ? "the line is broken, belts are missing\n" : "the line is whole\n";
  for (const Ref<BeltGap>& gap : SceneManager::FindAll<BeltGap>())
    if (gap->IsOpen()) tell("gap", gap->Position());
  text += "recipes half done\n";
  const auto swallowed = AssetStore::Load<ScrapColorQueue>("Game/Variable/Tank Battle/ProjectileScrapSet_OnQueue");
  for (const auto& card : ProjectileBlueprintController::blueprintOnQueueSet()->Items())
    if (const auto filled = card->SlotsFilledBy(swallowed->scraps()); filled && !filled->IsEmpty())
      text += fmt::format("  {}\n", card->projectileInstance->initialData->GetEnglishName());
  return text;
}

void Afflict(const std::string& debuff) {
  for (const auto& side : SceneManager::FindAll<TankBuffController>())
    side->TryAddBuff(LoadData<TankBuff>("Buffs/" + debuff));
}

/// Neither tank falls, and what the moment is about comes anew before it is over.
void StirUp(const Moment& moment, int frame) {
  constexpr int kSecond = 60;
  for (const bool isEnemy : {false, true}) {
    const int most = TankData::GetTankMaxHealth(isEnemy)->Value();
    if (TankData::GetTankHealth(isEnemy)->Value() < most / 3) TankData::GetTankHealth(isEnemy)->SetValue(most / 2);
  }
  const int next = frame / (4 * kSecond);
  if (frame % (4 * kSecond) == 0) Afflict(moment.debuffs[next % moment.debuffs.Count()]);
  if (frame % (2 * kSecond) == 0 && EnemyBehaviourManager::ManagedEnemies().Count() < moment.boarders.Count())
    EnemyBehaviourManager::SpawnEnemyWithRandomPosition(
        moment.boarders[frame / (2 * kSecond) % moment.boarders.Count()], EnemyBehaviourManager::kBoardingPoint);
  if (frame % (6 * kSecond) == 5 * kSecond) {
    const List<BeltHome> belts = BeltHome::OfAllBelts();
    belts[frame / kSecond % belts.Count()].belt->TossToRandomPositon(6);
  }
}

void Photograph(const Moment& moment, const Wishes& wishes, Window& window) {
  TestGame game(WithContent(wishes.seed));
  Application::Current().systemLanguage = wishes.language;
  GameTextManager::LoadLanguage(wishes.language);
  RenderSystem::Current().SetWindow(&window);
  RenderSystem::Current().DrawEachFrame(false);
  ScriptedCrew crew(game, wishes.players, wishes.seed);
  if (wishes.hasTouch) crew.Player(0).thumbs.emplace();
  crew.Player(0).usesKeys = wishes.hasKeys;
  VariableGetter::GetDifficultyData()->ForceBattleDifficulty(3);
  TankData::GetEnemyTank()->SetTank(moment.enemy);
  StageDataVariable::Get()->ChangeGameStage(moment.stage);
  StageDataVariable::Get()->LockArena = true;
  bool hasBegun = false;
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasBegun = true; });
  SceneManager::Load("GameplayScene");
  game.Step(10);
  for (const std::string& relic : moment.relics) VariableGetter::GetAddModifierTrigger()->Raise(relic);
  if (!crew.PlayUntil([&] { return hasBegun; }, 30)) throw std::runtime_error("the battle did not begin");

  constexpr int kFrames = 25 * 60, kFirstLook = 8 * 60, kFramesBetweenLooks = 20;
  int most = 0;
  Picture picture;
  std::string truth;
  for (int frame = 0; frame < kFrames; ++frame) {
    StirUp(moment, frame);
    crew.Step();
    if (frame < kFirstLook || frame % kFramesBetweenLooks != 0) continue;
    const int crowd = Crowd();
    if (crowd <= most) continue;
    most = crowd;
    picture = RenderSystem::Current().TakePicture();
    truth = Truth(wishes);
  }
  SavePng(picture, fmt::format("{}/{}.png", wishes.folder, moment.name));
  std::ofstream(fmt::format("{}/{}.txt", wishes.folder, moment.name)) << truth;
  fmt::print("{}: {}\n", moment.name, most);
  std::fflush(stdout);
}

[[noreturn]] void EndWithHelp(int code) {
  std::string text = kHelp;
  for (const Moment& moment : kMoments) text += fmt::format("  {}\n", moment.name);
  fmt::print(code == 0 ? stdout : stderr, "{}", text);
  std::exit(code);
}

Wishes Read(int argc, char** argv) {
  Wishes wishes;
  for (int i = 1; i < argc; ++i) {
    const std::string option = argv[i];
    const auto value = [&] { return ++i < argc ? argv[i] : (EndWithHelp(2), ""); };
    if (option == "--players")
      wishes.players = std::atoi(value());
    else if (option == "--keys")
      wishes.hasKeys = true;
    else if (option == "--touch")
      wishes.hasTouch = true;
    else if (option == "--seed")
      wishes.seed = std::atoi(value());
    else if (option == "--language")
      wishes.language = value();
    else if (option == "--size") {
      if (std::sscanf(value(), "%dx%d", &wishes.width, &wishes.height) != 2) EndWithHelp(2);
    } else if (option.starts_with("--"))
      EndWithHelp(option == "--help" ? 0 : 2);
    else if (wishes.folder.empty())
      wishes.folder = option;
    else
      wishes.moments.Add(option);
  }
  if (wishes.folder.empty() || wishes.players < 1 || wishes.players > 4) EndWithHelp(2);
  return wishes;
}

}  // namespace
}  // namespace gearlock

int main(int argc, char** argv) {
  using namespace gearlock;
  const Wishes wishes = Read(argc, argv);
  std::filesystem::create_directories(wishes.folder);
  const auto window = Window::Open({.width = wishes.width, .height = wishes.height, .isHidden = true});
  for (const Moment& moment : kMoments)
    if (wishes.moments.IsEmpty() || wishes.moments.Contains(moment.name)) Photograph(moment, wishes, *window);
}
