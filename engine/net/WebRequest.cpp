#include "engine/net/WebRequest.h"

#include <curl/curl.h>
#include <fmt/format.h>
#include <openssl/x509_vfy.h>
#include <strings.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/net/Origin.h"
#include "engine/net/SocketOptions.h"
#include "engine/net/Trust.h"

namespace Engine {
namespace {

constexpr long CONNECT_SECONDS = 30, SILENT_SECONDS = 30;
constexpr long CONNECTIONS_TO_A_HOST = 15;  // per host; further requests wait
constexpr int MAX_REDIRECTS = 10;
constexpr size_t MAX_IN_MEMORY = 256 << 20;

bool Same(std::string_view a, std::string_view b) {
  return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

void CheckToken(std::string_view text) {
  constexpr std::string_view SIGNS = "!#$%&'*+-.^_`|~";
  const auto fits = [&](char c) { return (uint8_t(c) < 128 && isalnum(c)) || SIGNS.find(c) != SIGNS.npos; };
  if (text.empty() || !std::ranges::all_of(text, fits)) {
    throw std::invalid_argument(fmt::format("\"{}\" can't be a method or the name of a header", text));
  }
}

/// Returns whether a header must not be sent to another host. Custom headers ("X-...") may contain sessions and tokens.
bool IsSecret(const std::string& name) {
  return Same(name, "Authorization") || Same(name, "Proxy-Authorization") || Same(name, "Cookie") ||
         Same(std::string_view(name).substr(0, 2), "X-");
}

}  // namespace

const std::string* WebReply::Header(std::string_view name) const {
  for (auto& [key, value] : Headers) {
    if (Same(key, name)) return &value;
  }
  return nullptr;
}

/// A request's data, shared by the main thread and the worker. The main thread uses it until it is sent and after the
/// reply, the worker in between.
class WebRequest::Transfer : public std::enable_shared_from_this<Transfer> {
 public:
  std::string method, url, file;
  std::vector<std::pair<std::string, std::string>> headers;
  std::optional<Bytes> body;
  size_t limit = MAX_IN_MEMORY;
  bool usesNewConnection = false;

  // Used by the main thread.
  AsyncResult<WebReply> load;
  bool sent = false;

  // Used by both threads.
  std::atomic<bool> aborted = false;
  std::atomic<int64_t> received = 0, expected = 0;

  ~Transfer() { DropFile(); }
  void Abort();

  // Used by the worker.
  void Prepare(CURL* easy);
  /// Creates the reply after an attempt. Returns false if the request has to be sent again.
  bool Conclude(CURLcode code);
  WebReply TakeReply() { return std::move(_reply); }
  void DropFile();

 private:
  bool Follow(const char* target);
  void Fail(std::string why);
  size_t ReceiveHeader(std::string_view line);
  size_t ReceiveBody(std::string_view data);
  bool OpenFile();
  bool CantWrite(int error);
  void KeepFile();

