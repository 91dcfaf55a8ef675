// The text box of one item of a photo: shows it in its fonts, and saves what the user wrote, made to conform
// to the job's standard.
#pragma once

#include "PhotoFields.h"
#include "TextBox.h"

class JobSession;

class ItemBox : public TextBox {
    Q_OBJECT

public:
    ItemBox(JobSession& session, const PhotoField& field, QWidget* parent = nullptr);

    void showPhoto(int photo, int drawing = 0); // 0: none
    // False when it couldn't be saved: the text is still there, and the user has been told why.
    bool save();
    // As if the user had written it.
    void replace(const QString& rtf);

signals:
    void saved(); // something new

private:
    JobSession& m_session;
    const PhotoField& m_field;
    int m_photo = 0;
    int m_drawing = 0;
    QString m_savedText, m_savedRtf;
};
