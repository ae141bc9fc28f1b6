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
import type { Asked, Family } from '../ground/calls.ts';
import { Refusal } from '../ground/refusal.ts';
import { read, reply, required } from '../ground/messages.ts';
import { offsetPage } from '../ground/pages.ts';
import { takeTurns } from '../ground/patience.ts';
import { changeMoment } from './changeMoment.ts';
import { createMoment, newSource } from './createMoment.ts';
import { readMoment } from './detail.ts';
import { forgetRecording, isStillMade, takeRecording } from './playback.ts';
import { writeDown } from './writeDown.ts';
import { translationKey } from '../summary/results.ts';
import { asReader } from '../projects/moments.ts';
import { recordingsAmong } from '../upload/recording.ts';

const isFiltered = ({ type, status, folderId, tag, knowledgeOnly }: ListMomentsRequest) =>
  Boolean(type || status || folderId || tag || knowledgeOnly);

const isWanted = ({ type, status, knowledge }: MomentMessage, wanted: ListMomentsRequest) =>
  (!wanted.type || type === wanted.type) &&
  (!wanted.status || status === wanted.status) &&
  (!wanted.folderId || knowledge?.folderId === wanted.folderId) &&
  (!wanted.tag || knowledge?.tags.includes(wanted.tag)) &&
  (!wanted.knowledgeOnly || knowledge !== undefined);

