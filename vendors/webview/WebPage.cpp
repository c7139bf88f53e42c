/*
 * Turns HTML into a title and plain blocks of text. libxml2 builds a tree from the start of the
 * page, and Reader walks it depth first, gathering words in one pending block. An inline element
 * adds to that block, while any other closes it before and after its own content. The allowance of
 * characters is shared by the whole page.
 */
#include "vendors/webview/WebPage.h"

#include <libxml/HTMLparser.h>
#include <memory>

#include "engine/data/Text.h"

namespace Vendors {

using namespace Engine;

namespace {

// A node may have no content, and a string_view can't be made from a null pointer.
std::string_view TextOf(const xmlChar* text) { return text ? reinterpret_cast<const char*>(text) : ""; }

// Appends the words, with a single blank between any two.
void AppendWords(std::string& line, std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\f";
  // Tells whether a blank belongs before the next word. "One ", "bold" and ", " become "One bold,
  // ", because the comma follows its tag directly.
  bool isSeparate = text.empty() || blanks.contains(text.front());
  for (const std::string_view word : SplitWords(text, blanks)) {
    if (isSeparate && !line.empty() && line.back() != ' ') line += ' ';
    line += word;
    isSeparate = true;
  }
  // Kept for the next piece of text, which may start without a blank; EndBlock trims it if none
  // follows.
  if (!text.empty() && blanks.contains(text.back()) && !line.empty() && line.back() != ' ') line += ' ';
}

// Collects the text of a document, in the order of reading.
class Reader {
 public:
  explicit Reader(WebPage& into) : page(into) {}

  // Recursive: the parser limits the depth of a document.
  void Read(const xmlNode* node) {
    // Once there are enough blocks the loop ends at every depth, which skips the rest of the tree.
    for (; node && page.Blocks.size() < WebPage::MaxBlocks; node = node->next) {
      if (node->type == XML_TEXT_NODE) AppendWords(block.Text, TextOf(node->content));
      if (node->type == XML_ELEMENT_NODE) ReadElement(*node, TextOf(node->name));
    }
  }

  void EndBlock() {
    // Trimmed before it is counted, so outer blanks cost nothing. With no characters left the text
    // is empty, and no block is added.
    std::string_view text = FirstCharacters(Trim(block.Text), charactersLeft);
    charactersLeft -= CharacterCount(text);
    while (!text.empty()) {
      const std::string_view part = FirstPart(text);
      page.Blocks.push_back({std::string(part), block.IsHeading});
      text = Trim(text.substr(part.size()));
    }
    block = {};
  }

 private:
  // As much as one label can show, up to the end of a word if there is one.
  static std::string_view FirstPart(std::string_view text) {
    // If the last blank among the first 1000 characters of a longer ASCII text is at 990, the part
    // has 990 characters. A longer word is cut inside. The text is trimmed, so a part is never
    // empty and the loop in EndBlock ends.
    const std::string_view part = FirstCharacters(text, 1000);
    const std::size_t blank = part.rfind(' ');
    return part.size() == text.size() || blank == part.npos ? part : part.substr(0, blank);
  }

  void ReadElement(const xmlNode& element, std::string_view name) {
    if (name == "script" || name == "style") return;
    if (name == "title") return ReadTitle(element);
    // An unknown tag gives null and is treated as a block. The parser's table lists br as inline,
    // but it has to break the line.
    const htmlElemDesc* known = htmlTagLookup(element.name);
    const bool isInline = known && known->isinline && name != "br";
    if (isInline) return Read(element.children);
    EndBlock();
    // Matches h1 to h6; hr has the same shape.
    block.IsHeading = name.size() == 2 && name[0] == 'h' && name != "hr";
    Read(element.children);
    EndBlock();
  }

  void ReadTitle(const xmlNode& element) {
    constexpr std::size_t maxLength = 100;
    std::string title;
    if (element.children) AppendWords(title, TextOf(element.children->content));
    page.Title = FirstCharacters(title, maxLength);
  }

  WebPage& page;
  WebPage::Block block;
  std::size_t charactersLeft = WebPage::MaxCharacters;
};

}  // namespace

WebPage WebPage::Read(std::string_view html) {
  // Cut first, then repaired, because the cut may fall inside a character.
  const std::string start = ToValidUtf8(html.substr(0, MaxBytes));
  const std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> document(
      htmlReadMemory(start.data(), static_cast<int>(start.size()), nullptr, "UTF-8",
                     HTML_PARSE_RECOVER | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_NONET),
      &xmlFreeDoc);
  WebPage page;
  if (!document) return page;
  Reader reader(page);
  reader.Read(xmlDocGetRootElement(document.get()));
  // Adds text that is still pending, if there is any.
  reader.EndBlock();
  return page;
}

}  // namespace Vendors
