/*
 * Renders whole summary cards in a real browser, because the tests depend on layout, scrolling and
 * focus. The documents come from the reply parser, so the tests cover the way from a reply to the
 * page. They check the order of sections, delayed rendering, changes to tasks, the paths of
 * editable texts and the highlight in the table of contents.
 */
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { parseSummaryDocumentReply } from '../documents/documentReply.ts';
import { type EditDescriptor, SummaryFieldEditContext } from './contexts.ts';
import { SummaryDocumentCard } from './SummaryDocumentCard.tsx';

const summaryOf = (templates: object[]) =>
  parseSummaryDocumentReply({ document: { documentId: 'd', revision: '1', templates } });

/**
 * The title equals the id, so a test can find a section's entry or heading by the id it chose.
 */
const topics = (templateId: string, summary = 'Beans') => ({
  templateId,
  title: templateId,
  topicsTemplate: { topics: [{ title: 'Garden', summary }] },
});

/**
 * Reads the sections in DOM order, each as its index and id, so one comparison covers both the
 * order and the numbering.
 */
const sectionOrder = (place: HTMLElement) =>
  [...place.querySelectorAll<HTMLElement>('[data-section-id]')].map(
    ({ dataset }) => `${dataset.sectionIndex} ${dataset.sectionId}`,
  );

// The graph is dropped before the sections are numbered, so the indexes have no gap. Tasks and
// decisions keep their order among themselves.
test('begins a single column with tasks and decisions', () => {
  const document = summaryOf([
    topics('topics'),
    { templateId: 'graph', knowledgeGraphTemplate: {} },
    { templateId: 'todo', todoTemplate: {} },
    { templateId: 'decisions', decisionsTemplate: {} },
  ]);
  const place = renderElement(<SummaryDocumentCard document={document} layout="single" />);
  expect(sectionOrder(place)).toEqual(['0 todo', '1 decisions', '2 topics']);
});

test('renders the visible sections of a long summary first, and the others soon after', async () => {
  const document = summaryOf(Array.from({ length: 30 }, (_, index) => topics(`${index}`)));
  const place = renderElement(<SummaryDocumentCard document={document} layout="single" />);
  // This collection is live and grows as sections are added. The first count must therefore be
  // stored in a constant, while the poll below can read the length again.
  const sections = place.getElementsByTagName('section');
  const first = sections.length;
  // The last section rendered at first ends below the window, so the user sees no gap while the
  // others are still to come.
  expect(sections[first - 1]!.getBoundingClientRect().bottom).toBeGreaterThan(innerHeight);
  expect(first).toBeLessThan(30);
  await expect.poll(() => sections.length).toBe(30);
});

test('requests the other status when a task is ticked, and shows no link for an unsafe address', async () => {
  // Collects the calls of both cards below. Each entry holds the section id, the task id and the
  // requested status.
  const changes: string[][] = [];
  // The second task has no status and counts as open, so a click on it requests `completed`. Of
  // the two external addresses, only the https one is expected to become a link.
  const tasks = [
    { taskId: 'a', content: 'Water', status: 'TASK_STATUS_COMPLETED' },
    { taskId: 'b', content: 'Weed', externalTask: { provider: 'Board', uri: 'javascript:x' } },
    { taskId: 'c', content: 'Sow', externalTask: { uri: 'https://board.example/1' } },
  ];
  const summary = summaryOf([{ templateId: 'todo', todoTemplate: { tasks } }]);
  const card = (...busyTaskIds: string[]) => (
    <SummaryDocumentCard
      document={summary}
      busyTaskIds={busyTaskIds}
      onTaskStatusChange={(...change) => changes.push(change)}
    />
  );
  const place = renderElement(card());
  const boxes = page.getByRole('button', { name: 'Done' });
  await boxes.nth(0).click();
  await page.getByRole('button', { name: 'Done: Weed' }).click();
  expect(changes).toEqual([
    ['todo', 'a', 'pending'],
    ['todo', 'b', 'completed'],
  ]);
  expect([...place.querySelectorAll('a')].map(({ href }) => href)).toEqual([
    'https://board.example/1',
  ]);
  // A second card in which the first task is being saved. The query is limited to this card, so it
  // can't pick up buttons of the first one.
  const later = renderElement(card('a'));
  const [busy, free] = later.querySelectorAll<HTMLElement>('[aria-pressed]');
  busy!.focus();
  busy!.click();
  free!.click();
  // The first two entries come from the earlier card. The click on the busy task adds none, and
  // its button keeps the focus, which a natively disabled button couldn't hold.
  expect(changes.slice(2)).toEqual([['todo', 'b', 'completed']]);
  expect(document.activeElement).toBe(busy);
});

