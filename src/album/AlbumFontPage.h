// The fonts of albums as the user edits them, keeps them under names, and gives them to the photos that are
// there already.
#pragma once

#include "AlbumFonts.h"
#include "NamedSets.h"

#include <QWidget>

class FontPage;
class ProjectDatabase;
class QComboBox;
class QPushButton;

class AlbumFontPage : public QWidget {
    Q_OBJECT

public:
    // Existing photos can only be changed while there is a job.
    explicit AlbumFontPage(bool hasJob, QWidget* parent = nullptr);

    void reset();
    // Keeps the fonts as the settings have them from now on.
    void save() const;
    // The items whose fonts the photos that exist are to take; see AlbumFonts::applyToPhotos.
    const QList<int>& itemsToApply() const { return m_toApply; }
    AlbumFonts fonts() const;
    bool isEdited() const { return m_isEdited; }

private:
    void show(const AlbumFonts& fonts);
    void choose(int set);
    void saveSet();
    void askForRange();
    void updateButtons();

    const bool m_hasJob;
    bool m_isEdited = false;
    QList<int> m_toApply;
    NamedSets m_sets{"lxfnt", ".csv", "lxfnt000"};
    FontPage* m_page;
    QComboBox* cboFontSetting;
    QPushButton* cmdSaveSetting;
    QPushButton* cmdApply;
};
