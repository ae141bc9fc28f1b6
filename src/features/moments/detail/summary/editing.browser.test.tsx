/*
 * Tests how a summary is edited on the moment page, in a browser and against a test service that
 * can hold, delay, fail or lose answers. A typical test opens the page, types into a text or a
 * form, and compares the page with the stored document. Autosave runs alongside the typing, so the
 * tests wait for a message or poll the service before they rely on a save. Edits by other people
 * go directly through the API, behind the back of the open page. The stored data outlives a test,
 * so the order of the tests matters, and several of them put back what they have changed.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { momentsApi } from '#models/moments/api.ts';
import MomentPage from '../MomentPage.tsx';
import { useMomentStore } from '../../momentStore.ts';
import { backKey } from '#routing/nativeBack.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { fullContentMarkdownTemplate } from '#features/summary/edit/fullContentTemplates.ts';

/** Loads the code of an editor as late as on a slow network. */
const late = vi.hoisted(() => async (load: () => Promise<object>) => {
  await new Promise((resolve) => setTimeout(resolve, 1000));
  return load();
});
// Vitest moves these calls above the imports, so the factory has to come from vi.hoisted. Vitest
// passes it a function that imports the original module, so the tests get the real editor, just
// one second later.
vi.mock('#features/summary/edit/SummaryInlineEditor.tsx', late);
vi.mock('../../transcript/source/SourceTextEditor.tsx', late);

/**
 * The moment that open() shows by default. stored() and rename() work with this one, whatever page
 * is open.
 */
let momentId: number;

beforeAll(async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  momentId = moments.find(({ title }) => title === 'Why reservations get abandoned')!.id;
});
// Clears scripted answers and the log of requests. Stored documents keep their changes: one test
// calls this between two edits and still expects the first edit in the result.
beforeEach(() => service.reset());

async function stored(): Promise<SummaryDocument> {
  return (await momentsApi.getMoment(momentId, ['document'])).summary_document!;
}

/**
 * The cast hides that a section may be missing. After a deletion the result is undefined, which
 * the test about cleared tasks relies on.
 */
async function storedSection<Kind extends SummarySection['kind']>(kind: Kind) {
  const { sections } = await stored();
  return sections.find((section) => section.kind === kind) as SummarySection<Kind>;
}

/** Changes a section as if another person had edited it: by default its title, otherwise whatever `change` replaces. */
async function changeElsewhere(
  kind: SummarySection['kind'],
  change = (json: string) => json.replace(/"title":"[^"]*"/, `"title":"New ${kind}"`),
): Promise<void> {
  // Reads the current revision right before writing, so this change itself is accepted, while the
  // open page is left with an outdated revision.
  const { document_id, revision } = await stored();
  const { id, template_json } = await storedSection(kind);
  // `change` works on the JSON text, and a replacement without the global flag affects the first
  // match only. By default, that is the first title in the template.
  await summaryDocumentsApi.updateDocumentTemplate({
    document_id,
    template_id: id,
    template: JSON.parse(change(JSON.stringify(template_json))),
    expected_document_revision: revision,
  });
}

function open(id = momentId): void {
  const element = <MomentPage momentId={id} variant="page" />;
  // The path matches any address, so the page needs none of the app's real routes.
  const router = createMemoryRouter([{ path: '*', element }]);
  renderElement(
    <ToastProvider>
      <div style={{ display: 'flex', height: 800 }}>
        <RouterProvider router={router} />
      </div>
    </ToastProvider>,
  );
}

/**
 * Replaces the moment page by other content. The toasts have a provider here too, because some
 * tests go on to use the button in a toast after leaving, which wouldn't work after undraw().
 */
function goToNextPage(): void {
  renderElement(
    <ToastProvider>
      <h1>Next page</h1>
    </ToastProvider>,
  );
}

/**
 * The name is matched in part, so the first words of a text are enough. They must still fit
 * exactly one text on the page.
 */
const text = (words: string) => page.getByRole('group', { name: `Edit summary · ${words}` });
/**
 * Finds the editor that is open. While two editors are open, the locator is ambiguous, and checks
 * that use it can't succeed.
 */
const field = page.getByRole('textbox', { name: 'Edit summary' });
/**
 * Lists the saves of texts and forms since the last reset. Ticking a task sends a PATCH request
 * and isn't counted.
 */
const saves = async () =>
  (await service.requests()).filter(({ call }) => call.startsWith('PUT /summary/documents'));

/**
 * Opens the editor of a text and types. Autosave may run between two lines of a test, so type everything that belongs
 * together in one call.
 */
async function write(words: string, typed?: string): Promise<void> {
  await expect.element(text(words)).toBeVisible();
  // Opens the editor by keyboard, which puts the caret at the end, so that typed words are
  // appended. A click would put it where the pointer is.
  text(words).element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(field).toHaveFocus();
  if (typed) await userEvent.keyboard(typed);
}

/**
 * Sends the events that a browser sends around printing, and reads the paper between them, so no
 * print dialog appears. The result is undefined if there is no paper, so callers should poll.
 */
function printed(): string | undefined {
  window.dispatchEvent(new Event('beforeprint'));
  const paper = document.querySelector('.vl-paper')?.textContent;
  window.dispatchEvent(new Event('afterprint'));
  return paper;
}

test('a text can be edited in place, and is saved and printed', async () => {
  const { title, reason } = (await storedSection('decisions')).decisions[0]!;
  open();
  await write('Parts of the day', ' from May');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  // The editor is still open here, so the paper must contain the saved text without waiting for
  // the editing to end.
  await expect.poll(printed).toContain(`${title} from May`);
  await userEvent.keyboard('{Enter}');
  await expect.element(field).not.toBeInTheDocument();
  await expect.element(text('Parts of the day instead of hours from')).toHaveFocus();
  // The reason belongs to the same decision, and must survive a save that changes only the title.
  expect((await storedSection('decisions')).decisions[0]).toMatchObject({
    title: `${title} from May`,
    reason,
  });
});

