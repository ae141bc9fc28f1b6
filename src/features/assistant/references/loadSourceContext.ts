import { momentsApi } from '#models/moments/api.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { loadThreadMessages } from '../chat/threads/loadThread.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import {
  chatTurnLines,
  type ContextLine,
  type ContextNames,
  momentContentLines,
  transcriptLines,
} from './sourceContext.ts';

/** What a source says around the place that is cited. */
export interface SourceContext {
  title: string;
  lines: ContextLine[];
}

async function loadTurn(threadId: string, userMessageId: string, names: ContextNames) {
  const { thread, messages } = await loadThreadMessages(threadId);
  const lines = chatTurnLines(messages, userMessageId, names);
  return { title: thread?.title || names.user, lines };
}

async function loadMomentContext(
  { external_id, source_anchor: anchor }: ProfileChatReference,
  names: ContextNames,
) {
  const found = await momentsApi.getMoment(Number(external_id), ['transcript']);
  const title = found.moment.title;
  if (anchor?.kind === 'moment_content')
    return { title, lines: momentContentLines(found.sources, anchor, names) };
  if (anchor?.kind !== 'moment_transcript') return undefined;
  const { editable_transcript: transcript } = await withMomentTranscript(found);
  return { title, lines: transcriptLines(transcript?.segments ?? [], anchor.segment_ids, names) };
}

/** Gives nothing where there is no place to show, and fails where it cannot be loaded. */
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
