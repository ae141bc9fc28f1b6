/*
 * Handles the calls that list, create, read, change and delete moments and add sources to them. A
 * list starts from ranked search results or from the latest moments, is then filtered, and is cut
 * into a page last. Creating a moment and adding a source both store sources through asMember and
 * then check whether they include a recording, which needs further work. Deleting leaves a mark in
 * a table that creating and reading consult first, so a deleted moment gets its own error.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import {
  MomentStatus,
  type MomentKnowledge,
  type MomentMessage,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  AddMomentSourceRequestSchema,
  AddMomentSourceResponseSchema,
  CreateMomentRequestSchema,
  CreateMomentResponseSchema,
  DeleteMomentResponseSchema,
  ListMomentsRequestSchema,
  ListMomentsResponseSchema,
  UpdateMomentRequestSchema,
  UpdateMomentResponseSchema,
  type CreateMomentSource,
  type ListMomentsRequest,
} from '#schema/vorlane/moment/v1/requests_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError, PermanentlyNotFound } from '../core/httpError.ts';
import { read, reply, required } from '../core/messages.ts';
import { offsetPage } from '../core/pagination.ts';
import { yieldRegularly } from '../core/patience.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { noteTimeZone } from '../core/timeZones.ts';
import { asOwner, visibleMoment } from '../projects/momentAccess.ts';
import { recordingsAmong } from '../upload/recording.ts';
import { changeMoment } from './changeMoment.ts';
import { createMoment, madeWith, newSource } from './createMoment.ts';
import { deleteMoment } from './deleteMoment.ts';
import { readMoment } from './detail.ts';
import { takeRecording } from './playback.ts';
import { processAddedSound } from './processAddedSound.ts';

/**
 * Empty strings, zero and false all count as unset. Without a filter, list skips the pass over
 * every moment.
 */
const isFiltered = ({ type, status, folderId, tag, knowledgeOnly }: ListMomentsRequest) =>
  Boolean(type || status || folderId || tag || knowledgeOnly);

/**
 * An unset filter accepts everything, and set filters must all match. A moment without knowledge
 * fails the folder, tag and knowledge filters.
 */
const isWanted = ({ type, status, knowledge }: MomentMessage, request: ListMomentsRequest) =>
  (!request.type || type === request.type) &&
  (!request.status || status === request.status) &&
  (!request.folderId || knowledge?.folderId === request.folderId) &&
  (!request.tag || knowledge?.tags.includes(request.tag)) &&
  (!request.knowledgeOnly || knowledge !== undefined);

