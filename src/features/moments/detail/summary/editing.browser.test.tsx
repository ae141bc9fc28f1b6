import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { momentsApi } from '#models/moments/api.ts';
import MomentPage from '../MomentPage.tsx';
import { firstTexts } from '#i18n/languages.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { fullContentMarkdownTemplate } from '#features/summary/edit/fullContentTemplates.ts';

let momentId: number;

beforeAll(async () => {
  await firstTexts;
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  momentId = moments.find(({ title }) => title === 'Why reservations get abandoned')!.id;
});
beforeEach(() => service.reset());

async function stored(): Promise<SummaryDocument> {
  return (await momentsApi.getMoment(momentId, ['document'])).summary_document!;
}

async function storedSection<Kind extends SummarySection['kind']>(kind: Kind) {
  const { sections } = await stored();
  return sections.find((section) => section.kind === kind) as SummarySection<Kind>;
}

/** Somebody else gives a section another title, or whatever `change` makes of it. */
async function changeElsewhere(
  kind: SummarySection['kind'],
  change = (json: string) => json.replace(/"title":"[^"]*"/, `"title":"New ${kind}"`),
): Promise<void> {
  const { document_id, revision } = await stored();
  const { id, template_json } = await storedSection(kind);
  await summaryDocumentsApi.updateDocumentTemplate({
    document_id,
    template_id: id,
    template: JSON.parse(change(JSON.stringify(template_json))),
    expected_document_revision: revision,
  });
}

function open(id = momentId): void {
  const element = <MomentPage momentId={id} variant="page" />;
  const router = createMemoryRouter([{ path: '*', element }]);
  renderElement(
    <ToastProvider>
      <div style={{ display: 'flex', height: 800 }}>
        <RouterProvider router={router} />
      </div>
    </ToastProvider>,
  );
}

function goToNextPage(): void {
  renderElement(
    <ToastProvider>
      <h1>Next page</h1>
    </ToastProvider>,
  );
}

const text = (words: string) => page.getByRole('group', { name: `Edit summary · ${words}` });
const field = page.getByRole('textbox', { name: 'Edit summary' });
const saves = async () =>
  (await service.requests()).filter(({ call }) => call.startsWith('PUT /summary/documents'));

/** A busy machine may save any word before the next line of a test, but not before the next key. */
async function write(words: string, typed?: string): Promise<void> {
  await expect.element(text(words)).toBeVisible();
  text(words).element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(field).toHaveFocus();
  if (typed) await userEvent.keyboard(typed);
}

function printed(): string | undefined {
  window.dispatchEvent(new Event('beforeprint'));
  const paper = document.querySelector('.vl-paper')?.textContent;
  window.dispatchEvent(new Event('afterprint'));
  return paper;
}

test('a text is edited where it stands, saved, and printed as it was saved', async () => {
  const { title, reason } = (await storedSection('decisions')).decisions[0]!;
  open();
  await write('Parts of the day', ' from May');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await expect.poll(printed).toContain(`${title} from May`);
  await userEvent.keyboard('{Enter}');
  await expect.element(field).not.toBeInTheDocument();
  await expect.element(text('Parts of the day instead of hours from')).toHaveFocus();
  expect((await storedSection('decisions')).decisions[0]).toMatchObject({
    title: `${title} from May`,
    reason,
  });
});

/** Gives the summary a main text that is one piece of Markdown. */
const writeMainText = (markdown: string) =>
  changeElsewhere('full_content', (json) =>
    JSON.stringify(fullContentMarkdownTemplate(JSON.parse(json), markdown)),
  );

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
  'a summary that cannot be read again after an edit of a $what stays open, and the next edit goes on from there',
  async ({ edit, read }) => {
    await writeMainText('Nothing else');
    const before = await read();
    open();
    await expect.element(text('When are reminders')).toBeVisible();
    await service.script(`GET /moments/${momentId}`, { status: 400 }, 9);
    await edit(' then');
    await expect.element(page.getByRole('alert')).toBeVisible();
    await service.reset();
    await edit(' now');
    await expect.poll(read).toBe(`${before} then now`);
  },
);

test('a text that cannot be stored says why, and holds back no other one', async () => {
  const { title, reason } = (await storedSection('decisions')).decisions[0]!;
  open();
  await write('Parts of the day', '{ControlOrMeta>}a{/ControlOrMeta}{Delete}');
  await expect.element(page.getByText('The text can’t be empty')).toBeVisible();
  await write('Half of the lenders', ' Indeed.');
  await expect.element(page.getByText('Saved, except for the marked text')).toBeVisible();
  expect((await storedSection('decisions')).decisions[0]).toMatchObject({
    title,
    reason: `${reason} Indeed.`,
  });
  await userEvent.keyboard('{Escape}');
  await expect.element(field).toBeVisible();
});

