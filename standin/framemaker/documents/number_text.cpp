/*
 * Writes numbers as decimal digits, Roman numerals or letters, and answers the text of the volume,
 * chapter, section and subsection numbers of a document. FileNumberText finds the properties of a
 * number by its block name and passes its value and style to NumberText, unless the style calls
 * for a stored text.
 */
#include "standin/framemaker/documents/number_text.h"

#include <algorithm>
#include <iterator>

#include "host/symbols/numbers.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Takes the largest value that still fits, again and again. Pairs such as CM and IV have rows of
// their own, which keeps a letter from being repeated four times: 1994 gives M, CM, XC, IV.
std::string Roman(int32_t number) {
    constexpr std::pair<int32_t, const char*> digits[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string text;
    for (auto [value, letters] : digits)
        for (; number >= value; number -= value) text += letters;
    return text;
}

// A to Z, AA to AZ, and so on.
std::string Letters(int32_t number) {
    std::string text;
    // There is no letter for zero, hence the 1 taken off in each step. For 28, 27 % 26 = 1 gives B
    // and 27 / 26 = 1 gives A in front of it: "AB". 26 gives "Z" and ends there.
    for (; number > 0; number = (number - 1) / 26)
        text.insert(text.begin(), static_cast<char>('A' + (number - 1) % 26));
    return text;
}

std::string LowerCase(std::string text) {
    // Shifts each character without a test, so the text may hold nothing but capital letters, as
    // from Roman and Letters.
    for (char& letter : text) letter += 'a' - 'A';
    return text;
}

}  // namespace

const NumberProperties fileNumbers[4] = {
    {"volnum", VolumeNumber, VolumeNumStyle, VolumeNumText, VolNumComputeMethod},
    {"chapnum", ChapterNumber, ChapterNumStyle, ChapterNumText, ChapNumComputeMethod},
    {"sectionnum", SectionNumber, SectionNumStyle, SectionNumText, SecNumComputeMethod},
    {"subsectionnum", SubsectionNumber, SubsectionNumStyle, SubsectionNumText,
     SubsecNumComputeMethod},
};

std::string NumberText(int32_t number, int32_t style) {
    constexpr int32_t mostRoman = 4000;  // they become long
    using namespace HostConstant;
    const bool isRoman = style == NUMSTYLEROMANUC || style == NUMSTYLEROMANLC;
    const bool isLetter = style == NUMSTYLEALPHAUC || style == NUMSTYLEALPHALC;
    // Numbers below 1 have neither a Roman nor a letter form and are written in digits, as are
    // unknown styles. 3999 still becomes MMMCMXCIX, but 4000 stays "4000".
    if (number < 1 || (!isRoman && !isLetter) || (isRoman && number >= mostRoman))
        return std::to_string(number);
    const std::string text = isRoman ? Roman(number) : Letters(number);
    return style == NUMSTYLEROMANLC || style == NUMSTYLEALPHALC ? LowerCase(text) : text;
}

// An unknown block gives an empty text. With the text style the number itself plays no part.
std::string FileNumberText(const Object& document, std::string_view block) {
    auto row = std::ranges::find(fileNumbers, block, &NumberProperties::block);
    if (row == std::end(fileNumbers)) return {};
    const int32_t style = document.Int(row->style);
    return style == HostConstant::NUMSTYLETEXT ? document.Text(row->text)
                                               : NumberText(document.Int(row->number), style);
}

}  // namespace framemaker