  WebReply _reply;
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> _lines{nullptr, curl_slist_free_all};
  CURL* _easy = nullptr;
  char _error[CURL_ERROR_SIZE];
  int _redirects = 0;
  bool _hasAllHeaders = false;  // all headers have arrived
  std::string _partPath;        // path of the temporary file for the body
  FILE* _stream = nullptr;
};

void WebRequest::Transfer::Prepare(CURL* easy) {
  _easy = easy;
  _reply = {};
  _hasAllHeaders = false;
  _error[0] = 0;
  curl_slist* lines = nullptr;
  const auto add = [&](const std::string& line) { lines = curl_slist_append(lines, line.c_str()); };
  for (auto& [name, value] : headers) add(value.empty() ? name + ";" : name + ": " + value);
  add("Expect:");  // some servers ignore this header, and curl would wait a second for them
  if (std::ranges::none_of(headers, [](auto& header) { return Same(header.first, "Content-Type"); })) {
    add("Content-Type:");
  }
  _lines.reset(lines);

  curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, _error);
  curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
  // WebSocketClient doesn't use proxies, either, and a local server needs none.
  curl_easy_setopt(easy, CURLOPT_PROXY, "");
  if (method == "HEAD") curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
  if (body || method == "POST" || method == "PUT" || method == "PATCH") {
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body ? body->size() : 0));
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, body ? body->data() : "");
  }
  curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, method.c_str());
  curl_easy_setopt(easy, CURLOPT_HTTPHEADER, lines);
  if (usesNewConnection) curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
  curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, CONNECT_SECONDS);
  curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes per second
  curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, SILENT_SECONDS);
  curl_easy_setopt(
      easy, CURLOPT_SOCKOPTFUNCTION, +[](void*, curl_socket_t socket, curlsocktype) {
        SetSocketOptions(socket);
        return CURL_SOCKOPT_OK;
      });
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // an abort doesn't wait for the name server

  // Trust::ApplyTo() sets the certificates, which are read only once for all connections.
  curl_easy_setopt(easy, CURLOPT_CAINFO, nullptr);
  curl_easy_setopt(easy, CURLOPT_CAPATH, nullptr);
  curl_easy_setopt(easy, CURLOPT_CA_CACHE_TIMEOUT, 0L);  // otherwise curl would replace our certificate store
  curl_easy_setopt(easy, CURLOPT_SSLVERSION, CURL_SSLVERSION_TLSv1_2);
  curl_easy_setopt(
      easy, CURLOPT_SSL_CTX_FUNCTION, +[](CURL*, void* context, void*) {
        Trust::ApplyTo(static_cast<ssl_ctx_st*>(context));
        return CURLE_OK;
      });

  curl_easy_setopt(easy, CURLOPT_HEADERDATA, this);
  curl_easy_setopt(
      easy, CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, Transfer* self) {
        return self->ReceiveHeader({data, size});
      });
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, this);
  curl_easy_setopt(
      easy, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, Transfer* self) {
        return self->ReceiveBody({data, size});
      });
}

size_t WebRequest::Transfer::ReceiveHeader(std::string_view line) {
  const size_t all = line.size();
  if (line.starts_with("HTTP/")) _reply.Headers.clear();  // starts again after an interim response
  _hasAllHeaders = line == "\r\n" || line == "\n";
  while (!line.empty() && isspace(uint8_t(line.back()))) line.remove_suffix(1);
  const size_t colon = line.find(':');
  if (colon == line.npos) return all;
  std::string_view value = line.substr(colon + 1);
  while (!value.empty() && isspace(uint8_t(value.front()))) value.remove_prefix(1);
  _reply.Headers.emplace_back(line.substr(0, colon), value);
  return all;
}

