/*
 * Checks the form of a section from JSON to fields, through an edit, and back to JSON. Most tests
 * enter one value with `edit` or `change` and compare the saved section, while others look only at
 * the fields offered. Some also pass the result to mapSummaryTemplate, to see what the page would
 * show. Sections are written as JSON without default values, so a text that was cleared to an
 * empty string is absent from the expected objects.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  type SummarizeTemplate,
  SummarizeTemplateSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson, toJson } from '#schema/runtime.ts';
import { mapSummaryTemplate } from '#models/summary/document.ts';
import { editsWithWords, withoutEmptied } from './emptied.ts';
import { setTemplateFieldValue } from './setTemplateFieldValue.ts';
import type { TemplateFormField } from './formField.ts';
import { templateFormFields } from './templateFields.ts';

// The time zone that one test stubs must not reach the tests after it.
afterEach(() => void vi.unstubAllEnvs());

const read = (json: object) => fromJson(SummarizeTemplateSchema, json);

/**
 * Unlike valuesIn, this keeps the groups, each before its children, so that tests can check their
 * names too.
 */
const flat = (fields: TemplateFormField[]): TemplateFormField[] =>
  fields.flatMap((field) => [field, ...flat(field.children ?? [])]);

/** Returns the last part of the key and the value of each field that isn't a group. */
const entries = (json: object) =>
  flat(templateFormFields(read(json)))
    .filter(({ kind }) => kind !== 'group')
    .map(({ key, value }) => [key.split('.').slice(2).join('.'), value]);

const toJsonOf = (template: SummarizeTemplate) => toJson(SummarizeTemplateSchema, template);

/**
 * Enters a value into a field. `done` is what the "Done" button saves. `left` is what is saved if the user leaves the
 * form in any other way.
 */
function edit(json: object, key: string, value: string) {
  const template = read(json);
  const opened = templateFormFields(template);
  // Takes the first field whose key ends this way, so a short ending such as `title` would find
  // the title of the section. An ending that matches nothing makes the edit fail.
  const edits = [{ field: flat(opened).find((each) => each.key.endsWith(key))!, value }];
  const changed = setTemplateFieldValue(template, edits[0]!);
  const fields = templateFormFields(changed);
  const kept = editsWithWords(edits, fields, opened);
  // The kept edits are applied to the template as it was read. This works because
  // setTemplateFieldValue changes a clone and leaves its argument alone.
  return {
    done: toJsonOf(withoutEmptied(changed, fields, opened)),
    left: toJsonOf(kept.reduce(setTemplateFieldValue, template)),
  };
}
const change = (...entered: Parameters<typeof edit>) => edit(...entered).done;

/**
 * Stands for any annotation. The tests that use it check only whether it is still there after an
 * edit.
 */
const mentions = { text: 'x', speakerMentions: [{ speakerId: 'ana' }] };
/**
 * The assignee is stored twice, as a plain name and as a speaker with an id, so a new name has to
 * reach both.
 */
const todo = {
  templateId: 'todo',
  title: 'To do',
  todoTemplate: {
    tasks: [
      {
        taskId: 'one',
        title: 'Call',
        status: 'TASK_STATUS_PENDING',
        dueAt: '2026-05-01T08:00:00Z',
        assigneeDisplayName: 'Ana',
        assigneeSpeaker: { speakerId: 'ana', displayName: 'Ana' },
        annotatedTitle: mentions,
        sources: [{ text: 'call' }],
      },
    ],
  },
};

test('offers what the user may change, and neither ids nor evidence', () => {
  const names = flat(templateFormFields(read(todo))).map(({ name }) => name);
  // These are the section title, the group for the list, the group for its first entry, and the
  // title of that task.
  expect(names.slice(0, 4)).toEqual(['title', 'tasks', 'tasks', 'title']);
  // The task has no content, but a field for it is offered all the same, so that the user can add
  // some.
  expect(names).toEqual(expect.arrayContaining(['content', 'status', 'dueAt']));
  for (const hidden of ['taskId', 'sources', 'annotatedTitle', 'externalTask', 'assigneeSpeaker'])
    expect(names).not.toContain(hidden);
});

