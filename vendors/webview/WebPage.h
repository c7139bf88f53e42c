#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace Vendors {

// What the web view shows of a page: its title, and its text in blocks. Scripts, styles and pictures are dropped.
struct WebPage {
  // A longer page is cut short.
  static constexpr std::size_t MaxBytes = 256 << 10, MaxBlocks = 300, MaxCharacters = 20'000;

  struct Block {
    std::string Text;
    bool IsHeading = false;
  };

  std::string Title;
  std::vector<Block> Blocks;

  // Reads HTML in UTF-8, however broken it is.
  static WebPage Read(std::string_view html);
};

}  // namespace Vendors
