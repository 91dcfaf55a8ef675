// What captions hold: their items and how they are written. These are settings, for all albums.
#pragma once

#include <QWidget>

class CaptionItemList;
class QCheckBox;
class QComboBox;

class CaptionItemTab : public QWidget {
    Q_OBJECT

public:
    explicit CaptionItemTab(QWidget* parent = nullptr);

    bool isEdited() const;
    void reset();
    void save() const;

private:
    QString state() const;

    CaptionItemList* m_items;
    QList<QCheckBox*> m_options;
    QComboBox* cboShootDateFormat;
    QString m_before; // as the settings have it
};
