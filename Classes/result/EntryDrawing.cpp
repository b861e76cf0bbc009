#include "result/EntryDrawing.h"

#include "core/Json.h"

#include <QPainter>

#include <cmath>

namespace {

using Font = PageText::Font;

constexpr double kPaddingX = 16;
constexpr double kPaddingY = 14;
constexpr int kLine = Type::meaning.lineHeight;
constexpr TextStyle kPart = Type::value.withLineHeight(kLine);
constexpr TextStyle kField = Type::detail.withLineHeight(kLine);
constexpr TextStyle kSmall = Type::caption.withLineHeight(kLine);
constexpr TextStyle kReading{Type::meaning.size, kLine, QFont::DemiBold};
constexpr TextStyle kForm = Type::caption.withLineHeight(21);
constexpr TextStyle kTranslation = Type::caption.withLineHeight(20);
constexpr QColor kTagText{0x6F, 0x7D, 0x8D};
constexpr QColor kDotOff{0xDD, 0xE3, 0xE8};
/// Between pairs such as "过去式 ran".
constexpr double kGap = 14;

QString textOf(const QJsonValue& value)
{
    return Json::text(value).trimmed();
}

QStringList textsOf(const QJsonValue& values)
{
    QStringList texts;
    for (const QJsonValue value : Json::list(values))
        texts.append(textOf(value));
    texts.removeAll({});
    return texts;
}

PageText written(const QString& text, TextStyle style, QColor color = Color::ink)
{
    return {text, style, color, PageText::fontOf(text)};
}

/// A short Chinese meaning is never broken inside.
std::vector<PageWord> meaningsOf(const QJsonValue& sense)
{
    constexpr int kLongestWhole = 12;
    const QStringList glosses = textsOf(sense["gloss"]);
    const Font font = PageText::fontOf(glosses.join(' '));
    if (font != Font::Chinese)
        return PageWord::split(glosses.join("; "), Type::meaning, Color::ink, font);
    std::vector<PageWord> words;
    for (const QString& gloss : glosses) {
        if (gloss.size() <= kLongestWhole)
            words.push_back({{{gloss, Type::meaning, Color::ink, font}}});
        else
            std::ranges::move(PageWord::split(gloss, Type::meaning, Color::ink, font), std::back_inserter(words));
        if (&gloss != &glosses.last())
            words.back().texts.emplace_back("，", Type::meaning, Color::ink, font);
    }
    return words;
}

} // namespace

EntryDrawing::EntryDrawing(const QJsonValue& model, double width) : right_(width - kPaddingX)
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::NoRole);
    userInteractionEnabled = false;

    QJsonArray entries;
    QSet<QString> spellings;
    for (const QJsonValue entry : Json::list(model["word"])) {
        if (!Json::list(entry["trs"]).isEmpty() || !Json::list(entry["lemmas"]).isEmpty()) {
            entries.append(entry);
            spellings.insert(textOf(entry["return-phrase"]));
        }
    }
    if (entries.isEmpty())
        return;
    top_ = kPaddingY;
    for (const QJsonValue entry : std::as_const(entries)) {
        if (top_ > kPaddingY)
            addLineAcross();
        if (entries.size() > 1)
            addReading(entry, spellings.size() > 1);
        addFacts(entry);
        addParts(Json::list(entry["trs"]));
        addLemmas(entry);
        addForms(entry);
    }
    // Sums of thirds of a point come out a trifle too high.
    resize({width, std::ceil(top_ + kPaddingY - 0.001)});
}

/// Tells the entries of a word apart.
void EntryDrawing::addReading(const QJsonValue& entry, bool tellsSpelling)
{
    double left = kPaddingX;
    if (tellsSpelling) {
        const PageText spelling = written(textOf(entry["return-phrase"]), kReading);
        put(spelling, left);
        left += spelling.width() + 8;
    }
    const QString phone = textOf(entry["phone"]);
    put(tellsSpelling ? PageText(phone, Type::meaning, Color::quiet) : PageText(phone, kReading, Color::ink), left);
    top_ += kLine + 4;
}

