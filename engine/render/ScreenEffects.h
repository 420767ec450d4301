#pragma once
#include "engine/asset/Asset.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class Painter;

/// Beside a camera: goes over its finished picture, below the screens.
class ScreenEffect : public Component {
  ENGINE_CLASS(ScreenEffect, Component)

 public:
  virtual void Paint(Painter& painter, const Rect& pixels) {}
};

/// The mood of a place.
class PostProfile : public DataAsset {
  ENGINE_CLASS(PostProfile, DataAsset)

 public:
  Color tint = Color::Clear();      // over everything; the things themselves are drawn in it, which costs no pixels
  Color vignette = Color::Clear();  // darkens or colours the edges
};

class PostProcessing : public ScreenEffect {
  ENGINE_CLASS(PostProcessing, ScreenEffect)

 public:
  Ref<PostProfile> GetProfile() const { return profile; }
  void SetProfile(const Ref<PostProfile>& value) { profile = value; }
  void Paint(Painter& painter, const Rect& pixels) override;

 private:
  Ref<PostProfile> profile;
};

/// Rushes towards the middle of the picture: streaks from the edges, longer for a larger width.
class RadialBlur : public ScreenEffect {
  ENGINE_CLASS(RadialBlur, ScreenEffect)

 public:
  float blurWidth = 0, blurStrength = 1;

  float GetBlurWidth() const { return blurWidth; }
  void SetBlurWidth(float width) { blurWidth = width; }
  void Paint(Painter& painter, const Rect& pixels) override;
};

/// A picture that cameras could draw into. Nothing does yet: it keeps its size and stays empty.
class RenderTexture : public Asset {
  ENGINE_CLASS(RenderTexture, Asset)

 public:
  static Ref<RenderTexture> Create(int width, int height, int depthBits = 0);
  /// Known to all materials under that name.
  static void SetGlobal(const std::string& name, const Ref<RenderTexture>& texture);
  static Ref<RenderTexture> GetGlobal(const std::string& name);
  /// A full-screen copy through a material, which may blur; none stands for the screen. Empty pictures copy to nothing.
  static void CopyPicture(const Ref<RenderTexture>& from, const Ref<RenderTexture>& to,
                          const Ref<Material>& through = {}) {}

  int Width() const { return _width; }
  int Height() const { return _height; }

 private:
  int _width = 0, _height = 0;
};

}  // namespace engine
