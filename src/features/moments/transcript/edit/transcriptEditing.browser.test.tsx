/*
 * Draws the moment page in a real browser and checks what editing a transcript shows and what the
 * service then stores. The tests sign in once, look up moments by title, and play the other person
 * or device by calling the API directly beside the open page. They steer the service by scripting
 * failures, holding answers and releasing them, which fixes the order of events that would
 * otherwise depend on timing. Stored texts carry over from test to test, so a test reads or sets
 * the text it starts from before it edits.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { scrollParentOf } from '#ui/list/scrollParentOf.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { momentsApi } from '#models/moments/api.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import MomentPage from '../../detail/MomentPage.tsx';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { useMomentStore } from '../../momentStore.ts';
import { TranscriptBatchEditor } from './TranscriptBatchEditor.tsx';
import { rowsOf } from './draftRows.ts';
import { createLinesSaver } from './transcriptSaver.ts';

/**
 * The lines of the first moment open in separate editors, while the text of the second is edited
 * as one document.
 */
const [talk, note] = ['Evening class: how tides work', 'Ideas for the spring newsletter'];
let ids: Map<string, number>;

beforeAll(async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  ids = new Map(moments.map(({ id, title }) => [title, id]));
});
// A reset drops scripted answers, and tests that count requests rely on an empty list at their
// start. It doesn't undo stored texts: one test resets halfway and still expects the words that
// were saved before.
beforeEach(() => service.reset());

/**
 * The fixed height gives the page a bounded area, so that a long transcript scrolls inside it. A
 * test may call this again to see the page drawn afresh from stored data.
 */
function open(title: string): void {
  const id = ids.get(title)!;
  const element = <MomentPage momentId={id} variant="page" />;
  const initialEntries = [`/moments/${id}?tab=transcript`];
  renderElement(
    <ToastProvider>
      <div style={{ display: 'flex', height: 800 }}>
        <RouterProvider router={createMemoryRouter([{ path: '*', element }], { initialEntries })} />
      </div>
    </ToastProvider>,
  );
}

const stored = async (title: string) =>
  (await transcriptsApi.getMomentTranscript(ids.get(title)!))!;
const texts = async (title: string) => (await stored(title)).segments.map(({ text }) => text);
/**
 * A request whose answer is dropped is listed as well, so a test can wait here for a save that the
 * page itself never hears about.
 */
const saves = async () =>
  (await service.requests()).filter(({ call }) => /^PATCH .*transcript$/.test(call));
/**
 * The name differs between a note and a line, hence the two alternatives. While two lines are open
 * this matches both, and the tests must pick one with `nth` or `first`.
 */
const field = page.getByRole('textbox', { name: /^Edit (text|transcript)$/ });
/**
 * Without `exact`, this would also match longer messages such as "Transcript saved".
 */
const saved = page.getByText('Saved', { exact: true });
/** A line of the transcript that can be edited. */
const line = (hasText: string) =>
  page.getByRole('group', { name: 'Edit transcript' }).filter({ hasText });

/**
 * Clicks a text and types in its editor. Autosave may run between two lines of a test, so type everything that belongs
 * together in one call.
 */
async function write(words: string, typed?: string): Promise<void> {
  // The click sets the caret somewhere inside the text. Tests that append words therefore select
  // everything and press the right arrow first, because the End key reaches only the end of the
  // visual line.
  await page.getByText(words).click();
  await expect.element(field).toHaveFocus();
  if (typed) await userEvent.keyboard(typed);
}

test('clicking another text saves the first one, and closing an unchanged text sends no request', async () => {
  const [first, second] = await texts(talk);
  open(talk);
  await write(first!, '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} One');
  await write(second!, '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Two{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  // No polling is needed: an editor with changed text closes after its save, so once no field is
  // left both lines are stored.
  expect((await texts(talk)).slice(0, 2)).toEqual([`${first} One`, `${second} Two`]);
  // Both tabs show the hint, even after the page is opened again.
  const hint = page.getByRole('tabpanel').getByText('The text was corrected after the summary');
  await expect.element(hint).toBeVisible();
  open(talk);
  await page.getByRole('tab', { name: 'Summary' }).click();
  await expect.element(hint).toBeVisible();
  await page.getByRole('tab', { name: 'Transcript' }).click();

  // The edits above have already sent requests, so the test compares with their number instead of
  // zero.
  const before = await saves();
  await write(`${first} One`, '{Escape}');
  // Closing gives the focus back to the line, so that the keyboard user doesn't lose the place.
  await expect.element(line(`${first} One`)).toHaveFocus();
  expect(await saves()).toHaveLength(before.length);
});

test('a corrected text appears in the introduction of the summary, and its sources no longer quote the old one', async () => {
  const sources = [{ type: 'text' as const, text: 'The rent is 900.' }];
  const { id } = await momentsApi.createMoment({ title: 'Rent', sources });
  // Wait for the summary. Otherwise, the service might make it from the edited text.
  await useMomentStore.getState().processMoment(id);
  // `open`, `stored` and `texts` find a moment by its title in this map, so a new moment must be
  // added before they are used.
  ids.set('Rent', id);
  open('Rent');
  await page.getByRole('group', { name: 'Edit text' }).click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}The rent is 800.{Escape}');
  await page.getByRole('tab', { name: 'Summary' }).click();
  const summary = page.getByRole('tabpanel', { name: 'Summary' });
  await expect.element(summary.getByText('The rent is 800.')).toBeVisible();
  await summary.getByRole('button', { name: 'Sources: 1' }).click();
  const evidence = summary.getByRole('region', { name: 'Sources: 1' });
  // The source now shows a general label in place of a quotation, because the quoted words are no
  // longer in the transcript.
  await expect.element(evidence.getByText('Part of the conversation')).toBeVisible();
});

