#include "engine/render/PicturePackage.h"

#include <cstring>

#include "engine/data/Pixels.h"
#include "engine/render/Mosaic.h"

namespace Engine {
namespace {

constexpr std::string_view FORMAT = "picture1";

/// Start of each package. Pieces, text and sheets follow.
struct Head {
  int32_t width = 0, height = 0;
  uint32_t pieces = 0, sheets = 0, text = 0, hasText = 0;
};

struct StoredPiece {
  int16_t place[4], source[4];
  int32_t sheet;
};

template <class T> void Put(const T& value, Bytes& to) {
  to.append(reinterpret_cast<const char*>(&value), sizeof value);
}

template <class T> bool Take(std::string_view& from, T& value) {
  if (from.size() < sizeof value) return false;
  std::memcpy(&value, from.data(), sizeof value);
  from.remove_prefix(sizeof value);
  return true;
}

void Store(const Box& box, int16_t (&to)[4]) {
  const float from[]{box.x, box.y, box.w, box.h};
  std::copy_n(from, 4, to);
}
Box BoxOf(const int16_t (&from)[4]) { return {float(from[0]), float(from[1]), float(from[2]), float(from[3])}; }

bool LiesIn(const Box& box, int width, int height) {
  return box.x >= 0 && box.y >= 0 && box.w > 0 && box.h > 0 && box.x + box.w <= float(width) &&
         box.y + box.h <= float(height);
}

}  // namespace

PicturePackage::PicturePackage(const Picture& picture, Effort effort)
    : Width(picture.Width), Height(picture.Height), Text(Pixels::EmbeddedText(picture)) {
  constexpr int PART = 7 * 72;  // height of a sheet: whole rows of the mosaic, few enough for a quick upload
  if (std::max(Width, Height) <= CompressedPicture::MAX_SIZE) {
    Sheets.push_back(std::make_shared<const CompressedPicture>(picture, effort));
    return;
  }
  const Mosaic mosaic = Mosaic::Of(picture);
  for (auto [place, source] : mosaic.Pieces) {
    const int sheet = int(source.y) / PART;
    source.y -= float(sheet * PART);
    Pieces.push_back({place, source, sheet});
  }
  for (int y = 0; y < mosaic.Sheet.Height; y += PART) {
    const Picture part = mosaic.Sheet.Crop(0, y, mosaic.Sheet.Width, PART);
    Sheets.push_back(std::make_shared<const CompressedPicture>(part, effort));
  }
}

void PicturePackage::Write(Bytes& to) const {
  to += FORMAT;
  Put(Head{Width, Height, uint32_t(Pieces.size()), uint32_t(Sheets.size()), uint32_t(Text ? Text->size() : 0),
           uint32_t(Text.has_value())},
      to);
  for (const auto& [place, source, sheet] : Pieces) {
    StoredPiece piece{{}, {}, sheet};
    Store(place, piece.place);
    Store(source, piece.source);
    Put(piece, to);
  }
  if (Text) to += *Text;
  for (const auto& sheet : Sheets) sheet->Write(to);
}

std::string PicturePackage::Extension() {
  return "." + std::string(FORMAT) + "-" + std::string(CompressedPicture::FORMAT);
}

PicturePackageRef PicturePackage::From(std::string_view file) {
  if (file.starts_with(FORMAT)) return Read(file);
  const auto picture = Picture::FromPng(file);
  return picture ? std::make_shared<const PicturePackage>(*picture) : nullptr;
}

PicturePackageRef PicturePackage::Read(std::string_view& file) {
  Head head;
  std::string_view rest = file;
  if (!rest.starts_with(FORMAT)) return nullptr;
  rest.remove_prefix(FORMAT.size());
  if (!Take(rest, head) || std::min(head.width, head.height) < 0 ||
      std::max(head.width, head.height) > Picture::MAX_SIZE ||
      uint64_t(head.width) * uint64_t(head.height) > Picture::MAX_PIXELS ||
      head.pieces > rest.size() / sizeof(StoredPiece)) {
    return nullptr;
  }
  std::shared_ptr<PicturePackage> package(new PicturePackage);
  package->Width = head.width;
  package->Height = head.height;
  for (uint32_t i = 0; i < head.pieces; ++i) {
    StoredPiece piece;
    if (!Take(rest, piece)) return nullptr;
    package->Pieces.push_back({BoxOf(piece.place), BoxOf(piece.source), piece.sheet});
  }
  if (rest.size() < head.text) return nullptr;
  if (head.hasText) package->Text = rest.substr(0, head.text);
  rest.remove_prefix(head.text);
  uint64_t pixels = 0;  // equal blocks are stored once, so a small file may hold huge sheets
  for (uint32_t i = 0; i < head.sheets; ++i) {
    auto sheet = CompressedPicture::Read(rest);
    if (!sheet) return nullptr;
    pixels += uint64_t(sheet->Width()) * uint64_t(sheet->Height());
    if (pixels > 2 * Picture::MAX_PIXELS) return nullptr;
    package->Sheets.push_back(std::move(sheet));
  }
  const auto isGood = [&](const Piece& piece) {
    if (piece.Sheet < 0 || size_t(piece.Sheet) >= package->Sheets.size()) return false;
    const CompressedPicture& sheet = *package->Sheets[size_t(piece.Sheet)];
    return LiesIn(piece.Place, head.width, head.height) && LiesIn(piece.Source, sheet.Width(), sheet.Height()) &&
           piece.Source.h == piece.Place.h && piece.Source.w <= piece.Place.w;
  };
  if (!std::ranges::all_of(package->Pieces, isGood)) return nullptr;
  const auto& sheets = package->Sheets;
  const bool isLarge = std::max(head.width, head.height) > CompressedPicture::MAX_SIZE;
  const bool isWhole = !isLarge && head.pieces == 0 && sheets.size() == 1 && sheets[0]->Width() == head.width &&
                       sheets[0]->Height() == head.height;
  const bool isCut = isLarge && sheets.empty() == (head.pieces == 0);  // large pictures without pieces are transparent
  if (!isWhole && !isCut) return nullptr;
  file = rest;
  return package;
}

}  // namespace Engine
