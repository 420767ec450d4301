#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Text under keys: saved games and settings. Changes stay in memory until `Flush`.
///
/// The file is always replaced as a whole, with the state before it beside it as ".previous". The first store that
/// opens a file is the only one that writes it, as long as it lives: a second one would overwrite what the first has
/// saved.
class PreferenceStore {
 public:
  /// In memory only.
  PreferenceStore() = default;
  /// Loads the file if there is one. Never fails: see `RecoveryNote`.
  explicit PreferenceStore(std::string path);

  /// Nothing when the key is absent, which differs from an empty text.
  std::optional<std::string> Get(std::string_view key) const;
  bool Has(std::string_view key) const { return _texts.find(key) != _texts.end(); }
  void Set(std::string_view key, std::string_view text);
  void Delete(std::string_view key);
  std::vector<std::string> Keys() const;

  /// Brings everything to the disk, or returns false, logs why and leaves the last state there.
  bool Flush();

  /// What loading had to do about a damaged file.
  enum class Recovery { None, PreviousState, StartedAnew };
  Recovery Recovered() const { return _recovered; }
  /// Why this store will never write its file, which it leaves as it is.
  enum class Obstacle { None, OtherGame, Unreadable, NewerVersion };
  Obstacle GetObstacle() const { return _obstacle; }
  /// What the player must hear about the state of the saved data; empty when all is well.
  const std::string& RecoveryNote() const { return _recoveryNote; }

  /// For tests: called before each step of `Flush`. The step fails like a full disk when this returns false.
  std::function<bool(std::string_view step)> beforeStep;

 private:
  using Texts = std::map<std::string, std::string, std::less<>>;

  class Claim;

  void Load();
  void Refrain(Obstacle obstacle, std::string note);
  std::string Write(const std::string& bytes);

  std::string _path;
  Texts _texts;
  bool _isChanged = false;
  Recovery _recovered = Recovery::None;
  Obstacle _obstacle = Obstacle::None;
  std::string _recoveryNote;
  std::shared_ptr<Claim> _claim;
};

}  // namespace engine