/** What the user recorded, wrote down or imported. */
export const moments: Family = (ground) => {
  const { state, shelves, search, objects, processor, runEvents } = ground;

  /** The members of a source without the kind of the message in which they came. Its file must be there. */
  function asMember(uid: number, source: CreateMomentSource) {
    if (source.assetId) shelves.assets.get(uid, source.assetId);
    return { ...source, $typeName: undefined };
  }

  /** The place in the knowledge base with the name of its folder. */
  const filed = (uid: number, knowledge?: MomentKnowledge) =>
    knowledge && {
      ...knowledge,
      folderName: shelves.folders.find(uid, knowledge.folderId)?.name ?? '',
    };

  /** Those that are wanted. Others have their turns meanwhile: each has to be looked at. */
  async function filter(uid: number, ids: string[], wanted: ListMomentsRequest) {
    const nextTurn = takeTurns();
    const found = [];
    for (const id of ids) {
      const moment = shelves.moments.find(uid, id)?.moment;
      if (moment && isWanted(moment, wanted)) found.push(id);
      await nextTurn();
    }
    return found;
  }

  /** The ids of those that fit the words, the best first; of equals the newest. */
  async function searchFor(uid: number, query: string) {
    await search.ready();
    const ranked = [...(await search.rank(uid, query))];
    return ranked
      .sort(([one, fit], [other, otherFit]) => otherFit - fit || Number(other) - Number(one))
      .map(([id]) => id);
  }

  async function list(asked: Asked) {
    const wanted = read(ListMomentsRequestSchema, asked);
    const all = wanted.query.trim()
      ? await searchFor(asked.uid, wanted.query)
      : shelves.moments.latest(asked.uid, 'moment.occurredAt');
    const found = isFiltered(wanted) ? await filter(asked.uid, all, wanted) : all;
    const { page, pageInfo } = offsetPage(found, wanted.page);
    const shown = page.flatMap((id) => shelves.moments.find(asked.uid, id)?.moment ?? []);
    return reply(ListMomentsResponseSchema, { moments: shown, pageInfo });
  }

  function add(asked: Asked) {
    const request = read(CreateMomentRequestSchema, asked);
    const { title, type, durationSec, occurredAt, knowledge, idempotency } = request;
    const about = {
      title,
      type,
      durationSec,
      occurredAt,
      status: MomentStatus.UPLOADED,
      knowledge: filed(asked.uid, knowledge),
    };
    const sources = request.sources.map((source) => asMember(asked.uid, source));
    const { id } = createMoment(ground, asked.uid, about, sources, idempotency?.key);
    if (recordingsAmong(shelves, asked.uid, sources).length > 0)
      takeRecording(ground, asked.uid, id);
    const { moment } = shelves.moments.get(asked.uid, id);
    return reply(CreateMomentResponseSchema, { moment });
  }

  /** Whether the moment was written down live, but not all of it was heard. */
  function isHalfHeard(uid: number, { summaryRunId, transcriptUserEdited }: MomentMessage) {
    const { sessionId = '' } = shelves.runs.find(uid, summaryRunId) ?? {};
    const { snapshot } = shelves.recordings.find(uid, sessionId) ?? {};
    return !transcriptUserEdited && snapshot?.watermarks?.fullRecordingRecoveryRequired;
  }

  /** Adds a source; a file is added once. A recording that nobody has written down whole is processed at once. */
  function addSource(asked: Asked) {
    const { uid } = asked;
    const { source, realtimeAudioIncomplete } = read(AddMomentSourceRequestSchema, asked);
    const detail = shelves.moments.get(uid, asked.params.id!);
    const { id } = detail.moment!;
    const member = asMember(uid, required(source, 'source'));
    const earlier = detail.sources.find(({ assetId }) => assetId && assetId === member.assetId);
    const added = earlier ?? newSource(state, member);
    if (!earlier) {
      shelves.moments.put(uid, id, { ...detail, sources: [...detail.sources, added] });
    }
    if (recordingsAmong(shelves, uid, [added]).length === 0) {
      return reply(AddMomentSourceResponseSchema, { source: added });
    }
    takeRecording(ground, uid, id);
    // What is still recorded is written down at its end.
    if (isStillMade(ground, uid, detail.moment!.summaryRunId)) {
      return reply(AddMomentSourceResponseSchema, { source: added });
    }
    const isToHearAgain = realtimeAudioIncomplete && isHalfHeard(uid, detail.moment!);
    const isUnheard = isToHearAgain || !shelves.transcripts.find(uid, id);
    if (isToHearAgain) {
      // At once: who reads the moment meanwhile would find it without a transcript.
      shelves.transcripts.delete(uid, id);
      writeDown(ground, uid, id);
    }
    if (isUnheard) processor.begin(uid, id);
    const realtimeRecoveryAccepted = realtimeAudioIncomplete && isUnheard;
    return reply(AddMomentSourceResponseSchema, { source: added, realtimeRecoveryAccepted });
  }

  function change(asked: Asked) {
    const { title, knowledge } = read(UpdateMomentRequestSchema, asked);
    if (knowledge?.folderId && !shelves.folders.find(asked.uid, knowledge.folderId))
      throw new Refusal(412, 'KNOWLEDGE_FOLDER_GONE', 'The folder is deleted');
    const changes = {
      ...(title !== undefined && { title }),
      ...(knowledge && { knowledge: filed(asked.uid, knowledge) }),
    };
    const moment = changeMoment(shelves, asked.uid, asked.params.id!, changes);
    return reply(UpdateMomentResponseSchema, { moment });
  }

  function remove({ uid, params }: Asked) {
    const { moment, sources } = shelves.moments.get(uid, params.id!);
    for (const { assetId } of sources) {
      const asset = shelves.assets.find(uid, assetId);
      if (asset) objects.delete(asset.uri);
      shelves.assets.delete(uid, assetId);
    }
    forgetRecording(ground, uid, moment!.id);
    objects.deleteFolder(`${uid}/exports/${moment!.id}/`);
    const run = shelves.runs.find(uid, moment!.summaryRunId);
    if (run) {
      shelves.documents.delete(uid, run.documentId);
      for (const language of run.outputLanguages)
        shelves.documents.delete(uid, translationKey(run.documentId, language));
      shelves.recordings.delete(uid, run.sessionId);
      runEvents.delete(uid, run.runId);
    }
    shelves.speakerMaps.delete(uid, moment!.summaryRunId);
    shelves.runs.delete(uid, moment!.summaryRunId);
    shelves.transcripts.delete(uid, moment!.id);
    shelves.moments.delete(uid, moment!.id);
    search.forget(uid, moment!.id);
    return reply(DeleteMomentResponseSchema);
  }

  return {
    calls: [
      ['GET', '/moments', 'user', list],
      ['POST', '/moments', 'user', add],
      ['GET', '/moments/{id}', 'user', (asked) => readMoment(ground, asReader(ground, asked))],
      ['PATCH', '/moments/{id}', 'user', change],
      ['DELETE', '/moments/{id}', 'user', remove],
      ['POST', '/moments/{id}/sources', 'user', addSource],
    ],
  };
};
