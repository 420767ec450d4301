#include "engine/audio/AudioCatalogue.h"

#include <filesystem>

#include "engine/data/Json.h"

namespace engine {
namespace {

/// Members of the second replace those of the first; objects are joined.
Json Join(Json base, const Json& changes) {
  if (!base.IsObject() || !changes.IsObject()) return changes;
  for (const auto& [name, value] : changes.Members()) {
    const Json* old = base.Find(name);
    base.Set(name, old ? Join(*old, value) : value);
  }
  return base;
}

bool Matches(std::string_view pattern, std::string_view text) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return pattern == text;
  const std::string_view end = pattern.substr(star + 1);
  return text.size() >= pattern.size() - 1 && text.starts_with(pattern.substr(0, star)) && text.ends_with(end);
}

/// The same sound on every device, and another for each name.
uint32_t SeedOf(std::string_view id) {
  uint32_t seed = 2166136261u;
  for (const char letter : id) seed = (seed ^ static_cast<uint8_t>(letter)) * 16777619u;
  return seed;
}

}  // namespace

std::shared_ptr<const AudioSamples> AudioClip::Samples() const {
  std::lock_guard lock(_mutex);
  return _samples;
}

std::shared_ptr<const AudioSamples> AudioClip::Make(const std::atomic<bool>* isUnwanted) const {
  if (auto samples = Samples()) return samples;
  const SoundBuffer sound = _recipe.Render(isUnwanted);
  if (isUnwanted && *isUnwanted) return nullptr;
  auto samples = std::make_shared<AudioSamples>();
  samples->isLoop = _recipe.IsLoop();
  samples->frames.reserve(sound.Frames() * 2);
  for (size_t i = 0; i < sound.Frames(); ++i)
    for (const float sample : {sound.left[i], sound.right[i]})
      samples->frames.push_back(static_cast<int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)));
  std::lock_guard lock(_mutex);
  return _samples = std::move(samples);
}

void AudioClip::Forget() const {
  std::lock_guard lock(_mutex);
  _samples.reset();
}

std::shared_ptr<const AudioCatalogue> AudioCatalogue::Open(const std::string& folder) {
  auto catalogue = std::make_shared<AudioCatalogue>();
  std::vector<std::pair<std::string, Json>> files;
  std::error_code missing;
  for (const auto& file : std::filesystem::directory_iterator(folder, missing)) {
    if (file.path().extension() != ".json") continue;
    files.emplace_back(file.path().string(), Json::ParseFile(file.path().string()));
  }
  std::sort(files.begin(), files.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  for (const bool isInstruments : {true, false}) {
    for (const auto& [name, content] : files) {
      if (name.ends_with("Instruments.json") != isInstruments) continue;
      try {
        if (isInstruments)
          catalogue->AddInstruments(content);
        else
          catalogue->AddItems(content);
      } catch (const JsonError& error) {
        throw JsonError(fmt::format("{}: {}", name, error.what()), error.line);
      }
    }
  }
  return catalogue;
}

void AudioCatalogue::AddInstruments(const Json& file) {
  for (const auto& [name, content] : file.Members()) _instruments[name] = ReadInstrument(content);
}

void AudioCatalogue::AddItems(const Json& file) {
  for (const auto& [id, own] : file.Members()) {
    Json content = own;
    // "like" takes over the members of another item of the file.
    for (int depth = 0; const Json* like = content.Find("like"); ++depth) {
      const Json* base = file.Find(like->AsText());
      if (!base || depth > 8) like->Fail(fmt::format("no item \"{}\" to be like", like->AsText()));
      Json& members = content;
      std::erase_if(members.Members(), [](const Json::Member& member) { return member.first == "like"; });
      content = Join(*base, content);
    }
    auto item = std::make_shared<AudioItem>();
    item->id = id;
    SoundRecipe common;
    common.seed = SeedOf(id);
    const Json* clips = nullptr;
    for (const auto& [name, value] : content.Members()) {
      if (name == "category")
        item->category = value.AsText();
      else if (name == "volume")
        item->volume = static_cast<float>(value.AsNumber());
      else if (name == "spread")
        item->pitchSpread = static_cast<float>(value.AsNumber());
      else if (name == "clips")
        clips = &value;
      else if (!common.ReadMember(name, value, _instruments))
        value.Fail(fmt::format("unknown member \"{}\"", name));
    }
    for (const auto& other : _items)
      if (other->id == id) own.Fail(fmt::format("\"{}\" exists already", id));
    if (item->category.empty()) own.Fail(fmt::format("\"{}\" has no category", id));
    if (common.song.beats > 0 && !item->IsMusic()) own.Fail("a song starts over at its end, so only music has one");
    if (!clips) item->clips.push_back(std::make_shared<AudioClip>(common));
    for (size_t i = 0; clips && i < clips->Items().size(); ++i) {
      SoundRecipe recipe = common;
      recipe.seed += static_cast<uint32_t>(i) + 1;
      for (const auto& [name, value] : clips->Items()[i].Members())
        if (!recipe.ReadMember(name, value, _instruments)) value.Fail(fmt::format("unknown member \"{}\"", name));
      item->clips.push_back(std::make_shared<AudioClip>(std::move(recipe)));
    }
    _items.push_back(std::move(item));
  }
}

std::shared_ptr<const AudioItem> AudioCatalogue::Find(std::string_view id) const {
  std::shared_ptr<const AudioItem> match;
  for (const auto& item : _items) {
    if (item->id == id) return item;
    if (!match && Matches(item->id, id)) match = item;
  }
  return match;
}

}  // namespace engine