test('removes the ids of a speaker when the user changes the name', () => {
  const changed = change(todo, 'tasks.0.assigneeDisplayName', 'Ben') as typeof todo;
  expect(changed.todoTemplate.tasks[0]).toMatchObject({
    assigneeDisplayName: 'Ben',
    assigneeSpeaker: { displayName: 'Ben' },
  });
  // The map still calls this speaker Ana. If the id had stayed in the task, the page would show
  // Ana instead of Ben.
  expect(mapSummaryTemplate(read(changed), 0, new Map([['ana', 'Ana']]))).toMatchObject({
    tasks: [{ assignee: 'Ben' }],
  });
  // Here the name belongs to the speaker message itself, not to a message around it. The exact
  // comparison shows that the id is gone.
  const speakers = {
    speakersTemplate: { speakers: [{ speaker: { speakerId: 'ana', displayName: 'Ana' } }] },
  };
  expect(change(speakers, 'speaker.displayName', 'Ben')).toEqual({
    speakersTemplate: { speakers: [{ speaker: { displayName: 'Ben' } }] },
  });
});

test('removes the mentions of an edited text, unsets a cleared date, and reads dates in local time', () => {
  const task = (key: string, value: string) =>
    (change(todo, `tasks.0.${key}`, value) as typeof todo).todoTemplate.tasks[0]!;
  expect(task('title', 'Write').annotatedTitle).toBeUndefined();
  expect(task('dueAt', '').dueAt).toBeUndefined();
  // Months count from 0 in this constructor, so 6 is July, as in the text that was entered.
  expect(new Date(task('dueAt', '2026-07-04T09:30').dueAt)).toEqual(new Date(2026, 6, 4, 9, 30));
  // The form holds enum values as numbers in text, while the JSON has their names.
  expect(task('status', '3').status).not.toBe('TASK_STATUS_PENDING');
});

test.each(['Europe/Berlin', 'Asia/Tokyo'])(
  'keeps the time while the user types the digits of a year in %s',
  (zone) => {
    vi.stubEnv('TZ', zone);
    // These are the years that a date input passes through while 2027 is typed. The field is
    // filled from the stored time after each digit, so a shift in an early year would disturb the
    // typing.
    for (const year of ['0002', '0020', '0202', '2027']) {
      const typed = `${year}-05-01T09:30`;
      expect(entries(change(todo, 'tasks.0.dueAt', typed))).toContainEqual(['0.dueAt', typed]);
    }
  },
);

test('lets the user answer an open question', () => {
  const open = { questionsTemplate: { questions: [{ question: 'When?', open: true }] } };
  expect(entries(open)).toContainEqual(['0.answered.answer', '']);
  // Storing the answer sets the other member of the same `oneof` group, so `open` disappears
  // without being cleared.
  expect(change(open, 'answered.answer', 'Now')).toEqual({
    questionsTemplate: { questions: [{ question: 'When?', answered: { answer: 'Now' } }] },
  });
});

/**
 * The question has no answer yet, so the kind of field can only come from its type.
 */
const practice = (type: string) => ({
  practiceTemplate: {
    items: [{ type: `PRACTICE_ITEM_TYPE_${type}`, options: [{ optionId: 'a', content: 'A' }] }],
  },
});

test.each([
  ['SINGLE_CHOICE', { kind: 'choices', multiple: false, options: [{ value: 'a', name: 'A' }] }],
  ['MULTIPLE_CHOICE', { kind: 'choices', multiple: true }],
  ['SHORT_ANSWER', { kind: 'text', name: 'answer' }],
])('offers the right kind of answer for a practice question of type %s', (type, expected) => {
  const fields = flat(templateFormFields(read(practice(type))));
  const answers = fields.filter(({ name }) => name === 'correctOptionIds' || name === 'answer');
  // The possible answers share a `oneof` group, and only the one that fits the type may appear.
  expect(answers).toHaveLength(1);
  expect(answers[0]).toMatchObject(expected);
});

