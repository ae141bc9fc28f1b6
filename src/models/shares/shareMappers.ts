/*
 * Converts the replies of the sharing service into plain records for the owner's links and for the
 * page that a visitor sees. The largest mapping, `mapSharedMomentView`, maps the moment first,
 * because its checked id goes into the static and the live transcript. Missing essential parts
 * throw, so callers get a complete record or an error; the executive brief is the exception and
 * becomes null. Enum values without a word get a fallback, and many optional texts that are empty
 * become undefined. The functions keep no state between calls.
 */
import type { MomentSource, MomentType } from '#models/moments/moment.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import { mapSummaryDocument } from '#models/summary/document.ts';
import { type ExecutiveBrief, mapExecutiveBrief } from '#models/summary/executiveBrief.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import type { ExecutiveBriefArtifact } from '#schema/agent/summary/v1/artifact_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentType as MomentTypeEnum } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ShareInviteJobResult } from '#schema/vorlane/sharing/v1/invite_pb.ts';
import type {
  CreateShareResponse,
  ListSharesResponse,
} from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import type { GetShareRecordingResponse } from '#schema/vorlane/sharing/v1/share_recording_pb.ts';
import type {
  GetShareResponse,
  SharedMoment as SharedMomentMessage,
} from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { type CursorPage, toCursorPage } from '#transport/calls/pages.ts';
import {
  invalidReply,
  requirePart,
  timeOnDevice,
  timestampToIso,
  toSafeInteger,
} from '#transport/calls/replyChecks.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';
import {
  mapSharedTranscript,
  projectLiveSnapshot,
  shareContentModeName,
  type ShareContentModeName,
  type SharedLiveView,
} from './shareLiveProjection.ts';

export interface CreatedShare {
  content_mode: ShareContentModeName;
  token: string;
  url: string;
  expires_at?: string;
  include_recording: boolean;
  recording_available: boolean;
  /** Credits the owner of the link when a visitor signs up. */
  referral_source_token?: string;
}

/** A link in the owner's list of earlier links. */
export interface ShareHistoryItem {
  content_mode: ShareContentModeName;
  token: string;
  /**
   * Present in each item, because `mapShareHistory` refuses an item without it.
   */
  created_at: string;
  expires_at?: string;
  revoked_at?: string;
  include_recording: boolean;
  /** Empty until the service has written the invitation. */
  invite_text: string;
}

export type ShareHistoryPage = CursorPage<ShareHistoryItem>;

export interface SharedMoment {
  id: number;
  title: string;
  type: MomentType;
  /**
   * In seconds. Undefined if the service sends zero or less.
   */
  duration_sec?: number;
  summary?: string;
  occurred_at?: string;
  sources: MomentSource[];
}

/** The data that a link shows to a visitor. */
export interface SharedMomentView {
  content_mode: ShareContentModeName;
  /** Set if the link follows a recording, even after the recording has ended. */
  live?: SharedLiveView;
  channel: string;
  moment: SharedMoment;
  summary_document: SummaryDocument | null;
  /**
   * Null if the share has no transcript segments. A live recording has its own transcript in
   * `live`.
   */
  transcript: EditableTranscript | null;
  /**
   * Null if the share has no brief, and also if its brief could not be mapped.
   */
  executive_brief: ExecutiveBrief | null;
  expires_at?: string;
  created_at?: string;
  invite_text?: string;
  recording_available: boolean;
  referral_source_token?: string;
}

export interface ShareInviteText {
  invite_text: string;
  language: string;
}

/** A URL for playing the recording of a shared moment. The URL expires. */
export interface ShareRecordingLink {
  download_url: string;
  expires_at?: string;
  mime_type?: string;
  duration_sec?: number;
}

export function mapCreatedShare(share: CreateShareResponse): CreatedShare {
  // Both values are needed to hand out the link, so a reply that lacks either counts as a failed
  // creation.
  if (!share.token || !share.url) throw invalidReply('share token/url is required');
  return {
    content_mode: shareContentModeName(share.contentMode),
    token: share.token,
    url: share.url,
    expires_at: timestampToIso(share.expiresAt),
    include_recording: share.includeRecording,
    recording_available: share.recordingAvailable,
    referral_source_token: share.referralSourceToken || undefined,
  };
}