test('who goes on to another section finds the first one saved, and writes on there', async () => {
  open();
  await write('Half of the lenders', ' One');
  await text('When are reminders').click();
  await expect.element(field).toHaveTextContent('When are reminders');
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{ArrowRight} Two{Enter}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('decisions')).decisions[0]!.reason).toMatch(/ One$/);
  expect((await storedSection('questions')).questions[1]!.question).toMatch(/ Two$/);
});

test('a task can be ticked while a text is edited, and neither is lost', async () => {
  const { content, status } = (await storedSection('todo')).tasks[0]!;
  const ticked = status === 'completed' ? 'pending' : 'completed';
  open();
  await write('Put it on the test server', ' Or sooner.');
  await page.getByRole('button', { name: 'Done', exact: true }).first().click();
  await expect
    .poll(async () => (await storedSection('todo')).tasks[0])
    .toMatchObject({
      status: ticked,
      content: `${content} Or sooner.`,
    });
  await expect.element(page.getByText('by Friday. Or sooner.')).toBeVisible();

  await write('Put it on the test server', ' Really.');
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('todo')).tasks[0]).toMatchObject({ status: ticked });
});

test('a save whose answer was lost is no conflict, and what was written since is saved too', async () => {
  open();
  await service.script('PUT /summary/documents/*', { drop: 'answer' });
  await write('Test the three buttons', ' soon');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await userEvent.keyboard(', please');
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('todo')).tasks[1]!.content).toMatch(/ people soon, please$/);
});

test('a text that cannot be saved stays, and is saved on the next attempt', async () => {
  open();
  const retry = page.getByRole('button', { name: 'Retry' });
  // The text is also saved wherever its writer pauses.
  await service.script('PUT /summary/documents/*', { status: 500 }, 99);
  await write('At nine', ' Perhaps.{Escape}');
  await expect.element(retry).toBeVisible();
  await service.reset();
  await retry.click();
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await field.fill('');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('The text can’t be empty')).toBeVisible();
  expect(await saves()).toHaveLength(1);
  await userEvent.keyboard('At ten.{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('questions')).questions[1]!.answer).toBe('At ten.');
});

test.each([
  ['two sections', 'meeting_overview'],
  ['one section', 'questions'],
] as const)('two people write in %s at once, and neither loses a word', async (_, kind) => {
  open();
  await write('Do lenders hear', ' Ever');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await changeElsewhere(kind);
  await userEvent.keyboard('?{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  await expect.element(page.getByRole('heading', { name: `New ${kind}` })).toBeVisible();
  expect((await storedSection('questions')).questions[0]!.question).toMatch(/ Ever\?$/);
});

test('who types on while a finished text is saved loses nothing', async () => {
  open();
  await service.hold('PUT /summary/documents/*');
  await write('Do lenders hear', ' Before{Escape} June?');
  await service.release();
  await expect.element(field).not.toBeInTheDocument();
  expect((await storedSection('questions')).questions[0]!.question).toMatch(/ Before June\?$/);
});

/** In the notice of words that could not be saved. */
const copyKept = page.getByLabelText('Notifications').getByRole('button', { name: 'Copy' });

test('of a text that two people have changed, the later version can be copied', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  const loadLatest = page.getByRole('button', { name: 'Load the latest version' });
  open();
  await write('Do lenders hear');
  await changeElsewhere('questions', (json) => json.replace('Do lenders', 'Will lenders'));
  await userEvent.keyboard(' Never?');
  await loadLatest.click();
  await copyKept.click();
  await expect.element(field).not.toBeInTheDocument();
  await write('Will lenders hear');
  await changeElsewhere('questions', (json) => json.replace('Will lenders', 'Do lenders'));
  await userEvent.keyboard(' Ever?');
  await expect.element(loadLatest).toBeVisible();
  goToNextPage();
  await copyKept.click();
  expect(copy.mock.calls).toEqual([
    [expect.stringMatching(/ Never\?$/)],
    [expect.stringMatching(/^Will lenders .* Ever\?$/)],
  ]);
  expect((await storedSection('questions')).questions[0]!.question).not.toContain('Never');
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
])('a conflict that is found after its writer left the %s loses no words', async (_, edit) => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  copy.mockClear();
  open();
  await expect.element(text('Do lenders')).toBeVisible();
  await changeElsewhere('questions', (json) => json.replace('hear about', 'soon hear about'));
  await edit();
  goToNextPage();
  await copyKept.click();
  expect(copy.mock.calls).toEqual([[expect.stringMatching(/Never\?$/)]]);
});

