/*
 * Describes how news items map to JSON. Each Fields hands its visitor pairs of a JSON key and a
 * member, so one list holds the whole mapping of a struct. A NewsFeed holds NewsData items, and
 * each of these may hold a NewsDataPayload; the mailbox's GetGiftsResponse uses the same NewsData.
 */
#pragma once
// News items and where their buttons lead.

#include "json/Fields.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct NewsDataPayload
{
    int pinPriority = 0;
    Json::OrderedMap<std::string, std::string> buttons; // each button's label, and the link that it opens
    int64_t timer = 0;
    std::string visualAdLayout;
    std::string productId;
    std::string cellLink;
    int season = 0;

    // The strings are the keys of the JSON, and some differ from the members, such as ad_layout
    // for visualAdLayout. Renaming a member doesn't touch the format; changing a string does.
    template <class F> static void Fields(F& f)
    {
        f("pin_priority", &NewsDataPayload::pinPriority);
        f("buttons", &NewsDataPayload::buttons);
        f("timer", &NewsDataPayload::timer);
        f("ad_layout", &NewsDataPayload::visualAdLayout);
        f("product", &NewsDataPayload::productId);
        f("cell_link", &NewsDataPayload::cellLink);
        f("season", &NewsDataPayload::season);
    }
};

struct NewsData
{
    std::string id;
    std::string name;
    std::string newsType;
    std::string category;
    std::string title;
    std::string description;
    std::string message;
    std::string image;
    std::string icon;
    int64_t timestamp = 0; // UTC seconds
    std::string widgetStyle;
    std::string label;
    bool isPinned = false;
    std::optional<NewsDataPayload> payload;

    template <class F> static void Fields(F& f)
    {
        f("_id", &NewsData::id);
        f("name", &NewsData::name);
        f("type", &NewsData::newsType);
        f("category", &NewsData::category);
        f("title", &NewsData::title);
        f("desc", &NewsData::description);
        f("msg", &NewsData::message);
        f("img", &NewsData::image);
        f("icon", &NewsData::icon);
        f("timestamp", &NewsData::timestamp);
        f("widget_style", &NewsData::widgetStyle);
        f("label", &NewsData::label);
        f("is_pinned", &NewsData::isPinned);
        f("payload", &NewsData::payload);
    }
};

struct NewsFeed
{
    // Without a value, no list came; an empty list means that there is no news.
    std::optional<std::vector<NewsData>> news;

    template <class F> static void Fields(F& f) { f("news", &NewsFeed::news); }
};

} // namespace Tzor::Client::Model
