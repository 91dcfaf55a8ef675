// The delivery files as the standards tell them: a line for each element, in order, indented below its group.
//
//     工事番号* KojiNo                              the text is the column's; the star: the element stays
//                                                  when it is empty
//     発注年度* KojiNendo=2007                      what the column gives
//     写真MIME* PicFileMIME else image/jpeg with PicFileName   instead of an empty text, while the other
//                                                  column is filled
//     参考図タイトル* DraFileTitle#1 with DraFileName#1   only while the other column is filled
//     写真フォルダ名* "PHOTO"                        a fixed text; $file, $standard and $own are the
//     code's
//
// Texts of lists have their number behind the column (Kosyu#2), notes the name of their table.
#pragma once

#include "DocumentTable.h"

#include <span>
#include <string>

struct Outline {
    DocumentKind kind;
    int code;
    std::string text;
    const char* file; // the document type, and its version
    const char* standard = "";
    const char* own = ""; // what only this code has
    bool isAlone = false; // a photo file without an index file
};

std::span<const Outline> outlines();