test('the titles and items of an outline can be edited in place, and its full text changes with them', async () => {
  open();
  // The first two texts are left without closing their editors, so moving on to the next text must
  // be enough to save them.
  await write('Why people stop', ' early');
  await write('An exact hour', ' Indeed.');
  await write('Reminders go out', ' Always.{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  const { content, groups } = await storedSection('full_content');
  expect(groups[0]!.title).toBe('Why people stop early');
  expect(groups[0]!.items[1]!.text).toMatch(/appointment\. Indeed\.$/);
  expect(groups[1]!.items[2]!.text).toMatch(/at five\. Always\.$/);
  // The full text is Markdown that repeats the groups under headings. Excluding # between the
  // parts keeps each match within one group, so a sentence that landed under the wrong heading
  // would fail.
  expect(content).toMatch(
    /^## Why people stop early\n[^#]* Indeed\.\n[^#]*## What changes[^#]* Always\.$/,
  );
});

/** Replaces the main text of the summary by one block of Markdown. */
const writeMainText = (markdown: string) =>
  changeElsewhere('full_content', (json) =>
    JSON.stringify(fullContentMarkdownTemplate(JSON.parse(json), markdown)),
  );

// The code is loaded only once, so these tests must be the first ones that edit such a text.
test.each([
  ['main text', 'Why reservations get abandoned', 'Nothing else'],
  ['note', 'Ideas for the spring newsletter', 'How to sharpen'],
])(
  'letters that are typed after a double click on a %s are kept while its editor is loading',
  async (_, title, words) => {
    // Gives the main text a known content. The case with the note opens another moment, which this
    // doesn't affect.
    await writeMainText('Nothing else');
    const { moments } = await momentsApi.listMoments();
    open(moments.find((each) => each.title === title)!.id);
    await page.getByText(words).dblClick({ position: { x: 20, y: 8 } });
    // Typed at once, while the code of the editor is still on its way. The letters must be kept
    // and handed to the editor when it appears.
    await userEvent.keyboard('Here');
    // The two cases open editors with different names, and the expression accepts both.
    const editor = page.getByRole('textbox', { name: /^Edit (summary|text)$/ });
    await expect.element(editor).toHaveTextContent('Here');
  },
);

// Each case appends words in another kind of editor, closes it with Escape, and reads the edited
// value from the service.
test.each([
  {
    what: 'text',
    edit: (words: string) => write('When are reminders', `${words}{Escape}`),
    read: async () => (await storedSection('questions')).questions[1]!.question,
  },
  {
    what: 'main text',
    async edit(words: string) {
      await page.getByText(/^Nothing else/).click();
      await expect.element(field).toHaveFocus();
      await userEvent.keyboard(`{End}${words}{Escape}`);
    },
    read: async () => (await storedSection('full_content')).content,
  },
  {
    what: 'form',
    async edit(words: string) {
      await page.getByRole('button', { name: 'Edit Risks' }).click();
      await page.getByRole('textbox', { name: 'Impact' }).click();
      await userEvent.keyboard(`{End}${words}{Escape}`);
    },
    read: async () => (await storedSection('risks_issues')).items[0]!.impact,
  },
])(
  'after an edit of a $what, a failed reload keeps the summary open, and the next edit continues from the saved text',
  async ({ edit, read }) => {
    await writeMainText('Nothing else');
    const before = await read();
    open();
    await expect.element(text('When are reminders')).toBeVisible();
    // Makes several loads in a row fail, so that a repeated attempt doesn't repair the page before
    // the second edit.
    await service.script(`GET /moments/${momentId}`, { status: 400 }, 9);
    await edit(' then');
    const calls = async () => (await service.requests()).map(({ call }) => call).join();
    // Waits until a load has followed the save. Resetting earlier would remove the scripted
    // failure before the page had run into it.
    await expect.poll(calls).toMatch(/PUT .*GET \/moments/);
    await service.reset();
    await edit(' now');
    // Both additions must be there. If the second edit had started from the text that the page
    // loaded at first, the word "then" would be lost.
    await expect.poll(read).toBe(`${before} then now`);
  },
);

test("an invalid text shows an error and doesn't keep other texts from being saved", async () => {
  const { title, reason } = (await storedSection('decisions')).decisions[0]!;
  open();
  // Selects the whole text and deletes it, which leaves an empty title that can't be saved.
  await write('Parts of the day', '{ControlOrMeta>}a{/ControlOrMeta}{Delete}');
  await expect.element(page.getByText('The text can’t be empty')).toBeVisible();
  await write('Half of the lenders', ' Indeed.');
  await expect.element(page.getByText('Saved, except for the marked text')).toBeVisible();
  // The reason is saved although the title of the same decision is invalid, and the stored title
  // is still the old one.
  expect((await storedSection('decisions')).decisions[0]).toMatchObject({
    title,
    reason: `${reason} Indeed.`,
  });
  // Escape must not drop the invalid text silently, so an editor is still open afterwards.
  await userEvent.keyboard('{Escape}');
  await expect.element(field).toBeVisible();
});

test('an empty text stays marked while another section is edited, and can be put right afterwards', async () => {
  const { title } = (await storedSection('decisions')).decisions[0]!;
  open();
  await write('Parts of the day', '{ControlOrMeta>}a{/ControlOrMeta}{Delete}');
  await text('When are reminders').click();
  // The click put the caret somewhere inside the text. Selecting everything and pressing the right
  // arrow moves it to the end.
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Exactly?{Escape}');
  await expect.element(text('When are reminders')).toHaveFocus();
  expect((await storedSection('questions')).questions[1]!.question).toMatch(/ Exactly\?$/);
  // Closing the second editor must neither remove the empty text nor its error.
  await expect.element(page.getByText('The text can’t be empty')).toBeVisible();
  // The other editor has closed, so this locator can now mean only the empty text.
  await field.click();
  await userEvent.keyboard(`${title}{Escape}`);
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('decisions')).decisions[0]).toMatchObject({ title });
});

test('opening the editor of another section saves the first section', async () => {
  open();
  await write('Half of the lenders', ' One');
  // Goes to the other section without ending the first edit, so this click is what must trigger
  // the save.
  await text('When are reminders').click();
  // The locator also matches the first editor. Checking the content makes sure that the second one
  // has taken its place before anything is typed.
  await expect.element(field).toHaveTextContent('When are reminders');
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Two{Enter}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('decisions')).decisions[0]!.reason).toMatch(/ One$/);
  expect((await storedSection('questions')).questions[1]!.question).toMatch(/ Two$/);
});

