#include "engine/render/Gpu.h"

#include <GLES3/gl3.h>

#include <atomic>

#include "engine/base/Log.h"
#include "engine/data/Pixels.h"
#include "engine/render/Painter.h"

namespace Engine {
namespace {

// Each batch is drawn with the simplest shader that suffices. LAYERS: its pictures lie on several layers; ARRAYS: on
// several shared arrays; COVERS: colours are added; MASKED: a mask limits it.
constexpr char VERTEX[] = R"(
layout(location = 0) in vec4 place;
layout(location = 1) in vec4 times;
layout(location = 2) in vec4 plus;
out highp vec2 at;
out mediump vec4 multiply;
#ifdef LAYERS
uniform highp float first;  // page of the array
flat out highp float layer;
#endif
#ifdef COVERS
flat out mediump vec3 add;
#endif
void main() {
  at = place.zw;
  multiply = times;
#ifdef LAYERS
  layer = plus.a * 255.0 - first;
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
#ifdef ARRAYS
uniform sampler2DArray changing, white;
#endif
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
uniform highp ivec2 shift;  // from the pixel to its place in the mask texture
#endif
out vec4 colour;
void main() {
#ifdef ARRAYS
  vec4 pixel;
  if (layer < 32.0) pixel = textureLod(pictures, vec3(at, layer), 0.0);
  else if (layer < 64.0) pixel = textureLod(changing, vec3(at, layer - 32.0), 0.0);
  else pixel = textureLod(white, vec3(at, layer - 64.0), 0.0);
#else
  vec4 pixel = texture(pictures, vec3(at, layer));
#endif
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
  Gpu::Format format = Gpu::Format::Pixels;

  size_t Bytes() const {
    const size_t pixels = size_t(width) * size_t(height) * size_t(layers);
    return format == Gpu::Format::Pixels ? pixels * 4 : pixels;
  }
};

struct Program {
  GLuint name = 0;
  GLint layer = -1, shift = -1, first = -1;
};

/// Framebuffer in which frames are drawn before they are scaled to the window. If both have the same size, this is the
/// window itself, and `target` is 0.
struct Surface {
  Gpu::Size size;
  GLuint target = 0, pixels = 0;
};

struct State {
  bool isSoftware = false, takesBlocks = false;
  std::array<Program, 16> programs;  // indexed by Needs
  GLuint vertices = 0, indices = 0, layout = 0, masks = 0;
  int maxTextureSize = 0, maskSize = 0, maskRows = 0;
  size_t prepared = 0;  // number of programs that PreparePictures() is done with
  Surface surface;
  std::vector<Array> arrays = std::vector<Array>(Gpu::WHITE + 1);  // the first one stands for "no array"
};
enum Needs { LAYERS = 1, COVERS = 2, MASKED = 4, ARRAYS = 8 };

State* state = nullptr;  // null without an OpenGL context, as while the last textures are destroyed
unsigned contextId = 0;
int drawCalls = 0;
uint64_t changes = 0;
int arraysCreated = 0;
std::atomic<bool> needsPixels = false;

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
  if (needs & ARRAYS) options += "#define ARRAYS\n";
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
    throw std::runtime_error(std::string("the graphics driver rejects a shader: ") + text);
  }
  glUseProgram(program.name);
  glUniform1i(glGetUniformLocation(program.name, "pictures"), 0);
  glUniform1i(glGetUniformLocation(program.name, "masks"), 1);
  glUniform1i(glGetUniformLocation(program.name, "changing"), 2);
  glUniform1i(glGetUniformLocation(program.name, "white"), 3);
  program.layer = glGetUniformLocation(program.name, "layer");
  program.shift = glGetUniformLocation(program.name, "shift");
  program.first = glGetUniformLocation(program.name, "first");
  return program;
}

/// Format in GPU memory, and format of the uploaded data.
struct GlFormat {
  GLenum internal, external;
};
GlFormat GlFormatOf(Gpu::Format format) {
  constexpr GLenum ASTC_4X4 = 0x93B0;
  switch (format) {
    case Gpu::Format::Blocks: return {ASTC_4X4, ASTC_4X4};
    case Gpu::Format::White: return {GL_R8, GL_RED};
    case Gpu::Format::Pixels: break;
  }
  return {GL_RGBA8, GL_RGBA};
}

void Allocate(Array& array) {
  ++changes;
  ++arraysCreated;
  glActiveTexture(GL_TEXTURE0);
  glGenTextures(1, &array.name);
  glBindTexture(GL_TEXTURE_2D_ARRAY, array.name);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GlFormatOf(array.format).internal, array.width, array.height, array.layers);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (array.format != Gpu::Format::White) return;
  for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
    glTexParameteri(GL_TEXTURE_2D_ARRAY, channel, GL_RED);
  }
}

