/*
 * Publishes a fixed list of announcements for the web and iOS. Ids and dates both follow from the
 * position in the list, so its order matters: later items count as newer.
 */
import { create } from '#schema/runtime.ts';
import {
  AnnouncementPlatform,
  AnnouncementPriority,
  AnnouncementSchema,
  AnnouncementStatus,
} from '#schema/vorlane/operations/v1/announcement_pb.ts';
import { inDays } from '../core/days.ts';
import type { State } from '../core/state.ts';
import { announcementsOf } from '../personal/announcements.ts';

/**
 * New items belong at the end. An item put in front would shift the others to different ids, as
 * `news-1` is whichever comes first.
 */
const news = [
  {
    title: 'Share a recording with one link',
    summary: 'Whoever has the link reads the summary, without an account.',
    body: 'Open a recording, choose **Share**, and decide whether others can hear it, too.\n\nYou can take the link back at any time.',
  },
  {
    title: 'This service runs on your own machine',
    summary: 'What you record here stays here.',
    body: 'Everything is kept in one folder on this computer.\n\nThe service recognises no speech: the transcripts of new recordings are **sample sentences**.',
  },
];

export function addSampleNews(state: State) {
  news.forEach((each, index) => {
    const announcementId = `news-${index + 1}`;
    // Gives negative days, so nothing is dated in the future. With two items, the first was
    // published two days ago and the second yesterday.
    const publishedAt = inDays(index - news.length);
    const announcement = create(AnnouncementSchema, {
      ...each,
      announcementId,
      status: AnnouncementStatus.PUBLISHED,
      priority: AnnouncementPriority.NORMAL,
      targetPlatforms: [AnnouncementPlatform.WEB, AnnouncementPlatform.IOS],
      revision: 1n,
      createdAt: publishedAt,
      updatedAt: publishedAt,
      publishedAt,
    });
    // Stored under 0 instead of a user's id, as the announcements are not made for one account.
    announcementsOf(state).put(0, announcementId, announcement);
  });
}
