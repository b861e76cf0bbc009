/*
 * Builds and takes apart a word's stored explanation, and finds the initial under which a word is
 * filed. explanation() writes a separator even after an empty phonetic, since phonetic() and
 * definition() both cut at the first one.
 */
#include "KLWordBookManager/WordEntry.h"

#include <unicode/alphaindex.h>

#include <memory>

namespace {

/// Chinese collation orders characters by their reading, so its index buckets are the initials of the pinyin.
QChar pinyinInitial(char16_t character)
{
    // Built on first use and then shared. If the build fails, the null pointer stays, and every
    // Chinese character gets a space from then on.
    static const auto index = [] {
        UErrorCode status = U_ZERO_ERROR;
        icu::AlphabeticIndex builder(icu::Locale("zh@collation=pinyin"), status);
        return std::unique_ptr<icu::AlphabeticIndex::ImmutableIndex>(builder.buildImmutableIndex(status));
    }();
    if (!index)
        return u' ';
    UErrorCode status = U_ZERO_ERROR;
    const auto* bucket = index->getBucket(index->getBucketIndex(icu::UnicodeString(character), status));
    if (!bucket || bucket->getLabelType() != U_ALPHAINDEX_NORMAL)
        return u' ';
    return QChar(bucket->getLabel().charAt(0)).toLower();
}

} // namespace

QString WordEntry::explanation(const QString& phonetic, const QString& definition)
{
    const bool bare = !phonetic.isEmpty() && !phonetic.endsWith(u']');
    return (bare ? u'[' + phonetic + u']' : phonetic) + kSeparator.toString() + definition;
}

QString WordEntry::phonetic() const
{
    const auto end = intp.indexOf(kSeparator);
    return end < 0 ? QString() : intp.left(end);
}

QString WordEntry::definition(const QString& lineBreak) const
{
    const auto start = intp.indexOf(kSeparator);
    // The first separator is dropped and only later ones become line breaks. Text without any is
    // all definition.
    return start < 0 ? intp : intp.mid(start + kSeparator.size()).replace(kSeparator.toString(), lineBreak);
}

QString getFirstCharCategory(const QString& word)
{
    const char16_t first = word.isEmpty() ? u'#' : word.front().unicode();
    if (first >= 0x4E00 && first <= 0x9FA5)
        return pinyinInitial(first);
    // An accented letter such as "é" has a capital outside A to Z, so it ends under "#".
    if (first < 0x100) {
        const QString capital = word.left(1).toUpper();
        if (!capital.isEmpty() && capital.front() >= u'A' && capital.front() <= u'Z')
            return capital;
    }
    return QStringLiteral("#");
}