test('a task can be ticked off while its text is being edited', async () => {
  const { content, status } = (await storedSection('todo')).tasks[0]!;
  // Derived from the stored status, so the test works whichever way earlier tests have left the
  // task.
  const ticked = status === 'completed' ? 'pending' : 'completed';
  open();
  await write('Put it on the test server', ' Or sooner.');
  await page
    .getByRole('button', { name: /^Done: / })
    .first()
    .click();
  // The tick and the text change the same task through separate requests. Neither may overwrite
  // the other.
  await expect
    .poll(async () => (await storedSection('todo')).tasks[0])
    .toMatchObject({
      status: ticked,
      content: `${content} Or sooner.`,
    });
  await expect.element(page.getByText('by Friday. Or sooner.')).toBeVisible();

  // A second edit after the tick shows whether the editor still holds the task as it was before.
  // If it did, this save would bring back the old status.
  await write('Put it on the test server', ' Really.');
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('todo')).tasks[0]).toMatchObject({ status: ticked });
});

test("a task's text can be corrected while its tick is still being saved", async () => {
  const { content, status } = (await storedSection('todo')).tasks[0]!;
  open();
  // Keeps the answer to the tick waiting while the text is typed.
  await service.hold('PATCH /summary/documents/*');
  const tick = page.getByRole('button', { name: /^Done: / }).first();
  await tick.click();
  text('Put it on the test server').element().focus();
  await userEvent.keyboard('{Enter} At once.');
  // The answer now arrives while the editor contains new words, and must not replace them.
  await service.release();
  await expect.element(field).toHaveTextContent(/At once\.$/);
  // The pressed state is compared with the opposite of the old status, and the button must have
  // stopped being busy.
  await expect.element(tick).toHaveAttribute('aria-pressed', String(status !== 'completed'));
  await expect.element(tick).toHaveAttribute('aria-busy', 'false');
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('todo')).tasks[0]).toMatchObject({
    status: status === 'completed' ? 'pending' : 'completed',
    content: `${content} At once.`,
  });
});

test('the executive brief is loaded again after the editing, not after each save', async () => {
  // Requests that end in /bundle load the executive brief, so their number tells how often it was
  // loaded.
  const briefs = async () =>
    (await service.requests()).filter(({ call }) => call.endsWith('/bundle'));
  const reason = async () => (await storedSection('decisions')).decisions[0]!.reason;
  open();
  await expect.poll(briefs).toHaveLength(1);
  await write('Half of the lenders', ' Once');
  // Polling the stored text between the two additions makes sure that there are two separate
  // saves.
  await expect.poll(reason).toMatch(/ Once$/);
  await userEvent.keyboard(' more');
  await expect.poll(reason).toMatch(/ Once more$/);
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  // Both saves are done, and the brief has still been loaded only once, when the page opened.
  expect(await briefs()).toHaveLength(1);
  await userEvent.keyboard('{Escape}');
  await expect.poll(briefs).toHaveLength(2);
});

test('a lost response to a save causes no conflict, and text typed afterwards is saved, too', async () => {
  open();
  // The service stores the text, but its answer is lost. The page then tries again with a revision
  // that its own save has made outdated, which must not be taken for the change of another person.
  await service.script('PUT /summary/documents/*', { drop: 'answer' });
  await write('Test the three buttons', ' soon');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await userEvent.keyboard(', please');
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('todo')).tasks[1]!.content).toMatch(/ people soon, please$/);
});

/** Renames a speaker and loads the moment again, as the review of the speakers does. */
async function rename(before: string, name: string): Promise<void> {
  const { summary_run_id: runId = '' } = (await momentsApi.getMoment(momentId)).moment;
  const map = await speakerMapApi.getSpeakerMap(runId);
  // Renames each entry of the speaker map that has this display name, and leaves the others as
  // they are.
  const speakers = map.speakers.map((speaker) =>
    speaker.display_name === before ? { ...speaker, display_name: name } : speaker,
  );
  await speakerMapApi.updateSpeakerMap(runId, speakers, [], undefined, map);
  await useMomentStore.getState().refreshMoment(momentId);
}

test('a speaker keeps their new name when a task is corrected, even before the moment has loaded again', async () => {
  const todo = () => document.querySelector('[data-summary-kind="todo"]')?.textContent;
  open();
  // The editor stays open during the renaming, so it was opened with a document that contains the
  // old name.
  await write('Test the three buttons', ' Now');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await rename('Mara', 'Anna');
  // Holds back the reload that follows the editing. What the page shows next can't come from a
  // newly loaded moment.
  await service.hold('GET /moments/*');
  await userEvent.keyboard('!{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect(todo()).toContain('Anna');
  expect(todo()).not.toContain('Mara');
  // The form must offer the new name as well. Otherwise, saving the form would write the old name
  // back.
  await page.getByRole('button', { name: 'Edit To do' }).click();
  await expect.element(page.getByLabelText('Assignee').nth(1)).toHaveValue('Anna');
});

test('a speaker who is renamed while a form is being saved keeps their new name', async () => {
  open();
  await page.getByRole('button', { name: 'Edit To do' }).click();
  await page.getByLabelText('Assignee').first().fill('Ada');
  // Keeps the save of the form waiting, so that the speaker is renamed while it is under way.
  await service.hold('PUT /summary/documents/*');
  await page.getByRole('form').getByRole('button', { name: 'Done' }).click();
  await write('Half of the lenders');
  await rename('Chloe', 'Clara');
  // The answer belongs to a save that began before the renaming, and must not bring the old name
  // back to the page.
  await service.release();
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await expect.element(page.getByText('Owner: Clara').first()).toBeVisible();
  // Puts the old name back, because the stored data stays and a later test expects Chloe as the
  // owner of the risk.
  await rename('Clara', 'Chloe');
});

test("another action leads back to a text that can't be saved, but not while the user writes elsewhere", async () => {
  const tick = page.getByRole('button', { name: /^Done: / }).first();
  const title = page.getByRole('textbox', { name: 'Edit the title' });
  open();
  // The first save waits and then fails, and the line after this makes the following ones fail at
  // once. This leaves time to go elsewhere before the failure is known.
  await service.script('PUT /summary/documents/*', { status: 500, held: true });
  await service.script('PUT /summary/documents/*', { status: 500 }, 99);
  await write('Half of the lenders', ' Later');
  // Makes sure that the held save is under way before the user does something else.
  await expect.poll(saves).toHaveLength(1);
  await tick.click();
  await page.getByRole('button', { name: 'Why reservations get abandoned' }).click();
  await expect.element(title).toHaveFocus();
  await service.release();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // The failure is reported, but the focus stays in the title. Moving it would send the next
  // letters into the wrong text.
  await expect.element(title).toHaveFocus();
  // Now the user isn't in the middle of writing a text but starts another action, so the focus may
  // go to the text that isn't saved.
  await tick.click();
  await expect.element(field).toHaveFocus();
  await service.reset();
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('decisions')).decisions[0]!.reason).toMatch(/ Later$/);
});

