/*
 * Turns an announcement message of the service into a plain record with snake_case keys. The
 * required members are checked first, so a broken response throws instead of giving a half-empty
 * record. After that, empty texts become undefined and timestamps become ISO text.
 */
import { timestampDate, type Timestamp } from '@bufbuild/protobuf/wkt';
import {
  AnnouncementPlatform,
  AnnouncementPriority,
  type UserAnnouncement,
} from '#schema/vorlane/operations/v1/announcement_pb.ts';
import { enumWord } from './enumWords.ts';

export const ANNOUNCEMENT_PLATFORM_PB = {
  web: AnnouncementPlatform.WEB,
  ios: AnnouncementPlatform.IOS,
} as const;

export type AnnouncementPlatformName = keyof typeof ANNOUNCEMENT_PLATFORM_PB;

/** An announcement as one user sees it; times are ISO 8601 in UTC. */
export interface AnnouncementRecord {
  announcement_id: string;
  title: string;
  summary?: string;
  /** Markdown. */
  body: string;
  priority: 'high' | 'normal';
  platforms: AnnouncementPlatformName[];
  action_label?: string;
  action_url?: string;
  published_at: string;
  expires_at?: string;
  read: boolean;
  read_at?: string;
}

/**
 * Undefined for the unspecified value, which is 0, and for a number without a name in the enum.
 */
export const announcementPlatform = (
  platform: AnnouncementPlatform,
): AnnouncementPlatformName | undefined => enumWord(AnnouncementPlatform, platform);

export function mapUserAnnouncement({
  announcement,
  read,
  readAt,
}: UserAnnouncement): AnnouncementRecord {
  // An unset text in a message is empty rather than undefined, so the checks test for falsy
  // values.
  if (
    !announcement?.announcementId ||
    !announcement.title ||
    !announcement.body ||
    !announcement.publishedAt
  ) {
    throw new Error('Invalid API response: announcement fields are required');
  }
  // Platforms without a word are dropped by `?? []` within flatMap: [1, 0, 2] gives ['web',
  // 'ios']. Any priority other than HIGH, even an unspecified one, reads as 'normal'.
  return {
    announcement_id: announcement.announcementId,
    title: announcement.title,
    summary: announcement.summary || undefined,
    body: announcement.body,
    priority: announcement.priority === AnnouncementPriority.HIGH ? 'high' : 'normal',
    platforms: announcement.targetPlatforms.flatMap((each) => announcementPlatform(each) ?? []),
    action_label: announcement.actionLabel || undefined,
    action_url: announcement.actionUrl || undefined,
    published_at: isoText(announcement.publishedAt),
    expires_at: announcement.expireAt && isoText(announcement.expireAt),
    read,
    read_at: readAt && isoText(readAt),
  };
}

/**
 * The text has milliseconds even when they are zero: 08:00:00Z becomes 08:00:00.000Z.
 */
const isoText = (time: Timestamp) => timestampDate(time).toISOString();
