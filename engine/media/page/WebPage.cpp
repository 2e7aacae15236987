#include "engine/media/page/WebPage.h"

#include <strings.h>

#include "engine/async/Loop.h"
#include "engine/base/Strings.h"
#include "engine/net/WebRequest.h"

static bool IsWeb(const std::string& address) {
  return strncasecmp(address.c_str(), "http://", 7) == 0 || strncasecmp(address.c_str(), "https://", 8) == 0;
}

#ifdef HEADERS_FOLDER

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>
#include <wayland-server.h>
#include <wpe/fdo.h>
#include <wpe/unstable/fdo-shm.h>
#include <wpe/webkit.h>

#include <chrono>
#include <filesystem>

#include "engine/net/Origin.h"
#include "engine/net/Trust.h"

namespace Engine {
namespace {

struct Unref {
  void operator()(void* object) const { g_object_unref(object); }
};
template <class T> using Object = std::unique_ptr<T, Unref>;

/// Runs GLib's event loop for a moment, without waiting. The browser's interface depends on it.
void RunGlib() {
  constexpr std::chrono::milliseconds MOMENT(4);
  const auto end = std::chrono::steady_clock::now() + MOMENT;
  while (g_main_context_iteration(nullptr, false) && std::chrono::steady_clock::now() < end) {}
}

// ---- Cookies

std::string storeFolder;

std::string CookieFile() { return storeFolder + "/cookies"; }

using Store = std::shared_ptr<WebKitWebsiteDataManager>;
Store OpenStore(bool make = true) {
  static std::weak_ptr<WebKitWebsiteDataManager> open;
  if (Store store = open.lock(); store || !make) return store;
  const std::string& folder = storeFolder;
  const Store store(folder.empty() ? webkit_website_data_manager_new_ephemeral()
                                   : webkit_website_data_manager_new("base-data-directory", folder.c_str(),
                                                                     "base-cache-directory", folder.c_str(), nullptr),
                    Unref());
  // Uses no proxy, like our own requests: a proxy couldn't reach a server on this machine.
  webkit_website_data_manager_set_network_proxy_settings(store.get(), WEBKIT_NETWORK_PROXY_MODE_NO_PROXY, nullptr);
  if (!folder.empty()) {
    std::filesystem::create_directories(folder);
    webkit_cookie_manager_set_persistent_storage(webkit_website_data_manager_get_cookie_manager(store.get()),
                                                 CookieFile().c_str(), WEBKIT_COOKIE_PERSISTENT_STORAGE_SQLITE);
  }
  open = store;
  return store;
}

/// Runs GLib's event loop until the processes of all closed pages have ended, so that they don't remain as zombies.
void RunGlibUntilProcessesEnd() {
  static Owner owner;
  owner.CancelOwned();
  const auto turn = [] {
    if (OpenStore(false)) return owner.CancelOwned();  // an open page runs the loop itself
    RunGlib();
    siginfo_t child;
    const bool isAlone = waitid(P_ALL, 0, &child, WEXITED | WNOHANG | WNOWAIT) != 0 && errno == ECHILD;
    if (isAlone) owner.CancelOwned();
  };
  Every(owner, 0, turn, Clock::Real);
}

std::string Text(const char* text) { return text ? text : ""; }

/// Selects the next option, if no list can be shown.
void ChooseNext(WebKitOptionMenu* menu) {
  const guint count = webkit_option_menu_get_n_items(menu);
  const auto item = [&](guint i) { return webkit_option_menu_get_item(menu, i % count); };
  guint now = 0;
  while (now + 1 < count && !webkit_option_menu_item_is_selected(item(now))) ++now;
  for (guint next = now + 1; next < now + count; ++next) {
    if (!webkit_option_menu_item_is_enabled(item(next)) || webkit_option_menu_item_is_group_label(item(next))) continue;
    webkit_option_menu_activate_item(menu, next % count);
    break;
  }
  webkit_option_menu_close(menu);
}

uint32_t Now() { return uint32_t(g_get_monotonic_time() / 1000); }

}  // namespace

class WebPage::Browser {
 public:
  explicit Browser(WebPage& page);
  ~Browser();

