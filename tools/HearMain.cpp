// The program behind tools/hear.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <utility>

#include "engine/audio/AudioCatalogue.h"
#include "engine/audio/Loudness.h"

namespace {

using namespace engine;

constexpr char kHelp[] = R"(Usage: tools/hear [--save FOLDER] [SOUND]...
Makes the sounds of content/sounds, music aside, and tells of each how long it is, how loud, and how loud on a phone,
which plays little below 400 Hz. What loses more than 6 dB there needs something higher. Without a SOUND: all.

  --save FOLDER  also writes them there, as WAV files
)";

SoundBuffer Separate(const AudioSamples& samples) {
  SoundBuffer sound(samples.Frames());
  for (size_t i = 0; i < sound.Frames(); ++i) {
    sound.left[i] = samples.frames[i * 2] / 32768.0f;
    sound.right[i] = samples.frames[i * 2 + 1] / 32768.0f;
  }
  return sound;
}

/// Takes off what a small loudspeaker can't play.
void Thin(std::vector<float>& samples) {
  constexpr double kCutoff = 400, kAngle = 2 * 3.14159265 * kCutoff / SoundBuffer::kRate;
  for (const double q : {0.5412, 1.3066}) {  // a Butterworth filter of fourth order
    const double alpha = std::sin(kAngle) / (2 * q), cosine = std::cos(kAngle), scale = 1 + alpha;
    const double edge = (1 + cosine) / 2 / scale, a1 = -2 * cosine / scale, a2 = (1 - alpha) / scale;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (float& sample : samples) {
      const double x = sample, y = edge * (x - 2 * x1 + x2) - a1 * y1 - a2 * y2;
      x2 = std::exchange(x1, x);
      y2 = std::exchange(y1, y);
      sample = static_cast<float>(y);
    }
  }
}

void Save(const AudioSamples& samples, const std::string& path) {
  constexpr uint32_t kRate = SoundBuffer::kRate, kFrameSize = 4;
  const uint32_t size = static_cast<uint32_t>(samples.Frames()) * kFrameSize;
  const uint32_t header[] = {
      0x46464952, 36 + size, 0x45564157, 0x20746d66, 16, 0x00020001, kRate, kRate * kFrameSize, 0x00100000 | kFrameSize,
      0x61746164, size};
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(header), sizeof header);
  file.write(reinterpret_cast<const char*>(samples.frames.data()), size);
}

}  // namespace

int main(int argc, char** argv) {
  std::string folder;
  std::vector<std::string> wanted(argv + 1, argv + argc);
  if (const auto save = std::ranges::find(wanted, "--save"); save != wanted.end() && save + 1 != wanted.end()) {
    folder = save[1];
    std::filesystem::create_directories(folder);
    wanted.erase(save, save + 2);
  }
  if (std::ranges::any_of(wanted, [](const std::string& word) { return word.starts_with("--"); })) {
    fmt::print("{}", kHelp);
    return wanted.front() == "--help" ? 0 : 2;
  }
  fmt::print("seconds  loudness  on a phone\n");
  const auto catalogue = AudioCatalogue::Open("content/sounds");
  for (const auto& item : catalogue->Items()) {
    if (item->IsMusic() || (!wanted.empty() && std::ranges::find(wanted, item->id) == wanted.end())) continue;
    for (size_t i = 0; i < item->clips.size(); ++i) {
      const auto samples = item->clips[i]->Make();
      const std::string name = item->clips.size() > 1 ? fmt::format("{} {}", item->id, i + 1) : item->id;
      SoundBuffer sound = Separate(*samples);
      const float loudness = MeasureLoudness(sound);
      Thin(sound.left);
      Thin(sound.right);
      const float onPhone = MeasureLoudness(sound);
      fmt::print("{:7.2f}  {:8.1f}  {:10.1f}  {}{}\n", sound.Seconds(), loudness, onPhone, name,
                 onPhone < loudness - 6 ? "  <- mostly bass" : "");
      if (!folder.empty()) Save(*samples, folder + "/" + name + ".wav");
    }
  }
}