test('a lost response to a save causes no conflict, and text typed afterwards is saved, too', async () => {
  const first = (await texts(talk))[0]!;
  open(talk);
  // The service stores the text, but the page gets no answer. The page still knows the old
  // revision, so its next save looks as if somebody else had written in between.
  await service.script('PATCH /moments/*/transcript', { drop: 'answer' });
  await write(first, '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Lost');
  // Wait until the first request has been sent. Otherwise both pieces of text might go out
  // together, and the next save would have no lost answer to cope with.
  await expect.poll(saves).not.toHaveLength(0);
  await userEvent.keyboard(' and found{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await texts(talk))[0]).toBe(`${first} Lost and found`);
});

test('two people can edit different lines of a transcript at the same time', async () => {
  const { segments, revision } = await stored(talk);
  open(talk);
  // The editor is opened before the other person saves, so it starts from the older revision. Only
  // the caret moves, so there is nothing to save yet.
  await write(segments[0]!.text, '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight}');
  const edit = { kind: 'upsert' as const, segment_id: segments[1]!.segment_id, text: 'Theirs' };
  await transcriptsApi.updateMomentTranscript(ids.get(talk)!, [edit], revision);
  // This edit touches segment 0, whose text is the same in the old and the new version. By the
  // rule in `hasNoConflict` both changes can stand, although the revision has moved on.
  await userEvent.keyboard(' Mine{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await texts(talk)).slice(0, 2)).toEqual([`${segments[0]!.text} Mine`, 'Theirs']);
});

test("if the newest version of a transcript can't be loaded, the text is saved on the next attempt", async () => {
  const { segments, revision } = await stored(talk);
  open(talk);
  await write(segments[0]!.text, '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight}');
  const edit = {
    kind: 'upsert' as const,
    segment_id: segments[1]!.segment_id,
    text: 'Words of somebody else',
  };
  await transcriptsApi.updateMomentTranscript(ids.get(talk)!, [edit], revision);
  // On a slow machine, autosave runs between two keys, so more than one request must fail.
  await service.script('GET /moments/*/transcript', { status: 404 }, 99);
  await userEvent.keyboard(' Here{Escape}');
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect.element(retry).toBeVisible();
  // The reset ends the failures but keeps the other person's words, which the last check needs.
  await service.reset();
  // Retry finishes the editing as Escape does, so the editor closes after the save without another
  // key.
  await retry.click();
  await expect.element(field).not.toBeInTheDocument();
  expect((await texts(talk)).slice(0, 2)).toEqual([
    `${segments[0]!.text} Here`,
    'Words of somebody else',
  ]);
});

test('while one line is being saved, the next can be written, and a line that fails keeps its words', async () => {
  const [first, second] = await texts(talk);
  open(talk);
  // The scripts apply in order: the first save is held and then fails, and the next 20 fail at
  // once. The hold keeps the first line in the middle of its save while the second one is opened.
  await service.script('PATCH /moments/*/transcript', { status: 500, held: true });
  await service.script('PATCH /moments/*/transcript', { status: 500 }, 20);
  await write(first!, '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} One');
  // `write` can't be used here, because it expects a single field and the first editor is still
  // open.
  await page.getByText(second!).click();
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Two');
  await expect.element(field.nth(1)).toHaveValue(`${second} Two`);
  await service.release();
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  // The failure of the first line must not pull the focus away from the line in which the user is
  // typing.
  await expect.element(field.nth(1)).toHaveFocus();
  await expect.element(field.first()).toHaveValue(`${first} One`);

  // When the network is back, both lines are saved, but only the line that the user has left closes.
  await service.reset();
  window.dispatchEvent(new Event('online'));
  // The first line closes because the user has left it. The second is saved as well but stays
  // open, and the words typed next must land at its end.
  await expect.poll(() => field.elements().length).toBe(1);
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard(' too{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await texts(talk)).slice(0, 2)).toEqual([`${first} One`, `${second} Two too`]);
});

test('a line stays open if the user returns to it while it is being saved', async () => {
  const [first, second] = await texts(talk);
  open(talk);
  await service.hold('PATCH /moments/*/transcript');
  await write(first!, '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Here');
  await page.getByText(second!).click();
  // Clicking the second line began to finish the first one. Coming back must cancel the closing
  // but not the save that is already under way.
  await field.first().click();
  await service.release();
  // The second line was left without a change, so it closes and the first field is the one that
  // remains.
  await expect.poll(() => field.elements().length).toBe(1);
  await expect.poll(async () => (await texts(talk))[0]).toBe(`${first} Here`);
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} again{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await texts(talk))[0]).toBe(`${first} Here again`);
});

test("doesn't overwrite a line that another person has changed, and doesn't save an empty line", async () => {
  const { segments, revision } = await stored(talk);
  open(talk);
  await write(segments[0]!.text);
  // A space counts as empty, because the check trims the text. Escape then shows the message and
  // leaves the editor open.
  await field.fill(' ');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('The text can’t be empty')).toBeVisible();
  const edit = {
    kind: 'upsert' as const,
    segment_id: segments[0]!.segment_id,
    text: 'Changed elsewhere',
  };
  await transcriptsApi.updateMomentTranscript(ids.get(talk)!, [edit], revision);
  // Now both sides have changed the same segment, so the texts can't be merged, and the user is
  // offered the latest version.
  await field.fill('Mine');
  await userEvent.keyboard('{Escape}');
  await page.getByRole('button', { name: 'Load the latest version' }).click();
  await expect.element(page.getByText('Changed elsewhere')).toBeVisible();
  await expect.element(field).not.toBeInTheDocument();
});

