#pragma once
#include "game/core/Core.h"

namespace gearlock {

// Saved games hold the numbers: a new kind comes last.
ENGINE_ENUM(ETrasureType, Projectile, Hero, NPC, Enemy, MapPiece, EnginePiece, Relic, Player, Gem, Biome, Engine,
            MapPattern);

/// Something that can be unlocked.
struct TreasureReward {
  TreasureReward() = default;
  TreasureReward(std::string name, ETrasureType type) : _type(type), _name(std::move(name)) {}

  ETrasureType Type() const { return _type; }
  /// The id of what it unlocks.
  const std::string& Name() const { return _name; }
  bool operator==(const TreasureReward&) const = default;
  /// For whoever holds some.
  void CheckContent(ContentFaults& faults) const;

  ETrasureType _type = ETrasureType::Projectile;
  std::string _name;
  ENGINE_STRUCT(TreasureReward, _type, _name)
};

}  // namespace gearlock
