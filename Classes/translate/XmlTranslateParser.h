#pragma once

#include "core/Lifetime.h"
#include "translate/LanguagePair.h"

#include <optional>

/// The client of the translation server.
namespace XmlTranslateParser {

/// Nothing when the request failed or its answer is not XML.
using Reply = std::optional<QString>;

/// How the usage statistics describe a request without a reply.
inline const QString kFailureMessage = QStringLiteral("对不起，\n可能是网络无连接，\n不能为您提供相关翻译结果。");

void translate(Owner owner, const QString& text, const LanguagePair& pair, std::function<void(const Reply&)> done);

/// The text of every "tgt" element, each trimmed and followed by a line feed.
Reply parse(const QByteArray& xml);

} // namespace XmlTranslateParser