/// Framebuffer for reading from textures and drawing off screen. Bound as long as it exists.
class Target {
 public:
  Target() {
    glGenFramebuffers(1, &_name);
    glBindFramebuffer(GL_FRAMEBUFFER, _name);
  }
  /// Creates a framebuffer with pixels of its own.
  Target(int width, int height) : Target() {
    glGenRenderbuffers(1, &_pixels);
    glBindRenderbuffer(GL_RENDERBUFFER, _pixels);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _pixels);
  }
  Target(const Target&) = delete;
  ~Target() {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &_name);
    if (_pixels) glDeleteRenderbuffers(1, &_pixels);
  }

 private:
  GLuint _name = 0, _pixels = 0;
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
  glBindVertexArray(state->layout);
  glBindBuffer(GL_ARRAY_BUFFER, state->vertices);
  Fill<Painter::Vertex>(GL_ARRAY_BUFFER, stream.Vertices);
  Fill<uint32_t>(GL_ELEMENT_ARRAY_BUFFER, stream.Indices);
  for (const unsigned shared : {Gpu::CHANGING, Gpu::WHITE}) {
    glActiveTexture(GL_TEXTURE0 + shared);
    glBindTexture(GL_TEXTURE_2D_ARRAY, state->arrays[shared].name);
  }
  glActiveTexture(GL_TEXTURE0);
  for (size_t i = 0; i < stream.Batches.size(); ++i) {
    const Painter::Batch& batch = stream.Batches[i];
    const size_t end = i + 1 < stream.Batches.size() ? stream.Batches[i + 1].first : stream.Indices.Size();
    const bool isMixed = batch.texture == Gpu::MIXED;
    const unsigned array = isMixed ? Gpu::STILL : batch.texture;
    const int needs = (batch.layer < 0 ? LAYERS : 0) | (batch.covers ? COVERS : 0) | (batch.mask >= 0 ? MASKED : 0) |
                      (isMixed ? ARRAYS : 0);
    const Program& program = state->programs[size_t(needs)];
    glUseProgram(program.name);
    if (batch.layer >= 0) glUniform1f(program.layer, float(batch.layer));
    else glUniform1f(program.first, isMixed ? 0 : float(Gpu::Page(array, 0)));
    if (batch.mask >= 0) {
      const Painter::Mask& mask = masks[size_t(batch.mask)];
      glUniform2i(program.shift, mask.shiftX, mask.shiftY);
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, state->arrays[array].name);
    glDrawElements(GL_TRIANGLES, GLsizei(end - batch.first), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t(batch.first) * sizeof(uint32_t)));
    ++drawCalls;
  }
}

/// Draws the mask texture. Must be called before the target of the frame is bound.
void DrawMasks(const Painter& painter) {
  drawCalls = 0;
  if (painter.Masks().empty()) return;
  const int size = painter.MaskSize();
  float top = -1;
  for (const Painter::Vertex& corner : std::span<const Painter::Vertex>(painter.MaskOutput().Vertices)) {
    top = std::max(top, corner.y);
  }
  Gpu::MakeMasks(size, std::min(size, int(std::lround((top + 1) / 2 * float(size)))));
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, 0);  // the mask texture must not be bound while it is drawn to
  const Target target;
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, state->masks, 0);
  glViewport(0, 0, size, size);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);  // union of all shapes, for each channel
  Submit(painter.MaskOutput(), painter.Masks());
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, state->masks);
}

