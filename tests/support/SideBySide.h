#pragma once
#include <deque>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "game/core/Core.h"

namespace gearlock {

/// Watches the screens and loudspeakers of a session's peers and tells, scene by scene, what one player saw or heard
/// and another did not.
class SideBySide {
 public:
  explicit SideBySide(int peers) : _peers(peers) {}

  /// Each frame, in the peer's game.
  void Watch(int peer);
  /// The differences without a known reason, in all scenes that are over for everybody; at the end in all. Each scene
  /// is told of once.
  std::string Tell(bool isEnd = false);

 private:
  struct Impression {
    std::string where;
    int first = 0;                // frames since the scene began
    int last = 0;                 // likewise
    float amount = 0;             // seconds, for each copy of a picture; times, for a sound
    int streak = 0, longest = 0;  // frames without a break
    float sizes = 0;              // of all looks
    int looks = 0;
    float Size() const { return looks > 0 ? sizes / looks : 0; }
  };
  struct Scene {
    std::string name;
    int begin = 0, end = -1;  // frames
    std::map<std::string, Impression> impressions;
  };
  struct Peer {
    int frame = 0;
    std::deque<Scene> scenes;
    std::set<std::string> sounds;  // that play
    std::string music;
    int musicBegin = 0;  // frame
  };

  void Look(Scene& scene, int frame);
  void Listen(Peer& peer, Scene& scene);
  std::string Compare(const Scene& host, const std::vector<const Scene*>& guests);

  std::vector<Peer> _peers;
  int _compared = 0;
  std::map<std::string, int> _explained;  // differences by their reason
};

}  // namespace gearlock