  void Load(const std::string& address);
  void LoadText(const std::string& html, const std::string& address);
  void WriteHeaders();
  void Touch(wpe_input_touch_event_type type, int finger, Vec2 at);
  void Wheel(Vec2 at, float notches);
  void Type(const std::string& text);
  void PressKey(Key key);
  void Compose(const std::string& text);
  void Answer(bool yes);
  void Choose(int place);
  void Resize();
  void SetUserAgent() {
    webkit_settings_set_user_agent(webkit_web_view_get_settings(_view.get()), _page._agent.c_str());
  }

  /// Calls `function` with the page in the next frame, outside of GLib's callbacks, so that listeners may destroy the
  /// page.
  template <class Function> void PostToPage(Function function) {
    Loop::Post({_life, [this, function] { function(_page); }});
  }

 private:
  /// Receives the browser's frames. GLib destroys it together with the view, possibly later than the page.
  struct Screen {
    wpe_view_backend_exportable_fdo* exporter;
    Browser* browser;
    bool isWaiting = false;  // the browser waits until we request the next frame

    wpe_view_backend* Backend() const { return wpe_view_backend_exportable_fdo_get_view_backend(exporter); }
    static void ReceiveFrame(void* self, wpe_fdo_shm_exported_buffer* buffer);
    void RequestFrame() {
      if (std::exchange(isWaiting, false)) wpe_view_backend_exportable_fdo_dispatch_frame_complete(exporter);
    }
  };

  /// Type of the input method context that connects text fields with the system's input method.
  static GType InputContextType();

  /// Converts to pixels from the upper left.
  std::pair<int, int> ToPixel(Vec2 at) const {
    return {int(at.x * _page._density), int((float(_page._height) - at.y) * _page._density)};
  }
  void PressKey(uint32_t key);
  void AssignHeaders(const std::string& address);
  void Draw(wl_shm_buffer* buffer);
  void OnLoadChanged(WebKitLoadEvent event);
  void OnLoadFailed(const GError* error);
  void TrustExtraCertificates(const std::string& address);
  bool OnDialog(WebKitScriptDialog* dialog);
  void OnMenu(WebKitOptionMenu* menu);
  bool OnDecide(WebKitPolicyDecision* decision, WebKitPolicyDecisionType type);

  template <class F> void Connect(const char* signal, F* handler) {
    g_signal_connect(_view.get(), signal, G_CALLBACK(handler), this);
  }

