/*
 * Converts a batch of suggested questions from the service's message into the chat's own form. It
 * throws if the batch breaks a rule, and one bad question is enough to reject all of them.
 */
import type { ChatStarterBatch as ChatStarterBatchMessage } from '#schema/vorlane/profile/v1/chat_starter_pb.ts';

/** A question that the chat suggests in a new thread. */
export interface ChatStarterItem {
  id: string;
  question: string;
  kind: string;
  origin: string;
  requires_web: boolean;
}

/** Four suggested questions that are shown together. */
export interface ChatStarterBatch {
  batch_id: string;
  state: 'ready' | 'pending';
  items: ChatStarterItem[];
}

export function mapChatStarterBatch({
  batchId,
  state,
  items,
}: ChatStarterBatchMessage): ChatStarterBatch {
  // A pending batch must hold four questions, too.
  if (!batchId || items.length !== 4 || (state !== 'ready' && state !== 'pending'))
    throw new Error('Invalid chat starter batch');
  const ids = new Set<string>();
  for (const { id, question } of items) {
    // Spreading counts code points, not UTF-16 units, so "😀" counts as 1 instead of 2. Lengths of
    // 8 and 22 are both still accepted.
    const length = [...question].length;
    if (!id || ids.has(id) || length < 8 || length > 22)
      throw new Error('Invalid chat starter question');
    ids.add(id);
  }
  return {
    batch_id: batchId,
    state,
    items: items.map(({ id, question, kind, origin, requiresWeb }) => ({
      id,
      question,
      kind,
      origin,
      requires_web: requiresWeb,
    })),
  };
}
