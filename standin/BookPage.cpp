#include "standin/BookPage.h"

namespace {

constexpr int kLettersInLine = 46;
constexpr int kLineHeight = 44;
constexpr auto kText =
    "Nobody remembered who had planted the orchard behind the lighthouse. Its branches leaned away from the wind like "
    "travellers crossing a bridge, and every autumn they carried small golden apples that tasted faintly of salt. The "
    "keeper gathered them at dawn, wrapped each in yesterday's newspaper, and posted them to strangers whose addresses "
    "he found in library books. Curious answers arrived all winter: a recipe from a baker, a melody from a patient "
    "teacher, a drawing of an enormous whale. One remarkable letter contained nothing but a single seed and the "
    "question whether he had room for another tree. He considered the matter through several storms, polished the "
    "great "
    "lantern, measured the garden twice, and finally decided that there is always room. Years later, sailors returning "
    "from distant harbours would swear that they could smell the blossom long before they noticed the light. Children "
    "climbed the narrow stairs to hear the story, and the keeper, whose memory had become generous, improved it a "
    "little every summer. When somebody asked him the secret of such a harvest, he answered that he merely gave "
    "everything away, and that the rest was weather.";

} // namespace

QByteArray standin::drawBookPage()
{
    QStringList lines{QString()};
    for (const QString& word : QString(kText).split(' ')) {
        if (lines.last().size() + word.size() > kLettersInLine)
            lines.append(QString());
        lines.last() += word + ' ';
    }
    QString page = R"(<svg xmlns="http://www.w3.org/2000/svg" width="900" height="1600">)"
                   R"(<rect width="900" height="1600" fill="#ECE5D6"/>)"
                   R"(<g font-family="DejaVu Serif" font-size="30" fill="#33302C">)";
    for (int line = 0; line < lines.size(); ++line)
        page += QString(R"(<text x="90" y="%1">%2</text>)").arg(170 + line * kLineHeight).arg(lines[line]);
    return (page + "</g></svg>").toUtf8();
}
