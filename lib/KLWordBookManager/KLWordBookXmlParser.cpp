/*
 * Turns the bytes of an answer into a SyncDocument in one streaming pass. Text piles up in
 * content_ between tags, and the end of an element decides which field takes it. action_ is set
 * from the start to the end of an action element, so the names that fillAction knows count only in
 * between. The document is handed out only if the reader reached its end without an error.
 */
#include "KLWordBookManager/KLWordBookXmlParser.h"

#include <QXmlStreamReader>

#include <cstdlib>

namespace {

/// The number with which the text begins, or 0; kept within what a date can hold when it counts seconds.
qint64 leadingNumber(const QString& text)
{
    // strtoll saturates on too many digits, and negating its lowest value in fillAction would
    // overflow; the clamp rules that out.
    constexpr qint64 kLimit = 100'000'000'000;
    return std::clamp<qint64>(std::strtoll(text.toLatin1().constData(), nullptr, 10), -kLimit, kLimit);
}

} // namespace

std::optional<SyncDocument> KLWordBookXmlParser::parseXml(const QByteArray& xml, const QDateTime& now)
{
    KLWordBookXmlParser parser(now);
    QXmlStreamReader reader(xml);
    // With namespace processing on, an undeclared prefix would be an error and cost the whole
    // document.
    reader.setNamespaceProcessing(false);
    while (!reader.atEnd()) {
        switch (reader.readNext()) {
        case QXmlStreamReader::StartElement:
            parser.startElement(reader.qualifiedName(), reader.attributes().value("type"));
            break;
        case QXmlStreamReader::EndElement: parser.endElement(reader.qualifiedName()); break;
        // The reader may deliver one text in several pieces, for instance around a CDATA section,
        // so they are appended.
        case QXmlStreamReader::Characters: parser.content_ += reader.text(); break;
        default: break;
        }
    }
    if (reader.hasError())
        return std::nullopt;
    return std::move(parser.document_);
}

void KLWordBookXmlParser::startElement(QStringView name, QStringView type)
{
    content_.clear();
    if (name == u"actionlist") {
        hasActionList_ = true;
        // A second list replaces what an earlier one brought.
        document_.actions.clear();
    } else if (name == u"action") {
        action_ = KLSyncAction{.isAdd = type == u"add"};
    }
}

void KLWordBookXmlParser::endElement(QStringView name)
{
    if (name == u"action") {
        // An action that ends before any actionlist has begun is dropped.
        if (action_ && hasActionList_)
            document_.actions.append(*action_);
        action_.reset();
    } else if (name == u"operation") {
        document_.hasOperation = true;
    } else if (name == u"errcode") {
        // Clamped before it is narrowed to int, so a huge code cannot wrap round to 0; anything
        // below -1 becomes -1.
        document_.errCode = std::clamp<qint64>(leadingNumber(content_), -1, std::numeric_limits<int>::max());
    } else if (name == u"maxServerTimestamp") {
        document_.timestamps.word = content_;
    } else if (name == u"maxRemServerTimestamp") {
        document_.timestamps.rem = content_;
    } else if (action_) {
        fillAction(name);
    }
    content_.clear();
}

// A field whose element is absent stays unset, which mergeAction tells apart from an empty text.
// remModifyTime is an age in seconds: 3600 read at 12:00 gives 11:00.
void KLWordBookXmlParser::fillAction(QStringView name)
{
    if (name == u"word")
        action_->word = content_;
    else if (name == u"serverTimestamp")
        action_->item.timeStamp = content_;
    else if (name == u"phonetic")
        action_->item.phonetic = content_;
    else if (name == u"trans")
        action_->item.definition = content_;
    else if (name == u"tags")
        action_->item.tags = content_;
    else if (name == u"addtime")
        action_->item.time = QDateTime::fromSecsSinceEpoch(leadingNumber(content_)).toUTC();
    else if (name == u"remServerTimestamp")
        action_->remItem.remTimestamp = content_;
    else if (name == u"progress")
        action_->remItem.progress = content_;
    else if (name == u"remModifyTime")
        action_->remItem.remModTime = now_.addSecs(-leadingNumber(content_));
}