test('if the transcript was deleted elsewhere, the editor says so, and offers the text for copying when it closes', async () => {
  const [first] = await texts(talk);
  open(talk);
  // Autosave and the closing of the editor may each send a request, so several of them must fail.
  await service.script('PATCH /moments/*/transcript', { status: 404 }, 9);
  await write(first!, '!');
  const notice = page.getByText("This content doesn't exist");
  // A message for screen readers only would be one pixel wide.
  await expect.poll(() => notice.element().getBoundingClientRect().width).toBeGreaterThan(9);
  // The text can't be saved any more, yet Escape must not trap the user in the editor. It closes,
  // and a toast keeps the words available.
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  await expect.element(page.getByText('What you wrote hasn’t been saved')).toBeVisible();
});

test('a line that another person deletes stays until its editor has closed', async () => {
  const { segments, revision } = await stored(talk);
  // The cast tells the type checker that there is a first segment, so its fields needn't be
  // checked for undefined. The same form is used further below.
  const [{ segment_id, text }] = segments as [(typeof segments)[0]];
  open(talk);
  await write(text);
  const edit = { kind: 'delete' as const, segment_id };
  await transcriptsApi.updateMomentTranscript(ids.get(talk)!, [edit], revision);
  // The segment is missing from the newest version. Its text there is undefined, which differs
  // from the text that the editor started from, so this counts as a conflict and not as a new
  // line.
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Mine');
  const loadLatest = page.getByRole('button', { name: 'Load the latest version' });
  await expect.element(loadLatest).toBeVisible();
  // The deleted line must stay on the page as long as it holds unsaved words.
  await expect.element(field).toHaveValue(`${text} Mine`);
  await loadLatest.click();
  await expect.element(page.getByText('What you wrote hasn’t been saved')).toBeVisible();
  await expect.element(line(text)).not.toBeInTheDocument();
});

test("a line that can't be saved stays open while the user reads elsewhere in a very long transcript", async () => {
  const title = 'Why reservations get abandoned';
  const { segments, revision } = await stored(title);
  // Each line is inserted directly below the first segment and pushes the earlier ones down.
  // "Added 2000" is sent last and so ends up at index 1, which is where the last check looks for
  // it.
  const added = Array.from({ length: 2001 }, (_, index) => ({
    kind: 'upsert' as const,
    text: `Added ${index}`,
    after_segment_id: segments[0]!.segment_id,
  }));
  await transcriptsApi.updateMomentTranscript(ids.get(title)!, added, revision);
  open(title);
  await expect.element(line('Added 2000')).toBeVisible();
  await service.script('PATCH /moments/*/transcript', { status: 500 }, 99);
  await write('Added 2000', '{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight}, and kept');
  // A click on the tab that is already open takes the focus out of the editor without leaving the
  // transcript.
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect.element(retry).toBeVisible();
  const scroller = scrollParentOf(field.element())!;
  scroller.scrollTop = scroller.scrollHeight;
  // The neighbouring line has gone from the document, which shows that distant lines aren't kept
  // while scrolling. The field must be an exception, or its unsaved words would be lost.
  await expect.element(line('Added 1999')).not.toBeInTheDocument();
  await expect.element(field).toHaveValue('Added 2000, and kept');
  await service.reset();
  await retry.click();
  await expect.poll(async () => (await texts(title))[1]).toBe('Added 2000, and kept');
});

/** Opens the editor of the note, with the caret at its end. */
async function editNote(): Promise<void> {
  open(note);
  await page.getByRole('group', { name: 'Edit text' }).click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight}');
}
/**
 * A note may be stored in several segments. They are joined by a blank line, so that the tests can
 * compare the note as one text.
 */
