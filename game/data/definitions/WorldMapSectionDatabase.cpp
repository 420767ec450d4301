/*
 * Creates map sections and writes the whole database back to its content file as text. Save()
 * turns each section into JSON that holds only what differs from a new record, joins the pieces
 * and swaps the finished file in for the old one.
 */
#include "game/data/definitions/WorldMapSectionDatabase.h"

#include <cstdio>
#include <fstream>

#include "engine/data/EngineForm.h"
#include "engine/data/Json.h"
#include "game/data/registry/VariableGetter.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

DESCRIBE(WorldMapSectionDatabase) { FIELDS(_datas); }

Ref<WorldMapSectionDatabase> WorldMapSectionDatabase::Get() { return VariableGetter::GetSectionDatabase(); }

Shared<WorldMapSectionData> WorldMapSectionDatabase::Add(std::string name, std::string biome) {
  const auto section = Make<WorldMapSectionData>(std::move(name), std::move(biome));
  section->Grids().Add(Make<WorldMapCellModel>(HexCoordinates(), WorldMapECellType::Road))->IsStartPoint = true;
  // The database and the caller share this one section, so changes made through the returned
  // pointer are part of the next Save().
  _datas.Add(AssetStore::Create<WorldmapSectionSingle>())->data = section;
  return section;
}

namespace {

/// The fields that differ from those of a new record.
template <class T>
Json Differences(const T& record) {
  const Json defaults = EngineForm::ToJson(*Make<T>());
  Json fields = EngineForm::ToJson(record);
  // Values are compared as written JSON. A section's _zoomoutOrtoSize, 8 in a new record, is left
  // out at 8 and written at 10.
  std::erase_if(fields.Members(),
                [&](const Json::Member& field) { return defaults.Find(field.first)->Write() == field.second.Write(); });
  return fields;
}

/// A line for each cell, so that changes can be compared.
std::string SectionText(WorldMapSectionData& section) {
  std::vector<std::string> fields, cells;
  const Json differences = Differences(section);
  // The cells are left out here because they are added below, each cut down to its own
  // differences.
  for (const auto& [name, value] : differences.Members())
    if (name != "_grids") fields.push_back(fmt::format("\"{}\": {}", name, value.Write()));
  for (const Shared<WorldMapCellModel>& cell : section.Grids()) cells.push_back("\n    " + Differences(*cell).Write());
  if (!cells.empty()) fields.push_back("\"_grids\": [" + Join(cells, ",") + " ]");
  return "\n  { \"class\": \"WorldmapSectionSingle\", \"data\": { " + Join(fields, ", ") + " } }";
}

// Writes to a neighbouring file first, so a write that fails leaves the old content untouched.
bool ReplaceFile(const std::string& file, const std::string& text) {
  const std::string next = file + ".next";
  std::ofstream stream(next, std::ios::binary);
  stream << text;
  // Closing flushes what is still buffered, so the test below also notices a write that fails this
  // late. The rename is tried only after that test has passed.
  stream.close();
  return stream && std::rename(next.c_str(), file.c_str()) == 0;
}

}  // namespace

bool WorldMapSectionDatabase::Save() const {
  std::vector<std::string> sections;
  for (const Ref<WorldmapSectionSingle>& section : _datas) sections.push_back(SectionText(*section->data));
  const std::string text = fmt::format(
      "// Written by the scene SectionEditor: put nothing else into this file.\n"
      "{{ \"{}\": {{ \"class\": \"WorldMapSectionDatabase\", \"_datas\": [{} ] }} }}\n",
      Name(), Join(sections, ","));

  // Without an index entry for this path there is no file name to write to, and the save fails.
  const auto* entries = AssetStore::Current().Index().Find(Path());
  if (entries && ReplaceFile(entries->front()->file, text)) return true;
  LogError("Cannot write the file of " + Path());
  return false;
}

}  // namespace gearlock
