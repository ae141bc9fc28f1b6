import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateHotwordRequestSchema,
  DeleteHotwordRequestSchema,
  HotwordResponseSchema,
  HotwordSchema,
  ListHotwordsRequestSchema,
  ListHotwordsResponseSchema,
  UpdateHotwordRequestSchema,
} from '#schema/vorlane/profile/v1/hotword_pb.ts';
import type { Family } from '../ground/calls.ts';
import type { Asked } from '../ground/asked.ts';
import { expectEtag, nextEtag } from '../ground/etags.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';

const staleCode = 'USER_HOTWORD_ETAG_MISMATCH';

export const hotwordsOf = (state: State) => new Shelf(state, 'user_hotword', HotwordSchema);

export function addHotword(state: State, uid: number, phrase: string) {
  const now = timestampNow();
  const about = { hotwordId: randomUUID(), phrase, createdAt: now, updatedAt: now, etag: '1' };
  return hotwordsOf(state).put(uid, about.hotwordId, create(HotwordSchema, about));
}

/** Words of the user's own that speech recognition should know. */
export const hotwords: Family = ({ state }) => {
  const shelf = hotwordsOf(state);

  function list(asked: Asked) {
    const { page: wanted } = read(ListHotwordsRequestSchema, asked);
    const { page, pageInfo } = cursorPage(shelf.of(asked.uid), wanted);
    return reply(ListHotwordsResponseSchema, { hotwords: page, pageInfo });
  }

  function add(asked: Asked) {
    const { phrase } = read(CreateHotwordRequestSchema, asked);
    return reply(HotwordResponseSchema, { hotword: addHotword(state, asked.uid, phrase) });
  }

  function change(asked: Asked) {
    const { phrase, expectedEtag } = read(UpdateHotwordRequestSchema, asked);
    const current = shelf.get(asked.uid, asked.params.id!);
    expectEtag(current, expectedEtag, staleCode);
    const hotword = { ...current, phrase, updatedAt: timestampNow(), etag: nextEtag(current) };
    shelf.put(asked.uid, hotword.hotwordId, hotword);
    return reply(HotwordResponseSchema, { hotword });
  }

  function remove(asked: Asked) {
    const { expectedEtag } = read(DeleteHotwordRequestSchema, asked);
    expectEtag(shelf.get(asked.uid, asked.params.id!), expectedEtag, staleCode);
    shelf.delete(asked.uid, asked.params.id!);
    return { body: {} };
  }

  const get = ({ uid, params }: Asked) =>
    reply(HotwordResponseSchema, { hotword: shelf.get(uid, params.id!) });

  return {
    calls: [
      ['GET', '/users/me/hotwords', 'user', list],
      ['POST', '/users/me/hotwords', 'user', add],
      ['GET', '/users/me/hotwords/{id}', 'user', get],
      ['PUT', '/users/me/hotwords/{id}', 'user', change],
      ['DELETE', '/users/me/hotwords/{id}', 'user', remove],
    ],
  };
};
