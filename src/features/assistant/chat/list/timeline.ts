import { isOpenProposal, type ProfileChatToolProposal } from '../records.ts';
import type { ChatMessageView } from '../threads/thread.ts';

/** One row of a thread. */
export type ChatTimelineEntry =
  | { kind: 'message'; message: ChatMessageView; messageIndex: number; at: number; order: number }
  | { kind: 'proposal'; proposal: ProfileChatToolProposal; at: number; order: number };

const afterEverything = Number.MAX_SAFE_INTEGER;

const settledAt = ({ resolved_at, created_at }: ProfileChatToolProposal): number =>
  Date.parse(resolved_at ?? created_at ?? '') || afterEverything;

/**
 * The messages of a thread and the proposals that have been settled, in the order of time. The proposal that the
 * assistant acts on now stands right above the answer that this brings.
 */
export function profileChatTimeline(
  messages: readonly ChatMessageView[],
  proposals: readonly ProfileChatToolProposal[],
  resolvingId?: string,
): ChatTimelineEntry[] {
  const count = messages.length;
  const isResolving = ({ proposal_id }: ProfileChatToolProposal) => proposal_id === resolvingId;
  let latest = 0;
  const rows: ChatTimelineEntry[] = messages.map((message, messageIndex) => {
    // A question has the time of this device until the service has answered, and that clock may be wrong.
    latest = Math.max(latest, message.at);
    return { kind: 'message', message, messageIndex, at: latest, order: messageIndex };
  });
  const settled = proposals.filter(
    (proposal) => isResolving(proposal) || !isOpenProposal(proposal),
  );
  settled.forEach((proposal, index) => {
    rows.push({
      kind: 'proposal',
      proposal,
      at: isResolving(proposal) && count > 0 ? latest : settledAt(proposal),
      order: isResolving(proposal) ? count - 1.5 : count + index,
    });
  });
  return rows.toSorted((one, other) => one.at - other.at || one.order - other.order);
}

/** What the service writes into the thread when the user refuses a proposal. The card says it already. */
const refusalEcho = '已拒绝建议的操作';

export function withoutRefusalEcho(
  timeline: ChatTimelineEntry[],
  proposals: readonly ProfileChatToolProposal[],
): ChatTimelineEntry[] {
  if (!proposals.some(({ status }) => status === 'discarded')) return timeline;
  return timeline.filter(
    (row) =>
      row.kind === 'proposal' ||
      row.message.role !== 'user' ||
      row.message.text.trim() !== refusalEcho,
  );
}

const pause = 300_000;

/** Whether the time stands above a message: it is the first, or the first after a while. */
export function needsTimeSeparator(messages: readonly ChatMessageView[], index: number): boolean {
  const before = messages[index - 1];
  return !before || messages[index]!.at - before.at > pause;
}
