#include "engine/render/Card.h"

#include <GLES3/gl3.h>

#include "engine/base/Log.h"
#include "engine/render/Painter.h"

namespace Engine {
namespace {

// Each batch is drawn with as little as it needs: LAYERS if its pictures lie on several layers, COVERS if colours are
// added, MASKED if it shows only where a mask is.
constexpr char VERTEX[] = R"(
layout(location = 0) in vec4 place;
layout(location = 1) in vec4 times;
layout(location = 2) in vec4 plus;
out highp vec2 at;
out mediump vec4 multiply;
#ifdef LAYERS
flat out highp float layer;
#endif
#ifdef COVERS
flat out mediump vec3 add;
#endif
void main() {
  at = place.zw;
  multiply = times;
#ifdef LAYERS
  layer = plus.a * 255.0;
#endif
#ifdef COVERS
  add = plus.rgb;
#endif
  gl_Position = vec4(place.xy, 0.0, 1.0);
})";

constexpr char FRAGMENT[] = R"(
precision mediump float;
precision mediump sampler2DArray;
uniform sampler2DArray pictures;
in highp vec2 at;
in vec4 multiply;
#ifdef LAYERS
flat in highp float layer;
#else
uniform highp float layer;
#endif
#ifdef COVERS
flat in vec3 add;
#endif
#ifdef MASKED
uniform sampler2D masks;
uniform highp ivec2 shift;  // from here to the mask
#endif
out vec4 colour;
void main() {
  vec4 pixel = texture(pictures, vec3(at, layer));
  colour = pixel * multiply;
#ifdef COVERS
  colour.rgb += pixel.a * add;
#endif
#ifdef MASKED
  vec4 levels = texelFetch(masks, ivec2(gl_FragCoord.xy) + shift, 0);
  colour *= levels.r * levels.g * levels.b * levels.a;
#endif
})";

struct Array {
  GLuint name = 0;
  int width = 0, height = 0, layers = 0;
  Card::Style style;
};

struct Program {
  GLuint name = 0;
  GLint layer = -1, shift = -1;
};

/// What is drawn on before it fills the window: the window itself if they are of one size.
struct Surface {
  Card::Size size;
  GLuint target = 0, pixels = 0;
};

struct State {
  std::array<Program, 8> programs;  // by Needs
  GLuint vertices = 0, indices = 0, layout = 0, masks = 0;
  int largest = 0, maskSize = 0;
  Surface surface;
  std::vector<Array> arrays{{}};  // the first one stands for none
};
enum Needs { LAYERS = 1, COVERS = 2, MASKED = 4 };

State* card = nullptr;  // lives while there is one; textures may outlive all else
unsigned age = 0;
int calls = 0;
uint64_t changes = 0;

GLuint Compile(GLenum kind, const std::string& options, const char* text) {
  const GLuint shader = glCreateShader(kind);
  const char* const texts[]{options.c_str(), text};
  glShaderSource(shader, 2, texts, nullptr);
  glCompileShader(shader);
  return shader;
}

Program Link(int needs) {
  std::string options = "#version 300 es\n";
  if (needs & LAYERS) options += "#define LAYERS\n";
  if (needs & COVERS) options += "#define COVERS\n";
  if (needs & MASKED) options += "#define MASKED\n";
  Program program{glCreateProgram()};
  const GLuint parts[]{Compile(GL_VERTEX_SHADER, options, VERTEX), Compile(GL_FRAGMENT_SHADER, options, FRAGMENT)};
  for (const GLuint part : parts) glAttachShader(program.name, part);
  glLinkProgram(program.name);
  for (const GLuint part : parts) glDeleteShader(part);
  GLint good = 0;
  glGetProgramiv(program.name, GL_LINK_STATUS, &good);
  if (!good) {
    char text[1000] = "";
    glGetProgramInfoLog(program.name, sizeof text, nullptr, text);
    throw std::runtime_error(std::string("the graphics card refuses a shader: ") + text);
  }
  glUseProgram(program.name);
  glUniform1i(glGetUniformLocation(program.name, "pictures"), 0);
  glUniform1i(glGetUniformLocation(program.name, "masks"), 1);
  program.layer = glGetUniformLocation(program.name, "layer");
  program.shift = glGetUniformLocation(program.name, "shift");
  return program;
}

