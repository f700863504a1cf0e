// Pictures that materials and widgets show: read from a file, made of pixels and changed in part, or drawn by a camera. All of it works
// without a window; what cameras draw stays empty there.
#pragma once

#include <vector>

#include "base/Counted.h"
#include "base/Enum.h"
#include "base/Ref.h"
#include "base/Str.h"

namespace engine {

class Picture : public Counted {
 public:
  ENUM(Kind, uint8_t, Colors, FineColors, FewColors);  // 8 bits each, 16 as real numbers, 4; pixels are always read with 8

  Picture(int width, int height, Kind kind = Kind::Colors);  // transparent
  // Of a PNG, JPEG and the like. Null if it can't be read.
  static Ref<Picture> Read(std::string_view bytes);
  static Ref<Picture> Load(const Str& file);

  Str Name;               // the asset's, if it is one
  bool IsByName = false;  // it has no pixels: the UI draws a sprite of that name

  int Width() const { return width_; }
  int Height() const { return height_; }
  Kind What() const { return kind_; }
  // Row by row from the upper one, premultiplied, red in the lowest byte. A camera's picture is fetched from the card.
  const std::vector<uint32_t>& Pixels();
  // A part of the picture, or all of it. Points outside are left out.
  void Put(int x, int y, int width, int height, const uint32_t* pixels);
  Str ToPng();
  // False, with a line in the log, if the file can't be written.
  bool Save(const Str& file);

  bool Repeats = false;    // beyond its edges, else those go on
  bool IsSmooth = true;    // between its pixels
  bool IsTinyToo = false;  // has smaller copies for when it is seen from afar

  // The renderer's own data for this picture.
  struct Drawn : Counted {
    virtual ~Drawn() = default;
    virtual void Fetch(std::vector<uint32_t>& pixels) = 0;
  };
  Ref<Drawn> Copy;
  bool IsDrawn = false;  // by a camera since the pixels were read
  int From = 0, To = 0;  // rows that changed since Copy has taken them over

 private:
  int width_, height_;
  Kind kind_;
  std::vector<uint32_t> pixels_;
};

}  // namespace engine
