import { appRoutes } from '#routing/paths.ts';
import type { SuggestionSourceAnchor } from './sourceAnchor.ts';

/** The source of a statement or a quote. */
interface Evidence {
  source: string;
  external_id?: string;
  chat_session_id?: string;
  chat_message_id?: string;
  source_anchor?: SuggestionSourceAnchor;
}

/**
 * Returns the path of the page that shows the source: the cited message of a chat, or the cited line of a transcript.
 * Returns undefined if the source has no page.
 */
export function profileReferencePath(evidence: Evidence, quote = ''): string | undefined {
  const { source, external_id = '', source_anchor: anchor } = evidence;
  const turn = anchor?.kind === 'chat_turn' ? anchor : undefined;
  const sessionId = turn?.session_id.trim() || evidence.chat_session_id?.trim();
  const messageId = turn?.user_message_id.trim() || evidence.chat_message_id?.trim();
  if (source === 'chat' && sessionId) return appRoutes.chatThread(sessionId, messageId);

  const id = external_id.trim();
  if (source !== 'vorlane_moment' || !/^\d+$/.test(id)) return undefined;
  const query = new URLSearchParams({ id, tab: 'transcript' });
  const segmentId = anchor?.kind === 'moment_transcript' && anchor.segment_ids[0];
  if (segmentId) query.set('segment_id', segmentId);
  else if (quote.trim()) query.set('quote', quote.trim());
  return `${appRoutes.timeline}?${query}`;
}