test('two people write in the main text, each sees the other, and what was typed last is saved with the page gone', async () => {
  await writeMainText('## Plan\n\nFirst\n\nSecond');
  open();
  await page.getByText('First', { exact: true }).click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{End}!');
  await expect.element(page.getByText('Saved', { exact: true })).toBeVisible();
  await changeElsewhere('full_content', (json) => json.replace('Second', 'Second, theirs'));
  await userEvent.keyboard('!');
  await expect.element(field).toHaveTextContent('First!!Second, theirs');
  await userEvent.keyboard('!');
  undraw();
  await expect
    .poll(async () => (await storedSection('full_content')).content)
    .toBe('## Plan\n\nFirst!!!\n\nSecond, theirs');
});

test('a main text that was cut is not stored without its words', async () => {
  await writeMainText('Nothing else');
  open();
  await page.getByText('Nothing else').click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{ControlOrMeta>}a{/ControlOrMeta}{Delete}{Escape}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('The text can’t be empty');
  undraw();
  expect((await storedSection('full_content')).content).toBe('Nothing else');
});

test('a section is changed as a whole in its form, and an unchanged one sends nothing', async () => {
  open();
  const form = page.getByRole('form', { name: 'Edit Risks' });
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await form.getByRole('button', { name: 'Done' }).click();
  await expect.element(form).not.toBeInTheDocument();
  expect(await saves()).toHaveLength(0);

  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await form.getByRole('combobox', { name: 'Severity' }).selectOptions('High');
  await form.getByRole('textbox', { name: 'Impact' }).fill('None.');
  await form.getByRole('group', { name: 'Due date' }).getByRole('button').first().click();
  await expect.element(page.getByRole('dialog', { name: 'Date' })).toBeVisible();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await userEvent.keyboard('{Escape}');
  await expect.element(form).not.toBeInTheDocument();
  expect((await storedSection('risks_issues')).items[0]).toMatchObject({
    severity: 'high',
    impact: 'None.',
    due_at: expect.any(String),
    owner: 'Chloe',
  });
});

test('a date of which a part is missing is asked for, and not left out', async () => {
  open();
  await page.getByRole('button', { name: 'Edit Meeting' }).click();
  await page.getByLabelText('Start time').fill('');
  await page.getByLabelText('Start time').click();
  await userEvent.keyboard('0305{Escape}');
  await expect.element(page.getByText('This doesn’t look right')).toBeVisible();
  await page.getByLabelText('Start time').fill('2027-03-05T09:15');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('form')).not.toBeInTheDocument();
  expect(await storedSection('meeting_overview')).toHaveProperty('started_at');
});

test('what was entered in a form is kept when its user goes to another page', async () => {
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await page.getByRole('textbox', { name: 'Impact' }).fill('Some.');
  undraw();
  await expect
    .poll(async () => (await storedSection('risks_issues')).items[0])
    .toMatchObject({ impact: 'Some.' });
});

test('whoever copies a summary takes along what stands in an open form', async () => {
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await page.getByRole('textbox', { name: 'Impact' }).fill('Nobody comes back');
  vi.spyOn(navigator.clipboard, 'write').mockRejectedValue(new Error('No rich text'));
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  await page.getByRole('button', { name: 'Export' }).click();
  await page.getByRole('menuitem', { name: 'Copy everything' }).click();
  await expect.poll(() => copy.mock.calls.flat().join()).toContain('Nobody comes back');
  vi.restoreAllMocks();
});

async function askForNewSummary(): Promise<void> {
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByText('Regenerate summary').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
}

/** Opens the form of the tasks and clears the texts of some, whose assignees stay. */
async function clearTasks(isCleared: (title: string) => boolean): Promise<void> {
  open();
  await page.getByRole('button', { name: 'Edit To do' }).click();
  const titles = page.getByRole('form').getByRole('textbox', { name: 'Title' });
  const contents = page.getByRole('form').getByRole('textbox', { name: 'Content' });
  await expect.element(titles.first()).toHaveValue('To do');
  for (const [index, title] of titles.all().slice(1).entries()) {
    if (!isCleared((title.element() as HTMLTextAreaElement).value)) continue;
    await title.clear();
    await contents.nth(index).clear();
  }
}