const storedNote = async () => (await texts(note)).join('\n\n');
/** Changes the note as the same user would on another device. */
async function changeNote(change: (text: string) => string): Promise<void> {
  // Reading the current revision first lets this change through, even if the page has saved in the
  // meantime. The open page isn't told about it.
  const { segments, revision } = await stored(note);
  const [{ segment_id, text }] = segments as [(typeof segments)[0]];
  const edit = { kind: 'upsert' as const, segment_id, text: change(text) };
  await transcriptsApi.updateMomentTranscript(ids.get(note)!, [edit], revision);
}

test('a note can be written on two devices at the same time, in different paragraphs', async () => {
  const before = await storedNote();
  await editNote();
  await userEvent.keyboard('{Enter}Here');
  // Wait for the first save, so that the other device changes a version that already contains
  // "Here". The words typed next then have to be merged into a paragraph that both versions share.
  await expect.poll(storedNote).toBe(`${before}\n\nHere`);
  await changeNote((text) => `There\n\n${text}`);
  await userEvent.keyboard(', and more{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect(await storedNote()).toBe(`There\n\n${before}\n\nHere, and more`);
  await expect.element(page.getByText('There', { exact: true })).toBeVisible();
});

test('after a conflict in a note, only the unsaved lines are offered for copying', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  // Spying on the same method again returns the existing mock, which may still list calls from
  // another test.
  copy.mockClear();
  await editNote();
  await userEvent.keyboard('{Enter}Shared');
  await expect.poll(storedNote).toMatch(/\n\nShared$/);
  // Both sides extend the paragraph "Shared", one with "theirs" and one with "mine", so this
  // paragraph can't be merged.
  await changeNote((text) => `${text}, theirs`);
  await userEvent.keyboard(', mine');
  await page.getByRole('button', { name: 'Load the latest version' }).click();
  await expect.element(page.getByText('Shared, theirs')).toBeVisible();
  await page.getByLabelText('Notifications').getByRole('button', { name: 'Copy' }).click();
  // The rest of the note is stored already, so the user gets just the one paragraph and not the
  // whole text.
  expect(copy.mock.calls).toEqual([['Shared, mine']]);
});

test('the editor of a note shows the newest text when the user returns from another device, unless it has unsaved text', async () => {
  await editNote();
  await userEvent.keyboard('{Enter}Begun here');
  await expect.poll(storedNote).toMatch(/\n\nBegun here$/);
  await expect.element(saved).toBeVisible();
  // The spy calls the real method. It is set up after the polling above, so its first result
  // belongs to the read that the focus event causes.
  const read = vi.spyOn(transcriptsApi, 'getMomentTranscript');
  window.dispatchEvent(new Event('focus'));
  // Wait until the answer has arrived, because a check made earlier would say nothing about its
  // effect on the editor.
  await expect.poll(() => read.mock.settledResults[0]?.type).toBe('fulfilled');
  await expect.element(field).toHaveFocus();

  await changeNote((text) => `${text}, and ended there`);
  // Holding the answer lets the user type "New" before the newest text arrives. The editor then
  // has unsaved words that the incoming text must not replace.
  await service.hold('GET /moments/*/transcript');
  window.dispatchEvent(new Event('focus'));
  await userEvent.keyboard('{Enter}New');
  await service.release();
  await expect.poll(storedNote).toMatch(/\n\nBegun here, and ended there\n\nNew$/);
  await expect.element(saved).toBeVisible();

  // Now everything is saved, so the editor may take over the newest text.
  window.dispatchEvent(new Event('focus'));
  await expect.element(field.getByText('Begun here, and ended there')).toBeVisible();
  // The words must follow "New". If the caret had moved when the text was replaced, they would
  // land elsewhere.
  await userEvent.keyboard(' words');
  await expect.poll(storedNote).toMatch(/\n\nBegun here, and ended there\n\nNew words$/);
});

test('a click into a note that was changed elsewhere opens the newest text, with the caret at the clicked place', async () => {
  await changeNote(() => 'One\n\nTwo');
  open(note);
  await expect.element(page.getByText('Two')).toBeVisible();
  // The page has already drawn the note, so the click below hits an outdated text.
  await changeNote((text) => `There\n\n${text}`);
  await write('One');
  await expect.element(field.getByText('There')).toBeVisible();
  // "One" was the first paragraph when it was clicked and is the second in the newest text. The
  // caret has to move with the paragraph, not keep its old distance from the start.
  await userEvent.keyboard(', here');
  await expect.poll(storedNote).toBe('There\n\nOne, here\n\nTwo');
});

test('the notice about an outdated summary stays at the bottom of the window while a toast offers unsaved text', async () => {
  await page.viewport(1366, 800);
  // The size is set back even if the test fails, because the other tests expect the narrow window.
  onTestFinished(() => page.viewport(414, 896));
  const { segments, revision } = await stored(talk);
  const [{ segment_id, text }] = segments as [(typeof segments)[0]];
  open(talk);
  await expect.element(page.getByText(text)).toBeVisible();
  const edit = { kind: 'upsert' as const, segment_id, text: 'Theirs' };
  await transcriptsApi.updateMomentTranscript(ids.get(talk)!, [edit], revision);
  await write(text, 'Mine');
  await page.getByRole('button', { name: 'Load the latest version' }).click();
  await expect.element(page.getByText('What you wrote hasn’t been saved')).toBeVisible();
  const notice = page.getByRole('button', { name: 'Regenerate summary' });
  // The window is 800 pixels high, so a lower edge beyond 700 means that the button lies near the
  // bottom and the toast hasn't pushed it up.
  await expect.poll(() => notice.element().getBoundingClientRect().bottom).toBeGreaterThan(700);
});

