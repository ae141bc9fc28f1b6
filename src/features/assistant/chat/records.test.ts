/*
 * Feeds JSON through the generated schemas into the mappers of the chat and checks the records
 * that come out. The cases concentrate on incomplete or odd replies. Some of these get a default,
 * such as a missing tool status, and others must throw, such as an artifact without an id.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { ProfileChatArtifactVersionSchema } from '#schema/vorlane/profile/v1/chat_artifact_pb.ts';
import { GetProfileChatSessionMessagesResponseSchema } from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import { ChatStarterBatchSchema } from '#schema/vorlane/profile/v1/chat_starter_pb.ts';
import {
  ProfileChatToolCallSchema,
  ProfileChatToolProposalSchema,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import { mapArtifactVersion } from '#features/assistant/artifacts/artifactVersion.ts';
import { mapChatSessionMessages } from './threads/message.ts';
import { mapProfileChatToolCall, mapToolProposal } from './records.ts';
import { mapChatStarterBatch } from './starters.ts';

const readMessage = (json: object) =>
  mapChatSessionMessages(
    fromJson(GetProfileChatSessionMessagesResponseSchema, { messages: [json] }),
  ).items[0];

test('leaves out text that only the assistant should read', () => {
  // Of these four parts, only the image and the moment may remain. `toMatchObject` also compares
  // the length of arrays, so an extra entry would fail the test.
  const inputContent = [
    { contextOnly: true, inputText: 'The page says …' },
    { inputImage: { assetId: '5' } },
    { momentReference: { momentId: '6' } },
    {},
  ];
  expect(readMessage({ role: 1, inputContent })).toMatchObject({
    role: 'user',
    status: undefined,
    input_content: [
      { type: 'image', asset_id: 5 },
      { type: 'moment', moment_id: 6 },
    ],
  });
  expect(readMessage({ status: 1 })).toMatchObject({ role: 'assistant', status: 'stopped' });
  expect(() => readMessage({ artifacts: [{}] })).toThrow('without artifact_id');
  // This revision is 2^53 + 1, which a JavaScript number can't hold exactly, so it must be
  // rejected instead of rounded.
  expect(() =>
    readMessage({ artifacts: [{ artifactId: 'a', revision: '9007199254740993' }] }),
  ).toThrow('profile chat artifact revision');
});

test('reads the status of tool calls and proposals', () => {
  const call = (json: object) => mapProfileChatToolCall(fromJson(ProfileChatToolCallSchema, json));
  // An unset status falls back to 'started', and an empty list of paths becomes undefined.
  expect(call({})).toMatchObject({ status: 'started', paths: undefined });
  expect(call({ status: 3, paths: ['b', 'a'] })).toMatchObject({
    status: 'failed',
    paths: ['b', 'a'],
  });
  // 99 has no name in the enum, so the mapper falls back to 'pending'. Missing arguments become an
  // empty object.
  const proposal = fromJson(ProfileChatToolProposalSchema, { status: 99 });
  expect(mapToolProposal(proposal)).toMatchObject({ status: 'pending', arguments: {} });
});

const createdAt = '2026-03-05T09:00:00Z';

// Each row lacks what the next one has, so the expected messages also fix the order of the checks:
// revision, editor, creation time.
test.each([
  [{ revision: 0, editor: 'system' }, 'revision missing'],
  [{ revision: 1, editor: 'system' }, 'editor system'],
  [{ revision: 1, editor: 'user' }, 'created_at missing'],
])('rejects an incomplete version: %j', (json, problem) => {
  const read = (more = {}) =>
    mapArtifactVersion(fromJson(ProfileChatArtifactVersionSchema, { ...json, ...more }));
  expect(read).toThrow(problem);
  // The same JSON is accepted once all three fields are valid, so nothing else in it caused the
  // error.
  expect(read({ revision: 1, editor: 'user', createdAt })).toMatchObject({ revision: 1 });
});

/** Returns a function that reads a batch of questions with the given lengths. */
const offer = (lengths: number[], changes: object = {}) => {
  // Each emoji takes two UTF-16 units, so 22 of them have a `length` of 44. The batch passes only
  // if the mapper counts characters instead of units. Different lengths also make the questions
  // different.
  const items = lengths.map((length, id) => ({ id: `${id}`, question: '🙂'.repeat(length) }));
  const batch = { batchId: 'b', state: 'ready', items, ...changes };
  return () => mapChatStarterBatch(fromJson(ChatStarterBatchSchema, batch));
};

test('accepts only batches of four different questions with 8 to 22 characters', () => {
  expect(offer([8, 22, 9, 10])().items).toHaveLength(4);
  expect(offer([8, 22, 9])).toThrow('Invalid chat starter batch');
  expect(offer([8, 22, 9, 10], { state: 'done' })).toThrow('Invalid chat starter batch');
  // Seven emoji are 14 units, which would be long enough if units were counted.
  expect(offer([8, 22, 9, 7])).toThrow('Invalid chat starter question');
  expect(offer([8, 22, 9, 23])).toThrow('Invalid chat starter question');
  // The question has 13 characters, a valid length, so only the repetition can be the problem.
  // `items` in the changes replaces the empty list made from the lengths.
  const twice = { id: '1', question: 'What is next?' };
  expect(offer([], { items: [twice, twice, twice, twice] })).toThrow(
    'Invalid chat starter question',
  );
});
