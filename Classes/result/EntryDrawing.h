#pragma once

#include "result/PageText.h"
#include "ui/view/View.h"

#include <QJsonArray>

/// An entry of the built-in dictionary, drawn where its page will show it, for the moment in which the web engine
/// starts. It goes step by step as `entry.js` does, with the sizes of `entry.css`, so that the page can take its place
/// unnoticed. Screen readers wait for the page.
class EntryDrawing : public View {
public:
    /// As high as the page will be.
    EntryDrawing(const QJsonValue& model, double width);

protected:
    void draw(QPainter& painter) override;

private:
    struct Box {
        QRectF frame;
        QColor color;
        double radius = 0;
    };

    void addReading(const QJsonValue& entry, bool tellsSpelling);
    void addFacts(const QJsonValue& entry);
    void addParts(const QJsonArray& parts);
    void addAccents(const QJsonValue& part, bool isFirst);
    double addSenses(const QJsonArray& senses, double left);
    void addLemmas(const QJsonValue& entry);
    void addForms(const QJsonValue& entry);
    void addLineAcross();
    /// On as many lines as it takes.
    void addFlow(const std::vector<PageWord>& words, double start);
    void put(const PageText& text, double left);
    void put(const PageText& text, QPointF baseline);

    std::vector<std::pair<PageText, QPointF>> texts_;
    std::vector<Box> boxes_;
    double right_;
    /// Where the next thing goes.
    double top_ = 0;
};
