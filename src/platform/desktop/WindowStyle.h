// The same style on every desktop: those of dark ones paint buttons dark, whatever the colours are, and our
// texts would vanish. Frames are whole at every scale; the style's own lines lie half outside of their widget
// (Qt 6.4 and 6.8), and in 1.5-fold display some of them vanish. Texts are shown as they are: names may be a
// stranger's, and markup in them could have any file read. A label with markup of our own says so
// (Qt::RichText).
#pragma once

#include <QDialogButtonBox>
#include <QLabel>
#include <QMenuBar>
#include <QPainter>
#include <QProxyStyle>
#include <QStyleOption>
#include <QToolBar>

class WindowStyle : public QProxyStyle {
public:
    WindowStyle() : QProxyStyle(QStringLiteral("Fusion")) {}

    using QProxyStyle::polish;
    void polish(QWidget* widget) override { // before its text is measured; tips are labels, too
        QProxyStyle::polish(widget);
        auto* label = qobject_cast<QLabel*>(widget);
        if (label && label->textFormat() == Qt::AutoText) label->setTextFormat(Qt::PlainText);
        // When KDE has had its style in our place, that one's colours would stay on them (Breeze 6.3).
        if (qobject_cast<QMenuBar*>(widget) || qobject_cast<QToolBar*>(widget)) widget->setPalette({});
    }

    int styleHint(StyleHint hint, const QStyleOption* option = nullptr, const QWidget* widget = nullptr,
                  QStyleHintReturn* data = nullptr) const override {
        switch (hint) {
        // On KDE a click would open things (Qt 6.4 and 6.8): in the dialog for photos it would take the first
        // and be done.
        case SH_ItemView_ActivateItemOnSingleClick:
            return false;
        // On GNOME and KDE いいえ and キャンセル would have the same one.
        case SH_DialogButtonBox_ButtonsHaveIcons:
            return false;
        // OK comes first, as in the wizards. On GNOME it would come last, and Enter would refuse a question.
        case SH_DialogButtonLayout:
            return QDialogButtonBox::WinLayout;
        default:
            return QProxyStyle::styleHint(hint, option, widget, data);
        }
    }

    // After Alt, and after Escape in a menu, the menu bar has the keyboard: the style doesn't show it
    // (Qt 6.4), and whoever types on wouldn't know where the letters go.
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override {
        const auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
        const bool hasKeyboard = element == CE_MenuBarItem && item && widget && widget->hasFocus();
        if (!hasKeyboard || !(item->state & State_Selected))
            return QProxyStyle::drawControl(element, option, painter, widget);
        QStyleOptionMenuItem marked = *item;
        marked.state |= State_Sunken;
        QProxyStyle::drawControl(element, &marked, painter, widget);
    }

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override {
        if (element != PE_Frame) return QProxyStyle::drawPrimitive(element, option, painter, widget);
        const QRect& all = option->rect;
        const QColor line = option->palette.color(QPalette::Window).darker(140);
        painter->fillRect(all.left(), all.top(), all.width(), 1, line);
        painter->fillRect(all.left(), all.bottom(), all.width(), 1, line);
        painter->fillRect(all.left(), all.top(), 1, all.height(), line);
        painter->fillRect(all.right(), all.top(), 1, all.height(), line);
    }
};
