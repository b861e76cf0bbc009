#include "camera/recognition/WordReader.h"

#include "camera/recognition/EvenLight.h"
#include "camera/recognition/TextLineLocator.h"
#include "camera/recognition/WordRepair.h"
#include "lookup/KLDictQuerier.h"

#include <array>

namespace {

/// Whatever the camera, the box is looked at in this height, which the search for the line is made for.
constexpr int kBoxHeight = 120;
constexpr int kSmallestBox = 10;
/// The dictionary knows so many rare words that it confirms a good part of all misreadings.
constexpr double kLeastConfidence = 0.6;
/// Of grey levels. Less is blank paper or darkness, in which stretching would only find noise.
constexpr int kLeastContrast = 24;
constexpr int kShortestWord = 3;

/// Black print on white, whatever the light and the colours were; null when there is no print.
QImage levelled(const QImage& picture)
{
    QImage grey = underEvenLight(picture);
    const auto rowOf = [&](int row) { return std::span(grey.scanLine(row), grey.width()); };
    std::array<int, 256> histogram{};
    for (int row = 0; row < grey.height(); ++row) {
        for (const uchar level : rowOf(row))
            ++histogram[level];
    }
    const auto percentile = [&](double share) {
        int level = 0;
        for (double below = histogram[0]; below < share * grey.width() * grey.height();)
            below += histogram[++level];
        return level;
    };
    const int darkest = percentile(0.005), paper = percentile(0.5), brightest = percentile(0.995);
    const int ink = paper - darkest >= brightest - paper ? darkest : brightest;
    if (std::abs(paper - ink) < kLeastContrast)
        return {};

    // White begins a little short of the paper's own level, which takes its grain away.
    const double white = paper + (ink - paper) * 0.15;
    std::array<uchar, 256> curve;
    for (int level = 0; level < std::ssize(curve); ++level)
        curve[level] = qRound(255 * std::clamp((level - ink) / (white - ink), 0.0, 1.0));
    for (int row = 0; row < grey.height(); ++row)
        std::ranges::transform(rowOf(row), grey.scanLine(row), [&](uchar level) { return curve[level]; });
    return grey;
}

/// The rows that were found are those where the ink is dense: the tall and the hanging letters reach beyond them.
QRect bandOf(const TextLine& line, const QImage& box)
{
    const int margin = line.height() * 0.4;
    return QRect(0, line.top - margin, box.width(), line.height() + 2 * margin) & box.rect();
}

std::optional<Recogniser::Word> wordAt(QPoint aim, const QList<Recogniser::Word>& words)
{
    const auto distance = [aim](const Recogniser::Word& word) {
        const QRect& box = word.box;
        return std::hypot(aim.x() - std::clamp(aim.x(), box.left(), std::max(box.left(), box.right())),
                          aim.y() - std::clamp(aim.y(), box.top(), std::max(box.top(), box.bottom())));
    };
    const auto nearest = std::ranges::min_element(words, {}, distance);
    if (nearest == words.end() || distance(*nearest) > nearest->box.height() / 2.0)
        return {};
    return *nearest;
}

/// What reaches to within a letter of the box's edge may be the half of a word.
bool isWhole(const Recogniser::Word& word, const QImage& box)
{
    const int letter = word.box.width() / word.text.size();
    return word.box.left() > letter && word.box.right() < box.width() - letter;
}

} // namespace

QString WordReader::wordAtCentre(Recogniser& recogniser, const QImage& wordBox)
{
    if (wordBox.width() < kSmallestBox || wordBox.height() < kSmallestBox)
        return {};
    const QImage box = levelled(wordBox.scaledToHeight(kBoxHeight, Qt::SmoothTransformation));
    if (box.isNull())
        return {};

    const auto read = [&](const QRect& part) {
        const auto word = wordAt(box.rect().center() - part.topLeft(), recogniser.read(box.copy(part)));
        return word && isWhole(*word, box) && word->confidence >= kLeastConfidence ? word->text : QString();
    };
    const std::optional<TextLine> line = locateTextLine(box);
    const QRect band = line ? bandOf(*line, box) : box.rect();
    const QString word = read(band);
    return word.isEmpty() && band != box.rect() ? read(box.rect()) : word;
}

std::optional<KLDictWord> WordReader::entryFor(const QString& printed)
{
    const KLDictQuerier& dictionary = KLDictQuerier::sharedInstance();
    const QString text = WordRepair::CorrectSymbol2Alpha(printed.trimmed());
    if (text.size() < kShortestWord || printed.trimmed().endsWith('-'))
        return {};
    // Without its apostrophe "he'll" would be another word.
    if (auto entry = dictionary.definitionOfWord(printed))
        return entry;
    return dictionary.definitionOfWord(WordRepair::TryDifferentWords(
        text, [&](const QString& candidate) { return dictionary.definitionOfWord(candidate).has_value(); }));
}