/// The exams that ask for the word, on one line or two, and how common it is.
void EntryDrawing::addFacts(const QJsonValue& entry)
{
    constexpr int kMostTagsOnLine = 4;
    constexpr int kDots = 5;
    constexpr double kDot = 5;
    constexpr double kDotStep = 8;
    constexpr double kHeight = Type::tag.lineHeight;
    const QStringList tags = textsOf(entry["tags"]);
    const int common = entry["common"].toInt();
    if (tags.isEmpty() && common == 0)
        return;

    if (common > 0) {
        const PageText caption("常用", Type::tag, Color::secondary);
        const double width = caption.width() + kDots * kDotStep;
        double left = tags.isEmpty() ? kPaddingX : right_ - width;
        put(caption, left);
        left += caption.width() + kDotStep - kDot;
        for (int dot = 0; dot < kDots; ++dot)
            boxes_.push_back({{left + dot * kDotStep, top_ + (kHeight - kDot) / 2, kDot, kDot},
                              dot < common ? Color::accent : kDotOff,
                              kDot / 2});
    }
    const qsizetype onFirstLine = tags.size() > kMostTagsOnLine ? (tags.size() + 1) / 2 : tags.size();
    double left = kPaddingX;
    for (qsizetype i = 0; i < tags.size(); ++i) {
        if (i == onFirstLine) {
            left = kPaddingX;
            top_ += kHeight + 6;
        }
        const PageText tag(tags[i], Type::tag, kTagText);
        boxes_.push_back({{left, top_, tag.width() + 12, kHeight}, Color::wash, 3});
        put(tag, left + 6);
        left += tag.width() + 12 + 6;
    }
    top_ += kHeight + 9;
}

/// One column for the parts of speech and one for the meanings.
void EntryDrawing::addParts(const QJsonArray& parts)
{
    std::vector<PageText> labels;
    double column = 0;
    for (const QJsonValue part : parts) {
        const QString pos = textOf(part["pos"]);
        labels.push_back(pos.isEmpty() ? written(textOf(part["field"]), kField, Color::title)
                                       : written(pos, kPart, Color::title));
        if (labels.back().width() > 0)
            column = std::clamp(labels.back().width() + 6, std::max(column, 32.0), 72.0);
    }
    for (qsizetype i = 0; i < parts.size(); ++i) {
        if (i > 0)
            top_ += 5;
        addAccents(parts[i], i == 0);
        const double baseline = addSenses(Json::list(parts[i]["senses"]), kPaddingX + column);
        if (labels[i].width() > 0) {
            put(labels[i], {kPaddingX, baseline});
            top_ = std::max(top_, baseline + labels[i].below());
        }
    }
}

/// "record" is stressed one way as a noun and another as a verb.
void EntryDrawing::addAccents(const QJsonValue& part, bool isFirst)
{
    std::vector<PageWord> accents;
    for (const auto& [name, key] : {std::pair{"英", "ukphone"}, {"美", "usphone"}}) {
        if (const QString signs = textOf(part[key]); !signs.isEmpty())
            accents.push_back({{{QString("%1 [%2]").arg(name, signs), kSmall, Color::quiet}}, kGap});
    }
    if (accents.empty())
        return;
    if (!isFirst)
        top_ += 6;
    addFlow(accents, kPaddingX);
    top_ += 5;
}

/// Answers where the first one's baseline is.
double EntryDrawing::addSenses(const QJsonArray& senses, double left)
{
    constexpr double kNumberWidth = 18;
    double first = 0;
    for (qsizetype i = 0; i < senses.size(); ++i) {
        const std::vector<PageWord> meanings = meaningsOf(senses[i]);
        if (meanings.empty())
            continue;
        const double baseline = top_ + meanings[0].texts[0].above();
        if (i == 0)
            first = baseline;
        if (senses.size() > 1)
            put({QString::number(i + 1), Type::detail, Color::title}, {left, baseline});
        addFlow(meanings, senses.size() > 1 ? left + kNumberWidth : left);
    }
    return first;
}

