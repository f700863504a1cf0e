// Helpers for drawing with OpenGL. Only for the files that do it.
#pragma once

#include <utility>
#include <vector>

#include "engine/Drawing/Meshes.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

namespace engine::gl {

// Two kinds of samplers must never name the same texture unit, not even unused: nothing would be drawn.
enum Unit { kShadows, kPicture, kFigures, kAtlas, kOther, kThird, kDepth };

// Data on the graphics card goes with its window; objects that live on load it anew for the next window.
inline uint32_t window = 0;  // the number of the one that is open

class Shader {
 public:
  Shader(const char* defines, const char* vertex, const char* fragment);
  void Use() { glUseProgram(id_); }
  // Of the one in use.
  void Set(const char* name, float value) { glUniform1f(Find(name), value); }
  void Set(const char* name, int value) { glUniform1i(Find(name), value); }
  void Set(const char* name, Vector3 v, float w = 1) { glUniform4f(Find(name), v.x, v.y, v.z, w); }
  void Set(const char* name, const Color& c) { glUniform4f(Find(name), c.r, c.g, c.b, c.a); }
  void Set(const char* name, const Matrix4& m) { glUniformMatrix4fv(Find(name), 1, GL_FALSE, m.m); }
  void Set(const char* name, const std::vector<Vector4>& all) { glUniform4fv(Find(name), static_cast<GLsizei>(all.size()), &all[0].x); }
  void Set(const char* name, int unit, GLenum kind, GLuint texture);

 private:
  int Find(const char* name);
  GLuint id_;
  std::vector<std::pair<const char*, int>> places_;
};

GLuint MakeTexture(GLenum kind, GLint filter, GLint wrap);

// Colours with their depth. Edges are smooth because each pixel has several samples or, where that takes too long, because they are found
// and softened afterwards: Resolve brings the picture into the texture.
class Surface {
 public:
  static constexpr int kSoftened = -1;  // in place of samples

  // Without a texture of its own it has that one.
  Surface(int width, int height, int samples, bool hasDepth, GLenum format = GL_RGBA8, GLuint texture = 0);
  Surface(const Surface&) = delete;
  ~Surface();
  void Bind() const;
  void BindPicture() const;  // what Resolve has left
  void Resolve(bool withDepth = false);
  void StretchTo(const Surface& other) const;  // what Resolve has left, as its picture

  const int Width, Height, Samples;
  GLuint Texture, Depth = 0;  // the depth as a texture, once it was resolved

 private:
  const uint32_t window_ = window;
  void Soften() const;
  GLuint frame_ = 0, sampled_ = 0, depthFrame_ = 0, hard_ = 0, buffers_[2] = {};
  bool ownsTexture_;
};

// A picture's copy on the card.
struct Loaded final : Picture::Drawn {
  explicit Loaded(const Picture& picture);
  ~Loaded() override;
  void Fetch(std::vector<uint32_t>& pixels) override;

  const uint32_t Window = window;
  GLuint Texture = 0;
  GLenum Format = GL_RGBA8;
  Surface* Drawn = nullptr;  // what cameras draw into
};
// Its texture as it is now; 0 for none.
GLuint TextureOf(Picture* picture);

struct LoadedMesh final : Counted {
  ~LoadedMesh();
  const uint32_t Window = window;
  GLuint Array = 0, Buffers[2] = {};
  GLsizei Count = 0;
  uint32_t Version = 0;
  bool Bends = false;  // some vertices follow two bones
  Ref<LoadedMesh> Shade;
};
const LoadedMesh& Load(Mesh& mesh);
// Only its places, and what lies close together is one: enough for a shadow.
const LoadedMesh& LoadShade(Mesh& mesh);

void Attribute(GLuint place, GLint count, GLenum type, size_t stride, size_t offset);

}  // namespace engine::gl
