import { expect, test } from 'vitest';
import type { ProfileChatMessage } from './message.ts';
import { unstoredMessages } from './mergeHistory.ts';
import type { ChatMessageView } from './thread.ts';
import {
  chatInputOf,
  formatFileReferenceMarker,
  storedMessageViews,
  parseInputReferenceMarkers,
  recoverTurnState,
} from './storedMessages.ts';

const marker = formatFileReferenceMarker({ title: ' Plan\n(draft) ', id: 'd1' });

test.each([
  ['Look\n[记录: Monday]\n[图片: a.png]', 'Look', ['moment Monday', 'image a.png']],
  [`Look\n${marker}`, 'Look', ['file Plan (draft)']],
  ['[文件: a [1].txt]', '', ['file a [1].txt']],
  ['[记录: Monday]\nLook', '[记录: Monday]\nLook', []],
  ['Look ', 'Look ', []],
])('reads the attachments at the end of %j', (content, text, references) => {
  const read = parseInputReferenceMarkers(content);
  expect(read.text).toBe(text);
  expect(read.inputReferences.map(({ kind, title }) => `${kind} ${title}`)).toEqual(references);
});

const message = (about: Partial<ProfileChatMessage>): ProfileChatMessage => ({
  message_id: 'm',
  role: 'assistant',
  content: '',
  input_content: [],
  references: [],
  artifacts: [],
  tool_calls: [],
  ...about,
});

const question = message({
  message_id: 'q',
  role: 'user',
  content: 'Compare them\n[图片: Map]',
  input_content: [
    { type: 'text', text: 'Compare them' },
    { type: 'image', asset_id: 5 },
    { type: 'moment', moment_id: 6 },
  ],
});

test('restores a stored question with the titles of its attachments', () => {
  expect(chatInputOf(question)).toEqual({
    display_text: 'Compare them',
    content: question.input_content,
    input_references: [
      { kind: 'image', title: 'Map', asset_id: 5 },
      { kind: 'moment', title: '6', moment_id: 6 },
    ],
  });
});

test('lists a document that is named in the text as an attachment', () => {
  const text = 'Shorten it\n[文件: Plan (document_id: d)]';
  const asked = { ...question, content: text, input_content: [{ type: 'text' as const, text }] };
  expect(chatInputOf(asked)).toMatchObject({
    display_text: 'Shorten it',
    input_references: [{ kind: 'file', title: 'Plan' }],
  });
});

test('leaves out empty answers, except stopped ones', () => {
  const answers = [message({ status: 'completed' }), message({ status: 'stopped' }), message({})];
  expect(storedMessageViews(answers)).toMatchObject([{ status: 'stopped' }]);
});

test.each([
  ['stopped', { turn: { state: 'stopped', input: { display_text: 'Compare them' } } }],
  ['failed', { turn: { input: { display_text: 'Compare them' } }, failure: { remedy: 'retry' } }],
  ['completed', { turn: undefined, failure: undefined }],
] as const)('restores the last turn of a thread whose answer is %s', (status, state) => {
  expect(recoverTurnState([question, message({ status })])).toMatchObject(state);
  expect(recoverTurnState([message({ status })])).toMatchObject({ turn: undefined });
});

const view = (words: string, pending = false): ChatMessageView[] =>
  words.split(' ').map((text, index) => ({
    id: text,
    role: index % 2 ? 'assistant' : 'user',
    text,
    at: 0,
    pending: pending && index === words.split(' ').length - 1,
  }));

test.each([
  ['a1 b1', 'a1 b1 a2', false, 'a2'],
  ['a1 b1 a2 b2', 'a2 b2', false, ''],
  ['a1 b1 a2', 'a2 b2', false, 'b2'],
  ['go b1 x y', 'go b2', false, 'go b2'],
  ['a1 b1 a2 whole', 'a2 wh', true, ''],
])(
  'if the service has stored "%s" and the page shows "%s", finds the messages that are not stored yet',
  (kept, said, pending, left) => {
    const texts = unstoredMessages(view(said, pending), view(kept)).map(({ text }) => text);
    expect(texts.join(' ')).toBe(left);
  },
);
