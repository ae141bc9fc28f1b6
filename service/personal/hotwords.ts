import { randomUUID } from 'node:crypto';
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
import type { Asked, Family } from '../ground/calls.ts';
import { asNew, getUnchanged, withChanges } from '../ground/etags.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';

const staleCode = 'USER_HOTWORD_ETAG_MISMATCH';

export const hotwordsOf = (state: State) => new Shelf(state, 'user_hotword', HotwordSchema);

/** Files a new word; one that names a person goes with that person's name. */
export function addHotword(state: State, uid: number, phrase: string, linkedRelationId?: string) {
  const about = { phrase, linkedRelationId };
  const hotword = create(HotwordSchema, { ...asNew(), ...about, hotwordId: randomUUID() });
  return hotwordsOf(state).put(uid, hotword.hotwordId, hotword);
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
    const current = getUnchanged(shelf, asked, expectedEtag, staleCode);
    const hotword = shelf.put(asked.uid, current.hotwordId, withChanges(current, { phrase }));
    return reply(HotwordResponseSchema, { hotword });
  }

  function remove(asked: Asked) {
    const { expectedEtag } = read(DeleteHotwordRequestSchema, asked);
    const { hotwordId } = getUnchanged(shelf, asked, expectedEtag, staleCode);
    shelf.delete(asked.uid, hotwordId);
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
