// The masters: data that all jobs share. Nobody needs a job for them.
#pragma once

#include "Database.h"

#include <QList>

// All are databases but Taikei, a text.
enum class Master {
    KojiInfo,
    DsgnInfo,
    PicInfo,
    Folder,
    Corins,
    Tecris,
    NNCode,
    Address,
    Order,
    Order2,
    Order3,
    NNOrder3,
    RegisteredFolder,
    Taikei,
    OrderCurrent = Order3,
    NNOrderCurrent = NNOrder3,
};

namespace Masters {

// The file in use: the default one, or another that takes its place.
QString path(Master master);
QString defaultPath(Master master);
// Takes the place of the default file while a file of that path exists.
void setOverride(Master master, const QString& path);

// A connection for reading. It isn't open while the master is lent, or without its file; throws when it is
// damaged, or another program edits it. Don't keep it: while it is open, nobody can edit the master.
Database get(Master master);

// Masters in one hand for the length of a block: for an editor, which opens them for itself alone, or for a
// backup, which puts files in their place. Until its end everybody else gets a closed connection.
class Loan {
public:
    Loan(); // of all
    explicit Loan(const QList<Master>& masters);
    ~Loan();
    Loan(const Loan&) = delete;
    Loan& operator=(const Loan&) = delete;

private:
    QList<Master> m_masters;
};

// The master of classification folders that the user chose when it is usable, else the default one.
QString GetSelectedFolderMasterPath();
void RefreshFolderMasterPath(); // puts it in use
bool CheckFolderMaster(const QString& path, QString* description = nullptr);

// The title of the file of classifications for cost estimation.
QString GetTaikeiTitle();

} // namespace Masters