// Each case has the text from the other device and the expected result. In the first, that text
// lacks the empty item, so the item must be kept and end up below "Eggs". In the second, the text
// still has it, so "Bread" must fill this item and not create another.
test.each([
  ['- Milk\n- Eggs', '- Milk\n- Eggs\n- Bread'],
  ['- Butter\n- Milk\n-', '- Butter\n- Milk\n- Bread'],
])(
  'a new item that the user has begun is still there when they return from another device: %j',
  async (there, both) => {
    await changeNote(() => '- Milk');
    open(note);
    await write('Milk', '{End}{Enter}');
    // The new item has no words yet and is stored as a bare hyphen. The other device's change is
    // made on top of this version.
    await expect.poll(storedNote).toBe('- Milk\n-');
    await changeNote(() => there);
    window.dispatchEvent(new Event('focus'));
    await expect.element(field.getByText(/Eggs|Butter/)).toBeVisible();
    await userEvent.keyboard('Bread');
    await expect.poll(storedNote).toBe(both);
  },
);

test('saves text that was typed offline once the network is back', async () => {
  open(note);
  await page.getByRole('group', { name: 'Edit text' }).click();
  await expect.element(field).toHaveFocus();
  // Unlike a dropped answer, a dropped request doesn't reach the service, just as without a
  // network. Autosave may try repeatedly, hence the 20.
  await service.script('PATCH /moments/*/transcript', { drop: 'request' }, 20);
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} On a train');
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await service.reset();
  // The event alone must start the save, without a click on Retry.
  window.dispatchEvent(new Event('online'));
  await expect.poll(async () => (await texts(note)).join()).toContain('On a train');
  await expect.element(saved).toBeVisible();
});

test('a note is edited as one document, and the last words are saved when the page closes', async () => {
  open(note);
  await page.getByRole('group', { name: 'Edit text' }).click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  // Opening and closing an unchanged note must not rewrite it in the editor's own formatting.
  expect(await saves()).toHaveLength(0);

  await page.getByRole('group', { name: 'Edit text' }).click();
  await expect.element(field).toHaveFocus();
  // A heading without words counts as empty.
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{Delete}# {Escape}');
  await expect.element(page.getByText('The text can’t be empty').first()).toBeVisible();
  await userEvent.keyboard('A last thought');
  // The page goes away right after the last key, so the test doesn't wait for autosave. The words
  // have to be sent as the editor closes.
  undraw();
  await expect.poll(async () => (await texts(note)).join()).toContain('A last thought');
});

test('adds, rewrites and deletes lines in the editor for all lines, and saves them together', async () => {
  const before = await texts(talk);
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  const save = page.getByRole('button', { name: 'Save', exact: true });
  // Nothing differs from the stored transcript yet.
  await expect.element(save).toBeDisabled();
  await page.getByRole('button', { name: 'Add a line below' }).first().click();
  // The added line makes the rows differ, so the button works, but the empty line stops the save
  // and gets the focus for the typing below.
  await save.click();
  await expect.element(page.getByText('Some lines are empty')).toBeVisible();
  const lines = page.getByRole('textbox', { name: 'What was said' });
  await expect.element(lines.nth(1)).toHaveFocus();
  // A new line gets the speaker of the line above.
  const speakers = page
    .getByRole('group')
    .elements()
    .map((line) => line.getAttribute('aria-label'));
  expect(speakers[1]).toBe(speakers[0]);
  await userEvent.keyboard(' Added ');
  // A new line has no rewrite button, so the second such button belongs to the former second line,
  // which is now the third.
  await page.getByRole('button', { name: 'Rewrite with AI' }).nth(1).click();
  await page.getByRole('textbox', { name: 'What should change?' }).fill('Shorter');
  await userEvent.keyboard('{Enter}');
  await page.getByRole('button', { name: 'Use it' }).click();
  await page.getByRole('button', { name: 'Delete' }).nth(3).click();
  await save.click();
  await expect.element(page.getByText('Transcript saved')).toBeVisible();
  // The spaces typed around "Added" are gone, and the third text is the fixed answer of the test
  // service.
  expect(await texts(talk)).toEqual([
    before[0],
    'Added',
    'No language model writes on this machine.',
    ...before.slice(3),
  ]);
  await page.getByRole('button', { name: 'Later' }).click();
  await expect.element(save).not.toBeInTheDocument();
});

