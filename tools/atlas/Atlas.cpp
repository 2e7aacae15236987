#include "tools/atlas/Atlas.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <spng.h>

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <pugixml.hpp>
#include <sstream>
#include <thread>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

namespace Atlas {
namespace {

constexpr int LARGEST = 4096;  // what every card takes
constexpr int EDGE = 4;        // pixels around a sprite that repeat its border, so that filtering finds no neighbour
constexpr int BLOCK = 4;       // sprites begin at multiples of it: two mip levels keep them apart
constexpr int BLEED = 8;       // how far colours reach into what is transparent, so that soft edges have no fringe

struct Place {
  int X, Y, Width, Height;  // from the lower left
};

struct Sprite {
  std::string File, Name;
  double Width = 0, Height = 0;              // in SVG units
  std::vector<double> Anchor, Slice, Cells;  // as the file has them
  bool Repeat = false;
  Place Places[2];
};

[[noreturn]] void Fail(const std::string& file, const std::string& why) { throw std::runtime_error(file + ": " + why); }

std::vector<double> Numbers(const Sprite& sprite, const pugi::xml_node& root, const char* name, size_t count) {
  std::istringstream text(root.attribute(name).value());
  std::vector<double> numbers;
  for (double number; text >> number;) numbers.push_back(number);
  if (!text.eof() || (!numbers.empty() && numbers.size() != count)) {
    Fail(sprite.File, fmt::format("{} needs {} numbers", name, count));
  }
  return numbers;
}

Sprite ReadSprite(const std::string& file) {
  Sprite sprite;
  sprite.File = file;
  sprite.Name = std::filesystem::path(file).stem().string();
  pugi::xml_document document;
  if (const auto result = document.load_file(file.c_str()); !result) Fail(file, result.description());
  const auto root = document.child("svg");
  const auto box = Numbers(sprite, root, "viewBox", 4);
  if (box.empty() || box[0] != 0 || box[1] != 0 || box[2] <= 0 || box[3] <= 0) Fail(file, "needs a viewBox from 0 0");
  sprite.Width = box[2];
  sprite.Height = box[3];
  sprite.Anchor = Numbers(sprite, root, "data-anchor", 2);
  sprite.Slice = Numbers(sprite, root, "data-slice", 4);
  sprite.Cells = Numbers(sprite, root, "data-cells", 2);
  sprite.Repeat = root.attribute("data-edges").value() == std::string_view("repeat");
  return sprite;
}

// ---- pictures

Picture Draw(const Sprite& sprite, double scale) {
  const double width = sprite.Width * scale, height = sprite.Height * scale;
  if (width != std::floor(width) || height != std::floor(height)) {
    Fail(sprite.File, fmt::format("{} x {} gives no whole pixels at 1x", sprite.Width, sprite.Height));
  }
  std::stringstream text;
  text << std::ifstream(sprite.File).rdbuf();
  Picture picture = DrawSvg(sprite.File, text.str(), scale);
  if (picture.Width != int(width) || picture.Height != int(height))
    Fail(sprite.File, "has another size than its viewBox");
  return picture;
}

/// Gives transparent pixels near visible ones their colour.
void Bleed(Picture& picture) {
  std::vector<std::pair<int, int>> ring, next;
  std::vector<bool> coloured(picture.Pixels.size());
  for (int y = 0; y < picture.Height; ++y) {
    for (int x = 0; x < picture.Width; ++x) {
      if (picture.At(x, y).Alpha == 0) continue;
      coloured[size_t(y) * size_t(picture.Width) + size_t(x)] = true;
      ring.emplace_back(x, y);
    }
  }
  for (int step = 0; step < BLEED; ++step, ring.swap(next), next.clear()) {
    for (const auto& [x, y] : ring) {
      for (const auto& [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
        const int nx = x + dx, ny = y + dy;
        if (nx < 0 || ny < 0 || nx >= picture.Width || ny >= picture.Height) continue;
        const size_t place = size_t(ny) * size_t(picture.Width) + size_t(nx);
        if (coloured[place]) continue;
        coloured[place] = true;
        picture.At(nx, ny) = picture.At(x, y);
        picture.At(nx, ny).Alpha = 0;
        next.emplace_back(nx, ny);
      }
    }
  }
}

/// Puts a sprite with its repeated border around x, y.
void Put(Picture& sheet, const Picture& sprite, int x, int y) {
  for (int dy = -EDGE; dy < sprite.Height + EDGE; ++dy) {
    for (int dx = -EDGE; dx < sprite.Width + EDGE; ++dx) {
      sheet.At(x + dx, y + dy) = sprite.At(std::clamp(dx, 0, sprite.Width - 1), std::clamp(dy, 0, sprite.Height - 1));
    }
  }
}

void WritePng(const Picture& picture, const std::string& path) {
  const std::unique_ptr<FILE, decltype(&fclose)> file(fopen(path.c_str(), "wb"), fclose);
  if (!file) Fail(path, "cannot be written");
  const std::unique_ptr<spng_ctx, decltype(&spng_ctx_free)> png(spng_ctx_new(SPNG_CTX_ENCODER), spng_ctx_free);
  spng_ihdr header{};
  header.width = uint32_t(picture.Width);
  header.height = uint32_t(picture.Height);
  header.bit_depth = 8;
  header.color_type = SPNG_COLOR_TYPE_TRUECOLOR_ALPHA;
  spng_set_png_file(png.get(), file.get());
  spng_set_ihdr(png.get(), &header);
  spng_set_option(png.get(), SPNG_IMG_COMPRESSION_LEVEL, 4);
  spng_set_option(png.get(), SPNG_FILTER_CHOICE, SPNG_FILTER_CHOICE_UP | SPNG_FILTER_CHOICE_NONE);
  if (spng_encode_image(png.get(), picture.Pixels.data(), picture.Pixels.size() * sizeof(Pixel), SPNG_FMT_PNG,
                        SPNG_ENCODE_FINALIZE)) {
    Fail(path, "cannot be written");
  }
}

// ---- sheets

int Blocks(int pixels) { return (pixels + 2 * EDGE + BLOCK - 1) / BLOCK; }

/// Packs the pictures into one and notes where each lies.
Picture Pack(const std::string& target, const std::vector<Picture>& pictures, std::vector<Place>& places) {
  std::vector<stbrp_rect> boxes;
  double area = 0;
  int widest = 0;
  for (auto& picture : pictures) {
    boxes.push_back({int(boxes.size()), Blocks(picture.Width), Blocks(picture.Height), 0, 0, 0});
    area += double(boxes.back().w) * boxes.back().h;
    widest = std::max(widest, boxes.back().w);
  }
  // One picture alone needs no room beside it.
  const int width = std::max(widest, boxes.size() == 1 ? 0 : int(std::sqrt(area * 1.06)) + 1);
  std::vector<stbrp_node> nodes{size_t(width)};
  stbrp_context context;
  stbrp_init_target(&context, width, LARGEST / BLOCK + 2 * EDGE, nodes.data(), width);
  if (!stbrp_pack_rects(&context, boxes.data(), int(boxes.size())) || width * BLOCK > LARGEST + 2 * EDGE) {
    Fail(target, "too much for one atlas: make two folders of it");
  }
  int height = 0;
  for (auto& box : boxes) height = std::max(height, box.y + box.h);

  Picture sheet(width * BLOCK, height * BLOCK);
  places.resize(pictures.size());
  for (auto& box : boxes) {
    const Picture& picture = pictures[size_t(box.id)];
    const int x = box.x * BLOCK + EDGE, y = box.y * BLOCK + EDGE;
    Put(sheet, picture, x, y);
    places[size_t(box.id)] = {x, sheet.Height - y - picture.Height, picture.Width, picture.Height};
  }
  return sheet;
}

std::string Entry(const Sprite& sprite, double units) {
  const auto box = [](const Place& p) { return fmt::format("[{},{},{},{}]", p.X, p.Y, p.Width, p.Height); };
  const double x = sprite.Anchor.empty() ? 0.5 : sprite.Anchor[0] / sprite.Width;
  const double y = sprite.Anchor.empty() ? 0.5 : 1 - sprite.Anchor[1] / sprite.Height;
  std::string text =
      fmt::format(R"("{}":{{"1x":{},"2x":{},"size":[{:g},{:g}],"pivot":[{:g},{:g}])", sprite.Name,
                  box(sprite.Places[0]), box(sprite.Places[1]), sprite.Width * units, sprite.Height * units, x, y);
  if (const auto& s = sprite.Slice; !s.empty()) {
    text += fmt::format(R"(,"border":[{:g},{:g},{:g},{:g}])", s[0] * units, s[1] * units, s[2] * units, s[3] * units);
  }
  if (sprite.Repeat) text += R"(,"repeat":true)";
  if (!sprite.Cells.empty()) text += fmt::format(R"(,"cells":[{:g},{:g}])", sprite.Cells[0], sprite.Cells[1]);
  return text + "}";
}

struct Release {
  void operator()(void* object) const { g_object_unref(object); }
  void operator()(GError* error) const { g_error_free(error); }
  void operator()(cairo_t* pen) const { cairo_destroy(pen); }
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
};
template <class T> using Held = std::unique_ptr<T, Release>;

}  // namespace

Picture DrawSvg(const std::string& name, const std::string& svg, double scale) {
  GError* error = nullptr;
  const auto check = [&](bool done) {
    if (done) return;
    const Held<GError> why(error);
    Fail(name, why ? why->message : "could not be drawn");
  };
  const Held<GInputStream> text(g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr));
  const Held<RsvgHandle> drawing(
      rsvg_handle_new_from_stream_sync(text.get(), nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error));
  check(drawing != nullptr);
  RsvgRectangle box{};
  if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &box.width, &box.height)) {
    rsvg_handle_get_intrinsic_dimensions(drawing.get(), nullptr, nullptr, nullptr, nullptr, nullptr, &box);
  }
  box.x = box.y = 0;

  Picture picture(int(std::lround(box.width * scale)), int(std::lround(box.height * scale)));
  const Held<cairo_surface_t> surface(
      cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(picture.Pixels.data()), CAIRO_FORMAT_ARGB32,
                                          picture.Width, picture.Height, picture.Width * int(sizeof(Pixel))));
  const Held<cairo_t> pen(cairo_create(surface.get()));
  cairo_scale(pen.get(), scale, scale);
  check(rsvg_handle_render_document(drawing.get(), pen.get(), &box, &error));
  cairo_surface_flush(surface.get());
  for (Pixel& pixel : picture.Pixels) {  // blue first, and each colour times alpha
    const int alpha = pixel.Alpha;
    const auto straight = [&](int colour) { return uint8_t(alpha ? (colour * 255 + alpha / 2) / alpha : 0); };
    pixel = {straight(pixel.Blue), straight(pixel.Green), straight(pixel.Red), pixel.Alpha};
  }
  return picture;
}