export const mapShareHistory = ({ items, page }: ListSharesResponse): ShareHistoryPage =>
  toCursorPage(
    items.map((share) => {
      const created_at = timestampToIso(share.createdAt);
      // One item without a token or creation time fails the whole page. The time is converted
      // first, so that this check also narrows its type to a string.
      if (!share.token || !created_at) throw new Error('Invalid share history response');
      return {
        content_mode: shareContentModeName(share.contentMode),
        token: share.token,
        created_at,
        expires_at: timestampToIso(share.expiresAt),
        revoked_at: timestampToIso(share.revokedAt),
        include_recording: share.includeRecording,
        invite_text: share.inviteText,
      };
    }),
    page,
  );

/**
 * Numbers of zero count as unknown: a duration of 90 stays 90, while 0 becomes undefined, and a
 * source size of 0 is left out too. A moment type without a word is read as "note", and such a
 * source type as "file". The id must be a safe integer, or the whole moment is refused.
 */
const mapMoment = (moment: SharedMomentMessage): SharedMoment => ({
  id: toSafeInteger(moment.id, 'id'),
  title: moment.title,
  type: enumWord(MomentTypeEnum, moment.type) ?? 'note',
  duration_sec: moment.durationSec > 0 ? moment.durationSec : undefined,
  summary: moment.summary || undefined,
  occurred_at: timestampToIso(moment.occurredAt),
  sources: moment.sources.map((source) => ({
    type: enumWord(SourceType, source.type) ?? 'file',
    text: source.text || undefined,
    mime_type: source.mimeType || undefined,
    size_bytes: Number(source.sizeBytes) || undefined,
  })),
});

/** Leaves out a picture that can't be shown, so that visitors can still see the rest. */
function mapBrief(brief: ExecutiveBriefArtifact | undefined): ExecutiveBrief | null {
  // Whatever `mapExecutiveBrief` throws is caught here, so the brief is dropped as a whole and not
  // just its picture. Without this, one bad image address would make the entire share unreadable.
  try {
    return brief ? mapExecutiveBrief(brief) : null;
  } catch {
    return null;
  }
}

/**
 * Apart from the brief, an error in any part rejects the whole view. For example, a line that
 * starts at -1 ms is refused in the static transcript and in the live one.
 */
export function mapSharedMomentView(share: GetShareResponse): SharedMomentView {
  const sharedMoment = mapMoment(requirePart(share.moment, 'share moment'));
  // The title is settled here and not in `mapMoment`, because it also depends on the title of the
  // summary document, which is not part of the moment message. The spread comes first so that the
  // new title replaces the mapped one.
  const moment = {
    ...sharedMoment,
    title: nameOfMoment(sharedMoment.title, share.document?.title),
  };
  // Absent parts differ by field: the document, the transcript and the brief become null, while
  // `live` and the optional texts stay undefined. Code that tests for one of these must not expect
  // the other.
  return {
    content_mode: shareContentModeName(share.contentMode),
    live: share.live && projectLiveSnapshot(share.live, moment.id),
    channel: share.channel || 'link',
    moment,
    summary_document: share.document ? mapSummaryDocument(share.document) : null,
    transcript: mapSharedTranscript(share.transcript, moment.id),
    executive_brief: mapBrief(share.executiveBrief),
    expires_at: timestampToIso(share.expiresAt),
    created_at: timestampToIso(share.createdAt),
    invite_text: share.inviteText || undefined,
    recording_available: share.recordingAvailable,
    referral_source_token: share.referralSourceToken || undefined,
  };
}

export const mapShareInviteText = ({
  inviteText,
  language,
}: ShareInviteJobResult): ShareInviteText => ({
  invite_text: requirePart(inviteText, 'invite_text'),
  language,
});

/**
 * Takes the HTTP response as well as the message, because the expiry time is worked out with the
 * response headers. The other expiry times in these mappings are converted from the message alone.
 */
export const mapShareRecordingLink = (
  link: GetShareRecordingResponse,
  response: Pick<HttpResponse, 'headers'>,
): ShareRecordingLink => ({
  download_url: requirePart(link.downloadUrl, 'download_url'),
  expires_at: timeOnDevice(link.expiresAt, response),
  mime_type: link.mimeType || undefined,
  duration_sec: link.durationSec > 0 ? link.durationSec : undefined,
});
