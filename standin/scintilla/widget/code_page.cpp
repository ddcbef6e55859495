// Scintilla's widget takes the bytes of a text that isn't UTF-8 for Latin-1. On Windows they are
// the code page 1252, which has a euro sign, dashes and quotes where Latin-1 has nothing. The
// library finds these functions here before it looks into Qt.
#include <QString>
#include <algorithm>
#include <iterator>
#include <utility>

#include "standin/scintilla/widget/pane.h"

namespace {

// 0x80 to 0x9F; 0 where the code page has nothing either.
constexpr char16_t Characters[] = {0x20AC, 0,      0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                   0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0,      0x017D, 0,
                                   0,      0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                   0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0,      0x017E, 0x0178};

char16_t ToUnicode(uchar byte) {
    const char16_t special = byte >= 0x80 && byte < 0xA0 ? Characters[byte - 0x80] : 0;
    return special ? special : byte;
}

char FromUnicode(char16_t unit) {
    if (unit < 0x100) return static_cast<char>(unit);
    const auto found = std::find(std::begin(Characters), std::end(Characters), unit);
    return found == std::end(Characters)
               ? '?'
               : static_cast<char>(0x80 + (found - std::begin(Characters)));
}

const QTextCodec* latin1;

}  // namespace

AsLatin1::AsLatin1(const QTextCodec* codec) {
    latin1 = codec;
}
AsLatin1::~AsLatin1() {
    latin1 = nullptr;
}

const QTextCodec* CodecOf(long codePage) {
    static constexpr std::pair<long, const char*> names[] = {
        {932, "Shift_JIS"}, {936, "GBK"}, {949, "EUC-KR"}, {950, "Big5"}};
    for (const auto& [number, name] : names)
        if (number == codePage) return QTextCodec::codecForName(name);
    return nullptr;
}

// Without bytes the text is empty, whatever its length: Scintilla tells of deleted text by its
// length alone while it keeps nothing for Undo.
QStringData* QString::fromLatin1_helper(const char* bytes, int length) {
    if (!bytes) length = 0;
    QString text(length < 0 ? int(qstrlen(bytes)) : length, Qt::Uninitialized);
    for (int i = 0; i < text.size(); ++i) text[i] = QChar(ToUnicode(bytes[i]));
    DataPtr data = text.data_ptr();
    data->ref.ref();  // for the caller
    return data;
}

QByteArray QString::toLatin1_helper(const QString& text) {
    if (latin1) return latin1->fromUnicode(text);
    QByteArray bytes(text.size(), Qt::Uninitialized);
    std::transform(text.utf16(), text.utf16() + text.size(), bytes.begin(), FromUnicode);
    return bytes;
}
QByteArray QString::toLatin1_helper_inplace(QString& text) {
    return toLatin1_helper(text);
}