test('after a lost response to a save, all lines can be edited further and saved again', async () => {
  const before = await texts(talk);
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  const save = page.getByRole('button', { name: 'Save', exact: true });
  const lines = page.getByRole('textbox', { name: 'What was said' });
  await service.script('PATCH /moments/*/transcript', { drop: 'answer' });
  await page.getByRole('button', { name: 'Add a line below' }).first().click();
  await lines.nth(1).fill('New');
  await save.click();
  // The line is stored, but the editor doesn't know this and has no segment id for it.
  await expect.poll(() => texts(talk)).toContain('New');
  await lines.nth(0).fill('Changed since');
  await save.click();
  // "New" must appear once. If the second save treated the line as new again, it would be inserted
  // twice.
  await expect.poll(() => texts(talk)).toEqual(['Changed since', 'New', ...before.slice(1)]);
  await expect.element(page.getByText('Transcript saved')).toBeVisible();
});

test("while the page has only the first lines of a newer transcript, all other lines don't count as deleted", async () => {
  const momentId = ids.get(talk)!;
  const opened = await stored(talk);
  const [first, second, ...others] = opened.segments;
  const edit = { kind: 'upsert' as const, segment_id: second!.segment_id, text: 'Theirs' };
  await transcriptsApi.updateMomentTranscript(momentId, [edit], opened.revision);
  // This answer is the first page of a newer version: one line, and a token saying that more
  // follow.
  const firstLines = {
    transcript: {
      revision: String(opened.revision + 1),
      segments: [{ segmentId: first!.segment_id, text: first!.text }],
    },
    pageInfo: { nextPageToken: 'next', hasMore: true },
  };
  await service.script('GET /moments/*/transcript', { status: 200, body: firstLines });
  const { loadMoment, cancelMomentLoad } = useMomentStore.getState();
  // The load isn't awaited, because it is cancelled as soon as the first page is in the store. The
  // store then holds a newer revision with just one of its lines.
  void loadMoment(momentId);
  const shown = () => useMomentStore.getState().currentDetail;
  await expect.poll(() => shown()?.transcript_beginning?.segments).toHaveLength(1);
  cancelMomentLoad();

  const { save, linesOf } = createLinesSaver({ momentId, transcript: opened });
  const rows = rowsOf(opened);
  // Saving twice with the same saver also checks that the second save builds on the result of the
  // first. Had the single line in the store been taken for the whole transcript, the others would
  // look deleted.
  for (const text of ['Mine', 'Mine too']) await save(linesOf(rows.with(0, { ...rows[0]!, text })));
  expect(await texts(talk)).toEqual(['Mine too', 'Theirs', ...others.map(({ text }) => text)]);
});

test("after a failed save, the next one still returns the user's text of a line that another person has changed", async () => {
  const momentId = ids.get(talk)!;
  const opened = await stored(talk);
  const { segment_id } = opened.segments[0]!;
  const edit = { kind: 'upsert' as const, segment_id, text: 'Theirs' };
  await transcriptsApi.updateMomentTranscript(momentId, [edit], opened.revision);
  const { save, linesOf } = createLinesSaver({ momentId, transcript: opened });
  const [first, second, ...others] = rowsOf(opened);
  const lines = linesOf([{ ...first!, text: 'Mine' }, { ...second!, text: 'New' }, ...others]);
  // The service refuses the first request, because it is based on an old version, and the merged lines fail.
  const call = 'PATCH /moments/*/transcript';
  // This entry only delays the first request, and the service still answers it by itself. It takes
  // the first place in the sequence, so that the failure scripted next hits the second request.
  await service.script(call, { delayMs: 1 });
  await service.script(call, { status: 500 });
  expect((await save(lines)).outcome).toBe('error');
  // The failed attempt may already have taken "Theirs" as the known text. The second attempt must
  // still report "Mine" as refused, or the user's words would vanish without a notice.
  expect(await save(lines)).toMatchObject({ outcome: 'saved', refused: ['Mine'] });
  expect((await texts(talk)).slice(0, 2)).toEqual(['Theirs', 'New']);
});

test('saves open lines before the moment is shared, and refuses to share while a line is empty', async () => {
  const before = await texts(talk);
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  const lines = page.getByRole('textbox', { name: 'What was said' });
  await lines.nth(0).fill('Corrected');
  await lines.nth(1).fill('');
  await page.getByRole('tab', { name: 'Summary' }).click();
  const share = page.getByRole('button', { name: 'Share', exact: true });
  await share.click();
  // The message can be on the page more than once, so the last one is checked.
  await expect.element(page.getByText('Some lines are empty').last()).toBeVisible();
  // One empty line holds back the whole save, so "Corrected" isn't stored either.
  expect(await texts(talk)).toEqual(before);

  await page.getByRole('tab', { name: 'Transcript' }).click();
  await lines.nth(1).fill('Filled');
  await service.hold('PATCH /moments/*/transcript');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  // The save is still held at this point, so sharing has to wait for it, which the busy button
  // shows.
  await share.click();
  await expect.element(share).toHaveAttribute('aria-busy');
  await service.release();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  expect(await texts(talk)).toEqual(['Corrected', 'Filled', ...before.slice(2)]);
  // Sharing waits for the save in progress instead of sending a second one.
  expect(await saves()).toHaveLength(1);
  await expect.element(lines.first()).not.toBeInTheDocument();
});

