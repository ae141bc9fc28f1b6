import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { MomentType } from '#models/moments/moment.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import type { HttpAnswer } from '#transport/http/httpRequest.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { readPlainReply } from '#transport/calls/plainReply.ts';
import { readAnswer } from '#transport/calls/replyChecks.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/** What the service answers, as far as it is understood without the messages. Their enums may also be numbers. */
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

/** The first words of a moment, as if there were no others. */
function firstWords(share: ShareReply): SharedMomentView {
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
    /** What the boot page has asked for before anything else had arrived. */
    vorlaneShare?: { token: string; answer: Promise<unknown> };
  }
}

/** Nothing else ends the request of the boot page on a connection that has gone quiet. */
const longestWaitMs = 10_000;

/** The answer that the boot page has waited for, once. */
async function takeBootAnswer(token: string): Promise<HttpAnswer | undefined> {
  const asked = window.vorlaneShare;
  delete window.vorlaneShare;
  if (asked?.token !== token) return undefined;
  const answer = asked.answer.then(
    (data) => ({ status: 200, headers: {}, data }),
    () => undefined,
  );
  return withSoftTimeout(answer, longestWaitMs);
}

const nextFrame = () => new Promise(requestAnimationFrame);

/**
 * Asks what a link shows. Whoever follows it for the first time reads the first words while the code that understands
 * the rest is still on its way.
 */
export async function openShare(
  token: string,
  showFirstWords: (share: SharedMomentView) => void,
): Promise<SharedMomentView> {
  const isSameSession = sessionGuard();
  try {
    const answer =
      (await takeBootAnswer(token)) ??
      (await apiClient.get(`/shares/${encodeURIComponent(token)}`));
    showFirstWords(readAnswer(answer, (json) => firstWords(readPlainReply<ShareReply>(json))));
    await nextFrame();
    // What shows it arrives along with it. A failure is told where it is shown.
    import('./viewer/SharedContent.tsx').catch(() => {});
    const { readShare } = await import('./readShare.ts');
    return readAnswer(answer, readShare);
  } catch (failure) {
    // A session that ends takes its requests with it. A link needs none.
    if (isSameSession()) throw failure;
    return openShare(token, showFirstWords);
  }
}
