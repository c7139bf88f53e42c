/*
 * Checks the reader in two ways: a small page must give exactly the expected title and blocks,
 * while broken and oversized input must only stay within the limits.
 */
#include "vendors/webview/WebPage.h"

#include <gtest/gtest.h>

#include "engine/data/Text.h"

namespace Vendors {
namespace {

using Texts = std::vector<std::string>;

// Marks headings with "# ", so that one comparison covers the text, the order and the kind of each
// block.
Texts TextsOf(const WebPage& page) {
  Texts texts;
  for (const WebPage::Block& block : page.Blocks) texts.push_back((block.IsHeading ? "# " : "") + block.Text);
  return texts;
}

TEST(WebPage, HasTheTitleAndTheTextInBlocks) {
  const WebPage page = WebPage::Read(R"(<!doctype html><html><head><title>Yard
      news</title><style>p { color: red }</style><script>alert("x")</script></head>
    <body>
      <h1>Open &amp; free</h1>
      <p>One <b>bold</b>, <i>s</i>lanted<br>line</p>
      <ul><li>倉庫</li><li>a &lt;b&gt;tag&lt;/b&gt; in the text</li></ul>
      <script>document.write("no")</script>
    </body></html>)");
  EXPECT_EQ(page.Title, "Yard news");
  // The comma stays at its word, "s" joins "lanted", and br splits the paragraph. Escaped tags
  // come out as text.
  EXPECT_EQ(TextsOf(page), (Texts{"# Open & free", "One bold, slanted", "line", "倉庫", "a <b>tag</b> in the text"}));
}

TEST(WebPage, OfAnyBytesIsReadAndCutShort) {
  EXPECT_TRUE(WebPage::Read("").Blocks.empty());
  EXPECT_EQ(TextsOf(WebPage::Read("just text")), Texts{"just text"});
  EXPECT_EQ(TextsOf(WebPage::Read("<p>not <b closed <p>\xff")).size(), 1);
  EXPECT_EQ(TextsOf(WebPage::Read("<title>")), Texts{});
  // These aim at different limits: deep nesting, many blocks, a word without an end, invalid bytes
  // and a comment that never closes.
  for (const char* repeated : {"<div>", "<b>x", "word ", "<p>x</p>", "x", "\xff", "<!--", "&amp;", "<table><tr>"}) {
    std::string html;
    while (html.size() < 2 * WebPage::MaxBytes) html += repeated;
    // Twice the size that is read, so the cut is always tested.
    const WebPage page = WebPage::Read(html);
    std::size_t length = 0;
    for (const std::string& text : TextsOf(page)) length += Engine::CharacterCount(text);
    EXPECT_LE(length, WebPage::MaxCharacters) << repeated;
    EXPECT_LE(page.Blocks.size(), WebPage::MaxBlocks + 1) << repeated;
  }
}

}  // namespace
}  // namespace Vendors
