#include "engine/scene/Game.h"

#include <algorithm>
#include <stdexcept>

#include "engine/asset/Assets.h"
#include "engine/asset/PreferenceStore.h"
#include "engine/math/Palette.h"
#include "engine/math/Random.h"
#include "engine/object/Heap.h"
#include "engine/object/Log.h"
#include "engine/scene/RoutineScheduler.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/System.h"
#include "engine/scene/Time.h"

namespace engine {

Random& Random::Current() { return Game::Current().Random(); }

namespace {

int& LocalCount() {
  static int count = 0;
  return count;
}

/// The program's systems in the order of their numbers.
const std::vector<SystemNode*>& SystemNodes() {
  static const std::vector<SystemNode*>& nodes = *[] {
    auto* found = new std::vector<SystemNode*>;
    for (SystemNode* node = SystemNode::first; node; node = node->next) found->push_back(node);
    std::stable_sort(found->begin(), found->end(), [](SystemNode* a, SystemNode* b) { return a->order < b->order; });
    for (size_t i = 0; i < found->size(); ++i) (*found)[i]->index = static_cast<int>(i);
    return found;
  }();
  return nodes;
}

}  // namespace

GameLocalBase::GameLocalBase() : _index(LocalCount()++) {}

GameLocalBase::Holder& GameLocalBase::Find(std::unique_ptr<Holder> (*make)(const GameLocalBase&)) const {
  auto& locals = Game::Current()._locals;
  if (static_cast<size_t>(_index) >= locals.size()) locals.resize(static_cast<size_t>(LocalCount()));
  std::unique_ptr<Holder>& local = locals[static_cast<size_t>(_index)];
  if (!local) local = make(*this);
  return *local;
}

SystemNode::SystemNode(int order, std::unique_ptr<System> (*create)())
    : order(order), create(create), index(0), next(first) {
  first = this;
}
int SystemNode::Count() { return static_cast<int>(SystemNodes().size()); }

Game::Scope::Scope(Game* game)
    : _previous(std::exchange(_current, game)), _previousLog(engine::Log::SetCurrent(game->_log.get())) {}
Game::Scope::~Scope() {
  _current = _previous;
  engine::Log::SetCurrent(_previousLog);
}

Game& Game::Current() {
  if (!_current) throw std::logic_error("no game is running here: use Game::Do");
  return *_current;
}

Game::Game(GameSettings settings)
    : _settings(std::move(settings)),
      _log(std::make_unique<engine::Log>(true)),
      _time(std::make_unique<engine::Time>()),
      _random(_settings.randomSeed ? std::make_unique<engine::Random>(_settings.randomSeed)
                                   : std::make_unique<engine::Random>()) {
  Scope scope(this);
  _preferences = std::make_unique<PreferenceStore>(_settings.preferenceFile);
  _assets = std::make_unique<AssetStore>(ContentIndex::Open(_settings.contentFolder));
  Palette::Begin(_settings.contentFolder);
  _routines = std::make_unique<RoutineScheduler>();
  _scenes = std::make_unique<SceneManager>();
  for (SystemNode* node : SystemNodes()) _systems.push_back(node->create());
  for (auto& system : _systems) system->OnGameStarted();
}

Game::~Game() {
  Scope scope(this);
  _scenes->UnloadAll();
  _routines.reset();
  for (size_t i = _systems.size(); i-- > 0;) _systems[i]->OnGameEnding();
  _locals.clear();
  _assets.reset();
  _scenes.reset();
  while (!_systems.empty()) _systems.pop_back();
  Palette::End(_settings.contentFolder);
}

Routine Game::StartRoutine(Routine routine) {
  Scope scope(this);
  _routines->Start(routine, nullptr);
  return routine;
}

void Game::Step(float seconds) {
  Scope scope(this);
  auto each = [&](auto step) {
    for (auto& system : _systems) {
      try {
        (system.get()->*step)();
      } catch (const std::exception& error) {
        LogError(std::string("Error in an engine service: ") + error.what());
      }
    }
  };
  _time->Advance(seconds);
  each(&System::SampleInput);
  each(&System::Receive);

  while (_time->physicsRest >= Time::kPhysicsStep - 1e-6) {
    _time->physicsRest = std::max(0.0, _time->physicsRest - Time::kPhysicsStep);
    _scenes->RunStarts();  // whoever is touched may rely on its children and neighbours
    _scenes->RunPhysicsSteps();
    each(&System::SimulatePhysics);
    _routines->RunPhysicsStep();
  }
  each(&System::MoveAgents);

  _scenes->RunStarts();
  each(&System::BeforeUpdates);
  _scenes->RunUpdates();
  each(&System::AdvanceTweens);
  _routines->RunFrame();
  each(&System::Animate);
  _scenes->RunLateUpdates();
  each(&System::Layout);
  each(&System::Draw);

  _routines->RunEndOfFrame();
  _scenes->EndFrame();
  each(&System::EndFrame);
  each(&System::Send);
  _scenes->FreeDead();
  _assets->FreeDead();
  constexpr uint64_t kFramesBetweenLooks = 60;
  if (_time->frame % kFramesBetweenLooks == 0) KeepHeapReady();
}

}  // namespace engine
