// The window that shows while the program starts, and the version information in the help menu.
#pragma once

#include <QDialog>
#include <QLabel>
#include <QPushButton>

class frmSplash : public QDialog {
    Q_OBJECT

public:
    explicit frmSplash(QWidget* owner = nullptr);

    bool VersionInfoMode() const { return m_versionInfo; }
    void setVersionInfoMode(bool on);

    // Warns, once, of a screen that shows too few colours for photos.
    void ShowAndCheckColors();
    // The version information, modal over its owner.
    static void ShowVersionInfo(QWidget* owner);

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void ShowSystemInfo();

    QPushButton* scmdOK;
    QPushButton* scmdSysInfo;
    QPushButton* pnlURL;
    QPushButton* pnlEMail;
    QLabel* m_addresses;
    QLabel* m_notice;
    bool m_versionInfo = false;
    bool m_checked = false;
};

// How users know the colour setting of a screen of so many bits; empty when it shows enough for photos.
QString colorSettingName(int bitsPerPixel);