/** Lets users create, read, change and delete their moments. */
export const moments: Controller = (context) => {
  const { state, collections, search, objects } = context;
  // The subject holds the user's id and then the moment's id, in the order in which momentGrant in
  // playback.ts writes them.
  objects.grants.set('moment', (subject) => {
    const [uid, id] = subject.split(' ');
    return Boolean(collections.moments.get(Number(uid), id!));
  });
  /**
   * The ids of deleted moments. If a device still has the sound of a deleted moment, the service's response makes it
   * delete the sound.
   */
  const deleted = state.table<{ uid: number }>('deleted_moment');

  /**
   * Returns a source as it is stored with a moment. The source contains the key of its file, because an address would
   * give lasting access to everybody who has read the moment.
   */
  function asMember(uid: number, source: CreateMomentSource) {
    const { uri } = source.assetId ? collections.assets.get(uid, source.assetId) : source;
    // The spread also copies the type name of the request's message, so it is cleared. The uri
    // comes last, so that the stored file's key replaces whatever the request sent along with an
    // asset id.
    return { ...source, $typeName: undefined, uri };
  }

  /** Adds the name of the folder to a moment's place in the knowledge base. */
  const filed = (uid: number, knowledge?: MomentKnowledge) =>
    knowledge && {
      ...knowledge,
      folderName: collections.folders.find(uid, knowledge.folderId)?.name ?? '',
    };

  /** Returns the ids of the moments that match the filters, without blocking the service. */
  async function filter(uid: number, ids: string[], request: ListMomentsRequest) {
    const nextTurn = yieldRegularly();
    const found = [];
    for (const id of ids) {
      // Other requests can run during the pauses of this loop, so a moment from the list may be
      // gone by now.
      const moment = collections.moments.find(uid, id)?.moment;
      if (moment && isWanted(moment, request)) found.push(id);
      await nextTurn();
    }
    return found;
  }

  /**
   * Returns the ids of the moments that match a query, the best first. If several match equally well, the newest comes
   * first.
   */
  async function searchFor(uid: number, query: string) {
    const ranked = [...(await search.rank(uid, query))];
    // Ids are compared as numbers, because "10" would sort before "9" as text. With fits of 3, 3
    // and 5 for the ids 8, 9 and 4, the order is 4, 9, 8.
    return ranked
      .sort(([one, fit], [other, otherFit]) => otherFit - fit || Number(other) - Number(one))
      .map(([id]) => id);
  }

  async function list(call: ApiRequest) {
    const request = read(ListMomentsRequestSchema, call);
    // A query of nothing but spaces counts as no query and gives the latest moments.
    const all = request.query.trim()
      ? await searchFor(call.uid, request.query)
      : collections.moments.latest(call.uid, 'moment.occurredAt');
    // Filtering must come before paging, because the offsets of a page count matching moments
    // only.
    const found = isFiltered(request) ? await filter(call.uid, all, request) : all;
    const { page, pageInfo } = offsetPage(found, request.page);
    // Ids whose moment no longer exists are left out, so a page can be shorter than requested.
    const shown = page.flatMap((id) => collections.moments.find(call.uid, id)?.moment ?? []);
    return reply(ListMomentsResponseSchema, { moments: shown, pageInfo });
  }

  function expectNotDeleted(uid: number, id: string) {
    // The mark counts only for the user it was stored with. Other users don't learn that the
    // moment was deleted.
    if (deleted.get(id)?.uid === uid)
      throw new PermanentlyNotFound('MOMENT_DELETED', 'The user has deleted the moment');
  }

  function add(call: ApiRequest) {
    const request = read(CreateMomentRequestSchema, call);
    const { title, type, durationSec, occurredAt, knowledge, idempotency } = request;
    // A time in the future is capped at the present, and a missing time stays undefined. The cap
    // applies only to the time zone note, as the fields below take the time as it was sent.
    const at = occurredAt && Math.min(timestampMs(occurredAt), Date.now());
    noteTimeZone(state, call.uid, request.timeZone, at);
    // A recording creates its moment when it begins. If the user has deleted that moment, a late upload must not restore
    // it.
    expectNotDeleted(call.uid, madeWith(context, call.uid, idempotency?.key));
    const fields = {
      title,
      type,
      durationSec,
      occurredAt,
      status: MomentStatus.UPLOADED,
      knowledge: filed(call.uid, knowledge),
    };
    const sources = request.sources.map((source) => asMember(call.uid, source));
    const { id } = createMoment(context, call.uid, fields, sources, idempotency?.key);
    // This must follow createMoment, because takeRecording looks the moment up by its id.
    if (recordingsAmong(collections, call.uid, sources).length > 0)
      takeRecording(context, call.uid, id);
    // Reads the moment again, because takeRecording may have raised its duration. If the request
    // said 50 seconds and the files last 60, the response has 60.
    const { moment } = collections.moments.get(call.uid, id);
    return reply(CreateMomentResponseSchema, { moment });
  }

  /** Adds a source to a moment, unless the moment already has it. */
  function addSource(call: ApiRequest) {
    const { uid } = call;
    const { source, realtimeAudioIncomplete } = read(AddMomentSourceRequestSchema, call);
    const detail = collections.moments.get(uid, call.params.id!);
    const { id } = detail.moment!;
    const member = asMember(uid, required(source, 'source'));
    // Only sources with an asset id can be recognised as duplicates. Links and texts without one
    // are added each time.
    const earlier = detail.sources.find(({ assetId }) => assetId && assetId === member.assetId);
    const added = earlier ?? newSource(state, member);
    if (!earlier)
      collections.moments.put(uid, id, { ...detail, sources: [...detail.sources, added] });
    // This also runs for a source that the moment already had, so a repeated request still reaches
    // processAddedSound.
    const isSound = recordingsAmong(collections, uid, [added]).length > 0;
    return reply(AddMomentSourceResponseSchema, {
      source: added,
      realtimeRecoveryAccepted:
        isSound && processAddedSound(context, uid, id, realtimeAudioIncomplete),
    });
  }

  function change(call: ApiRequest) {
    const { title, knowledge } = read(UpdateMomentRequestSchema, call);
    // Knowledge without a folder id passes this check. Only a folder that is named but can't be
    // found is refused.
    if (knowledge?.folderId && !collections.folders.find(call.uid, knowledge.folderId))
      throw new HttpError(412, 'KNOWLEDGE_FOLDER_GONE', 'The folder is deleted');
    // An omitted title stays out of the changes, while an empty one is passed on as a change.
    const changes = {
      ...(title !== undefined && { title }),
      ...(knowledge && { knowledge: filed(call.uid, knowledge) }),
    };
    changeMoment(collections, call.uid, call.params.id!, changes);
    const { moment } = collections.moments.get(call.uid, call.params.id!);
    return reply(UpdateMomentResponseSchema, { moment: visibleMoment(call, moment!) });
  }

  function remove({ uid, params }: ApiRequest) {
    const detail = collections.moments.get(uid, params.id!);
    // The mark is stored in the same transaction as the deletion, because add and get rely on it
    // to tell a deleted moment from an unknown one.
    state.transact(() => {
      deleteMoment(context, uid, detail);
      search.index.delete(uid, detail.moment!.id);
      deleted.put(detail.moment!.id, { uid });
    });
    return reply(DeleteMomentResponseSchema);
  }

  function get(call: ApiRequest) {
    const ownerCall = asOwner(context, call);
    // The mark is stored under the owner's id, so the call must be turned into the owner's first.
    // The check precedes readMoment, so that a deleted moment is answered with MOMENT_DELETED.
    expectNotDeleted(ownerCall.uid, ownerCall.params.id!);
    return readMoment(context, ownerCall);
  }

  return {
    calls: [
      ['GET', '/moments', 'user', list],
      ['POST', '/moments', 'user', add],
      ['GET', '/moments/{id}', 'user', get],
      ['PATCH', '/moments/{id}', 'editor', change],
      ['DELETE', '/moments/{id}', 'user', remove],
      ['POST', '/moments/{id}/sources', 'user', addSource],
    ],
  };
};
