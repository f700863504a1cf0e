#include "engine/Ui/Video.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <string>
#include <utility>

#include "engine/Ui/Pictures.h"

namespace engine {

Ref<Film> Film::Read(std::string_view bytes) {
  IMG_Animation* read = IMG_LoadAnimation_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
  if (!read) return {};
  const auto film = Ref<Film>::New();
  film->Width = read->w, film->Height = read->h;
  float until = 0;
  for (int i = 0; i < read->count; ++i) {
    SDL_Surface* drawn = SDL_ConvertSurfaceFormat(read->frames[i], SDL_PIXELFORMAT_ABGR8888, 0);
    if (!drawn) continue;
    SDL_PremultiplyAlpha(drawn->w, drawn->h, drawn->format->format, drawn->pixels, drawn->pitch, drawn->format->format, drawn->pixels,
                         drawn->pitch);
    until += static_cast<float>(std::max(read->delays[i], 10)) / 1000;
    Moment& picture = film->Pictures.emplace_back();
    picture.Until = until;
    for (int y = 0; y < drawn->h; ++y) {
      const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(drawn->pixels) + y * drawn->pitch);
      picture.Pixels.insert(picture.Pixels.end(), row, row + drawn->w);
    }
    SDL_FreeSurface(drawn);
  }
  IMG_FreeAnimation(read);
  return film->Pictures.empty() ? nullptr : film;
}

Ref<Film> Film::Load(const Str& file) {
  std::ifstream in(file.c_str(), std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(in), {});
  const auto film = Read(bytes);
  if (film) film->Name = file;
  return film;
}

void Video::Play() {
  seconds_ = 0, at_ = 0, isPlaying_ = true;
  Show();
}
void Video::Stop() { isPlaying_ = false; }

void Video::Update() {
  if (!isPlaying_) return;
  seconds_ += Time::unscaledDeltaTime();
  const float whole = Shown ? Shown->Seconds() : 0;
  if (seconds_ >= whole && !(Loops && whole > 0)) {
    isPlaying_ = false;
    OnEnd();
    return;
  }
  const float at = std::fmod(seconds_, whole);
  size_t now = 0;
  while (now + 1 < Shown->Pictures.size() && Shown->Pictures[now].Until <= at) ++now;
  if (std::exchange(at_, now) != now) Show();
}

void Video::Show() {
  const auto texture = Object().GetComponent<Texture>();
  if (!texture || !Shown) return;
  if (!picture_ || picture_->Width() != Shown->Width || picture_->Height() != Shown->Height)
    picture_ = Ref<Picture>::New(Shown->Width, Shown->Height);
  picture_->Put(0, 0, Shown->Width, Shown->Height, Shown->Pictures[at_].Pixels.data());
  if (!(texture->Picture() == picture_)) texture->Picture(picture_);
}

}  // namespace engine
