/*
 * Keeps the trade mark as either the sign or nothing, and puts it into texts.
 */
#include "gamedata/kinds/Product.h"

#include "framework/storage/GE_Settings.h"

namespace {

constexpr std::string_view trademarkSign = "™";
std::string trademark(trademarkSign);

}  // namespace

void Product::readTrademark() { trademark = GE_Settings::useTM ? std::string_view() : trademarkSign; }

const std::string& Product::TM() { return trademark; }

std::string Product::withTrademark(std::string text) {
    // The search resumes behind what was put in; otherwise a sign replaced by itself would be
    // found again forever.
    for (size_t place = 0; (place = text.find(trademarkSign, place)) != std::string::npos; place += trademark.size())
        text.replace(place, trademarkSign.size(), trademark);
    return text;
}