test('offers a field for each cell of a table, including missing cells', () => {
  const table = {
    tableTemplate: {
      columns: [
        { columnId: 'a', title: 'Name' },
        { columnId: 'b', title: 'Price' },
      ],
      rows: [{ cells: { a: 'Saw', old: 'x' }, annotatedCells: { a: mentions } }],
    },
  };
  const cells = flat(templateFormFields(read(table))).filter(({ name }) => name === 'cell');
  // Column b has no cell and gives an empty field. The cell `old` has no column, so it comes last
  // and has no label.
  expect(cells.map(({ label, value }) => [label, value])).toEqual([
    ['Name', 'Saw'],
    ['Price', ''],
    [undefined, 'x'],
  ]);
  // An edit of cell b must leave the annotation of cell a alone.
  expect(change(table, 'cells.b', '3')).toMatchObject({
    tableTemplate: { rows: [{ cells: { a: 'Saw', b: '3', old: 'x' }, annotatedCells: { a: {} } }] },
  });
  // The edited cell had the only annotation, and an empty map is left out of the JSON.
  expect(change(table, 'cells.a', 'Axe')).not.toHaveProperty('tableTemplate.rows.0.annotatedCells');
});

test('updates the full text of an outline when an item changes', () => {
  const outline = {
    fullContentTemplate: {
      fullContent: 'old',
      sections: [{ title: 'One', items: [{ text: 'a' }, { text: 'b' }] }],
    },
  };
  const names = flat(templateFormFields(read(outline))).map(({ name }) => name);
  expect(names).toContain('assigneeHint');
  // The page shows only the hint, so a name in another field would be lost.
  for (const hidden of ['fullContent', 'displayName']) expect(names).not.toContain(hidden);
  // The text is put together from the group title and both items, one per line, and nothing of
  // `old` remains.
  expect(change(outline, 'items.1.text', 'c')).toMatchObject({
    fullContentTemplate: { fullContent: 'One\na\nc' },
  });
});

test('shows the current names of speakers, and does not store them', () => {
  // The mention covers the name at the start of the title: `Speaker 1` has a length of 9.
  const named = (name: string) => ({
    todoTemplate: {
      tasks: [
        {
          title: `${name} calls`,
          content: 'At noon',
          annotatedTitle: {
            text: `${name} calls`,
            speakerMentions: [{ range: { length: `${name.length}` }, speakerId: 'one' }],
          },
          assigneeDisplayName: name,
          assigneeSpeaker: { speakerId: 'one', displayName: name },
        },
      ],
    },
  });
  const stored = read(named('Speaker 1'));
  const fields = flat(templateFormFields(stored, new Map([['one', 'Anna']])));
  const valueOf = (end: string) => fields.find(({ key }) => key.endsWith(end))?.value;
  expect(valueOf('0.title')).toBe('Anna calls');
  expect(valueOf('assigneeDisplayName')).toBe('Anna');
  const content = fields.find(({ name }) => name === 'content')!;
  const { todoTemplate } = named('Speaker 1');
  // Only the content was edited. The title and the assignee must still be stored as Speaker 1,
  // although the form showed Anna.
  expect(toJsonOf(setTemplateFieldValue(stored, { field: content, value: 'At one' }))).toEqual({
    todoTemplate: { tasks: [{ ...todoTemplate.tasks[0], content: 'At one' }] },
  });
});

test('keeps the names of speakers in the other lines of a list when one line is changed or removed', () => {
  // All three lines begin with `Speaker 1`, so the same range of 9 characters fits each of them.
  const line = (text: string) => ({
    text,
    speakerMentions: [{ range: { length: '9' }, speakerId: 'one' }],
  });
  const lines = ['Speaker 1 starts', 'Speaker 1 asks', 'Speaker 1 ends'];
  const chapters = {
    chaptersTemplate: { chapters: [{ keyPoints: lines, annotatedKeyPoints: lines.map(line) }] },
  };
  const shown = (value: string) => {
    const section = read(change(chapters, 'keyPoints.1', value) as object);
    return mapSummaryTemplate(section, 0, new Map([['one', 'Anna']]));
  };
  const keyPoints = ['Anna starts', 'Anna ends'];
  // The annotations are matched to lines by position and have to move up with them. Otherwise the
  // last line would meet the blank annotation of the cleared one and keep its stored name.
  expect(shown('')).toMatchObject({ chapters: [{ key_points: keyPoints }] });
  expect(shown('He asks')).toMatchObject({
    chapters: [{ key_points: keyPoints.toSpliced(1, 0, 'He asks') }],
  });
});

