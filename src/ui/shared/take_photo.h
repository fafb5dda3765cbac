#pragma once

#include "util/task.h"

#include <QImage>
#include <optional>

// Opens the camera until a picture is taken; none when the page was left without one. Throws when there is no
// camera to use.
Task<std::optional<QImage>> takePhoto();
