// How the game writes numbers.
#pragma once

#include <string>

std::string moneyText(int amount);     // 1500 reads 1,500; scores, too
std::string wholeText(float value);    // the nearest whole number; a half goes to the even one
std::string percentText(float share);  // 0.375 reads 38%
std::string exactText(float value);    // with as many decimals as it has, in six digits: 12.5, but 12
