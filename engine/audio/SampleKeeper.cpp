#include "engine/audio/SampleKeeper.h"

namespace engine {

void SampleKeeper::Enter(const std::string& scene) {
  if (scene == _scene) return;
  const bool isNew = !_effectsOfScene.contains(scene);  // it may want any
  const std::set<Item>& before = _effectsOfScene[std::exchange(_scene, scene)];
  const std::set<Item>& now = _effectsOfScene[scene];
  for (const Item& item : _catalogue->Items()) {
    if (item->IsMusic()) continue;
    for (const auto& clip : item->clips) {
      if (isNew || now.contains(item))
        _output.Prepare(clip, false);
      else if (!before.contains(item) && !_held.contains(item))
        clip->Forget();
    }
  }
}

void SampleKeeper::Use(const Item& item, const std::string& scene) {
  Enter(scene);
  if (!item->IsMusic()) {
    _effectsOfScene[scene].insert(item);
    return;
  }
  std::erase(_heardMusic, item);
  _heardMusic.push_back(item);
  if (_heardMusic.size() <= kMusicKept) return;
  for (const auto& clip : _heardMusic.front()->clips) clip->Forget();
  _heardMusic.erase(_heardMusic.begin());
}

}  // namespace engine