test('a text whose save failed stays in the editor until the next attempt', async () => {
  open();
  const retry = page.getByRole('button', { name: 'Retry' });
  // The text is also saved whenever the user pauses, so more than one request must fail.
  await service.script('PUT /summary/documents/*', { status: 500 }, 99);
  await write('At nine', ' Perhaps.{Escape}');
  await expect.element(retry).toBeVisible();
  await service.reset();
  await retry.click();
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  // An empty text is refused by the page itself, so it must not lead to a request.
  await field.fill('');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('The text can’t be empty')).toBeVisible();
  // The reset has cleared the log, so the one save counted here comes from the retry, and the
  // empty text has added none.
  expect(await saves()).toHaveLength(1);
  await userEvent.keyboard('At ten.{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('questions')).questions[1]!.answer).toBe('At ten.');
});

test.each([
  ['two sections', 'meeting_overview'],
  ['one section', 'questions'],
] as const)('two people can edit %s at the same time without losing words', async (_, kind) => {
  open();
  await write('Do lenders hear', ' Ever');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  // Makes the revision of the open editor outdated. In the first case another section has changed,
  // in the second the title of the same section, but in neither the question that is being edited.
  await changeElsewhere(kind);
  await userEvent.keyboard('?{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  // The page must also take over the change of the other person, and not merely keep it in the
  // stored document.
  await expect.element(page.getByRole('heading', { name: `New ${kind}` })).toBeVisible();
  expect((await storedSection('questions')).questions[0]!.question).toMatch(/ Ever\?$/);
});

test('the editor of a text closes when the user returns from another device, if its section was changed there', async () => {
  open();
  await write('Do lenders hear', ' Soon');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  // The API has this function only after its first use.
  await summaryDocumentsApi.getSummaryDocument((await stored()).document_id);
  const read = vi.spyOn(summaryDocumentsApi, 'getSummaryDocument');
  // The focus event stands for the return to this window. Nothing has changed yet, so this first
  // check must leave the editor open.
  window.dispatchEvent(new Event('focus'));
  // Waits for the answer to the check. Without it, the next line would pass before the page could
  // have reacted.
  await expect.poll(() => read.mock.settledResults[0]?.type).toBe('fulfilled');
  await expect.element(field).toHaveFocus();
  // The editor has no unsaved words at this point, so closing it after this change loses nothing.
  await changeElsewhere('questions');
  window.dispatchEvent(new Event('focus'));
  await expect.element(field).not.toBeInTheDocument();
  await expect.element(page.getByRole('heading', { name: 'New questions' })).toBeVisible();
});

test('saves text that is typed while the editor is closing', async () => {
  open();
  await service.hold('PUT /summary/documents/*');
  // With the save on hold, the editor can't finish closing, and the letters after Escape still
  // reach it. They go in the same call, so nothing can happen in between.
  await write('Do lenders hear', ' Before{Escape} June?');
  await service.release();
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('questions')).questions[0]!.question).toMatch(/ Before June\?$/);
});

/** Button in the toast that offers unsaved text. */
const copyKept = page.getByLabelText('Notifications').getByRole('button', { name: 'Copy' });

test('if another person has changed the same text, the user can copy their own version', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  const loadLatest = page.getByRole('button', { name: 'Load the latest version' });
  open();
  await write('Do lenders hear');
  // Changes the very question that is open in the editor, so the two versions can't be merged as
  // in the test with two people.
  await changeElsewhere('questions', (json) => json.replace('Do lenders', 'Will lenders'));
  await userEvent.keyboard(' Never?');
  await loadLatest.click();
  // Loading the latest version discards the user's words in the editor, so the toast must offer
  // them.
  await copyKept.click();
  await expect.element(field).not.toBeInTheDocument();
  await write('Will lenders hear');
  // Creates a second conflict, and at the same time restores the wording that later tests look
  // for.
  await changeElsewhere('questions', (json) => json.replace('Will lenders', 'Do lenders'));
  await userEvent.keyboard(' Ever?');
  await expect.element(loadLatest).toBeVisible();
  // This time the user leaves without deciding. The words must be offered on the next page, too.
  goToNextPage();
  await copyKept.click();
  // Comparing the complete list of calls shows that each click copied one text. The second text
  // begins with the wording on which that edit was based.
  expect(copy.mock.calls).toEqual([
    [expect.stringMatching(/ Never\?$/)],
    [expect.stringMatching(/^Will lenders .* Ever\?$/)],
  ]);
  expect((await storedSection('questions')).questions[0]!.question).not.toContain('Never');
});

/** Opens a moment, runs `edit`, and deletes the edited section as if another person had done it. */
async function editDeleted(
  kind: SummarySection['kind'],
  edit: (section: SummarySection) => Promise<void>,
): Promise<SummarySection> {
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find(({ title }) => title === 'Agnes, who lends forty tools')!;
  const { summary_document } = await momentsApi.getMoment(id, ['document']);
  const { document_id, revision, sections } = summary_document!;
  const section = sections.find((each) => each.kind === kind)!;
  open(id);
  await edit(section);
  // The revision was read before `edit` ran, so `edit` must not save anything. Accordingly, the
  // text case only opens its editor there, and types later in `finish`.
  await summaryDocumentsApi.deleteDocumentTemplate(document_id, section.id, revision);
  return section;
}