void Allocate(Array& array) {
  glGenTextures(1, &array.name);
  glBindTexture(GL_TEXTURE_2D_ARRAY, array.name);
  int levels = 1;
  for (int size = std::max(array.width, array.height); array.style.Mips && size > 1; size /= 2) ++levels;
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, array.width, array.height, array.layers);
  const GLint filter = array.style.Points ? GL_NEAREST : GL_LINEAR;
  const GLint wrap = array.style.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, array.style.Mips ? GL_LINEAR_MIPMAP_LINEAR : filter);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, wrap);
}

/// Colours as they were before their alpha was multiplied in.
void Divide(Picture& picture) {
  for (auto& [r, g, b, a] : picture.Pixels) {
    if (a == 0 || a == 255) continue;
    for (uint8_t* channel : {&r, &g, &b}) *channel = uint8_t(std::min(255, (*channel * 255 + a / 2) / a));
  }
}

/// Reads and draws into something else than the window.
class Target {
 public:
  Target() {
    glGenFramebuffers(1, &_name);
    glBindFramebuffer(GL_FRAMEBUFFER, _name);
  }
  ~Target() {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &_name);
  }

 private:
  GLuint _name = 0;
};

Picture ReadPixels(int x, int y, int width, int height) {
  Picture picture(width, height);
  if (picture.Empty()) return picture;
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
  return picture;
}

template <class T> void Fill(GLenum kind, std::span<const T> data) {
  glBufferData(kind, GLsizeiptr(data.size_bytes()), data.data(), GL_STREAM_DRAW);
}

void Submit(const Painter::Stream& stream, const std::vector<Painter::Mask>& masks) {
  glBindVertexArray(card->layout);
  glBindBuffer(GL_ARRAY_BUFFER, card->vertices);
  Fill<Painter::Vertex>(GL_ARRAY_BUFFER, stream.Vertices);
  Fill<uint32_t>(GL_ELEMENT_ARRAY_BUFFER, stream.Indices);
  glActiveTexture(GL_TEXTURE0);
  for (size_t i = 0; i < stream.Batches.size(); ++i) {
    const Painter::Batch& batch = stream.Batches[i];
    const size_t end = i + 1 < stream.Batches.size() ? stream.Batches[i + 1].first : stream.Indices.Size();
    const int needs = (batch.layer < 0 ? LAYERS : 0) | (batch.covers ? COVERS : 0) | (batch.mask >= 0 ? MASKED : 0);
    const Program& program = card->programs[size_t(needs)];
    glUseProgram(program.name);
    if (batch.layer >= 0) glUniform1f(program.layer, float(batch.layer));
    if (batch.mask >= 0) {
      const Painter::Mask& mask = masks[size_t(batch.mask)];
      glUniform2i(program.shift, mask.shiftX, mask.shiftY);
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, card->arrays[batch.texture].name);
    glDrawElements(GL_TRIANGLES, GLsizei(end - batch.first), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t(batch.first) * sizeof(uint32_t)));
    ++calls;
  }
}

/// Before the target that they are for is bound.
void DrawMasks(const Painter& painter) {
  calls = 0;
  if (painter.Masks().empty()) return;
  glActiveTexture(GL_TEXTURE1);
  const int size = painter.MaskSize();
  if (card->maskSize < size) {
    card->maskSize = size;
    glDeleteTextures(1, &card->masks);
    glGenTextures(1, &card->masks);
    glBindTexture(GL_TEXTURE_2D, card->masks);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, size, size);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
  }
  glBindTexture(GL_TEXTURE_2D, 0);  // while it is drawn
  const Target target;
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, card->masks, 0);
  glViewport(0, 0, size, size);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);  // what any of them covers, in each channel
  Submit(painter.MaskOutput(), painter.Masks());
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, card->masks);
}

void DrawAll(const Painter& painter, int width, int height, Colour background) {
  glViewport(0, 0, width, height);
  glClearColor(background.r * background.a, background.g * background.a, background.b * background.a, background.a);
  glClear(GL_COLOR_BUFFER_BIT);
  if (painter.Output().Indices.Size()) Submit(painter.Output(), painter.Masks());
}

}  // namespace