void DrawAll(const Painter& painter, int width, int height, Colour background) {
  glViewport(0, 0, width, height);
  glClearColor(background.r * background.a, background.g * background.a, background.b * background.a, background.a);
  glClear(GL_COLOR_BUFFER_BIT);
  if (painter.Output().Indices.Size()) Submit(painter.Output(), painter.Masks());
}

}  // namespace

void Gpu::Start(bool blocks) {
  state = new State;
  ++contextId;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &state->maxTextureSize);
  const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  for (const char* one : {"llvmpipe", "softpipe", "SwiftShader"}) state->isSoftware |= name.find(one) != name.npos;
  int extensions = 0;
  glGetIntegerv(GL_NUM_EXTENSIONS, &extensions);
  for (int i = 0; i < extensions; ++i) {
    const auto* const extension = reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, GLuint(i)));
    // Software renderers would unpack the blocks and keep both versions.
    state->takesBlocks |=
        (blocks || !state->isSoftware) && extension == std::string_view("GL_KHR_texture_compression_astc_ldr");
  }
  needsPixels = !state->takesBlocks;
  for (int needs = 0; needs < int(state->programs.size()); ++needs) {
    if (needs & LAYERS || !(needs & ARRAYS)) state->programs[size_t(needs)] = Link(needs);
  }
  glGenVertexArrays(1, &state->layout);
  glBindVertexArray(state->layout);
  glGenBuffers(1, &state->vertices);
  glGenBuffers(1, &state->indices);
  glBindBuffer(GL_ARRAY_BUFFER, state->vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, state->indices);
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
}

void Gpu::Stop() {
  needsPixels = false;
  delete std::exchange(state, nullptr);
}

bool Gpu::Ready() { return state != nullptr; }

unsigned Gpu::ContextId() { return contextId; }

uint64_t Gpu::Changes() { return changes; }

int Gpu::LargestTexture() { return state->maxTextureSize; }

size_t Gpu::Bytes() {
  const Size& drawn = state->surface.size;
  size_t pixels = size_t(state->maskSize) * size_t(state->maskRows), bytes = 0;
  if (state->surface.target) pixels += size_t(drawn.width) * size_t(drawn.height);
  for (const Array& array : state->arrays) bytes += array.Bytes();
  return bytes + pixels * 4;
}

void Gpu::MakeMasks(int size, int rows) {
  if (state->maskSize >= size && state->maskRows >= rows) return;
  if (rows > state->maskRows) state->maskRows = std::min(size, std::max(rows, 2 * state->maskRows));
  state->maskSize = std::max(size, state->maskSize);
  glActiveTexture(GL_TEXTURE1);
  glDeleteTextures(1, &state->masks);
  glGenTextures(1, &state->masks);
  glBindTexture(GL_TEXTURE_2D, state->masks);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, state->maskSize, state->maskRows);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

int Gpu::DrawCalls() { return drawCalls; }

unsigned Gpu::MakeArray(int width, int height) {
  auto& arrays = state->arrays;
  const auto place = std::find_if(arrays.begin() + WHITE + 1, arrays.end(), [](auto& array) { return !array.name; });
  Array& array = place == arrays.end() ? arrays.emplace_back() : *place;
  array = {0, width, height, 1};
  Allocate(array);
  return unsigned(&array - arrays.data());
}

void Gpu::MakeShared(Shared which, int size, int layers, Format format) {
  Array& array = state->arrays[which];
  array = {0, size, size, layers, format};
  Allocate(array);
}

int Gpu::ArraysCreated() { return arraysCreated; }

bool Gpu::TakesBlocks() { return state->takesBlocks; }

bool Gpu::NeedsPixels() { return needsPixels; }

Gpu::Size Gpu::SizeOf(unsigned array) { return {state->arrays[array].width, state->arrays[array].height}; }

void Gpu::FreeArray(unsigned number) {
  glDeleteTextures(1, &state->arrays[number].name);
  state->arrays[number] = {};
}

