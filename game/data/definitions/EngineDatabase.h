/*
 * Holds the engines as a tree: the database owns a list of engines by value, and each engine owns
 * its parts by value. Callers get the shared asset through Get and then read the list or look up
 * by id, receiving pointers into these lists rather than copies.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct EnginePartData {
  std::string PartID, PartName, Description, ImageName;
  ENGINE_STRUCT(EnginePartData, PartID, PartName, Description, ImageName)

  const std::string& GetName() const { return PartName; }
};

struct EngineData {
  std::string EngineID, _engineName, _engineDescription;
  int _researchPrice = 0;
  std::string _imageId;
  // Part ids are searched across all engines, so one that occurs in two engines leads to the
  // earlier engine.
  List<EnginePartData> Parts;
  ENGINE_STRUCT(EngineData, EngineID, _engineName, _engineDescription, _researchPrice, _imageId, Parts)

  const std::string& Name() const { return _engineName; }
  const std::string& Description() const { return _engineDescription; }
  int Price() const { return _researchPrice; }
  const std::string& ImageID() const { return _imageId; }
};

/// The engines that players can get, and the parts that they are made of. Look-ups give the first match, or null.
class EngineDatabase : public DataAsset {
  ENGINE_CLASS(EngineDatabase, DataAsset)

 public:
  static Ref<EngineDatabase> Get();

  const List<EngineData>& Engines() const { return _engines; }
  const EngineData* GetEngineData(const std::string& engineID) const;
  // Sets both pointers or neither: the part, and the engine that contains it.
  void GetEnginePieceData(const std::string& pieceID, const EngineData*& engineData,
                          const EnginePartData*& partData) const;

 private:
  void CheckContent(ContentFaults& faults) const override;

  List<EngineData> _engines;
};

}  // namespace gearlock
