#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/asset/Asset.h"
#include "engine/data/Json.h"
#include "engine/object/List.h"
#include "engine/scene/Component.h"

namespace engine {

/// One thing that content offers.
struct IndexEntry {
  std::string path;                                                     // as written; looked up without letter case
  const Class* kind;                                                    // class of the asset; SceneObject for templates
  std::string file;                                                     // where it stands, for messages and importers
  Json content;                                                         // for data assets, templates and scenes
  std::unique_ptr<Asset> (*import)(const IndexEntry& entry) = nullptr;  // for pictures, sounds and other files
};

/// Everything below a content folder, found once and shared by the games of a process:
/// - data/…/*.json: data assets by name: { "Trigger_Door": "GameEvent", "Coins": { "class": "IntVariable" } }
/// - templates/…/*.json: object templates, one a file
/// - scenes/*.json: scenes; "scenes/order.json" lists the build order
/// - texts/…: text files
/// and what importers add for other folders. The path of an asset is its place below that folder.
class ContentIndex {
 public:
  /// Raises a ContentError that names file and line.
  static std::shared_ptr<const ContentIndex> Open(const std::string& folder);

  const std::vector<const IndexEntry*>* Find(std::string_view path) const;
  /// Entries directly inside a folder, ordered by name.
  std::vector<const IndexEntry*> InFolder(std::string_view folder) const;
  const Json* Scene(std::string_view name, std::string* file, std::string* properName) const;
  const std::vector<std::string>& SceneOrder() const { return _sceneOrder; }
  const std::vector<std::unique_ptr<IndexEntry>>& All() const { return _entries; }
  const std::string& Folder() const { return _folder; }
  /// Of all scenes and templates: peers know the objects in them by their places.
  uint64_t ObjectsDigest() const { return _objectsDigest; }
  /// Names of the 32 layers, from "layers.json": a list, or { "names": [ … ], "apart": [ ["UI", "Player"], … ] } with
  /// the pairs that never touch or report each other; "*" stands for all.
  const std::vector<std::string>& Layers() const { return _layers; }
  /// For each layer the bits of those that it meets.
  const std::vector<uint32_t>& MeetingLayers() const { return _meetingLayers; }
  /// Whether "tags" in the same file has it. The empty tag always exists.
  bool HasTag(std::string_view tag) const;
  /// "sorting" in the same file: the layers of flat things, from back to front.
  const std::vector<std::string>& SortingLayers() const { return _sortingLayers; }
  /// A file's full name, for readers of their own formats; empty when the folder has none of that name.
  std::string FileAt(std::string_view relative) const;

  void Add(std::unique_ptr<IndexEntry> entry);
  void AddDataFile(const std::string& folder, const Json& file, const std::string& fileName);

  struct SceneEntry {
    std::string name, file;
    Json content;
  };
  void AddScene(SceneEntry scene);
  const std::unordered_map<std::string, SceneEntry>& Scenes() const { return _scenes; }

 private:
  std::string _folder;
  uint64_t _objectsDigest = 0;
  std::vector<std::unique_ptr<IndexEntry>> _entries;
  std::unordered_map<std::string, std::vector<const IndexEntry*>> _byPath;
  std::unordered_map<std::string, SceneEntry> _scenes;
  std::vector<std::string> _sceneOrder;
  void ReadLayers(const Json& content);

  std::vector<uint32_t> _meetingLayers = std::vector<uint32_t>(32, ~0u);
  // Until content names others, those that the engine itself asks for.
  std::vector<std::string> _layers = {"Default", "Ground"}, _tags = {"Player"}, _sortingLayers = {"Default", "UI"};
};

/// Makes assets of files with an ending inside one top folder of the content: sprites, sounds, animations.
struct ImporterNode {
  ImporterNode(std::string_view folder, std::string_view ending, const Class& (*kind)(),
               std::unique_ptr<Asset> (*import)(const IndexEntry&));
  std::string_view folder, ending;
  const Class& (*kind)();
  std::unique_ptr<Asset> (*import)(const IndexEntry&);
  ImporterNode* next;
  static inline ImporterNode* first = nullptr;
};

/// A load that is done in the next frame at the earliest.
template <class T>
class AssetLoad {
 public:
  AssetLoad() = default;
  AssetLoad(Ref<T> asset, uint64_t frame) : _asset(asset), _frame(frame) {}
  bool IsDone() const;
  /// Empty until done.
  Ref<T> Result() const { return IsDone() ? _asset : Ref<T>(); }