  WebPage& _page;
  Screen* _screen;
  Store _store = OpenStore();
  Object<WebKitWebContext> _context;
  Object<WebKitWebView> _view;
  Object<WebKitInputMethodContext> _inputContext;
  std::string _composing;
  std::unique_ptr<WebKitScriptDialog, decltype(&webkit_script_dialog_unref)> _dialog{nullptr,
                                                                                     webkit_script_dialog_unref};
  Object<WebKitOptionMenu> _menu;
  int _headerFile;
  bool _failed = false;
  int _loads = 0;  // number of loads started so far
  std::vector<wpe_input_touch_event_raw> _touches;
  Owner _life;
};

std::string WebPage::UnavailableReason() {
  static const bool ready = wpe_loader_init("libWPEBackend-fdo-1.0.so") && wpe_fdo_initialize_shm();
  return ready ? "" : "the browser can't draw off screen: libWPEBackend-fdo-1.0.so is missing or broken";
}

WebPage::Browser::Browser(WebPage& page) : _page(page) {
  static constexpr wpe_view_backend_exportable_fdo_client CLIENT{nullptr, nullptr, Screen::ReceiveFrame, nullptr,
                                                                 nullptr};
  _screen = new Screen{nullptr, this};
  _screen->exporter = wpe_view_backend_exportable_fdo_create(&CLIENT, _screen, _page._width, _page._height);
  const auto drop = +[](void* data) {
    const std::unique_ptr<Screen> screen(static_cast<Screen*>(data));
    wpe_view_backend_exportable_fdo_destroy(screen->exporter);
  };
  WebKitWebViewBackend* backend = webkit_web_view_backend_new(_screen->Backend(), drop, _screen);

  _context.reset(
      WEBKIT_WEB_CONTEXT(g_object_new(WEBKIT_TYPE_WEB_CONTEXT, "website-data-manager", _store.get(), nullptr)));
  webkit_web_context_set_cache_model(_context.get(), WEBKIT_CACHE_MODEL_DOCUMENT_VIEWER);  // keeps no unused processes
  _headerFile = memfd_create("headers", MFD_CLOEXEC);
  const std::string path = "/proc/" + std::to_string(getpid()) + "/fd/" + std::to_string(_headerFile);
  webkit_web_context_set_web_extensions_directory(_context.get(), HEADERS_FOLDER);
  webkit_web_context_set_web_extensions_initialization_user_data(_context.get(), g_variant_new_string(path.c_str()));

  _view.reset(
      WEBKIT_WEB_VIEW(g_object_new(WEBKIT_TYPE_WEB_VIEW, "backend", backend, "web-context", _context.get(), nullptr)));
  Resize();
  _inputContext.reset(WEBKIT_INPUT_METHOD_CONTEXT(g_object_new(InputContextType(), nullptr)));
  g_object_set_data(G_OBJECT(_inputContext.get()), "browser", this);
  webkit_web_view_set_input_method_context(_view.get(), _inputContext.get());
  if (!_page._agent.empty()) SetUserAgent();
  wpe_view_backend_add_activity_state(_screen->Backend(), wpe_view_activity_state_visible |
                                                              wpe_view_activity_state_focused |
                                                              wpe_view_activity_state_in_window);
  Connect(
      "load-changed", +[](WebKitWebView*, WebKitLoadEvent event, Browser* self) { self->OnLoadChanged(event); });
  Connect(
      "load-failed", +[](WebKitWebView*, WebKitLoadEvent, char*, GError* error, Browser* self) -> gboolean {
        self->OnLoadFailed(error);
        return true;
      });
  Connect(
      "authenticate", +[](WebKitWebView*, WebKitAuthenticationRequest* request, Browser*) -> gboolean {
        // Shows the server's reply, since there is no login dialog.
        webkit_authentication_request_authenticate(request, nullptr);
        return true;
      });
  Connect(
      "script-dialog",
      +[](WebKitWebView*, WebKitScriptDialog* dialog, Browser* self) -> gboolean { return self->OnDialog(dialog); });
  Connect(
      "show-option-menu", +[](WebKitWebView*, WebKitOptionMenu* menu, WebKitRectangle*, Browser* self) -> gboolean {
        self->OnMenu(menu);
        return true;
      });
  Connect(
      "web-process-terminated", +[](WebKitWebView*, WebKitWebProcessTerminationReason reason, Browser* self) {
        self->PostToPage([reason](WebPage& page) {
          page.ForgetPicture();
          page.Failed(reason, "the page's process has ended");
        });
      });
  Connect(
      "decide-policy",
      +[](WebKitWebView*, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type, Browser* self) -> gboolean {
        return self->OnDecide(decision, type);
      });

  Every(
      _life, 0,
      [this] {
        _screen->RequestFrame();  // so the page draws at most once per frame of the game
        RunGlib();
      },
      Clock::Real);
}

WebPage::Browser::~Browser() {
  Answer(false);
  Choose(-1);
  g_signal_handlers_disconnect_by_data(_view.get(), this);
  g_object_set_data(G_OBJECT(_inputContext.get()), "browser", nullptr);
  _screen->browser = nullptr;
  webkit_web_view_terminate_web_process(_view.get());
  close(_headerFile);
  RunGlibUntilProcessesEnd();
}

// ---- Loading

void WebPage::Browser::Load(const std::string& address) {
  const Object<WebKitURIRequest> request(webkit_uri_request_new(address.c_str()));
  AssignHeaders(Text(webkit_uri_request_get_uri(request.get())));  // the address as the browser normalises it
  webkit_web_view_load_request(_view.get(), request.get());
}

void WebPage::Browser::LoadText(const std::string& html, const std::string& address) {
  if (IsWeb(address)) AssignHeaders(address);
  webkit_web_view_load_html(_view.get(), html.c_str(), address.c_str());
}

/// Assigns headers without a host to the host of this address.
void WebPage::Browser::AssignHeaders(const std::string& address) {
  for (Header& header : _page._headers) {
    if (header.origin.empty()) header.origin = Origin(address);
  }
  WriteHeaders();
}

/// Writes the headers for HeadersMain.cpp. Replaces the file as a whole, since the browser may be reading it.
void WebPage::Browser::WriteHeaders() {
  std::string text;
  for (const Header& header : _page._headers) {
    if (!header.origin.empty()) text += header.origin + "\n" + header.name + "\n" + header.value + "\n";
  }
  const int file = memfd_create("headers", MFD_CLOEXEC);
  if (file < 0 || write(file, text.data(), text.size()) != ssize_t(text.size())) {
    throw std::runtime_error("there is no memory for the page's headers");
  }
  dup3(file, _headerFile, O_CLOEXEC);
  close(file);
}

void WebPage::Browser::OnLoadChanged(WebKitLoadEvent event) {
  if (event == WEBKIT_LOAD_STARTED) _failed = false, ++_loads;
  if (_failed || event < WEBKIT_LOAD_COMMITTED) return;
  const std::string address = Text(webkit_web_view_get_uri(_view.get()));
  if (_page._html.empty() && !IsWeb(address)) {  // the browser blocks this port and reports only an empty page
    _failed = true;
    return PostToPage([](WebPage& page) {
      page.ForgetPicture();
      page.Failed(0, "the browser refuses the address");
    });
  }
  if (event == WEBKIT_LOAD_COMMITTED) return PostToPage([](WebPage& page) { page._hasContent = true; });
  WebKitWebResource* page = webkit_web_view_get_main_resource(_view.get());
  WebKitURIResponse* response = page ? webkit_web_resource_get_response(page) : nullptr;
  const int status = response ? int(webkit_uri_response_get_status_code(response)) : 0;
  PostToPage([status, address](WebPage& to) { to.Finished(status, address); });
}

void WebPage::Browser::OnLoadFailed(const GError* error) {
  _failed = true;
  if (g_error_matches(error, WEBKIT_POLICY_ERROR, WEBKIT_POLICY_ERROR_FRAME_LOAD_INTERRUPTED_BY_POLICY_CHANGE)) return;
  const auto tell = [this, code = error->code, why = Text(error->message)] {
    PostToPage([code, why](WebPage& page) { page.Failed(code, why); });
  };
  if (!g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED)) return tell();
  // Usually cancelled by another load. Otherwise the server has redirected to an address that isn't on the web.
  constexpr double SOON = 0.5;
  const auto isLast = [this, load = _loads, tell] {
    if (load == _loads && !webkit_web_view_is_loading(_view.get())) tell();
  };
  After(_life, SOON, isLast, Clock::Real);
}

