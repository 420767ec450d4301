#pragma once
#include <string>

#include "engine/object/Class.h"

namespace engine {

/// What the asset store holds. Every load of a path gives the same live object.
class Asset : public Object {
  ENGINE_CLASS(Asset, Object)

 public:
  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  std::string DisplayName() const override { return _name; }
  /// Empty for assets made in code.
  const std::string& Path() const { return _path; }

 private:
  friend class AssetStore;
  std::string _name, _path;
};

/// Asset of a class of the game. Keeps what code writes into it across scenes; never written back.
class DataAsset : public Asset {
  ENGINE_CLASS(DataAsset, Asset)

 protected:
  friend class AssetStore;
  /// When its fields have been read, or after it was made or copied in code.
  virtual void OnLoaded() {}
};

/// A text file below content/texts, or a text that the game makes of its data.
class TextAsset : public DataAsset {
  ENGINE_CLASS(TextAsset, DataAsset)

 public:
  std::string text;
};

}  // namespace engine
