#pragma once
// A reference for measures: draws the same quads as the game with nothing but OpenGL.
#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <map>

#include "engine/render/Texture.h"

namespace Engine {

/// Rectangle with a part of a texture page.
struct Quad {
  int Page;
  Vec2 Corners[4];  // in pixels
  Vec2 Places[4];   // 0 to 1 across the page
};

struct Run {
  int page, first, count;  // `count` quads of the same page, from the index `first`
};

inline std::vector<Run> Runs(const std::vector<Quad>& quads) {
  std::vector<Run> runs;
  for (int i = 0; i < int(quads.size()); ++i) {
    const int page = quads[size_t(i)].Page;
    if (runs.empty() || runs.back().page != page) runs.push_back({page, i, 0});
    ++runs.back().count;
  }
  return runs;
}

inline Picture Premultiplied(Picture picture) {
  for (auto& [r, g, b, a] : picture.Pixels) {
    for (uint8_t* channel : {&r, &g, &b}) *channel = uint8_t((*channel * a + 127) / 255);
  }
  return picture;
}

/// Draws all quads from one buffer that never changes, with a draw call for each run of the same page.
class PlainGlRenderer {
 public:
  /// `pageOf` returns the picture of a page, `size` is that of the window in pixels.
  PlainGlRenderer(const std::vector<Quad>& quads, const std::function<Picture(int)>& pageOf, Vec2 size)
      : _runs(Runs(quads)) {
    const auto shader = [](GLenum kind, const char* text) {
      const GLuint shader = glCreateShader(kind);
      glShaderSource(shader, 1, &text, nullptr);
      glCompileShader(shader);
      return shader;
    };
    _program = glCreateProgram();
    glAttachShader(_program, shader(GL_VERTEX_SHADER, R"(#version 300 es
      layout(location = 0) in vec4 place;
      layout(location = 1) in vec4 tint;
      out highp vec2 at;
      out mediump vec4 colour;
      void main() { at = place.zw; colour = tint; gl_Position = vec4(place.xy, 0.0, 1.0); })"));
    glAttachShader(_program, shader(GL_FRAGMENT_SHADER, R"(#version 300 es
      precision mediump float;
      uniform sampler2D picture;
      in highp vec2 at;
      in vec4 colour;
      out vec4 result;
      void main() { result = texture(picture, at) * colour; })"));
    glLinkProgram(_program);

    struct Vertex {
      float x, y, u, v;
      uint32_t tint;
    };
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    for (auto& quad : quads) {
      const uint32_t first = uint32_t(vertices.size());
      for (int i = 0; i < 4; ++i) {
        const Vec2 place = quad.Corners[i] / (size / 2) - Vec2{1, 1}, at = quad.Places[i];
        vertices.push_back({place.x, place.y, at.x, at.y, ~0u});
      }
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    glGenVertexArrays(1, &_layout);
    glBindVertexArray(_layout);
    GLuint buffers[2];
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 4, GL_FLOAT, false, sizeof(Vertex), nullptr);
    glEnableVertexAttribArray(1);
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), reinterpret_cast<void*>(16));

    for (auto& run : _runs) {
      GLuint& name = _textures[run.page];
      if (name) continue;
      const Picture picture = Premultiplied(pageOf(run.page));
      glGenTextures(1, &name);
      glBindTexture(GL_TEXTURE_2D, name);
      glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, picture.Width, picture.Height);
      glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE,
                      picture.Pixels.data());
      for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
      for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    }
  }

  void Frame() {
    glClearColor(0x93 / 255.f, 0xC6 / 255.f, 0x53 / 255.f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glUseProgram(_program);
    glBindVertexArray(_layout);
    for (auto& run : _runs) {
      glBindTexture(GL_TEXTURE_2D, _textures[run.page]);
      glDrawElements(GL_TRIANGLES, run.count * 6, GL_UNSIGNED_INT, reinterpret_cast<void*>(size_t(run.first) * 24));
    }
    SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow());
    glFinish();
  }

 private:
  std::vector<Run> _runs;
  std::map<int, GLuint> _textures;
  GLuint _program = 0, _layout = 0;
};

}  // namespace Engine
