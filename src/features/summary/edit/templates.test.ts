/*
 * Checks how text edits are written into a section's JSON. An edit names its text by a path of
 * members and indexes, and the edits travel as a JSON string. The cases cover what must change
 * together with a text: its speaker mentions, a title that repeats it, and the full text of an
 * outline. They also cover which edits are refused.
 */
import { expect, test } from 'vitest';
import { applyTemplateTextEdits } from './applyTemplateTextEdits.ts';
import { applyFullContentTextEdits, fullContentMarkdownTemplate } from './fullContentTemplates.ts';
import type { TextEdit } from './textEdits.ts';

const mentions = (text: string) => ({ text, speakerMentions: [{ speakerId: 'ana' }] });

/**
 * The first speaker has one annotation for each key point. The second has two key points but one
 * annotation, so the two lists can't be matched by index.
 */
const speakers = {
  templateId: 't',
  speakersTemplate: {
    speakers: [
      {
        summary: 'Old',
        annotatedSummary: mentions('Old'),
        keyPoints: ['one', 'two'],
        annotatedKeyPoints: [mentions('one'), mentions('two')],
      },
      { keyPoints: ['one', 'two'], annotatedKeyPoints: [mentions('one')] },
    ],
  },
};
const decisions = {
  decisionsTemplate: {
    decisions: [{ title: 'Go', content: 'Go', annotatedTitle: mentions('Go') }],
  },
};

/**
 * The limit is 20 unless `more` replaces it, which the length cases below rely on.
 */
const edit = (path: TextEdit['path'], text: string, more: Partial<TextEdit> = {}): string =>
  JSON.stringify([{ path, text, limit: 20, ...more }]);

const speaker = ['speakersTemplate', 'speakers', 0];
const decision = ['decisionsTemplate', 'decisions', 0];

// The text is also trimmed. `toEqual` treats an undefined member like a missing one, so either
// form of removal passes.
test('removes the speaker mentions of an edited text, and keeps those of other texts', () => {
  const summary = applyTemplateTextEdits(speakers, edit([...speaker, 'summary'], ' New '));
  expect(summary).toEqual({
    ...speakers,
    speakersTemplate: {
      speakers: [
        { ...speakers.speakersTemplate.speakers[0], summary: 'New', annotatedSummary: undefined },
        speakers.speakersTemplate.speakers[1],
      ],
    },
  });
});

// With lists of equal length, the edited entry loses its mentions and its neighbour keeps them.
// With unequal lengths, the whole annotated list is dropped.
test.each([
  [0, [{ text: 'new' }, mentions('two')]],
  [1, undefined],
])(
  'updates the speaker mentions when a key point of speaker %i is edited',
  (index, annotatedKeyPoints) => {
    const path = ['speakersTemplate', 'speakers', index, 'keyPoints', 0];
    const changed = applyTemplateTextEdits(speakers, edit(path, 'new')) as typeof speakers;
    const { keyPoints, ...others } = changed.speakersTemplate.speakers[index]!;
    expect(keyPoints).toEqual(['new', 'two']);
    expect(others.annotatedKeyPoints).toEqual(annotatedKeyPoints);
  },
);

// Title and content both start as "Go", and the edit names `content` alone. The title's annotation
// has to go as well, since it belongs to the old title.
test('changes the title of a decision, too, if both are the same text', () => {
  const value = edit([...decision, 'content'], 'Stay', { mirrorTitle: true });
  expect(applyTemplateTextEdits(decisions, value)).toEqual({
    decisionsTemplate: { decisions: [{ title: 'Stay', content: 'Stay' }] },
  });
});

// The refusals cover a text that is blank after trimming, one with 21 characters for a limit of
// 20, a path that leads into a string, and indexes past the end of a list.
test.each([
  [edit([...speaker, 'summary'], '  '), 'invalid summary text'],
  [edit([...speaker, 'summary'], '😀'.repeat(21)), 'invalid summary text'],
  [edit([...speaker, 'summary', 'text'], 'x'), 'invalid summary field'],
  [edit(['speakersTemplate', 'speakers', 7, 'summary'], 'x'), 'summary field is missing'],
  [edit([...speaker, 'keyPoints', 7], 'x'), 'summary item is missing'],
])('refuses %s with "%s"', (value, refusal) =>
  expect(() => applyTemplateTextEdits(speakers, value)).toThrow(refusal),
);

// Twenty emoji have a `length` of 40 in UTF-16 units, so this passes only if whole characters are
// counted.
test('accepts an empty text if it is optional, and counts an emoji as one character', () => {
  const apply =
    (text: string, optional = false) =>
    () =>
      applyTemplateTextEdits(speakers, edit([...speaker, 'summary'], text, { optional }));
  expect(apply('', true)).not.toThrow();
  expect(apply('😀'.repeat(20))).not.toThrow();
});

const outline = {
  fullContentTemplate: {
    fullContent: 'old',
    annotatedFullContent: mentions('old'),
    sections: [
      { title: 'One', items: [{ text: 'a' }, { text: 'b', annotatedText: mentions('b') }] },
      { title: 'Two', items: [{ text: 'c' }] },
    ],
  },
};

const group = ['fullContentTemplate', 'sections', 0];

// The second line of an item is indented by two spaces in the full text, so that it stays part of
// its Markdown list entry. The item itself keeps the plain line break.
test('rebuilds the full text of an outline when an item is edited, and keeps the groups', () => {
  const changed = applyFullContentTextEdits(
    outline,
    edit([...group, 'items', 1, 'text'], 'new\nline'),
  );
  expect(changed).toEqual({
    fullContentTemplate: {
      fullContent: '## One\n\n- a\n- new\n  line\n\n## Two\n\n- c',
      sections: [
        { title: 'One', items: [{ text: 'a' }, { text: 'new\nline' }] },
        outline.fullContentTemplate.sections[1],
      ],
    },
  });
  const missing = edit([...group, 'items', 9, 'text'], 'x');
  expect(() => applyFullContentTextEdits(outline, missing)).toThrow('summary field is missing');
  // Even without edits, a section of another kind is refused, because it has no full text to
  // rebuild.
  expect(() => applyFullContentTextEdits(decisions, '[]')).toThrow('required');
});

// The expected result has no `sections` member at all: the emptied list is left out when the
// section is written as JSON.
test('removes the groups when the whole text is replaced', () =>
  expect(fullContentMarkdownTemplate(outline, '# New')).toEqual({
    fullContentTemplate: { fullContent: '# New' },
  }));
