/*
 * Checks how a summary message becomes the document that the page uses. Messages are built from
 * JSON with fromJson, so that fields which a case leaves out get the schema's defaults, and then
 * go through mapSummaryDocument. A table of cases covers the kinds of sections, and separate tests
 * cover numbering, emptied sections and the edited flag.
 */
import { expect, test } from 'vitest';
import { SummarizeDocumentSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import { t } from '#i18n/texts.ts';
import { mapSummaryDocument } from './document.ts';

/**
 * Speaker 'b' is an alias of 'a', so a reference to either of them must show as "Ann".
 */
const speakerMap = fromJson(RunSpeakerMapSchema, {
  speakers: [{ speakerId: 'a', displayName: 'Ann' }],
  speakerAliases: { aliases: [{ sourceSpeakerId: 'b', canonicalSpeakerId: 'a' }] },
});
/**
 * The range has a length but no start, so the mention covers the first character. In "X calls" it
 * replaces the "X", which gives "Ann calls".
 */
const mention = (speakerId: string, sourceSpeakerId = '') => ({
  range: { length: '1' },
  speakerId,
  sourceSpeakerId,
});
/**
 * Repeats the text that the annotation was made for. The annotation counts only if this equals the
 * plain text next to it: "X asks" with an annotation of "X asked" stays as it is.
 */
const annotated = (text: string) => ({ text, speakerMentions: [mention('a')] });
/**
 * The display name differs from the name in the speaker map on purpose of the check: the result
 * must show "Ann" and not "Speaker 1".
 */
const source = {
  text: 'I will',
  speaker: { speakerId: 'a', displayName: 'Speaker 1' },
  transcriptRange: { segmentId: 's1', startMs: '20', durationMs: '5' },
};

/** Reads a document with the template in the fourth place, and returns the template's section. */
const read = (template: object) => {
  // Three topics templates take the places 0 to 2, so the template under test has index 3. That is
  // why the expected fallback ids are 'topics-3' and 'tpl-3-row-0'. The fillers have no content
  // but stay in the result, since nobody has edited them; otherwise `sections[3]` would miss the
  // section.
  const templates = [...Array.from({ length: 3 }, () => ({ topicsTemplate: {} })), template];
  const document = fromJson(SummarizeDocumentSchema, { templates });
  return mapSummaryDocument(document, speakerMap).sections[3];
};

// Each case has a name, a template in JSON form and the part of the section that matters for it.
test.each<[string, object, object]>([
  [
    'a task with a title only',
    {
      todoTemplate: {
        tasks: [{ taskId: 'x' }, { title: 'X calls', annotatedTitle: annotated('X calls') }],
      },
    },
    {
      kind: 'todo',
      tasks: [
        { id: 'x' },
        { id: 'tpl-3-task-1', title: 'Ann calls', content: 'Ann calls', status: 'pending' },
      ],
    },
  ],
  [
    'a task that is assigned to a speaker',
    {
      todoTemplate: {
        tasks: [
          {
            assigneeSpeaker: { speakerId: 'b' },
            assigneeDisplayName: 'B',
            status: 'TASK_STATUS_IN_PROGRESS',
            sources: [source],
          },
        ],
      },
    },
    {
      tasks: [
        {
          assignee: 'Ann',
          speaker_text: { assignee: { mentions: [{ startOffset: 0, length: 3, speakerId: 'b' }] } },
          status: 'in_progress',
          sources: [
            { speaker: 'Ann', locator: { kind: 'transcript', segment_id: 's1', start_ms: 20 } },
          ],
        },
      ],
    },
  ],
  ['a section without an id', { topicsTemplate: {} }, { id: 'topics-3', origin: 'generated' }],
  [
    'an annotation of another text',
    { title: 'X asks', annotatedTitle: annotated('X asked'), topicsTemplate: {} },
    { title: 'X asks', speaker_text: undefined },
  ],
  [
    'annotations of list items',
    {
      templateId: 'c',
      title: 'X',
      annotatedTitle: annotated('X'),
      chaptersTemplate: {
        chapters: [{ keyPoints: ['one', 'X two'], annotatedKeyPoints: [{}, annotated('X two')] }],
      },
    },
    {
      id: 'c',
      title: 'Ann',
      speaker_text: { title: { text: 'X' } },
      chapters: [
        { key_points: ['one', 'Ann two'], speaker_text: { 'key_points/1': { text: 'X two' } } },
      ],
    },
  ],
  [
    'table cells',
    { tableTemplate: { rows: [{ cells: { c1: 'X' }, annotatedCells: { c1: annotated('X') } }] } },
    { rows: [{ id: 'tpl-3-row-0', cells: { c1: 'Ann' }, speaker_text: { 'cells/c1': {} } }] },
  ],
  [
    'times as timestamps or as text',
    {
      timelineTemplate: {
        events: [{ occurredAt: '2026-01-01T00:00:00Z' }, { timeText: 'X day' }, {}],
      },
    },
    {
      events: [
        { time: '2026-01-01T00:00:00.000Z', time_is_text: false },
        { time: 'X day', time_is_text: true },
        { time: undefined, time_is_text: false },
      ],
    },
  ],
  [
    'a graph without edges to missing nodes',
    {
      knowledgeGraphTemplate: {
        nodes: [
          { label: 'Speaker 1', speakerRef: { speakerId: 'a' } },
          { nodeId: 'n', label: 'Tea' },
        ],
        edges: [
          { fromNodeId: 'tpl-3-kg-0', toNodeId: 'n' },
          { fromNodeId: 'n', toNodeId: 'gone' },
        ],
      },
    },
    {
      nodes: [{ id: 'tpl-3-kg-0', label: 'Ann', type: 'topic' }, { label: 'Tea' }],
      edges: [{ from: 'tpl-3-kg-0', to: 'n', label: '' }],
    },
  ],
  [
    'a flowchart with edges to missing nodes',
    { flowchartTemplate: { edges: [{ fromNodeId: 'n', toNodeId: 'gone' }] } },
    { edges: [{ from: 'n', to: 'gone', label: undefined }] },
  ],
  [
    'every kind of answer',
    {
      needsReview: true,
      practiceTemplate: {
        items: [
          { choiceAnswer: { correctOptionIds: ['o'] } },
          { textAnswer: { answer: 'Yes' } },
          {},
        ],
      },
    },
    {
      items: [
        {
          answer: { kind: 'choice', correct_ids: ['o'] },
          type: 'short_answer',
          needs_review: true,
        },
        { answer: { kind: 'text', text: 'Yes' } },
        { answer: { kind: 'none' }, difficulty: undefined },
      ],
    },
  ],
  [
    'open and answered questions',
    { questionsTemplate: { questions: [{ open: true }, { answered: { answer: '' } }] } },
    { questions: [{ answer: undefined }, { answer: '' }] },
  ],
  [
    'a position without a speaker',
    { conflictsTemplate: { conflicts: [{ positions: [{}] }] } },
    { conflicts: [{ status: 'open', positions: [{ speaker: t('summary.speakerFallback') }] }] },
  ],
  ['a meeting without a duration', { meetingOverviewTemplate: {} }, { duration_ms: undefined }],
])('reads %s', (_, template, section) => {
  // Fields that a case doesn't list are not compared, but arrays must have the expected length. So
  // the graph case, which expects one edge, fails if the edge to 'gone' is kept.
  expect(read(template)).toMatchObject(section);
});

// Ids must come from the places in the message and not in the result. The mindmap is the only
// section left, yet it is 'mindmap-1', because the empty template before it had place 0.
test('leaves out an empty template, but numbers the other sections by their places', () => {
  const templates = [{}, { mindmapTemplate: { root: { title: 'Root', children: [{}] } } }];
  const document = fromJson(SummarizeDocumentSchema, { documentId: 'd', revision: '4', templates });
  // Called without a speaker map, which is optional. The revision arrives as the text '4' and must
  // come out as a number.
  expect(mapSummaryDocument(document)).toMatchObject({
    document_id: 'd',
    revision: 4,
    language: '',
    sections: [
      {
        id: 'mindmap-1',
        root: { title: 'Root', children: [{ title: '' }] },
        template_json: { mindmapTemplate: { root: { title: 'Root' } } },
      },
    ],
  });
});

// Runs the same sections through both origins, so that the origin alone explains the difference
// between the results.
test('leaves out sections that somebody has emptied, and keeps those that the service sends empty', () => {
  // The first three hold only things that don't count as content: a title, ids with edges between
  // them, and column headings. The others hold one thing each that does count. In `row` the
  // column's id is 'id', which must not be mistaken for a member of that name.
  const sections = {
    renamed: { title: 'New', todoTemplate: {} },
    flow: { flowchartTemplate: { nodes: [{ id: 'a' }], edges: [{ toNodeId: 'a' }] } },
    table: { tableTemplate: { columns: [{ columnId: 'id', title: 'Price' }], rows: [] } },
    row: { tableTemplate: { rows: [{ cells: { id: '3' } }] } },
    participants: {
      meetingOverviewTemplate: { participants: [{ speakerRef: { speakerId: 'a' } }] },
    },
    date: { meetingOverviewTemplate: { startedAt: '2026-12-31T10:00:00Z' } },
    length: { meetingOverviewTemplate: { durationMs: '60000' } },
  };
  // The keys of `sections` become template ids, so the returned ids tell which sections have
  // survived, in their order.
  const idsOf = (origin: string) => {
    const templates = Object.entries(sections).map(([templateId, section]) => ({
      templateId,
      origin: `TEMPLATE_ORIGIN_${origin}`,
      ...section,
    }));
    const document = fromJson(SummarizeDocumentSchema, { templates });
    return mapSummaryDocument(document).sections.map(({ id }) => id);
  };
  // A participant counts through the speaker's id alone, and the start and the duration count as
  // numbers that aren't zero.
  expect(idsOf('USER_EDITED')).toEqual(['row', 'participants', 'date', 'length']);
  // Generated sections stay even without content, so all seven are expected.
  expect(idsOf('GENERATED')).toEqual(Object.keys(sections));
});

const time = '2026-12-31T10:00:00Z';
// Every case is generated at the same time. An update at that very time is no edit, but one a
// second later is. The last case has an edited template without content: it is left out of the
// sections and must still mark the summary as edited.
test.each([
  ['without later changes', { updatedAt: time }, false],
  ['with a later change', { updatedAt: '2026-12-31T10:00:01Z' }, true],
  [
    'with an edited section',
    { updatedAt: time, templates: [{ origin: 'TEMPLATE_ORIGIN_USER_EDITED' }] },
    true,
  ],
])('knows whether a summary %s was edited', (_, about, expected) => {
  const document = fromJson(SummarizeDocumentSchema, { generatedAt: time, ...about });
  expect(mapSummaryDocument(document).is_edited).toBe(expected);
});
