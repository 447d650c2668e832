#pragma once

namespace zarn::server {

class Content;

/// Fails where entries do not go together, so that players could never win, buy or build something. What
/// each needs by itself is in reading/RequiredFields.cpp.
void CheckTables(const Content& content);
/// The shop does not open where a place of the day has nothing to sell.
void CheckPlacesOfDay(const Content& content);
/// Whoever has news would fail with it: a clan could not be disbanded, nor a tournament's prize be given.
void CheckNews(const Content& content);

}  // namespace zarn::server
