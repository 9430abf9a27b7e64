/*
 * Makes the badges for unread mail and news known as component classes.
 */
#include "extras/ui/common/UnreadBadges.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<Tzor::Events::NotificationsMailController,
                                      Tzor::Events::NotificationsNewsController>
    unreadBadgeClasses;