/// Makes the browser accept the extra certificates for this host. By itself it only knows the system's.
void WebPage::Browser::TrustExtraCertificates(const std::string& address) {
  const std::unique_ptr<GUri, decltype(&g_uri_unref)> uri(g_uri_parse(address.c_str(), G_URI_FLAGS_NONE, nullptr),
                                                          g_uri_unref);
  const char* const host = uri ? g_uri_get_host(uri.get()) : nullptr;
  if (!host) return;
  for (const std::string& pem : Trust::ExtraCertificatesFor(host)) {
    const Object<GTlsCertificate> certificate(g_tls_certificate_new_from_pem(pem.c_str(), -1, nullptr));
    if (certificate) webkit_web_context_allow_tls_certificate_for_host(_context.get(), certificate.get(), host);
  }
}

bool WebPage::Browser::OnDialog(WebKitScriptDialog* dialog) {
  const auto type = webkit_script_dialog_get_dialog_type(dialog);
  if (type == WEBKIT_SCRIPT_DIALOG_PROMPT) return false;  // prompts for text aren't supported
  if (type == WEBKIT_SCRIPT_DIALOG_BEFORE_UNLOAD_CONFIRM) {
    webkit_script_dialog_confirm_set_confirmed(dialog, true);  // otherwise the player couldn't leave the page
    return true;
  }
  _dialog.reset(webkit_script_dialog_ref(dialog));
  PostToPage([text = Text(webkit_script_dialog_get_message(dialog)), type](WebPage& page) {
    page.DialogOpened(text, type == WEBKIT_SCRIPT_DIALOG_CONFIRM);
  });
  return true;
}

void WebPage::Browser::OnMenu(WebKitOptionMenu* menu) {
  if (!_page.ShowChoices) return ChooseNext(menu);
  Choose(-1);
  _menu.reset(WEBKIT_OPTION_MENU(g_object_ref(menu)));
  std::vector<Choice> choices;
  for (guint i = 0; i < webkit_option_menu_get_n_items(menu); ++i) {
    WebKitOptionMenuItem* const item = webkit_option_menu_get_item(menu, i);
    if (!webkit_option_menu_item_is_enabled(item) || webkit_option_menu_item_is_group_label(item)) continue;
    choices.push_back(
        {Text(webkit_option_menu_item_get_label(item)), int(i), bool(webkit_option_menu_item_is_selected(item))});
  }
  PostToPage([choices = std::move(choices)](WebPage& page) {
    if (page.ShowChoices) page.ShowChoices(choices);
  });
}