/// "went" says that it is the past tense of "go", and what "go" means; "us" leads on to "US".
void EntryDrawing::addLemmas(const QJsonValue& entry)
{
    QJsonArray lemmas = Json::list(entry["lemmas"]);
    for (const QJsonValue word : Json::list(entry["alike"]))
        lemmas.append(word);
    for (qsizetype i = 0; i < lemmas.size(); ++i) {
        const QJsonValue lemma = lemmas[i];
        if (i == 0)
            addLineAcross();
        else
            top_ += 6;
        PageWord head{{written(textOf(lemma["word"]), Type::meaning, Color::link)}};
        // Even without a relation, the line has room for one.
        const QString relation = textOf(lemma["relation"]);
        head.texts.emplace_back(relation.isEmpty() ? relation : " 的" + relation, kSmall, Color::quiet);
        addFlow({head}, kPaddingX);
        const QString meaning = textOf(lemma["trans"]);
        addFlow(PageWord::split(meaning, kTranslation, Color::quiet, PageText::fontOf(meaning)), kPaddingX);
    }
}

void EntryDrawing::addForms(const QJsonValue& entry)
{
    std::vector<PageWord> forms;
    const auto add = [&forms](const QString& name, const QString& value) {
        if (!value.isEmpty())
            forms.push_back({{{name, kForm, Color::secondary}, written(value, kForm)}, kGap, 5});
    };
    for (const QJsonValue form : Json::list(entry["forms"]))
        add(textOf(form["name"]), textOf(form["word"]));
    add("繁体", textOf(entry["traditional"]));
    add("量词", textsOf(entry["measures"]).join("、"));
    if (forms.empty())
        return;
    addLineAcross();
    addFlow(forms, kPaddingX);
}

/// Between the parts of an entry, and between entries.
void EntryDrawing::addLineAcross()
{
    constexpr double kRoom = 10;
    boxes_.push_back({{kPaddingX, top_ + kRoom, right_ - kPaddingX, Metric::hairline()}, Color::separator});
    top_ += kRoom + Metric::hairline() + kRoom;
}

void EntryDrawing::addFlow(const std::vector<PageWord>& words, double start)
{
    double above = 0;
    double below = 0;
    for (const PageWord& word : words) {
        for (const PageText& text : word.texts) {
            above = std::max(above, text.above());
            below = std::max(below, text.below());
        }
    }
    double left = start;
    for (const PageWord& word : words) {
        const double width = word.width();
        if (left > start)
            left += word.before;
        if (left > start && left + width > right_ + word.overhang) {
            left = start;
            top_ += above + below;
        }
        double place = left;
        for (const PageText& text : word.texts) {
            put(text, {place, top_ + above});
            place += text.width() + word.gap;
        }
        left += width;
    }
    top_ += above + below;
}

void EntryDrawing::put(const PageText& text, double left)
{
    put(text, {left, top_ + text.above()});
}

void EntryDrawing::put(const PageText& text, QPointF baseline)
{
    texts_.emplace_back(text, baseline);
}

void EntryDrawing::draw(QPainter& painter)
{
    painter.setPen(Qt::NoPen);
    for (const auto& [frame, color, radius] : boxes_) {
        const auto snapped = [](QPointF point) {
            return QPointF(Metric::snapped(point.x()), Metric::snapped(point.y()));
        };
        painter.setBrush(color);
        painter.drawRoundedRect(QRectF(snapped(frame.topLeft()), snapped(frame.bottomRight())), radius, radius);
    }
    for (const auto& [text, baseline] : texts_)
        text.draw(painter, baseline);
}
