/*
 * Joins announcements, which all users share, with a separate table of who has read what. The read
 * state and the unread count are worked out from these two on each request, so no counter has to
 * be kept up to date. Marking only adds to the table of readings and leaves the announcements
 * alone.
 */
import {
  AnnouncementSchema,
  ListAnnouncementsRequestSchema,
  ListAnnouncementsResponseSchema,
  MarkAllAnnouncementsReadRequestSchema,
  MarkAllAnnouncementsReadResponseSchema,
  MarkAnnouncementReadRequestSchema,
  MarkAnnouncementReadResponseSchema,
  type AnnouncementPlatform,
} from '#schema/vorlane/operations/v1/announcement_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { timestampOf } from '../core/days.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

/** News about the service, stored under user id 0. */
export const announcementsOf = (state: State) =>
  new Collection(state, 'announcement', AnnouncementSchema);

/** Handles requests for announcements, and stores which users have read them. */
export const announcements: Controller = ({ state }) => {
  const collection = announcementsOf(state);
  // The key is the user id and the announcement id, separated by a space. `seenBy` and `markRead`
  // must build it the same way, or readings won't be found.
  const readings = state.table<{ uid: number; at: string }>('announcement_reading');

  /** Returns the announcements for a platform, newest first, and whether the user has read them. */
  const seenBy = (uid: number, platform: AnnouncementPlatform) =>
    collection
      .of(0)
      .filter(({ targetPlatforms }) => !platform || targetPlatforms.includes(platform))
      .reverse()
      .map((announcement) => {
        // Having a row is what makes an announcement read; without one, `readAt` stays undefined.
        const reading = readings.get(`${uid} ${announcement.announcementId}`);
        const readAt = reading && timestampOf(reading.at);
        return { announcement, read: reading !== undefined, readAt };
      });

  const unreadCount = (announcements: { read: boolean }[]) =>
    BigInt(announcements.filter((each) => !each.read).length);

  // Reading an announcement again writes under the same key, with a newer time.
  const markRead = (uid: number, id: string) =>
    readings.put(`${uid} ${id}`, { uid, at: new Date().toISOString() });

  function list(call: ApiRequest) {
    const { platform, unreadOnly, page: pageRequest } = read(ListAnnouncementsRequestSchema, call);
    // The unread count comes from this full list, not from the filtered one or the page. With 25
    // unread announcements and 20 on the page, the reply still says 25.
    const all = seenBy(call.uid, platform);
    const chosen = unreadOnly ? all.filter((each) => !each.read) : all;
    const { page, pageInfo } = cursorPage(chosen, pageRequest, 20);
    return reply(ListAnnouncementsResponseSchema, {
      announcements: page,
      page: pageInfo,
      unreadCount: unreadCount(all),
    });
  }

  function readOne(call: ApiRequest) {
    const { platform } = read(MarkAnnouncementReadRequestSchema, call);
    // Announcements are stored under user id 0, so the lookup uses 0, while the reading belongs to
    // the caller.
    collection.get(0, call.params.id!);
    markRead(call.uid, call.params.id!);
    // Must follow `markRead`, so that the reply shows the announcement as read and no longer
    // counts it. The platform filter applies here too: an announcement for other platforms is
    // marked, but is missing from the reply.
    const all = seenBy(call.uid, platform);
    const announcement = all.find((each) => each.announcement.announcementId === call.params.id);
    const counted = { announcement, unreadCount: unreadCount(all) };
    return reply(MarkAnnouncementReadResponseSchema, counted);
  }

  function readAll(call: ApiRequest) {
    const { platform } = read(MarkAllAnnouncementsReadRequestSchema, call);
    // Only unread announcements for this platform are marked, so earlier readings keep their
    // times. The list is built before the loop, so its length is the number newly marked; a
    // repeated request returns 0 if nothing new has appeared.
    const unread = seenBy(call.uid, platform).filter((each) => !each.read);
    for (const { announcement } of unread) markRead(call.uid, announcement.announcementId);
    return reply(MarkAllAnnouncementsReadResponseSchema, { markedCount: BigInt(unread.length) });
  }

  return {
    calls: [
      ['GET', '/announcements', 'user', list],
      ['POST', '/announcements/{id}:read', 'user', readOne],
      ['POST', '/announcements:read-all', 'user', readAll],
    ],
  };
};
