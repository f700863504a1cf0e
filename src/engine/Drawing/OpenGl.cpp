#include "engine/Drawing/OpenGl.h"

#include <cstddef>

#include "base/Errors.h"
#include "base/Format.h"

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
    glBindRenderbuffer(GL_RENDERBUFFER, buffers_[0]);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffers_[0]);
  }
  glBindRenderbuffer(GL_RENDERBUFFER, buffers_[1]);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, buffers_[1]);
}
Surface::~Surface() {
  if (window_ != window) return;
  if (ownsTexture_) glDeleteTextures(1, &Texture);
  glDeleteTextures(1, &Depth);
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
  if (sampled_) copy(frame_, GL_COLOR_BUFFER_BIT);
  if (withDepth) copy(depthFrame_, GL_DEPTH_BUFFER_BIT);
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
const LoadedMesh& Load(Mesh& mesh) {
  if (!mesh.Copy || static_cast<LoadedMesh&>(*mesh.Copy).Window != window) {
    const auto made = Ref<LoadedMesh>::New();
    glGenVertexArrays(1, &made->Array);
    glGenBuffers(2, made->Buffers);
    mesh.Copy = made;
  }
  auto& copy = static_cast<LoadedMesh&>(*mesh.Copy);
  if (copy.Count && copy.Version == mesh.Version) return copy;
  copy.Version = mesh.Version;
  copy.Count = static_cast<GLsizei>(mesh.Data.Indices.size());
  glBindVertexArray(copy.Array);
  glBindBuffer(GL_ARRAY_BUFFER, copy.Buffers[0]);
  glBufferData(GL_ARRAY_BUFFER, mesh.Data.Vertices.size() * sizeof(Vertex), mesh.Data.Vertices.data(), GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.Buffers[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, mesh.Data.Indices.size() * 4, mesh.Data.Indices.data(), GL_STATIC_DRAW);
  Attribute(0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Position));
  Attribute(1, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Normal));
  Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, Color));
  glEnableVertexAttribArray(3);
  glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, Bone)));
  Attribute(5, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, Place));
  glEnableVertexAttribArray(4);
  glVertexAttribDivisor(4, 1);
  return copy;
}

}  // namespace engine::gl
