// Extension that runs in the browser's processes and adds headers to requests, depending on their host. WebPage writes
// the headers to a file in memory: origin, name and value, each on a line of its own.
#include <wpe/webkit-web-extension.h>

#include <fstream>
#include <string>

#include "engine/net/Origin.h"

static std::string path;

static gboolean Send(WebKitWebPage*, WebKitURIRequest* request, WebKitURIResponse*, gpointer) {
  SoupMessageHeaders* headers = webkit_uri_request_get_http_headers(request);
  const std::string_view target = Engine::Origin(webkit_uri_request_get_uri(request));
  std::ifstream lines(path);
  std::string origin, name, value;
  while (headers && std::getline(lines, origin) && std::getline(lines, name) && std::getline(lines, value)) {
    const char* present = soup_message_headers_get_one(headers, name.c_str());
    if (origin == target) soup_message_headers_replace(headers, name.c_str(), value.c_str());
    // The header was added for another host, which has redirected the request here.
    else if (present && present == value) soup_message_headers_remove(headers, name.c_str());
  }
  return false;
}

extern "C" G_MODULE_EXPORT void webkit_web_extension_initialize_with_user_data(WebKitWebExtension* extension,
                                                                               GVariant* data) {
  path = g_variant_get_string(data, nullptr);
  const auto greet = +[](WebKitWebExtension*, WebKitWebPage* page, gpointer) {
    g_signal_connect(page, "send-request", G_CALLBACK(Send), nullptr);
  };
  g_signal_connect(extension, "page-created", G_CALLBACK(greet), nullptr);
}
