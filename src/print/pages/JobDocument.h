// A document of this library: after the page setup it can read its job and the settings again.
#pragma once

#include "PagedDocument.h"

class JobDocument : public PagedDocument {
public:
    virtual void reload() = 0;
};
