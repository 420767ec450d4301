#include "engine/animation/Animator.h"
