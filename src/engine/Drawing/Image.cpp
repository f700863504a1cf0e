#include "engine/Drawing/Image.h"

#include <SDL2/SDL_image.h>

#include <cstring>

namespace engine {

Ref<Image> Image::Load(const Str& path) {
  SDL_Surface* file = IMG_Load(path.c_str());
  SDL_Surface* read = file ? SDL_ConvertSurfaceFormat(file, SDL_PIXELFORMAT_ABGR8888, 0) : nullptr;
  SDL_FreeSurface(file);
  if (!read) return nullptr;
  auto image = Ref<Image>::New();
  image->Width = read->w, image->Height = read->h;
  image->Pixels.resize(static_cast<size_t>(read->w) * static_cast<size_t>(read->h));
  for (int y = 0; y < read->h; ++y)
    std::memcpy(&image->Pixels[static_cast<size_t>(y) * read->w], static_cast<char*>(read->pixels) + y * read->pitch, read->w * 4);
  SDL_FreeSurface(read);
  for (uint32_t& pixel : image->Pixels) {
    const uint32_t alpha = pixel >> 24;
    uint32_t mixed = alpha << 24;
    for (const int shift : {0, 8, 16}) mixed |= ((pixel >> shift & 255) * alpha / 255) << shift;
    pixel = mixed;
  }
  return image;
}

}  // namespace engine
