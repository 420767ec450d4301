#pragma once
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/audio/AudioOutput.h"

namespace engine {

/// Decides which samples stay in memory: the music heard last, and the effects of this scene and the one before.
/// It learns a scene's effects by listening, and has them made beside the game as soon as the scene comes again.
class SampleKeeper {
 public:
  using Item = std::shared_ptr<const AudioItem>;
  static constexpr size_t kMusicKept = 3;  // pieces, of 5 to 10 MB each

  SampleKeeper(std::shared_ptr<const AudioCatalogue> catalogue, AudioOutput& output)
      : _catalogue(std::move(catalogue)), _output(output) {}

  /// Does nothing while the scene stays the same.
  void Enter(const std::string& scene);
  /// The scene plays the item.
  void Use(const Item& item, const std::string& scene);
  /// An effect that stays whatever the scene is.
  void Hold(const Item& item) { _held.insert(item); }

 private:
  std::shared_ptr<const AudioCatalogue> _catalogue;
  AudioOutput& _output;
  std::string _scene;
  std::map<std::string, std::set<Item>> _effectsOfScene;
  std::set<Item> _held;
  std::vector<Item> _heardMusic;  // latest last
};

}  // namespace engine
