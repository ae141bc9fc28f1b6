/*
 * Defines two requests about share links: one creates a link to a moment, the other reports that a
 * link was passed on. Creating translates the short content mode into the schema's enum name and
 * translates the reply back. The token from a created link is what the report expects as
 * `shareToken`, so creation comes first. A report carries a new random idempotency key per call,
 * so calling twice sends two different keys.
 */
import '#base/unbuilt.ts';
import { randomUuid } from '#base/random.ts';
import { RecordExternalShareRequestSchema } from '#schema/vorlane/growth/v1/settlement_pb.ts';
import {
  CreateShareResponseSchema,
  ShareContentMode,
} from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

interface ShareOptions {
  /** Where the link is meant to go. */
  channel?: 'link' | 'poster';
  expires_at?: string;
  /**
   * Counts as false when left out.
   */
  include_recording?: boolean;
  /** A link to a recording that still runs shows what is added to it. */
  content_mode?: 'snapshot' | 'follow_recording';
}

/**
 * Used for both directions, the request and the reply, so the two comparisons can't drift apart.
 */
const followsRecording = 'follow_recording';

export const createShare = (
  momentId: number,
  { channel = 'link', expires_at, include_recording = false, content_mode }: ShareOptions = {},
) =>
  apiCall('POST', '/shares', {
    body: {
      moment_id: String(momentId),
      channel,
      expires_at,
      include_recording,
      content_mode: `SHARE_CONTENT_MODE_${content_mode === followsRecording ? 'FOLLOW_RECORDING' : 'SNAPSHOT'}`,
    },
    reply: CreateShareResponseSchema,
    read(share) {
      // Strings missing from a protobuf reply read as empty, so this check also catches absent
      // fields.
      if (!share.token || !share.url) throw invalidReply('share token/url is required');
      // Any other mode, including an unspecified one, is reported as 'snapshot'.
      const isFollowing = share.contentMode === ShareContentMode.FOLLOW_RECORDING;
      return {
        token: share.token,
        url: share.url,
        content_mode: isFollowing ? followsRecording : 'snapshot',
        expires_at: timestampToIso(share.expiresAt),
        include_recording: share.includeRecording,
        recording_available: share.recordingAvailable,
        referral_source_token: share.referralSourceToken || undefined,
      };
    },
  });

/** Tells the growth programme that somebody took a link out of the application. */
export const recordExternalShare = (
  momentId: number,
  channel: 'link' | 'poster',
  shareToken: string,
) =>
  apiCall('POST', '/growth/external-share', {
    body: messageBody(RecordExternalShareRequestSchema, {
      momentId: BigInt(momentId),
      channel,
      shareToken,
      idempotency: { key: randomUuid() },
    }),
  });
