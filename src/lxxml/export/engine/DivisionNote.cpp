/*
 * Joins a fixed list of lines into one text and writes it, encoded as CP932, into the given
 * folder.
 */
#include "DivisionNote.h"

#include "Paths.h"
#include "Text.h"

static const char* const lines[] = {
    "",
    "◆提出データをＣＤに書き込む際の注意点◆",
    "",
    "",
    "◎必要なＣＤ(メディア)の枚数について",
    "ＣＤ(メディア)へ書き込んでいただく提出データを、データ容量に応じて「DISK」という",
    "フォルダに分割して作成しました。",
    "作成された「DISK」というフォルダ数分のＣＤ(メディア)が必要となります。",
    "(例)「DISK3」というフォルダまであれば、ＣＤ(メディア)が３枚必要",
    "",
    "",
    "◎ＣＤへ書き込むデータについて",
    "ＣＤへ書き込む際に、「DISK」というフォルダの 【中身】 を書き込んでください。",
    "「DISK」のフォルダもＣＤへ書き込んでしまうと、要領・基準(案)に従ったフォルダ構成",
    "となりません｡ ",
    "",
};

void DivisionNote::write(const QString& folder) {
    QString text;
    // Each entry gets its own line end, so the empty ones become blank lines.
    for (const char* line : lines)
        text += QString::fromUtf8(line) + "\r\n";
    Paths::writeFile(folder + "/※【注意】ＣＤへの書き込みについて※.txt", Text::toCp932(text));
}
