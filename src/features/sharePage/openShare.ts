import { nextFrame } from '#base/nextFrame.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { MomentType } from '#models/moments/moment.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { readPlainReply } from '#transport/calls/plainReply.ts';
import { readResponse } from '#transport/calls/replyChecks.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { readShare } from './readShare.ts';

/** The fields of the JSON response that the preview shows. */
interface ShareReply {
  contentMode?: string;
  expiresAt?: string;
  recordingAvailable?: boolean;
  referralSourceToken?: string;
  moment?: { title?: string; type?: string | number; summary?: string; occurredAt?: string };
  live?: { state?: string };
}

const typeIn = (name?: string | number): MomentType =>
  (/^MOMENT_TYPE_(\w+)$/.exec(String(name))?.[1] ?? 'note').toLowerCase() as MomentType;

/** Returns a share that has only title, summary and dates. */
function previewOf(share: ShareReply): SharedMomentView {
  const { contentMode, moment = {}, live } = share;
  const { title = '', type, summary, occurredAt } = moment;
  const state = live?.state === 'SHARED_RECORDING_STATE_COMPLETED' ? 'completed' : 'waiting';
  return {
    content_mode:
      contentMode === 'SHARE_CONTENT_MODE_FOLLOW_RECORDING' ? 'follow_recording' : 'snapshot',
    live: live && { state, markdown: '', transcript: null },
    channel: 'link',
    moment: {
      id: 0,
      title,
      type: typeIn(type),
      summary,
      occurred_at: occurredAt,
      sources: [],
    },
    summary_document: null,
    transcript: null,
    executive_brief: null,
    expires_at: share.expiresAt,
    recording_available: share.recordingAvailable ?? false,
    referral_source_token: share.referralSourceToken,
  };
}

declare global {
  interface Window {
    /** Set when the script in `index.html` has requested the share, before any module was loaded. */
    vorlaneShare?: { token: string; answer: Promise<unknown> };
  }
}

/** The request in `index.html` has no timeout of its own, and a stalled connection would block the page. */
const longestWaitMs = 10_000;

/**
 * Returns the response that `index.html` has requested, or undefined if there is none for this link. It can be taken
 * only once, so a retry sends a new request.
 */
async function takeEarlyResponse(token: string): Promise<HttpResponse | undefined> {
  const request = window.vorlaneShare;
  delete window.vorlaneShare;
  if (request?.token !== token) return undefined;
  const response = request.answer.then(
    (data) => ({ status: 200, headers: {}, data }),
    () => undefined,
  );
  return withSoftTimeout(response, longestWaitMs);
}

/** Loads the content of a link. Shows title and summary first, because reading the rest takes a while. */
export async function openShare(
  token: string,
  showPreview: (share: SharedMomentView) => void,
): Promise<SharedMomentView> {
  const isSameSession = sessionGuard();
  try {
    const response =
      (await takeEarlyResponse(token)) ??
      (await apiClient.get(`/shares/${encodeURIComponent(token)}`));
    showPreview(readResponse(response, (json) => previewOf(readPlainReply<ShareReply>(json))));
    await nextFrame();
    return readResponse(response, readShare);
  } catch (failure) {
    // The end of a session aborts its requests. A link works without a session, so load it again.
    if (isSameSession()) throw failure;
    return openShare(token, showPreview);
  }
}
