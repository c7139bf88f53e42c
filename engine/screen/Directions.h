#pragma once

#include <cstddef>
#include <span>
#include <string_view>
#include <vector>

// Unicode's bidirectional algorithm, by FriBidi: for texts that mix right-to-left scripts with others.
namespace Engine {

// The embedding level of each letter of a paragraph: even ones run left to right, odd ones right to left.
std::vector<int> EmbeddingLevels(std::u32string_view paragraph);

// The indices of one line's parts, from left to right.
std::vector<std::size_t> VisualOrder(std::span<const int> levels);

// What a character looks like in right-to-left text: "(" becomes ")".
char32_t Mirrored(char32_t character);

}  // namespace Engine
