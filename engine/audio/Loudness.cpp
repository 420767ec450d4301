#include "engine/audio/Loudness.h"

namespace engine {
namespace {

struct Biquad {
  double b0, b1, b2, a1, a2;
  double x1 = 0, x2 = 0, y1 = 0, y2 = 0;

  double operator()(double x) {
    const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = std::exchange(x1, x);
    y2 = std::exchange(y1, y);
    return y;
  }
};

/// The weighting of ITU-R BS.1770 for 44.1 kHz: heads make treble louder, ears hear little bass.
double SumOfSquares(const std::vector<float>& samples, std::vector<double>& squares) {
  Biquad shelf{1.5308412300503478, -2.6509799951547297, 1.169079079921587, -1.6636551132560202, 0.7125954280732254};
  Biquad highPass{1, -2, 1, -1.9891696736297957, 0.9891990357870394};
  double sum = 0;
  for (size_t i = 0; i < samples.size(); ++i) {
    const double y = highPass(shelf(samples[i]));
    squares[i] += y * y;
    sum += y * y;
  }
  return sum;
}

}  // namespace

float MeasureLoudness(const SoundBuffer& sound) {
  constexpr size_t window = SoundBuffer::kRate / 5, longSound = SoundBuffer::kRate * 10;
  if (sound.Frames() == 0) return -100;
  std::vector<double> squares(sound.Frames());
  const double total = SumOfSquares(sound.left, squares) + SumOfSquares(sound.right, squares);
  double mean = total / static_cast<double>(sound.Frames());
  if (sound.Frames() < longSound) {
    double running = 0, most = 0;
    for (size_t i = 0; i < squares.size(); ++i) {
      running += squares[i] - (i >= window ? squares[i - window] : 0);
      most = std::max(most, running);
    }
    mean = most / window;
  }
  return static_cast<float>(-0.691 + 10 * std::log10(std::max(mean, 1e-10)));
}

void SetLoudness(SoundBuffer& sound, float decibels) {
  // Rounding off peaks takes away loudness, so the second turn makes up for it.
  for (int turn = 0; turn < 2; ++turn) {
    const float gain = std::pow(10.0f, (decibels - MeasureLoudness(sound)) / 20);
    for (auto* side : {&sound.left, &sound.right}) {
      for (float& sample : *side) {
        sample *= gain;
        const float size = std::abs(sample);
        if (size > 0.7f) sample = std::copysign(0.7f + 0.28f * std::tanh((size - 0.7f) / 0.28f), sample);
      }
    }
  }
}

}  // namespace engine
