#include "engine/Drawing/OpenGl.h"

#include <algorithm>
#include <cstddef>
#include <numeric>
#include <optional>
#include <unordered_map>
#include <unordered_set>

#include "base/Errors.h"
#include "base/Format.h"
#include "engine/Drawing/Shaders.h"

namespace engine::gl {

Shader::Shader(const char* defines, const char* vertex, const char* fragment) : id_(glCreateProgram()) {
  for (const auto& [kind, source] : {std::pair{GL_VERTEX_SHADER, vertex}, std::pair{GL_FRAGMENT_SHADER, fragment}}) {
    const GLuint shader = glCreateShader(kind);
    const char* parts[] = {"#version 330 core\n", defines, source};
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    glAttachShader(id_, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(id_);
  GLint linked = 0;
  glGetProgramiv(id_, GL_LINK_STATUS, &linked);
  char log[2000] = "";
  if (!linked) glGetProgramInfoLog(id_, sizeof log, nullptr, log);
  if (!linked) throw Error(Format("A shader does not link: {0}", log));
}
void Shader::Set(const char* name, int unit, GLenum kind, GLuint texture) {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(kind, texture);
  Set(name, unit);
}
// Names are literals, so mostly the pointer tells.
int Shader::Find(const char* name) {
  for (const auto& [known, place] : places_)
    if (known == name) return place;
  return places_.emplace_back(name, glGetUniformLocation(id_, name)).second;
}

GLuint MakeTexture(GLenum kind, GLint filter, GLint wrap) {
  GLuint id;
  glGenTextures(1, &id);
  glActiveTexture(GL_TEXTURE0 + kPicture);  // what others have bound stays
  glBindTexture(kind, id);
  glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, filter == GL_NEAREST ? GL_NEAREST : GL_LINEAR);
  glTexParameteri(kind, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(kind, GL_TEXTURE_WRAP_T, wrap);
  return id;
}

Surface::Surface(int width, int height, int samples, bool hasDepth, GLenum format, GLuint texture)
    : Width(width), Height(height), Samples(samples), Texture(texture), ownsTexture_(!texture) {
  if (!texture) {
    Texture = MakeTexture(GL_TEXTURE_2D, GL_LINEAR, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(format), width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  }
  glGenFramebuffers(1, &frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Texture, 0);
  if (!hasDepth) return;
  glGenRenderbuffers(2, buffers_);
  if (samples) {
    glGenFramebuffers(1, &sampled_);
    glBindFramebuffer(GL_FRAMEBUFFER, sampled_);
  }
  if (samples == kSoftened) {
    hard_ = MakeTexture(GL_TEXTURE_2D, GL_LINEAR, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(format), width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, hard_, 0);
  } else if (samples) {
    glBindRenderbuffer(GL_RENDERBUFFER, buffers_[0]);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffers_[0]);
  }
  glBindRenderbuffer(GL_RENDERBUFFER, buffers_[1]);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::max(samples, 0), GL_DEPTH24_STENCIL8, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, buffers_[1]);
}
Surface::~Surface() {
  if (window_ != window) return;
  if (ownsTexture_) glDeleteTextures(1, &Texture);
  glDeleteTextures(1, &Depth);
  glDeleteTextures(1, &hard_);
  glDeleteFramebuffers(1, &frame_);
  glDeleteFramebuffers(1, &sampled_);
  glDeleteFramebuffers(1, &depthFrame_);
  glDeleteRenderbuffers(2, buffers_);
}
void Surface::Bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, sampled_ ? sampled_ : frame_);
  glViewport(0, 0, Width, Height);
}
void Surface::BindPicture() const {
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glViewport(0, 0, Width, Height);
}
void Surface::Resolve(bool withDepth) {
  if (withDepth && !Depth) {
    Depth = MakeTexture(GL_TEXTURE_2D, GL_NEAREST, GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH24_STENCIL8, Width, Height, 0, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, nullptr);
    glGenFramebuffers(1, &depthFrame_);
    glBindFramebuffer(GL_FRAMEBUFFER, depthFrame_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, Depth, 0);
    glDrawBuffer(GL_NONE);
  }
  const auto copy = [&](GLuint to, GLbitfield what) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, sampled_ ? sampled_ : frame_);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, what, GL_NEAREST);
  };
  if (sampled_) hard_ ? Soften() : copy(frame_, GL_COLOR_BUFFER_BIT);
  if (withDepth) copy(depthFrame_, GL_DEPTH_BUFFER_BIT);
}

