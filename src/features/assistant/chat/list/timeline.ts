import { isMomentDraftWithoutContent } from '../../proposals/momentDraft.ts';
import { isOpenProposal, type ProfileChatToolProposal } from '../records.ts';
import type { ChatMessageView } from '../threads/thread.ts';

/** One row of a thread. */
export type ChatTimelineEntry =
  | { kind: 'message'; message: ChatMessageView; messageIndex: number; at: number; order: number }
  | { kind: 'proposal'; proposal: ProfileChatToolProposal; at: number; order: number };

const afterEverything = Number.MAX_SAFE_INTEGER;

const settledAt = ({ resolved_at, created_at }: ProfileChatToolProposal): number =>
  Date.parse(resolved_at ?? created_at ?? '') || afterEverything;

/** What the service writes into the thread when the user refuses a proposal. The card says it already. */
const refusalEcho = '已拒绝建议的操作';

const isRefusalEcho = ({ role, text }: ChatMessageView): boolean =>
  role === 'user' && text.trim() === refusalEcho;

/** The clock of this device may differ from that of the service: of what was asked here, the question itself knows. */
function isPassedOver(proposal: ProfileChatToolProposal, message: ChatMessageView): boolean {
  const { role, passedOver, at } = message;
  if (role !== 'user' || isRefusalEcho(message)) return false;
  return passedOver?.includes(proposal.proposal_id) ?? Date.parse(proposal.created_at ?? '') < at;
}

/**
 * The messages of a thread and its proposals, in the order of time. One that was undecided when the next question was
 * asked stands right above that question, and the one that the assistant acts on now right above the answer that this
 * brings. Those that wait for the user's word since the last question are not among them.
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
  proposals.forEach((proposal, index) => {
    if (isOpenProposal(proposal) && !isResolving(proposal)) {
      const next = messages.findIndex((message) => isPassedOver(proposal, message));
      if (next >= 0 && !isMomentDraftWithoutContent(proposal))
        rows.push({ kind: 'proposal', proposal, at: rows[next]!.at, order: next - 0.5 });
      return;
    }
    rows.push({
      kind: 'proposal',
      proposal,
      at: isResolving(proposal) && count > 0 ? latest : settledAt(proposal),
      order: isResolving(proposal) ? count - 1.5 : count + index,
    });
  });
  return rows.toSorted((one, other) => one.at - other.at || one.order - other.order);
}

export function withoutRefusalEcho(
  timeline: ChatTimelineEntry[],
  proposals: readonly ProfileChatToolProposal[],
): ChatTimelineEntry[] {
  if (!proposals.some(({ status }) => status === 'discarded')) return timeline;
  return timeline.filter((row) => row.kind === 'proposal' || !isRefusalEcho(row.message));
}

const pause = 300_000;

/** Whether the time stands above a message: it is the first, or the first after a while. */
export function needsTimeSeparator(messages: readonly ChatMessageView[], index: number): boolean {
  const before = messages[index - 1];
  return !before || messages[index]!.at - before.at > pause;
}