async function editInForm({ title }: SummarySection): Promise<void> {
  await page.getByRole('button', { name: `Edit ${title}` }).click();
  // Leaves the form open with unsaved words.
  await page.getByRole('form').getByRole('textbox').nth(1).fill('Mine');
}

// In each case `finish` makes the page try to save into the deleted section, and `entered` checks
// that the words are still in the editor.
test.each([
  {
    editor: 'text',
    kind: 'topics' as const,
    edit: (section: SummarySection) =>
      write((section as SummarySection<'topics'>).topics[0]!.title),
    finish: () => userEvent.keyboard(' Mine'),
    entered: () => expect.element(field).toHaveTextContent(/ Mine$/),
  },
  {
    editor: 'form',
    kind: 'quotes' as const,
    edit: editInForm,
    finish: () => page.getByRole('button', { name: 'Done', exact: true }).click(),
    entered: () =>
      expect.element(page.getByRole('form').getByRole('textbox').nth(1)).toHaveValue('Mine'),
  },
])(
  'a section that another person deletes stays until its $editor has closed',
  async ({ kind, edit, finish, entered }) => {
    const { title } = await editDeleted(kind, edit);
    await finish();
    const loadLatest = page.getByRole('button', { name: 'Load the latest version' });
    await expect.element(loadLatest).toBeVisible();
    // The section exists only on this page by now. It must stay while the conflict is shown,
    // because it holds what the user has entered.
    await entered();
    await loadLatest.click();
    await expect.element(page.getByRole('heading', { name: title })).not.toBeInTheDocument();
    await expect.element(copyKept).toBeVisible();
  },
);

test('when the page loads a summary without the section of an open form, the user can copy their text and edit the rest', async () => {
  await editDeleted('mindmap', editInForm);
  // Loads the moment directly through the store, so the section disappears without the user having
  // chosen to load the latest version.
  await useMomentStore.getState().refreshMoment(useMomentStore.getState().currentDetail!.moment.id);
  await expect.element(copyKept).toBeVisible();
  await expect.element(page.getByRole('form')).not.toBeInTheDocument();
  // The remaining texts must react again. A form that was removed but still counted as open would
  // block them.
  const next = page.getByRole('group', { name: /^Edit summary · / }).first();
  await next.click();
  await expect.element(field).toHaveFocus();
});

test.each([
  ['text', () => write('Do lenders', ' Never?')],
  [
    'form',
    async () => {
      await page.getByRole('button', { name: /^Edit .*questions$/i }).click();
      await page.getByRole('textbox', { name: 'Question', exact: true }).first().fill('Never?');
    },
  ],
])(
  'a conflict that is found after the user has left the %s still offers their text for copying',
  async (_, edit) => {
    const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
    // An earlier test has spied on the same function. Without clearing, its calls could appear in
    // the comparison below.
    copy.mockClear();
    open();
    await expect.element(text('Do lenders')).toBeVisible();
    // The section changes before the edit begins, so the page works with an outdated version
    // without knowing it.
    await changeElsewhere('questions', (json) => json.replace('hear about', 'soon hear about'));
    await edit();
    // Leaves before the conflict is known. The answer arrives when the editor no longer exists, so
    // the toast is the remaining place to offer the words.
    goToNextPage();
    await copyKept.click();
    expect(copy.mock.calls).toEqual([[expect.stringMatching(/Never\?$/)]]);
  },
);

test('the last edit of the main text is saved after the page has closed', async () => {
  // Three separate blocks, so that the result also shows that editing one block leaves the heading
  // and the other paragraph alone.
  await writeMainText('## Plan\n\nFirst\n\nSecond');
  open();
  await page.getByText('First', { exact: true }).click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{End}!');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  // The second exclamation mark is typed right before the page is removed, without waiting for
  // autosave. Finding both marks in the stored text shows that removal saved the rest.
  await userEvent.keyboard('!');
  undraw();
  await expect
    .poll(async () => (await storedSection('full_content')).content)
    .toBe('## Plan\n\nFirst!!\n\nSecond');
});

test('a text that is saved after its editor has closed appears on the open page', async () => {
  open();
  await service.hold('PUT /summary/documents/*');
  await write('Parts of the day', ' Late');
  goToNextPage();
  // A second page opens while the save of the first is still on hold, so it loads the old text.
  open();
  await expect.element(text('Parts of the day')).toBeVisible();
  // Further loads of the moment fail from here on, so the new words can reach the page only
  // through the save itself.
  await service.script('GET /moments/*', { status: 503 }, 99);
  await service.release();
  await expect.element(page.getByText(/^Parts of the day.* Late$/).first()).toBeVisible();
});

test('an empty main text is refused, and the old text stays saved', async () => {
  await writeMainText('Nothing else');
  open();
  await page.getByText('Nothing else').click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{Delete}{Escape}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('The text can’t be empty');
  // Leaving the page normally saves what is open. The empty text must not slip through on this way
  // either.
  undraw();
  expect((await storedSection('full_content')).content).toBe('Nothing else');
});

test('the form of a section saves all its fields, and sends no request if nothing has changed', async () => {
  open();
  const form = page.getByRole('form', { name: 'Edit Risks' });
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  // The form is closed without a change, so the log must stay empty.
  await form.getByRole('button', { name: 'Done' }).click();
  await expect.element(form).not.toBeInTheDocument();
  expect(await saves()).toHaveLength(0);

  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await form.getByRole('combobox', { name: 'Severity' }).selectOptions('High');
  await form.getByRole('textbox', { name: 'Impact' }).fill('None.');
  await form.getByRole('group', { name: 'Due date' }).getByRole('button').first().click();
  await expect.element(page.getByRole('dialog', { name: 'Date' })).toBeVisible();
  await userEvent.keyboard('{Enter}');
  // The dialog must be gone before Escape is pressed. Otherwise, the key could close the dialog
  // instead of the form.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await userEvent.keyboard('{Escape}');
  // The owner wasn't touched, and must still be there after the save. The date depends on which
  // day the dialog offered, so any string is accepted.
  await expect
    .poll(async () => (await storedSection('risks_issues')).items[0])
    .toMatchObject({
      severity: 'high',
      impact: 'None.',
      due_at: expect.any(String),
      owner: 'Chloe',
    });
});