void Gpu::Write(unsigned number, int layer, int x, int y, int width, int height, const void* data) {
  ++changes;
  const Array& array = state->arrays[number];
  const GLenum external = GlFormatOf(array.format).external;
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, array.name);
  if (array.format == Format::Blocks) {
    glCompressedTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, layer, width, height, 1, external, width * height, data);
  } else {
    glPixelStorei(GL_UNPACK_ALIGNMENT, array.format == Format::White ? 1 : 4);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, layer, width, height, 1, external, GL_UNSIGNED_BYTE, data);
  }
}

Picture Gpu::Read(unsigned number, int layer, int x, int y, int width, int height) {
  const Array& array = state->arrays[number];
  if (array.format == Format::Blocks) return {};
  const Target target;
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, array.name, 0, layer);
  Picture picture = ReadPixels(x, y, width, height);
  if (array.format == Format::White) {
    for (Colour32& pixel : picture.Pixels) pixel = {255, 255, 255, pixel.r};
  }
  Pixels::UnpremultiplyAlpha(picture);
  return picture;
}

void Gpu::Draw(const Painter& painter, Size size, Size window, Colour background) {
  DrawMasks(painter);
  Surface& surface = state->surface;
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
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Gpu::FillWindow(Box place, Size window, Colour rest) {
  constexpr int MAX_THIN_BAR = 12;
  const auto& [size, target, pixels] = state->surface;
  if (!target) return;
  glClearColor(rest.r, rest.g, rest.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target);
  const int width = size.width, height = size.height;
  const int left = int(place.x), low = int(place.y), right = int(place.Max().x), high = int(place.Max().y);
  const auto copy = [](int x, int y, int endX, int endY, int toX, int toY, int toEndX, int toEndY) {
    glBlitFramebuffer(x, y, endX, endY, toX, toY, toEndX, toEndY, GL_COLOR_BUFFER_BIT, GL_LINEAR);
  };
  if (std::max(left, low) <= MAX_THIN_BAR) {
    copy(0, 0, 1, height, 0, low, left, high);
    copy(width - 1, 0, width, height, right, low, window.width, high);
    copy(0, 0, width, 1, left, 0, right, low);
    copy(0, height - 1, width, height, left, high, right, window.height);
  }
  copy(0, 0, width, height, left, low, right, high);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
}

Picture Gpu::ReadScreen() {
  const auto& [size, target, pixels] = state->surface;
  glBindFramebuffer(GL_FRAMEBUFFER, target);
  Picture picture = ReadPixels(0, 0, size.width, size.height);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  for (auto& pixel : picture.Pixels) pixel.a = 255;  // the screen itself is never transparent
  return picture;
}

/// Drivers compile each program once more when it first draws off screen.
void Gpu::PreparePictures() {
  constexpr int SIZE = 3;  // no power of two, for which drivers use simpler programs
  const auto isLinked = [](const Program& program) { return program.name != 0; };
  const auto next = std::find_if(state->programs.begin() + ptrdiff_t(state->prepared), state->programs.end(), isLinked);
  state->prepared = size_t(next - state->programs.begin());
  if (next == state->programs.end()) return;
  const int needs = int(state->prepared++);
  Painter::Stream nothing;
  nothing.Vertices.Add(1)[0] = {};
  std::fill_n(nothing.Indices.Add(3), 3, 0);
  nothing.Batches.push_back({.texture = needs & ARRAYS ? MIXED : unsigned(STILL),
                             .mask = needs & MASKED ? 0 : -1,
                             .layer = needs & LAYERS ? -1 : 0,
                             .covers = bool(needs & COVERS),
                             .first = 0});
  const Target target(SIZE, SIZE);
  Submit(nothing, {Painter::Mask()});
  if (needs != 0) return;
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);  // scaling a frame to the window uses a program of its own
  glBlitFramebuffer(0, 0, SIZE, SIZE, 0, 0, 2 * SIZE, 2 * SIZE, GL_COLOR_BUFFER_BIT, GL_LINEAR);
  ++changes;  // the window has to be drawn again
}

Picture Gpu::DrawPicture(const Painter& painter, int width, int height, Colour background) {
  DrawMasks(painter);
  const Target target(width, height);
  DrawAll(painter, width, height, background);
  Picture picture = ReadPixels(0, 0, width, height);
  Pixels::UnpremultiplyAlpha(picture);
  return picture;
}

}  // namespace Engine
