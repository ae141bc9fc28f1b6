import { isMomentDraftWithoutContent } from '../../proposals/momentDraft.ts';
import { isOpenProposal, type ProfileChatToolProposal } from '../records.ts';
import type { ChatMessageView } from '../threads/thread.ts';

/** One row of a thread: a message or a proposal. */
export type ChatTimelineEntry =
  | { kind: 'message'; message: ChatMessageView; messageIndex: number; at: number; order: number }
  | { kind: 'proposal'; proposal: ProfileChatToolProposal; at: number; order: number };

const afterEverything = Number.MAX_SAFE_INTEGER;

const settledAt = ({ resolved_at, created_at }: ProfileChatToolProposal): number =>
  Date.parse(resolved_at ?? created_at ?? '') || afterEverything;

/**
 * The message that the service adds when the user refuses a proposal. It is hidden, because the proposal's card shows
 * the refusal.
 */
const refusalMessage = '已拒绝建议的操作';

const isRefusalMessage = ({ role, text }: ChatMessageView): boolean =>
  role === 'user' && text.trim() === refusalMessage;

/**
 * Whether the user sent this message without deciding on the proposal. Times are compared only if there is no
 * `passedOver` list, because the clocks of the device and the service may differ.
 */
function isPassedOver(proposal: ProfileChatToolProposal, message: ChatMessageView): boolean {
  const { role, passedOver, at } = message;
  if (role !== 'user' || isRefusalMessage(message)) return false;
  return passedOver?.includes(proposal.proposal_id) ?? Date.parse(proposal.created_at ?? '') < at;
}

/**
 * Returns the messages and proposals of a thread in order of time. An undecided proposal comes right above the user's
 * next question. Without such a question, the proposal is left out, because the chat shows it below all messages.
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
    // The clock of this device may be wrong, so a message never gets an earlier time than the message above.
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
      // The answer to the proposal that is being resolved is the last message, so put the proposal right above it.
      order: isResolving(proposal) ? count - 1.5 : count + index,
    });
  });
  return rows.toSorted((one, other) => one.at - other.at || one.order - other.order);
}

export function withoutRefusalMessages(
  timeline: ChatTimelineEntry[],
  proposals: readonly ProfileChatToolProposal[],
): ChatTimelineEntry[] {
  if (!proposals.some(({ status }) => status === 'discarded')) return timeline;
  return timeline.filter((row) => row.kind === 'proposal' || !isRefusalMessage(row.message));
}

const pauseMs = 300_000;

/** Whether the time is shown above a message, because the message is the first one or follows a pause. */
export function needsTimeSeparator(messages: readonly ChatMessageView[], index: number): boolean {
  const before = messages[index - 1];
  return !before || messages[index]!.at - before.at > pauseMs;
}
