#pragma once

#include <span>
#include <string>
#include <vector>

namespace Engine {

// Which way the letters of a paragraph run, when scripts that read from the right stand beside others: an even level
// reads from the left, an odd one from the right, and a higher one lies within what is around it. Numbers always read
// from the left; blanks and signs go with what they stand between.
std::vector<int> LevelsOf(std::u32string_view paragraph);

// The order in which the parts of one line stand from left to right.
std::vector<size_t> OrderFromLeft(std::span<const int> levels);

// What a sign looks like where letters read from the right: brackets turn round.
char32_t Mirrored(char32_t sign);

}  // namespace Engine
