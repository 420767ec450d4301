#pragma once
#include "engine/object/Struct.h"
#include "game/core/AssetPath.h"

namespace gearlock {

struct RumbleData {
  std::string _id;
  float _level = 0;     // 0..1
  float _duration = 0;  // seconds
  ENGINE_STRUCT(RumbleData, _id, _level, _duration)
};

class RumbleDatabase : public DataAsset {
  ENGINE_CLASS(RumbleDatabase, DataAsset)

 public:
  ASSET(RumbleDatabase, Get, "Variable/Input/Database_Rumble");

  /// Both 0 for an unknown id.
  std::pair<float, float> GetLevelAndDuration(std::string_view id) const;

 private:
  List<RumbleData> _datas;
};

/// Shakes the controllers of joined players: those with the given ids (from 1), or all without a list.
class Rumble {
 public:
  static void Vibrate(float level, float duration, const std::optional<List<int>>& targetPlayersID = {});
  static void Vibrate(std::string_view id, const std::optional<List<int>>& targetPlayersID = {});
};

/// Lets content wire a rumble to an event.
class RumbleController : public Component {
  ENGINE_CLASS(RumbleController, Component)

 public:
  void VibrateAll(const std::string& eventID) { Rumble::Vibrate(eventID); }
};

}  // namespace gearlock