void WebPage::Browser::Choose(int place) {
  const auto menu = std::exchange(_menu, nullptr);
  if (!menu) return;
  if (place >= 0) webkit_option_menu_activate_item(menu.get(), guint(place));
  webkit_option_menu_close(menu.get());
}

void WebPage::Browser::Answer(bool yes) {
  const auto dialog = std::exchange(_dialog, {nullptr, webkit_script_dialog_unref});
  if (!dialog) return;
  if (webkit_script_dialog_get_dialog_type(dialog.get()) == WEBKIT_SCRIPT_DIALOG_CONFIRM) {
    webkit_script_dialog_confirm_set_confirmed(dialog.get(), yes);
  }
  webkit_script_dialog_close(dialog.get());
}

bool WebPage::Browser::OnDecide(WebKitPolicyDecision* decision, WebKitPolicyDecisionType type) {
  if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE) {
    auto* const reply = WEBKIT_RESPONSE_POLICY_DECISION(decision);
    if (webkit_response_policy_decision_is_mime_type_supported(reply)) return false;
    webkit_policy_decision_ignore(decision);  // otherwise the browser would download it as a file
    PostToPage([](WebPage& page) { page.Failed(0, "the browser can't show this type of file"); });
    return true;
  }
  WebKitNavigationAction* action =
      webkit_navigation_policy_decision_get_navigation_action(WEBKIT_NAVIGATION_POLICY_DECISION(decision));
  const std::string address = Text(webkit_uri_request_get_uri(webkit_navigation_action_get_request(action)));
  const bool inside = IsWeb(address) || address.starts_with("about:");
  if (IsWeb(address)) TrustExtraCertificates(address);
  if (inside && type == WEBKIT_POLICY_DECISION_TYPE_NAVIGATION_ACTION) return false;
  webkit_policy_decision_ignore(decision);
  if (inside) webkit_web_view_load_uri(_view.get(), address.c_str());  // links to new windows open in this one
  else {
    PostToPage([address](WebPage& page) {
      page.Refused(address);
      if (!page.HasContent()) page.Failed(0, "it leads to an address that isn't on the web");
    });
  }
  return true;
}

// ---- Drawing

void WebPage::Browser::Screen::ReceiveFrame(void* data, wpe_fdo_shm_exported_buffer* buffer) {
  auto* self = static_cast<Screen*>(data);
  if (self->browser) self->browser->Draw(wpe_fdo_shm_exported_buffer_get_shm_buffer(buffer));
  wpe_view_backend_exportable_fdo_dispatch_release_shm_exported_buffer(self->exporter, buffer);
  self->isWaiting = true;
}

void WebPage::Browser::Draw(wl_shm_buffer* buffer) {
  const int width = wl_shm_buffer_get_width(buffer), height = wl_shm_buffer_get_height(buffer);
  Picture& frame = _page._frame;
  if (frame.Width != width || frame.Height != height) frame = Picture(width, height);
  wl_shm_buffer_begin_access(buffer);
  const auto* pixels = static_cast<const uint8_t*>(wl_shm_buffer_get_data(buffer));
  for (int y = 0; y < height; ++y) {
    const uint8_t* from = pixels + ptrdiff_t(y) * wl_shm_buffer_get_stride(buffer);
    Colour32* to = &frame.At(0, height - 1 - y);
    for (int x = 0; x < width; ++x, from += 4) to[x] = {from[2], from[1], from[0], 255};  // pages are opaque
  }
  wl_shm_buffer_end_access(buffer);
  PostToPage([](WebPage& page) { page.Drawn(); });
}

// ---- Input

void WebPage::Browser::Resize() {
  wpe_view_backend_dispatch_set_device_scale_factor(_screen->Backend(), _page._density);
  wpe_view_backend_dispatch_set_size(_screen->Backend(), uint32_t(_page._width), uint32_t(_page._height));
}

void WebPage::Browser::Touch(wpe_input_touch_event_type type, int finger, Vec2 at) {
  const auto [x, y] = ToPixel(at);
  const auto found = std::ranges::find(_touches, finger, &wpe_input_touch_event_raw::id);
  const auto touch = found == _touches.end() ? _touches.insert(found, {type, Now(), finger, x, y}) : found;
  *touch = {type, Now(), finger, x, y};
  wpe_input_touch_event event{_touches.data(), _touches.size(), type, finger, Now(), 0};
  wpe_view_backend_dispatch_touch_event(_screen->Backend(), &event);
  if (type == wpe_input_touch_event_type_up) _touches.erase(touch);
}

