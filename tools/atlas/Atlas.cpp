#include "tools/atlas/Atlas.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include <atomic>
#include <filesystem>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/render/PicturePackage.h"

namespace Atlas {
namespace {

using namespace Engine;

constexpr int MAX_SIZE = 4096;  // pixels in width and height
// Distance in pixels over which colours spread into transparent areas, so that soft edges have no fringe.
constexpr int BLEED = 8;

[[noreturn]] void Fail(const std::string& file, const std::string& why) { throw std::runtime_error(file + ": " + why); }

std::vector<double> Numbers(const std::string& file, const pugi::xml_node& root, const char* name, size_t count) {
  std::istringstream text(root.attribute(name).value());
  std::vector<double> numbers;
  for (double number; text >> number;) numbers.push_back(number);
  if (!text.eof() || (!numbers.empty() && numbers.size() != count)) {
    Fail(file, fmt::format("{} needs {} numbers", name, count));
  }
  return numbers;
}

/// Gives transparent pixels near visible ones their colour.
void Bleed(Picture& picture) {
  std::vector<std::pair<int, int>> ring, next;
  std::vector<bool> coloured(picture.Pixels.size());
  for (int y = picture.Height; y-- > 0;) {
    for (int x = 0; x < picture.Width; ++x) {
      if (picture.At(x, y).a == 0) continue;
      coloured[size_t(y) * size_t(picture.Width) + size_t(x)] = true;
      ring.emplace_back(x, y);
    }
  }
  for (int step = 0; step < BLEED; ++step, ring.swap(next), next.clear()) {
    for (const auto& [x, y] : ring) {
      for (const auto& [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, -1}, {0, 1}}) {
        const int nx = x + dx, ny = y + dy;
        if (nx < 0 || ny < 0 || nx >= picture.Width || ny >= picture.Height) continue;
        const size_t place = size_t(ny) * size_t(picture.Width) + size_t(nx);
        if (coloured[place]) continue;
        coloured[place] = true;
        picture.At(nx, ny) = picture.At(x, y);
        picture.At(nx, ny).a = 0;
        next.emplace_back(nx, ny);
      }
    }
  }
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
  std::vector<uint32_t> drawn(picture.Pixels.size());
  const Held<cairo_surface_t> surface(
      cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(drawn.data()), CAIRO_FORMAT_ARGB32,
                                          picture.Width, picture.Height, picture.Width * int(sizeof(uint32_t))));
  const Held<cairo_t> pen(cairo_create(surface.get()));
  cairo_scale(pen.get(), scale, scale);
  check(rsvg_handle_render_document(drawing.get(), pen.get(), &box, &error));
  cairo_surface_flush(surface.get());

  // Cairo starts with the top row and uses premultiplied alpha.
  const uint32_t* from = drawn.data();
  for (int y = picture.Height; y-- > 0;) {
    for (int x = 0; x < picture.Width; ++x, ++from) {
      const uint32_t alpha = *from >> 24;
      const auto straight = [&](int shift) {
        return uint8_t(alpha ? ((*from >> shift & 255) * 255 + alpha / 2) / alpha : 0);
      };
      picture.At(x, y) = {straight(16), straight(8), straight(0), uint8_t(alpha)};
    }
  }
  return picture;
}

Sprite::Sprite(const std::string& file) : File(file), Name(std::filesystem::path(file).stem().string()) {
  pugi::xml_document document;
  if (const auto result = document.load_file(file.c_str()); !result) Fail(file, result.description());
  const auto root = document.child("svg");
  const auto box = Numbers(file, root, "viewBox", 4);
  if (box.empty() || box[0] != 0 || box[1] != 0 || box[2] <= 0 || box[3] <= 0) Fail(file, "needs a viewBox from 0 0");
  Width = box[2];
  Height = box[3];
  if (const auto anchor = Numbers(file, root, "data-anchor", 2); !anchor.empty()) {
    PivotX = anchor[0] / Width;
    PivotY = 1 - anchor[1] / Height;
  }
  Border = Numbers(file, root, "data-slice", 4);
  Repeat = root.attribute("data-edges").value() == std::string_view("repeat");
}

Picture Sprite::Draw(int density) const {
  double scale = density;
  while (std::max(Width, Height) * scale > MAX_SIZE) scale /= 2;
  const double width = Width * scale, height = Height * scale;
  if (width != std::floor(width) || height != std::floor(height)) {
    Fail(File, fmt::format("{} x {} gives no whole pixels at 1x", Width, Height));
  }
  Picture picture = DrawSvg(File, Files::Read(File).value_or(""), scale);
  if (picture.Width != int(width) || picture.Height != int(height)) Fail(File, "has another size than its viewBox");
  Bleed(picture);
  return picture;
}

void ParallelFor(size_t count, const std::function<void(size_t)>& work) {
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

void Build(const Options& options) {
  const std::vector<Sprite> sprites(options.Files.begin(), options.Files.end());
  if (sprites.empty()) Fail(options.Target, "no sprites");

  std::vector<Bytes> pictures[2]{std::vector<Bytes>(sprites.size()), std::vector<Bytes>(sprites.size())};
  ParallelFor(sprites.size() * 2, [&](size_t i) {
    PicturePackage(sprites[i / 2].Draw(i % 2 ? 2 : 1), CompressedPicture::Careful).Write(pictures[i % 2][i / 2]);
  });
  Files::Write(options.Target + "@1x.pictures", Strings::Join(pictures[0], ""));
  Files::Write(options.Target + "@2x.pictures", Strings::Join(pictures[1], ""));

  std::vector<std::string> list;
  const double units = options.UnitsPerSvg;
  for (const Sprite& sprite : sprites) {
    std::string& entry = list.emplace_back();
    entry = fmt::format(R"("{}":{{"size":[{:g},{:g}],"pivot":[{:g},{:g}])", sprite.Name, sprite.Width * units,
                        sprite.Height * units, sprite.PivotX, sprite.PivotY);
    if (const auto& b = sprite.Border; !b.empty()) {
      entry +=
          fmt::format(R"(,"border":[{:g},{:g},{:g},{:g}])", b[0] * units, b[1] * units, b[2] * units, b[3] * units);
    }
    entry += sprite.Repeat ? R"(,"repeat":true})" : "}";
  }
  Files::Write(options.Target + ".json",
               fmt::format("{{\"view\":{},\"sprites\":{{\n{}\n}}}}\n", options.View, Strings::Join(list, ",\n")));
}

}  // namespace Atlas
