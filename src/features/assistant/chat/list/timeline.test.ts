/*
 * Checks how messages and proposals are merged into one timeline, when a refusal message is hidden
 * and where a time is shown. The helpers place everything by minutes after one fixed start. A
 * message's id doubles as its default text, so the expected orders read as lists of ids.
 */
import { expect, test } from 'vitest';
import type { ProfileChatToolProposal } from '../records.ts';
import type { ChatMessageView } from '../threads/thread.ts';
import { needsTimeSeparator, profileChatTimeline, withoutRefusalMessages } from './timeline.ts';

const start = Date.parse('2026-03-01T10:00:00Z');
const at = (minute: number) => start + minute * 60_000;

const message = (id: string, minute: number, more: Partial<ChatMessageView> = {}) =>
  ({ id, role: 'assistant', text: id, at: at(minute), ...more }) as ChatMessageView;

const proposal = (
  proposal_id: string,
  status: ProfileChatToolProposal['status'],
  minute?: number,
) =>
  ({
    proposal_id,
    tool: 'update_user_todo',
    status,
    resolved_at: minute === undefined ? undefined : new Date(at(minute)).toISOString(),
  }) as ProfileChatToolProposal;

const messages = [message('one', 0), message('two', 4), message('three', 10)];

// Each case holds a title, the proposals, the id of the proposal being resolved and the expected
// ids. In the first case, the proposal ties with `two` at minute 4 and comes second, because its
// order is 3 (the message count) against 1.
test.each([
  [
    'resolved proposals at the time of their resolution',
    [proposal('a', 'executed', 4)],
    undefined,
    'one two a three',
  ],
  [
    'no undecided proposals after the last question',
    [proposal('a', 'pending', 1), proposal('b', 'executing', 1)],
    undefined,
    'one two three',
  ],
  [
    'the proposal that is being resolved above its answer',
    [proposal('a', 'pending')],
    'a',
    'one two a three',
  ],
  [
    'a proposal without a time at the end',
    [proposal('a', 'failed'), proposal('b', 'executed', 5)],
    undefined,
    'one two b three a',
  ],
])('shows %s', (_, proposals, resolvingId, expected) => {
  const rows = profileChatTimeline(messages, proposals, resolvingId);
  const names = rows.map((row) =>
    row.kind === 'message' ? row.message.id : row.proposal.proposal_id,
  );
  expect(names.join(' ')).toBe(expected);
});

test('shows an undecided proposal right above the next question', () => {
  const question = (id: string, minute: number, more: Partial<ChatMessageView> = {}) =>
    message(id, minute, { role: 'user', ...more });
  // `proposal` sets no creation time, which the timeline compares with a question's time if the
  // question has no `passedOver` list.
  const open = (id: string, minute: number) => ({
    ...proposal(id, 'pending'),
    created_at: new Date(at(minute)).toISOString(),
  });
  // `old` skips the refusal message `echo` and lands above `second`. `third` has a list, so
  // `later` is placed by it, and `new` is left out although minute 6 is before 60.
  const rows = profileChatTimeline(
    [
      question('first', 0),
      message('answer', 2),
      question('echo', 3, { text: '已拒绝建议的操作' }),
      question('second', 4),
      // The clock of this device is ahead of the service's clock.
      question('third', 60, { passedOver: ['old', 'later'] }),
    ],
    [open('old', 1), open('later', 5), open('new', 6)],
  );
  expect(
    rows.map((row) => (row.kind === 'message' ? row.message.id : row.proposal.proposal_id)),
  ).toEqual(['first', 'answer', 'echo', 'old', 'second', 'later', 'third']);
});

test('keeps the order of the messages if the clock of a device is behind', () => {
  const rows = profileChatTimeline(
    [...messages, message('late', 2)],
    [proposal('a', 'pending')],
    'a',
  );
  // `late` is raised from minute 2 to 10 and so stays last. The proposal gets order 4 - 1.5 = 2.5,
  // right above it.
  expect(rows.map(({ order }) => order)).toEqual([0, 1, 2, 2.5, 3]);
});

test('hides the message that the service adds for a refusal if a refused proposal is shown', () => {
  const echo = message('echo', 1, { role: 'user', text: ' 已拒绝建议的操作 ' });
  const rows = profileChatTimeline([echo], []);
  expect(withoutRefusalMessages(rows, [])).toHaveLength(1);
  expect(withoutRefusalMessages(rows, [proposal('a', 'discarded')])).toHaveLength(0);
});

test('shows the time above the first message and after a pause', () => {
  // The gaps are 4 and 6 minutes, and only one above 300,000 ms counts as a pause.
  expect(messages.map((_, index) => needsTimeSeparator(messages, index))).toEqual([
    true,
    false,
    true,
  ]);
});
