#include "engine/Drawing/Picture.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>
#include <string>

#include "base/Format.h"
#include "engine/Log.h"

namespace engine {
namespace {

uint32_t Changed(uint32_t pixel, auto change) {
  const uint32_t alpha = pixel >> 24;
  uint32_t result = alpha << 24;
  for (int shift = 0; shift < 24; shift += 8) result |= std::min(255u, change(pixel >> shift & 255, alpha)) << shift;
  return result;
}

}  // namespace

Picture::Picture(int width, int height, Kind kind)
    : width_(std::max(1, width)), height_(std::max(1, height)), kind_(kind), pixels_(static_cast<size_t>(width_) * height_) {}

Ref<Picture> Picture::Read(std::string_view bytes) {
  SDL_Surface* read = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
  SDL_Surface* surface = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_ABGR8888, 0) : nullptr;
  SDL_FreeSurface(read);
  if (!surface) return nullptr;
  const auto picture = Ref<Picture>::New(surface->w, surface->h);
  for (int y = 0; y < surface->h; ++y)
    std::memcpy(&picture->pixels_[static_cast<size_t>(y) * surface->w], static_cast<const char*>(surface->pixels) + y * surface->pitch,
                surface->w * 4);
  SDL_FreeSurface(surface);
  for (uint32_t& pixel : picture->pixels_) pixel = Changed(pixel, [](uint32_t part, uint32_t alpha) { return (part * alpha + 127) / 255; });
  picture->To = picture->height_;
  return picture;
}
Ref<Picture> Picture::Load(const Str& file) {
  std::ifstream in(file.c_str(), std::ios::binary);
  return in ? Read(std::string(std::istreambuf_iterator(in), {})) : nullptr;
}

const std::vector<uint32_t>& Picture::Pixels() {
  if (IsDrawn && Copy) Copy->Fetch(pixels_);
  IsDrawn = false;
  return pixels_;
}

void Picture::Put(int x, int y, int width, int height, const uint32_t* pixels) {
  Pixels();
  const int left = std::max(0, x), right = std::min(width_, x + width), top = std::max(0, y), bottom = std::min(height_, y + height);
  if (left >= right || top >= bottom) return;
  for (int row = top; row < bottom; ++row)
    std::copy_n(pixels + static_cast<size_t>(row - y) * width + (left - x), right - left,
                &pixels_[static_cast<size_t>(row) * width_ + left]);
  From = From < To ? std::min(From, top) : top;
  To = std::max(To, bottom);
}

Str Picture::ToPng() {
  std::vector<uint32_t> pixels = Pixels();
  for (uint32_t& pixel : pixels)
    pixel = Changed(pixel, [](uint32_t part, uint32_t alpha) { return alpha ? (part * 255 + alpha / 2) / alpha : 0; });
  std::vector<char> bytes(pixels.size() * 4 + pixels.size() / 8 + 4096);  // a PNG is hardly ever larger than its pixels
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width_, height_, 32, width_ * 4, SDL_PIXELFORMAT_ABGR8888);
  SDL_RWops* to = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
  const bool isWritten = surface && to && IMG_SavePNG_RW(surface, to, 0) == 0;
  const auto size = isWritten ? static_cast<size_t>(SDL_RWtell(to)) : 0;
  if (to) SDL_RWclose(to);
  SDL_FreeSurface(surface);
  return std::string_view(bytes.data(), size);
}
bool Picture::Save(const Str& file) {
  const Str png = ToPng();
  std::ofstream out(file.c_str(), std::ios::binary);
  out.write(png.data(), static_cast<std::streamsize>(png.size()));
  out.close();
  if (!png.empty() && out) return true;
  Log::Error(Format("The picture {0} can't be written", file));
  return false;
}

}  // namespace engine
