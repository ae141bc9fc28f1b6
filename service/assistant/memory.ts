/*
 * Stores what the assistant remembers about each user and serves it to the client. Changes go
 * through `put`, which raises the version. The routes that write first compare the version sent by
 * the client with the stored one, while `remember` adds an entry without this check.
 */
import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  MemoryEntrySchema,
  MemorySchema,
  SaveMemoryEntryRequestSchema,
  SetMemoryEnabledRequestSchema,
} from '#schema/vorlane/assistant/v1/memory_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

/** The assistant's memory of each user, by user id. */
const memoriesOf = (state: State) => new Collection(state, 'assistant_memory', MemorySchema);

/**
 * A user with no stored memory gets an enabled, empty one with version '1'. It is stored only with
 * the first change.
 */
export const memoryOf = (state: State, uid: number) =>
  memoriesOf(state).find(uid, uid) ?? create(MemorySchema, { enabled: true, version: '1' });

function put(state: State, uid: number, changes: MessageInitShape<typeof MemorySchema>) {
  const current = memoryOf(state, uid);
  const version = String(Number(current.version) + 1);
  // Fields that `changes` doesn't name keep their values. The version stands last so that nothing
  // before it can override the raised one, such as '2' after '1'.
  const next = create(MemorySchema, { ...current, ...changes, $typeName: undefined, version });
  return memoriesOf(state).put(uid, uid, next);
}

const newEntry = (text: string, fields = {}) =>
  create(MemoryEntrySchema, {
    entryId: randomUUID(),
    text,
    updatedAt: timestampNow(),
    ...fields,
  });

/** Adds a memory that comes from a conversation. */
export function remember(state: State, uid: number, text: string) {
  // Doesn't look at `enabled`, so the caller has to, as planAnswer does. The raised version also
  // makes a client that read the memory earlier get a 409 on its next change.
  const { entries } = memoryOf(state, uid);
  put(state, uid, { entries: [...entries, newEntry(text, { fromConversation: true })] });
}

export const memory: Controller = ({ state }) => {
  /** Throws if the memory has changed since the caller read it. */
  function expectVersion(uid: number, version: unknown) {
    // Compares strictly with a string, so a missing version or the number 2 instead of '2' is
    // refused too.
    if (version !== memoryOf(state, uid).version) {
      throw new HttpError(
        409,
        'ASSISTANT_MEMORY_CHANGED',
        'The memory has changed since you read it',
      );
    }
  }

  const change = (uid: number, changes: MessageInitShape<typeof MemorySchema>) =>
    reply(MemorySchema, put(state, uid, changes));

  function enable(call: ApiRequest) {
    const { version, enabled } = read(SetMemoryEnabledRequestSchema, call);
    expectVersion(call.uid, version);
    return change(call.uid, { enabled });
  }

  function save(call: ApiRequest) {
    const { version, entryId, text } = read(SaveMemoryEntryRequestSchema, call);
    expectVersion(call.uid, version);
    const { entries } = memoryOf(state, call.uid);
    // A rewritten entry keeps its id and its place in the list but gets a new time, and
    // `fromConversation` isn't carried over. An unknown id changes no entry, yet the version still
    // rises.
    const rewritten = entries.map((entry) =>
      entry.entryId === entryId ? newEntry(text, { entryId }) : entry,
    );
    // An empty id means a new entry, which goes to the end.
    return change(call.uid, { entries: entryId ? rewritten : [...entries, newEntry(text)] });
  }

  function remove({ uid, params, body }: ApiRequest) {
    expectVersion(uid, body.version);
    const { entries } = memoryOf(state, uid);
    return change(uid, { entries: entries.filter(({ entryId }) => entryId !== params.id) });
  }

  return {
    calls: [
      ['GET', '/assistant/memory', 'user', ({ uid }) => reply(MemorySchema, memoryOf(state, uid))],
      ['POST', '/assistant/memory:setEnabled', 'user', enable],
      ['POST', '/assistant/memory/entries', 'user', save],
      ['DELETE', '/assistant/memory/entries/{id}', 'user', remove],
    ],
  };
};
