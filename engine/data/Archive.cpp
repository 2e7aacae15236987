#include "engine/data/Archive.h"

#include <zip.h>

#include <memory>

#include "engine/base/Files.h"
#include "engine/base/Strings.h"

namespace Engine::Archive {
namespace {

template <auto FREE> struct Free {
  template <class T> void operator()(T* what) const { FREE(what); }
};
using Zip = std::unique_ptr<zip_t, Free<zip_discard>>;
using ZipFile = std::unique_ptr<zip_file_t, Free<zip_fclose>>;
using ZipSource = std::unique_ptr<zip_source_t, Free<zip_source_free>>;

struct Error : zip_error_t {
  Error() { zip_error_init(this); }
  ~Error() { zip_error_fini(this); }
};

[[noreturn]] void Fail(zip_error_t* error) { throw ArchiveError(zip_error_strerror(error)); }

Bytes Unpack(zip_t* zip, zip_uint64_t index, size_t size) {
  const ZipFile file(zip_fopen_index(zip, index, 0));
  if (!file) Fail(zip_get_error(zip));
  Bytes bytes(size, '\0');
  size_t done = 0;
  for (zip_int64_t got; (got = zip_fread(file.get(), bytes.data() + done, size - done)) > 0;) done += got;
  char more;  // libzip compares the checksum when it reaches the end of the file
  const bool ended = done == size && zip_fread(file.get(), &more, 1) == 0;
  if (!ended) throw ArchiveError("a file in the archive is damaged");
  return bytes;
}

}  // namespace

OrderedMap<Bytes> Unpack(std::string_view archive, size_t limit) {
  Error error;
  ZipSource source(zip_source_buffer_create(archive.data(), archive.size(), 0, &error));
  const Zip zip(source ? zip_open_from_source(source.get(), ZIP_RDONLY, &error) : nullptr);
  if (!zip) Fail(&error);
  source.release();  // `zip` owns the source now

  std::vector<std::pair<zip_uint64_t, zip_stat_t>> files;
  const auto count = zip_uint64_t(zip_get_num_entries(zip.get(), 0));
  for (zip_uint64_t i = 0; i < count; ++i) {
    zip_stat_t info;
    if (zip_stat_index(zip.get(), i, 0, &info) != 0) Fail(zip_get_error(zip.get()));
    if ((info.valid & (ZIP_STAT_NAME | ZIP_STAT_SIZE)) != (ZIP_STAT_NAME | ZIP_STAT_SIZE)) {
      throw ArchiveError("a file in the archive has no name or size");
    }
    std::string_view name = info.name;
    const bool folder = name.ends_with('/');
    if (folder) name.remove_suffix(1);
    if (!Files::IsSafePath(name)) throw ArchiveError("a file in the archive is called " + Strings::OneLine(name));
    if (info.size > limit) throw ArchiveError("the archive is too large");
    limit -= info.size;
    if (!folder) files.emplace_back(i, info);
  }
  OrderedMap<Bytes> unpacked;
  for (auto& [index, info] : files) unpacked[std::string_view(info.name)] = Unpack(zip.get(), index, info.size);
  return unpacked;
}

Bytes Pack(const OrderedMap<Bytes>& files) {
  constexpr time_t EARLIEST = 315532800 + 86400;  // earliest date that ZIP can store, plus a day for time zones
  Error error;
  const ZipSource target(zip_source_buffer_create(nullptr, 0, 0, &error));
  if (!target) Fail(&error);
  zip_source_keep(target.get());
  Zip zip(zip_open_from_source(target.get(), ZIP_TRUNCATE, &error));
  if (!zip) {
    zip_source_free(target.get());
    Fail(&error);
  }
  for (auto& [name, bytes] : files) {
    ZipSource content(zip_source_buffer(zip.get(), bytes.data(), bytes.size(), 0));
    const auto index = content ? zip_file_add(zip.get(), name.c_str(), content.get(), ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) Fail(zip_get_error(zip.get()));
    content.release();
    zip_file_set_mtime(zip.get(), zip_uint64_t(index), EARLIEST, 0);
  }
  if (zip_close(zip.get()) != 0) Fail(zip_get_error(zip.get()));
  zip.release();
  // Returns an empty archive, for which libzip would write no bytes.
  if (files.empty()) return Bytes("PK\5\6" + std::string(18, '\0'));

  zip_stat_t info;
  if (zip_source_open(target.get()) != 0 || zip_source_stat(target.get(), &info) != 0) {
    Fail(zip_source_error(target.get()));
  }
  Bytes archive(info.size, '\0');
  const bool whole = zip_source_read(target.get(), archive.data(), archive.size()) == zip_int64_t(archive.size());
  zip_source_close(target.get());
  if (!whole) Fail(zip_source_error(target.get()));
  return archive;
}

}  // namespace Engine::Archive