 private:
  Ref<T> _asset;
  uint64_t _frame = 0;
};

/// The assets of a running game. The static operations act on the current one.
class AssetStore {
 public:
  explicit AssetStore(std::shared_ptr<const ContentIndex> index);
  ~AssetStore();

  /// The asset of that class or one derived from it, none if there is none; never raises an error. Letter case does
  /// not matter, and the path is only looked up in the index. A template can be asked for as its root object or as
  /// one of the root's components.
  template <class T>
  static Ref<T> Load(std::string_view path) {
    if constexpr (std::is_base_of_v<Component, T>) {
      Ref<Object> root = Current().LoadKind(path, SceneObject::StaticClass());
      return root ? static_cast<SceneObject*>(root.Get())->Find<T>() : Ref<T>();
    } else {
      return Ref<T>(static_cast<T*>(Current().LoadKind(path, T::StaticClass()).Get()));
    }
  }
  /// All assets of a class directly inside a folder, ordered by name.
  template <class T>
  static List<Ref<T>> LoadFolder(std::string_view folder) {
    List<Ref<T>> found;
    if constexpr (std::is_base_of_v<Component, T>) {
      for (const Ref<Object>& root : Current().LoadFolderKind(folder, SceneObject::StaticClass()))
        if (Ref<T> component = static_cast<SceneObject*>(root.Get())->Find<T>()) found.Add(component);
    } else {
      for (const Ref<Object>& asset : Current().LoadFolderKind(folder, T::StaticClass()))
        found.Add(static_cast<T*>(asset.Get()));
    }
    return found;
  }
  template <class T>
  static AssetLoad<T> LoadAsync(std::string_view path) {
    return AssetLoad<T>(Load<T>(path), CurrentFrame());
  }
  /// An asset made in code: no name, no path.
  template <class T>
  static Ref<T> Create() {
    return static_cast<T*>(Current().CreateKind(T::StaticClass()).Get());
  }
  /// Described fields are copied, referenced assets shared, "(Clone)" is added to the name.
  template <class T>
  static Ref<T> Copy(const Ref<T>& original) {
    return original ? Ref<T>(static_cast<T*>(Current().CopyAsset(*original).Get())) : Ref<T>();
  }
  /// Where a template's root object comes from; empty for everything else.
  static std::string PathOf(const SceneObject& root);
  /// The next load of its path makes a fresh one.
  static void Destroy(const Ref<Asset>& asset);

  static AssetStore& Current();
  static uint64_t CurrentFrame();

  Ref<Object> LoadKind(std::string_view path, const Class& kind);
  List<Ref<Object>> LoadFolderKind(std::string_view folder, const Class& kind);
  Ref<Object> CreateKind(const Class& kind);
  Ref<Object> CopyAsset(Asset& original);
  /// Takes over an asset that an engine folder has made.
  Ref<Asset> Adopt(std::unique_ptr<Asset> asset, std::string name = {});

  /// Joins assets to the index of this game alone, written like a data file: names to classes or fields.
  void AddData(std::string_view folder, std::string_view json);
  void AddTemplate(std::string_view path, std::string_view json);
  void AddScene(std::string_view name, std::string_view json);

  const ContentIndex& Index() const { return *_index; }
  const Json* SceneContent(std::string_view name, std::string* file, std::string* properName) const;
  std::vector<std::string> SceneOrder() const;

  /// Frees destroyed assets at a frame's end.
  void FreeDead();
  /// Loaded, made and copied ones; for finding leaks.
  int Count() const { return static_cast<int>(_objects.size()); }

 private:
  Ref<Object> LoadEntry(const IndexEntry& entry);

  std::shared_ptr<const ContentIndex> _index;
  ContentIndex _own;
  std::unordered_map<const IndexEntry*, Ref<Object>> _loaded;
  std::vector<std::unique_ptr<Object>> _objects;
  std::unordered_set<const IndexEntry*> _opening;
  bool _hasDead = false;
};

template <class T>
bool AssetLoad<T>::IsDone() const {
  return AssetStore::CurrentFrame() > _frame;
}

}  // namespace engine