void WebPage::Browser::Wheel(Vec2 at, float notches) {
  constexpr float NOTCH = 53;  // units per notch, as in most browsers
  wpe_input_axis_2d_event event{};
  event.base.type =
      wpe_input_axis_event_type(wpe_input_axis_event_type_mask_2d | wpe_input_axis_event_type_motion_smooth);
  event.base.time = Now();
  std::tie(event.base.x, event.base.y) = ToPixel(at);
  event.y_axis = notches * NOTCH * _page._density;
  wpe_view_backend_dispatch_axis_event(_screen->Backend(), &event.base);
}

void WebPage::Browser::PressKey(uint32_t key) {
  for (const bool pressed : {true, false}) {
    wpe_input_keyboard_event event{Now(), key, 0, pressed, 0};
    wpe_view_backend_dispatch_keyboard_event(_screen->Backend(), &event);
  }
}

void WebPage::Browser::PressKey(Key key) {
  constexpr uint32_t CODES[] = {0xff0d, 0xff08, 0xffff, 0xff09, 0xff1b, 0xff51, 0xff53,
                                0xff52, 0xff54, 0xff50, 0xff57, 0xff55, 0xff56};
  PressKey(CODES[int(key)]);
}

void WebPage::Browser::Type(const std::string& text) {
  if (!_composing.empty()) {
    _composing.clear();
    g_signal_emit_by_name(_inputContext.get(), "committed", text.c_str());
    return g_signal_emit_by_name(_inputContext.get(), "preedit-finished");
  }
  for (const char* at = text.c_str(); *at; at = g_utf8_next_char(at)) {
    PressKey(wpe_unicode_to_key_code(g_utf8_get_char(at)));
  }
}

void WebPage::Browser::Compose(const std::string& text) {
  const bool before = !_composing.empty();
  _composing = text;
  if (!before && text.empty()) return;
  if (!before) g_signal_emit_by_name(_inputContext.get(), "preedit-started");
  g_signal_emit_by_name(_inputContext.get(), "preedit-changed");
  if (text.empty()) g_signal_emit_by_name(_inputContext.get(), "preedit-finished");
}

GType WebPage::Browser::InputContextType() {
  static constexpr auto of = [](WebKitInputMethodContext* context) {
    return static_cast<Browser*>(g_object_get_data(G_OBJECT(context), "browser"));
  };
  const auto fill = +[](void* description, void*) {
    auto& context = *static_cast<WebKitInputMethodContextClass*>(description);
    context.get_preedit = [](WebKitInputMethodContext* self, char** text, GList** lines, guint* caret) {
      const std::string composing = of(self) ? of(self)->_composing : "";
      if (text) *text = g_strdup(composing.c_str());
      if (lines) {
        const auto length = guint(g_utf8_strlen(composing.c_str(), -1));
        *lines = g_list_append(nullptr, webkit_input_method_underline_new(0, length));
      }
      if (caret) *caret = guint(g_utf8_strlen(composing.c_str(), -1));
    };
    // The browser also reports the caret's position, but without the scroll offset.
    context.notify_focus_in = [](WebKitInputMethodContext* self) {
      if (of(self)) of(self)->PostToPage([](WebPage& page) { page.TextFieldFocused(true); });
    };
    context.notify_focus_out = [](WebKitInputMethodContext* self) {
      if (of(self)) of(self)->PostToPage([](WebPage& page) { page.TextFieldFocused(false); });
    };
  };
  static const GType type = g_type_register_static_simple(WEBKIT_TYPE_INPUT_METHOD_CONTEXT, "PageWriter",
                                                          sizeof(WebKitInputMethodContextClass), fill,
                                                          sizeof(WebKitInputMethodContext), nullptr, GTypeFlags(0));
  return type;
}

// ---- Cookies

void WebPage::SetStorageFolder(const std::string& folder) { storeFolder = folder; }
void WebPage::ClearCookies() {
  if (const Store store = OpenStore(false)) {
    webkit_website_data_manager_clear(store.get(), WEBKIT_WEBSITE_DATA_COOKIES, 0, nullptr, nullptr, nullptr);
  } else if (!storeFolder.empty()) {
    std::filesystem::remove(CookieFile());
  }
}