size_t WebRequest::Transfer::ReceiveBody(std::string_view data) {
  if (!_reply.Status) {
    long status = 0;
    curl_off_t size = 0;
    curl_easy_getinfo(_easy, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(_easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
    _reply.Status = int(status);
    expected = size;
    received = 0;
  }
  received += int64_t(data.size());
  if (!file.empty() && _reply.Status / 100 == 2) {
    if (!OpenFile()) return 0;
    if (fwrite(data.data(), 1, data.size(), _stream) == data.size()) return data.size();
    return CantWrite(errno);
  }
  if (_reply.Body.size() + data.size() > limit) {
    _reply.Error = fmt::format("the reply is larger than {} bytes", limit);
    return 0;
  }
  _reply.Body += data;
  return data.size();
}

bool WebRequest::Transfer::Conclude(CURLcode code) {
  long status = 0;
  const char* target = nullptr;
  curl_easy_getinfo(_easy, CURLINFO_RESPONSE_CODE, &status);
  curl_easy_getinfo(_easy, CURLINFO_REDIRECT_URL, &target);
  _reply.Status = int(status);
  if (code != CURLE_OK) {
    if (_reply.Error.empty()) _reply.Error = _error[0] ? _error : curl_easy_strerror(code);
    long fault = X509_V_OK;
    curl_easy_getinfo(_easy, CURLINFO_SSL_VERIFYRESULT, &fault);
    _reply.HasCertificateDateError = fault == X509_V_ERR_CERT_NOT_YET_VALID || fault == X509_V_ERR_CERT_HAS_EXPIRED;
    Fail(std::move(_reply.Error));
  } else if (!_hasAllHeaders) {
    Fail("the reply ends within its headers");
  } else if (target && status != 304) {
    return !Follow(target);
  } else if (status == 301 || status == 302 || status == 303 || status == 307 || status == 308) {
    Fail("redirected without an address");
  } else if (status >= 400) {
    _reply.Error = fmt::format("the server answered {}", status);
  } else if (!file.empty() && status / 100 == 2) {
    KeepFile();
  }
  return true;
}

/// Prepares a redirect. Returns whether the request is to be sent again.
bool WebRequest::Transfer::Follow(const char* target) {
  std::string next = target;
  if (++_redirects > MAX_REDIRECTS) return Fail("redirected too often"), false;
  if (url.starts_with("https:") && !next.starts_with("https:")) {
    return Fail("redirected to an address without encryption"), false;
  }
  if (!Same(Origin(url), Origin(next))) {
    std::erase_if(headers, [](auto& header) { return IsSecret(header.first); });
  }
  const int status = _reply.Status;
  if (method != "HEAD" && (status == 303 || (method == "POST" && status < 303))) {
    method = "GET";
    body.reset();
    std::erase_if(headers, [](auto& header) { return Same(header.first, "Content-Type"); });
  }
  url = std::move(next);
  return true;
}

void WebRequest::Transfer::Fail(std::string why) {
  DropFile();
  _reply.Body.clear();
  _reply.Error = std::move(why);
  _reply.Failed = true;
}

/// Opens a temporary file. Reuses that of a process that was killed, but not one that another request is writing.
bool WebRequest::Transfer::OpenFile() {
  const auto folder = std::filesystem::path(file).parent_path();
  std::error_code error;
  if (!_stream && !folder.empty()) std::filesystem::create_directories(folder, error);
  if (error) return CantWrite(error.value());
  for (int i = 0; !_stream; ++i) {
    _partPath = fmt::format("{}.{}.part~", file, i);  // listings of the folder ignore this ending
    _stream = fopen(_partPath.c_str(), "abe");
    const bool taken = _stream && flock(fileno(_stream), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    if (taken) fclose(std::exchange(_stream, nullptr));
    else if (!_stream || ftruncate(fileno(_stream), 0) != 0) return CantWrite(errno);
  }
  return true;
}

bool WebRequest::Transfer::CantWrite(int error) {
  _reply.Error = fmt::format("can't write {}: {}", file, strerror(error));
  _reply.DiskFull = error == ENOSPC || error == EDQUOT;
  return false;
}

void WebRequest::Transfer::KeepFile() {
  if (!OpenFile()) return Fail(std::move(_reply.Error));  // the file isn't open yet if the body is empty
  const bool written = fclose(std::exchange(_stream, nullptr)) == 0 && rename(_partPath.c_str(), file.c_str()) == 0;
  if (!written) return CantWrite(errno), Fail(std::move(_reply.Error));
  _partPath.clear();
}

void WebRequest::Transfer::DropFile() {
  if (_stream) fclose(std::exchange(_stream, nullptr));
  if (!_partPath.empty()) remove(std::exchange(_partPath, {}).c_str());
}

/// The thread that runs all transfers.
class WebWorker {
 public:
  using Transfer = std::shared_ptr<WebRequest::Transfer>;

  static WebWorker& Get() {
    static WebWorker* const worker = new WebWorker;  // never destroyed: requests may outlive static objects
    static const std::unique_ptr<WebWorker, void (*)(WebWorker*)> end(worker, [](WebWorker* it) { it->Stop(); });
    return *worker;
  }

  /// Starts a transfer, or ends it if it was aborted.
  void Submit(Transfer transfer) {
    if (_stopping) return;
    {
      std::lock_guard hold(_lock);
      _submitted.push_back(std::move(transfer));
    }
    curl_multi_wakeup(_multi);
  }

 private:
  WebWorker() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi = curl_multi_init();
    curl_multi_setopt(_multi, CURLMOPT_MAX_HOST_CONNECTIONS, CONNECTIONS_TO_A_HOST);
    _thread = std::thread([this] { Run(); });
  }
  void Stop() {
    _stopping = true;
    curl_multi_wakeup(_multi);
    _thread.join();
    while (!_running.empty()) Remove(_running.begin()->first);
  }

  void Run() {
    constexpr int MAX_SLEEP_LENGTH = 60'000;  // milliseconds; new requests wake the thread earlier
    while (!_stopping) {
      std::vector<Transfer> submitted;
      {
        std::lock_guard hold(_lock);
        submitted.swap(_submitted);
      }
      for (auto& transfer : submitted) Take(std::move(transfer));
      int active, left;
      bool ended = false;
      curl_multi_perform(_multi, &active);
      while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
        Finish(message->easy_handle, message->data.result);
        ended = true;
      }
      // The end of one transfer lets another one start, but libcurl may forget to start that one in the same round.
      if (!ended) curl_multi_poll(_multi, nullptr, 0, MAX_SLEEP_LENGTH, nullptr);
    }
  }

  void Take(Transfer transfer) {
    if (transfer->aborted) {
      const auto found = std::ranges::find_if(_running, [&](auto& one) { return one.second == transfer; });
      if (found != _running.end()) Remove(found->first)->DropFile();
      return;
    }
    CURL* easy = curl_easy_init();
    transfer->Prepare(easy);
    _running[easy] = std::move(transfer);
    curl_multi_add_handle(_multi, easy);
  }

  void Finish(CURL* easy, CURLcode code) {
    const bool over = _running[easy]->Conclude(code);
    Transfer transfer = Remove(easy);
    if (!over) return Take(std::move(transfer));
    // Moves the last reference to the main thread, which has to destroy the transfer.
    Loop::Post([transfer = std::move(transfer)] {
      if (!transfer->aborted) transfer->load(transfer->TakeReply());
    });
  }

  Transfer Remove(CURL* easy) {
    curl_multi_remove_handle(_multi, easy);
    curl_easy_cleanup(easy);
    return std::move(_running.extract(easy).mapped());
  }

  CURLM* _multi;
  std::unordered_map<CURL*, Transfer> _running;
  std::mutex _lock;
  std::vector<Transfer> _submitted;
  std::atomic<bool> _stopping = false;
  std::thread _thread;
};

// ---- Main thread

void WebRequest::Transfer::Abort() {
  if (!sent || load.Ready() || aborted.exchange(true)) return;
  Loop::Post([load = load] { load.TryFail(std::make_exception_ptr(CancelledError())); });
  WebWorker::Get().Submit(shared_from_this());
}

WebRequest::WebRequest(std::string method, std::string url) {
  CheckToken(method);
  const auto transfer = std::make_shared<Transfer>();
  transfer->method = std::move(method);
  transfer->url = std::move(url);
  _transfer = std::shared_ptr<Transfer>(transfer.get(), [transfer](Transfer*) { transfer->Abort(); });
}

WebRequest::Transfer& WebRequest::Unsent() {
  if (_transfer->sent) throw std::logic_error("the request has been sent already");
  return *_transfer;
}

void WebRequest::CheckHeader(const std::string& name, const std::string& value) {
  CheckToken(name);
  if (value.find_first_of(std::string_view("\r\n\0", 3)) != value.npos) {
    throw std::invalid_argument(fmt::format("the value of the header {} has line breaks or zeros", name));
  }
}

void WebRequest::Header(const std::string& name, const std::string& value) {
  CheckHeader(name, value);
  Unsent().headers.emplace_back(name, value);
}
void WebRequest::Body(Bytes body) { Unsent().body = std::move(body); }
void WebRequest::ToFile(std::string path) { Unsent().file = std::move(path); }
void WebRequest::Limit(size_t bytes) { Unsent().limit = bytes; }
void WebRequest::UseNewConnection() { Unsent().usesNewConnection = true; }

AsyncResult<WebReply> WebRequest::Send() {
  Unsent().sent = true;
  WebWorker::Get().Submit(_transfer->shared_from_this());
  return _transfer->load;
}

void WebRequest::Abort() { _transfer->Abort(); }

int64_t WebRequest::Received() const { return _transfer->received; }
float WebRequest::Progress() const {
  const int64_t expected = _transfer->expected;
  if (expected <= 0) return _transfer->load.Ready() ? 1 : 0;
  return std::min(1.f, float(_transfer->received) / float(expected));
}

}  // namespace Engine
