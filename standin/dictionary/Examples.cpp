#include "standin/dictionary/Examples.h"

#include <QJsonArray>

namespace standin {

namespace {

struct Example {
    QString word;
    /// The gloss that it illustrates, which begins a sense.
    QString gloss;
    QString text;
    QString translation;
};

const Example kWritten[] = {
    {"wander", "游荡", "We *wandered* along the harbour until the lamps came on.", "我们沿着港口漫步，直到灯亮起来。"},
    {"wander", "离题", "Her mind began to *wander* during the long speech.", "讲话太长，她开始走神。"},
    {"run", "跑", "She *runs* by the river every morning.", "她每天早上都在河边跑步。"},
    {"run", "运转", "The old clock still *runs* well.", "这座老钟仍然走得很好。"},
    {"run", "管理", "Her parents *run* a small bookshop.", "她的父母经营着一家小书店。"},
    {"go", "去", "Shall we *go* to the station on foot?", "我们走着去车站好吗？"},
    {"apple", "苹果", "He cut the *apple* in two and gave me half.", "他把苹果切成两半，给了我一半。"},
    {"hello", "你好", "*Hello*, is anybody at home?", "你好，有人在家吗？"},
    {"book", "书", "I have read this *book* twice.", "这本书我读过两遍。"},
    {"good", "好的", "That sounds like a *good* idea.", "这听起来是个好主意。"},
    {"take off", "脱下", "Please *take off* your shoes at the door.", "请在门口脱鞋。"},
    {"take off", "起飞", "The plane *took off* an hour late.", "飞机晚了一个小时才起飞。"},
    {"你好", "hello", "*你好*，很高兴认识你。", "Hello, nice to meet you."},
    {"学习", "to learn", "她正在*学习*法语。", "She is learning French."},
    {"意思", "idea", "这个词是什么*意思*？", "What does this word mean?"},
};

/// The examples that are still to be placed, by their gloss.
using Pending = QHash<QString, QJsonObject>;

Pending examplesFor(const QJsonObject& entry)
{
    const QString word = entry["return-phrase"].toString();
    Pending examples;
    for (const Example& example : kWritten) {
        if (example.word == word)
            examples[example.gloss] = {{"text", example.text}, {"translation", example.translation}};
    }
    return examples;
}

/// Cuts a sense before each gloss that has an example.
void appendIllustrated(QJsonArray& senses, const QJsonValue& sense, Pending& pending)
{
    QJsonObject current;
    for (const QJsonValue& gloss : sense["gloss"].toArray()) {
        if (const QJsonObject example = pending.take(gloss.toString()); !example.isEmpty()) {
            if (!current.isEmpty())
                senses.append(current);
            current = {{"examples", QJsonArray{example}}};
        }
        current["gloss"] = current.value("gloss").toArray() + gloss;
    }
    senses.append(current);
}

} // namespace

QJsonObject withExamples(QJsonObject entry)
{
    Pending pending = examplesFor(entry);
    QJsonArray parts;
    for (const QJsonValue& given : entry.value("trs").toArray()) {
        QJsonArray senses;
        for (const QJsonValue& sense : given["senses"].toArray())
            appendIllustrated(senses, sense, pending);
        QJsonObject part = given.toObject();
        part["senses"] = senses;
        parts.append(part);
    }
    entry["trs"] = parts;
    return entry;
}

} // namespace standin