test("a line can't be replaced by its rewritten text while the transcript is being saved", async () => {
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  await page.getByRole('button', { name: 'Rewrite with AI' }).first().click();
  // Opening the form puts the focus into its field, so the test can type without a click.
  await userEvent.keyboard('Shorter{Enter}');
  const take = page.getByRole('button', { name: 'Use it' });
  await expect.element(take).toBeVisible();
  const lines = page.getByRole('textbox', { name: 'What was said' });
  // Changing another line makes saving possible and leaves the text that the proposal was made
  // from as it is.
  await lines.nth(1).fill('Changed');
  await service.hold('PATCH /moments/*/transcript');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect.element(take).toBeDisabled();
  await service.release();
  // The first line still has the same text after the save, so its hash matches and the proposal
  // can be used.
  await take.click();
  await expect.element(lines.first()).toHaveValue('No language model writes on this machine.');
});

test('saves changed lines when the user leaves the page, but keeps the old text of emptied lines', async () => {
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  const lines = page.getByRole('textbox', { name: 'What was said' });
  await lines.first().fill('Put right');
  // Lines in this editor wait for a save, so the service still returns the old second and third
  // line here.
  const [, second, third] = await texts(talk);
  await lines.nth(1).fill(' ');
  // At this point the rows are "Put right", a blank old line, a blank new line and the third line.
  // `filledRows` restores the old text of the second and drops the new one, which leaves the three
  // texts expected below.
  await page.getByRole('button', { name: 'Add a line below' }).nth(1).click();
  // Drawing something else removes the editor, as going to another page does.
  renderElement(<ToastProvider>Next page</ToastProvider>);
  await expect.element(page.getByText('Lines that you emptied have kept their text')).toBeVisible();
  await expect
    .poll(async () => (await texts(talk)).slice(0, 3))
    .toEqual(['Put right', second, third]);
});

test('the back key of a phone saves all changes, including deleted lines', async () => {
  const before = await texts(talk);
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  const lines = page.getByRole('textbox', { name: 'What was said' });
  await lines.first().fill('Saved');
  await page.getByRole('button', { name: 'Delete' }).nth(1).click();
  // The event stands for the back key. The line at index 1 was deleted, so after the save the
  // stored texts continue with `before.slice(2)`.
  window.dispatchEvent(new Event('vorlane:native-back', { cancelable: true }));
  await expect.element(lines.first()).not.toBeInTheDocument();
  await expect.poll(() => texts(talk)).toEqual(['Saved', ...before.slice(2)]);
});

test("offers the user's lines for copying if another person has changed them before they are saved", async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  copy.mockClear();
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  await page.getByRole('textbox', { name: 'What was said' }).first().fill('Mine');
  const { revision, segments } = await stored(talk);
  const edit = { kind: 'upsert' as const, segment_id: segments[0]!.segment_id, text: 'Theirs' };
  // The other person saves while "Mine" exists only in the editor, so the conflict is found when
  // the page is left.
  await transcriptsApi.updateMomentTranscript(ids.get(talk)!, [edit], revision);
  renderElement(<ToastProvider>Next page</ToastProvider>);
  await page.getByLabelText('Notifications').getByRole('button', { name: 'Copy' }).click();
  expect(copy.mock.calls).toEqual([['Mine']]);
  expect((await texts(talk))[0]).toBe('Theirs');
});

test("saving all lines keeps lines that another person has changed, and offers the user's version for copying", async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  copy.mockClear();
  open(talk);
  const editAll = async () => {
    await page.getByRole('button', { name: 'More actions' }).click();
    await page.getByRole('button', { name: 'Edit all lines' }).click();
  };
  const lines = page.getByRole('textbox', { name: 'What was said' });
  const save = page.getByRole('button', { name: 'Save', exact: true });
  async function changeElsewhere(place: number, text: string): Promise<void> {
    const { revision, segments } = await stored(talk);
    const edit = { kind: 'upsert' as const, segment_id: segments[place]!.segment_id, text };
    await transcriptsApi.updateMomentTranscript(ids.get(talk)!, [edit], revision);
  }
  await editAll();
  await lines.nth(0).fill('Written here');
  await changeElsewhere(1, 'Written there');
  await save.click();
  // After the save the editor stays open and takes over the other person's line, so that the next
  // save starts from the merged version.
  await expect.element(lines.nth(1)).toHaveValue('Written there');
  expect((await texts(talk)).slice(0, 2)).toEqual(['Written here', 'Written there']);

  await lines.nth(0).fill('My last word');
  await lines.nth(2).fill('Nobody else was here');
  await changeElsewhere(0, 'Their last word');
  await save.click();
  await expect.element(lines.nth(0)).toHaveValue('Their last word');
  expect((await texts(talk))[2]).toBe('Nobody else was here');
  const copyButton = page.getByLabelText('Notifications').getByRole('button', { name: 'Copy' });
  await expect.element(copyButton).toBeVisible();
  // The text is also stored on the device, so that it is offered again after a reload.
  const onDevice = () => JSON.stringify(localStorage);
  expect(onDevice()).toContain('My last word');
  await copyButton.click();
  // Only the refused line is offered, since the other one has been stored.
  expect(copy.mock.calls).toEqual([['My last word']]);
  await page.getByLabelText('Notifications').getByRole('button', { name: 'Discard' }).click();
  // Discarding must also remove the copy on the device, or the text would be offered again later.
  await expect.poll(onDevice).not.toContain('My last word');
});

