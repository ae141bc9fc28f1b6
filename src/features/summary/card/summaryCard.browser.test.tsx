import type { ReactNode } from 'react';
import { beforeAll, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { firstTexts } from '#i18n/languages.ts';
import '#ui/styles/styles.css';
import { parseSummaryDocumentReply } from '../documents/documentReply.ts';
import { type EditDescriptor, SummaryFieldEditContext } from './contexts.ts';
import { SummaryDocumentCard } from './SummaryDocumentCard.tsx';

beforeAll(() => firstTexts);

const summaryOf = (templates: object[]) =>
  parseSummaryDocumentReply({ document: { documentId: 'd', revision: '1', templates } });

const topics = (templateId: string, summary = 'Beans') => ({
  templateId,
  title: templateId,
  topicsTemplate: { topics: [{ title: 'Garden', summary }] },
});

const sectionOrder = (place: HTMLElement) =>
  [...place.querySelectorAll<HTMLElement>('[data-section-id]')].map(
    ({ dataset }) => `${dataset.sectionIndex} ${dataset.sectionId}`,
  );

test('one column begins with what is to be done and what was decided', () => {
  const document = summaryOf([
    topics('topics'),
    { templateId: 'graph', knowledgeGraphTemplate: {} },
    { templateId: 'todo', todoTemplate: {} },
    { templateId: 'decisions', decisionsTemplate: {} },
  ]);
  const place = renderElement(<SummaryDocumentCard document={document} layout="single" />);
  expect(sectionOrder(place)).toEqual(['0 todo', '1 decisions', '2 topics']);
});

test('a long summary begins with what the window shows, and is whole soon after', async () => {
  const document = summaryOf(Array.from({ length: 30 }, (_, index) => topics(`${index}`)));
  const place = renderElement(<SummaryDocumentCard document={document} layout="single" />);
  const sections = place.getElementsByTagName('section');
  const first = sections.length;
  expect(sections[first - 1]!.getBoundingClientRect().bottom).toBeGreaterThan(innerHeight);
  expect(first).toBeLessThan(30);
  await expect.poll(() => sections.length).toBe(30);
});

test('a tick asks for the other status, and a foreign address leads nowhere', async () => {
  const asked: string[][] = [];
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
      onTaskStatusChange={(...change) => asked.push(change)}
    />
  );
  const place = renderElement(card());
  const boxes = page.getByRole('button', { name: 'Done' });
  await boxes.nth(0).click();
  await boxes.nth(1).click();
  expect(asked).toEqual([
    ['todo', 'a', 'pending'],
    ['todo', 'b', 'completed'],
  ]);
  expect([...place.querySelectorAll('a')].map(({ href }) => href)).toEqual([
    'https://board.example/1',
  ]);
  const later = renderElement(card('a'));
  const [busy, free] = later.querySelectorAll<HTMLElement>('[aria-pressed]');
  busy!.focus();
  busy!.click();
  free!.click();
  expect(asked.slice(2)).toEqual([['todo', 'b', 'completed']]);
  expect(document.activeElement).toBe(busy);
});

test('every text that can be edited tells where it is stored', () => {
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
  const collect = (descriptor: EditDescriptor, content: ReactNode) => {
    found.push(descriptor);
    return content;
  };
  renderElement(
    <SummaryFieldEditContext value={collect}>
      <SummaryDocumentCard document={document} />
    </SummaryFieldEditContext>,
  );
  const stored = Object.assign({}, ...document.sections.map((each) => each.template_json));
  const textAt = (path: EditDescriptor['path']) =>
    path.reduce<unknown>((value, step) => (value as Record<string, unknown>)?.[step], stored);
  const texts = new Map(found.map(({ path, text }) => [JSON.stringify(path), text]));
  expect(texts.size).toBe(14);
  for (const [path, text] of texts) expect([path, textAt(JSON.parse(path))]).toEqual([path, text]);
  expect(found.filter(({ mirrorTitle }) => mirrorTitle).map(({ text }) => text)).toContain(
    'Saturdays',
  );
});

test('the entry that was pressed stays lit on the way to its section, and there', async () => {
  const document = summaryOf(['First', 'Second', 'Third', 'Fourth'].map((id) => topics(id)));
  const place = renderElement(
    // The page scrolls below a head of its own.
    <div style={{ marginTop: 150, height: 400, overflow: 'auto' }}>
      <div style={{ paddingBottom: 2000 }}>
        <SummaryDocumentCard document={document} layout="single" showTableOfContents />
      </div>
    </div>,
  );
  const scroller = place.firstElementChild!;
  for (const section of place.querySelectorAll<HTMLElement>('[data-section-id]'))
    section.style.minHeight = '200px';
  const lit = () => place.querySelector('[aria-current="location"]')?.textContent;
  const seen = new Set<string | undefined>();
  const arrival = new Promise((resolve) => scroller.addEventListener('scrollend', resolve));
  scroller.addEventListener('scroll', () => seen.add(lit()));
  const contents = page.getByRole('navigation');
  // By itself: whoever moves the pointer there may scroll the page before.
  (contents.getByRole('button', { name: 'Fourth' }).element() as HTMLElement).click();
  await arrival;
  expect(scroller.scrollTop).toBeGreaterThan(200);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([...seen, lit()]).toEqual(['Fourth', 'Fourth']);
  scroller.scrollTo({ top: 0, behavior: 'instant' });
  await expect.poll(lit).toBe('First');
});