test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['another action', askForNewSummary],
  ['another page', undraw],
])('%s saves a form, but deletes nothing that was only cleared', async (way, leave) => {
  const { tasks } = await storedSection('todo');
  await clearTasks((title) => title.startsWith('Test'));
  await page.getByRole('textbox', { name: 'Content' }).first().fill(`Before ${way}`);
  await leave();
  const changed = [{ ...tasks[0], content: `Before ${way}` }, ...tasks.slice(1)];
  await expect.poll(async () => (await storedSection('todo')).tasks).toEqual(changed);

  await clearTasks(() => true);
  await page.getByRole('textbox', { name: 'Title' }).first().fill(`To do after ${way}`);
  await leave();
  await expect
    .poll(() => storedSection('todo'))
    .toMatchObject({ title: `To do after ${way}`, tasks: changed });
  await changeElsewhere('todo', (json) => json.replace(` after ${way}`, ''));
});

test('"Done" deletes what was cleared, and the page stays where it is', async () => {
  const form = page.getByRole('form');
  const done = form.getByRole('button', { name: 'Done' });
  await clearTasks((title) => title.startsWith('Test'));
  await done.click();
  await expect.element(form).not.toBeInTheDocument();
  expect((await storedSection('todo')).tasks).toHaveLength(2);

  await clearTasks(() => true);
  const opened: string[] = [];
  const watching = new MutationObserver(() =>
    opened.push(...form.elements().map((each) => each.getAttribute('aria-label')!)),
  );
  watching.observe(document.body, { childList: true, subtree: true });
  await done.click();
  await expect.element(form).not.toBeInTheDocument();
  await expect.element(page.getByRole('button', { name: 'Edit Risks' })).toBeVisible();
  watching.disconnect();
  expect(await storedSection('todo')).toBeUndefined();
  expect(new Set(opened)).toEqual(new Set(['Edit To do']));
});

test('a new summary would bring back a section that was taken out, and its question says so', async () => {
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find(({ title }) => title === 'Evening class: how tides work')!;
  const { summary_document } = await momentsApi.getMoment(id, ['document']);
  const { document_id, revision, sections } = summary_document!;
  await summaryDocumentsApi.deleteDocumentTemplate(document_id, sections[0]!.id, revision);
  open(id);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByText('Regenerate summary').click();
  const question = page.getByRole('dialog', { name: 'Regenerate the summary?' });
  await expect.element(question).toHaveTextContent('What has been corrected');
});

test('a form is saved before its summary is written anew, and none stands open over the new one', async () => {
  open();
  await page.getByRole('button', { name: 'Edit Risks' }).click();
  await page.getByRole('textbox', { name: 'Impact' }).fill('Little.');
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByText('Regenerate summary').click();
  await expect.element(page.getByText('Regenerate the summary?')).toBeVisible();
  expect((await storedSection('risks_issues')).items[0]).toMatchObject({ impact: 'Little.' });
  const { revision } = await stored();
  await page.getByRole('dialog').getByRole('button', { name: 'Regenerate' }).click();
  await expect.poll(async () => (await stored())?.revision).not.toBe(revision);
  await expect.element(page.getByText('The new summary is ready')).toBeVisible();
  await expect.element(page.getByRole('form')).not.toBeInTheDocument();
});

test('a translation has no introduction in another language', async () => {
  const { moments } = await momentsApi.listMoments();
  open(moments.at(-1)!.id);
  const introduction = page.getByText(/^周六五点四十在地铁口集合/);
  await expect.element(introduction).toBeVisible();
  await userEvent.selectOptions(page.getByRole('combobox'), 'English');
  await expect.element(page.getByText('Bring two pairs of binoculars')).toBeVisible();
  await expect.element(introduction).not.toBeInTheDocument();
});

test('a section that was corrected in another language is reviewed as soon as its form is done', async () => {
  const { id } = (await momentsApi.listMoments()).moments.at(-1)!;
  const read = async () => (await momentsApi.getMoment(id, ['document'])).summary_document!;
  const { document_id, revision, sections } = await read();
  const [corrected] = sections;
  await summaryDocumentsApi.updateDocumentTemplate({
    document_id,
    template_id: corrected!.id,
    template: corrected!.template_json,
    expected_document_revision: revision,
    language: 'en',
  });
  open(id);
  await expect.element(page.getByText('Needs review')).toBeVisible();
  await page.getByRole('button', { name: `Edit ${corrected!.title}` }).click();
  await page.getByRole('form').getByRole('button', { name: 'Done' }).click();
  await expect.poll(async () => (await read()).sections[0]!.needs_review).toBe(false);
});