void Spread(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::exception_ptr error;
  std::atomic_flag failed;
  const auto run = [&] {
    for (size_t i; (i = next++) < count;) {
      try {
        work(i);
      } catch (...) {
        if (!failed.test_and_set()) error = std::current_exception();
        next = count;
      }
    }
  };
  {
    std::vector<std::jthread> threads;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) threads.emplace_back(run);
    run();
  }
  if (error) std::rethrow_exception(error);
}

void Build(const Order& order) {
  std::vector<Sprite> sprites;
  for (auto& file : order.Files) sprites.push_back(ReadSprite(file));
  if (sprites.empty()) Fail(order.Target, "no sprites");

  std::vector<Picture> pictures[2]{std::vector<Picture>(sprites.size()), std::vector<Picture>(sprites.size())};
  Spread(sprites.size() * 2, [&](size_t i) {
    const Sprite& sprite = sprites[i / 2];
    double scale = i % 2 ? 2 : 1;
    while (std::max(sprite.Width, sprite.Height) * scale > LARGEST) scale /= 2;
    Picture& picture = pictures[i % 2][i / 2];
    picture = Draw(sprite, scale);
    Bleed(picture);
  });
  Spread(2, [&](size_t density) {
    std::vector<Place> places;
    const Picture sheet = Pack(order.Target, pictures[density], places);
    for (size_t i = 0; i < sprites.size(); ++i) sprites[i].Places[density] = places[i];
    WritePng(sheet, fmt::format("{}@{}x.png", order.Target, density + 1));
  });

  std::string list;
  for (auto& sprite : sprites) list += (list.empty() ? "\n" : ",\n") + Entry(sprite, order.UnitsPerSvg);
  std::ofstream json(order.Target + ".json");
  json << fmt::format("{{\"view\":{},\"sprites\":{{{}\n}}}}\n", order.View, list) << std::flush;
  if (!json) Fail(order.Target + ".json", "cannot be written");
}

}  // namespace Atlas
