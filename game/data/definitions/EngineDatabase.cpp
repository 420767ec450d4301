/*
 * Finds engines and their parts by id with linear searches over the authored list. The content
 * check walks the same list and expects a text for the name and description of each engine and for
 * the name of each part.
 */
#include "game/data/definitions/EngineDatabase.h"

#include "engine/object/ContentFaults.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(EngineDatabase) { FIELDS(_engines); }

void EngineDatabase::CheckContent(ContentFaults& faults) const {
  for (const EngineData& engine : _engines) {
    for (const std::string& text : {engine._engineName, engine._engineDescription}) faults.ExpectText(text);
    for (const EnginePartData& part : engine.Parts) faults.ExpectText(part.PartName);
  }
}

Ref<EngineDatabase> EngineDatabase::Get() { return VariableGetter::GetEngineDatabase(); }

const EngineData* EngineDatabase::GetEngineData(const std::string& engineID) const {
  const auto found = std::ranges::find(_engines, engineID, &EngineData::EngineID);
  // Points into the list itself, so the result holds only while the list is unchanged.
  return found == _engines.end() ? nullptr : &*found;
}

void EngineDatabase::GetEnginePieceData(const std::string& pieceID, const EngineData*& engineData,
                                        const EnginePartData*& partData) const {
  // Cleared first, so that a miss leaves both null rather than what the caller had in them.
  engineData = nullptr;
  partData = nullptr;
  for (const EngineData& data : _engines)
    for (const EnginePartData& part : data.Parts) {
      if (part.PartID != pieceID) continue;
      engineData = &data;
      partData = &part;
      // Leaves both loops at once, or a later duplicate would replace the first match.
      return;
    }
}

}  // namespace gearlock