void Card::Start() {
  card = new State;
  ++age;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &card->largest);
  for (size_t needs = 0; needs < card->programs.size(); ++needs) card->programs[needs] = Link(int(needs));
  glGenVertexArrays(1, &card->layout);
  glBindVertexArray(card->layout);
  glGenBuffers(1, &card->vertices);
  glGenBuffers(1, &card->indices);
  glBindBuffer(GL_ARRAY_BUFFER, card->vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, card->indices);
  using V = Painter::Vertex;
  const auto attribute = [](GLuint number, GLenum type, bool fraction, size_t offset) {
    glEnableVertexAttribArray(number);
    glVertexAttribPointer(number, 4, type, fraction, sizeof(V), reinterpret_cast<const void*>(offset));
  };
  attribute(0, GL_FLOAT, false, offsetof(V, x));
  attribute(1, GL_UNSIGNED_BYTE, true, offsetof(V, times));
  attribute(2, GL_UNSIGNED_BYTE, true, offsetof(V, plus));
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

void Card::Stop() { delete std::exchange(card, nullptr); }

bool Card::Ready() { return card != nullptr; }

unsigned Card::Age() { return age; }

uint64_t Card::Changes() { return changes; }

int Card::LargestTexture() { return card->largest; }

int Card::Calls() { return calls; }

unsigned Card::MakeArray(int width, int height, int layers, Style style) {
  ++changes;
  auto& arrays = card->arrays;
  const auto place = std::find_if(arrays.begin() + 1, arrays.end(), [](auto& array) { return array.name == 0; });
  Array& array = place == arrays.end() ? arrays.emplace_back() : *place;
  array = {0, width, height, layers, style};
  Allocate(array);
  return unsigned(&array - arrays.data());
}

Card::Size Card::SizeOf(unsigned array) { return {card->arrays[array].width, card->arrays[array].height}; }

void Card::Grow(unsigned number, int layers) {
  Array& array = card->arrays[number];
  const Array old = array;
  array.layers = layers;
  Allocate(array);
  for (int layer = 0; layer < old.layers; ++layer) {
    const Target target;
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, old.name, 0, layer);
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, old.width, old.height);
  }
  glDeleteTextures(1, &old.name);
}

void Card::FreeArray(unsigned number) {
  glDeleteTextures(1, &card->arrays[number].name);
  card->arrays[number] = {};
}

void Card::Write(unsigned number, int layer, int x, int y, int width, int height, const Colour32* pixels) {
  ++changes;
  const Array& array = card->arrays[number];
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, array.name);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, layer, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  if (array.style.Mips) glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

Picture Card::Read(unsigned array, int layer, int x, int y, int width, int height) {
  const Target target;
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, card->arrays[array].name, 0, layer);
  Picture picture = ReadPixels(x, y, width, height);
  Divide(picture);
  return picture;
}

void Card::Draw(const Painter& painter, Size size, Size window, Colour background) {
  DrawMasks(painter);
  Surface& surface = card->surface;
  if (surface.size != size || (size == window) != !surface.target) {
    if (surface.target) glDeleteFramebuffers(1, &surface.target);
    if (surface.pixels) glDeleteRenderbuffers(1, &surface.pixels);
    surface = {size};
  }
  if (size != window && !surface.target) {
    glGenRenderbuffers(1, &surface.pixels);
    glBindRenderbuffer(GL_RENDERBUFFER, surface.pixels);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, size.width, size.height);
    glGenFramebuffers(1, &surface.target);
    glBindFramebuffer(GL_FRAMEBUFFER, surface.target);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, surface.pixels);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, surface.target);
  DrawAll(painter, size.width, size.height, background);
  if (!surface.target) return;
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, size.width, size.height, 0, 0, window.width, window.height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

Picture Card::ReadScreen() {
  const auto& [size, target, pixels] = card->surface;
  glBindFramebuffer(GL_FRAMEBUFFER, target);
  Picture picture = ReadPixels(0, 0, size.width, size.height);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  for (auto& pixel : picture.Pixels) pixel.a = 255;  // the screen itself is never transparent
  return picture;
}

Picture Card::DrawPicture(const Painter& painter, int width, int height, Colour background) {
  GLuint pixels = 0;
  glGenRenderbuffers(1, &pixels);
  glBindRenderbuffer(GL_RENDERBUFFER, pixels);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
  DrawMasks(painter);
  Picture picture;
  {
    const Target target;
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, pixels);
    DrawAll(painter, width, height, background);
    picture = ReadPixels(0, 0, width, height);
  }
  glDeleteRenderbuffers(1, &pixels);
  Divide(picture);
  return picture;
}

}  // namespace Engine
