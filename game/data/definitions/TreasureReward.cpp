/*
 * Tests whether the id in a reward exists among the things of its type. It also registers the map
 * piece and engine part kinds, which the check then uses by name.
 */
#include "game/data/definitions/TreasureReward.h"

#include "engine/object/ContentFaults.h"
#include "game/data/definitions/EngineDatabase.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/data/definitions/NPCData.h"

namespace gearlock {

static const NameKind mapPieces("map piece", [](std::string_view id) {
  const BiomeData* biome = nullptr;
  const MapPieceData* piece = nullptr;
  // The lookup reports through its two reference arguments; a piece that is still null means that
  // the id is unknown.
  MapPieceDatabase::Get()->GetMapPieceData(std::string(id), biome, piece);
  return piece != nullptr;
});

static const NameKind engineParts("engine part", [](std::string_view id) {
  const EngineData* engine = nullptr;
  const EnginePartData* part = nullptr;
  EngineDatabase::Get()->GetEnginePieceData(std::string(id), engine, part);
  return part != nullptr;
});

// Hero, Player, Gem, Engine and MapPattern have no test here, so any name passes for them.
void TreasureReward::CheckContent(ContentFaults& faults) const {
  if (_type == ETrasureType::Projectile) faults.ExpectName("projectile", _name);
  if (_type == ETrasureType::Relic) faults.ExpectName("modifier", _name);
  if (_type == ETrasureType::Enemy) faults.ExpectName("tank", _name);
  if (_type == ETrasureType::MapPiece) faults.ExpectName("map piece", _name);
  if (_type == ETrasureType::EnginePiece) faults.ExpectName("engine part", _name);
  if (_type == ETrasureType::Biome) faults.ExpectName("landscape", _name);
  // People are looked up directly instead of through a registered kind.
  if (_type == ETrasureType::NPC && !NPCData::Get(_name)) faults.Add("there is nobody called " + _name);
}

}  // namespace gearlock
