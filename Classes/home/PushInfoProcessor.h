#pragma once

#include <QJsonObject>

class IndexContainerViewController;

/// Opens what a pushed message is about, on the home screen.
namespace PushInfoProcessor {

/// With "infoId", that item is fetched from the feed of "date" (or of today). "url" is opened where there is no id or
/// the item cannot be had.
void process(IndexContainerViewController& home, const QJsonObject& payload);

} // namespace PushInfoProcessor
