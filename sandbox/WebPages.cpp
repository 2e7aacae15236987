#include "sandbox/WebPages.h"

#include "sandbox/News.h"
#include "sandbox/Tables.h"

namespace Sandbox {
namespace {

std::string Escape(std::string_view text) {
  std::string html;
  for (const char letter : text) {
    if (letter == '&') html += "&amp;";
    else if (letter == '<') html += "&lt;";
    else if (letter == '\n') html += "<br>";
    else html += letter;
  }
  return html;
}

std::string Page(std::string_view title, const std::string& body) {
  return R"(<!DOCTYPE html><html lang="ja"><meta charset="utf-8"><meta name="viewport" content="width=device-width">)"
         "<style>body{background:#FFF9EA;color:#7F5835;font:16px/1.7 "
         "sans-serif;margin:1em}h1{color:#9E4547;font-size:20px}"
         "h2{font-size:17px}a{color:#2F7D66}</style><title>" +
         Escape(title) + "</title><h1>" + Escape(title) + "</h1>" + body + "</html>";
}

std::string Link(const std::string& path, std::string_view text) {
  return "<p><a href=\"" + path + "\">" + Escape(text) + "</a></p>";
}

std::string Blog() {
  std::string body;
  for (const NewsRow& row : Tables::Get().News) {
    if (IsForBonus(row)) continue;
    body += row.Body.empty() ? "<p>" + Escape(row.Title) + "</p>" : Link("/news/" + row.Code, row.Title);
  }
  return Page("ころころおか だより", body);
}

std::string Help() {
  std::string body;
  for (const HelpRow& row : Tables::Get().Help) {
    body += "<h2>" + Escape(row.Name) + "</h2>";
    for (const SlideRow& slide : row.Slides) {
      if (!slide.Question.empty()) body += "<p><b>" + Escape(slide.Question) + "</b></p>";
      body += "<p>" + Escape(slide.Text) + "</p>";
    }
  }
  return Page("よくある しつもん", body);
}

}  // namespace

std::optional<std::string> WebPage(std::string_view path) {
  if (path == "/blog") return Blog();
  if (path == "/faq") return Help();
  if (path == "/faq/update") {
    return Page("あたらしく するには",
                "<p>この ゲームは、この コンピューターで うごいて います。アプリの ストアは ありません。</p>"
                "<p>ゲームを とじて、<code>./run</code> で もう いちど はじめて ください。あたらしい ところは、"
                "そのとき つくられます。</p>");
  }
  if (path == "/faq/transfer") {
    return Page("おひっこしの あとで",
                "<p>ものは バッグと もようがえと 見ための なかに、zoruは おさいふに はいって います。</p>");
  }
  if (path == "/faq/device") {
    return Page("ご使用の端末について",
                "<h2>ストレージが たりない ときは</h2>"
                "<p>あきが 4GB いじょう あると あんしんです。オプションの「キャッシュクリア」を ためすか、"
                "つかわない しゃしんや アプリを けして ください。</p>"
                "<h2>うごきが おもい ときは</h2><p>オプションの「省エネモード」を ためして ください。</p>");
  }
  if (path == "/invite") return Page("おともだちと", "<p>お庭コードを おしえると、いっしょに あそべます。</p>");
  if (path == "/zamu/connect") {
    return Page("Zamuに ログイン",
                "<p>まえに パソコンの お庭（Zamu）で あそんで いた ひとは、もちものを ここへ はこべます。お金は "
                "かかりません。</p><p>はじめての ひとには いりません。「やめる」を えらんで ください。</p>" +
                    Link("/zamu/success", "つなぐ") + Link("/zamu/failure", "やめる"));
  }
  if (path == "/zamu/success" || path == "/zamu/failure") return Page("ログイン", "");
  constexpr std::string_view NEWS = "/news/";
  if (!path.starts_with(NEWS)) return std::nullopt;
  const Tables& tables = Tables::Get();
  for (const auto* const rows : {&tables.News, &tables.Banners, &tables.Pickups}) {
    if (const NewsRow* const row = Tables::Find(*rows, path.substr(NEWS.size()))) {
      return Page(row->Title, "<p>" + Escape(row->Body) + "</p>");
    }
  }
  return std::nullopt;
}

}  // namespace Sandbox
