/*
 * Creates, reads, changes and revokes links to moments, and handles what belongs to sharing them:
 * invitations, mini program codes, recordings and reports of external shares. Most functions are a
 * single call whose reply is mapped to the client's form. Writing an invitation takes longer: a
 * job is started, polled until it has a result, and cancelled if the caller aborts. Once a link
 * exists, its token identifies it in the other calls.
 */
import { randomUuid } from '#base/random.ts';
import { mapGrowthSettlement } from '#models/growth/settlement.ts';
import {
  RecordExternalShareRequestSchema,
  RecordExternalShareResponseSchema,
} from '#schema/vorlane/growth/v1/settlement_pb.ts';
import {
  type ShareInviteJob,
  ShareInviteJobSchema,
  StartShareInviteJobRequestSchema,
  StartShareInviteJobResponseSchema,
} from '#schema/vorlane/sharing/v1/invite_pb.ts';
import { GetShareMiniProgramCodeResponseSchema } from '#schema/vorlane/sharing/v1/mini_program_code_pb.ts';
import {
  CreateShareResponseSchema,
  ListSharesResponseSchema,
  UpdateShareResponseSchema,
} from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import { GetShareRecordingResponseSchema } from '#schema/vorlane/sharing/v1/share_recording_pb.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { mapShareMiniProgramCode } from './miniProgramCode.ts';
import type { ShareContentModeName } from './shareLiveProjection.ts';
import {
  mapCreatedShare,
  mapSharedMomentView,
  mapShareHistory,
  mapShareInviteText,
  mapShareRecordingLink,
  type ShareInviteText,
} from './shareMappers.ts';

/**
 * All members are optional. `createShare` fills in a default for each one except the expiry.
 */
interface ShareOptions {
  /** Whether the user shares the link itself, or a poster with the link. */
  channel?: 'link' | 'poster';
  expires_at?: string;
  include_recording?: boolean;
  content_mode?: ShareContentModeName;
}

/**
 * Without options, this creates a link to a snapshot, without the recording. The body is written
 * directly in the service's JSON form, so the names and values must match it exactly: the mode
 * "snapshot" becomes "SHARE_CONTENT_MODE_SNAPSHOT", and the moment's id is sent as a string.
 */
export const createShare = (
  momentId: number,
  {
    channel = 'link',
    expires_at,
    include_recording = false,
    content_mode = 'snapshot',
  }: ShareOptions = {},
) =>
  apiCall('POST', '/shares', {
    body: {
      moment_id: String(momentId),
      channel,
      expires_at,
      include_recording,
      content_mode: `SHARE_CONTENT_MODE_${content_mode.toUpperCase()}`,
    },
    reply: CreateShareResponseSchema,
    read: mapCreatedShare,
  });

export const getShare = (token: string) =>
  apiCall('GET', path`/shares/${token}`, {
    reply: GetShareResponseSchema,
    read: mapSharedMomentView,
  });

/**
 * Whether the recording is included is the only property of a link that can be changed here.
 */
export const updateShare = (token: string, { include_recording }: { include_recording: boolean }) =>
  apiCall('PATCH', path`/shares/${token}`, {
    body: { include_recording },
    reply: UpdateShareResponseSchema,
    // The service reports the setting and the availability of the recording separately, so neither
    // should be inferred from the other.
    read: ({ includeRecording, recordingAvailable }) => ({
      include_recording: includeRecording,
      recording_available: recordingAvailable,
    }),
  });

/** Lists all links to a moment, including links that have expired or were revoked. */
export const listShares = (momentId: number, pageToken = '') =>
  apiCall('GET', path`/moments/${momentId}/shares`, {
    query: { 'page.limit': 20, 'page.page_token': pageToken || undefined },
    reply: ListSharesResponseSchema,
    read: mapShareHistory,
  });

/**
 * Needs the token of the link itself. The moment's id, which `listShares` takes, isn't enough,
 * since a moment can have several links.
 */
export const revokeShare = (token: string) => apiCall('DELETE', path`/shares/${token}`);

/**
 * Used for both polling and cancelling, so that the two address the same job.
 */
const inviteJobPath = (jobId: string): string => path`/share-invite-jobs/${jobId}`;

/**
 * Draws a new key on each call, so asking again for an invitation is a new request and not a
 * repetition of the previous one.
 */
const startInviteJob = (token: string, signal?: AbortSignal): Promise<ShareInviteJob> =>
  apiCall('POST', path`/shares/${token}/invite-jobs`, {
    body: messageBody(StartShareInviteJobRequestSchema, {
      token,
      idempotency: { key: randomUuid() },
    }),
    signal,
    reply: StartShareInviteJobResponseSchema,
    // Without a job there would be nothing to poll, so a reply that lacks it fails here.
    read: ({ job }) => requirePart(job, 'share invite job'),
  });

/** Lets the service write an invitation to the shared moment. Aborting also cancels the job of the service. */
export async function generateShareInvite(
  token: string,
  { signal }: { signal?: AbortSignal } = {},
): Promise<ShareInviteText> {
  // Stands outside the `try` block, because there is no job id to cancel as long as the start
  // hasn't succeeded.
  const begun = await startInviteJob(token, signal);
  try {
    // Polling gets the same signal as the start, so one abort ends whichever of the two is
    // running. The path is passed as a function of the job's id.
    const job = { type: ShareInviteJobSchema, path: inviteJobPath, signal };
    const { result } = await pollDurableJob(begun, job);
    return mapShareInviteText(requirePart(result, 'share invite result'));
  } catch (failure) {
    // Only an abort by the caller cancels the job; after other failures it is left alone. The
    // cancel request doesn't get the signal, which is already aborted and would stop it too. It
    // isn't awaited and its own failure is ignored, so that the caller promptly gets the original
    // error. For a job "j1", the path ends in "/j1:cancel".
    if (signal?.aborted && begun.jobId)
      apiClient.post(`${inviteJobPath(begun.jobId)}:cancel`, {}).catch(() => {});
    // The caller gets the error in either case, and can tell an abort from a failure by its own
    // signal.
    throw failure;
  }
}

export const getShareMiniProgramCode = async (token: string) =>
  // Convert the response outside of `apiCall`, so that the user sees the message of a conversion error.
  mapShareMiniProgramCode(
    await apiCall('GET', path`/shares/${token}/miniprogram-code`, {
      reply: GetShareMiniProgramCodeResponseSchema,
    }),
  );

/**
 * The recording has its own call, separate from `getShare`, and is addressed by the same token. In
 * contrast to the mini program code, the reply is mapped within `apiCall`.
 */
export const getShareRecording = (token: string) =>
  apiCall('GET', path`/shares/${token}/recording`, {
    reply: GetShareRecordingResponseSchema,
    read: mapShareRecordingLink,
  });

/** Reports that the user has shared a link outside of the application, and returns the points and rewards for this. */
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
    reply: RecordExternalShareResponseSchema,
    read: mapGrowthSettlement,
  });
