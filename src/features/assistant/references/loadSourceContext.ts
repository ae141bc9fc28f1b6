import { colleagueAccess, useProjectSearch } from '#features/moments/colleagueMoments.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import { sourceTextMarkdown } from '#models/transcripts/sourceText.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import { loadThreadMessages } from '../chat/threads/loadThread.ts';
import {
  chatTurnLines,
  type ContextLine,
  type ContextNames,
  momentContentLines,
  transcriptLines,
} from './sourceContext.ts';

/** The lines around the cited part of a source. */
export interface SourceContext {
  title: string;
  lines: ContextLine[];
}

async function loadTurn(threadId: string, userMessageId: string, names: ContextNames) {
  const { thread, messages } = await loadThreadMessages(threadId);
  const lines = chatTurnLines(messages, userMessageId, names);
  return { title: thread?.title || names.user, lines };
}

/** Whether the moment belongs to the user, not to a colleague. This decides who the speaker "self" is. */
async function isOwnMoment(momentId: number): Promise<boolean> {
  if (useMomentStore.getState().moments.some(({ id }) => id === momentId)) return true;
  if (!colleagueAccess(momentId)) await useProjectSearch.getState().findColleagueMoments();
  return !colleagueAccess(momentId);
}

/**
 * Returns the sources of a moment. If its text was corrected, the first cited text is replaced by the corrected text of
 * the whole moment, and the others are left out.
 */
function withLatestText(detail: MomentDetail, citedIds: readonly number[]): MomentSource[] {
  const { moment, sources } = detail;
  if (!moment.transcript_user_edited || !isTextSourcedDetail(detail)) return sources;
  const [first, ...others] = sources.filter(
    ({ type, source_id }) => type === 'text' && citedIds.includes(source_id ?? 0),
  );
  return sources
    .filter((source) => !others.includes(source))
    .map((source) => (source === first ? { ...source, text: sourceTextMarkdown(detail) } : source));
}

async function loadMomentContext(
  { external_id, source_anchor: anchor }: ProfileChatReference,
  names: ContextNames,
) {
  const momentId = Number(external_id);
  const found = await withMomentTranscript(await momentsApi.getMoment(momentId, ['transcript']));
  const title = found.moment.title;
  const isOwn = await isOwnMoment(momentId);
  if (anchor?.kind === 'moment_content') {
    const sources = withLatestText(found, anchor.source_ids);
    return { title, lines: momentContentLines(sources, anchor, names, isOwn) };
  }
  if (anchor?.kind !== 'moment_transcript') return undefined;
  const segments = found.editable_transcript?.segments ?? [];
  return { title, lines: transcriptLines(segments, anchor.segment_ids, names, isOwn) };
}

/**
 * Loads the lines around the cited part of a source. Returns undefined if there are none to show, and throws if loading
 * fails.
 */
export async function loadSourceContext(
  reference: ProfileChatReference,
  names: ContextNames,
): Promise<SourceContext | undefined> {
  const { source, source_anchor: anchor, external_id } = reference;
  const isMoment = source === 'vorlane_moment' && /^\d+$/.test(external_id);
  const context =
    anchor?.kind === 'chat_turn'
      ? await loadTurn(anchor.session_id, anchor.user_message_id, names)
      : isMoment && anchor
        ? await loadMomentContext(reference, names)
        : undefined;
  return context?.lines.length ? context : undefined;
}
