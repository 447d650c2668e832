#pragma once
// The headers that most tests of client/ use, compiled once. A file still includes what it names itself.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/Common.h"
#include "client/meta/testing/MetaTest.h"
#include "client/meta/testing/TestMainScene.h"
