/*
 * Keeps each user's list of phrases and answers the requests that list, add, read, change and
 * delete them. All records live in one collection in the shared state, filed under the user's id
 * and the hotword's own id. The handlers that change or delete a record check its etag before they
 * write. `addHotword` stands outside the controller because other code, such as the acceptance of
 * suggestions, adds phrases without a request for hotwords.
 */
import { randomUUID } from 'node:crypto';
import { hotwordPhraseKey } from '#models/speakers/hotword.ts';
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
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { asNew, getUnchanged, withChanges } from '../core/etags.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

const staleCode = 'USER_HOTWORD_ETAG_MISMATCH';

export const hotwordsOf = (state: State) => new Collection(state, 'user_hotword', HotwordSchema);

/**
 * Stores a hotword, or returns the existing one. For a person's name, always stores a new hotword, because it is
 * deleted together with the name.
 */
export function addHotword(state: State, uid: number, phrase: string, linkedRelationId?: string) {
  const collection = hotwordsOf(state);
  const key = hotwordPhraseKey(phrase);
  // Phrases are compared by key, not by spelling, and only within this user's list.
  const existing = collection.of(uid).find((each) => hotwordPhraseKey(each.phrase) === key);
  // A repeated phrase gets the stored record back, with its id and its stored spelling. With a
  // relation id the match is ignored, so the same phrase may be stored more than once.
  if (existing && !linkedRelationId) return existing;
  const fields = { phrase, linkedRelationId };
  // The id comes last, so nothing spread before it can replace it. It is also the key under which
  // `put` files the record.
  const hotword = create(HotwordSchema, { ...asNew(), ...fields, hotwordId: randomUUID() });
  return collection.put(uid, hotword.hotwordId, hotword);
}

/** Handles requests for hotwords, which are names and terms that speech recognition should expect. */
export const hotwords: Controller = ({ state }) => {
  const collection = hotwordsOf(state);

  function list(call: ApiRequest) {
    const { page: pageRequest } = read(ListHotwordsRequestSchema, call);
    const { page, pageInfo } = cursorPage(collection.of(call.uid), pageRequest);
    return reply(ListHotwordsResponseSchema, { hotwords: page, pageInfo });
  }

  function add(call: ApiRequest) {
    const { phrase } = read(CreateHotwordRequestSchema, call);
    return reply(HotwordResponseSchema, { hotword: addHotword(state, call.uid, phrase) });
  }

  function change(call: ApiRequest) {
    const { phrase, expectedEtag } = read(UpdateHotwordRequestSchema, call);
    // The new version is built from the record that passed the etag check, so this must come
    // before the write.
    const current = getUnchanged(collection, call, expectedEtag, staleCode);
    const hotword = collection.put(call.uid, current.hotwordId, withChanges(current, { phrase }));
    return reply(HotwordResponseSchema, { hotword });
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteHotwordRequestSchema, call);
    const { hotwordId } = getUnchanged(collection, call, expectedEtag, staleCode);
    collection.delete(call.uid, hotwordId);
    return { body: {} };
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(HotwordResponseSchema, { hotword: collection.get(uid, params.id!) });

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
