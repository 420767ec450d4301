#include "engine/asset/Assets.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "engine/data/Text.h"
#include "engine/data/WholeFile.h"
#include "engine/math/Palette.h"
#include "engine/object/ContentReport.h"
#include "engine/object/CopyName.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"
#include "engine/scene/ObjectBuilder.h"
#include "engine/scene/Time.h"

namespace engine {

DESCRIBE(Asset) {}
DESCRIBE(DataAsset) {}
DESCRIBE(TextAsset) {}

namespace {

std::unique_ptr<Asset> ImportText(const IndexEntry& entry) {
  auto text = std::make_unique<TextAsset>();
  text->text = ReadWholeFile(entry.file).value_or("");
  return text;
}
ImporterNode textImporter("texts", "", TextAsset::StaticClass, ImportText);

std::string_view LastPart(std::string_view path) {
  size_t slash = path.rfind('/');
  return slash == std::string_view::npos ? path : path.substr(slash + 1);
}

struct SharedReferences : CopyContext {
  Ref<Object> CopyOf(const Ref<Object>& original) override { return original; }
};

}  // namespace

ImporterNode::ImporterNode(std::string_view folder, std::string_view ending, const Class& (*kind)(),
                           std::unique_ptr<Asset> (*import)(const IndexEntry&))
    : folder(folder), ending(ending), kind(kind), import(import), next(first) {
  first = this;
}

void ContentIndex::ReadLayers(const Json& content) {
  const Json* names = content.IsObject() ? content.Find("names") : &content;
  if (!names) ThrowContentError(content, "the layers need \"names\"");
  const auto read = [](const Json* list, std::vector<std::string>& into) {
    if (!list) return;
    into.clear();
    for (const Json& name : list->Items()) into.push_back(name.AsText());
  };
  read(names, _layers);
  if (_layers.size() > 32) ThrowContentError(*names, "there are 32 layers at most");
  if (names == &content) return;
  read(content.Find("tags"), _tags);
  read(content.Find("sorting"), _sortingLayers);
  if (!content.Find("apart")) return;
  auto bits = [&](const Json& name) {
    if (name.AsText() == "*") return ~0u;
    auto layer = std::find(_layers.begin(), _layers.end(), name.AsText());
    if (layer == _layers.end()) ThrowContentError(name, "there is no layer \"" + name.AsText() + "\"");
    return 1u << (layer - _layers.begin());
  };
  for (const Json& pair : content.Find("apart")->Items()) {
    if (pair.Items().size() != 2) ThrowContentError(pair, "expected two layers");
    const uint32_t one = bits(pair.Items()[0]), other = bits(pair.Items()[1]);
    for (size_t layer = 0; layer < 32; ++layer) {
      if (one >> layer & 1) _meetingLayers[layer] &= ~other;
      if (other >> layer & 1) _meetingLayers[layer] &= ~one;
    }
  }
}

bool ContentIndex::HasTag(std::string_view tag) const {
  return tag.empty() || std::find(_tags.begin(), _tags.end(), tag) != _tags.end();
}

static void ReadPalette(const std::string& folder, const std::string& file) {
  const Json palette = Json::ParseFile(file);
  for (const auto& [name, value] : palette.Members()) {
    const std::optional<Color> color = ParseColor(value.AsText());
    if (!color) throw ContentError(file + ":" + std::to_string(value.line()) + ": expected a colour", value.line());
    Palette::Add(folder, name, *color);
  }
}

/// A template file that says "forEach" stands for many; see ObjectBuilder.
static void AddFamily(ContentIndex& index, const IndexEntry& family) {
  const Json folder = *family.content.Find("forEach");
  Json content = family.content;
  std::erase_if(content.Members(), [](const Json::Member& member) { return member.first == "forEach"; });
  const std::vector<const IndexEntry*> originals = index.InFolder(folder.AsText());
  if (originals.empty()) ThrowContentError(folder, "there is no folder \"" + folder.AsText() + "\"");
  for (const IndexEntry* original : originals) {
    if (original->kind != family.kind) continue;
    const std::string name(LastPart(original->path));
    content.Set("template", original->path);
    content.Set("name", name);
    index.Add(std::make_unique<IndexEntry>(IndexEntry{family.path + "/" + name, family.kind, family.file, content}));
  }
}

std::shared_ptr<const ContentIndex> ContentIndex::Open(const std::string& folder) {
  static auto& known = *new std::map<std::string, std::shared_ptr<const ContentIndex>>;
  if (auto index = known[folder]) return index;

  namespace fs = std::filesystem;
  auto index = std::make_shared<ContentIndex>();
  index->_folder = folder;
  std::vector<std::string> files;
  if (!folder.empty() && fs::is_directory(folder))
    for (const auto& item : fs::recursive_directory_iterator(folder))
      if (item.is_regular_file()) files.push_back(item.path().lexically_relative(folder).generic_string());
  std::sort(files.begin(), files.end());

  const auto readObjects = [&](const std::string& relative) {
    Json content = Json::ParseFile(folder + "/" + relative);
    for (const char c : relative + content.Write())
      index->_objectsDigest = (index->_objectsDigest ^ static_cast<uint8_t>(c)) * 0x100000001b3;
    return content;
  };
  std::vector<IndexEntry> templates, families;
  for (const std::string& relative : files) {
    std::string file = folder + "/" + relative;
    if (relative == "layers.json") index->ReadLayers(Json::ParseFile(file));
    if (relative == "palette.json") ReadPalette(folder, file);
    size_t slash = relative.find('/');
    if (slash == std::string::npos) continue;
    std::string top = relative.substr(0, slash), inner = relative.substr(slash + 1);
    std::string ending = fs::path(inner).extension().string();
    std::string path = inner.substr(0, inner.size() - ending.size());
    if (top == "data" && ending == ".json") {
      size_t last = inner.rfind('/');
      index->AddDataFile(last == std::string::npos ? "" : inner.substr(0, last), Json::ParseFile(file), file);
    } else if (top == "templates" && ending == ".json") {
      Json content = readObjects(relative);
      std::vector<IndexEntry>& kind = content.Find("forEach") ? families : templates;
      kind.push_back({path, &SceneObject::StaticClass(), file, std::move(content)});
    } else if (top == "scenes" && ending == ".json") {
      Json content = readObjects(relative);
      if (path == "order")
        for (const Json& name : content.Items()) index->_sceneOrder.push_back(name.AsText());
      else
        index->AddScene({std::string(LastPart(path)), file, std::move(content)});
    } else {
      for (ImporterNode* importer = ImporterNode::first; importer; importer = importer->next) {
        if (importer->folder != top || (!importer->ending.empty() && importer->ending != ending)) continue;
        index->Add(std::make_unique<IndexEntry>(IndexEntry{path, &importer->kind(), file, {}, importer->import}));
      }
    }
  }
  for (IndexEntry& entry : templates) index->Add(std::make_unique<IndexEntry>(std::move(entry)));
  for (const IndexEntry& family : families) AddFamily(*index, family);
  known[folder] = index;
  return index;
}

void ContentIndex::Add(std::unique_ptr<IndexEntry> entry) {
  std::vector<const IndexEntry*>& there = _byPath[ToLower(entry->path)];
  for (const IndexEntry* other : there)
    if (other->kind == entry->kind)
      throw ContentError(entry->file + ": there are two of " + entry->kind->name + " \"" + entry->path +
                             "\", the other in " + other->file,
                         0);
  there.push_back(entry.get());
  _entries.push_back(std::move(entry));
}

void ContentIndex::AddDataFile(const std::string& folder, const Json& file, const std::string& fileName) {
  for (const auto& [name, content] : file.Members()) {
    auto fail = [&, line = content.line()](const std::string& message) {
      throw ContentError(fileName + ":" + std::to_string(line) + ": " + message, line);
    };
    const Json* className = content.IsText() ? &content : content.Find("class");
    if (!className || !className->IsText()) fail("\"" + name + "\" doesn't say its \"class\"");
    const Class* kind = Class::Find(className->AsText());
    if (!kind || !kind->IsA(Asset::StaticClass())) fail("there is no asset class \"" + className->AsText() + "\"");
    if (kind->IsAbstract()) fail(kind->name + " is abstract");
    Add(std::make_unique<IndexEntry>(IndexEntry{folder.empty() ? name : folder + "/" + name, kind, fileName,
                                                content.IsText() ? Json::MakeObject() : content}));
  }
}

void ContentIndex::AddScene(SceneEntry scene) {
  std::string key = ToLower(scene.name);
  _scenes[key] = std::move(scene);
}

const std::vector<const IndexEntry*>* ContentIndex::Find(std::string_view path) const {
  if (_byPath.empty()) return nullptr;  // as the game's own mostly is
  auto found = _byPath.find(ToLower(path));
  return found == _byPath.end() ? nullptr : &found->second;
}

std::vector<const IndexEntry*> ContentIndex::InFolder(std::string_view folder) const {
  std::string start = folder.empty() ? std::string() : ToLower(folder) + "/";
  std::vector<std::pair<std::string_view, const IndexEntry*>> found;
  for (const auto& [path, there] : _byPath)
    if (path.starts_with(start) && path.find('/', start.size()) == std::string::npos)
      for (const IndexEntry* entry : there) found.emplace_back(path, entry);
  std::stable_sort(found.begin(), found.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<const IndexEntry*> entries;
  for (auto& [path, entry] : found) entries.push_back(entry);
  return entries;
}

const Json* ContentIndex::Scene(std::string_view name, std::string* file, std::string* properName) const {
  auto found = _scenes.find(ToLower(name));
  if (found == _scenes.end()) return nullptr;
  if (file) *file = found->second.file;
  if (properName) *properName = found->second.name;
  return &found->second.content;
}

std::string ContentIndex::FileAt(std::string_view relative) const {
  std::string file = _folder + "/" + std::string(relative);
  return !_folder.empty() && std::filesystem::is_regular_file(file) ? file : std::string();
}

AssetStore::AssetStore(std::shared_ptr<const ContentIndex> index) : _index(std::move(index)) {}

AssetStore::~AssetStore() {
  // What an asset owns may destroy other assets as it goes, and has to find them gone already.
  for (const std::unique_ptr<Object>& object : _objects) object->SetAlive(false);
}

AssetStore& AssetStore::Current() { return Game::Current().Assets(); }
uint64_t AssetStore::CurrentFrame() { return Time::Current().frame; }

Ref<Object> AssetStore::LoadKind(std::string_view path, const Class& kind) {
  for (const ContentIndex* index : {static_cast<const ContentIndex*>(&_own), _index.get()}) {
    const auto* entries = index->Find(path);
    if (!entries) continue;
    for (const IndexEntry* entry : *entries)
      if (entry->kind->IsA(kind)) return LoadEntry(*entry);
  }
  return {};
}

List<Ref<Object>> AssetStore::LoadFolderKind(std::string_view folder, const Class& kind) {
  List<Ref<Object>> found;
  std::vector<const IndexEntry*> entries = _index->InFolder(folder), own = _own.InFolder(folder);
  if (!own.empty()) {
    entries.insert(entries.end(), own.begin(), own.end());
    std::stable_sort(entries.begin(), entries.end(),
                     [](const IndexEntry* a, const IndexEntry* b) { return ToLower(a->path) < ToLower(b->path); });
  }
  for (const IndexEntry* entry : entries)
    if (entry->kind->IsA(kind))
      if (Ref<Object> asset = LoadEntry(*entry)) found.Add(asset);
  return found;
}

std::string AssetStore::PathOf(const SceneObject& root) {
  for (const auto& [entry, asset] : Current()._loaded)
    if (asset.Get() == &root) return entry->path;
  return {};
}

Ref<Object> AssetStore::LoadEntry(const IndexEntry& entry) {
  if (Ref<Object> present = _loaded[&entry]) return present;
  auto enter = [&](Object* object) {
    _objects.emplace_back(object);
    _loaded[&entry] = object;
    return object;
  };
  const ContentReport::Reading reading(entry.file);
  try {
    if (entry.import) {
      std::unique_ptr<Asset> asset = entry.import(entry);
      if (!asset) throw ContentError("the file can't be read", 0);
      asset->_name = LastPart(entry.path);
      asset->_path = entry.path;
      return enter(asset.release());
    }
    if (entry.kind == &SceneObject::StaticClass()) {
      if (!_opening.insert(&entry).second) throw ContentError("the template contains itself", 0);
      ObjectBuilder builder;
      builder.SetIsTemplate();
      SceneObject* root;
      try {
        root = builder.Build(entry.content, nullptr);
      } catch (...) {
        _opening.erase(&entry);
        for (SceneObject* half : builder.Roots()) delete half;
        throw;
      }
      _opening.erase(&entry);
      if (!entry.content.Find("name")) root->SetName(std::string(LastPart(entry.path)));
      enter(root);
      builder.ReadFields();
      return root;
    }
    auto* asset = static_cast<Asset*>(entry.kind->create());
    asset->_name = LastPart(entry.path);
    asset->_path = entry.path;
    enter(asset);
    ContentReport::NoteOrigin(*asset, entry.content.line());
    AssetContext context;
    context.holderName = asset->_name;
    ReadFields(asset, entry.kind->Fields(), entry.kind->name, entry.content, context, "class");
    for (const Ref<Object>& part : context.parts) part.As<DataAsset>()->OnLoaded();
    if (auto* data = dynamic_cast<DataAsset*>(asset)) data->OnLoaded();
    return asset;
  } catch (const std::exception& error) {
    const auto* located = dynamic_cast<const JsonError*>(&error);
    const int line = located && located->line ? located->line : entry.content.line();
    const std::string fault = entry.path + ": " + error.what();
    if (ContentReport* report = ContentReport::Current())
      report->Add({entry.file, line}, fault);
    else
      LogError(fmt::format("{}:{}: {}", entry.file, line, fault));
    if (Ref<Object> half = _loaded[&entry]) half->SetAlive(false);
    return {};
  }
}

Ref<Object> AssetStore::CreateKind(const Class& kind) {
  auto* asset = static_cast<Asset*>(kind.create());
  _objects.emplace_back(asset);
  if (auto* data = dynamic_cast<DataAsset*>(asset)) data->OnLoaded();
  return asset;
}

Ref<Object> AssetStore::CopyAsset(Asset& original) {
  auto* copy = static_cast<Asset*>(original.GetClass().create());
  _objects.emplace_back(copy);
  copy->_name = original._name + kCopySuffix;
  SharedReferences context;
  CopyFields(copy, &original, original.GetClass().Fields(), context);
  if (auto* data = dynamic_cast<DataAsset*>(copy)) data->OnLoaded();
  return copy;
}

Ref<Asset> AssetStore::Adopt(std::unique_ptr<Asset> asset, std::string name) {
  asset->_name = std::move(name);
  Asset* adopted = asset.release();
  _objects.emplace_back(adopted);
  return adopted;
}

void AssetStore::Destroy(const Ref<Asset>& asset) {
  if (!asset) return;
  asset->SetAlive(false);
  // A record can let go of an asset outside of any game; the memory then waits for the next sweep.
  if (Game::CurrentOrNull()) Current()._hasDead = true;
}

void AssetStore::FreeDead() {
  if (!std::exchange(_hasDead, false)) return;
  std::erase_if(_objects, [&](const std::unique_ptr<Object>& object) {
    if (object->IsAlive()) return false;
    if (!object->IsHeld()) return true;
    _hasDead = true;
    return false;
  });
}

void AssetStore::AddData(std::string_view folder, std::string_view json) {
  _own.AddDataFile(std::string(folder), Json::Parse(json, "data"), "data");
}
void AssetStore::AddTemplate(std::string_view path, std::string_view json) {
  _own.Add(std::make_unique<IndexEntry>(
      IndexEntry{std::string(path), &SceneObject::StaticClass(), "template", Json::Parse(json, "template")}));
}
void AssetStore::AddScene(std::string_view name, std::string_view json) {
  _own.AddScene({std::string(name), "scene " + std::string(name), Json::Parse(json, "scene " + std::string(name))});
}

const Json* AssetStore::SceneContent(std::string_view name, std::string* file, std::string* properName) const {
  const Json* own = _own.Scene(name, file, properName);
  return own ? own : _index->Scene(name, file, properName);
}
std::vector<std::string> AssetStore::SceneOrder() const { return _index->SceneOrder(); }

}  // namespace engine