void Surface::StretchTo(const Surface& other) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.frame_);
  glBlitFramebuffer(0, 0, Width, Height, 0, 0, other.Width, other.Height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}
void Surface::Soften() const {
  static uint32_t opened = 0;
  static std::optional<Shader> shader;
  static GLuint empty;
  if (opened != window) {
    shader.emplace("", shaders::kCopyVertex, shaders::kEdgesFragment);
    glGenVertexArrays(1, &empty);
    opened = window;
  }
  BindPicture();
  for (const GLenum state : {GL_DEPTH_TEST, GL_CULL_FACE, GL_BLEND, GL_SCISSOR_TEST}) glDisable(state);
  glBindVertexArray(empty);
  shader->Use();
  shader->Set("picture", kPicture, GL_TEXTURE_2D, hard_);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

Loaded::Loaded(const Picture& picture) {
  if (picture.What() == Picture::Kind::FineColors) Format = GL_RGBA16F;
  if (picture.What() == Picture::Kind::FewColors) Format = GL_RGBA4;
  const GLint filter = !picture.IsSmooth ? GL_NEAREST : picture.IsTinyToo ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR;
  Texture = MakeTexture(GL_TEXTURE_2D, filter, picture.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(Format), picture.Width(), picture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
}
Loaded::~Loaded() {
  delete Drawn;
  if (Window == window) glDeleteTextures(1, &Texture);
}
void Loaded::Fetch(std::vector<uint32_t>& pixels) {
  if (Window != window) return;
  glActiveTexture(GL_TEXTURE0 + kPicture);
  glBindTexture(GL_TEXTURE_2D, Texture);
  glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
}

GLuint TextureOf(Picture* picture) {
  if (!picture) return 0;
  const bool isNew = !picture->Copy || static_cast<Loaded&>(*picture->Copy).Window != window;
  if (isNew) picture->Copy = Ref<Loaded>::New(*picture);
  const GLuint texture = static_cast<Loaded*>(picture->Copy.get())->Texture;
  const int from = isNew ? 0 : picture->From, to = isNew ? picture->Height() : picture->To;
  if (from < to && !picture->IsDrawn) {
    glActiveTexture(GL_TEXTURE0 + kPicture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, picture->Width(), to - from, GL_RGBA, GL_UNSIGNED_BYTE,
                    &picture->Pixels()[static_cast<size_t>(from) * picture->Width()]);
    if (picture->IsTinyToo) glGenerateMipmap(GL_TEXTURE_2D);
  }
  picture->From = picture->To = 0;
  return texture;
}

LoadedMesh::~LoadedMesh() {
  if (Window != window) return;
  glDeleteVertexArrays(1, &Array);
  glDeleteBuffers(2, Buffers);
}
void Attribute(GLuint place, GLint count, GLenum type, size_t stride, size_t offset) {
  glEnableVertexAttribArray(place);
  glVertexAttribPointer(place, count, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride), reinterpret_cast<void*>(offset));
}
static void Fill(LoadedMesh& mesh, const void* vertices, size_t size, const std::vector<uint32_t>& indices) {
  mesh.Count = static_cast<GLsizei>(indices.size());
  glBindVertexArray(mesh.Array);
  glBindBuffer(GL_ARRAY_BUFFER, mesh.Buffers[0]);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), vertices, GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.Buffers[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * 4, indices.data(), GL_STATIC_DRAW);
  glEnableVertexAttribArray(3);
  glEnableVertexAttribArray(4);
  glVertexAttribDivisor(4, 1);
}
static Ref<LoadedMesh> MakeMesh() {
  const auto made = Ref<LoadedMesh>::New();
  glGenVertexArrays(1, &made->Array);
  glGenBuffers(2, made->Buffers);
  return made;
}

const LoadedMesh& Load(Mesh& mesh) {
  if (!mesh.Copy || static_cast<LoadedMesh&>(*mesh.Copy).Window != window) mesh.Copy = MakeMesh();
  auto& copy = static_cast<LoadedMesh&>(*mesh.Copy);
  if (copy.Count && copy.Version == mesh.Version) return copy;
  copy.Version = mesh.Version;
  copy.Shade = nullptr;
  const std::vector<Vertex>& vertices = mesh.Data.Vertices;
  copy.Bends = std::ranges::any_of(vertices, [](const Vertex& vertex) { return vertex.Share > 0; });
  Fill(copy, vertices.data(), vertices.size() * sizeof(Vertex), mesh.Data.Indices);
  Attribute(0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Position));
  Attribute(1, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Normal));
  Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, Color));
  glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, Bone)));
  Attribute(5, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Place));
  return copy;
}