test('the button that opens a form shows that a text is being saved first', async () => {
  open();
  await service.hold('PUT /summary/documents/*');
  // These words aren't stored when the form is requested, because the save is on hold. The form
  // has to wait for it, and the button shows the waiting.
  await write('Half of the lenders', ' First');
  const edit = page.getByRole('button', { name: 'Edit Risks' });
  await edit.click();
  await expect.element(edit).toHaveAttribute('aria-busy', 'true');
  await service.release();
  await expect.element(page.getByRole('form', { name: 'Edit Risks' })).toBeVisible();
});

test('while a form is being saved, its section shows what was entered, and all texts can be edited', async () => {
  const edit = page.getByRole('button', { name: 'Edit To do' });
  open();
  await edit.click();
  await page.getByLabelText('Assignee').first().fill('Ben');
  // Keeps the form's save under way for the following checks, up to the release.
  await service.hold('PUT /summary/documents/*');
  await page.getByRole('form').getByRole('button', { name: 'Done' }).click();
  await expect.element(edit).toHaveFocus();
  await expect.element(page.getByRole('form')).not.toBeInTheDocument();
  await expect.element(page.getByText('Owner: Ben')).toBeVisible();
  // dispatchEvent returns true if no listener has cancelled the event. A closed form must no
  // longer catch the back key, even though its save is still running.
  expect(window.dispatchEvent(new Event(backKey, { cancelable: true }))).toBe(true);
  await page.getByRole('button', { name: 'More actions' }).click();
  // The editor for the whole summary stays unavailable as long as the form is being saved.
  await expect.element(page.getByRole('button', { name: 'Edit summary' })).toBeDisabled();
  await userEvent.keyboard('{Escape}');

  await write('Ring the six', ' Today');
  // Doesn't use write(), which expects exactly one open editor. The editor of the previous text
  // may still be waiting for the save that is on hold.
  text('Half of the lenders').element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => document.activeElement?.textContent).toMatch(/^Half of the lenders/);
  await userEvent.keyboard(' Twice');
  await service.release();
  const tasks = async () => (await storedSection('todo')).tasks;
  await expect.poll(async () => (await tasks())[2]!.content).toMatch(/ Today$/);
  // The task text and the assignee belong to the same section but were saved separately. Both must
  // be in the result.
  expect((await tasks())[0]!.assignee).toBe('Ben');
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('!{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('decisions')).decisions[0]!.reason).toMatch(/ Twice!$/);
});

test('a form that could not be saved appears again, and leaves the focus and the texts to the user', async () => {
  // Safari doesn't keep the place of a text when something appears above it.
  const style = document.head.appendChild(document.createElement('style'));
  style.textContent = '* { overflow-anchor: none }';
  onTestFinished(() => style.remove());
  // Distance of the open editor from the top of the window, used to notice whether the text jumps.
  const place = () => field.element().getBoundingClientRect().top;
  const assignee = page.getByLabelText('Assignee').first();
  const done = page.getByRole('form').getByRole('button', { name: 'Done' });
  const tasks = async () => (await storedSection('todo')).tasks;
  const [first] = await tasks();
  open();
  await page.getByRole('button', { name: 'Edit To do' }).click();
  await assignee.fill('Eva');
  // The save of the form is refused, but not before the release, so the user is already writing
  // elsewhere when the form comes back.
  await service.script('PUT /summary/documents/*', { status: 400, held: true });
  await done.click();
  // This text is in the same section as the form that is about to reappear above it.
  await write('Ring the six', ' Really');
  const before = place();
  await service.release();
  await expect.element(assignee).toHaveValue('Eva');
  // The form itself is more than 600 pixels high, but its exact height is known only after the next frame.
  expect(Math.abs(place() - before)).toBeLessThan(100);
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('!{Escape}');
  // The text of the section is saved without the values of the form.
  await expect.poll(async () => (await tasks())[2]!.content).toMatch(/ Really!$/);
  // The first task must equal its old state completely. The refused assignee may not be saved
  // along with the text.
  expect((await tasks())[0]).toEqual(first);
  // Sends the form again. It must keep its own value and also contain the text that was saved in
  // the meantime.
  await done.click();
  await expect.poll(async () => (await tasks())[0]).toMatchObject({ assignee: 'Eva' });
  expect((await tasks())[2]!.content).toMatch(/ Really!$/);
});

test('after a conflict in a form, the user can load the latest version, and copy what they have entered', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  copy.mockClear();
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  const form = page.getByRole('form', { name: 'Edit Risks' });
  await form.getByRole('textbox', { name: 'Impact' }).fill('Mine.');
  await form.getByRole('combobox', { name: 'Severity' }).selectOptions('Low');
  // The other person changes the same field, so the form can't be merged with the stored section.
  await changeElsewhere('risks_issues', (json) =>
    json.replace(/"impact":"[^"]*"/, '"impact":"Theirs."'),
  );
  await form.getByRole('button', { name: 'Done' }).click();
  await form.getByRole('button', { name: 'Load the latest version' }).click();
  await expect.element(form).not.toBeInTheDocument();
  await expect.element(page.getByText('Theirs.').first()).toBeVisible();
  await copyKept.click();
  // The copied text contains the changed fields, a choice with its label and a text without one,
  // separated by an empty line.
  expect(copy.mock.calls).toEqual([['Severity: Low\n\nMine.']]);
  // After a reload, a choice couldn't be found in the stored section, and would be offered although it was saved.
  const keys = Object.keys(localStorage).filter((key) => key.includes('unsavedWords'));
  // Storage may also hold words from other tests, so this looks for the text among the entries
  // instead of comparing the whole list.
  expect(keys.map((key) => JSON.parse(localStorage[key]).words)).toContain('Mine.');
});

