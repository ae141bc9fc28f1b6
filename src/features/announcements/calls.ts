/*
 * Sends the announcement requests: one lists a page, the others mark one or all as read. Each
 * reply carries the unread count, which readUnreadCount adds to the result, so the store can take
 * over the service's number instead of counting itself.
 */
import {
  ANNOUNCEMENT_PLATFORM_PB,
  type AnnouncementPlatformName,
  mapUserAnnouncement,
} from '#schema/readers/announcement.ts';
import {
  ListAnnouncementsRequestSchema,
  ListAnnouncementsResponseSchema,
  MarkAllAnnouncementsReadRequestSchema,
  MarkAllAnnouncementsReadResponseSchema,
  MarkAnnouncementReadRequestSchema,
  MarkAnnouncementReadResponseSchema,
} from '#schema/vorlane/operations/v1/announcement_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { toSafeInteger } from '#transport/calls/replyChecks.ts';

interface AnnouncementFilter {
  platform?: AnnouncementPlatformName;
  unread_only?: boolean;
  page_token?: string;
  limit?: number;
}

/**
 * Shared by all three calls, so the count has the same name and check everywhere.
 */
const readUnreadCount = ({ unreadCount }: { unreadCount: bigint }) => ({
  unread_count: toSafeInteger(unreadCount, 'unread_count'),
});

/**
 * Without arguments, this asks for the first 20 announcements for 'web', read ones included. For a
 * further page, pass the token from the previous result.
 */
export const listAnnouncements = ({
  platform = 'web',
  unread_only = false,
  page_token,
  limit = 20,
}: AnnouncementFilter = {}) =>
  apiCall('GET', '/announcements', {
    query: {
      ...messageBody(ListAnnouncementsRequestSchema, {
        platform: ANNOUNCEMENT_PLATFORM_PB[platform],
        unreadOnly: unread_only,
      }),
      // This request expects `pageToken`, unlike most others, which expect `page_token`.
      'page.pageToken': page_token,
      'page.limit': limit,
    },
    reply: ListAnnouncementsResponseSchema,
    // Combines the page and the count in one object, from which the store takes `items`,
    // `next_page_token` and `unread_count`.
    read: (reply) => ({
      ...toCursorPage(reply.announcements.map(mapUserAnnouncement), reply.page),
      ...readUnreadCount(reply),
    }),
  });

export const markAnnouncementRead = (announcementId: string, platform: AnnouncementPlatformName) =>
  apiCall('POST', path`/announcements/${announcementId}:read`, {
    body: messageBody(MarkAnnouncementReadRequestSchema, {
      platform: ANNOUNCEMENT_PLATFORM_PB[platform],
    }),
    reply: MarkAnnouncementReadResponseSchema,
    // The reply may lack the announcement. The field is then undefined, and the store marks its
    // own copy as read instead.
    read: (reply) => ({
      announcement: reply.announcement && mapUserAnnouncement(reply.announcement),
      ...readUnreadCount(reply),
    }),
  });

export const markAllAnnouncementsRead = (platform: AnnouncementPlatformName) =>
  apiCall('POST', '/announcements:read-all', {
    body: messageBody(MarkAllAnnouncementsReadRequestSchema, {
      platform: ANNOUNCEMENT_PLATFORM_PB[platform],
    }),
    reply: MarkAllAnnouncementsReadResponseSchema,
    read: readUnreadCount,
  });
