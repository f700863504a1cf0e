// Films: an animated picture, which a texture widget shows. A film ends by the time of the frames, also if it isn't seen.
#pragma once

#include "base/Event.h"
#include "engine/Scene.h"

namespace engine {

class Picture;

struct Film : Counted {
  Str Name;
  int32_t Width = 0, Height = 0;
  struct Moment {
    std::vector<uint32_t> Pixels;  // premultiplied, red first, from the upper row down
    float Until = 0;               // seconds
  };
  std::vector<Moment> Pictures;

  float Seconds() const { return Pictures.empty() ? 0 : Pictures.back().Until; }
  // Of a GIF or WebP file. Null if it can't be read.
  static Ref<Film> Read(std::string_view bytes);
  static Ref<Film> Load(const Str& file);
};

// Shows it in the texture widget of its object.
class Video : public Component {
 public:
  Ref<Film> Shown;
  bool Loops = false;
  Event<> OnEnd;

  void Play();  // from the start; without a film it ends in the next frame
  void Stop();
  bool IsPlaying() const { return isPlaying_; }
  float Seconds() const { return seconds_; }  // since it began

 private:
  void OnDisable() override { Stop(); }
  void Update() override;
  void Show();

  Ref<Picture> picture_;
  float seconds_ = 0;
  size_t at_ = 0;
  bool isPlaying_ = false;
};

}  // namespace engine
