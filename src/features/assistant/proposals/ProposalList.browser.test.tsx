/*
 * Renders ProposalList in a real browser, because several tests depend on layout or on which
 * buttons are enabled. Each test builds a proposal from shared defaults, shows it inside a router,
 * and checks the texts, the buttons or the calls that reach the mocked actions.
 */
import { renderElement } from '#base/testing/renderElement.ts';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import '#ui/styles/styles.css';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { ProposalList } from './ProposalList.tsx';

/**
 * The default is a pending update that has content but no due date, so it also produces a row for
 * the cleared date.
 */
const proposal = (changes: Partial<ProfileChatToolProposal>): ProfileChatToolProposal => ({
  proposal_id: 'p',
  server: 'vorlane',
  tool: 'update_user_todo',
  summary: '',
  arguments: { todo_id: '1', content: { title: 'Call Agnes' } },
  destructive: false,
  status: 'pending',
  ...changes,
});
/**
 * All tests share these mocks, so an assertion can also see calls from an earlier test unless they
 * are reset in between.
 */
const actions = { onResolve: vi.fn(), onReprompt: vi.fn(), onDismissFailure: vi.fn() };
const show = (shown: ProfileChatToolProposal, rest: object = {}) =>
  renderElement(
    <MemoryRouter>
      <ProposalList proposals={[shown]} {...actions} {...rest} />
    </MemoryRouter>,
  );
const button = (name: string) => page.getByRole('button', { name, exact: true });

test('shows fields that would be cleared, and approves exactly the arguments that are shown', async () => {
  const shown = proposal({});
  show(shown);
  await expect.element(page.getByText('Due')).toBeVisible();
  await expect.element(page.getByText('Cleared')).toBeVisible();
  await button('Confirm').click();
  expect(actions.onResolve).toHaveBeenLastCalledWith('p', 'approve', shown.arguments);
});

// The text has 99 characters on one line, below the 140 from which describeProposal counts a value
// as long. A scroll height above the client height would mean that part of the text is cut off.
test('shows the whole text of a pending proposal, also on a phone', async () => {
  const text = 'The lathe arrives on Friday and needs two people, '.repeat(2).trim();
  const message = proposal({ tool: 'feishu_send_message', arguments: { text } });
  renderElement(
    <MemoryRouter>
      <div style={{ width: 200 }}>
        <ProposalList proposals={[message]} {...actions} />
      </div>
    </MemoryRouter>,
  );
  const shown = page.getByText(text, { exact: true });
  await expect.element(shown).toBeVisible();
  const { scrollHeight, clientHeight } = shown.element();
  expect(scrollHeight).toBeLessThanOrEqual(clientHeight);
});

// The schema requires a status that the arguments lack. The proposal stays pending, so the same
// gap must block both approving and, after a failure, retrying.
test("doesn't let the user approve or retry a proposal with missing arguments", async () => {
  const incomplete = proposal({ input_schema: { required: ['status'] } });
  show(incomplete);
  await expect.element(button('Confirm')).toBeDisabled();
  show(incomplete, { failure: { proposalId: 'p', message: 'No', diagnostics: '' } });
  await expect.element(button('Retry')).toBeDisabled();
});

// A failed proposal is no longer open, so it needs history to be listed. Its buttons must call
// onReprompt and onDismissFailure instead of onResolve.
test('asks the assistant in a message to repeat a failed action', async () => {
  const failure = { proposalId: 'p', message: 'The calendar is away', diagnostics: 'status: 503' };
  show(proposal({ status: 'failed' }), { history: true, failure });
  await expect.element(page.getByRole('alert')).toHaveTextContent('The calendar is away');
  await button('Retry').click();
  expect(actions.onReprompt).toHaveBeenCalledWith('Update to-do: Call Agnes');
  await button('Discard').click();
  expect(actions.onDismissFailure).toHaveBeenCalled();
});

test('offers no retry if the action was executed or discarded, and only the response was lost', async () => {
  const failure = { proposalId: 'p', message: 'The connection broke', diagnostics: '' };
  for (const status of ['executed', 'discarded'] as const) {
    show(proposal({ status }), { history: true, failure });
    // Waiting for the title first proves that the card is there, so the missing retry button means
    // something.
    await expect.element(button('Update to-do: Call Agnes')).toBeVisible();
    await expect.element(button('Retry')).not.toBeInTheDocument();
  }
});

test('keeps the buttons on a small screen if the file name is long', async () => {
  // This makes a path of 127 characters without a space, which can widen the card if it doesn't
  // wrap.
  const path = `${'notes/'.repeat(20)}plan.md`;
  const shown = proposal({ server: 'device', tool: 'local_write_file', arguments: { path } });
  renderElement(
    <MemoryRouter>
      <div className="grid" style={{ width: 320 }}>
        <ProposalList proposals={[shown]} {...actions} />
      </div>
    </MemoryRouter>,
  );
  await expect
    .poll(() => button('Confirm').element().getBoundingClientRect().right)
    .toBeLessThan(330);
});