test('passes the storage path of each editable text', () => {
  const document = summaryOf([
    { todoTemplate: { tasks: [{ title: 'Shed', content: 'Paint it' }, { content: 'Sow' }] } },
    topics('topics'),
    {
      decisionsTemplate: {
        decisions: [
          { title: 'East bed', content: 'Beans', reason: 'Sun' },
          { title: 'Saturdays', content: 'Saturdays' },
        ],
      },
    },
    {
      speakersTemplate: {
        speakers: [{ speaker: { displayName: 'Ann' }, summary: 'Plans', keyPoints: ['a', 'b'] }],
      },
    },
    { questionsTemplate: { questions: [{ question: 'Who?', answered: { answer: 'Ann' } }] } },
  ]);
  const found: EditDescriptor[] = [];
  // Returns the content unchanged, so the card looks as it does without editing while the
  // descriptors are recorded.
  const collect = (descriptor: EditDescriptor, content: ReactNode) => {
    found.push(descriptor);
    return content;
  };
  renderElement(
    <SummaryFieldEditContext value={collect}>
      <SummaryDocumentCard document={document} />
    </SummaryFieldEditContext>,
  );
  // Merges the stored data of all sections, so one lookup serves every path. This works only while
  // each section uses a different template, since equal keys would overwrite each other.
  const stored = Object.assign({}, ...document.sections.map((each) => each.template_json));
  const textAt = (path: EditDescriptor['path']) =>
    path.reduce<unknown>((value, step) => (value as Record<string, unknown>)?.[step], stored);
  // Keyed by path, because different fields may hold the same text, as `Beans` does here. A field
  // that is rendered again still counts once.
  const texts = new Map(found.map(({ path, text }) => [JSON.stringify(path), text]));
  expect(texts.size).toBe(14);
  // The path is on both sides of the comparison, so that a failure shows which one is wrong.
  for (const [path, text] of texts) expect([path, textAt(JSON.parse(path))]).toEqual([path, text]);
  expect(found.filter(({ mirrorTitle }) => mirrorTitle).map(({ text }) => text)).toContain(
    'Saturdays',
  );
});

// With 2000 pixels of room below, the last section can scroll to the top. With none, the scrolling
// stops at the end of the content, where earlier sections may be just as near.
test.each([
  ['reaches the top of the page', 2000],
  ["can't reach the top of the page", 0],
])('highlights a clicked entry of the contents although its section %s', async (_place, room) => {
  const document = summaryOf(['First', 'Second', 'Third', 'Fourth'].map((id) => topics(id)));
  const place = renderElement(
    // The scrolling area begins below the top of the window, as it does below a page header.
    <div style={{ marginTop: 150, height: 400, overflow: 'auto' }}>
      <div style={{ paddingBottom: room }}>
        <SummaryDocumentCard document={document} layout="single" showTableOfContents />
      </div>
    </div>,
  );
  const scroller = place.firstElementChild!;
  // Four sections of at least 200 pixels overflow the area of 400, so there is something to scroll
  // even without the extra room.
  for (const section of place.querySelectorAll<HTMLElement>('[data-section-id]'))
    section.style.minHeight = '200px';
  const highlighted = () => place.querySelector('[aria-current="location"]')?.textContent;
  // Records each entry highlighted on the way. A set with `Fourth` alone proves that the highlight
  // didn't pass through the sections between.
  const seen = new Set<string | undefined>();
  // Listens before the click, so that the end of the scrolling can't be missed.
  const arrival = new Promise((resolve) => scroller.addEventListener('scrollend', resolve));
  scroller.addEventListener('scroll', () => seen.add(highlighted()));
  const contents = page.getByRole('navigation');
  // Click without the mouse, because moving the mouse there could scroll the page first.
  (contents.getByRole('button', { name: 'Fourth' }).element() as HTMLElement).click();
  await arrival;
  expect(scroller.scrollTop).toBeGreaterThan(200);
  // Leaves time for a late update, which could still move the highlight after the scrolling has
  // ended.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([...seen, highlighted()]).toEqual(['Fourth', 'Fourth']);
  await expect.element(page.getByRole('heading', { name: 'Fourth' })).toHaveFocus();
  // A scroll that no click on an entry caused must move the highlight again, so the clicked entry
  // doesn't stay marked for good.
  scroller.scrollTo({ top: 0, behavior: 'instant' });
  await expect.poll(highlighted).toBe('First');
});
