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
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';

/** What the assistant remembers of each user, by the user's id. */
const memoriesOf = (state: State) => new Shelf(state, 'assistant_memory', MemorySchema);

export const memoryOf = (state: State, uid: number) =>
  memoriesOf(state).find(uid, uid) ?? create(MemorySchema, { enabled: true, version: '1' });

function put(state: State, uid: number, changes: MessageInitShape<typeof MemorySchema>) {
  const current = memoryOf(state, uid);
  const version = String(Number(current.version) + 1);
  const next = create(MemorySchema, { ...current, ...changes, $typeName: undefined, version });
  return memoriesOf(state).put(uid, uid, next);
}

const newEntry = (text: string, about = {}) =>
  create(MemoryEntrySchema, {
    entryId: randomUUID(),
    text,
    updatedAt: timestampNow(),
    ...about,
  });

/** Learns something in a conversation. */
export function remember(state: State, uid: number, text: string) {
  const { entries } = memoryOf(state, uid);
  put(state, uid, { entries: [...entries, newEntry(text, { fromConversation: true })] });
}

export const memory: Family = ({ state }) => {
  /** Refuses a change of what has changed since the caller read it. */
  function expectVersion(uid: number, version: unknown) {
    if (version !== memoryOf(state, uid).version) {
      throw new Refusal(409, 'ASSISTANT_MEMORY_CHANGED', 'The memory has changed meanwhile');
    }
  }

  const change = (uid: number, changes: MessageInitShape<typeof MemorySchema>) =>
    reply(MemorySchema, put(state, uid, changes));

  function enable(asked: Asked) {
    const { version, enabled } = read(SetMemoryEnabledRequestSchema, asked);
    expectVersion(asked.uid, version);
    return change(asked.uid, { enabled });
  }

  function save(asked: Asked) {
    const { version, entryId, text } = read(SaveMemoryEntryRequestSchema, asked);
    expectVersion(asked.uid, version);
    const { entries } = memoryOf(state, asked.uid);
    const rewritten = entries.map((entry) =>
      entry.entryId === entryId ? newEntry(text, { entryId }) : entry,
    );
    return change(asked.uid, { entries: entryId ? rewritten : [...entries, newEntry(text)] });
  }

  function remove({ uid, params, body }: Asked) {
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
