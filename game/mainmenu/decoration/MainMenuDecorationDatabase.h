#pragma once
#include "game/core/AssetPath.h"
#include "game/core/rules/GameplayEventRequirements.h"

namespace gearlock {

struct MainMenuDecoData {
  std::string path;  // of its template, in the folder of its class
  List<ListRequirement> ListRequirements;
  ENGINE_STRUCT(MainMenuDecoData, path, ListRequirements)

  bool IsUnlockable() const;
};

struct MainMenuDecoDatabaseClass {
  std::string className;
  List<MainMenuDecoData> itemList;
  ENGINE_STRUCT(MainMenuDecoDatabaseClass, className, itemList)
};

/// The ornaments that the players earn for their home.
class MainMenuDecorationDatabase : public DataAsset {
  ENGINE_CLASS(MainMenuDecorationDatabase, DataAsset)

 public:
  ASSET(MainMenuDecorationDatabase, Get, "/MainMenuDeco/Database_MainMenuDecoration");

  static Ref<SceneObject> GetObjectPrefab(const std::string& className, const std::string& objectName);
  /// The name of an earned one that isn't in use; empty when there is none.
  std::string GetRandomValidPerClass(const std::string& className, const List<std::string>& usedNames) const;
  /// For authors: lists the templates that are missing.
  void AutoPopulateDatabase();

 private:
  static inline const std::string ROOT_PATH = "MainMenuDeco/";

  List<MainMenuDecoDatabaseClass> itemListPerClass;
};

}  // namespace gearlock