test('after a conflict in a form, another action leads back to the form', async () => {
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  const form = page.getByRole('form', { name: 'Edit Risks' });
  await form.getByRole('textbox', { name: 'Impact' }).fill('Mine again.');
  await changeElsewhere('risks_issues', (json) =>
    json.replace(/"impact":"[^"]*"/, '"impact":"Theirs again."'),
  );
  await form.getByRole('button', { name: 'Done' }).click();
  const loadLatest = form.getByRole('button', { name: 'Load the latest version' });
  await expect.element(loadLatest).toBeVisible();
  // Ticking a task has nothing to do with the form, but must bring the user back to the open
  // conflict.
  await page
    .getByRole('button', { name: /^Done: / })
    .first()
    .click();
  await expect.element(form).toHaveFocus();
  // Focus alone isn't enough: the button that resolves the conflict must be within the visible
  // area.
  await expect.element(loadLatest).toBeInViewport();
});

test('an incomplete date shows an error instead of being removed', async () => {
  const { title } = await storedSection('meeting_overview');
  open();
  await page.getByRole('button', { name: `Edit ${title}` }).click();
  await page.getByLabelText('Start time').fill('');
  await page.getByLabelText('Start time').click();
  // Types just a part of the date. Browsers report an incomplete date field as empty, so without a
  // separate check it would look as if the user had removed the date.
  await userEvent.keyboard('0305{Escape}');
  await expect.element(page.getByText('This doesn’t look right')).toBeVisible();
  await page.getByLabelText('Start time').fill('2027-03-05T09:15');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('form')).not.toBeInTheDocument();
  expect(await storedSection('meeting_overview')).toHaveProperty('started_at');
});

const pressDone = () => page.getByRole('form').getByRole('button', { name: 'Done' }).click();

test.each([
  { form: 'an open form', finish: async () => {} },
  {
    form: 'a form whose save fails afterwards',
    async finish() {
      // One save is refused after the page has gone. The words must then be sent again, although
      // no form is left to show them.
      await service.script('PUT /summary/documents/*', { status: 400, held: true });
      await pressDone();
    },
  },
])('saves $form when the user leaves the page', async ({ form, finish }) => {
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  // The text differs between the cases, because the stored value of the first case is still there
  // in the second.
  await page.getByRole('textbox', { name: 'Impact' }).fill(`Some, in ${form}`);
  await finish();
  // Removes the page first, and then releases the answer, so the failure arrives after the form
  // has disappeared.
  undraw();
  await service.release();
  await expect
    .poll(async () => (await storedSection('risks_issues')).items[0])
    .toMatchObject({ impact: `Some, in ${form}` });
});

test.each([
  { form: 'an open form', finish: async () => {} },
  {
    form: 'a form that is still being saved',
    async finish() {
      // The delay keeps the save running while the menu is opened, so the copy can't simply use
      // the stored text.
      await service.script('PUT /summary/documents/*', { delayMs: 500 });
      await pressDone();
    },
  },
])('copying a summary includes the text of $form', async ({ form, finish }) => {
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await page.getByRole('textbox', { name: 'Impact' }).fill(`Nobody reads ${form}`);
  // Copying with formatting fails, so the page has to fall back to plain text, which the spy below
  // records.
  vi.spyOn(navigator.clipboard, 'write').mockRejectedValue(new Error('No rich text'));
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  await finish();
  await page.getByRole('button', { name: 'Export' }).click();
  await page.getByRole('menuitem', { name: 'Copy everything' }).click();
  await expect.poll(() => copy.mock.calls.flat().join()).toContain(`Nobody reads ${form}`);
  // Removes the rejecting clipboard function, so it can't disturb the tests that follow.
  vi.restoreAllMocks();
});

/**
 * Asks for a new summary and then cancels. This makes the page save what is open, and changes
 * nothing else.
 */
async function askForNewSummary(): Promise<void> {
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByText('Regenerate summary').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
}

/**
 * Opens the form of the tasks, and clears the text of the tasks for which `isCleared` returns true. Their assignees
 * stay.
 */
async function clearTasks(isCleared: (title: string) => boolean): Promise<void> {
  open();
  await page.getByRole('button', { name: 'Edit To do' }).click();
  const titles = page.getByRole('form').getByRole('textbox', { name: 'Title' });
  const contents = page.getByRole('form').getByRole('textbox', { name: 'Content' });
  // all() returns the fields that exist at that moment without waiting, so the form must have
  // appeared before the loop.
  await expect.element(titles.first()).toHaveValue('To do');
  // The first title belongs to the section and is skipped. The index then counts tasks: at index
  // 0, the title is the second title field, and the content is the first content field.
  for (const [index, title] of titles.all().slice(1).entries()) {
    // The title has to be read before it is cleared, because it decides whether the task is meant.
    if (!isCleared((title.element() as HTMLTextAreaElement).value)) continue;
    await title.clear();
    await contents.nth(index).clear();
  }
}

test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['another action', askForNewSummary],
  ['another page', undraw],
])(
  "leaving a form by %s saves it, but doesn't delete tasks that were only cleared",
  async (way, leave) => {
    const { tasks } = await storedSection('todo');
    await clearTasks((title) => title.startsWith('Test'));
    await page.getByRole('textbox', { name: 'Content' }).first().fill(`Before ${way}`);
    await leave();
    // Only the content of the first task may differ. The cleared task is expected with its old
    // text, because leaving a form isn't a clear wish to delete.
    const changed = [{ ...tasks[0], content: `Before ${way}` }, ...tasks.slice(1)];
    await expect.poll(async () => (await storedSection('todo')).tasks).toEqual(changed);

    // Clears all tasks and renames the section. The new title must be saved, while the tasks stay
    // as they were.
    await clearTasks(() => true);
    await page.getByRole('textbox', { name: 'Title' }).first().fill(`To do after ${way}`);
    await leave();
    await expect
      .poll(() => storedSection('todo'))
      .toMatchObject({ title: `To do after ${way}`, tasks: changed });
    // Restores the section's title. The next case looks for the form by the name "Edit To do".
    await changeElsewhere('todo', (json) => json.replace(` after ${way}`, ''));
  },
);

