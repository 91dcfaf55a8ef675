// Numbers for the new files of a job: from 1, those whose names (letter and seven digits) no file in the
// folder has, whatever its extension. The folder is read once, so keep the object for all files of a run.
#pragma once

#include <QString>

#include <limits>
#include <vector>

class Database;

class FreeFileNumbers {
public:
    FreeFileNumbers(QString folder, QChar letter);

    void take(int number); // it is in use for another reason
    // Those in a column of file names. A row may have lost its file: it would show the new one. Only rows of
    // photos below the given number count.
    void takeNamed(const Database& job, const QString& table, const QString& column,
                   int below = std::numeric_limits<int>::max());
    void startAt(int number);                   // none below it, from now on
    int next();                                 // the lowest one, which is taken from now on
    QString nextPath(const QString& extension); // the file of that number

private:
    void readFolder();

    QString m_folder;
    QChar m_letter;
    std::vector<bool> m_isTaken; // empty until the folder is read
    size_t m_next = 1;
};
