// Rows that stay numbered 1 to n, whatever came or went: photos of a folder, slots of an album.
#pragma once

class Database;

struct NumberedRows {
    const char* table;
    const char* key;
    const char* place; // the column of the number
    const char* group; // the column that tells which rows are numbered together
};
// Numbers those of one group, in their order; equal ones go by their key.
void NumberRows(const Database& job, const NumberedRows& rows, int group);
