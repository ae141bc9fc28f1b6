/*
 * Checks the decisions about proposals that depend on their arguments and status: whether
 * arguments satisfy a schema, whether a proposed note still lacks content, where an executed
 * action leads and how a command is quoted. The functions are called directly with small records,
 * so nothing is rendered.
 */
import type { JsonObject } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { argumentsSatisfySchema } from './argumentsSatisfySchema.ts';
import { awaitsMomentContent } from './momentDraft.ts';
import { proposalDestination } from './proposalDestination.ts';
import { scriptCommand } from './scriptCommand.ts';

/**
 * Starts from a pending, harmless note. The changes are spread last, so each test names only the
 * fields that matter to it.
 */
const proposal = (changes: Partial<ProfileChatToolProposal>): ProfileChatToolProposal => ({
  proposal_id: 'p',
  server: 'vorlane',
  tool: 'create_moment',
  summary: '',
  arguments: {},
  destructive: false,
  status: 'pending',
  ...changes,
});

// A blank title fails while an empty path passes, so blank text isn't judged alike for every
// field. The later rows check that nested objects, array items and allOf are followed too.
test.each<[JsonObject, JsonObject, boolean]>([
  [{ title: 'A' }, { required: ['title'] }, true],
  [{ title: ' ' }, { required: ['title'] }, false],
  [{ path: '' }, { required: ['path'] }, true],
  [{ path: ' a ' }, { required: ['path'], properties: { path: { minLength: 2 } } }, false],
  [{ content: null }, { required: ['content'] }, false],
  [{ content: { title: '' } }, { properties: { content: { required: ['title'] } } }, false],
  [{ content: 'text' }, { properties: { content: { type: 'object' } } }, false],
  [{ roles: [{}] }, { properties: { roles: { items: { required: ['type'] } } } }, false],
  [{ roles: ['a'] }, { properties: { roles: { items: { type: 'object' } } } }, false],
  [{ title: 'A' }, { allOf: [{ required: ['content'] }] }, false],
])('decides whether %j satisfies the schema %j: %s', (values, schema, complete) =>
  expect(argumentsSatisfySchema(values, schema)).toBe(complete),
);

// In the second row the asterisks are stripped first, and the rest is a heading, a colon and a
// placeholder. In the third row real text follows the placeholder, so the pattern, which must
// match to the end, fails. Sources count as content in the last row.
test.each<[JsonObject, boolean]>([
  [{}, true],
  [{ content: '**会议纪要**：待补充。' }, true],
  [{ content: '暂无内容，但是我们谈了潮汐' }, false],
  [{ content: '待补充', sources: [{ text: 'a' }] }, false],
])('decides whether a note with %j still lacks its content: %s', (values, waits) => {
  // The earlier note has content, so the result can only come from the newest one.
  const earlier = proposal({ arguments: { content: 'Tides' }, status: 'executed' });
  expect(awaitsMomentContent([earlier, proposal({ arguments: values })])).toBe(waits);
});

test('links to the result of an action only after it was executed, and never to something deleted', () => {
  // The id is text here and is converted to a number before it becomes part of the path.
  const note = proposal({ tool: 'vorlane_process_moment', arguments: { moment_id: '12' } });
  expect(proposalDestination(note)).toBeUndefined();
  expect(proposalDestination({ ...note, status: 'executed' })).toBe('/moments/12');
  const todo = proposal({ tool: 'create_user_todo', status: 'executed' });
  expect(proposalDestination(todo)).toBe('/profile?tab=actions');
  const deletion = proposal({ tool: 'delete_user_todo', status: 'executed' });
  expect(proposalDestination(deletion)).toBeUndefined();
});

test('quotes arguments of a command that are empty or contain spaces or quotes', () =>
  expect(
    scriptCommand({ interpreter: 'python3', script_path: 'run.py', args: ['a b', '', 3, `it's`] }),
  ).toBe(`python3 run.py "a b" "" 3 "it's"`));
