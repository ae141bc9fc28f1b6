/*
 * Handles the requests for knowledge entries, and lets other code add entries or detach them from
 * a deleted user. Requests for existing entries go through `seenBy`, which decides what a user may
 * see, so reading, changing and deleting follow the same rule. An entry is stored under its
 * creator's id and also carries this id in `creatorUserId`. Changing and deleting use that field
 * to find the place of the entry, so the two must stay equal.
 */
import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import { create } from '#schema/runtime.ts';
import {
  CreateKnowledgeRequestSchema,
  CreateKnowledgeResponseSchema,
  GetKnowledgeResponseSchema,
  type KnowledgeEntry,
  KnowledgeEntrySchema,
  KnowledgeVisibility,
  ListKnowledgeRequestSchema,
  ListKnowledgeResponseSchema,
  UpdateKnowledgeRequestSchema,
  UpdateKnowledgeResponseSchema,
} from '#schema/vorlane/enterprise/v1/knowledge_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { asNew, expectEtag, withChanges } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { offsetPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

/** All users of this service belong to the same organization. */
const organizationId = 1n;

/** Owner of entries whose creator has deleted their account. */
const nobody = 0;

const entriesOf = (state: State) =>
  new Collection(state, 'organization_knowledge', KnowledgeEntrySchema);

/**
 * Leaves out the id, the organization and the creator, which the service sets itself.
 */
type Written = Pick<
  KnowledgeEntry,
  'title' | 'content' | 'sourceType' | 'sourceUri' | 'visibility'
>;

/** Returns only the fields that the user can set. Throws if the entry is incomplete. */
function writtenIn({ title, content, sourceType, sourceUri, visibility }: Written): Written {
  // Trimming is only for the check: a title of spaces is refused, but an accepted title is stored
  // with its spaces. An enum value of 0 counts as missing. `sourceUri` may be empty.
  if (title.trim() && content.trim() && sourceType && visibility) {
    return { title, content, sourceType, sourceUri, visibility };
  }
  throw new HttpError(400, 'INVALID_ARGUMENT', 'The entry is not complete');
}

/** Adds an entry to the organization's knowledge. */
export function addEntry(state: State, uid: number, written: Written) {
  // The id, organization and creator come after the spread fields, so nothing in `written` can
  // replace them. The fields aren't checked here; `add` does this with `writtenIn` before the
  // call.
  const entry = create(KnowledgeEntrySchema, {
    ...asNew(),
    ...written,
    id: BigInt(state.nextId('organization_knowledge')),
    organizationId,
    creatorUserId: BigInt(uid),
  });
  return entriesOf(state).put(uid, entry.id, entry);
}

/** Keeps a deleted user's shared entries for the organization, because other users may have edited them. */
export function leaveEntries(state: State, uid: number) {
  const collection = entriesOf(state);
  for (const entry of collection.of(uid)) {
    // Private entries stay under the user's id, so deleting them is left to the caller.
    if (entry.visibility === KnowledgeVisibility.PRIVATE) continue;
    // Moves the entry to another owner with its id unchanged. For example, entry 12 of user 7 is
    // then stored under 0 and names 0 as its creator, so that `change` and `remove` still find it.
    collection.delete(uid, entry.id);
    collection.put(nobody, entry.id, { ...entry, creatorUserId: BigInt(nobody) });
  }
}

/** Handles requests for the organization's knowledge, which all its members can edit. */
export const entries: Controller = ({ state }) => {
  const collection = entriesOf(state);

  /** Returns the entries that the user may read, newest first. Only the creator may read a private entry. */
  const seenBy = (uid: number) =>
    collection
      .all()
      .filter((each) => each.uid === uid || each.item.visibility !== KnowledgeVisibility.PRIVATE)
      .map(({ item }) => item)
      .toSorted((one, other) => Number(other.id - one.id));

  function find({ uid, params }: ApiRequest) {
    // Somebody else's private entry gives the same 404 as an entry that doesn't exist, so the
    // answer doesn't reveal it. Comparing texts also means that an id which isn't a number is
    // simply not found.
    const found = seenBy(uid).find(({ id }) => String(id) === params.id);
    if (found) return found;
    throw new HttpError(404, 'KNOWLEDGE_NOT_FOUND', 'There is no such entry');
  }

  function list(call: ApiRequest) {
    const { query, page: pageRequest } = read(ListKnowledgeRequestSchema, call);
    // Filters before the page is cut, so that pages are counted in matching entries and not in all
    // entries.
    const found = seenBy(call.uid).filter(({ title, content }) =>
      hasEveryWord([title, content], query),
    );
    const { page, pageInfo } = offsetPage(found, pageRequest);
    return reply(ListKnowledgeResponseSchema, { entries: page, pageInfo });
  }

  const get = (call: ApiRequest) => reply(GetKnowledgeResponseSchema, { entry: find(call) });

  function add(call: ApiRequest) {
    const written = writtenIn(read(CreateKnowledgeRequestSchema, call));
    return reply(CreateKnowledgeResponseSchema, { entry: addEntry(state, call.uid, written) });
  }

  function change(call: ApiRequest) {
    const request = read(UpdateKnowledgeRequestSchema, call);
    const current = find(call);
    // Compares the etag before anything is stored, so that a user who has read an older state
    // doesn't overwrite a newer one. `writtenIn` needs all required fields, so a request with only
    // a new title is refused.
    expectEtag(current, request.expectedEtag, 'KNOWLEDGE_ETAG_MISMATCH');
    const changed = withChanges(current, writtenIn(request));
    // Stores the entry under its creator and not under the caller. If user 9 edits an entry of
    // user 7, it stays with user 7.
    const entry = collection.put(Number(current.creatorUserId), current.id, changed);
    return reply(UpdateKnowledgeResponseSchema, { entry });
  }

  function remove(call: ApiRequest) {
    const { creatorUserId, id } = find(call);
    collection.delete(Number(creatorUserId), id);
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/enterprise/knowledge', 'user', list],
      ['POST', '/enterprise/knowledge', 'user', add],
      ['GET', '/enterprise/knowledge/{id}', 'user', get],
      ['PUT', '/enterprise/knowledge/{id}', 'user', change],
      ['DELETE', '/enterprise/knowledge/{id}', 'user', remove],
    ],
  };
};