#else  // a build without a browser

namespace Engine {

/// Never created, since Open() fails.
class WebPage::Browser {
 public:
  explicit Browser(WebPage&) {}
  void Load(const std::string&) {}
  void LoadText(const std::string&, const std::string&) {}
  void WriteHeaders() {}
  void Resize() {}
  void SetUserAgent() {}
  void Touch(int, int, Vec2) {}
  void Wheel(Vec2, float) {}
  void Type(const std::string&) {}
  void PressKey(Key) {}
  void Compose(const std::string&) {}
  void Answer(bool) {}
  void Choose(int) {}
};

enum { wpe_input_touch_event_type_down, wpe_input_touch_event_type_motion, wpe_input_touch_event_type_up };

std::string WebPage::UnavailableReason() { return "this build has no browser: WPE WebKit was missing"; }
void WebPage::SetStorageFolder(const std::string&) {}
void WebPage::ClearCookies() {}

#endif

// ---- The page

WebPage::WebPage(int width, int height) : _width(width), _height(height) {}
WebPage::~WebPage() = default;

/// Returns the browser, or null if there is none, in which case `Failed` is raised.
WebPage::Browser* WebPage::Open() {
  if (_browser) {
    _browser->Answer(false);  // closes open dialogs and lists
    _browser->Choose(-1);
    return _browser.get();
  }
  if (const std::string missing = UnavailableReason(); !missing.empty()) {
    Loop::Post({_life, [this, missing] { Failed(0, missing); }});
    return nullptr;
  }
  _browser = std::make_unique<Browser>(*this);
  return _browser.get();
}
void WebPage::Close() {
  _browser.reset();
  ForgetPicture();
}

/// Forgets the page's picture.
void WebPage::ForgetPicture() {
  _frame = {};
  _hasContent = false;
}

void WebPage::Load(const std::string& address) {
  if (!IsWeb(address)) return Loop::Post({_life, [this, address] { Refused(address); }});
  _address = address;
  _html.clear();
  if (Browser* const browser = Open()) browser->Load(_address);
}
void WebPage::LoadText(const std::string& html, const std::string& address) {
  _address = address;
  _html = html;
  if (Browser* const browser = Open()) browser->LoadText(_html, _address);
}
void WebPage::Reload() {
  if (!_html.empty()) LoadText(std::string(_html), std::string(_address));
  else if (!_address.empty()) Load(std::string(_address));
}

void WebPage::AnswerDialog(bool yes) {
  if (_browser) _browser->Answer(yes);
}

void WebPage::Choose(int place) {
  if (_browser) _browser->Choose(place);
}

void WebPage::SetHeader(const std::string& name, const std::string& value) {
  WebRequest::CheckHeader(name, value);
  RemoveHeader(name);
  _headers.push_back({name, value, ""});
}
void WebPage::RemoveHeader(const std::string& name) {
  std::erase_if(_headers, [&](auto& header) { return strcasecmp(header.name.c_str(), name.c_str()) == 0; });
  if (_browser) _browser->WriteHeaders();
}
void WebPage::SetUserAgent(const std::string& name) {
  _agent = name;
  if (_browser) _browser->SetUserAgent();
}

void WebPage::SetSize(int width, int height, float density) {
  _width = width;
  _height = height;
  _density = density;
  if (_browser) _browser->Resize();
}
void WebPage::Press(int finger, Vec2 at) {
  if (_browser) _browser->Touch(wpe_input_touch_event_type_down, finger, at);
}
void WebPage::Move(int finger, Vec2 at) {
  if (_browser) _browser->Touch(wpe_input_touch_event_type_motion, finger, at);
}
void WebPage::Release(int finger, Vec2 at) {
  if (_browser) _browser->Touch(wpe_input_touch_event_type_up, finger, at);
}
void WebPage::Wheel(Vec2 at, float notches) {
  if (_browser) _browser->Wheel(at, notches);
}
void WebPage::Type(const std::string& text) {
  if (_browser && Utf8::Valid(text)) _browser->Type(text);
}
void WebPage::Type(Key key) {
  if (_browser) _browser->PressKey(key);
}
void WebPage::Compose(const std::string& text) {
  if (_browser && Utf8::Valid(text)) _browser->Compose(text);
}

}  // namespace Engine