const outline = { fullContent: 'a', sections: [{ items: [{ text: 'a' }] }] };
const flow = (node: object) => ({
  flowchartTemplate: {
    nodes: [
      { id: 'a', ...node },
      { id: 'b', title: 'End' },
    ],
  },
});
/**
 * Without an argument, `rows` is undefined, which the comparison treats as absent.
 */
const offers = (rows?: object[]) => ({
  tableTemplate: { columns: [{ columnId: 'a', title: 'Price' }], rows },
});

// The last value of each case replaces the template member of the section and leaves the rest,
// such as the title, as it was. Leaving the form must give back the section unchanged. The empty
// second chapter shows that an entry without words from the start is not removed.
test.each([
  ['a task of which only the assignee is left', todo, 'tasks.0.title', { todoTemplate: {} }],
  [
    'one of several lines',
    { chaptersTemplate: { chapters: [{ title: 'One', keyPoints: ['a', 'b'] }, {}] } },
    'keyPoints.0',
    { chaptersTemplate: { chapters: [{ title: 'One', keyPoints: ['b'] }, {}] } },
  ],
  [
    'a whole outline',
    { fullContentTemplate: outline },
    'items.0.text',
    { fullContentTemplate: {} },
  ],
  [
    'a main text',
    { fullContentTemplate: { fullContent: 'a' } },
    'fullContent',
    { fullContentTemplate: {} },
  ],
  ['a table row, but not the column titles', offers([{ cells: { a: '3' } }]), 'cells.a', offers()],
  [
    'but no node of a flowchart, because arrows may lead to it',
    flow({ title: 'Start' }),
    'nodes.0.title',
    flow({}),
  ],
])('removes emptied entries only with the "Done" button: %s', (_, section, key, done) =>
  expect(edit(section, key, '')).toEqual({ done: { ...section, ...done }, left: section }),
);

// The objective is not an entry of a list, so there is nothing to remove around it, and both ways
// of saving store the empty text.
test('saves a cleared objective, and keeps the participants of the meeting', () => {
  const meeting = (objective?: string) => ({
    meetingOverviewTemplate: { objective, participants: [{ displayName: 'Sam' }] },
  });
  const saved = toJsonOf(read(meeting()));
  expect(edit(meeting('Find out'), 'objective', '')).toEqual({ done: saved, left: saved });
});

test('offers the length of a meeting in minutes', () => {
  const meeting = (durationMs: string) => ({ meetingOverviewTemplate: { durationMs } });
  const fields = templateFormFields(read(meeting('2700000')));
  expect(fields.find(({ name }) => name === 'durationMs')?.value).toBe('45');
  // 50 minutes times 60,000 gives 3,000,000 ms. The JSON has it as text because the member is a
  // wide integer.
  expect(change(meeting('2700000'), 'durationMs', '50')).toEqual(meeting('3000000'));
});

test('saves the other changes of an entry whose text was cleared', () => {
  const template = read(todo);
  const opened = templateFormFields(template);
  const edits = [
    ['title', ''],
    ['status', '3'],
  ].map(([name, value]) => ({
    field: flat(opened).find(({ key }) => key.endsWith(`tasks.0.${name}`))!,
    value: value!,
  }));
  const fields = templateFormFields(edits.reduce(setTemplateFieldValue, template));
  // The title was the only text of the task besides a name, so clearing it is not saved when the
  // user leaves. The new status is kept.
  expect(editsWithWords(edits, fields, opened)).toEqual([edits[1]]);
});

test('saves an emptied text if its entry has other texts', () => {
  const ideas = (title: string) => ({
    mindmapTemplate: { root: { children: [{ title, children: [{ title: 'b' }] }] } },
  });
  // The keys of both ideas end in `children.0.title`, and the edit takes the outer one. Its entry
  // still contains `b`, so the empty title is saved.
  expect(edit(ideas('a'), 'children.0.title', '').left).toEqual(toJsonOf(read(ideas(''))));
});
