#include "engine/asset/PreferenceStore.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <system_error>

#include "engine/data/Binary.h"
#include "engine/data/Md5.h"
#include "engine/object/Log.h"

namespace engine {

namespace {

namespace files = std::filesystem;

constexpr std::string_view kMark = "GEARLOCK SAVE ";
/// Only for a new form of the body. Players have files of all earlier versions: `Unpack` goes on reading them.
constexpr int kVersion = 1;
std::string Header(int version, std::string_view body) {
  return fmt::format("{}{}\n{}\n", kMark, version, Md5Text(body));
}

/// 0 when it is no save at all.
int VersionOf(const std::string& file) { return file.starts_with(kMark) ? std::atoi(file.c_str() + kMark.size()) : 0; }

class File {
 public:
  File(const std::string& path, int flags) : _handle(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  ~File() {
    if (_handle >= 0) close(_handle);
  }
  File(const File&) = delete;

  operator int() const { return _handle; }

 private:
  int _handle;
};

/// Two copies of the game may share a folder.
class FolderLock {
 public:
  explicit FolderLock(const std::string& path) : _file(path + ".lock", O_RDWR | O_CREAT) {
    if (_file >= 0) flock(_file, LOCK_EX);
  }

 private:
  File _file;  // closing it unlocks
};

std::optional<std::string> ReadFile(const std::string& path) {
  const File file(path, O_RDONLY);
  if (file < 0) return std::nullopt;
  std::string bytes;
  char block[65536];
  while (true) {
    const ssize_t size = read(file, block, sizeof block);
    if (size == 0) return bytes;
    if (size > 0)
      bytes.append(block, static_cast<size_t>(size));
    else if (errno != EINTR)
      return std::nullopt;
  }
}

std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

std::string Pack(const std::map<std::string, std::string, std::less<>>& texts) {
  BinaryWriter writer;
  writer.WriteUInt32(static_cast<uint32_t>(texts.size()));
  for (const auto& [key, text] : texts) {
    writer.WriteBytes(AsBytes(key));
    writer.WriteBytes(AsBytes(text));
  }
  const std::string body(writer.Bytes().begin(), writer.Bytes().end());
  return Header(kVersion, body) + body;
}

/// Nothing when the file is missing or damaged.
std::optional<std::map<std::string, std::string, std::less<>>> Unpack(const std::string& path) {
  const std::optional<std::string> file = ReadFile(path);
  const int version = file ? VersionOf(*file) : 0;
  if (version < 1 || version > kVersion) return std::nullopt;
  const std::string_view body = std::string_view(*file).substr(std::min(file->size(), Header(version, "").size()));
  if (!file->starts_with(Header(version, body))) return std::nullopt;
  try {
    std::map<std::string, std::string, std::less<>> texts;
    BinaryReader reader(AsBytes(body));
    const auto text = [&] {
      const std::span<const uint8_t> bytes = reader.ReadBytes();
      return std::string(bytes.begin(), bytes.end());
    };
    for (size_t left = reader.ReadCount(8); left > 0; --left) {
      std::string key = text();
      texts[std::move(key)] = text();
    }
    return texts;
  } catch (const BinaryError&) {
    return std::nullopt;
  }
}

/// The file's new name, or an empty one when there was no file or it could not be renamed.
std::string KeepAside(const std::string& path) {
  std::error_code error;
  if (!files::exists(path, error)) return {};
  char time[32];
  const std::time_t now = std::time(nullptr);
  std::tm parts{};
  std::strftime(time, sizeof time, ".damaged-%Y%m%d-%H%M%S", gmtime_r(&now, &parts));
  std::string name = path + time;
  for (int copy = 2; files::exists(name, error); ++copy) name = path + time + "-" + std::to_string(copy);
  files::rename(path, name, error);
  return error ? std::string() : name;
}

}  // namespace

/// Ends with its program, however that ends.
class PreferenceStore::Claim {
 public:
  explicit Claim(const std::string& path) : _file(path + ".owner", O_RDWR | O_CREAT) {}
  /// A folder that takes no locks stops nobody.
  bool Take() { return _file < 0 || flock(_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }

 private:
  File _file;
};

PreferenceStore::PreferenceStore(std::string path) : _path(std::move(path)) {
  if (_path.empty()) return;
  std::error_code error;
  files::create_directories(files::absolute(_path).parent_path(), error);
  _claim = std::make_shared<Claim>(_path);
  if (!_claim->Take())
    Refrain(Obstacle::OtherGame, "Another running game keeps the saved data. This one saves nothing.");
  Load();
}

void PreferenceStore::Refrain(Obstacle obstacle, std::string note) {
  _obstacle = obstacle;
  _recoveryNote = std::move(note);
  LogWarning(_recoveryNote);
}

std::optional<std::string> PreferenceStore::Get(std::string_view key) const {
  const auto found = _texts.find(key);
  return found == _texts.end() ? std::nullopt : std::optional(found->second);
}

void PreferenceStore::Set(std::string_view key, std::string_view text) {
  const auto found = _texts.find(key);
  if (found != _texts.end() && found->second == text) return;
  if (found != _texts.end())
    found->second = text;
  else
    _texts.emplace(key, text);
  _isChanged = true;
}

void PreferenceStore::Delete(std::string_view key) {
  const auto found = _texts.find(key);
  if (found == _texts.end()) return;
  _texts.erase(found);
  _isChanged = true;
}

std::vector<std::string> PreferenceStore::Keys() const {
  std::vector<std::string> keys;
  for (const auto& [key, text] : _texts) keys.push_back(key);
  return keys;
}

void PreferenceStore::Load() {
  std::error_code error;
  const std::string previous = _path + ".previous", next = _path + ".new";
  const bool hasFile = files::exists(_path, error), hasPrevious = files::exists(previous, error);
  if (!hasFile && !hasPrevious && !files::exists(next, error)) return;
  const FolderLock lock(_path);
  if (std::optional<Texts> texts = Unpack(_path)) {
    _texts = std::move(*texts);
    return;
  }
  if (hasFile) {
    const std::optional<std::string> bytes = ReadFile(_path);
    if (!bytes)
      return Refrain(Obstacle::Unreadable,
                     fmt::format("{} can't be read: {}. Nothing will be saved.", _path, std::strerror(errno)));
    if (VersionOf(*bytes) > kVersion)
      return Refrain(Obstacle::NewerVersion, _path + " comes from a newer version of the game. Nothing will be saved.");
  } else {
    // The program ended between the two renames of a flush: the new file is complete.
    if (std::optional<Texts> texts = Unpack(next)) {
      _texts = std::move(*texts);
      files::rename(next, _path, error);
      return;
    }
    if (!hasPrevious) return;  // it ended during the very first flush
  }
  const std::string kept = KeepAside(_path);
  if (std::optional<Texts> texts = Unpack(previous)) {
    _texts = std::move(*texts);
    _recovered = Recovery::PreviousState;
    _recoveryNote = "The saved data was damaged. The state before the last save was loaded.";
    files::copy_file(previous, _path, error);
  } else {
    KeepAside(previous);
    _recovered = Recovery::StartedAnew;
    _recoveryNote = "The saved data was damaged and could not be read. The game starts anew.";
  }
  if (!kept.empty()) _recoveryNote += " The damaged file was kept as " + files::path(kept).filename().string() + ".";
  LogWarning(_recoveryNote);
}

bool PreferenceStore::Flush() {
  if (!_isChanged) return true;
  if (_obstacle != Obstacle::None) return false;  // it was told when the store was opened
  const std::string error = Write(Pack(_texts));
  if (error.empty()) {
    _isChanged = false;
    return true;
  }
  LogError(_path + " could not be saved: " + error);
  return false;
}

/// Returns what went wrong.
std::string PreferenceStore::Write(const std::string& bytes) {
  const auto mayDo = [&](std::string_view step) {
    if (!beforeStep || beforeStep(step)) return true;
    errno = ENOSPC;
    return false;
  };
  const auto reason = [] { return std::string(std::strerror(errno)); };
  if (_path.empty()) return mayDo("write") ? "" : reason();

  const std::string previous = _path + ".previous", next = _path + ".new";
  const std::string folder = files::absolute(_path).parent_path().string();
  std::error_code error;
  files::create_directories(folder, error);
  const FolderLock lock(_path);

  const auto writeNext = [&] {
    if (!mayDo("create")) return false;
    const File file(next, O_WRONLY | O_CREAT | O_TRUNC);
    if (file < 0) return false;
    for (size_t done = 0; done < bytes.size();) {
      // The second half on its own: a disk can fill up on the way.
      if ((done == 0 || done == bytes.size() / 2) && !mayDo("write")) return false;
      const size_t end = done < bytes.size() / 2 ? bytes.size() / 2 : bytes.size();
      const ssize_t size = write(file, bytes.data() + done, end - done);
      if (size > 0)
        done += static_cast<size_t>(size);
      else if (size == 0 || errno != EINTR)
        return false;
    }
    return mayDo("sync") && fsync(file) == 0;
  };
  if (!writeNext()) {
    const std::string why = reason();
    unlink(next.c_str());
    return why;
  }
  if (!Unpack(_path)) KeepAside(_path);  // a damaged file must not take the place of a good previous one
  const bool hadFile = files::exists(_path, error);
  if (hadFile && (!mayDo("keep previous") || rename(_path.c_str(), previous.c_str()) != 0)) {
    const std::string why = reason();
    unlink(next.c_str());
    return why;
  }
  if (!mayDo("replace") || rename(next.c_str(), _path.c_str()) != 0) {
    const std::string why = reason();
    if (hadFile) rename(previous.c_str(), _path.c_str());
    unlink(next.c_str());
    return why;
  }
  const File folderFile(folder, O_RDONLY | O_DIRECTORY);
  if (!mayDo("sync folder") || (folderFile >= 0 && fsync(folderFile) != 0)) return reason();
  return "";
}

}  // namespace engine