namespace {

struct Corner {
  Vector3 Position;
  uint8_t Part[4];
};

// Eyes, buckles, buttons: what is small and lies on something larger isn't missed in a shadow.
void LeaveTrifles(std::vector<uint32_t>& indices, const std::vector<Corner>& corners) {
  constexpr float kTrifle = .25f;  // metres
  std::vector<uint32_t> next(corners.size());
  std::iota(next.begin(), next.end(), 0u);
  const auto pieceOf = [&](uint32_t corner) {
    while (next[corner] != corner) corner = next[corner] = next[next[corner]];
    return corner;
  };
  for (size_t i = 0; i < indices.size(); i += 3)
    for (const size_t other : {i + 1, i + 2}) next[pieceOf(indices[other])] = pieceOf(indices[i]);
  struct Piece {
    Vector3 Low{1e9f, 1e9f, 1e9f}, High{-1e9f, -1e9f, -1e9f};
    float Size() const { return (High - Low).Length(); }
  };
  std::unordered_map<uint32_t, Piece> pieces;
  for (const uint32_t index : indices) {
    Piece& piece = pieces[pieceOf(index)];
    const Vector3 p = corners[index].Position;
    piece.Low = {std::min(piece.Low.x, p.x), std::min(piece.Low.y, p.y), std::min(piece.Low.z, p.z)};
    piece.High = {std::max(piece.High.x, p.x), std::max(piece.High.y, p.y), std::max(piece.High.z, p.z)};
  }
  std::unordered_set<uint32_t> trifles;
  for (const auto& [index, piece] : pieces) {
    const Vector3 p = (piece.Low + piece.High) * .5f;
    const float size = piece.Size();
    if (size < kTrifle && std::ranges::any_of(pieces, [&](const auto& other) {
          const auto& [low, high] = std::pair(other.second.Low, other.second.High);
          return p.x > low.x && p.y > low.y && p.z > low.z && p.x < high.x && p.y < high.y && p.z < high.z &&
                 other.second.Size() > size * 2;
        }))
      trifles.insert(index);
  }
  size_t kept = 0;
  for (size_t i = 0; i < indices.size(); i += 3)
    if (!trifles.contains(pieceOf(indices[i]))) std::copy_n(&indices[i], 3, &indices[kept]), kept += 3;
  indices.resize(kept);
}

}  // namespace

const LoadedMesh& LoadShade(Mesh& mesh) {
  auto& whole = const_cast<LoadedMesh&>(Load(mesh));
  if (whole.Shade) return *whole.Shade;
  whole.Shade = MakeMesh();
  std::vector<Corner> corners;
  std::unordered_map<uint64_t, uint32_t> known;
  const float step = std::max(.025f, (mesh.High - mesh.Low).Length() / 4000);  // metres
  const auto cornerOf = [&](uint32_t index) {
    const Vertex& vertex = mesh.Data.Vertices[index];
    const Vector3 place = (vertex.Position - mesh.Low) * (1 / step);
    uint64_t key = 0;
    for (const float axis : {place.x, place.y, place.z}) key = key << 12 | static_cast<uint64_t>(axis + .5f);
    for (const uint8_t part : {vertex.Bone, vertex.Second, vertex.Share}) key = key << 8 | part;
    const auto [at, isNew] = known.try_emplace(key, static_cast<uint32_t>(corners.size()));
    if (isNew) corners.push_back({vertex.Position, {vertex.Bone, 0, vertex.Second, vertex.Share}});
    return at->second;
  };
  std::vector<uint32_t> indices;
  for (size_t i = 0; i + 2 < mesh.Data.Indices.size(); i += 3) {
    const uint32_t a = cornerOf(mesh.Data.Indices[i]), b = cornerOf(mesh.Data.Indices[i + 1]), c = cornerOf(mesh.Data.Indices[i + 2]);
    if (a != b && b != c && c != a) indices.insert(indices.end(), {a, b, c});
  }
  if ((mesh.High - mesh.Low).Length() < 10) LeaveTrifles(indices, corners);
  whole.Shade->Bends = whole.Bends;
  Fill(*whole.Shade, corners.data(), corners.size() * sizeof(Corner), indices);
  Attribute(0, 3, GL_FLOAT, sizeof(Corner), offsetof(Corner, Position));
  glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, sizeof(Corner), reinterpret_cast<void*>(offsetof(Corner, Part)));
  return *whole.Shade;
}

}  // namespace engine::gl
