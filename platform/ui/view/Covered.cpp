#include "ui/view/Covered.h"

#include "ui/view/View.h"
#include "ui/view/private/Qml.h"

// Qt leaves out the source of an effect, even of one that never draws.
Covered::Covered(View& view) : effect_(Qml::create("import QtQuick; ShaderEffectSource { hideSource: true }"))
{
    effect_->setFlag(QQuickItem::ItemHasContents, false);
    effect_->setParent(&view);
    // An effect holds its source in the window: as its sibling, it enters and leaves together with it.
    effect_->setParentItem(view.parentItem());
    effect_->setProperty("sourceItem", QVariant::fromValue<QQuickItem*>(&view));
}

Covered::~Covered()
{
    delete effect_;
}
