#include "models/job_photo.h"

#include "models/fields.h"

template <class V> void JobPhoto::fields(V& v) {
    v("file", file);
    v("caption", caption);
    v("goodBoard", goodBoard, writtenWhenSet);
    v("at", at);
}
QUELMO_FIELDS(JobPhoto)
