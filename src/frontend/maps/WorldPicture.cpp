#include "frontend/maps/WorldPicture.h"

#include <algorithm>
#include <array>
#include <cmath>

using engine::Vector2;

namespace {

// Soft hills between -1 and 1, the same on every machine.
float Hills(float x, float y) {
  const auto corner = [](int i, int j) {
    uint32_t hash = static_cast<uint32_t>(i) * 374761393u + static_cast<uint32_t>(j) * 668265263u;
    hash = (hash ^ hash >> 13) * 1274126177u;
    return static_cast<float>((hash ^ hash >> 16) & 1023) / 511.5f - 1;
  };
  const float left = std::floor(x), below = std::floor(y);
  const auto soft = [](float t) { return t * t * (3 - 2 * t); };
  const float right = soft(x - left), up = soft(y - below);
  const int i = static_cast<int>(left), j = static_cast<int>(below);
  return std::lerp(std::lerp(corner(i, j), corner(i + 1, j), right), std::lerp(corner(i, j + 1), corner(i + 1, j + 1), right), up);
}
float Land(float x, float y) { return Hills(x * 5, y * 5) * .5f + Hills(x * 13, y * 13) * .3f + Hills(x * 31, y * 31) * .2f; }

// How far a point is from a road, and how far along it.
Vector2 FromRoad(Vector2 p, Vector2 a, Vector2 b) {
  const Vector2 way = b - a, at = p - a;
  const float length = std::hypot(way.x, way.y);
  const float along = length > 0 ? std::clamp((at.x * way.x + at.y * way.y) / length, 0.f, length) : 0;
  const Vector2 next = length > 0 ? way * (along / length) : Vector2();
  return {std::hypot(at.x - next.x, at.y - next.y), along};
}

struct Shade {
  float r, g, b;
  void Cover(Shade over, float share) {
    share = std::clamp(share, 0.f, 1.f);
    r = std::lerp(r, over.r, share), g = std::lerp(g, over.g, share), b = std::lerp(b, over.b, share);
  }
  uint32_t Pixel() const { return 0xff000000 | static_cast<uint32_t>(b) << 16 | static_cast<uint32_t>(g) << 8 | static_cast<uint32_t>(r); }
};
constexpr Shade kDeep{28, 52, 80}, kShallow{43, 80, 112}, kSand{216, 197, 140}, kRoad{230, 214, 164};
constexpr std::array<Shade, 4> kGreens{{{92, 138, 86}, {123, 166, 103}, {147, 184, 115}, {169, 198, 132}}};

}  // namespace

Ref<engine::Picture> PaintWorld(const std::vector<Vector2>& places, int width, int height) {
  const float high = static_cast<float>(height), wide = static_cast<float>(width) / high;
  std::vector<uint32_t> pixels;
  pixels.reserve(static_cast<size_t>(width * height));
  for (int y = height - 1; y >= 0; --y)
    for (int x = 0; x < width; ++x) {
      const Vector2 p{(static_cast<float>(x) + .5f) / high, (static_cast<float>(y) + .5f) / high};
      Vector2 road{9, 0};
      for (size_t i = 0; i < places.size(); ++i) {
        const Vector2 at{places[i].x * wide, places[i].y}, last = i ? Vector2{places[i - 1].x * wide, places[i - 1].y} : at;
        if (const Vector2 here = FromRoad(p, last, at); here.x < road.x) road = here;
      }
      const float hills = Land(p.x, p.y), inland = .24f - road.x + hills * .12f, height = (hills + .55f) * 3.6f;
      // Edges are soft for about a pixel.
      Shade shade = kDeep;
      shade.Cover(kShallow, (inland + .03f) * high);
      shade.Cover(kSand, inland * high);
      for (size_t i = 0; i < kGreens.size(); ++i)
        shade.Cover(kGreens[i], std::min((inland - .02f) * high, i ? (height - static_cast<float>(i)) * high / 30 : 1));
      const float dash = std::abs(std::fmod(road.y, .03f) - .015f);
      shade.Cover(kRoad, std::min((.0035f - road.x) * high + .5f, (.009f - dash) * high));
      pixels.push_back(shade.Pixel());
    }
  const auto picture = Ref<engine::Picture>::New(width, height);
  picture->Put(0, 0, width, height, pixels.data());
  return picture;
}