test.each([
  ['another page', undraw],
  ['another action', askForNewSummary],
])(
  'a task that "Done" could not delete is deleted when the user goes on to %s',
  async (_, leave) => {
    const { template_json: before } = await storedSection('todo');
    await clearTasks((title) => title.startsWith('Test'));
    // Refuses one save, so the deletion that the user has confirmed with "Done" is still pending.
    await service.script('PUT /summary/documents/*', { status: 400 });
    await pressDone();
    await expect.element(page.getByText('Couldn’t save. Please try again.')).toBeVisible();
    // Unlike in the previous test, leaving must now delete the cleared task, because "Done" was
    // pressed before. Of the three tasks, two remain.
    await leave();
    await expect.poll(async () => (await storedSection('todo')).tasks).toHaveLength(2);
    // Ignores the current template and writes the earlier one back, so the next run starts with
    // three tasks again.
    await changeElsewhere('todo', () => JSON.stringify(before));
  },
);

test('"Done" deletes cleared tasks, and doesn\'t open another form', async () => {
  const form = page.getByRole('form');
  const done = form.getByRole('button', { name: 'Done' });
  await clearTasks((title) => title.startsWith('Test'));
  await done.click();
  await expect.poll(async () => (await storedSection('todo')).tasks).toHaveLength(2);

  // Clearing the remaining tasks leaves nothing in the section, so "Done" removes the section
  // itself. The stored section is then undefined.
  await clearTasks(() => true);
  const opened: string[] = [];
  // Notes the label of any form that is in the page when something changes. A form that appears
  // briefly would escape a check at the end.
  const watching = new MutationObserver(() =>
    opened.push(...form.elements().map((each) => each.getAttribute('aria-label')!)),
  );
  await done.click();
  watching.observe(document.body, { childList: true, subtree: true });
  await expect.poll(() => storedSection('todo')).toBeUndefined();
  await expect.element(page.getByRole('button', { name: 'Edit To do' })).not.toBeInTheDocument();
  watching.disconnect();
  expect(opened).toEqual([]);
});

test('regenerating the summary warns that corrections will be lost, even if only a section was deleted', async () => {
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find(({ title }) => title === 'Evening class: how tides work')!;
  const { summary_document } = await momentsApi.getMoment(id, ['document']);
  const { document_id, revision, sections } = summary_document!;
  // Deletes a whole section without correcting any text, so the remaining sections contain no sign
  // of a change.
  await summaryDocumentsApi.deleteDocumentTemplate(document_id, sections[0]!.id, revision);
  open(id);
  const menu = page.getByRole('button', { name: 'More actions' });
  await menu.click();
  // The page has to load the moment before it can ask the question, and holding the answer makes
  // the busy menu button visible to the test.
  await service.hold(`GET /moments/${id}`);
  await page.getByText('Regenerate summary').click();
  await expect.element(menu).toHaveAttribute('aria-busy');
  await service.release();
  const question = page.getByRole('dialog', { name: 'Regenerate the summary?' });
  await expect.element(question).toHaveTextContent('Corrections and checked-off tasks');
  // Cancel has the focus, so pressing Enter by reflex doesn't discard the corrections.
  await expect.element(question.getByRole('button', { name: 'Cancel' })).toHaveFocus();
});

test('saves an open form before the summary is regenerated, and shows the new summary without the form', async () => {
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await page.getByRole('textbox', { name: 'Impact' }).fill('Little.');
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByText('Regenerate summary').click();
  await expect.element(page.getByText('Regenerate the summary?')).toBeVisible();
  // The question is still open here, so the form was saved before the user confirmed anything.
  expect((await storedSection('risks_issues')).items[0]).toMatchObject({ impact: 'Little.' });
  const { revision } = await stored();
  await page.getByRole('dialog').getByRole('button', { name: 'Regenerate' }).click();
  // A missing document would also count as changed here. The message in the next line shows that
  // the new summary is really there.
  await expect.poll(async () => (await stored())?.revision).not.toBe(revision);
  await expect.element(page.getByText('The new summary is ready')).toBeVisible();
  await expect.element(page.getByRole('form')).not.toBeInTheDocument();
});

test('a translation is shown without the introduction, which exists only in the original language', async () => {
  const { moments } = await momentsApi.listMoments();
  open(moments.at(-1)!.id);
  const introduction = page.getByText(/^周六五点四十在地铁口集合/);
  await expect.element(introduction).toBeVisible();
  await userEvent.selectOptions(page.getByRole('combobox'), 'English');
  // Waits for a translated text first. Otherwise, the introduction could be missing just because
  // the page is still changing.
  await expect.element(page.getByText('Bring two pairs of binoculars')).toBeVisible();
  await expect.element(introduction).not.toBeInTheDocument();
});

test('"Done" marks a section that was corrected in a translation as reviewed, and Escape doesn\'t', async () => {
  const { id } = (await momentsApi.listMoments()).moments.at(-1)!;
  const read = async () => (await momentsApi.getMoment(id, ['document'])).summary_document!;
  const { document_id, revision, sections } = await read();
  const [corrected] = sections;
  // Writes the section back unchanged, but in the name of the translation. This marks the section
  // for review without altering its words.
  await summaryDocumentsApi.updateDocumentTemplate({
    document_id,
    template_id: corrected!.id,
    template: corrected!.template_json,
    expected_document_revision: revision,
    language: 'en',
  });
  open(id);
  await expect.element(page.getByText('Needs review')).toBeVisible();
  // Clears the log, which would otherwise still contain the save that this test made itself.
  await service.reset();
  // Who only looks at the form and leaves it with Escape hasn't reviewed the section.
  const form = page.getByRole('form');
  await page.getByRole('button', { name: `Edit ${corrected!.title}` }).click();
  await expect.element(form).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(form).not.toBeInTheDocument();
  expect(await saves()).toHaveLength(0);
  await page.getByRole('button', { name: `Edit ${corrected!.title}` }).click();
  // Nothing was changed in the form, yet "Done" must save here, because it confirms the section.
  // In a section without this mark, it sends no request.
  await form.getByRole('button', { name: 'Done' }).click();
  await expect.poll(async () => (await read()).sections[0]!.needs_review).toBe(false);
});