test('reports whether the edited lines were saved, and whether the user wanted a new summary', async () => {
  open(talk);
  async function editAll(text?: string): Promise<void> {
    await page.getByRole('button', { name: 'More actions' }).click();
    await page.getByRole('button', { name: 'Edit all lines' }).click();
    if (!text) return;
    await page.getByRole('textbox', { name: 'What was said' }).first().fill(text);
    await page.getByRole('button', { name: 'Save', exact: true }).click();
    await expect.element(page.getByText('Transcript saved')).toBeVisible();
  }
  await editAll();
  // Cancelling without a save is reported as abandoned. After a save, `abandoned` reports nothing,
  // so the later rounds add no such event.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await editAll('Decided later');
  await page.getByRole('button', { name: 'Later' }).click();
  await editAll('Not decided');
  // The page closes after a save without an answer to the question about the summary, which counts
  // as not selected.
  undraw();
  const reports = async () =>
    (await service.requests())
      .filter(({ call }) => call === 'POST /analytics/behavior-events')
      .map(({ body }) => /OUTCOME_\w+|DECISION_\w+/.exec(JSON.stringify(body))?.[0]);
  // The order matters: a decision follows the save it belongs to, and each opening of the editor
  // is a session of its own.
  await expect
    .poll(reports)
    .toEqual([
      'OUTCOME_ABANDONED',
      'OUTCOME_SUBMITTED',
      'DECISION_LATER',
      'OUTCOME_SUBMITTED',
      'DECISION_NOT_SELECTED',
    ]);
});

test('a line that is added to a long transcript gets the focus', async () => {
  const transcript = {
    run_id: 'run',
    revision: 1,
    etag: '1',
    user_edited: false,
    segments: Array.from({ length: 200 }, (_, index) => ({
      segment_id: `s${index}`,
      text: `Line ${index}`,
      start_ms: index,
      origin: 'generated' as const,
    })),
  };
  // The cast to `never` lets the test give just these two properties instead of the complete type.
  const capabilities = { inline_edit_supported: false, max_transcript_segments: 0 } as never;
  const input = {
    momentId: 1,
    transcript,
    capabilities,
    onSaved() {},
    onDone() {},
  };
  // The editor is drawn without the page, so the transcript comes from this test and not from the
  // service.
  renderElement(<TranscriptBatchEditor {...input} />);
  // The third button adds a line at index 3, and typing without a click shows that it has the
  // focus.
  await page.getByRole('button', { name: 'Add a line below' }).nth(2).click();
  await userEvent.keyboard('Added');
  await expect.element(page.getByRole('textbox').nth(3)).toHaveValue('Added');
  await page.getByRole('button', { name: 'Delete' }).nth(3).click();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('textbox').nth(3)).toHaveValue('Line 4');
});

test('regenerating asks again if somebody has just corrected the summary, and uses the newest lines', async () => {
  const momentId = ids.get(talk)!;
  async function correctSummary(words: string): Promise<void> {
    // The revision is read anew on each call, so that the service accepts the second correction,
    // too.
    const { document_id, revision, sections } = (await momentsApi.getMoment(momentId, ['document']))
      .summary_document!;
    const { id: template_id, template_json: template } = sections[0]!;
    await summaryDocumentsApi.updateDocumentTemplate({
      document_id,
      template_id,
      template: { ...template, title: words },
      expected_document_revision: revision,
    });
  }
  open(talk);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit all lines' }).click();
  await page.getByRole('textbox', { name: 'What was said' }).first().fill('Written anew');
  // This correction exists before the dialog opens, so the dialog can warn that it would be lost.
  await correctSummary('Theirs');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await page.getByRole('button', { name: 'Regenerate summary' }).click();
  await expect.element(page.getByText('Corrections and checked-off tasks')).toBeVisible();
  // The summary and then the transcript change while the dialog is open, so what the dialog was
  // opened with is outdated in both respects.
  await correctSummary('Theirs, again');
  const { revision, segments } = await stored(talk);
  const edit = { kind: 'upsert' as const, segment_id: segments[1]!.segment_id, text: 'Newest' };
  await transcriptsApi.updateMomentTranscript(momentId, [edit], revision);
  const regenerate = page.getByRole('dialog').getByRole('button', { name: 'Regenerate' });
  await regenerate.click();
  await expect.element(page.getByText('Someone has just corrected the summary')).toBeVisible();
  // The first click led to a new question because of the latest correction. The second one
  // confirms, and the new summary must succeed although the transcript has a newer revision as
  // well.
  await regenerate.click();
  await expect.element(page.getByText('The new summary is ready')).toBeVisible();
});
